using Korval.Kit;
using Korval.Practice;

namespace Korval.Screens;

/// <summary>Tây du ký with spins that are drawn for it.</summary>
internal static class JourneyGallery
{
    // A line of three, the same one with four, five times the king, free spins and a line, eight balls.
    private static readonly SlotPlay
        line = new(5, 8, 3, 2, 1, 8, 7, 4, 8, 3, 9, 4, 6, 2, 5),
        four = new(5, 8, 3, 2, 1, 8, 7, 4, 8, 3, 9, 8, 6, 2, 5),
        king = new(3, 9, 5, 9, 8, 8, 8, 7, 9, 9, 8, 1, 7, 9, 1),
        free = new(6, 4, 2, 1, 6, 2, 6, 6, 2, 4, 6, 5, 2, 2, 8),
        balls = new(6, 6, 5, 8, 9, 5, 6, 5, 2, 5, 5, 2, 2, 2, 3),
        lost = new(5, 8, 3, 2, 1, 6, 7, 4, 9, 3, 9, 8, 6, 2, 5);

    public static readonly Entry[] Entries =
    [
        Open("journey-bets", null, 0),
        Open("journey-first", null, 0),
        Open("journey-first-lines", null, 0),
        Open("journey", line, 3),
        Open("journey-runs", line, 0.9),
        Open("journey-lost", lost, 3),
        Then(Open("journey-free", free, 6.2), static client =>
        {
            client.Host.Click("strip/spin"); // the night falls with the first free spin
            client.Host.Advance(5.6);
        }),
        Open("journey-bigwin", four, 4.8),
        Open("journey-jackpot", king, 7.5),
        Balls("journey-balls-start", 4.5 + 3),
        Balls("journey-balls-rolls", 4.5 + 15 + 2 + 9),
        Balls("journey-balls-waits", 4.5 + 16),
        Balls("journey-balls", 6, static client => Drop(client, 3)),
        Balls("journey-balls-end", 6, static client =>
        {
            Drop(client, 8);
            client.Host.Advance(4);
        }),
        Balls("journey-balls-total", 6, static client =>
        {
            client.Host.Click("balls/open all");
            client.Host.Until(() => client.Host.Root.Find("fish/balls") == null);
            client.Host.Advance(2.5);
        }),
        Film("film-journey-starts", 0, 0.75),
        Film("film-journey-stops", 1.5, 1.95),
        Film("film-journey-wins", 2.1, 1.95),
        Film("film-journey-night", 0, 0.95, isFree: true),
        new("film-journey-again", static client =>
        {
            client.LogIn();
            client.Host.Engine.Preferences.Set("needGuide", 2);
            foreach (string scene in new[] { "Fish", "Lobby" })
            {
                client.Host.Engine.Scenes.Load(scene);
                client.Host.Advance(4);
            }

            client.Host.Click("shelf/fish"); // without the curtain of the first time
        }, Whole: true, new(0.95)),
        Open("film-journey-jackpot", king, 5.3) with { Film = new(2.35) },
        Open("film-journey-peeks", null, 0, press: "best wins button") with { Film = new(0.55) },
        Balls("film-journey-balls-come", 4.3) with { Film = new(0.75) },
        Balls("film-journey-ball", 6, static client => client.Host.Click("balls/strip/drop")) with { Film = new(0.75) },
        Balls("film-journey-ball-lands", 6, static client =>
        {
            client.Host.Click("balls/strip/drop");
            client.Host.Advance(1.2);
            client.Host.Click("balls/strip/drop");
        }) with { Film = new(0.95) },
        Balls("film-journey-total", 6, static client =>
        {
            client.Host.Click("balls/open all");
            client.Host.Advance(0.1);
        }) with { Film = new(1.15) },
        Open("journey-lines", null, 0.5, press: "strip/lines/open"),
        Open("journey-guide", null, 0.5, press: "guide button"),
        Open("journey-history", null, 0.5, press: "history button"),
        Open("journey-wins", null, 0.5, press: "best wins button"),
    ];

    private static void Drop(TestClient client, int balls)
    {
        for (int i = 0; i < balls; i++)
        {
            client.Host.Click("balls/strip/drop");
            client.Host.Advance(0.8);
            client.Host.Click("balls/strip/drop");
            client.Host.Advance(i < balls - 1 ? 2 : 0.8);
        }
    }

    private static Entry Then(Entry entry, Action<TestClient> more) => entry with
    {
        Arrange = client =>
        {
            entry.Arrange(client);
            more(client);
        },
    };

    private static Entry Film(string name, double from, double seconds, bool isFree = false)
    {
        Entry entry = Open(name, line with { Free = isFree ? 5 : 0 }, from);
        return entry with
        {
            Arrange = client =>
            {
                entry.Arrange(client);
                if (isFree)
                {
                    client.Host.Advance(6);
                    client.Host.Click("strip/spin");
                }
            },
            Film = new(seconds),
        };
    }

    private static Entry Balls(string name, double seconds, Action<TestClient>? then = null)
    {
        Entry entry = Open(name, balls, seconds);
        return entry with
        {
            Arrange = client =>
            {
                int[] prizes = [50_000, 20_000, 500_000];
                int ball = 0;
                client.Server.OnPlayerCommand("DROPBALL.START", (player, _) =>
                {
                    int prize = prizes[ball++ % 3];
                    client.Server.Pay(player.Player, prize);
                    player.Reply("DROPBALL.START", reply => reply.WriteInt(prize).WriteInt(0).WriteByte(0));
                });
                client.Server.OnPlayerCommand("DROPBALL.SHOWUP", static (player, _) => player.Reply("DROPBALL.SHOWUP", static reply => reply.WriteInt(1_910_000)));
                entry.Arrange(client);
                then?.Invoke(client);
            },
        };
    }

    private static Entry Open(string name, SlotPlay? play, double seconds, string press = "spin") => new(name, client =>
    {
        client.LogIn();
        client.Server.OnPlayerCommand("69C.START", (player, _) => play!.Paid(JourneySlot.Rules, 10_000, client.Server.Jackpots[JourneySlot.Code, 10_000]).Answer(player, "69C.START"));
        client.Host.Engine.Preferences.Set("needGuide", name.StartsWith("journey-first", StringComparison.Ordinal) ? 0 : 2);
        client.Host.Engine.Scenes.Load("Fish");
        client.Host.Advance(name == "journey-first" ? 6 : 4); // what a newcomer is told is typed
        if (name == "journey-first-lines")
        {
            client.Host.Click("first guide/spot");
            client.Host.Advance(0.4);
            client.Host.Click("first guide/spot");
            client.Host.Advance(3);
        }
        else if (name is not ("journey-bets" or "journey-first"))
        {
            client.Host.Click("bets/window/bet 10000");
            client.Host.Advance(0.4);
            client.Host.Click("fish/" + press);
            client.Host.Advance(seconds);
        }
    }, Whole: true);
}
