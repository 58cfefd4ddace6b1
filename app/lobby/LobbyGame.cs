namespace Korval.Lobby;

/// <summary>A game as the lobby knows it: how its tile looks, and by which names server and client call it.</summary>
/// <param name="Key">The name under which the game adds itself to the client.</param>
/// <param name="Name">On its tile.</param>
/// <param name="Picture">On its tile; those from "launcher/" are round.</param>
/// <param name="Colours">The tile's body, from top to bottom.</param>
internal sealed record LobbyGame(string Key, string Name, string Picture, string Colours)
{
    /// <summary>A card game with tables: what the server calls it, and the title over its tables.</summary>
    public string ZoneCode { get; init; } = "";
    public string ZoneTitle { get; init; } = "";

    /// <summary>A game that is a screen of its own, with data that is fetched at first; the key names them.</summary>
    public string Scene { get; init; } = "";
    public bool HasData { get; init; }

    /// <summary>Where there is more room than on a tile.</summary>
    public string LongName { get => field.Length > 0 ? field : Name; init; } = "";

    /// <summary>The server's name for it in lists of jackpots.</summary>
    public string JackpotKey { get; init; } = "";

    /// <summary>What a guest sees at first as its jackpot.</summary>
    public long GuestJackpot { get; init; }

    /// <summary>"hot" or "new".</summary>
    public string Flag { get; init; } = "";

    /// <summary>Its picture when it is cut round: how wide (1 is the radius), and how far below the middle.</summary>
    public (float Width, float Lower) Round { get; init; }

    public string DarkColour => Colours[(Colours.LastIndexOf(' ') + 1)..];
}

internal static class LobbyGames
{
    /// <summary>The large tile at the left.</summary>
    public static readonly LobbyGame Journey = new("fish", "Tây du ký", "tiles/slot-journey", "#FFB35A #D8472E #6A1238")
    {
        Scene = "Fish",
        HasData = true,
        JackpotKey = "rozorez",
        GuestJackpot = 117_320_110,
        Flag = "hot",
        Round = (2.5f, 0.05f),
    };

    /// <summary>All the others, column by column: an upper tile, then the one below it.</summary>
    public static readonly LobbyGame[] Columns =
    [
        new("tlmn", "Tiến Lên", "tiles/tien-len", "#45D3A4 #128068 #07403F") { ZoneCode = "1", ZoneTitle = "TIẾN LÊN MIỀN NAM" },
        new("xito", "Xì Tố", "tiles/xi-to", "#C48BFF #6A36B8 #2C1260") { ZoneCode = "xito", ZoneTitle = "XÌ TỐ" },
        new("phom", "Phỏm", "tiles/phom", "#FFD06A #E0862A #7A2E14") { ZoneCode = "0", ZoneTitle = "PHỎM" },
        new("xidach", "Xì Dzách", "tiles/xi-dzach", "#5FD9C9 #14808A #0A3A50") { ZoneCode = "blackjack", ZoneTitle = "XÌ DZÁCH" },
        new("maubinh", "Mậu Binh", "tiles/mau-binh", "#7FA4FF #3450C0 #16205E") { ZoneCode = "maubinh", ZoneTitle = "MẬU BINH", Flag = "new" },
        new("chan", "Chắn", "tiles/chan", "#9ADB7A #3F9048 #154430") { ZoneCode = "chan", ZoneTitle = "CHẮN" },
        new("poker", "Poker", "tiles/poker", "#FF8A78 #B8263A #520A26") { ZoneCode = "poker", ZoneTitle = "POKER" },
        new("xocdia", "Xóc Đĩa", "tiles/xoc-dia", "#FF9AB0 #C03A6A #561040") { ZoneCode = "xocdia", ZoneTitle = "XÓC ĐĨA" },
        new("bird", "Ngọc rồng", "tiles/slot-pearls", "#6FD8F0 #1F6FC0 #102C70")
        {
            Scene = "Bird", HasData = true, JackpotKey = "vazazaro", GuestJackpot = 98_206_844, Round = (2.1f, 0.27f),
        },
        new("chest", "Siêu anh hùng", "tiles/slot-heroes", "#B59AFF #5A48D0 #241468")
        {
            Scene = "Chest", HasData = true, JackpotKey = "dazederevuz", GuestJackpot = 80_071_503, Round = (2.3f, 0.2f),
        },
        new("slotmachine", "Slot Machine", "tiles/slot-machine", "#FFC98A #D4662A #6A1E12")
        {
            Scene = "SlotMachineScene", ZoneCode = "Slot", ZoneTitle = "Slot Machine", Round = (1.7f, -0.05f),
        },
        new(MiniGameKeys.TaiXiu, "Tài Xỉu", "launcher/game-big-small", "#8FB0FF #3A55C8 #1A2368"),
        new(MiniGameKeys.Feast, "Bầu Cua", "launcher/game-gourd-crab", "#7FE0C0 #1F8A72 #0B4240"),
        new(MiniGameKeys.MiniPoker, "Mini Poker", "launcher/game-mini-poker", "#D0A0FF #7A42C4 #341668") { JackpotKey = "minipoker", GuestJackpot = 75_903_864 },
        new(MiniGameKeys.UpDown, "Cao Thấp", "launcher/game-high-low", "#FFA0B8 #C2406E #581244"),
        new(MiniGameKeys.LuckyWheel, "Vòng quay", "launcher/game-wheel", "#74DCEC #2478BC #12306C"),
        new(MiniGameKeys.EggBreak, "Đập trứng", "launcher/game-egg", "#FFD87A #DE8A30 #742C16"),
        new(MiniGameKeys.ZombieSlot, "Hoa quả", "launcher/game-fruits", "#A4E084 #46984E #184832") { LongName = "Đại chiến hoa quả", JackpotKey = "hoaqua", GuestJackpot = 93_067_324 },
        new(MiniGameKeys.SlotOneLine, "War", "launcher/game-war", "#B8A0FF #604ED2 #28186C") { JackpotKey = "war", GuestJackpot = 70_763_592 },
        new(MiniGameKeys.Game3X3, "Auto Chess", "launcher/game-chess", "#FF9A84 #BE3044 #560E2A") { JackpotKey = "autochess", GuestJackpot = 108_177_596 },
    ];

    public static IEnumerable<LobbyGame> All => Columns.Prepend(Journey);

    public static LobbyGame Of(string key) => All.First(game => game.Key == key);
}
