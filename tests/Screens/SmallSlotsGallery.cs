using Korval.Engine;
using Korval.Games.Fruits;
using Korval.Games.War;
using Korval.Net;

namespace Korval.Screens;

/// <summary>The fruit slot and the one-line slot with given results.</summary>
internal static class SmallSlotsGallery
{
    private sealed record TestedSlot(string Name, string Key, string StartCommand, Box Area)
    {
        public string WindowPath => $"Windows/{Key}/window/";
    }

    private static readonly TestedSlot
        fruits = new("fruits", FruitsGame.Info.Id, "KEOHOLO.START", Box.On(353, 90, 1000, 764)),
        war = new("war", WarGame.Info.Id, "GUMMY.START", Box.On(473, 221, 760, 494));

    private static readonly Action<OutgoingRequest>
        watermelonLine = CreateFruitReply("watermelon banana coconut orange watermelon durian pineapple mangosteen watermelon dragon-fruit orange banana coconut pineapple mangosteen", 240_000, "1-5-9"),
        twoWinningLines = CreateFruitReply("banana orange coconut banana orange durian banana orange watermelon dragon-fruit orange banana coconut pineapple mangosteen", 50_000, "1-4-7", "2-5-8"),
        durianLine = CreateFruitReply("durian banana coconut orange durian coconut pineapple mangosteen durian dragon-fruit orange banana coconut pineapple mangosteen", 1_000_000, "1-5-9"),
        watermelonJackpot = CreateFruitReply("watermelon banana coconut orange watermelon durian pineapple mangosteen watermelon dragon-fruit orange banana coconut pineapple mangosteen", 12_845_300, "1-5-9"),
        twoElephants = CreateWarReply("a-a-d", 50_000, "0-1"), outerPair = CreateWarReply("b-e-b", 4_000, "0-2"), threeFlags = CreateWarReply("c-c-c", 500_000, "0-1-2"),
        threeElephants = CreateWarReply("a-a-a", 4_212_500, "0-1-2"), noWin = CreateWarReply("a-e-h", 0, "");

    private static Action<OutgoingRequest> CreateFruitReply(string fruitNames, int winAmount, params string[] winningLines) => reply =>
    {
        string[] cells = fruitNames.Split(' ');
        reply.WriteInt(cells.Length);
        Array.ForEach(cells, fruit => reply.WriteString(fruit));
        reply.WriteInt(0).WriteInt(winAmount).WriteInt(winningLines.Length);
        Array.ForEach(winningLines, line => reply.WriteString(line));
        reply.WriteBool(winAmount == 1_000_000).WriteBool(winAmount > 1_000_000);
    };

    private static Action<OutgoingRequest> CreateWarReply(string symbols, int winAmount, string winningReels) => reply =>
        reply.WriteString(symbols).WriteInt(winAmount).WriteString(winningReels).WriteBool(winAmount == 500_000).WriteBool(winAmount > 500_000);

    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry(fruits, "-start", watermelonLine, 0, clickPath: ""),
        CreateEntry(fruits, "", watermelonLine, 4, betTab: 2),
        CreateEntry(fruits, "-lines", twoWinningLines, 4, betTab: 2),
        CreateEntry(fruits, "-runs", watermelonLine, 0.9),
        CreateEntry(fruits, "-automatic", twoWinningLines, 3.2, clickPath: "automatic"),
        CreateEntry(fruits, "-bigwin", durianLine, 5, betTab: 2),
        CreateEntry(fruits, "-jackpot", watermelonJackpot, 5, betTab: 2),
        CreateEntry(fruits, "-guide", watermelonLine, 0.6, clickPath: "guide button"),
        CreateEntry(fruits, "-best", watermelonLine, 0.6, clickPath: "best wins button"),
        CreateEntry(fruits, "-table", twoWinningLines, 4, isAtCardTable: true),
        new("fruits-no-stakes", static client =>
        {
            client.LogIn();
            client.Server.OnPlayerCommand("KEOHOLO.GET_INFO", static (player, _) => player.Reply("KEOHOLO.GET_INFO", static reply => reply.WriteByte(0)));
            client.Games.OpenWindow(fruits.Key);
            client.Host.Advance(1);
        }, UsesFullClient: true),
        CreateEntry(fruits, "-film-wins", twoWinningLines, 1.75) with { Film = new(1.15, fruits.Area) },
        CreateEntry(fruits, "-film-tempts", durianLine, 1.75) with { Film = new(1.95, fruits.Area) },
        CreateEntry(war, "-start", twoElephants, 0, clickPath: ""),
        CreateEntry(war, "", twoElephants, 4, betTab: 2),
        CreateEntry(war, "-outer", outerPair, 4, betTab: 1),
        CreateEntry(war, "-lost", noWin, 4, betTab: 1),
        CreateEntry(war, "-bigwin", threeFlags, 5, betTab: 2),
        CreateEntry(war, "-jackpot", threeElephants, 5, betTab: 2),
        CreateEntry(war, "-guide", noWin, 0.6, clickPath: "guide button"),
        CreateEntry(war, "-table", twoElephants, 4, isAtCardTable: true),
        CreateEntry(war, "-table-guide", noWin, 0.6, clickPath: "guide button", isAtCardTable: true),
        CreateEntry(war, "-film-wins", twoElephants, 2.5) with { Film = new(0.95, war.Area) },
    ];

    private static GalleryEntry CreateEntry(TestedSlot slot, string nameSuffix, Action<OutgoingRequest> writeReply, double waitSeconds, int betTab = 0, string clickPath = "spin", bool isAtCardTable = false) => new(slot.Name + nameSuffix, client =>
    {
        client.LogIn();
        client.Server.OnPlayerCommand(slot.StartCommand, (player, _) => player.Reply(slot.StartCommand, writeReply));
        if (isAtCardTable)
        {
            client.Host.Click("shelf/tlmn");
            client.Host.Advance(2);
            client.Host.Click("quick");
            client.Host.Advance(9);
        }

        client.Games.OpenWindow(slot.Key);
        client.Host.Advance(0.6);
        client.Host.Click($"{slot.WindowPath}bets/tab{betTab}");
        client.Host.Advance(0.3);
        if (clickPath.Length > 0)
        {
            client.Host.Click(slot.WindowPath + clickPath);
        }

        client.Host.Advance(waitSeconds);
    }, UsesFullClient: true);
}
