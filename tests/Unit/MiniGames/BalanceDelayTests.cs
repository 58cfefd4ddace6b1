/*
 * Plays each listed game against a test server and checks, frame by frame, that a win shows up
 * only once the player can see the result. A Game record supplies the command that carries the
 * result and the steps to open, play and observe that game, so that the theories can treat
 * different games alike. InterceptingConnection holds that command back while a test pays the win
 * before or after delivery. The test then loops until the payment has been made and the result is
 * visible. The remaining tests drive MoneyManager or the delay routines directly, without playing
 * a game.
 */
using Korval.CardTable;
using Korval.Common;
using Korval.Lobby;
using Korval.Net;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.MiniGames;

/// <summary>Tests when winnings become visible. The server reports the new balance as soon as a win is decided, usually before the game has shown it.</summary>
public sealed class BalanceDelayTests : IDisposable
{
    /// <summary>
    /// Far above the 1,000 staked in taixiu or the 100 of the bonus games: a paid win there still
    /// leaves the balance at least 776,777 above its earlier value. The loops rely on this when
    /// they compare chipBalance with previousBalance to see whether the win has arrived.
    /// </summary>
    private const long WinAmount = 777_777;

    /// <param name="ResultCommand">The command that brings the result. The new balance arrives immediately before or after it.</param>
    /// <param name="Open">Opens the game.</param>
    /// <param name="Play">Plays a turn, given its index (0 or 1).</param>
    /// <param name="IsResultShown">Returns whether the player can see the result.</param>
    private sealed record Game(string ResultCommand, Action<TestClient> Open, Action<TestHost, int> Play, Func<TestHost, bool> IsResultShown);

    /// <summary>
    /// Maps the name used in the theories to the steps for that game. Where one click on a fixed
    /// button is not enough to play a turn, the entry replaces Play through "with", and the button
    /// name passed to CreateWindowGame no longer matters.
    /// </summary>
    private static readonly Dictionary<string, Game> games = new()
    {
        ["minipoker"] = CreateWindowGame("minipoker", "MINIPOKER.START", "spin", AreReelsStopped),
        ["hoaqua"] = CreateWindowGame("hoaqua", "KEOHOLO.START", "spin", AreReelsStopped),
        ["war"] = CreateWindowGame("war", "GUMMY.START", "spin", AreReelsStopped),
        ["autochess"] = CreateWindowGame("autochess", "PIGS.START", "spin", AreReelsStopped),
        ["daptrung"] = CreateWindowGame("daptrung", "EGGY.START", "egg1/shell", static window => window.Find("egg1/plate")!.Active),
        ["vongquay"] = CreateWindowGame("vongquay", "SPIN_LUCKY_WHEEL", "spin", static window => window.Get<Button>("spin").Usable),
        ["caothap"] = CreateWindowGame("caothap", "CAOTHAP.START", "start", CanGuess) with
        {
            Play = static (host, _) => host.Click(host.Find("Windows/caothap/window").FindAll<Button>().First(static button => button.Node.Name is "start" or "arrow" && button.Usable).Node),
        },
        ["taixiu"] = CreateWindowGame("taixiu", "TAIXIU.SHOW_RESULT", "", static window => window.Find("wins")!.Active) with
        {
            Play = static (host, _) =>
            {
                // The button may still be inactive when the window opens or when the second turn
                // begins, so this waits up to 90 seconds before clicking it.
                host.AdvanceUntil(() => host.Find("Windows/taixiu/window/tai/enter").ActiveInTree, maxSeconds: 90);
                host.Click("Windows/taixiu/window/tai/enter");
                // TypeText names no target node, so the click needs time to take effect before the
                // digits are typed.
                host.Advance(0.3);
                host.Engine.Input.TypeText("1000");
                host.PressKey(Key.Enter);
            },
        },
        ["baucua"] = CreateWindowGame("baucua", "BAUCUA.SHOW_RESULT", "", static window => window.Find("gourd/shade")!.Active || window.Find("gourd/lit")!.Active) with
        {
            Play = static (host, _) =>
            {
                // Waits for the symbol itself to become usable, since clicks made before that
                // would place no bet and the test would wait for a win that never comes.
                host.AdvanceUntil(() => host.Find("Windows/baucua/window/gourd").Get<Button>().Usable, maxSeconds: 90);
                host.Click("Windows/baucua/window/gourd");
                host.Click("Windows/baucua/window/actions/accept");
            },
        },
        ["journey"] = CreateSlot("Fish", "69C.START", "fish/bets/bet 100"),
        ["heroes"] = CreateSlot("Chest", "RIDERIR.START", "chest/bets/bet 100"),
        ["pearls"] = CreateSlot("Bird", "EGYPT.START", "tiles/bet 100"),
        ["dropball"] = CreateBonusGame("dropball", "DROPBALL.START", static reply => reply.WriteInt(500).WriteInt(0).WriteByte(0), static _ => "balls/drop", "balls/plate"),
        ["xbox"] = CreateBonusGame("xbox", "XBOX.START", static reply => reply.WriteInt(500), static turn => $"stone{turn}/closed", "find/rays"),
        ["redblack"] = CreateBonusGame("redblack", "REDBLACK.START", static reply => reply.WriteInt(500).WriteString("RED").WriteBool(false), static turn => $"egg{turn}/egg", "sum"),
    };

    /// <summary>
    /// Builds the node paths from the key, so the window must be registered under the same name as
    /// its node below "Windows". The one second after opening lets the window settle before the
    /// first click.
    /// </summary>
    private static Game CreateWindowGame(string key, string resultCommand, string button, Func<Node, bool> isResultShown) => new(resultCommand, client =>
    {
        client.Games.OpenWindow(key);
        client.Host.Advance(1);
    }, (host, _) => host.Click($"Windows/{key}/window/{button}"), host => isResultShown(host.Find($"Windows/{key}/window")));

    /// <summary>
    /// Slots are whole scenes instead of windows, so the result check looks at the current scene.
    /// Playing starts only after a stake has been clicked, hence the wait for the stake node to
    /// exist and the pauses around the clicks.
    /// </summary>
    private static Game CreateSlot(string scene, string resultCommand, string bet) => new(resultCommand, client =>
    {
        TestHost host = client.Host;
        // Set before the scene loads, so that the value is already in place when the scene starts.
        host.Engine.Preferences.Set("needGuide", 2);
        host.Engine.Scenes.Load(scene);
        host.AdvanceUntil(() => host.Root.Find(bet) != null, conditionDescription: "the stakes");
        host.Advance(0.3);
        host.Click("enter game");
        host.Click(bet);
        host.Advance(0.6);
    }, static (host, _) => host.Click("strip/spin"), static host => AreReelsStopped(host.Engine.Scenes.Current!));

    /// <summary>
    /// The test supplies the server's answer itself, and registers it before the game starts so
    /// that the first click already gets a reply. The button depends on the turn because some games
    /// use a new object each time: xbox clicks "stone0/closed", then "stone1/closed".
    /// </summary>
    private static Game CreateBonusGame(string key, string resultCommand, Action<OutgoingRequest> writeReply, Func<int, string> button, string resultPath) => new(resultCommand, client =>
    {
        client.Server.OnPlayerCommand(resultCommand, (player, _) => player.Reply(resultCommand, writeReply));
        Node lobby = client.Host.Engine.Scenes.Current!;
        // The game runs as a routine owned by a component of the lobby, so it ends with that
        // component. This needs the lobby to be the current scene, which is why Open is called
        // after LogIn.
        lobby.FindAll<Component>().First().UntilDestroyed.Run(client.Host.Engine.Get<BonusGameRegistry>().Play(lobby, key, new(100, 4, IsTrial: false)));
        client.Host.Advance(1);
    }, (host, turn) => host.Click(button(turn)), host => host.Find(resultPath).Active);

    /// <summary>
    /// Single throws unless exactly one ReelSet lies below the node, so a wrong node fails the test
    /// instead of counting as stopped.
    /// </summary>
    private static bool AreReelsStopped(Node game) => game.FindAll<ReelSet>().Single().IsStopped;

    /// <summary>
    /// Uses the same button condition as Play for caothap: as soon as the result counts as shown,
    /// there is also a button with which the next turn can be played.
    /// </summary>
    private static bool CanGuess(Node window) => window.FindAll<Button>().Any(static button => button.Node.Name is "start" or "arrow" && button.Usable);

    /// <summary>
    /// Passes names instead of records, so that each case has a readable label; the tests look up
    /// the record in games.
    /// </summary>
    public static TheoryData<string> Games => [.. games.Keys];

    /// <summary>All card tables, each with a mini game that is played next to it.</summary>
    public static TheoryData<string, string> Tables => [.. PlaceholderGames.AllGames.OfType<CardGameInfo>().Zip(
        ["minipoker", "hoaqua", "war", "autochess", "daptrung", "vongquay", "caothap", "minipoker", "baucua"], static (table, game) => (table.ServerKey, game))];

    /// <summary>
    /// xUnit creates an instance of the class per test case, so balances and open windows do not
    /// carry over from one case to the next.
    /// </summary>
    private readonly TestClient client = TestClient.CreateFullClient();

    public void Dispose() => client.Dispose();

    /// <summary>
    /// Covers both orders of arrival in one run: turn 0 pays before the result is delivered, turn 1
    /// pays after it.
    /// </summary>
    [Theory]
    [MemberData(nameof(Games))]
    public void Winnings_are_shown_only_after_the_game_has_shown_its_result(string name)
    {
        Game game = games[name];
        int turn = 0, paymentCount = 0;
        // Set before LogIn, so that the connection is already wrapped when commands start to
        // arrive. The callback captures the variable turn itself and therefore sees its value at
        // the moment of delivery.
        client.WrapConnection = connection => new InterceptingConnection(connection, client.Server.Commands.GetNumber(game.ResultCommand), deliver =>
        {
            if (turn == 0)
            {
                Pay();
            }

            deliver();
            if (turn == 1)
            {
                Pay();
            }
        });
        client.LogIn();
        TestHost host = client.Host;
        MoneyManager money = host.Engine.Get<MoneyManager>();
        game.Open(client);
        for (; turn < 2; turn++)
        {
            // Starts each turn with nothing held back; otherwise an increase left over from the
            // previous turn would look like an early win.
            host.AdvanceUntil(() => money.ShownBalance == client.Session.chipBalance);
            long previousBalance = client.Session.chipBalance;
            game.Play(host, turn);
            long lastShownBalance = money.ShownBalance;
            // Before the payment of a turn paymentCount equals turn, afterwards it is one higher.
            // Checking only IsResultShown could end the loop at once, for example because the
            // reels have not started yet.
            while (paymentCount == turn || !game.IsResultShown(host))
            {
                // The shown balance may fall, as when the stake is deducted, but must not rise
                // from one frame to the next.
                Assert.InRange(money.ShownBalance, 0, lastShownBalance);
                // Looks for the new balance in the labels of the whole tree, not just in
                // MoneyManager. It searches only after the balance has risen, because until then
                // the number may rightly be on screen.
                Assert.Null(client.Session.chipBalance > previousBalance ? GoldLabelFinder.FindFirstLabelPath(client.Session.chipBalance, host.Root) : null);
                lastShownBalance = money.ShownBalance;
                host.RunFrame();
            }

            // The session already knows the true balance; only its display was delayed.
            Assert.Equal(client.Account!.Gold, client.Session.chipBalance);
            host.AdvanceUntil(() => money.ShownBalance > lastShownBalance, maxSeconds: 3, conditionDescription: "the balance to increase");
            host.Advance(20);
        }

        void Pay()
        {
            paymentCount++;
            client.Server.Cashier.Pay(client.Account!, WinAmount);
        }
    }

    /// <summary>
    /// Tables pairs its entries with Zip, which stops at the shorter list, so a tenth table is
    /// tested only once a tenth game name is added.
    /// </summary>
    [Theory]
    [MemberData(nameof(Tables))]
    public void A_card_table_does_not_reveal_mini_game_winnings_early(string table, string name)
    {
        Game game = games[name];
        int turn = 0, paymentCount = 0;
        client.WrapConnection = connection => new InterceptingConnection(connection, client.Server.Commands.GetNumber(game.ResultCommand), deliver =>
        {
            deliver();
            client.Server.Cashier.Pay(client.Account!, WinAmount);
            paymentCount++;
        });
        client.LogIn();
        TestHost host = client.Host;
        host.Root.FindAll<GameLauncher>().First().Open(PlaceholderGames.GetCardGame(table));
        host.AdvanceUntil(() => host.Root.Find("TableList/quick")?.Get<Button>() is { Usable: true }, conditionDescription: "the bets");
        host.Click("TableList/quick");
        // Waits until the player has a seat in a running match, so that the table is in play when
        // the mini game opens.
        host.AdvanceUntil(() => client.Games.Table is TableController { isPlaying: true, MySlot: >= 0 }, maxSeconds: 60, conditionDescription: "a match");
        game.Open(client);
        for (; turn < 2; turn++)
        {
            long previousBalance = client.Session.chipBalance;
            game.Play(host, turn);
            while (paymentCount == turn || !game.IsResultShown(host))
            {
                Assert.Null(client.Session.chipBalance <= previousBalance ? null : GoldLabelFinder.FindFirstLabelPath(client.Session.chipBalance, host.Root));
                host.RunFrame();
            }

            // The balance must eventually appear, which also shows that the label search can find
            // it. For slots the current scene is the one that Open loaded, no longer the table.
            host.AdvanceUntil(() => GoldLabelFinder.FindFirstLabelPath(client.Session.chipBalance, host.Engine.Scenes.Current!) != null, conditionDescription: "the balance on the new screen");
            host.Advance(5);
        }
    }

    /// <summary>
    /// The updates follow each other without a frame in between. The step from long.MaxValue to -5
    /// spans long.MaxValue + 5, which does not fit in a long, and still the last value must be the
    /// one shown.
    /// </summary>
    [Fact]
    public void A_valid_balance_is_shown_even_after_impossible_balances()
    {
        client.LogIn();
        foreach (long balance in (long[])[long.MaxValue, 0, long.MaxValue, -5, 700])
        {
            client.Session.UpdateBalance("chip", balance);
        }

        client.Host.Advance(5);
        Assert.Equal(700, client.Host.Engine.Get<MoneyManager>().ShownBalance);
    }

    [Fact]
    public void Gold_received_outside_a_game_plays_a_coin_sound()
    {
        Account player = client.LogIn();
        TestHost host = client.Host;
        List<string> playedSounds = [];
        // Subscribes after the login, so that only sounds from the credit onwards are recorded.
        host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        client.Server.Cashier.Credit(player, PaymentKind.Gift, 100_000);
        host.Advance(0.2);
        Assert.Equal(["CountDown"], playedSounds);
        // The delay has to run before the payment arrives, since it holds back only increases that
        // come later.
        Routine balanceDelay = host.Engine.Get<MoneyManager>().DelayBalance();
        client.Server.Cashier.Pay(player, 100_000);
        host.Advance(0.2);
        balanceDelay.Stop();
        client.Server.Cashier.Pay(player, -50_000);
        host.Advance(0.2);
        // The list still has its single entry: neither the delayed gain of 100,000 nor the loss of
        // 50,000 has added a sound.
        Assert.Equal(["CountDown"], playedSounds);
    }

    [Fact]
    public void Only_balance_increases_are_delayed_until_pending_results_are_shown()
    {
        Account player = client.LogIn();
        TestHost host = client.Host;
        MoneyManager money = host.Engine.Get<MoneyManager>();
        CardActionQueue table = new();
        Node screen = host.Show(new Node("screen", Box.FillParent, table));
        Routine firstDelay = table.DelayBalance();
        client.Server.Cashier.Pay(player, 1_000);
        host.Advance(0.2);
        Routine secondDelay = table.DelayBalance(); // as if another game window had started a turn
        client.Server.Cashier.Pay(player, -300);
        host.Advance(0.1);
        // Starting from 2,000,000, the session holds 2,000,000 + 1,000 - 300 = 2,000,700. The
        // display has applied only the loss and shows 1,999,700.
        Assert.Equal((1_999_700, 2_000_700), (money.ShownBalance, client.Session.chipBalance));
        firstDelay.Stop();
        host.Advance(2.1);
        // The 1,000 arrived before the second delay began, so that delay does not hold it back
        // although it is still running.
        Assert.Equal((2_000_700, false), (money.ShownBalance, secondDelay.Done));

        secondDelay.Stop();
        table.Delay(1); // the table has not shown the winner yet
        client.Server.Cashier.Pay(player, 50);
        host.Advance(0.9);
        Assert.Equal(2_000_700, money.ShownBalance);
        host.Advance(2.3);
        Assert.Equal(2_000_750, money.ShownBalance);

        // This delay is never stopped by hand. Destroying the screen that carries the queue must
        // end it, or the last 50 would stay hidden for good.
        table.DelayBalance();
        client.Server.Cashier.Pay(player, 50);
        host.Advance(3);
        Assert.Equal(2_000_750, money.ShownBalance);
        screen.Destroy();
        host.Advance(2.1);
        Assert.Equal(2_000_800, money.ShownBalance);
    }

    /// <summary>The server sends the prize half a second before the result.</summary>
    [Theory]
    [InlineData("taixiu")]
    [InlineData("taixiu", "TAIXIU.BET")]
    [InlineData("baucua")]
    [InlineData("baucua", "BAUCUA.BET")]
    public void Winnings_paid_before_the_dice_result_are_hidden_until_the_result(string name, string? droppedCommand = null)
    {
        Game game = games[name];
        bool isPaid = false;
        // If a command is to be dropped, two interceptors are nested: the inner one swallows it by
        // never calling its delivery action, and the outer one handles the result. The winnings
        // must stay hidden even though the client never received the dropped command.
        client.WrapConnection = connection => new InterceptingConnection(droppedCommand == null ? connection : new InterceptingConnection(connection, client.Server.Commands.GetNumber(droppedCommand), static _ => { }), client.Server.Commands.GetNumber(game.ResultCommand), deliver =>
        {
            isPaid = true;
            client.Server.Cashier.Pay(client.Account!, WinAmount);
            client.Server.Clock.After(0.5, deliver);
        });
        client.LogIn();
        TestHost host = client.Host;
        MoneyManager money = host.Engine.Get<MoneyManager>();
        game.Open(client);
        game.Play(host, 0);
        long lastShownBalance = money.ShownBalance;
        // isPaid keeps the loop going until the win has been paid, in case the result check is
        // already true before that.
        while (!isPaid || !game.IsResultShown(host))
        {
            Assert.InRange(money.ShownBalance, 0, lastShownBalance);
            lastShownBalance = money.ShownBalance;
            host.RunFrame();
        }

        host.AdvanceUntil(() => money.ShownBalance > lastShownBalance, maxSeconds: 6, conditionDescription: "the balance to increase");
    }

    /// <summary>Intercepts a command from the server. The callback decides when the command is delivered.</summary>
    private sealed class InterceptingConnection(IConnection inner, int command, Action<Action> onCommand) : ConnectionWrapper(inner)
    {
        /// <summary>
        /// A matching frame is kept in the action passed to the callback: calling it later delays
        /// the frame, never calling it drops the frame. Other frames pass straight through and can
        /// therefore overtake one that is held back.
        /// </summary>
        protected override void OnFrameReceived(byte[] frame)
        {
            if (new IncomingMessage(frame).CommandNumber == command)
            {
                onCommand(() => DeliverToClient(frame));
            }
            else
            {
                DeliverToClient(frame);
            }
        }
    }
}
