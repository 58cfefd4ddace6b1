namespace Korval.Common;

/// <summary>Another player asks the own one to his table.</summary>
public sealed record Invitation(string Inviter, int Zone, int Table, string Password, int BetIndex);

/// <summary>Whose link was cut, at which game and bet.</summary>
public sealed record TableCut(string Player, string Game, int Level);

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

    public long UserId { get; set; }
    public string Nickname { get; set; } = "";
    public string DisplayName { get; set; } = "";

    /// <summary>"log" for account and password, "fb" for the social login, empty for a guest.</summary>
    public string LoginType { get; set; } = "";

    /// <summary>What he has typed to log in: some servers take a number in place of the name.</summary>
    public string LoginName
    {
        get => field.Length > 0 ? field : Nickname;
        set;
    } = "";

    /// <summary>He has logged in with one, and can change it.</summary>
    public bool HasPassword => LoginType == "log";
    public string PhoneNumber { get; set; } = "";

    /// <summary>Where the player's network is, as every login tells; empty while nobody knows.</summary>
    public string CountryCode { get; set; } = "";
    public bool LoggedIn { get; set; }
    public bool StoreReviewMode { get; set; }

    /// <summary>Shown as Gold.</summary>
    public long ChipBalance { get; set; }
    public long ManBalance { get; set; }
    public long PreviousChipBalance { get; set; }

    /// <summary>The own picture: that of the player's number until he picks another. Screens that show it follow at once.</summary>
    public string AvatarSprite
    {
        get => field.Length > 0 ? field : Avatars.Picture(UserId);
        set
        {
            field = value;
            AvatarChanged.Raise(AvatarSprite);
        }
    } = "";

    public Signal<string> AvatarChanged { get; } = new();

    /// <summary>The picture of any player; the own one as he has picked it.</summary>
    public string FaceOf(long player) => player == UserId ? AvatarSprite : Avatars.Picture(player);

    /// <summary>Turns of the lucky wheel that the player has left.</summary>
    public int LuckySpins
    {
        get;
        set
        {
            field = value;
            LuckySpinsChanged.Raise(value);
        }
    }

    public Signal<int> LuckySpinsChanged { get; } = new();

    public string ShownName => DisplayName.Length > 0 ? DisplayName : Nickname;

    // ---- the place

    /// <summary>None before the player has entered a card game.</summary>
    public TablePlace? Table { get; set; }

    /// <summary>The table at which the link was last cut: the player's cards may still lie there.</summary>
    public TableCut? CutFrom { get; set; }

    // ---- the news

    /// <summary>What the server has said by itself last, and when: if it closes the link at once, that was why.</summary>
    public (string Text, double At) LastNews { get; set; } = ("", double.NegativeInfinity);

    /// <summary>Says which currency has changed: "chip" or "man".</summary>
    public Signal<string> BalanceChanged { get; } = new();

    /// <summary>Messages of players and of the house that wait in the inbox.</summary>
    public int UnreadMessages { get; set; }
    public Signal<int> UnreadChanged { get; } = new();

    /// <summary>Messages of players that have come since the player last looked at them; the chat shows these, but none of the house.</summary>
    public int PrivateNews { get; set; }
    public Signal<int> PrivateNewsChanged { get; } = new();

    /// <summary>An invitation that the player has not forbidden; the table list asks him.</summary>
    public Signal<Invitation> Invited { get; } = new();

    /// <summary>A game lets the player go, or spin again: its code.</summary>
    public Signal<string> GameExitAllowed { get; } = new();

    /// <summary>How many new balances the server has told.</summary>
    public int BalancesTold { get; private set; }

    /// <summary>Takes over what the server's answer to "PLAYER_PROFILE" says of the own player.</summary>
    /// <param name="keepsBalance">The balance that is known is newer.</param>
    public void ReadProfile(IncomingMessage profile, bool keepsBalance = false)
    {
        string name = profile.ReadAsciiString(), shown = AppUtil.OneLine(profile.ReadString());
        profile.ReadAsciiString(); // the picture goes by the player's number
        profile.ReadByte();
        profile.ReadAsciiString();
        profile.ReadString();
        (long chips, long man, string phone) = (profile.ReadLong(), profile.ReadLong(), profile.ReadAsciiString());
        (Nickname, DisplayName, PhoneNumber) = (name, shown, phone);
        if (!keepsBalance)
        {
            (PreviousChipBalance, ChipBalance, ManBalance) = (ChipBalance, chips, man);
        }
    }

    /// <summary>Stores a new balance and tells of it. Without a listener nothing is stored: the session keeps one.</summary>
    public void UpdateBalance(string currency, long amount)
    {
        if (BalanceChanged.Count == 0)
        {
            return;
        }

        BalancesTold++;
        if (currency == "chip")
        {
            (PreviousChipBalance, ChipBalance) = (ChipBalance, amount);
        }
        else if (currency == "man")
        {
            ManBalance = amount;
        }

        BalanceChanged.Raise(currency);
    }

    /// <summary>The line under a player's name on his card.</summary>
    public static string StatusLine(long playerId) => statusLines[(int)((playerId % 10 + 10) % 10)];

    /// <summary>Forgets the player, not the place.</summary>
    public void ClearSession()
    {
        Nickname = DisplayName = LoginName = LoginType = PhoneNumber = "";
        AvatarSprite = "";
        LoggedIn = StoreReviewMode = false;
        UnreadMessages = PrivateNews = 0;
        UserId = ChipBalance = ManBalance = PreviousChipBalance = 0;
        BalanceChanged.Clear();
    }
}
