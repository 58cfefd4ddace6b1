/*
 * Plays the Cao Thấp window against a scripted server, to check what the player sees and which
 * requests the client sends. The constructor registers handlers that note each request as text in
 * requests, refuse it if shouldRefuse says so, and otherwise answer after replyDelaySeconds with
 * what the current writer function produces. Tests steer the server by replacing those fields
 * before the next click, and SendRoundEnd adds the event that ends a round. Much depends on
 * timing: a reply takes 0.3 seconds by default, and the card needs longer to appear.
 */
using Korval.Common;
using Korval.Look;
using Korval.MiniGames;
using Korval.Net;
using Korval.Practice;
using CaoThapGame = Korval.Games.CaoThap.CaoThapGame;

namespace Korval.Tests.CaoThap;

/// <summary>Tests the window of Cao Thấp with prepared replies of the server.</summary>
public sealed class CaoThapTests : IDisposable
{
    /// <summary>
    /// Card codes run through 13 ranks per suit, starting with the ace: 8 is the ninth heart, 25 =
    /// 13 + 12 is the king of the second suit, and 39 = 3 * 13 is the ace of the fourth.
    /// </summary>
    private const int NineOfHearts = 8, KingOfDiamonds = 25, AceOfSpades = 39;

    private readonly TestClient client = new();
    /// <summary>
    /// Requests in the order of arrival, refused ones included, as short texts such as "start 1000
    /// 2".
    /// </summary>
    private readonly List<string> requests = [];
    /// <summary>
    /// The false after the bets means that no round is running, so a test that wants to resume one
    /// replaces this writer.
    /// </summary>
    private Action<OutgoingRequest> writeInfoReply = static reply => WriteBets(reply).WriteBool(false);
    private Action<OutgoingRequest> writeTurnReply = static reply => WriteTurn(reply, NineOfHearts, 1_000);
    private Func<string, bool> shouldRefuse = static _ => false;
    /// <summary>
    /// Read when a request arrives, not when its reply is due, so a later change does not affect
    /// replies that are already on their way.
    /// </summary>
    private double replyDelaySeconds = 0.3;

    public CaoThapTests()
    {
        client.LogIn();
        // The lambda looks up the field when the reply is written. Passing writeInfoReply itself
        // would fix the first writer, and assignments in the tests would have no effect.
        HandleRequest("GET_INFO", static request => $"info {request.ReadInt()}", reply => writeInfoReply(reply));
        // One command serves both to begin a round and to guess: the byte is 2 for the start
        // button and 0 for the upper arrow.
        HandleRequest("START", static request => $"start {request.ReadInt()} {request.ReadByte()}", reply => writeTurnReply(reply));
        HandleRequest("END_GAME", static _ => "collect", static reply => reply.WriteInt(36_450).WriteByte(0).WriteLong(128_405).WriteByte(0));
        Host.Engine.Add(new SoundManager(Host.Engine));
        Host.Root.Add(Host.Engine.Add(new Korval.Common.Jackpots()));
        MiniGameScreens.Add(Host.Engine);
        // Comes last, after the sounds, the jackpots and the shared screens have been added to the
        // engine.
        CaoThapGame.Add(Host.Engine);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    /// <summary>
    /// Looked up anew at each access, so the tests do not hold on to an old node.
    /// </summary>
    private Node Window => Host.Find("Windows/caothap/window");
    private string GetText(string path) => Window.Find(path)!.Get<Label>().PlainText;
    /// <summary>
    /// Requires more than accepted input: a button that works but looks disabled counts as not
    /// clickable, which matters for the collect button.
    /// </summary>
    private bool CanClick(string path) => Window.Find(path) is { ActiveInTree: true } node && node.Get<Button>() is { AcceptsInput: true, LooksDisabled: false };
    private string CardsInRow => string.Join(' ', Window.Get<CardTable.CardRow>("row").Codes.Select(code => new Card(code)));

    private void HandleRequest(string command, Func<IncomingMessage, string> describeRequest, Action<OutgoingRequest> writeReply) =>
        client.Server.OnPlayerCommand("CAOTHAP." + command, (session, request) =>
        {
            string description = describeRequest(request);
            // Noted before the check for refusal, so that tests can also count requests that fail.
            requests.Add(description);
            if (shouldRefuse(description))
            {
                throw new RefusedException("Hệ thống đang bận.");
            }

            client.Server.Clock.After(replyDelaySeconds, () => session.Reply("CAOTHAP." + command, writeReply));
        });

    /// <summary>
    /// The bets, followed by the jackpot, which the window shows as 98,206,844.
    /// </summary>
    private static OutgoingRequest WriteBets(OutgoingRequest reply) =>
        reply.WriteList([1_000, 10_000, 50_000], static (row, bet) => row.WriteInt(bet)).WriteInt(98_206_844);

    /// <summary>
    /// The order of the fields is the order in which the client reads them: card, prize, the prizes
    /// for guessing higher and lower, aces, shuffled cards, whether the round is lost, and the
    /// seconds left. A prize of 1,000 thus offers 2,000 and 3,000.
    /// </summary>
    private static void WriteTurn(OutgoingRequest reply, int card, int prize, bool isLost = false, int seconds = 120, int[]? aces = null, int[]? shuffled = null) => reply
        .WriteByte(card).WriteInt(prize).WriteInt(prize * 2).WriteInt(prize * 3)
        .WriteList(aces ?? [], static (row, ace) => row.WriteInt(ace)).WriteByteList(shuffled ?? [3, 4, 5]).WriteBool(isLost).WriteInt(seconds);

    private void OpenWindow()
    {
        client.Games.OpenWindow(CaoThapGame.Info.Id);
        // Long enough for the reply with the bets, which takes 0.3 seconds by default.
        Host.Advance(1);
    }

    /// <summary>
    /// The default wait covers the 0.3 seconds of the reply and 1.5 more until the new card is in
    /// place and the buttons work again.
    /// </summary>
    private void Click(string button, double waitSeconds = 1.8)
    {
        Host.Click("Windows/caothap/window/" + button);
        Host.Advance(waitSeconds);
    }

    private void SendRoundEnd(int winAmount, int jackpot = 0, int firstByte = 0)
    {
        // Sent without a request from the client. The number 77 lets tests recognise this event by
        // the text #77, and a jackpot of 1 changes the title of the celebration.
        client.Connection!.Session!.SendEvent("CAOTHAP.END_GAME", message => message.WriteByte(firstByte).WriteInt(winAmount).WriteByte(jackpot).WriteLong(77).WriteByte(0));
        Host.Advance(0.5);
    }

    [Fact]
    public void A_round_can_be_played_from_the_first_card_to_the_prize()
    {
        OpenWindow();
        Assert.Equal(("98,206,844", "0:00", true, false), (GetText("pot/amount"), GetText("time/left"), CanClick("start"), CanClick("higher/arrow")));
        // Choosing the second bet makes the client ask for its data, which is the "info 10000" in
        // the list of requests at the end.
        Click("bets/tab1", 0.5);
        Click("start");
        Assert.Equal(("9♥", "02:00", false), (CardsInRow, GetText("time/left"), CanClick("collect")));
        Assert.Equal(("2,000", "3,000", "Không thể đóng khi chưa kết thúc phiên"), (GetText("higher/pays/gold"), GetText("lower/pays/gold"), Window.FindUpwards<GameWindow>()!.Game.CannotLeaveReason));

        // Replaced before the click, because the answer to the guess is written with whatever is
        // assigned when it is sent.
        writeTurnReply = static reply => WriteTurn(reply, AceOfSpades, 24_300, aces: [AceOfSpades]);
        Click("higher/arrow", 3.5);
        Assert.Equal(("9♥ A♠", "24,300", 1), (CardsInRow, GetText("prize/gold"), Window.Get<CardTable.CardRow>("aces/cards").Count));

        Click("collect", 2.2);
        Assert.Equal(("+36,450", "#128405", "0"), (GetText("won/sum/gold"), GetText("number"), GetText("prize/gold")));
        // The complete list also proves that no request was sent twice or on the side.
        Assert.Equal(["info 1000", "info 10000", "start 10000 2", "start 10000 0", "collect"], requests);
        Click("start", 0.2); // the next round ends the celebration
        Assert.False(Window.Find("won")!.Active);
    }

    [Fact]
    public void A_wrong_guess_ends_the_round()
    {
        OpenWindow();
        Click("start");
        writeTurnReply = static reply => WriteTurn(reply, KingOfDiamonds, 0, isLost: true, seconds: 0);
        Click("lower/arrow", 1.8);
        Assert.Equal(("Bạn đã thua. Chúc bạn may mắn lần sau.", "9♥ K♦"), (GetText("toast/text"), CardsInRow));
        Host.Advance(0.5);
        // The server has to deal a playable card again, or the new round would be lost at once.
        writeTurnReply = static reply => WriteTurn(reply, NineOfHearts, 1_000);
        Click("start"); // the player starts the next round while the losing card is still visible
        Assert.Equal(("9♥", true), (CardsInRow, CanClick("higher/arrow")));

        writeTurnReply = static reply => WriteTurn(reply, KingOfDiamonds, 0, isLost: true, seconds: 0);
        // Four seconds are enough for the losing card to be cleared away, after which the window
        // can be closed without a protest.
        Click("lower/arrow", 4);
        Assert.Equal(("", true, "0:00"), (CardsInRow, CanClick("start"), GetText("time/left")));
        Click("close", 0.5);
        Assert.False(Window.ActiveInTree);
    }

    [Fact]
    public void A_losing_card_stays_until_the_player_has_seen_it()
    {
        OpenWindow();
        Click("start");
        writeTurnReply = static reply => WriteTurn(reply, KingOfDiamonds, 0, isLost: true, seconds: 0);
        Click("lower/arrow", waitSeconds: 0.5);
        Host.Engine.IsWindowMinimised = true;
        // Far longer than the card normally stays, so it remains only if hidden time does not
        // count.
        Host.Advance(20);
        Assert.Equal("9♥ K♦", CardsInRow);
        Host.Engine.IsWindowMinimised = false;
        // Two visible seconds then suffice to clear the row.
        Host.Advance(2);
        Assert.Equal("", CardsInRow);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(5_000, true)]
    [InlineData(5_000, true, 1)]
    public void The_client_sends_no_request_after_the_server_ends_a_round(int winAmount, bool isCelebrated, int firstByte = 0)
    {
        // A short countdown, so that an automatic guess would fall within the ten seconds of
        // waiting at the end if the client kept counting.
        writeTurnReply = static reply => WriteTurn(reply, NineOfHearts, 1_000, seconds: 5);
        OpenWindow();
        Click("start");
        client.Connection!.Session!.Refuse("CAOTHAP.END_GAME", "Không có phiên nào đang chơi."); // a late refusal that belongs to an earlier round
        Host.Advance(0.5);
        Assert.True(CanClick("higher/arrow"));
        SendRoundEnd(winAmount, firstByte: firstByte);
        Assert.Equal((isCelebrated, true, "#77"), (Window.Find("won")!.Active, CanClick("start"), GetText("number")));
        Host.Advance(10);
        // Nothing may follow the start: neither a guess, nor a collection, nor a query about the
        // state.
        Assert.Equal(["info 1000", "start 1000 2"], requests);
    }

    [Fact]
    public void The_prize_appears_only_after_the_last_card()
    {
        OpenWindow();
        writeTurnReply = static reply => WriteTurn(reply, AceOfSpades, 1_000, seconds: 0);
        // The reply has arrived after 0.3 seconds, but the card is still on its way when the round
        // ends.
        Click("start", 0.5);
        SendRoundEnd(90_000, jackpot: 1);
        // One second after the click the prize is still held back, and a further second later it
        // is celebrated as a jackpot.
        Assert.False(Window.Find("won")!.Active);
        Host.Advance(1);
        Assert.Equal((true, "NỔ HŨ"), (Window.Find("won")!.Active, GetText("won/ribbon/title")));
    }

    [Fact]
    public void A_late_end_event_does_not_end_a_new_round()
    {
        OpenWindow();
        // After 0.1 seconds the reply to the start is still missing, so an end event that arrives
        // now must belong to an earlier round.
        Click("start", 0.1);
        SendRoundEnd(0);
        Host.Advance(2);
        Assert.True(CanClick("higher/arrow"));
        // A reason that forbids leaving shows that the client still regards the round as running.
        Assert.NotEmpty(Window.FindUpwards<GameWindow>()!.Game.CannotLeaveReason);
    }

    [Fact]
    public void The_end_event_of_a_lost_round_does_not_affect_the_next_round()
    {
        OpenWindow();
        Click("start");
        writeTurnReply = static reply => WriteTurn(reply, KingOfDiamonds, 0, isLost: true, seconds: 0);
        Click("lower/arrow", 0.5);
        // Arrives while the losing card is on display. Its number must be shown, but it must not
        // disturb the round that starts afterwards.
        SendRoundEnd(0);
        Host.AdvanceUntil(() => CanClick("start"), conditionDescription: "the next round");
        writeTurnReply = static reply => WriteTurn(reply, NineOfHearts, 1_000);
        Click("start", 0.8);
        // After 0.8 seconds the new round is under way: the start button is gone, though the card
        // is not yet ready for a guess.
        Assert.False(CanClick("start"));
        Host.Advance(1);
        Assert.Equal(("9♥", true, "#77"), (CardsInRow, CanClick("higher/arrow"), GetText("number")));
    }

    [Fact]
    public void A_repeated_end_event_does_not_end_the_next_round()
    {
        OpenWindow();
        Click("start");
        Click("higher/arrow");
        Click("collect", 1);
        Click("start");
        // Has the same values as the reply to the collection, including the number 128,405, so the
        // client has to see that this round is already settled.
        client.Connection!.Session!.SendEvent("CAOTHAP.END_GAME", static message => message.WriteByte(0).WriteInt(36_450).WriteByte(0).WriteLong(128_405).WriteByte(0));
        Host.Advance(0.5);
        Assert.Equal((false, true), (Window.Find("won")!.Active, CanClick("higher/arrow")));
    }

    [Fact]
    public void The_client_requests_the_round_state_if_the_end_event_is_missing()
    {
        OpenWindow();
        // No time is left after this card, so the client can do nothing but wait for the server to
        // end the round.
        writeTurnReply = static reply => WriteTurn(reply, AceOfSpades, 1_000, seconds: 0);
        Click("start");
        Assert.False(CanClick("higher/arrow") || CanClick("collect") || CanClick("start"));
        Host.Advance(6);
        // The client gives up waiting and asks for the state. The default reply says that no round
        // is running, so the card goes and a new start is possible.
        Assert.Equal(("", true, "info 1000"), (CardsInRow, CanClick("start"), requests[^1]));
    }

    [Fact]
    public void An_idle_player_gets_one_automatic_guess_and_then_the_prize()
    {
        writeTurnReply = static reply => WriteTurn(reply, NineOfHearts, 1_000, seconds: 5);
        OpenWindow();
        // Of the five seconds, most have passed after this wait, so the warning about the
        // automatic guess is close.
        Click("start", 4);
        Click("bets/tab2", 0.1); // the message about the bet must not stop the countdown
        Assert.Equal("Không thể đổi mức cược khi phiên chưa kết thúc", GetText("toast/text"));
        Host.AdvanceUntil(() => GetText("time/left") == "00:01");
        // Two requests so far, info and start: the warning appears before the guess is sent.
        Assert.Equal((2, "Sắp hết giờ, hệ thống sẽ đoán giúp bạn."), (requests.Count, GetText("toast/text")));
        Host.Advance(4.4);
        Assert.Equal(3, requests.Count);
        // The guess may be either direction, so both bytes are accepted.
        Assert.Matches("^start 1000 [01]$", requests[2]);
        Host.AdvanceUntil(() => GetText("time/left") == "00:01");
        Assert.Null(Window.Find("toast")); // the next timeout pays the prize
        Host.Advance(3);
        Assert.Equal("collect", requests[3]);
        Host.Advance(20);
        // After the prize has been collected the client must stay silent, even for much longer
        // than a countdown.
        Assert.Equal(4, requests.Count);
    }

    [Fact]
    public void The_prize_can_be_collected_just_as_the_countdown_ends()
    {
        writeTurnReply = static reply => WriteTurn(reply, NineOfHearts, 1_000, seconds: 5);
        OpenWindow();
        Click("start");
        Click("higher/arrow");
        // The display already reads zero, but a click must still send the collection and not be
        // overtaken by a guess.
        Host.AdvanceUntil(() => GetText("time/left") == "00:00");
        Click("collect", 1);
        Assert.Equal("collect", requests[^1]);
    }

    [Fact]
    public void A_double_click_sends_only_one_request_even_after_a_refusal()
    {
        OpenWindow();
        shouldRefuse = static description => description.StartsWith("start", StringComparison.Ordinal);
        Click("start", 1);
        // After the refused start the client asks for the state of the round once more, which
        // accounts for the second info.
        Assert.Equal(["info 1000", "start 1000 2", "info 1000"], requests);
        shouldRefuse = static _ => false;
        Click("start", 0.02);
        // Comes 0.02 seconds after the first click, long before the reply, and must not add a
        // second start.
        Host.ClickAt(TestHost.GetCentre(Window.Find("start")!));
        Host.Advance(1.9);
        Host.ClickAt(TestHost.GetCentre(Window.Find("higher/arrow")!));
        // Directly after the click on the other arrow: the first guess has to lock both arrows, so
        // only the byte 0 is sent.
        Host.ClickAt(TestHost.GetCentre(Window.Find("lower/arrow")!));
        Host.Advance(2);
        Assert.Equal(["info 1000", "start 1000 2", "info 1000", "start 1000 2", "start 1000 0"], requests);
    }

    /// <summary>
    /// The rows combine the delay of a reply, the pause between extra clicks and their number. Four
    /// quick clicks end 0.6 seconds after the prize appears, and a single slower one comes after
    /// 0.4 seconds.
    /// </summary>
    [Theory]
    [InlineData(0.3, 0.15, 4)]
    [InlineData(1, 0.15, 4)]
    [InlineData(0.1, 0.4, 1)]
    [InlineData(0.7, 0.4, 1)]
    public void Extra_clicks_on_the_collect_button_do_not_start_the_next_round(double replySeconds, double secondsBetweenClicks, int clickCount)
    {
        replyDelaySeconds = replySeconds;
        OpenWindow();
        // The wait grows with the delay of the reply, so that the card is in place in each row of
        // the test data.
        Click("start", 1.5 + replySeconds);
        Click("higher/arrow", 1.5 + replySeconds);
        // The position is kept because the start button takes the same place once the prize has
        // been paid.
        System.Numerics.Vector2 button = TestHost.GetCentre(Window.Find("collect")!);
        Host.ClickAt(button);
        Host.AdvanceUntil(() => CanClick("start"), conditionDescription: "the prize"); // the button for the next round appears together with the prize
        for (int i = 0; i < clickCount; i++)
        {
            Host.Advance(secondsBetweenClicks);
            Host.ClickAt(button);
        }

        Host.Advance(1);
        Assert.Equal("collect", requests[^1]);
        // After one quiet second a click at the same place is meant seriously and starts the next
        // round.
        Host.ClickAt(button);
        Host.Advance(1);
        Assert.Equal("start 1000 2", requests[^1]);
    }

    [Fact]
    public void Repeated_clicks_make_no_guess_before_the_next_card_is_visible()
    {
        OpenWindow();
        Click("start");
        System.Numerics.Vector2 arrow = TestHost.GetCentre(Window.Find("higher/arrow")!);
        // The condition on i forces the first click, since the arrow is clickable before the loop.
        // Afterwards it clicks every 0.13 seconds until the arrow works again, for at most 40 *
        // 0.13 = 5.2 seconds.
        for (int i = 0; i < 40 && (i == 0 || !CanClick("higher/arrow")); i++)
        {
            Host.ClickAt(arrow);
            Host.Advance(0.13);
        }

        // Falls on the very moment when the arrow becomes clickable. It still belongs to the burst
        // of clicks and must not count as a guess.
        Host.ClickAt(arrow);
        Host.Advance(0.4);
        Assert.Equal(["info 1000", "start 1000 2", "start 1000 0"], requests);
        // By now the player has had 0.4 seconds to see the card, so this click is accepted as the
        // fourth request.
        Host.ClickAt(arrow);
        Host.Advance(0.1);
        Assert.Equal("start 1000 0", requests[^1]);
        Assert.Equal(4, requests.Count);
    }

    [Fact]
    public void The_player_can_reload_the_available_bets_after_a_refusal()
    {
        shouldRefuse = static _ => true;
        OpenWindow();
        Assert.False(CanClick("start"));
        shouldRefuse = static _ => false;
        // The retry button asks for the bets again; without them the start button stays unusable.
        Click("bets/waiting/again");
        Click("start");
        Assert.Equal(["info 1000", "info 1000", "start 1000 2"], requests);
    }

    [Fact]
    public void A_disabled_game_shows_one_error_and_recovers_automatically()
    {
        shouldRefuse = static _ => true;
        OpenWindow();
        Host.Advance(20);
        // The client may repeat its query in these 20 seconds, but the player must see the error
        // just once.
        Assert.Equal(["Hệ thống đang bận."], client.Panels.ShownTexts);
        shouldRefuse = static _ => false;
        Host.AdvanceUntil(() => CanClick("start"), conditionDescription: "the bets");
    }

    [Fact]
    public void Jackpots_are_assigned_to_the_right_bets_when_replies_are_late()
    {
        OpenWindow();
        Click("close", 0.5);
        // Answers with seven times the requested bet as the jackpot, 7,000 for 1,000 and 70,000
        // for 10,000, so each amount reveals which request it belongs to.
        client.Server.OnPlayerCommand("CAOTHAP.GET_INFO", (session, request) =>
        {
            int bet = request.ReadInt();
            client.Server.Clock.After(0.3, () => session.Reply("CAOTHAP.GET_INFO", reply =>
            {
                reply.WriteList([1_000, 10_000, 50_000], static (row, level) => row.WriteInt(level)).WriteInt(bet * 7);
                if (bet == 1_000)
                {
                    reply.WriteBool(false); // replies for other bets may end before this field
                }
            }));
        });
        client.Games.OpenWindow(CaoThapGame.Info.Id);
        Host.Advance(0.1);
        // Changes the bet after 0.1 seconds, while the first reply is still due at 0.3, so that
        // reply arrives when another bet is selected.
        Host.Click(Window.Find("bets/tab1")!);
        Korval.Common.Jackpots jackpots = Host.Engine.Get<Korval.Common.Jackpots>();
        Host.AdvanceUntil(() => jackpots.Find(CaoThapGame.Info.ServerKey, 1_000) == 7_000, maxSeconds: 1);
        // The late reply must be filed under the bet that was asked for, not under the one that is
        // selected now.
        Assert.NotEqual(7_000, jackpots.Find(CaoThapGame.Info.ServerKey, 10_000));
        Host.AdvanceUntil(() => jackpots.Find(CaoThapGame.Info.ServerKey, 10_000) == 70_000, maxSeconds: 1);
    }

    /// <param name="hasStarted">Whether the server has started the round, so that only its reply is missing.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_missing_reply_to_a_start_request_does_not_block_the_player(bool hasStarted)
    {
        OpenWindow();
        // Applies to the next start alone: its reply is scheduled 500 seconds ahead, beyond the
        // end of the test, and the normal delay is restored right after the click.
        replyDelaySeconds = 500;
        Click("start", 1);
        replyDelaySeconds = 0.3;
        if (hasStarted)
        {
            writeInfoReply = static reply => WriteRound(reply, KingOfDiamonds, 25);
        }

        // Long enough for the client to stop waiting and ask for the state, whose reply decides
        // between resuming a round and offering a new one.
        Host.Advance(10);
        Assert.Equal((hasStarted ? "K♦" : "", !hasStarted), (CardsInRow, CanClick("start")));
        if (!hasStarted)
        {
            Click("start");
            Assert.Equal("9♥", CardsInRow);
        }

        Host.Advance(60);
        // The lost request must not be repeated by the client itself; the second start in the
        // other case comes from the click above.
        Assert.Equal(hasStarted ? 1 : 2, requests.Count(static description => description == "start 1000 2"));
        Assert.Empty(client.Panels.ShownTexts);
    }

    /// <summary>
    /// Describes a running round: after the bets and true come the card, the prize, the prizes for
    /// higher and lower, a zero byte, the bet and the seconds left. The bet of 50,000 is the third
    /// in the list, so the tab with index 2 has to be selected.
    /// </summary>
    private static void WriteRound(OutgoingRequest reply, int card, int seconds) =>
        WriteBets(reply).WriteBool(true).WriteByte(card).WriteInt(24_300).WriteInt(36_450).WriteInt(61_200).WriteByte(0).WriteInt(50_000).WriteInt(seconds);

    [Fact]
    public void The_clock_shows_zero_if_a_resumed_round_has_no_time_left()
    {
        writeInfoReply = static reply => WriteRound(reply, KingOfDiamonds, 0);
        OpenWindow();
        // The arrows stay usable at zero, because the round itself has not ended.
        Assert.Equal(("0:00", true), (GetText("time/left"), CanClick("higher/arrow")));
    }

    [Fact]
    public void Opening_the_window_resumes_the_running_round()
    {
        writeInfoReply = static reply => WriteRound(reply, KingOfDiamonds, 25);
        OpenWindow();
        Assert.Equal(("K♦", "24,300", "61,200", 2), (CardsInRow, GetText("prize/gold"), GetText("lower/pays/gold"), Window.Get<Tabs>("bets").SelectedIndex));
        // The opening takes a second, so just the tens are compared: 25 has become about 24.
        Assert.StartsWith("00:2", GetText("time/left"));
        Assert.True(CanClick("higher/arrow") && CanClick("lower/arrow") && CanClick("collect") && !CanClick("start"));
    }

    [Fact]
    public void The_collect_button_looks_disabled_while_the_prize_equals_the_bet()
    {
        // The prize and the bet are both 1,000, so collecting now would gain nothing.
        writeInfoReply = static reply => WriteBets(reply).WriteBool(true).WriteByte(NineOfHearts).WriteInt(1_000).WriteInt(2_000).WriteInt(3_000).WriteByte(0).WriteInt(1_000).WriteInt(25);
        OpenWindow();
        Assert.False(CanClick("collect"));
        Click("collect", 0.5);
        Assert.Equal("collect", requests[^1]); // the button still works, and the server decides
    }

    [Theory]
    [InlineData(3)]
    [InlineData(180)]
    public void Automatic_guesses_wait_until_the_game_is_visible_again(int hiddenSeconds)
    {
        // The server grants five seconds, fewer than the ten or so that the client shows after the
        // window has returned.
        writeInfoReply = static reply => WriteBets(reply).WriteBool(true).WriteByte(NineOfHearts).WriteInt(1_000).WriteInt(2_000).WriteInt(3_000).WriteByte(0).WriteInt(1_000).WriteInt(5);
        OpenWindow();
        Host.Engine.IsWindowMinimised = true;
        Host.Advance(hiddenSeconds);
        Host.Engine.IsWindowMinimised = false;
        Host.Advance(1.1);
        // The countdown starts afresh at a little over ten seconds, no matter whether the window
        // was hidden for 3 seconds or 180, so the player gets time to decide.
        Assert.Contains(GetText("time/left"), (string[])["00:10", "00:09"]);
        Host.Advance(8);
        // About nine seconds after the return there is still no guess; two seconds later the
        // automatic one has been sent.
        Assert.Equal(["info 1000"], requests);
        Host.Advance(2);
        Assert.StartsWith("start 1000", requests[^1]);
    }

    [Theory]
    [InlineData("card")]
    [InlineData("aces")]
    [InlineData("shuffle")]
    [InlineData("short")]
    public void Malformed_cards_in_a_reply_do_not_stop_the_game(string fault)
    {
        // The reply that is cut short would otherwise make the test host report an invalid frame
        // as a failure.
        Host.AllowsInvalidFrames = fault == "short";
        writeTurnReply = reply =>
        {
            if (fault == "short")
            {
                // Ends after two fields, so the client runs out of data while it reads the reply.
                reply.WriteByte(3).WriteInt(5);
                return;
            }

            // 60, 77, 90 and -4 lie outside the 52 cards of a deck. The aces are mixed with four
            // valid codes, and the list of shuffled cards is either empty or half valid.
            WriteTurn(reply, fault == "card" ? 60 : NineOfHearts, 1_000, aces: fault == "aces" ? [0, 77, 13, 26, 39, -4] : null, shuffled: fault == "shuffle" ? [] : [90, 4]);
        };
        // Offers four bets where the other tests offer three, so the client also has to cope with
        // an unexpected number of them.
        writeInfoReply = static reply => reply.WriteList([1_000, 10_000, 50_000, 100_000], static (row, bet) => row.WriteInt(bet)).WriteInt(5).WriteBool(false);
        OpenWindow();
        Click("start", 2.5);
        Assert.Equal(fault == "short" ? "" : fault == "card" ? "" : "9♥", CardsInRow);
        // An unknown card leaves the row empty but the round goes on, whereas the reply that is
        // cut short starts no playable round.
        Assert.Equal(fault != "short", CanClick("higher/arrow"));
        Assert.InRange(Window.Get<CardTable.CardRow>("aces/cards").Count, 0, 3);
    }
}
