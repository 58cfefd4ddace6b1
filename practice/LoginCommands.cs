/*
 * Connects each request name to a handler that reads the fields in the order they were sent,
 * checks them, acts through the server's accounts and replies under the same name. A handler
 * refuses input by throwing RefusedException, so its remaining steps, including its own reply, do
 * not run. Both login handlers end in the server's LogIn, which ties the account to the session
 * before the reply is built. The class holds no state of its own.
 */
using Korval.Net;

namespace Korval.Practice;

/// <summary>The commands for registering, for logging in by name or as a guest, and for player profiles.</summary>
internal static class LoginCommands
{
    /// <summary>The client's registration form has the same minimum.</summary>
    private const int MinCredentialLength = 6;
    private const int MaxNameLength = 30;

    /// <summary>The client's version and language, and a number without meaning. Both login requests begin with these fields.</summary>
    private const string ClientInfoFormat = "aa1";

    /// <summary>
    /// SendProfile needs a player on the session and is therefore registered with OnPlayerCommand.
    /// The other handlers do not use session.Player and are registered with On.
    /// </summary>
    public static void RegisterCommands(PracticeServer server)
    {
        // The path is appended without a separator, so WebAddress must itself end with a slash.
        server.On("IP_LOOKUP.URL", (session, _) =>
            session.Reply("IP_LOOKUP.URL", reply => reply.WriteString(server.Options.WebAddress + "country")));
        server.On("LOST_PWD.URL", (session, _) =>
            session.Reply("LOST_PWD.URL", reply => reply.WriteString(server.Options.WebAddress + "lost-password")));
        server.On("REGISTER_ACCOUNT_EX", RegisterAccount);
        server.On("LOGIN_EX", LogIn);
        server.On("LOGIN_NOW", PlayNow);
        server.OnPlayerCommand("PLAYER_PROFILE", SendProfile);
    }

    private static void RegisterAccount(Session session, IncomingMessage request)
    {
        request.Skip("a"); // the platform
        // Normalized before any check, so " Lan_01 " is validated, compared and stored as
        // "lan_01".
        string name = request.ReadAsciiString().Trim().ToLowerInvariant();
        string password = request.ReadAsciiString();
        // All is also true for an empty name; the length check below is what refuses that.
        bool hasOnlyAllowedCharacters = name.All(character => char.IsAsciiLetterOrDigit(character) || character is '_' or '.');
        if (name.Length is < MinCredentialLength or > MaxNameLength || !hasOnlyAllowedCharacters)
        {
            throw new RefusedException($"Tên tài khoản gồm {MinCredentialLength} đến {MaxNameLength} chữ cái không dấu hoặc chữ số.");
        }

        RequireValidPassword(password);

        // Bot names count as taken although they may have no stored account. For the
        // administrator, the whole prefix is reserved, so adding characters to that name does not
        // make it available.
        bool isNameTaken = session.Server.Accounts.Find(name) != null
            || BotAccounts.IsBotName(name)
            || name.StartsWith(BotAccounts.Admin.Name, StringComparison.Ordinal);
        if (isNameTaken)
        {
            throw new RefusedException("Tên tài khoản đã tồn tại.");
        }

        // This does not log the session in; that takes a separate login request.
        session.Server.Accounts.Create(name, password);
        session.Reply("REGISTER_ACCOUNT_EX");
    }

    /// <summary>
    /// Returns normally only for a valid password: "abc12" is refused for its five characters,
    /// "abc123" passes.
    /// </summary>
    internal static void RequireValidPassword(string password)
    {
        if (password.Length < MinCredentialLength || !password.All(char.IsAscii))
        {
            throw new RefusedException($"Mật khẩu cần ít nhất {MinCredentialLength} ký tự không dấu.");
        }
    }

    // No new password can have accents. If a wrong one has, an input method has probably changed what the player typed.
    internal static RefusedException CreateWrongPasswordError(string password, string text) =>
        new(password.All(char.IsAscii) ? text : "Mật khẩu không được có dấu tiếng Việt. Hãy tắt bộ gõ rồi nhập lại.");

    private static void LogIn(Session session, IncomingMessage request)
    {
        request.Skip(ClientInfoFormat);
        string name = request.ReadAsciiString();
        // Read as general text, unlike in registration, so that accented characters reach
        // CreateWrongPasswordError and can be recognized there.
        string password = request.ReadString();
        // An unknown name and a wrong password share one error, so the reply does not tell which
        // was wrong.
        if (session.Server.Accounts.Find(name) is not { } account || !session.Server.Accounts.IsPasswordCorrect(account, password))
        {
            throw CreateWrongPasswordError(password, "Tên tài khoản hoặc mật khẩu không đúng.");
        }

        session.Server.LogIn(session, account);
        session.Reply("LOGIN_EX", reply => reply
            .WriteLong(account.Id).WriteAsciiString(account.Name).WriteString(account.DisplayName).WriteUnusedFields("u1114"));
    }

    private static void PlayNow(Session session, IncomingMessage request)
    {
        request.Skip(ClientInfoFormat);
        string device = request.ReadString();
        // The device text alone selects the guest account; no name or password is read.
        Account account = session.Server.Accounts.GetOrCreateGuest(device);
        session.Server.LogIn(session, account);
        session.Reply("LOGIN_NOW", reply => reply
            .WriteLong(account.Id).WriteAsciiString(account.Name).WriteString(account.DisplayName).WriteUnusedFields("uu1"));
    }

    private static void SendProfile(Session session, IncomingMessage request)
    {
        long id = request.ReadLong();
        // Stored accounts take precedence over bots with the same id.
        Account account = session.Server.Accounts.Find(id)
            ?? session.Server.Bots.Find(id)
            ?? throw new RefusedException("Không tìm thấy người chơi.");
        // The phone number goes only to its owner. Others get an empty text, because the field
        // must still be written to keep the later ones in place.
        bool isOwnProfile = account == session.Account;
        session.Reply("PLAYER_PROFILE", reply => reply
            .WriteAsciiString(account.Name).WriteString(account.DisplayName)
            .WriteUnusedFields("a").WriteByte(account.Avatar).WriteUnusedFields("au")
            .WriteLong(account.Gold).WriteLong(account.Man).WriteAsciiString(isOwnProfile ? account.Phone : "")
            .WriteUnusedFields("aaa1auau8")
            .WriteUnusedFields("111") // three empty lists
            .WriteBool(session.Player.Friends.Contains(account.Id)));
    }

    /// <summary>Writes empty texts and zeros for fields that no client reads.</summary>
    /// <param name="fieldFormat">See <see cref="IncomingMessage.Skip"/>.</param>
    private static OutgoingRequest WriteUnusedFields(this OutgoingRequest message, string fieldFormat)
    {
        // Each character writes one field, in order: "u1114" gives an empty text, three zero bytes
        // and a zero integer.
        foreach (char field in fieldFormat)
        {
            // The writes act on the message itself, so the value of the switch is discarded.
            _ = field switch
            {
                'a' => message.WriteAsciiString(""),
                'u' => message.WriteString(""),
                '1' => message.WriteByte(0),
                '4' => message.WriteInt(0),
                '8' => message.WriteLong(0),
                _ => throw new ArgumentException($"There is no field type '{field}'.", nameof(fieldFormat)),
            };
        }

        return message;
    }
}
