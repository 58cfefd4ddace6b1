using Korval.Games.Eggs;

namespace Korval.Screens;

/// <summary>Egg breaking, with prizes that are drawn for it.</summary>
internal static class EggGallery
{
    private const string Window = "Windows/daptrung/window/";

    public static readonly Entry[] Entries =
    [
        Open("eggs", 0, hovers: true),
        Open("eggs-cracked", 0.9),
        Open("eggs-opened", 3.2),
        Open("eggs-jackpot", 4, won: 3_642_518),
        Open("eggs-guide", 0.5, press: "guide button"),
        Open("eggs-table", 3.2, atTable: true),
        Open("film-eggs", 0) with { Film = new(2.35, Engine.Box.On(203, 140, 1300, 680)) },
        Open("film-eggs-new", 3.5) with { Film = new(0.55, Engine.Box.On(203, 140, 1300, 680)) },
    ];

    private static Entry Open(string name, double seconds, int won = 500_000, bool hovers = false, string press = "egg2/shell", bool atTable = false) => new(name, client =>
    {
        client.LogIn();
        client.Server.OnPlayerCommand("EGGY.START", (player, _) =>
        {
            client.Server.Pay(player.Player, won);
            player.Reply("EGGY.START", reply => reply.WriteInt(won).WriteBool(won > 1_000_000)
                .WriteList([1_000, 5_000, 20_000, 400, 3_642_518], static (row, gold) => row.WriteInt(gold).WriteBool(gold > 1_000_000)).WriteLong(0).WriteByte(0));
        });
        if (atTable)
        {
            client.Host.Click("shelf/tlmn");
            client.Host.Advance(2);
            client.Host.Click("quick");
            client.Host.Advance(9);
        }

        client.Games.OpenWindow(EggGame.Info.Id);
        client.Host.Advance(0.6);
        if (hovers)
        {
            client.Host.Engine.Input.Move(Kit.TestHost.MiddleOf(client.Host.Find(Window + press)));
            client.Host.Advance(0.3);
        }
        else
        {
            client.Host.Click(Window + press);
        }

        client.Host.Advance(seconds);
    }, Whole: true);
}
