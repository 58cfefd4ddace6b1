namespace Korval.Boot.Login;

/// <summary>A social network with which players can log in. Without an implementation, the login panel has no button for it.</summary>
public interface ISocialLogin
{
    /// <summary>Asks the player to log in to the network. The reply is the player's login token, or null if they decline.</summary>
    void RequestLoginToken(Action<string?> onReply);
}
