using Korval.Games.RedBlack;
using Korval.Kit;
using static Korval.Engine.Box;

namespace Korval.Screens;

/// <summary>The red and black eggs, with a server that knows what is in them.</summary>
internal static class RedBlackGallery
{
    private const double OneEgg = 2.7;
    private static readonly int[] found = [40_000, 25_000, 60_000, 45_000, 1_250_000, 30_000, 70_000];

    public static readonly Entry[] Entries =
    [
        Open("redblack-start", 3, []),
        Open("redblack-next", 0, [0, 2]),
        Open("redblack-red", -1.5, [0, 2, 2]),
        Open("redblack-many", 0, [0, 1, 2, 3, 0, 1, 2]),
        Open("redblack-end", 1.5, [0, 2, 2, 1, 3, 0, 1], black: 6),
        Open("redblack-all", 1.5, [], press: "all"),
        Open("film-redblack-red", -OneEgg, [0, 1]) with { Film = new(2.6, On(303, 150, 1100, 660)) },
        Open("film-redblack-black", -OneEgg, [0, 1], black: 1) with { Film = new(3, On(303, 150, 1100, 660)) },
    ];

    /// <param name="name">Of the picture.</param>
    /// <param name="seconds">After the last egg, when another one could follow.</param>
    /// <param name="eggs">Opened one after the other.</param>
    /// <param name="black">The number of the egg that is full of smoke, from 0.</param>
    /// <param name="press">A button, in the end.</param>
    private static Entry Open(string name, double seconds, int[] eggs, int black = -1, string? press = null) => new(name, client =>
    {
        BonusSlot slot = new(client, RedBlackGame.Key, RedBlackGame.Add);
        int opened = 0;
        slot.Answer("REDBLACK.START", player => player.Reply("REDBLACK.START", reply => reply
            .WriteInt(opened == black ? 0 : found[opened]).WriteString(opened++ == black ? "BLACK" : "RED").WriteBool(false)));
        slot.Answer("REDBLACK.SHOWUP", static player => player.Reply("REDBLACK.SHOWUP", static reply => reply.WriteInt(185_000)));
        slot.Award();
        client.Host.Advance(0.5);
        foreach (int egg in eggs.SkipLast(1))
        {
            client.Host.Click($"egg{egg}/egg");
            client.Host.Advance(OneEgg);
        }

        if (eggs.Length > 0 || press != null)
        {
            client.Host.Click(press ?? $"egg{eggs[^1]}/egg");
        }

        client.Host.Advance((eggs.Length > 0 ? OneEgg : 0) + seconds);
    });
}
