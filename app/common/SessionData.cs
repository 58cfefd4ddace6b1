namespace Korval.Common;

/// <summary>An invitation from another player to their table.</summary>
public sealed record Invitation(string Inviter, int Room, int Table, string Password, int BetIndex);

/// <summary>The table at which a player lost the connection.</summary>
public sealed record DisconnectedTable(string Player, string Game, int BetIndex, string Table, DateTimeOffset DisconnectTime);

/// <summary>The player who is logged in, their location in the app, and signals that many screens use.</summary>
public sealed class SessionData
{
    private static readonly string[] statusLines =
    [
        "Nó đang đến, cái lạnh của mùa đông...",
        "Vừa đổi thưởng 50k rồi ae...",
        "Cao thủ Mậu Binh đây, solo đê",
        "Solo TLMN 10K pm nhé",
        "Đang rảnh quẩy Xóc đĩa đi ae ơi",
        "Mình là girl, nhường mình Phỏm nha :v",
        "Vừa chơi slot được 50k nè. Ahhii",
        "Đập trúng cái hũ 20k. Hên v~ lúa",
        "Thắng lớn slot rồi ae ơi =))",
        "Kết bạn với mình nha!!!",
    ];

    // ---- player

    public long userId;
    public string nickname = "";
    public string displayName = "";

    /// <summary>"log" for account and password, "fb" for the social login, empty for a guest.</summary>
    public string loginType = "";

    /// <summary>The text that the player typed to log in. Some servers accept a number instead of the account name.</summary>
    public string loginName
    {
        get => field.Length > 0 ? field : nickname;
        set;
    } = "";

    /// <summary>Whether the player logged in with a password, which they can then change.</summary>
    public bool HasPassword => loginType == "log";
    public string phoneNumber = "";

    /// <summary>The country of the player's network, which is sent with each login. Empty if it is unknown.</summary>
    public string countryCode = "";
    public bool loggedIn;

    /// <summary>Whether the player can exchange Gold for rewards. True until the server has replied.</summary>
    public bool HasRewards { get; set; } = true;

    /// <summary>Whether an app store is reviewing the client. During a review, some menu entries are hidden.</summary>
    public bool storeReviewMode;

    /// <summary>The player's Gold.</summary>
    public long chipBalance;
    public long manBalance;
    public long previousChipBalance;

    /// <summary>The player's own avatar. Until the player selects an avatar, the avatar depends on the player's id.</summary>
    public string avatarSprite
    {
        get => field.Length > 0 ? field : Avatars.GetPictureName(userId);
        set
        {
            field = value;
            AvatarChanged.Raise(avatarSprite);
        }
    } = "";

    public Signal<string> AvatarChanged { get; } = new();

    /// <summary>Returns the avatar of any player, including the local one.</summary>
    public string GetAvatar(long playerId) => playerId == userId ? avatarSprite : Avatars.GetPictureName(playerId);

    /// <summary>The remaining spins of the lucky wheel.</summary>
    public int luckySpins
    {
        get;
        set
        {
            field = value;
            LuckySpinsChanged.Raise(value);
        }
    }

    public Signal<int> LuckySpinsChanged { get; } = new();

    /// <summary>
    /// Returns the day to which the lucky spins belong. The day changes one minute after midnight, because this computer's clock can be ahead
    /// of the server's.
    /// </summary>
    public static DateOnly GetLuckySpinDay(Host host) => DateOnly.FromDateTime(host.LocalTime.DateTime.AddMinutes(-1));

    public string ShownName => displayName.Length > 0 ? displayName : nickname;

    // ---- location

    /// <summary>Null until the player enters a card game.</summary>
    public TableLocation? table;

    /// <summary>The table at which the connection was last lost. The player's match may still be running there.</summary>
    public DisconnectedTable? LastDisconnectedTable { get; set; }

    /// <summary>
    /// Returns the number of the table at which the player last lost the connection, or null if that was in another game or at another bet.
    /// </summary>
    public string? FindTableNumberToRejoin(CardGameInfo game, int betIndex) =>
        LastDisconnectedTable is { } lastTable
        && (lastTable.Player, lastTable.Game, lastTable.BetIndex) == (nickname, game.ServerKey, betIndex)
            ? lastTable.Table
            : null;

    // ---- events and balances

    /// <summary>
    /// The latest message that the server sent without a request (before the login: any message), and the time at which it appeared. If the
    /// server then closes the connection, this message is shown as the reason.
    /// </summary>
    public (string Text, double ReceivedTime) LastServerMessage { get; set; } = ("", double.NegativeInfinity);

    /// <summary>Raised with the currency whose balance has changed: "chip" or "man".</summary>
    public Signal<string> BalanceChanged { get; } = new();

    /// <summary>The number of unread messages in the inbox, from players and from the portal.</summary>
    public int unreadMessages { get; private set; }
    public Signal<int> UnreadMessagesChanged { get; } = new();

    public void SetUnreadMessages(int count)
    {
        unreadMessages = count;
        UnreadMessagesChanged.Raise(count);
    }

    /// <summary>The number of unread private messages from players.</summary>
    public int unreadPrivateMessages { get; private set; }
    public Signal<int> UnreadPrivateMessagesChanged { get; } = new();

    public void SetUnreadPrivateMessages(int count)
    {
        unreadPrivateMessages = count;
        UnreadPrivateMessagesChanged.Raise(count);
    }

    /// <summary>
    /// Raised for an invitation, unless the player has switched invitations off. The table list then asks whether the player accepts.
    /// </summary>
    public Signal<Invitation> InvitationReceived { get; } = new();

    /// <summary>Raised with a game's code when the server allows the player to leave the game or to play again.</summary>
    public Signal<string> GameExitAllowed { get; } = new();

    /// <summary>How many balance updates the server has sent. Used to detect that a reply contains an outdated balance.</summary>
    public int BalanceUpdateCount { get; private set; }

    /// <summary>Updates the player's data from the reply to "PLAYER_PROFILE".</summary>
    /// <param name="keepsBalance">True if the balance in the session is newer than the reply.</param>
    public void ReadProfile(IncomingMessage reply, bool keepsBalance)
    {
        PlayerProfile profile = PlayerProfile.Read(reply);
        nickname = profile.Name;
        displayName = AppUtil.RemoveLineBreaks(profile.DisplayName);
        phoneNumber = profile.Phone;
        if (!keepsBalance)
        {
            previousChipBalance = chipBalance;
            chipBalance = profile.Gold;
            manBalance = profile.ManBalance;
        }
    }

    /// <summary>
    /// Stores a new balance and raises <see cref="BalanceChanged"/>. Does nothing if the signal has no listener, as after a logout.
    /// </summary>
    public void UpdateBalance(string currency, long amount)
    {
        if (BalanceChanged.ListenerCount == 0)
        {
            return;
        }

        BalanceUpdateCount++;
        if (currency == "chip")
        {
            previousChipBalance = chipBalance;
            chipBalance = amount;
        }
        else if (currency == "man")
        {
            manBalance = amount;
        }

        BalanceChanged.Raise(currency);
    }

    /// <summary>Returns the text under the player's name in their information panel.</summary>
    public static string GetStatusLine(long playerId) => statusLines[(int)((playerId % 10 + 10) % 10)];

    /// <summary>Clears the player's data, but not their location.</summary>
    public void ClearSession()
    {
        nickname = displayName = loginName = loginType = phoneNumber = "";
        avatarSprite = "";
        loggedIn = storeReviewMode = false;
        HasRewards = true;
        unreadMessages = unreadPrivateMessages = 0;
        userId = chipBalance = manBalance = previousChipBalance = 0;
        BalanceChanged.Clear();
    }
}
