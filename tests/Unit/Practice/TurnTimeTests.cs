/*
 * Plays card games on a simulated server clock and compares when turns really end with the
 * countdowns that the server's messages show. OnTurnShown turns each countdown, whether from a
 * table snapshot or a SET_TURN event, into turnEndTime and an entry in shownTurnSeconds.
 * RunAndGetTurnEndDelay wraps an action to measure turn ends: it clears the received messages
 * first and reads the new ones afterwards. Tests that call server.Advance directly bypass this, so
 * the two fields stay as they were until the table is read again.
 */
using Korval.CardTable;
using Korval.Practice.MauBinh;
using Card = Korval.Practice.Card;
using Seat = Korval.Practice.Seat;

namespace Korval.Tests.Practice;

/// <summary>Players at card tables have exactly the time that their client shows, and lose little if they do not use it.</summary>
public sealed class TurnTimeTests() : ServerFixture(7)
{
    /// <summary>
    /// A turn end is noticed up to one step late, which is why the first test adds this value to
    /// its tolerance.
    /// </summary>
    private const double StepSeconds = 0.25;
    private TestPlayer player = null!;

    /// <summary>The time when the client's countdown to the end of the turn or to the next match ends; null if the client shows no countdown.</summary>
    private double? turnEndTime;

    /// <summary>The remaining seconds that the client has shown for the player's turns, since the player joined the table.</summary>
    private readonly List<int> shownTurnSeconds = [];

    private Korval.Practice.CardTable? Table => server.TableManager.TableOf(player.Session);
    private Seat? Seat => Table?.SeatOf(player.Account);
    /// <summary>
    /// Betting counts as being able to act even without the turn. Without a table or seat both
    /// patterns fail on null, so the result is false.
    /// </summary>
    private bool CanAct => Seat is { HasTurn: true } or { State: "bet" };

    /// <summary>
    /// Creates a new TestPlayer each time, so a second call with the same name serves as a
    /// reconnect. Old countdowns are cleared before the table is read, which leaves at most one
    /// entry in shownTurnSeconds.
    /// </summary>
    private void JoinTable(string game, string name = "maytrang")
    {
        player = new(server, name, gold: null);
        player.Account.Gold = Math.Max(player.Account.Gold, 20_000);
        player.JoinTable(game);
        turnEndTime = null;
        shownTurnSeconds.Clear();
        ReadTable();
    }

    private void ReadTable()
    {
        Turn turn = TableSnapshot.Read(player.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""))).Turn;
        // A snapshot is ignored while the player cannot act, so it does not replace the countdown
        // to the next match.
        if (CanAct)
        {
            OnTurnShown(turn);
        }
    }

    private void OnTurnShown(Turn turn)
    {
        // A turn of 20 seconds of which 3 have elapsed shows 17.
        int remainingSeconds = turn.Seconds - turn.ElapsedSeconds;
        // Slot -1 is accepted as the player's turn whenever they can act. CanAct is tested first
        // because it guarantees the seat that Seat!.Slot needs.
        bool isOwnTurn = CanAct && remainingSeconds > 0 && (turn.Slot == -1 || turn.Slot == Seat!.Slot);
        shownTurnSeconds.AddRange(isOwnTurn ? [remainingSeconds] : []);
        // Slot -2 also starts a countdown, but adds nothing to shownTurnSeconds. A turn of another
        // seat sets the end time to null.
        turnEndTime = isOwnTurn || (turn.Slot == -2 && remainingSeconds > 0) ? server.Clock.Now + remainingSeconds : null;
    }

    /// <summary>Runs an action and reads the events. Returns how much later a turn ended than the client had shown; null if no turn has ended.</summary>
    private double? RunAndGetTurnEndDelay(Action action)
    {
        bool couldAct = CanAct;
        player.ClearReceived();
        action();
        // A turn has ended if the ability to act changed, a new turn or match was announced, or
        // the player's own seat took a card, which ends the drawing step while the seat keeps the
        // turn.
        bool isTurnOver = couldAct != CanAct || player.ReceivedCommands.Any(static name => name is "SET_TURN" or "START_MATCH")
            || player.GetReceived("TAKE_CARD").Any(card => card.ReadByte() == Seat?.Slot);
        // Positive means late: an end at 20.25 after a countdown to 20 gives 0.25. Without a shown
        // countdown the subtraction gives null, so nothing is measured.
        double? delay = isTurnOver ? server.Clock.Now - turnEndTime : null;
        turnEndTime = isTurnOver ? null : turnEndTime;
        // Runs after the old end time has been dropped, so a new countdown survives. If several
        // turns were announced, the last one decides turnEndTime.
        Array.ForEach([.. player.GetReceived("SET_TURN").Select(Turn.Read)], OnTurnShown);
        return delay;
    }

    private double? AdvanceAndGetTurnEndDelay() => RunAndGetTurnEndDelay(() => server.Advance(StepSeconds));

    /// <summary>
    /// The player does nothing except bet in Xì Dách, where a match would otherwise not include them. They sometimes load the table again, and
    /// sometimes disconnect for a moment.
    /// </summary>
    [Theory]
    [InlineData("0")]
    [InlineData("1")]
    [InlineData("maubinh")]
    [InlineData("blackjack")]
    [InlineData("xito")]
    [InlineData("poker")]
    [InlineData("xocdia")]
    [InlineData("chan")]
    public void A_turn_ends_when_the_time_shown_to_the_player_is_over(string game)
    {
        const double RoundingSeconds = 0.5, GraceSeconds = 0.7;
        List<double> delays = [];
        JoinTable(game);
        // 4,999 steps are about 1,250 simulated seconds, enough for several matches.
        for (int step = 1; step < 5_000; step++)
        {
            if (AdvanceAndGetTurnEndDelay() is { } delay)
            {
                delays.Add(delay);
            }

            // The player can be removed from the table for missing turns, and has to join again
            // for the test to go on.
            if (Table == null)
            {
                JoinTable(game);
            }
            else if (step % 290 == 0)
            {
                player.Session.Disconnect();
                server.Advance(3);
                JoinTable(game);
            }
            else if (step % 7 == 0)
            {
                // The snapshot replaces turnEndTime in the middle of a turn, so its elapsed
                // seconds must agree with the real end as well.
                ReadTable();
            }
            else if (game == "blackjack" && Seat is { State: "bet", HasTurn: true } && step % 40 == 0)
            {
                // The result is dropped because the player's bet ended this countdown, not the
                // time limit.
                RunAndGetTurnEndDelay(MakeSimpleMove);
            }
        }

        // Without this check, an empty list would pass the assertion below.
        Assert.True(delays.Count > 5, $"{delays.Count}");
        Assert.All(delays, seconds => Assert.InRange(seconds, -RoundingSeconds, RoundingSeconds + GraceSeconds + StepSeconds));
    }

    /// <summary>Makes the simplest move that is possible now.</summary>
    private void MakeSimpleMove()
    {
        Card[] cards = Table!.HandOf(player.Session);
        // Needs a seat at a table. A state without a case makes no move.
        switch (Seat!.State)
        {
            case "take" or "eat":
                player.Request("TAKE");
                break;
            case "remove":
                // The predicate itself sends the requests: cards are tried one by one until the
                // server accepts one, and the test fails if it accepts none.
                Assert.Contains(cards, card => player.TryRequest("REMOVE", request => request.WriteByte(card.Code)));
                break;
            case "drop":
                player.Request("DROP_AVAILABLE_BAND");
                break;
            // The guard already sends PASS_TURN. If it is accepted, no case matches and the move
            // is done; only a refusal leads to playing the first card.
            case "turn" when !player.TryRequest("PASS_TURN"):
                player.PlayCards(cards[0].Code);
                break;
            case "arrange":
                // A hand of 13 cards is split into rows of 5, 5 and 3.
                int[] rows = [.. HandArranger.Arrange(cards).Cards.Select(static card => card.Code)];
                player.Request("SUBMIT", request => request.WriteByte(3).WriteByteList(rows[..5]).WriteByteList(rows[5..10]).WriteByteList(rows[10..]));
                break;
            case "bet":
                player.Request("BET", static request => request.WriteShort(1));
                break;
            case "prepare":
                // Draws a card after each refused STAY, until the server lets the player stay.
                while (!player.TryRequest("STAY"))
                {
                    player.Request("HIT");
                }

                break;
            case "checkTurn":
                player.Request("CHECK");
                break;
            case "callTurn" or "lastTurn" or "limitedTurn":
                player.Request("CALL");
                break;
        }
    }

    /// <summary>
    /// The player waits until at most one second is left before each move. The number beside each
    /// game is the shortest countdown that it may show.
    /// </summary>
    [Theory]
    [InlineData("0", 12)]
    [InlineData("1", 20)]
    [InlineData("maubinh", 120)]
    [InlineData("blackjack", 15)]
    [InlineData("xito", 20)]
    [InlineData("poker", 20)]
    public void Acting_in_the_last_second_never_counts_as_a_missed_turn(string game, int minSeconds)
    {
        JoinTable(game);
        for (int step = 0; step < 4_000; step++)
        {
            bool couldAct = CanAct;
            double? delay = AdvanceAndGetTurnEndDelay();
            // This step only let time pass, so a turn that ended in it was ended by the server.
            Assert.False(couldAct && delay != null, "The server has acted for a player who still had time.");
            if (CanAct && turnEndTime - server.Clock.Now <= 1)
            {
                RunAndGetTurnEndDelay(MakeSimpleMove);
            }
        }

        Assert.True(shownTurnSeconds.Count > 5, $"{shownTurnSeconds.Count}");
        Assert.All(shownTurnSeconds, seconds => Assert.InRange(seconds, minSeconds, 120));
    }

    [Theory]
    [InlineData("0")]
    [InlineData("1")]
    [InlineData("maubinh")]
    [InlineData("blackjack")]
    [InlineData("xito")]
    [InlineData("poker")]
    public void Turn_time_keeps_running_while_the_player_is_disconnected(string game)
    {
        const double AwaySeconds = 3;
        JoinTable(game);
        foreach (double elapsedFraction in (double[])[0, 0.3, 0.6])
        {
            // Waiting for the current turn to end first makes the measurement start at the
            // beginning of a turn.
            AdvanceUntil(() => !CanAct);
            AdvanceUntil(() => CanAct);
            // AdvanceUntil reads no events, so the countdown must be fetched here.
            ReadTable();
            (int seconds, double elapsedSeconds) = (shownTurnSeconds[^1], elapsedFraction * shownTurnSeconds[^1]);
            server.Advance(elapsedSeconds);
            player.Session.Disconnect();
            server.Advance(AwaySeconds);
            JoinTable(game);
            // With 20 seconds shown and a fraction of 0.3, 20 - 6 - 3 = 11 seconds must be left,
            // give or take one.
            Assert.Equal(seconds - elapsedSeconds - AwaySeconds, Assert.Single(shownTurnSeconds), 1.0);
            MakeSimpleMove();
        }
    }

    [Fact]
    public void The_turn_of_a_disconnected_player_ends_after_half_a_minute()
    {
        JoinTable("maubinh");
        AdvanceUntil(() => CanAct);
        // Kept in a variable because the Seat property looks the seat up through the session,
        // which is closed next.
        Seat seat = Seat!;
        player.Session.Disconnect();
        // Checks at 29 and 31 seconds enclose the limit of 30, far below the 120 seconds that this
        // game normally shows.
        server.Advance(29);
        Assert.True(seat.HasTurn);
        server.Advance(2);
        Assert.False(seat.HasTurn);
    }

    [Fact]
    public void Reconnecting_early_in_a_turn_restores_the_normal_turn_time()
    {
        JoinTable("1");
        TestPlayer other = new(server, "haiau");
        other.JoinTable("1");
        // The player must leave before their turn starts, so that it begins while they are away.
        AdvanceUntil(() => !CanAct && other.GetTable().IsPlaying);
        Seat seat = Seat!;
        player.Session.Disconnect();
        AdvanceUntil(() => seat.HasTurn);
        Assert.Equal(5, GetRemainingSeconds());
        server.Advance(3);
        JoinTable("1");
        // The 3 seconds already used stay deducted: 20 - 3 = 17. The returning player and the
        // other player must see the same time.
        Assert.Equal((17, 17), (shownTurnSeconds[^1], GetRemainingSeconds()));

        // The var pattern matches any value and only gives it a name, so the 0 is never returned.
        int GetRemainingSeconds() => Turn.Read(other.GetReceived("SET_TURN")[^1]) is var turn ? turn.Seconds - turn.ElapsedSeconds : 0;
    }

    /// <summary>
    /// Checks the condition before each step, so no time passes if it already holds. Gives up after
    /// 600 simulated seconds.
    /// </summary>
    private void AdvanceUntil(Func<bool> condition)
    {
        for (double waitedSeconds = 0; !condition(); waitedSeconds += StepSeconds)
        {
            Assert.True(waitedSeconds < 600, "The condition does not become true.");
            server.Advance(StepSeconds);
        }
    }

    /// <summary>In games in which a missed turn can cost Gold, the player is removed from the table. In the other games they can stay.</summary>
    [Theory]
    [InlineData("0", 50)]
    [InlineData("1", 30)]
    [InlineData("maubinh", 100)]
    [InlineData("xito", 3)] // the player pays only the first bet of each match
    [InlineData("poker", 3)]
    [InlineData("blackjack", 0)]
    [InlineData("xocdia", 0)]
    [InlineData("chan", 0)]
    public void An_hour_without_input_costs_a_player_only_a_few_bets(string game, int maxLossInBets)
    {
        JoinTable(game);
        long initialGold = player.Account.Gold;
        server.Advance(3600);
        // The tuple reads the leading byte first, because the text follows it in the message.
        string[] removalTexts = [.. player.GetReceived("KICK_PLAYER").Select(static message => (message.ReadByte(), message.ReadString()).Item2)];
        Assert.Equal(maxLossInBets > 0 ? ["Bạn để hết giờ suốt ba ván liền nên bị mời ra khỏi bàn."] : [], removalTexts);
        // One bet is 100 Gold here, so a limit of 50 allows a loss of 5,000. Gains of up to 10,000
        // are accepted too.
        Assert.InRange(initialGold - player.Account.Gold, -100 * 100, maxLossInBets * 100);
    }

    [Fact]
    public void A_turn_with_several_steps_counts_as_missed_only_once()
    {
        JoinTable("0");
        while (!shownTurnSeconds.Contains(5))
        {
            AdvanceAndGetTurnEndDelay();
        }

        // If drawing and discarding counted as two misses, the short countdown of 5 would appear
        // after fewer turns with 20 seconds.
        Assert.Equal([20, 20], shownTurnSeconds.Where(static seconds => seconds == 20)); // 20 seconds to discard, after 12 to draw a card
    }

    [Fact]
    public void The_server_plays_for_a_player_after_two_missed_turns()
    {
        JoinTable("1");
        int slot = Seat!.Slot;
        int[] moveCounts = new int[3];
        for (int match = 0; match < moveCounts.Length; match++)
        {
            player.ClearReceived();
            AdvanceUntil(() => player.GetReceived("GAMEOVER").Length > 0);
            moveCounts[match] = player.GetReceived("MOVE").Count(message => (message.ReadByteList(), message.ReadByte()).Item2 == slot);
        }

        // The first match is left out because the player's own missed turns fall into it.
        Assert.True(moveCounts[1..].Sum() >= 6, string.Join(' ', moveCounts));
    }
}
