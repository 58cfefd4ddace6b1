using Korval.Games.Wheel;

namespace Korval.Screens;

/// <summary>The lucky wheel with prizes that are drawn for it.</summary>
internal static class WheelGallery
{
    private const string Window = "Windows/vongquay/window/";

    public static readonly Entry[] Entries =
    [
        Open("wheel-start", 4, 0.5, press: ""),
        Open("wheel-turns", 4, 1.2),
        Open("wheel-prize", 4, 4.3),
        Open("wheel", 4, 6),
        Open("wheel-jackpot", 0, 6.2),
        Open("wheel-guide", 4, 0.5, press: "guide button"),
        Open("wheel-history", 4, 0.5, press: "history button"),
        Open("wheel-buys", 4, 0.5, press: "package1/buy"),
        Open("wheel-table", 4, 4.3, atTable: true),
        Open("film-wheel-turns", 4, 0) with { Film = new(0.95, Engine.Box.On(253, 90, 760, 780)) },
        Open("film-wheel-prize", 4, 3.2) with { Film = new(2, Engine.Box.On(253, 90, 1200, 780)) },
        Open("film-wheel-jackpot", 0, 3.2) with { Film = new(2.3, Engine.Box.On(253, 90, 1200, 780)) },
    ];

    private static Entry Open(string name, int prize, double seconds, string press = "spin", bool atTable = false) => new(name, client =>
    {
        client.LogIn();
        client.Server.OnPlayerCommand("SPIN_LUCKY_WHEEL", (player, _) =>
        {
            int won = prize == 0 ? 35_208_400 : 200_000;
            client.Server.Pay(player.Player, won);
            player.Reply("SPIN_LUCKY_WHEEL", reply => reply.WriteByte(prize).WriteString("").WriteInt(won).WriteBool(prize == 0).WriteLong(204_816));
        });
        if (atTable)
        {
            client.Host.Click("shelf/tlmn");
            client.Host.Advance(2);
            client.Host.Click("quick");
            client.Host.Advance(9);
        }

        client.Games.OpenWindow(WheelGame.Info.Id);
        client.Host.Advance(0.6);
        if (press.Length > 0)
        {
            client.Host.Click(Window + press);
        }

        client.Host.Advance(seconds);
    }, Whole: true);
}
