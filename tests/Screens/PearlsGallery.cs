using Korval.Games.Pearls;
using Korval.Kit;
using Korval.Practice;
using static Korval.Engine.Box;

namespace Korval.Screens;

/// <summary>Ngọc rồng with spins that are drawn for it.</summary>
internal static class PearlsGallery
{
    // Cells run down the first reel, then down the second; symbols count from 1.
    private static readonly SlotPlay
        line = new(1, 2, 5, 2, 1, 8, 8, 7, 1, 2, 1, 4, 1, 7, 6),
        pearls = new(8, 5, 4, 2, 8, 1, 1, 3, 8, 1, 8, 4, 8, 1, 9),
        dragon = new(9, 2, 5, 2, 9, 8, 8, 7, 9, 2, 9, 1, 9, 7, 1),
        lost = new(5, 9, 3, 2, 9, 6, 7, 4, 1, 3, 8, 5, 6, 2, 5);

    private static readonly (long Id, string Time, string Bet, string Change, string Balance)[] played =
    [
        (204815, "15-08 21:04", "10000", "750000", "1234567"), (204814, "15-08 21:04", "10000", "-200000", "484567"), (204812, "15-08 21:03", "1000", "-20000", "684567"),
        (204809, "15-08 21:02", "500", "45000", "884567"), (204803, "15-08 21:02", "100", "-2000", "839567"), (204798, "15-08 21:01", "500", "-10000", "859567"),
    ];

    private static readonly string[] wins = ["15/08-20:12|haiau_vungtau|10000|35206800|true|false", "14/08-23:40|banhbao|1000|9845120|true|true", "12/08-17:31|giomua|100|1024300|true|false", "11/08-22:58|havy_2001|500|4112000|true|false"];

    public static readonly Entry[] Entries =
    [
        Open("pearls-bets", null, 0),
        Open("pearls-first-bets", null, 0),
        Open("pearls-blind-first-bets", null, 0, blind: true),
        Open("pearls", line, 3.7),
        Open("pearls-runs", line, 1.5),
        Open("pearls-lost", lost, 3),
        Open("pearls-free", lost, 1.25, waiting: 7),
        Open("pearls-bigwin", pearls, 5),
        Open("pearls-jackpot", dragon, 5.2),
        Open("pearls-jackpot-free", dragon with { Free = 10 }, 6),
        Open("pearls-lines", null, 0.5, press: "strip/lines/open"),
        Open("pearls-guide", null, 0.5, press: "guide button"),
        Open("pearls-eggs", null, 0.5, press: "guide button", then: "guide/window/eggs"),
        Open("pearls-history", null, 0.5, press: "history button"),
        Open("pearls-wins", null, 0.5, press: "best wins button"),
        Open("film-pearls-string", line, 2.5) with { Film = new(1, On(276, 156, 1154, 594)) },
        Open("film-pearls-jackpot", dragon, 2.4) with { Film = new(1.5) },
        Open("film-pearls-water", line with { Free = 5 }, 2.3) with { Film = new(1) },
        Open("pearls-blind-rooms", null, 0, blind: true),
        Open("pearls-blind", line, 2.3, blind: true),
        Open("pearls-blind-falls", line, 0.55, blind: true),
        Open("pearls-blind-lines", null, 0.5, press: "strip/lines/open", blind: true),
        Open("pearls-blind-free", line, 2.3, waiting: 7, blind: true),
        Open("film-pearls-blind", line, 0, blind: true) with { Film = new(1.8, On(276, 136, 1430, 680)) },
        Open("film-pearls-enter", null, -1, press: "", blind: true) with { Film = new(1) },
    ];

    private static Entry Open(string name, SlotPlay? play, double seconds, string press = "spin", int waiting = 0, bool blind = false, string? then = null) => new(name, client =>
    {
        client.LogIn();
        client.Server.OnPlayerCommand("EGYPT.GET_INFO_DETAIL", (player, request) => player.Reply("EGYPT.GET_INFO_DETAIL", reply => reply
            .WriteInt(waiting).WriteInt(0).WriteString("0-1-2-3-4-5-6-7-8-9-10-11-12-13-14-15-16-17-18-19").WriteInt(1_000)));
        client.Server.OnPlayerCommand("EGYPT.START", (player, _) => (play! with { Free = waiting > 0 ? waiting - 1 : play.Free })
            .Paid(PearlsSlot.Rules, 1_000, client.Server.Jackpots[PearlsSlot.Code, 1_000]).Answer(player, "EGYPT.START"));
        client.Server.OnPlayerCommand("MATCH.HISTORY", (player, request) => player.Reply("MATCH.HISTORY", reply => reply
            .WriteList(played, static (row, play) => row.WriteLong(play.Id).WriteString(play.Time).WriteString("Ngọc rồng").WriteString(play.Bet).WriteString(play.Change).WriteString(play.Balance))
            .WriteString("").WriteString("")));
        client.Server.OnPlayerCommand("EGYPT.GLORY_BOARD", (player, _) => player.Reply("EGYPT.GLORY_BOARD", reply => reply
            .WriteList(wins, static (row, win) => row.WriteString(win))));
        PearlsGame.Add(client.Host.Engine, blind);
        client.Host.Engine.Preferences.Set("needGuide", name.Contains("first") ? 0 : 2);
        client.Host.Engine.Scenes.Load("Bird");
        client.Host.Advance(name.Contains("first") ? 6 : 4); // what a newcomer is told is typed
        if (name.EndsWith("bets", StringComparison.Ordinal) || name == "pearls-blind-rooms")
        {
            return;
        }

        client.Host.Click("tiles/bet 1000");
        if (press.Length > 0)
        {
            client.Host.Advance(1);
            client.Host.Click("bird/" + press);
            client.Host.Advance(seconds);
        }

        if (then != null)
        {
            client.Host.Click(then);
            client.Host.Advance(0.5);
        }
    }, Whole: true);
}
