/*
 * Checks that the balance on display does not give away a win before the game has shown it. The
 * session's balance changes as soon as the server pays, while the purse's shown balance may lag
 * behind, and the tests compare the two frame by frame. Each entry of the games table tells how to
 * open and play one game, which server command carries its result and when that result is visible.
 * A Crier on the client's connection uses that command to place a payment before or after the
 * result; it is installed before the login. The remaining tests pay directly, without playing a
 * game.
 */
using Korval.CardTable;
using Korval.Common;
using Korval.Lobby;
using Korval.Net;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.MiniGames;

/// <summary>The purse beside the games, at a house that tells a win as soon as it is decided.</summary>
public sealed class PurseTests : IDisposable
{
    /// <summary>
    /// Paid to the account by the tests themselves, whatever the game's own outcome is.
    /// </summary>
    private const long Win = 777_777;

    /// <param name="Word">Brings the result; the win is told right before it or right after it.</param>
    /// <param name="Open">Opens the game.</param>
    /// <param name="Play">Plays its first turn, or its second.</param>
    /// <param name="Shows">The player sees what has come of it.</param>
    private sealed record Game(string Word, Action<TestClient> Open, Action<TestHost, int> Play, Func<TestHost, bool> Shows);

    /// <summary>
    /// The keys are also the theory arguments. Window, Slot and Bonus build the entries for the
    /// three ways of opening a game, and a with expression replaces Play where one click on a fixed
    /// button does not make a turn.
    /// </summary>
    private static readonly Dictionary<string, Game> games = new()
    {
        ["minipoker"] = Window("minipoker", "MINIPOKER.START", "spin", ReelsRest),
        ["hoaqua"] = Window("hoaqua", "KEOHOLO.START", "spin", ReelsRest),
        ["war"] = Window("war", "GUMMY.START", "spin", ReelsRest),
        ["autochess"] = Window("autochess", "PIGS.START", "spin", ReelsRest),
        ["daptrung"] = Window("daptrung", "EGGY.START", "egg1/shell", static window => window.Find("egg1/plate")!.Active),
        ["vongquay"] = Window("vongquay", "SPIN_LUCKY_WHEEL", "spin", static window => window.Get<Button>("spin").Usable),
        ["caothap"] = Window("caothap", "CAOTHAP.START", "start", CanGuess) with
        {
            Play = static (host, _) => host.Click(host.Find("Windows/caothap/window").FindAll<Button>().First(static button => button.Node.Name is "start" or "arrow" && button.Usable).Node),
        },
        ["taixiu"] = Window("taixiu", "TAIXIU.SHOW_RESULT", "", static window => window.Find("wins")!.Active) with
        {
            Play = static (host, _) =>
            {
                // Bets can be placed only in part of each dice round, so the turn may have to wait
                // for the next one. The stake is then typed and confirmed with Enter.
                host.Until(() => host.Find("Windows/taixiu/window/tai/enter").ActiveInTree, limit: 90);
                host.Click("Windows/taixiu/window/tai/enter");
                host.Advance(0.3);
                host.Engine.Input.Type("1000");
                host.PressKey(Key.Enter);
            },
        },
        ["baucua"] = Window("baucua", "BAUCUA.SHOW_RESULT", "", static window => window.Find("gourd/shade")!.Active || window.Find("gourd/lit")!.Active) with
        {
            Play = static (host, _) =>
            {
                // As with the other dice game, waits until bets are taken; the bet counts only
                // after the accept button.
                host.Until(() => host.Find("Windows/baucua/window/gourd").Get<Button>().Usable, limit: 90);
                host.Click("Windows/baucua/window/gourd");
                host.Click("Windows/baucua/window/actions/accept");
            },
        },
        ["journey"] = Slot("Fish", "69C.START", "fish/bets/bet 100"),
        ["heroes"] = Slot("Chest", "RIDERIR.START", "chest/bets/bet 100"),
        ["pearls"] = Slot("Bird", "EGYPT.START", "tiles/bet 100"),
        ["dropball"] = Bonus("dropball", "DROPBALL.START", static answer => answer.WriteInt(500).WriteInt(0).WriteByte(0), static _ => "balls/drop", "balls/plate"),
        ["xbox"] = Bonus("xbox", "XBOX.START", static answer => answer.WriteInt(500), static turn => $"stone{turn}/closed", "find/rays"),
        ["redblack"] = Bonus("redblack", "REDBLACK.START", static answer => answer.WriteInt(500).WriteString("RED").WriteBool(false), static turn => $"egg{turn}/egg", "sum"),
    };

    /// <summary>
    /// Button is a path inside the window, and shows receives the window's node. The turn number is
    /// ignored, as the same button serves both turns.
    /// </summary>
    private static Game Window(string key, string word, string button, Func<Node, bool> shows) => new(word, client =>
    {
        client.Games.OpenWindow(key);
        client.Host.Advance(1);
    }, (host, _) => host.Click($"Windows/{key}/window/{button}"), host => shows(host.Find($"Windows/{key}/window")));

    private static Game Slot(string scene, string word, string bet) => new(word, client =>
    {
        TestHost host = client.Host;
        // Set before the scene loads, so that the scene finds the preference when it starts.
        host.Engine.Preferences.Set("needGuide", 2);
        host.Engine.Scenes.Load(scene);
        host.Until(() => host.Root.Find(bet) != null, what: "the stakes");
        host.Advance(0.3);
        host.Click("enter game");
        host.Click(bet);
        host.Advance(0.6);
    }, static (host, _) => host.Click("strip/spin"), static host => ReelsRest(host.Engine.Scenes.Current!));

    /// <summary>
    /// Here the test scripts the server's answer itself. The turn number matters because some games
    /// use up what is clicked: xbox opens stone0 in the first turn and stone1 in the second.
    /// </summary>
    private static Game Bonus(string key, string word, Action<OutgoingRequest> answer, Func<int, string> button, string shown) => new(word, client =>
    {
        client.Server.OnPlayerCommand(word, (player, _) => player.Reply(word, answer));
        Node lobby = client.Host.Engine.Scenes.Current!;
        // Runs the game on the lobby's first component, as the registry's Play only returns the
        // work to be run.
        lobby.FindAll<Component>().First().UntilDestroyed.Run(client.Host.Engine.Get<BonusGameRegistry>().Play(lobby, key, new(100, 4, IsTrial: false)));
        client.Host.Advance(1);
    }, (host, turn) => host.Click(button(turn)), host => host.Find(shown).Active);

    /// <summary>
    /// Single makes the check fail loudly if a game has no reel set or more than one.
    /// </summary>
    private static bool ReelsRest(Node game) => game.FindAll<ReelSet>().Single().IsStopped;

    /// <summary>
    /// The result is visible once the player can act again, be it with a start button or an arrow.
    /// Play clicks the first usable one of these, so the second turn may continue a game instead of
    /// starting one.
    /// </summary>
    private static bool CanGuess(Node window) => window.FindAll<Button>().Any(static button => button.Node.Name is "start" or "arrow" && button.Usable);

    /// <summary>
    /// Hands out only the names; each test looks up its entry, as the entries consist mainly of
    /// delegates.
    /// </summary>
    public static TheoryData<string> Games => [.. games.Keys];

    /// <summary>Each card table with a game beside it.</summary>
    public static TheoryData<string, string> Tables => [.. BlankGames.All.OfType<CardGameInfo>().Zip(
        ["minipoker", "hoaqua", "war", "autochess", "daptrung", "vongquay", "caothap", "minipoker", "baucua"], static (table, game) => (table.ServerKey, game))];

    private readonly TestClient client = TestClient.Whole();

    public void Dispose() => client.Dispose();

    [Theory]
    [MemberData(nameof(Games))]
    public void Gold_that_is_won_shows_when_the_game_has_shown_it(string name)
    {
        Game game = games[name];
        int turn = 0, paid = 0;
        // The callback reads turn when the result arrives, not when the link is made. So one Crier
        // pays before the result in turn 0 and after it in turn 1, and both orders are tested.
        client.Road = link => new Crier(link, client.Server.Commands.GetNumber(game.Word), word =>
        {
            if (turn == 0)
            {
                Pay();
            }

            word();
            if (turn == 1)
            {
                Pay();
            }
        });
        client.LogIn();
        TestHost host = client.Host;
        MoneyManager purse = host.Engine.Get<MoneyManager>();
        game.Open(client);
        for (; turn < 2; turn++)
        {
            // Lets the purse catch up first, so that a rise left over from earlier is not taken
            // for this turn's.
            host.Until(() => purse.ShownBalance == client.Session.chipBalance);
            long before = client.Session.chipBalance;
            game.Play(host, turn);
            long shown = purse.ShownBalance;
            // Goes on until this turn's win has been paid and its result is visible. In turn 0
            // paid is 0 until the payment makes it 1, so paid == turn means not yet paid.
            while (paid == turn || !game.Shows(host))
            {
                // The upper limit is the value of the frame before, so the display may fall with
                // the stake but not rise. After 2,000,000 and then 1,999,000, even a return to
                // 2,000,000 would fail.
                Assert.InRange(purse.ShownBalance, 0, shown);
                // Searches the screen only once the balance exceeds that from before the turn;
                // until then, the old balance may rightly be on display.
                Assert.Null(client.Session.chipBalance > before ? Gossip.About(client.Session.chipBalance, host.Root) : null);
                shown = purse.ShownBalance;
                host.Frame();
            }

            // Server and session must agree before the display is expected to follow.
            Assert.Equal(client.Account!.Gold, client.Session.chipBalance);
            host.Until(() => purse.ShownBalance > shown, limit: 3, what: "the rise");
            host.Advance(20);
        }

        void Pay()
        {
            paid++;
            client.Server.Pay(client.Account!, Win);
        }
    }

    /// <summary>
    /// Tables and games are paired by position, and Zip ends with the shorter list, so a table is
    /// tested only if the list of games has a name at its place.
    /// </summary>
    [Theory]
    [MemberData(nameof(Tables))]
    public void Nothing_at_a_table_tells_what_a_game_beside_it_has_won(string table, string name)
    {
        Game game = games[name];
        int turn = 0, paid = 0;
        // Pays after the result in both turns, unlike the test above.
        client.Road = link => new Crier(link, client.Server.Commands.GetNumber(game.Word), word =>
        {
            word();
            client.Server.Pay(client.Account!, Win);
            paid++;
        });
        client.LogIn();
        TestHost host = client.Host;
        host.Root.FindAll<GameLauncher>().First().Open(BlankGames.Of(table));
        host.Until(() => host.Root.Find("TableList/quick")?.Get<Button>() is { Usable: true }, what: "the bets");
        host.Click("TableList/quick");
        // The player must have a seat in a running match, so that there is a plate that could tell
        // the new balance too early.
        host.Until(() => client.Games.Table is TableController { isPlaying: true, MySlot: >= 0 }, limit: 60, what: "a match");
        game.Open(client);
        for (; turn < 2; turn++)
        {
            long before = client.Session.chipBalance;
            game.Play(host, turn);
            while (paid == turn || !game.Shows(host))
            {
                Assert.Null(client.Session.chipBalance <= before ? null : Gossip.About(client.Session.chipBalance, host.Root));
                host.Frame();
            }

            // Once the game has shown its result, the table must show the new balance too. Only
            // the current scene is searched here, while the loop above searches the whole root.
            host.Until(() => Gossip.About(client.Session.chipBalance, host.Engine.Scenes.Current!) != null, what: "the plate");
            host.Advance(5);
        }
    }

    [Fact]
    public void Balances_that_no_house_could_pay_do_not_stop_the_purse()
    {
        client.LogIn();
        // The jumps go beyond what a long can hold: from long.MaxValue to -5 the difference is 4
        // below long.MinValue. The purse must still end at the last balance.
        foreach (long balance in (long[])[long.MaxValue, 0, long.MaxValue, -5, 700])
        {
            client.Session.UpdateBalance("chip", balance);
        }

        client.Host.Advance(5);
        Assert.Equal(700, client.Host.Engine.Get<MoneyManager>().ShownBalance);
    }

    [Fact]
    public void Coins_are_heard_when_Gold_comes_that_no_game_tells_of()
    {
        Account player = client.LogIn();
        TestHost host = client.Host;
        List<string> heard = [];
        host.Engine.Sounds.Played += (name, _) => heard.Add(name);
        client.Server.Credit(player, History.Gift, 100_000);
        host.Advance(0.2);
        Assert.Equal(["CountDown"], heard);
        // While this routine runs, a result is on its way that will tell of the money, so the
        // payment must stay silent. The loss after it must be silent too, which leaves the one
        // sound from the gift.
        Routine result = host.Engine.Get<MoneyManager>().DelayBalance();
        client.Server.Pay(player, 100_000);
        host.Advance(0.2);
        result.Stop();
        client.Server.Pay(player, -50_000);
        host.Advance(0.2);
        Assert.Equal(["CountDown"], heard);
    }

    [Fact]
    public void A_rise_waits_for_the_results_that_were_showing_when_it_came_and_a_fall_for_none()
    {
        Account player = client.LogIn();
        TestHost host = client.Host;
        MoneyManager purse = host.Engine.Get<MoneyManager>();
        CardActionQueue table = new();
        Node screen = host.Show(new Node("screen", Box.FillParent, table));
        // Starts before the win of 1,000 and therefore holds it back; the second delay starts
        // after it and must not. The loss of 300 shows at once: from 2,000,000 the display goes to
        // 1,999,700 while the session already has 2,000,700.
        Routine first = table.DelayBalance();
        client.Server.Pay(player, 1_000);
        host.Advance(0.2);
        Routine second = table.DelayBalance(); // another window on automatic play
        client.Server.Pay(player, -300);
        host.Advance(0.1);
        Assert.Equal((1_999_700, 2_000_700), (purse.ShownBalance, client.Session.chipBalance));
        // Ending the first delay is enough to release the rise, although the second is still
        // running.
        first.Stop();
        host.Advance(2.1);
        Assert.Equal((2_000_700, false), (purse.ShownBalance, second.Done));

        second.Stop();
        // An ordinary delay in the table's queue holds a rise as well: nothing at 0.9 seconds, the
        // full amount by 3.2.
        table.Delay(1); // who has won is among what the table has yet to show
        client.Server.Pay(player, 50);
        host.Advance(0.9);
        Assert.Equal(2_000_700, purse.ShownBalance);
        host.Advance(2.3);
        Assert.Equal(2_000_750, purse.ShownBalance);

        // This delay is never stopped. Destroying the screen that holds the queue must release the
        // rise, or the purse would wait for ever.
        table.DelayBalance();
        client.Server.Pay(player, 50);
        host.Advance(3);
        Assert.Equal(2_000_750, purse.ShownBalance);
        screen.Destroy();
        host.Advance(2.1);
        Assert.Equal(2_000_800, purse.ShownBalance);
    }

    /// <summary>Two messages that the server sends one after the other can arrive half a second apart.</summary>
    [Theory]
    [InlineData("taixiu")]
    [InlineData("taixiu", "TAIXIU.BET")]
    [InlineData("baucua")]
    [InlineData("baucua", "BAUCUA.BET")]
    public void What_is_paid_before_the_dice_are_told_does_not_tell_them(string name, string? unanswered = null)
    {
        Game game = games[name];
        bool isPaid = false;
        // The outer Crier pays at once and delivers the result half a second later on the server's
        // clock. If a command is named as unanswered, an inner Crier drops its messages by never
        // calling the delivery, so the client gets no reply to its bet.
        client.Road = link => new Crier(unanswered == null ? link : new Crier(link, client.Server.Commands.GetNumber(unanswered), static _ => { }), client.Server.Commands.GetNumber(game.Word), word =>
        {
            isPaid = true;
            client.Server.Pay(client.Account!, Win);
            client.Server.Clock.After(0.5, word);
        });
        client.LogIn();
        TestHost host = client.Host;
        MoneyManager purse = host.Engine.Get<MoneyManager>();
        game.Open(client);
        game.Play(host, 0);
        long shown = purse.ShownBalance;
        // Spans the half second between payment and result, in which the display may fall but not
        // rise.
        while (!isPaid || !game.Shows(host))
        {
            Assert.InRange(purse.ShownBalance, 0, shown);
            shown = purse.ShownBalance;
            host.Frame();
        }

        host.Until(() => purse.ShownBalance > shown, limit: 6, what: "the rise");
    }

    /// <summary>Lets something happen around a word of the server.</summary>
    private sealed class Crier(IConnection inner, int command, Action<Action> around) : TappedLink(inner)
    {
        /// <summary>
        /// Reads the command number of each message and passes others on at once. A matching one is
        /// handed over as an action, so the callback decides when it is delivered, if at all;
        /// messages that come later can overtake it.
        /// </summary>
        protected override void Arrive(byte[] frame)
        {
            if (new IncomingMessage(frame).CommandNumber == command)
            {
                around(() => Deliver(frame));
            }
            else
            {
                Deliver(frame);
            }
        }
    }
}
