/*
 * Plays the server's part for the Tài Xỉu window and checks what the window and the floating
 * button then show, send and sound. The constructor logs a client in, registers prepared answers
 * to the enter, exit and bet commands and adds the game to the host. A test first sets the phase,
 * seconds or own bets, since the answer to entering reads these fields when the request arrives,
 * and then opens the window. From there it pushes events and advances the simulated clock to let
 * countdowns, fades and timers run.
 */
using Korval.Common;
using Korval.Games.TaiXiu;
using Korval.Look;
using Korval.MiniGames;
using Korval.Net;

namespace Korval.Tests.TaiXiu;

/// <summary>Tests the window of Tài Xỉu with prepared replies and events of the server.</summary>
public sealed partial class TaiXiuTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly NetworkConditions networkConditions = new();
    private readonly List<string> requests = [];
    private readonly List<(long Gold, int Side)> requestedBets = [];
    /// <summary>
    /// This field and the three below go into the next reply to TAIXIU.ENTER, so a change made
    /// after the window has opened is noticed only when the game enters again.
    /// </summary>
    private string phase = "bet";
    private int seconds = 40;
    private int roundNumber = 128_405;
    private (long Tai, long Xiu) ownBets;

    public TaiXiuTests()
    {
        // Set before the login, so that the connection made there is already wrapped.
        client.WrapConnection = connection => new UnreliableConnection(connection, client.Server.Clock, networkConditions);
        client.LogIn();
        client.Server.OnPlayerCommand("TAIXIU.ENTER", (session, _) =>
        {
            requests.Add("enter");
            // The values are read by position, so their order and widths must stay as the game
            // reads them. 5,000,000,000 does not fit an int, which makes the reply exercise the
            // long fields too.
            session.Reply("TAIXIU.ENTER", reply => reply.WriteString(phase).WriteByte(seconds).WriteInt(12).WriteInt(1234).WriteLong(5_000_000_000).WriteLong(70)
                .WriteLong(ownBets.Tai).WriteLong(ownBets.Xiu).WriteByte(3).WriteByte(0).WriteByte(1).WriteByte(1).WriteInt(roundNumber));
        });
        client.Server.OnPlayerCommand("TAIXIU.EXIT", (session, _) =>
        {
            requests.Add("exit");
            session.Reply("TAIXIU.EXIT");
        });
        client.Server.OnPlayerCommand("TAIXIU.BET", (session, request) =>
        {
            // Tuple elements are evaluated from left to right, so the long is taken from the
            // request before the byte. The answer comes 0.3 simulated seconds later, which leaves
            // a span in which the bet is still open.
            requestedBets.Add((request.ReadLong(), request.ReadByte()));
            client.Server.Clock.After(0.3, () => session.Reply("TAIXIU.BET"));
        });
        Host.Engine.Add(new SoundManager(Host.Engine));
        MiniGameScreens.Add(Host.Engine);
        TaiXiuGame.Add(Host.Engine);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private Node Window => Host.Find("Windows/taixiu/window");
    /// <summary>
    /// Throws with the path as its message when the node is missing, so a failing test names the
    /// element it looked for.
    /// </summary>
    private string GetText(string path) => Window.Find(path) is { } node ? node.Get<Label>().PlainText : throw new InvalidOperationException(path);
    private bool IsShown(string path) => Window.Find(path)!.ActiveInTree;

    /// <summary>From now on, messages take as long as over a real connection.</summary>
    private void SlowDownConnection(int seed = 1)
    {
        // Copies the two delay functions into the existing object instead of replacing it, because
        // the wrapped connection already holds that object.
        NetworkConditions slowConnection = NetworkConditions.CreateSlow(seed);
        (networkConditions.GetReceiveDelaySeconds, networkConditions.GetSendDelaySeconds) = (slowConnection.GetReceiveDelaySeconds, slowConnection.GetSendDelaySeconds);
    }

    private void OpenWindow()
    {
        client.Games.OpenWindow(TaiXiuGame.Info.Id);
        Host.Advance(0.6);
    }

    /// <summary>
    /// Puts a 0 byte before the body written by the callback, then runs one frame so that the game
    /// can handle the event before the test goes on.
    /// </summary>
    private void SendEvent(string command, Action<OutgoingRequest> write)
    {
        client.Connection!.Session!.SendEvent("TAIXIU." + command, message => write(message.WriteByte(0)));
        Host.RunFrame();
    }

    /// <summary>
    /// The winning side comes from the caller and is not worked out from the dice, so a test can
    /// also send a pair that does not fit. Fewer than three dice throw an IndexOutOfRangeException;
    /// further ones are ignored.
    /// </summary>
    private void ShowResult(int side, params int[] dice) =>
        SendEvent("SHOW_RESULT", message => message.WriteByte(dice[0]).WriteByte(dice[1]).WriteByte(dice[2]).WriteByte(side).WriteInt(15));

    private void Bet(string side, string amount)
    {
        Host.Click($"Windows/taixiu/window/{side}/enter");
        Host.Advance(0.3);
        Host.Engine.Input.TypeText(amount);
        Host.PressKey(Key.Enter);
    }

    /// <summary>
    /// The login alone makes the game enter once, without a window. Opening enters again, closing
    /// sends the exit, and another enter follows so that the button goes on receiving rounds.
    /// </summary>
    [Fact]
    public void The_floating_button_shows_the_round_while_the_window_is_closed()
    {
        DiceRound diceRound = Host.Engine.Get<DiceRound>();
        Host.Engine.Get<ILogin>().LoggedIn.Raise(1);
        Host.Advance(1.5);
        Assert.Equal((40, true), (diceRound.GetRemainingSeconds(Host.Now), diceRound.IsBettingOpen));

        OpenWindow();
        Assert.True(diceRound.IsWindowOpen);
        Host.Click("Windows/taixiu/window/close");
        Host.Advance(0.5);
        Assert.Equal(["enter", "enter", "exit", "enter"], requests);
        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        Assert.Equal((5, false, false), (diceRound.GetRemainingSeconds(Host.Now), diceRound.IsBettingOpen, diceRound.IsWindowOpen));
        ShowResult(1, 1, 2, 3);
        Assert.Equal(DiceSide.Xiu, diceRound.WinningSide);
        SendEvent("PREPARE", static message => message.WriteByte(5));
        Assert.Null(diceRound.WinningSide);
    }

    /// <summary>
    /// Tài wins with 6, 5 and 4, so 50,000 on Tài must give the single sound "win", while a bet of
    /// 0 leaves the expected list empty. Sounds are recorded only once the window is open, and the
    /// first 6 seconds let the countdown run out, so that its sounds would be caught as well.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(50_000, "win")]
    public void A_minimised_game_plays_only_the_sound_of_the_players_result(long ownBet, params string[] expectedSounds)
    {
        seconds = 6;
        ownBets = (ownBet, 0);
        OpenWindow();
        List<string> playedSounds = [];
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        Host.Engine.IsWindowMinimised = true;
        Host.Advance(6);
        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        Host.Advance(5);
        ShowResult(0, 6, 5, 4);
        Host.Advance(5);
        Assert.Equal(expectedSounds, playedSounds);
    }

    /// <summary>
    /// The second message appears 3 seconds after the first. It is still there 2 seconds later and
    /// gone after 4.5, so a message lives at most 4.5 seconds. A timer left over from the first
    /// would therefore have struck before the check at 5 seconds.
    /// </summary>
    [Fact]
    public void A_new_message_is_not_hidden_by_the_timer_of_the_previous_message()
    {
        ownBets = (50_000, 50_000);
        OpenWindow();
        SendEvent("SELL_GATE", static message => message.WriteByte(5));
        SendEvent("REFUND", static message => message.WriteLong(30_000).WriteByte(0));
        Host.Advance(3);
        SendEvent("REFUND", static message => message.WriteLong(10_000).WriteByte(1));
        Host.Advance(2);
        Assert.True(IsShown("told/note"));
        Host.Advance(2.5);
        Assert.False(IsShown("told/note"));
    }

    /// <summary>
    /// The first Escape leaves the history and starts the fade of the header, the second closes the
    /// window 0.05 seconds into it. Opening has to reset both the half-faded header and the
    /// leftover toast.
    /// </summary>
    [Fact]
    public void A_reopened_window_shows_its_header_and_no_old_toast()
    {
        OpenWindow();
        Host.Click("Windows/taixiu/window/tai/enter");
        Host.Advance(0.3);
        Host.Engine.Input.TypeText("1000");
        SendEvent("SELL_GATE", static message => message.WriteByte(5)); // a toast says that the bet was not placed
        Host.Advance(0.3);
        Host.Click("Windows/taixiu/window/history button");
        Host.Advance(0.3);
        Assert.NotNull(Window.Find("toast"));
        Host.PressKey(Key.Escape);
        Host.Advance(0.05);
        Host.PressKey(Key.Escape); // the header is still fading in when the window closes
        Host.Advance(0.3);
        OpenWindow();
        Assert.Null(Window.Find("toast"));
        Assert.Equal((0, 0), (Window.Find("plaque")!.Transparency, Window.Find("close")!.Transparency));
    }

    /// <summary>
    /// Both commands are refused with the same text over a slow connection, so the refusals come
    /// back late, one possibly after the window was closed. The 60 seconds leave time for a second
    /// error to show up.
    /// </summary>
    [Fact]
    public void Opening_and_closing_a_disabled_game_shows_only_one_error()
    {
        foreach (string command in (string[])["TAIXIU.ENTER", "TAIXIU.EXIT"])
        {
            client.Server.OnPlayerCommand(command, static (_, _) => throw new Korval.Practice.RefusedException("Trò chơi đang đóng."));
        }

        SlowDownConnection();
        OpenWindow();
        Host.Advance(2);
        Host.Click("Windows/taixiu/window/close");
        Host.Advance(60);
        Assert.Equal(["Trò chơi đang đóng."], client.Panels.ShownTexts);
    }

    /// <summary>
    /// No PREPARE is sent between the result and START, so START itself has to clear the own bet
    /// and the dice.
    /// </summary>
    [Fact]
    public void Old_bets_and_dice_are_removed_even_without_a_preparation_phase()
    {
        ownBets = (50_000, 0);
        OpenWindow();
        ShowResult(1, 1, 2, 3);
        Host.Advance(5);
        SendEvent("START", static message => message.WriteByte(50).WriteInt(128_406));
        Host.Advance(1);
        Assert.Equal(("0", false), (GetText("tai/own/gold"), IsShown("dice")));
    }

    /// <summary>
    /// No event follows the opening: text, bet and lock must all come from the reply to
    /// TAIXIU.ENTER. The bet of 50,000 shows in both phases, but the stakes accept input only in
    /// "bet".
    /// </summary>
    [Theory]
    [InlineData("showResult", 7, "VUI LÒNG CHỜ", false)]
    [InlineData("bet", 10, "ĐẶT CỬA", true)]
    public void Opening_the_window_shows_the_current_phase_and_remaining_time(string state, int remainingSeconds, string expectedText, bool canBet)
    {
        (phase, seconds, ownBets) = (state, remainingSeconds, (50_000, 0));
        OpenWindow();
        Assert.Equal((expectedText, "50,000", canBet), (GetText("clock/phase"), GetText("tai/own/gold"), !Window.Find("stakes")!.InputLocked));
        if (canBet)
        {
            Assert.Equal(0.2f, Window.Get<ProgressRing>("clock/ring").RemainingFraction, 0.02f); // 10 of 50 seconds
        }
    }

    /// <summary>
    /// The reply still carries a bet of 50,000 and totals above zero; in the phase "prepare" the
    /// window has to show zeros instead of them.
    /// </summary>
    [Fact]
    public void No_bets_are_shown_before_betting_opens()
    {
        (phase, ownBets) = ("prepare", (50_000, 0));
        OpenWindow();
        Assert.Equal(("0", "0", "0"), (GetText("tai/own/gold"), GetText("tai/pot/gold"), GetText("xiu/players")));
    }

    /// <summary>
    /// "elsewhere" stands for a phase name the window does not know; it must allow the option but
    /// no choice of chip, which only "bet" does.
    /// </summary>
    [Theory]
    [InlineData("bet", true)]
    [InlineData("prepare", true)]
    [InlineData("elsewhere", true)]
    [InlineData("sellGate", false)]
    public void The_manual_reveal_option_can_be_enabled_until_betting_closes(string state, bool isPossible)
    {
        phase = state;
        OpenWindow();
        Host.Click("molding");
        Host.Click("chip2");
        Assert.Equal((isPossible, state == "bet"), (Host.Engine.Get<TaiXiuRound>().IsManualReveal, Window.Get<Picture>("chip2/chip").Name.EndsWith("selected", StringComparison.Ordinal)));
        // Once the result has come, another click must change nothing: an enabled option stays
        // enabled and a refused one stays off.
        SendEvent("PREPARE", static message => message.WriteByte(5));
        ShowResult(0, 6, 3, 5);
        Host.Click("molding");
        Assert.Equal(isPossible, Host.Engine.Get<TaiXiuRound>().IsManualReveal);
    }

    /// <summary>
    /// Sends a side of 2, dice of 7 and 0, a last refund byte of 9 and a message that is cut short.
    /// The valid START afterwards proves that the game still handles events; with one frame run
    /// since, the clock still reads 50.
    /// </summary>
    [Fact]
    public void Malformed_events_do_not_stop_the_game()
    {
        Host.AllowsInvalidFrames = true;
        OpenWindow();
        ShowResult(2, 7, 0, 3);
        SendEvent("REFUND", static message => message.WriteLong(5).WriteByte(9));
        SendEvent("PREPARE", static _ => { }); // this message ends before the number of seconds
        Host.Advance(3);
        Assert.False(IsShown("dice"));
        SendEvent("START", static message => message.WriteByte(50).WriteInt(128_406));
        Assert.Equal(("50", "Phiên 128406"), (GetText("clock/seconds"), GetText("session")));
    }
}
