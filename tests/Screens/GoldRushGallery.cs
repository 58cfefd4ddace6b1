using Korval.Games.GoldRush;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>The bonus game in which the player searches for gold under stones. The prizes are set here.</summary>
internal static class GoldRushGallery
{
    private static readonly int[] stonePrizes = [185_000, 90_000, 320_000, 75_000, 570_000];

    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("goldrush-start", 8, []),
        CreateEntry("goldrush-found", 1, [2]),
        CreateEntry("goldrush-next", 1, [2, 7, 12, 18, 29], clickPath: "window/find"),
        CreateEntry("goldrush-automatic", 45, []),
        CreateEntry("goldrush-end", 3, [2, 7, 12, 18, 29, 0]),
        CreateEntry("goldrush-all", 2, [], clickPath: "all"),
        CreateEntry("film-goldrush-found", 0, [2, 7]) with { Film = new(1.4) },
        CreateEntry("film-goldrush-back", 1, [2, 7], clickPath: "window/find") with { Film = new(0.3) },
        CreateEntry("film-goldrush-end", 0, [2, 7, 12, 18, 29, 0]) with { Film = new(2) },
    ];

    /// <param name="waitSeconds">Time from the last click until the picture is taken.</param>
    /// <param name="stones">The stones to turn over, in this order.</param>
    /// <param name="clickPath">A node to click after the stones.</param>
    private static GalleryEntry CreateEntry(string name, double waitSeconds, int[] stones, string? clickPath = null) => new(name, client =>
    {
        FakeSlotMachine slot = new(client, GoldRushGame.Key, GoldRushGame.Add);
        int openedCount = 0;
        slot.SetReply("XBOX.GET_INFO", static player => player.Reply("XBOX.GET_INFO"));
        slot.SetReply("XBOX.START", player => player.Reply("XBOX.START", reply => reply.WriteInt(openedCount < stonePrizes.Length ? stonePrizes[openedCount++] : 40_000)));
        slot.SetReply("XBOX.SHOWUP", static player => player.Reply("XBOX.SHOWUP", static reply => reply.WriteInt(1_280_000)));
        slot.StartBonusGame();
        client.Host.Advance(0.5);
        foreach (int stone in stones)
        {
            client.Host.Click($"stone{stone}/closed");
            client.Host.Advance(stone == stones[^1] ? waitSeconds : 1);
        }

        if (clickPath != null)
        {
            client.Host.Click(clickPath);
        }

        if (stones.Length == 0 || clickPath != null && !name.StartsWith("film", StringComparison.Ordinal))
        {
            client.Host.Advance(waitSeconds);
        }
    });
}
