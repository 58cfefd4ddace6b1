using Korval.Games.RedBlack;
using Korval.Kit;
using static Korval.Engine.Box;

namespace Korval.Screens;

/// <summary>The bonus game with red and black eggs. The prizes are set here.</summary>
internal static class RedBlackGallery
{
    private const double OpenEggSeconds = 2.7;
    private static readonly int[] redEggPrizes = [40_000, 25_000, 60_000, 45_000, 1_250_000, 30_000, 70_000];

    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("redblack-start", 3, []),
        CreateEntry("redblack-next", 0, [0, 2]),
        CreateEntry("redblack-red", -1.5, [0, 2, 2]),
        CreateEntry("redblack-many", 0, [0, 1, 2, 3, 0, 1, 2]),
        CreateEntry("redblack-end", 1.5, [0, 2, 2, 1, 3, 0, 1], blackEggIndex: 6),
        CreateEntry("redblack-all", 1.5, [], clickPath: "all"),
        CreateEntry("film-redblack-red", -OpenEggSeconds, [0, 1]) with { Film = new(2.6, OnCanvas(303, 150, 1100, 660)) },
        CreateEntry("film-redblack-black", -OpenEggSeconds, [0, 1], blackEggIndex: 1) with { Film = new(3, OnCanvas(303, 150, 1100, 660)) },
    ];

    /// <param name="waitSeconds">When the picture is taken. 0 is the moment when the next egg can be opened; earlier times are negative.</param>
    /// <param name="eggs">The eggs to open, in this order.</param>
    /// <param name="blackEggIndex">The index of the black egg in <paramref name="eggs"/>, or -1 if all eggs are red.</param>
    /// <param name="clickPath">A node to click instead of the last egg.</param>
    private static GalleryEntry CreateEntry(string name, double waitSeconds, int[] eggs, int blackEggIndex = -1, string? clickPath = null) => new(name, client =>
    {
        FakeSlotMachine slot = new(client, RedBlackGame.Key, RedBlackGame.Add);
        int openedCount = 0;
        slot.SetReply("REDBLACK.START", player => player.Reply("REDBLACK.START", reply => reply
            .WriteInt(openedCount == blackEggIndex ? 0 : redEggPrizes[openedCount]).WriteString(openedCount++ == blackEggIndex ? "BLACK" : "RED").WriteBool(false)));
        slot.SetReply("REDBLACK.SHOWUP", static player => player.Reply("REDBLACK.SHOWUP", static reply => reply.WriteInt(185_000)));
        slot.StartBonusGame();
        client.Host.Advance(0.5);
        foreach (int egg in eggs.SkipLast(1))
        {
            client.Host.Click($"egg{egg}/egg");
            client.Host.Advance(OpenEggSeconds);
        }

        if (eggs.Length > 0 || clickPath != null)
        {
            client.Host.Click(clickPath ?? $"egg{eggs[^1]}/egg");
        }

        client.Host.Advance((eggs.Length > 0 ? OpenEggSeconds : 0) + waitSeconds);
    });
}
