/*
 * Builds the test scenes of a prize wheel window, with a scripted server that decides the prize.
 * CreateEntry returns an entry whose script logs in, registers the answer to a spin, may first sit
 * down at a card table, opens the window, clicks one control and waits. The answer has to be
 * registered before the click, because a spin asks the server for it.
 */
using Korval.Games.Wheel;

namespace Korval.Screens;

/// <summary>The lucky wheel. Each entry sets the prize.</summary>
internal static class WheelGallery
{
    private const string WindowPath = "Windows/vongquay/window/";

    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("wheel-start", 4, 0.5, clickPath: ""),
        CreateEntry("wheel-turns", 4, 1.2),
        CreateEntry("wheel-prize", 4, 4.3),
        CreateEntry("wheel", 4, 6),
        CreateEntry("wheel-jackpot", 0, 6.2),
        CreateEntry("wheel-guide", 4, 0.5, clickPath: "guide button"),
        CreateEntry("wheel-history", 4, 0.5, clickPath: "history button"),
        CreateEntry("wheel-buys", 4, 0.5, clickPath: "package1/buy"),
        CreateEntry("wheel-table", 4, 4.3, isAtCardTable: true),
        CreateEntry("film-wheel-turns", 4, 0) with { Film = new(0.95, Engine.Box.OnCanvas(253, 90, 760, 780)) },
        CreateEntry("film-wheel-prize", 4, 3.2) with { Film = new(2, Engine.Box.OnCanvas(253, 90, 1200, 780)) },
        CreateEntry("film-wheel-jackpot", 0, 3.2) with { Film = new(2.3, Engine.Box.OnCanvas(253, 90, 1200, 780)) },
    ];

    private static GalleryEntry CreateEntry(string name, int prizeIndex, double waitSeconds, string clickPath = "spin", bool isAtCardTable = false) => new(name, client =>
    {
        client.LogIn();
        client.Server.OnPlayerCommand("SPIN_LUCKY_WHEEL", (player, _) =>
        {
            // Index 0 is the jackpot: it pays 35,208,400 and sets the boolean in the reply. Any
            // other index pays 200,000 and leaves it false.
            int winAmount = prizeIndex == 0 ? 35_208_400 : 200_000;
            // The payment comes before the reply, so the server has already booked the win when
            // the client hears of it.
            client.Server.Cashier.Pay(player.Player, winAmount);
            player.Reply("SPIN_LUCKY_WHEEL", reply => reply.WriteByte(prizeIndex).WriteString("").WriteInt(winAmount).WriteBool(prizeIndex == 0).WriteLong(204_816));
        });
        if (isAtCardTable)
        {
            client.Host.Click("shelf/tlmn");
            client.Host.Advance(2);
            client.Host.Click("quick");
            client.Host.Advance(9);
        }

        client.Games.OpenWindow(WheelGame.Info.Id);
        client.Host.Advance(0.6);
        // An empty path skips the click, so "wheel-start" shows the window before any spin.
        if (clickPath.Length > 0)
        {
            client.Host.Click(WindowPath + clickPath);
        }

        client.Host.Advance(waitSeconds);
    }, UsesFullClient: true);
}
