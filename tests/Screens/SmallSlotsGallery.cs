/*
 * Plays two slot machines with results that are fixed in advance. A reply writer produces the
 * bytes that the server sends for a spin, and CreateEntry installs it for the start command of the
 * slot, opens the window, chooses a stake and clicks. The wait after the click then selects the
 * moment of the spin that is seen or filmed. Both games share this path and differ in their
 * TestedSlot and in the layout of their replies.
 */
using Korval.Engine;
using Korval.Games.Fruits;
using Korval.Games.War;
using Korval.Net;

namespace Korval.Screens;

/// <summary>The two slot machines that are played in a game window: fruits and war. Each entry sets the symbols of a spin.</summary>
internal static class SmallSlotsGallery
{
    /// <summary>
    /// Key both opens the window and forms the path of its controls. Area is the part of the canvas
    /// that the films of this slot record.
    /// </summary>
    private sealed record TestedSlot(string Name, string Key, string StartCommand, Box Area)
    {
        /// <summary>
        /// Ends with a slash, so a control name can be added directly, as in "spin" or "bets/tab2".
        /// </summary>
        public string WindowPath => $"Windows/{Key}/window/";
    }

    private static readonly TestedSlot
        fruitSlot = new("fruits", FruitsGame.Info.Id, "KEOHOLO.START", Box.OnCanvas(353, 90, 1000, 764)),
        warSlot = new("war", WarGame.Info.Id, "GUMMY.START", Box.OnCanvas(473, 221, 760, 494));

    /// <summary>
    /// These fields must stay above Entries. Static initialisers run from top to bottom, and
    /// Entries passes the delegates by value while it is built, so a field placed below it would
    /// still be null at that time.
    /// </summary>
    private static readonly Action<OutgoingRequest>
        watermelonLineReply = CreateFruitReply("watermelon banana coconut orange watermelon durian pineapple mangosteen watermelon dragon-fruit orange banana coconut pineapple mangosteen", 240_000, "1-5-9"),
        twoWinningLinesReply = CreateFruitReply("banana orange coconut banana orange durian banana orange watermelon dragon-fruit orange banana coconut pineapple mangosteen", 50_000, "1-4-7", "2-5-8"),
        durianLineReply = CreateFruitReply("durian banana coconut orange durian coconut pineapple mangosteen durian dragon-fruit orange banana coconut pineapple mangosteen", 1_000_000, "1-5-9"),
        watermelonJackpotReply = CreateFruitReply("watermelon banana coconut orange watermelon durian pineapple mangosteen watermelon dragon-fruit orange banana coconut pineapple mangosteen", 12_845_300, "1-5-9"),
        twoElephantsReply = CreateWarReply("a-a-d", 50_000, "0-1"), outerPairReply = CreateWarReply("b-e-b", 4_000, "0-2"), threeFlagsReply = CreateWarReply("c-c-c", 500_000, "0-1-2"),
        threeElephantsReply = CreateWarReply("a-a-a", 4_212_500, "0-1-2"), losingWarReply = CreateWarReply("a-e-h", 0, "");

    /// <summary>
    /// Writes the number of cells, their names, a 0, the win, the winning lines and two flags.
    /// Lines count cells from 1: in "1-5-9" cells 1, 5 and 9 are the three watermelons. The flags
    /// depend on the amount alone: 1,000,000 gives true and false, 12,845,300 gives false and true,
    /// and 240,000 gives false twice. The order of the writes is the format of the message.
    /// </summary>
    private static Action<OutgoingRequest> CreateFruitReply(string fruitNames, int winAmount, params string[] winningLines) => reply =>
    {
        string[] cells = fruitNames.Split(' ');
        reply.WriteInt(cells.Length);
        Array.ForEach(cells, fruit => reply.WriteString(fruit));
        reply.WriteInt(0).WriteInt(winAmount).WriteInt(winningLines.Length);
        Array.ForEach(winningLines, line => reply.WriteString(line));
        reply.WriteBool(winAmount == 1_000_000).WriteBool(winAmount > 1_000_000);
    };

    /// <summary>
    /// Unlike the fruit lines, the reels count from 0: "b-e-b" wins with "0-2", the first and
    /// third. Here the flags change at 500,000: exactly that amount sets the first, and 4,212,500
    /// sets the second.
    /// </summary>
    private static Action<OutgoingRequest> CreateWarReply(string symbols, int winAmount, string winningReelIndexes) => reply =>
        reply.WriteString(symbols).WriteInt(winAmount).WriteString(winningReelIndexes).WriteBool(winAmount == 500_000).WriteBool(winAmount > 500_000);

    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry(fruitSlot, "-start", watermelonLineReply, 0, clickPath: ""),
        CreateEntry(fruitSlot, "", watermelonLineReply, 4, betTab: 2),
        CreateEntry(fruitSlot, "-lines", twoWinningLinesReply, 4, betTab: 2),
        CreateEntry(fruitSlot, "-runs", watermelonLineReply, 0.9),
        CreateEntry(fruitSlot, "-automatic", twoWinningLinesReply, 3.2, clickPath: "automatic"),
        CreateEntry(fruitSlot, "-bigwin", durianLineReply, 5, betTab: 2),
        CreateEntry(fruitSlot, "-jackpot", watermelonJackpotReply, 5, betTab: 2),
        CreateEntry(fruitSlot, "-guide", watermelonLineReply, 0.6, clickPath: "guide button"),
        CreateEntry(fruitSlot, "-best", watermelonLineReply, 0.6, clickPath: "best wins button"),
        CreateEntry(fruitSlot, "-table", twoWinningLinesReply, 4, isAtCardTable: true),
        new("fruits-no-stakes", static client =>
        {
            client.LogIn();
            // Replaces the answer to this command before the window opens, so the window gets a
            // reply with a single 0 byte.
            client.Server.OnPlayerCommand("KEOHOLO.GET_INFO", static (player, _) => player.Reply("KEOHOLO.GET_INFO", static reply => reply.WriteByte(0)));
            client.Games.OpenWindow(fruitSlot.Key);
            client.Host.Advance(1);
        }, UsesFullClient: true),
        CreateEntry(fruitSlot, "-film-wins", twoWinningLinesReply, 1.75) with { Film = new(1.15, fruitSlot.Area) },
        CreateEntry(fruitSlot, "-film-tempts", durianLineReply, 1.75) with { Film = new(1.95, fruitSlot.Area) },
        CreateEntry(warSlot, "-start", twoElephantsReply, 0, clickPath: ""),
        CreateEntry(warSlot, "", twoElephantsReply, 4, betTab: 2),
        CreateEntry(warSlot, "-outer", outerPairReply, 4, betTab: 1),
        CreateEntry(warSlot, "-lost", losingWarReply, 4, betTab: 1),
        CreateEntry(warSlot, "-bigwin", threeFlagsReply, 5, betTab: 2),
        CreateEntry(warSlot, "-jackpot", threeElephantsReply, 5, betTab: 2),
        CreateEntry(warSlot, "-guide", losingWarReply, 0.6, clickPath: "guide button"),
        CreateEntry(warSlot, "-table", twoElephantsReply, 4, isAtCardTable: true),
        CreateEntry(warSlot, "-table-guide", losingWarReply, 0.6, clickPath: "guide button", isAtCardTable: true),
        CreateEntry(warSlot, "-film-wins", twoElephantsReply, 2.5) with { Film = new(0.95, warSlot.Area) },
    ];

    /// <summary>
    /// Builds an entry whose waitSeconds count from the last click. A film starts when that wait
    /// ends: 1.75 seconds with a film of 1.15 covers the spin from 1.75 to 2.9 seconds.
    /// </summary>
    private static GalleryEntry CreateEntry(TestedSlot slot, string nameSuffix, Action<OutgoingRequest> writeReply, double waitSeconds, int betTab = 0, string clickPath = "spin", bool isAtCardTable = false) => new(slot.Name + nameSuffix, client =>
    {
        client.LogIn();
        client.Server.OnPlayerCommand(slot.StartCommand, (player, _) => player.Reply(slot.StartCommand, writeReply));
        if (isAtCardTable)
        {
            // Goes through the table list to a card table first, so the slot window opens on top
            // of a running table.
            client.Host.Click("shelf/tlmn");
            client.Host.Advance(2);
            client.Host.Click("quick");
            client.Host.Advance(9);
        }

        client.Games.OpenWindow(slot.Key);
        client.Host.Advance(0.6);
        client.Host.Click($"{slot.WindowPath}bets/tab{betTab}");
        client.Host.Advance(0.3);
        // An empty path leaves the window as it opened, with a stake chosen but nothing started.
        if (clickPath.Length > 0)
        {
            client.Host.Click(slot.WindowPath + clickPath);
        }

        client.Host.Advance(waitSeconds);
    }, UsesFullClient: true);
}
