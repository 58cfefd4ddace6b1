namespace Korval.Boot.Login;

/// <summary>A social network whose account can be used to log in. Without an implementation, the login panel does not offer this.</summary>
public interface ISocialLogin
{
    /// <summary>Asks the player to log in to the network. The reply is their token, or null if they decline.</summary>
    void RequestToken(Action<string?> onReply);
}
