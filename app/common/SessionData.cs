namespace Korval.Common;

/// <summary>Another player asks the own one to his table.</summary>
public sealed record Invitation(string Inviter, int Zone, int Table, string Password, int BetIndex);

/// <summary>Whose link was cut, at which game, bet and table, and when.</summary>
public sealed record DisconnectedTable(string Player, string Game, int BetIndex, string Table, DateTimeOffset DisconnectTime);

/// <summary>The player who is logged in, his place in the app, and the news that many screens listen to.</summary>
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

    // ---- the player

    public long userId;
    public string nickname = "";
    public string displayName = "";

    /// <summary>"log" for account and password, "fb" for the social login, empty for a guest.</summary>
    public string loginType = "";

    /// <summary>What he has typed to log in: some servers take a number in place of the name.</summary>
    public string loginName
    {
        get => field.Length > 0 ? field : nickname;
        set;
    } = "";

    /// <summary>He has logged in with one, and can change it.</summary>
    public bool HasPassword => loginType == "log";
    public string phoneNumber = "";

    /// <summary>Where the player's network is, as every login tells; empty while nobody knows.</summary>
    public string countryCode = "";
    public bool loggedIn;
    public bool storeReviewMode;

    /// <summary>Shown as Gold.</summary>
    public long chipBalance;
    public long manBalance;
    public long previousChipBalance;

    /// <summary>The own picture: that of the player's number until he picks another. Screens that show it follow at once.</summary>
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

    /// <summary>The picture of any player; the own one as he has picked it.</summary>
    public string GetAvatar(long player) => player == userId ? avatarSprite : Avatars.GetPictureName(player);

    /// <summary>Turns of the lucky wheel that the player has left.</summary>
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

    /// <summary>The day whose turns these are. The next one begins a minute late: his clock can be ahead of the server's.</summary>
    public static DateOnly GetLuckySpinDay(Host host) => DateOnly.FromDateTime(host.LocalTime.DateTime.AddMinutes(-1));

    public string ShownName => displayName.Length > 0 ? displayName : nickname;

    // ---- the place

    /// <summary>None before the player has entered a card game.</summary>
    public TableLocation? table;

    /// <summary>The table at which the link was last cut: the player's cards may still lie there.</summary>
    public DisconnectedTable? LastDisconnectedTable { get; set; }

    /// <summary>The table at which the link of this player was cut, if it was at such a one.</summary>
    public string? FindDisconnectedTable(CardGameInfo game, int level) =>
        LastDisconnectedTable is { } cut && (cut.Player, cut.Game, cut.BetIndex) == (nickname, game.ServerKey, level) ? cut.Table : null;

    // ---- the news

    /// <summary>What the server has said by itself last, and when: if it closes the link at once, that was why.</summary>
    public (string Text, double ReceivedTime) LastServerMessage { get; set; } = ("", double.NegativeInfinity);

    /// <summary>Says which currency has changed: "chip" or "man".</summary>
    public Signal<string> BalanceChanged { get; } = new();

    /// <summary>Messages of players and of the house that wait in the inbox.</summary>
    public int unreadMessages;
    public Signal<int> UnreadChanged { get; } = new();

    /// <summary>Messages of players that have come since the player last looked at them; the chat shows these, but none of the house.</summary>
    public int unreadPrivateMessages;
    public Signal<int> UnreadPrivateMessagesChanged { get; } = new();

    /// <summary>An invitation that the player has not forbidden; the table list asks him.</summary>
    public Signal<Invitation> InvitationReceived { get; } = new();

    /// <summary>A game lets the player go, or spin again: its code.</summary>
    public Signal<string> GameExitAllowed { get; } = new();

    /// <summary>How many new balances the server has told.</summary>
    public int BalanceUpdateCount { get; private set; }

    /// <summary>Takes over what the server's answer to "PLAYER_PROFILE" says of the own player.</summary>
    /// <param name="keepsBalance">The balance that is known is newer.</param>
    public void ReadProfile(IncomingMessage reply, bool keepsBalance = false)
    {
        PlayerProfile profile = PlayerProfile.Read(reply);
        (nickname, displayName, phoneNumber) = (profile.Name, AppUtil.RemoveLineBreaks(profile.DisplayName), profile.Phone);
        if (!keepsBalance)
        {
            (previousChipBalance, chipBalance, manBalance) = (chipBalance, profile.Gold, profile.ManBalance);
        }
    }

    /// <summary>Stores a new balance and tells of it. Without a listener nothing is stored: the session keeps one.</summary>
    public void UpdateBalance(string currency, long amount)
    {
        if (BalanceChanged.ListenerCount == 0)
        {
            return;
        }

        BalanceUpdateCount++;
        if (currency == "chip")
        {
            (previousChipBalance, chipBalance) = (chipBalance, amount);
        }
        else if (currency == "man")
        {
            manBalance = amount;
        }

        BalanceChanged.Raise(currency);
    }

    /// <summary>The line under a player's name on his card.</summary>
    public static string GetStatusLine(long playerId) => statusLines[(int)((playerId % 10 + 10) % 10)];

    /// <summary>Forgets the player, not the place.</summary>
    public void ClearSession()
    {
        nickname = displayName = loginName = loginType = phoneNumber = "";
        avatarSprite = "";
        loggedIn = storeReviewMode = false;
        unreadMessages = unreadPrivateMessages = 0;
        userId = chipBalance = manBalance = previousChipBalance = 0;
        BalanceChanged.Clear();
    }
}
