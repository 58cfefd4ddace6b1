/*
 * Plays card games over the wire on a server whose time the tests push on themselves, and compares
 * the seconds a player is told with the moment the house acts. SitDown comes first in each test,
 * for it makes the player and empties the two records, end and told. Look and After pass the turns
 * they read to Hear, which fills those records, and After measures the end of a clock against
 * them. Until and a bare server.Advance let time pass without touching either.
 */
using Korval.CardTable;
using Korval.Practice.MauBinh;
using Card = Korval.Practice.Card;
using Seat = Korval.Practice.Seat;

namespace Korval.Tests.Practice;

/// <summary>The time that players are told at card tables is the time that they have, and who leaves it unused is not ruined.</summary>
public sealed class ClockTests() : ServerFixture(7)
{
    private const double Step = 0.25;
    private WirePlayer player = null!;

    /// <summary>When the clock ends that he has been told last: that of his turn, or of the time until the match.</summary>
    private double? end;

    /// <summary>How long his own clocks ran that he has been told since he sat down.</summary>
    private readonly List<int> told = [];

    private Korval.Practice.CardTable? Table => server.TableManager.TableOf(player.Session);
    private Seat? Seat => Table?.SeatOf(player.Account);
    /// <summary>
    /// Without a seat neither pattern matches, so this is false away from a table. Betting counts
    /// even when HasTurn is not set.
    /// </summary>
    private bool MayAct => Seat is { HasTurn: true } or { State: "bet" };

    /// <summary>
    /// Serves also as the return after a lost link, since the same name gets a new WirePlayer. The
    /// records are emptied before Look, so that afterwards they hold what the table tells on
    /// arrival.
    /// </summary>
    private void SitDown(string game, string name = "maytrang")
    {
        player = new(server, name, gold: null);
        player.Account.Gold = Math.Max(player.Account.Gold, 20_000);
        player.Join(game);
        end = null;
        told.Clear();
        Look();
    }

    private void Look()
    {
        Turn turn = TableSnapshot.Read(player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""))).Turn;
        if (MayAct)
        {
            Hear(turn);
        }
    }

    /// <summary>
    /// With 20 seconds of which 3 are gone at time 100, told gets 17 and end becomes 117. Slot -2
    /// sets end without being his own clock; another seat's slot, or no time left, clears it.
    /// MayAct is asked first because it ensures that Seat is not null.
    /// </summary>
    private void Hear(Turn turn)
    {
        int left = turn.Seconds - turn.ElapsedSeconds;
        bool isOwn = MayAct && left > 0 && (turn.Slot == -1 || turn.Slot == Seat!.Slot);
        told.AddRange(isOwn ? [left] : []);
        end = isOwn || (turn.Slot == -2 && left > 0) ? server.Clock.Now + left : null;
    }

    /// <summary>What happens is heard of. If a clock has ended, it tells how long after its time.</summary>
    private double? After(Action act)
    {
        bool mightAct = MayAct;
        player.Forget();
        act();
        // MayAct can stay true while one step of his follows another, so a new SET_TURN or a
        // TAKE_CARD with his slot ends the clock too.
        bool isOver = mightAct != MayAct || player.Names.Any(static name => name is "SET_TURN" or "START_MATCH")
            || player.Heard("TAKE_CARD").Any(card => card.ReadByte() == Seat?.Slot);
        // Has to come before end is overwritten. An end of 117 noticed at 117.25 gives 0.25, a
        // negative number means too early, and an unknown end gives null.
        double? late = isOver ? server.Clock.Now - end : null;
        end = isOver ? null : end;
        Array.ForEach([.. player.Heard("SET_TURN").Select(Turn.Read)], Hear);
        return late;
    }

    private double? GoOn() => After(() => server.Advance(Step));

    /// <summary>He presses nothing but a bet without which nobody would wait for him, looks again now and then, and loses his link for a while.</summary>
    [Theory]
    [InlineData("0")]
    [InlineData("1")]
    [InlineData("maubinh")]
    [InlineData("blackjack")]
    [InlineData("xito")]
    [InlineData("poker")]
    [InlineData("xocdia")]
    [InlineData("chan")]
    public void The_house_acts_when_the_time_is_over_that_a_player_has_been_told(string game)
    {
        // Clocks are told in whole seconds, hence half a second either way; with the grace and one
        // step the house may be up to 1.45 seconds late.
        const double Rounding = 0.5, Grace = 0.7;
        List<double> late = [];
        SitDown(game);
        for (int step = 1; step < 5_000; step++)
        {
            if (GoOn() is { } seconds)
            {
                late.Add(seconds);
            }

            if (Table == null)
            {
                SitDown(game);
            }
            else if (step % 290 == 0)
            {
                player.Session.Disconnect();
                // These seconds pass outside After, so what the house does meanwhile is not
                // counted as late.
                server.Advance(3);
                SitDown(game);
            }
            else if (step % 7 == 0)
            {
                Look();
            }
            else if (game == "blackjack" && Seat is { State: "bet", HasTurn: true } && step % 40 == 0)
            {
                After(Press);
            }
        }

        // An empty list would satisfy Assert.All, so enough clocks must have run out first.
        Assert.True(late.Count > 5, $"{late.Count}");
        Assert.All(late, seconds => Assert.InRange(seconds, -Rounding, Rounding + Grace + Step));
    }

    /// <summary>Does what he may, as simply as he can.</summary>
    private void Press()
    {
        Card[] cards = Table!.HandOf(player.Session);
        switch (Seat!.State)
        {
            case "take" or "eat":
                player.Ask("TAKE");
                break;
            case "remove":
                Assert.Contains(cards, card => player.Try("REMOVE", request => request.WriteByte(card.Code)));
                break;
            case "drop":
                player.Ask("DROP_AVAILABLE_BAND");
                break;
            // The condition itself sends the pass. If that is accepted, no case matches and
            // nothing more happens; if not, he plays his first card.
            case "turn" when !player.Try("PASS_TURN"):
                player.Fire(cards[0].Code);
                break;
            case "arrange":
                int[] rows = [.. HandArranger.Arrange(cards).Cards.Select(static card => card.Code)];
                player.Ask("SUBMIT", request => request.WriteByte(3).WriteByteList(rows[..5]).WriteByteList(rows[5..10]).WriteByteList(rows[10..]));
                break;
            case "bet":
                player.Ask("BET", static request => request.WriteShort(1));
                break;
            case "prepare":
                while (!player.Try("STAY"))
                {
                    player.Ask("HIT");
                }

                break;
            case "checkTurn":
                player.Ask("CHECK");
                break;
            case "callTurn" or "lastTurn" or "limitedTurn":
                player.Ask("CALL");
                break;
        }
    }

    [Theory]
    [InlineData("0", 12)]
    [InlineData("1", 20)]
    [InlineData("maubinh", 120)]
    [InlineData("blackjack", 15)]
    [InlineData("xito", 20)]
    [InlineData("poker", 20)]
    public void Who_always_acts_in_the_last_second_is_awake(string game, int least)
    {
        SitDown(game);
        for (int step = 0; step < 4_000; step++)
        {
            bool mayAct = MayAct;
            double? late = GoOn();
            Assert.False(mayAct && late != null, "The house has acted in his place.");
            // Told 20 seconds, he acts once 19 have passed. An unknown end makes the comparison
            // false, so he waits.
            if (MayAct && end - server.Clock.Now <= 1)
            {
                After(Press);
            }
        }

        Assert.True(told.Count > 5, $"{told.Count}");
        Assert.All(told, seconds => Assert.InRange(seconds, least, 120));
    }

    [Theory]
    [InlineData("0")]
    [InlineData("1")]
    [InlineData("maubinh")]
    [InlineData("blackjack")]
    [InlineData("xito")]
    [InlineData("poker")]
    public void Who_loses_his_link_on_his_turn_finds_the_rest_of_it(string game)
    {
        const double Away = 3;
        SitDown(game);
        foreach (double part in (double[])[0, 0.3, 0.6])
        {
            // Waiting first until he may not act makes the next turn a fresh one, about one step
            // old at most.
            Until(() => !MayAct);
            Until(() => MayAct);
            Look();
            (int seconds, double gone) = (told[^1], part * told[^1]);
            server.Advance(gone);
            player.Session.Disconnect();
            server.Advance(Away);
            SitDown(game);
            // SitDown has emptied told, so its single entry is what he hears on return: of 20
            // seconds with part 0.3, 6 and 3 are gone and about 11 must be left.
            Assert.Equal(seconds - gone - Away, Assert.Single(told), 1.0);
            Press();
        }
    }

    [Fact]
    public void The_others_wait_half_a_minute_for_who_has_lost_his_link()
    {
        SitDown("maubinh");
        Until(() => MayAct);
        Seat seat = Seat!;
        player.Session.Disconnect();
        server.Advance(29);
        Assert.True(seat.HasTurn);
        server.Advance(2);
        Assert.False(seat.HasTurn);
    }

    [Fact]
    public void Who_is_back_when_his_turn_has_just_begun_has_all_of_it_and_the_others_see_that()
    {
        SitDown("1");
        WirePlayer other = new(server, "haiau");
        other.Join("1");
        Until(() => !MayAct && other.Look().IsPlaying);
        Seat seat = Seat!;
        player.Session.Disconnect();
        Until(() => seat.HasTurn);
        // His turn began while he was away, and the others were told 5 seconds. Back after 3, he
        // has 20 - 3 = 17, and they are told the same.
        Assert.Equal(5, Left());
        server.Advance(3);
        SitDown("1");
        Assert.Equal((17, 17), (told[^1], Left()));

        int Left() => Turn.Read(other.Heard("SET_TURN")[^1]) is var turn ? turn.Seconds - turn.ElapsedSeconds : 0;
    }

    private void Until(Func<bool> condition)
    {
        // The condition is tested before time moves, so one that already holds costs none; after
        // 600 seconds of server time the test fails.
        for (double waited = 0; !condition(); waited += Step)
        {
            Assert.True(waited < 600, "It does not come.");
            server.Advance(Step);
        }
    }

    /// <summary>Where running out of time can cost him something he is sent away; elsewhere he may look on as long as he likes.</summary>
    [Theory]
    [InlineData("0", 50)]
    [InlineData("1", 30)]
    [InlineData("maubinh", 100)]
    [InlineData("xito", 3)] // he is dealt out, and bets nothing
    [InlineData("poker", 3)]
    [InlineData("blackjack", 0)]
    [InlineData("xocdia", 0)]
    [InlineData("chan", 0)]
    public void Who_presses_nothing_for_an_hour_is_not_ruined(string game, int mostBets)
    {
        SitDown(game);
        long before = player.Account.Gold;
        server.Advance(3600);
        string[] words = [.. player.Heard("KICK_PLAYER").Select(static note => (note.ReadByte(), note.ReadString()).Item2)];
        Assert.Equal(mostBets > 0 ? ["Bạn để hết giờ suốt ba ván liền nên bị mời ra khỏi bàn."] : [], words);
        // In game "0" he may lose 50 times 100, that is 5,000 Gold; in each game he may also win
        // up to 10,000.
        Assert.InRange(before - player.Account.Gold, -100 * 100, mostBets * 100);
    }

    [Fact]
    public void A_turn_of_several_steps_can_be_missed_only_once()
    {
        SitDown("0");
        // GoOn is used because Until would add nothing to told. The loop ends at the first
        // 5-second clock, and the full ones before it are counted.
        while (!told.Contains(5))
        {
            GoOn();
        }

        Assert.Equal([20, 20], told.Where(static seconds => seconds == 20)); // to discard; before that he has 12 to draw
    }

    [Fact]
    public void Who_has_missed_two_turns_has_his_cards_played_for_him()
    {
        SitDown("1");
        int slot = Seat!.Slot;
        int[] plays = new int[3];
        for (int match = 0; match < plays.Length; match++)
        {
            // Otherwise the GAMEOVER of the match before would end the wait at once, and its moves
            // would be counted again.
            player.Forget();
            Until(() => player.Heard("GAMEOVER").Length > 0);
            plays[match] = player.Heard("MOVE").Count(note => (note.ReadByteList(), note.ReadByte()).Item2 == slot);
        }

        // The first match is left out, since he must miss his turns there first; the two after it
        // need six plays together.
        Assert.True(plays[1..].Sum() >= 6, string.Join(' ', plays));
    }
}
