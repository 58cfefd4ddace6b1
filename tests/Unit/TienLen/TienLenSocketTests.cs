/*
 * Plays ten Tiến Lên matches with two clients and a practice server connected by web sockets, then
 * checks that the clients and the server hold the same balances. One loop drives the test: it
 * measures real time, scales it and runs frames of both clients for that long. After each frame a
 * player looks at its screen and takes one step towards a match, so login, reconnection and the
 * choice of a table need no fixed script.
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

/// <summary>Complete clients over real sockets. The clocks of the server and the clients run fast and are not synchronised.</summary>
public sealed class TienLenSocketTests
{
    /// <summary>
    /// At this speed one real millisecond is 0.06 seconds of game time, and the limit of 150 real
    /// seconds below corresponds to 9,000 seconds for the ten matches.
    /// </summary>
    private const int ClockSpeed = 60, MatchCount = 10;

    private sealed class FastTimeProvider : TimeProvider
    {
        /// <summary>
        /// The frequency is not scaled along with the timestamp, so a time span measured with this
        /// provider is 60 times as long as the real one. GetUtcNow and timers keep their real
        /// speed.
        /// </summary>
        public override long GetTimestamp() => Stopwatch.GetTimestamp() * ClockSpeed;
    }

    /// <summary>A complete client whose player plays the lowest card, or passes if the server refuses that card.</summary>
    private sealed class SocketPlayer : IDisposable
    {
        private readonly string name;
        private double nextActionTime;

        public SocketPlayer(WebServer webServer, string name)
        {
            this.name = name;
            new KorvalClient(Host.Engine, new() { CreateConnection = () => new WebSocketConnection(webServer.WebSocketAddress), GameDataUrl = webServer.WebAddress }).Start();
        }

        public TestHost Host { get; } = new();
        public TLMNControler? Table => Host.Engine.Scenes.Current?.TryGet<TLMNControler>();
        public long Gold => Host.Engine.Get<SessionData>().chipBalance;

        /// <summary>
        /// Keyed by user name because each client sees the seats arranged around its own player.
        /// The sorted order lets SequenceEqual compare two clients. Needs an open table.
        /// </summary>
        public SortedDictionary<string, long> Balances =>
            new(Table!.Seats.Where(seat => seat.Player != null).ToDictionary(seat => seat.Player!.userName, seat => seat.Gold));

        /// <summary>Does what the current screen needs: logs in, closes a panel, opens a table or plays. Acts only every 0.7 seconds.</summary>
        public void ActOnScreen()
        {
            if (Host.Now < nextActionTime)
            {
                return;
            }

            nextActionTime = Host.Now + 0.7;
            // The branches go from the most blocking screen to the least: a lost connection, a
            // missing login, a covering panel or window, then the table or the lobby.
            if (Host.Find("Top/disconnected").Active)
            {
                Press("Top/disconnected/act"); // with the fast clock, a busy computer may not connect in time
                nextActionTime += 5;
            }
            else if (!Host.Engine.Get<SessionData>().loggedIn)
            {
                if (Host.Root.Find("Panels/login") is { Active: true })
                {
                    Host.Engine.Get<PlayerLogin>().DoLogin(name, "matkhau1", remember: false);
                    // With the 0.7 from above, the next attempt follows after 5.7 seconds, which
                    // gives the login time to finish before it is sent again.
                    nextActionTime += 5;
                }
            }
            else if (Host.Find("Panels").Children.Any(panel => panel.Active) || Host.Root.FindAll<GameWindow>().Any())
            {
                Host.PressKey(Key.Escape); // closes windows that have opened by themselves, such as an invitation from a friend
            }
            else if (Table is { } table)
            {
                Play(table);
            }
            else
            {
                // Press ignores a button that cannot be reached, so both can be tried in one
                // action. If the bet appears later, the next action presses it.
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
            // An accepted card leaves the hand and takes its selection with it. A card that is
            // still selected at the next action was therefore refused, and the other branch
            // passes.
            if (!hand.Cards.Any(card => card.IsSelected) && hand.Cards.Count > 0)
            {
                Host.ClickAt(hand.Cards[0].Node.ToCanvasPoint(new(20, 60)));
                Press("fire");
            }
            else
            {
                Press("unselect"); // the card was refused
                Press("pass");
            }
        }

        private bool CanPress(string path) => Host.Root.Find(path) is { } node && node.TryGet<Button>() is { AcceptsInput: true } && Host.Engine.Input.IsReachable(node);

        private void Press(string path)
        {
            if (CanPress(path))
            {
                Host.ClickAt(TestHost.GetCentre(Host.Find(path)));
            }
        }

        public void Dispose() => Host.Dispose();
    }

    [Fact]
    public async Task Clients_and_server_have_equal_balances_after_ten_matches_over_sockets()
    {
        using PracticeServer server = new(new() { RandomSeed = 5, Time = new FastTimeProvider() });
        server.Accounts.Create("maytrang", "matkhau1");
        server.Accounts.Create("haiau", "matkhau1");
        // Disposal runs in reverse order: the players first, then the web server, then the
        // practice server they depend on.
        await using WebServer webServer = await WebServer.StartAsync(server);
        using SocketPlayer first = new(webServer, "maytrang"), second = new(webServer, "haiau");
        SocketPlayer[] players = [first, second];

        int finishedMatches = 0;
        bool isMatchRunning = false;
        long startTimestamp = Stopwatch.GetTimestamp(), lastTimestamp = startTimestamp;
        while (finishedMatches < MatchCount)
        {
            await Task.Delay(1);
            Assert.True(Stopwatch.GetElapsedTime(startTimestamp).TotalSeconds < 150, $"After 150 seconds {finishedMatches} matches have been played.");
            double elapsedSeconds = Math.Min(1, Stopwatch.GetElapsedTime(lastTimestamp).TotalSeconds * ClockSpeed); // if the computer stalls, the clients must not time out
            lastTimestamp = Stopwatch.GetTimestamp();
            foreach (SocketPlayer player in players)
            {
                // The goal is relative to the player's own clock, so each client advances by the
                // same span even if their clocks differ.
                double endTime = player.Host.Now + elapsedSeconds;
                while (player.Host.Now < endTime)
                {
                    player.Host.RunFrame();
                    player.ActOnScreen();
                }
            }

            if (first.Table is { } table && table.isPlaying != isMatchRunning)
            {
                isMatchRunning = !isMatchRunning;
                // A match counts when isPlaying falls back to false, not when it rises, and only
                // while the second player is at a table too.
                finishedMatches += isMatchRunning || second.Table == null ? 0 : 1;
            }
        }

        // No balance changes between two matches, but a bot can be replaced or the next match can begin before all balances have arrived.
        for (int i = 0; i < 300 && !DoBalancesAgree(); i++)
        {
            // The players no longer act here. Each round gives the server 5 real milliseconds and
            // the clients 0.1 seconds to receive outstanding messages. The assertions below then
            // decide, and show the values that differ.
            await Task.Delay(5);
            first.Host.Advance(0.1);
            second.Host.Advance(0.1);
        }

        Assert.Equal(first.Balances, second.Balances);
        Assert.Equal(4, first.Balances.Count);
        Assert.Equal((first.Gold, second.Gold), (first.Balances["maytrang"], second.Balances["haiau"]));
        Assert.Equal((server.Accounts.Find("maytrang")!.Gold, server.Accounts.Find("haiau")!.Gold), (first.Gold, second.Gold));

        bool DoBalancesAgree() => first.Balances.Count == 4 && first.Balances.SequenceEqual(second.Balances)
            && first.Gold == first.Balances["maytrang"] && second.Gold == second.Balances["haiau"]
            && server.Accounts.Find("maytrang")!.Gold == first.Gold && server.Accounts.Find("haiau")!.Gold == second.Gold;
    }
}
