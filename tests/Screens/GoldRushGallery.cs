using Korval.Games.GoldRush;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>The gold rush, with a server that knows what is under the stones.</summary>
internal static class GoldRushGallery
{
    private static readonly int[] prizes = [185_000, 90_000, 320_000, 75_000, 570_000];

    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("goldrush-start", 8, []),
        CreateEntry("goldrush-found", 1, [2]),
        CreateEntry("goldrush-next", 1, [2, 7, 12, 18, 29], press: "window/find"),
        CreateEntry("goldrush-automatic", 45, []),
        CreateEntry("goldrush-end", 3, [2, 7, 12, 18, 29, 0]),
        CreateEntry("goldrush-all", 2, [], press: "all"),
        CreateEntry("film-goldrush-found", 0, [2, 7]) with { Film = new(1.4) },
        CreateEntry("film-goldrush-back", 1, [2, 7], press: "window/find") with { Film = new(0.3) },
        CreateEntry("film-goldrush-end", 0, [2, 7, 12, 18, 29, 0]) with { Film = new(2) },
    ];

    /// <param name="name">Of the picture.</param>
    /// <param name="seconds">After the last press.</param>
    /// <param name="stones">Turned over one after the other.</param>
    /// <param name="press">Something else in the end.</param>
    private static GalleryEntry CreateEntry(string name, double seconds, int[] stones, string? press = null) => new(name, client =>
    {
        BonusSlot slot = new(client, GoldRushGame.Key, GoldRushGame.Add);
        int openedCount = 0;
        slot.Answer("XBOX.GET_INFO", static player => player.Reply("XBOX.GET_INFO"));
        slot.Answer("XBOX.START", player => player.Reply("XBOX.START", reply => reply.WriteInt(openedCount < prizes.Length ? prizes[openedCount++] : 40_000)));
        slot.Answer("XBOX.SHOWUP", static player => player.Reply("XBOX.SHOWUP", static reply => reply.WriteInt(1_280_000)));
        slot.Award();
        client.Host.Advance(0.5);
        foreach (int stone in stones)
        {
            client.Host.Click($"stone{stone}/closed");
            client.Host.Advance(stone == stones[^1] ? seconds : 1);
        }

        if (press != null)
        {
            client.Host.Click(press);
        }

        if (stones.Length == 0 || press != null && !name.StartsWith("film", StringComparison.Ordinal))
        {
            client.Host.Advance(seconds);
        }
    });
}
