namespace Korval.Boot.Login;

/// <summary>A network on which the player has an account already. Where there is none, nothing offers it.</summary>
public interface ISocialLogin
{
    /// <summary>Asks the player there and answers with his token, or with none when he declined.</summary>
    void RequestToken(Action<string?> onReply);
}
