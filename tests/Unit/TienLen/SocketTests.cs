/*
 * Plays ten matches with two whole clients and two bots against a practice server over real web
 * sockets, then compares the balances on both screens with the server's accounts. One loop drives
 * everything: it measures the real time passed, runs each client's frames up to sixty times that,
 * and lets its Guest look at the screen after every frame. Guest acts only through what a player
 * could press, apart from the login. The server runs on its own threads with a clock of the same
 * speed, so the two sides meet only through the sockets.
 */
using System.Diagnostics;
using Korval.Boot.Login;
using Korval.CardTable;
using Korval.Common;
using Korval.Games;
using Korval.Games.TienLen;
using Korval.MiniGames;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.TienLen;

/// <summary>Whole clients over real sockets. The server's clock and theirs run fast, not in step.</summary>
public sealed class SocketTests
{
    /// <summary>
    /// One real second counts as a minute for the server and the clients.
    /// </summary>
    private const int Speed = 60, Matches = 10;

    private sealed class FastTime : TimeProvider
    {
        /// <summary>
        /// Only timestamps are sped up. Durations worked out from them grow sixtyfold because the
        /// frequency stays the same, while the calendar time and the timers of TimeProvider keep
        /// their real pace.
        /// </summary>
        public override long GetTimestamp() => Stopwatch.GetTimestamp() * Speed;
    }

    /// <summary>A whole client whose player plays his lowest card, or passes.</summary>
    private sealed class Guest : IDisposable
    {
        private readonly string name;
        /// <summary>
        /// The moment on the host's clock before which Look does nothing.
        /// </summary>
        private double next;

        public Guest(WebServer web, string name)
        {
            this.name = name;
            new KorvalClient(Host.Engine, new() { CreateConnection = () => new WebSocketConnection(web.GameAddress), GameDataUrl = web.DataAddress }).Start();
        }

        public TestHost Host { get; } = new();
        /// <summary>
        /// Null while another scene is shown, so callers check it before they use the seats.
        /// </summary>
        public TLMNControler? Table => Host.Engine.Scenes.Current?.TryGet<TLMNControler>();
        public long Gold => Host.Engine.Get<SessionData>().chipBalance;

        /// <summary>
        /// Sorted by name because each client seats the players from its own slot, and the two
        /// lists could not be compared in seat order. It may be read only while a table is open.
        /// </summary>
        public SortedDictionary<string, long> Balances =>
            new(Table!.Seats.Where(seat => seat.Player != null).ToDictionary(seat => seat.Player!.userName, seat => seat.Gold));

        /// <summary>One look at the screen, and what the player does then.</summary>
        public void Look()
        {
            if (Host.Now < next)
            {
                return;
            }

            // At most one action in 0.7 seconds, so that the client can react before the next
            // look. The branches go from what blocks most to what blocks least: a lost link, the
            // login, open panels, and only then the game.
            next = Host.Now + 0.7;
            if (Host.Find("Top/disconnected").Active)
            {
                Press("Top/disconnected/act"); // on a busy computer the link does not open within so short a second
                next += 5;
            }
            else if (!Host.Engine.Get<SessionData>().loggedIn)
            {
                if (Host.Root.Find("Panels/login") is { Active: true })
                {
                    Host.Engine.Get<PlayerLogin>().DoLogin(name, "matkhau1", remember: false);
                    // The wait of 5.7 seconds in all is not even a tenth of a real second, in
                    // which the login has to travel both ways.
                    next += 5;
                }
            }
            else if (Host.Find("Panels").Children.Any(panel => panel.Active) || Host.Root.FindAll<GameWindow>().Any())
            {
                Host.PressKey(Key.Escape); // a game opens with the login, a table closes before he gets there, friends invite him
            }
            else if (Table is { } table)
            {
                Play(table);
            }
            else
            {
                // Whichever of the two can be reached is pressed, and the other call does nothing.
                Press("tlmn");
                Press("bet0");
            }
        }

        private void Play(TLMNControler table)
        {
            if (!CanPress("fire"))
            {
                return;
            }

            OwnHand hand = Host.Find("hand").Get<OwnHand>();
            // A card still selected from an earlier look means that the server did not accept it.
            // The player then gives up and passes instead of trying the same card forever.
            if (!hand.Cards.Any(card => card.IsSelected) && hand.Cards.Count > 0)
            {
                Host.ClickAt(hand.Cards[0].Node.ToCanvasPoint(new(20, 60)));
                Press("fire");
            }
            else
            {
                Press("unselect"); // it was refused
                Press("pass");
            }
        }

        /// <summary>
        /// A button counts only if it exists, accepts input and can be reached by the pointer, so
        /// nothing is pressed through a panel that covers it.
        /// </summary>
        private bool CanPress(string path) => Host.Root.Find(path) is { } node && node.TryGet<Button>() is { AcceptsInput: true } && Host.Engine.Input.CanReach(node);

        private void Press(string path)
        {
            if (CanPress(path))
            {
                Host.ClickAt(TestHost.MiddleOf(Host.Find(path)));
            }
        }

        public void Dispose() => Host.Dispose();
    }

    [Fact]
    public async Task Two_clients_and_two_bots_play_ten_matches_and_every_balance_agrees()
    {
        using PracticeServer server = new(new() { RandomSeed = 5, Time = new FastTime() });
        server.Accounts.Create("maytrang", "matkhau1");
        server.Accounts.Create("haiau", "matkhau1");
        await using WebServer web = await WebServer.StartAsync(server);
        using Guest first = new(web, "maytrang"), second = new(web, "haiau");
        Guest[] guests = [first, second];

        int matches = 0;
        bool playing = false;
        long start = Stopwatch.GetTimestamp(), last = start;
        while (matches < Matches)
        {
            // Frees the thread for a moment so that the server and the sockets get on with their
            // work.
            await Task.Delay(1);
            Assert.True(Stopwatch.GetElapsedTime(start).TotalSeconds < 150, $"After 150 seconds {matches} matches have been played.");
            // A round of 10 real milliseconds makes 0.6 seconds of play. From about 17
            // milliseconds on, the limit of one second holds.
            double passed = Math.Min(1, Stopwatch.GetElapsedTime(last).TotalSeconds * Speed); // a stall must not eat up their patience
            last = Stopwatch.GetTimestamp();
            foreach (Guest guest in guests)
            {
                double now = guest.Host.Now + passed;
                while (guest.Host.Now < now)
                {
                    guest.Host.Frame();
                    guest.Look();
                }
            }

            // Counts a match when isPlaying falls back to false, and only if the second guest sits
            // at a table too. While the first guest has no table, the last known state stands.
            if (first.Table is { } table && table.isPlaying != playing)
            {
                playing = !playing;
                matches += playing || second.Table == null ? 0 : 1;
            }
        }

        // Between two matches all stands still, but a bot may go and another one come, and the next match may begin meanwhile.
        for (int i = 0; i < 300 && !Agree(); i++)
        {
            // At most 300 rounds, left as soon as all agree. The asserts below repeat the
            // conditions one by one, so that a failure names the balance that differs.
            await Task.Delay(5);
            first.Host.Advance(0.1);
            second.Host.Advance(0.1);
        }

        Assert.Equal(first.Balances, second.Balances);
        Assert.Equal(4, first.Balances.Count);
        Assert.Equal((first.Gold, second.Gold), (first.Balances["maytrang"], second.Balances["haiau"]));
        Assert.Equal((server.Accounts.Find("maytrang")!.Gold, server.Accounts.Find("haiau")!.Gold), (first.Gold, second.Gold));

        bool Agree() => first.Balances.Count == 4 && first.Balances.SequenceEqual(second.Balances)
            && first.Gold == first.Balances["maytrang"] && second.Gold == second.Balances["haiau"]
            && server.Accounts.Find("maytrang")!.Gold == first.Gold && server.Accounts.Find("haiau")!.Gold == second.Gold;
    }
}
