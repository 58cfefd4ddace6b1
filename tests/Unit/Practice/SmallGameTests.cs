/*
 * Plays rounds of BAUCUA and CAOTHAP on a simulated server and checks that the account's gold
 * follows what the messages announce; a last test covers a GUMMY bet that the player cannot pay.
 * The constructor gives each test its own player, and server.Advance moves the clock. CAOTHAP
 * rounds go through Ask, which sends one choice (2 opens a round, 0 guesses higher, 1 guesses
 * lower) and turns the reply into a Turn. The next guess depends on that Turn, so a test must
 * carry on from the latest one.
 */
using Korval.Net;

namespace Korval.Tests.Practice;

/// <summary>The games in windows, played for long: what they say is what the balance says.</summary>
public sealed class SmallGameTests : ServerFixture
{
    private readonly WirePlayer player;

    public SmallGameTests() : base(5) => player = new(server, "maytrang", gold: 100_000_000);

    [Fact]
    public void An_hour_of_bau_cua_adds_up_to_the_balance()
    {
        player.Ask("BAUCUA.ENTER");
        Assert.NotEmpty(player.Refused("BAUCUA.BET", static request => request.WriteInt(1).WriteString("1-0-0-0-0-0"))); // not open yet
        NextBets();
        Assert.NotEmpty(player.Refused("BAUCUA.BET", static request => request.WriteInt(0).WriteString("5000--5000-0-0-0-0")));
        Assert.NotEmpty(player.Refused("BAUCUA.BET", static request => request.WriteInt(1).WriteString("5000-0-0-0-0-0")));

        long expected = player.Account.Gold;
        int prizes = 0;
        for (int round = 0; round < 70; round++)
        {
            player.Ask("BAUCUA.BET", static request => request.WriteInt(60_000).WriteString("10000-20000-0-0-0-30000"));
            NextBets();
            expected -= 60_000;
            IncomingMessage note = player.Heard("BAUCUA.DIVIDE_CHIP")[^1];
            note.ReadByte();
            foreach (string prize in note.ReadString().Split(';')[..^1])
            {
                string[] parts = prize.Split('-');
                // The stake left the expected balance above, so a winning symbol adds its winnings
                // and its stake. An entry that starts with "2-20000" adds 40,000, which makes the
                // round a loss of 20,000 if nothing else wins.
                expected += long.Parse(parts[1]) + (parts[0] switch { "1" => 10_000, "2" => 20_000, _ => 30_000 });
                prizes++;
            }

            Assert.Equal(expected, player.Account.Gold);
        }

        Assert.InRange(prizes, 50, 150);

        void NextBets()
        {
            // Counting the starts heard so far makes this wait for a new one. After a bet it
            // therefore runs past the draw and the payout, so the balance is settled when it
            // returns.
            int before = player.Names.Count(static name => name == "BAUCUA.START");
            while (player.Names.Count(static name => name == "BAUCUA.START") == before)
            {
                server.Advance(1);
            }
        }
    }

    [Fact]
    public void A_hundred_rounds_of_cao_thap_pay_what_they_promise()
    {
        const int Bet = 10_000, NewRound = 2;
        int lost = 0, jackpots = 0;
        for (int round = 0; round < 100; round++)
        {
            long before = player.Account.Gold;
            Assert.NotEmpty(player.Refused("CAOTHAP.START", static request => request.WriteInt(Bet).WriteByte(0))); // a guess begins no round
            Turn turn = Ask(NewRound);
            Assert.Equal(before - Bet, player.Account.Gold);
            Assert.NotEmpty(player.Refused("CAOTHAP.START", static request => request.WriteInt(Bet).WriteByte(NewRound)));
            for (int i = 0; i < 4 && !turn.Lost && turn.Seconds > 0; i++)
            {
                // Takes the side with the smaller promised prize, and 0 marks a side that cannot
                // be guessed. Higher 12,000 and Lower 30,000 give guess 0; Higher 0 and Lower
                // 11,000 give guess 1.
                int guess = turn.Higher == 0 || turn.Lower > 0 && turn.Lower < turn.Higher ? 1 : 0, promised = guess == 0 ? turn.Higher : turn.Lower;
                Assert.InRange(promised, turn.Prize, int.MaxValue);
                (int last, turn) = (turn.Height, Ask(guess));
                // The > is evaluated first, so this compares "guessed higher" with "the card is
                // higher". From 5 to 9 with guess 0 both are true, and the round must not be lost.
                Assert.Equal(guess == 0 == turn.Height > last, !turn.Lost);
                Assert.Equal(turn.Lost ? 0 : promised, turn.Prize);
            }

            // A lost round is over without CAOTHAP.END_GAME, so the next pass can open a new one
            // at once.
            if (turn.Lost)
            {
                lost++;
                Assert.Equal(before - Bet, player.Account.Gold);
                continue;
            }

            IncomingMessage end = player.Ask("CAOTHAP.END_GAME");
            (int won, bool jackpot) = (end.ReadInt(), end.ReadBool());
            jackpots += jackpot ? 1 : 0;
            Assert.True(jackpot ? won > turn.Prize : won == turn.Prize);
            Assert.Equal(before - Bet + won, player.Account.Gold);
        }

        Assert.InRange(lost, 30, 80);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void Who_comes_back_is_told_of_his_round_unless_he_has_found_it(bool found, int told)
    {
        Ask(2);
        WirePlayer back = new(server, player.Account.Name, gold: null);
        if (found)
        {
            back.Ask("CAOTHAP.GET_INFO", static request => request.WriteInt(10_000));
        }

        server.Advance(10);
        Assert.Equal(told, back.Heard("ALERT").Count(static note => note.ReadString().Contains("Cao Thấp")));
    }

    [Fact]
    public void Three_aces_win_the_jackpot_and_the_round_ends_by_itself()
    {
        const int NewRound = 2;
        long pot = 0, prize = 0;
        while (player.Heard("CAOTHAP.END_GAME").Length == 0)
        {
            Turn turn = Ask(NewRound);
            while (!turn.Lost && turn.Seconds > 0)
            {
                turn = Ask(turn.Higher == 0 || turn.Lower > 0 && turn.Lower < turn.Higher ? 1 : 0);
            }

            // Not lost but without seconds means that the round takes no more guesses. The pot
            // must be read before the clock moves, because the payout comes within the next three
            // seconds.
            if (!turn.Lost)
            {
                (pot, prize) = (server.Jackpots["caothap", 10_000], turn.Prize);
                long before = player.Account.Gold;
                Assert.NotEmpty(player.Refused("CAOTHAP.START", static request => request.WriteInt(10_000).WriteByte(0)));
                server.Advance(3);
                Assert.InRange(player.Account.Gold - before, pot + prize, 1.01 * (pot + prize));
            }
        }

        IncomingMessage end = player.Heard("CAOTHAP.END_GAME")[0];
        // Heard leaves the leading status byte in the message, while Ask has already consumed it.
        // The amount comes before the jackpot flag, so the reads must keep this order.
        Assert.Equal((0, true), (end.ReadByte(), end.ReadInt() >= pot + prize && end.ReadBool()));
    }

    [Fact]
    public void Who_cannot_pay_a_turn_is_told_that_he_may_leave_the_game()
    {
        player.Account.Gold = 99;
        Assert.Equal("Bạn không đủ Gold.", player.Refused("GUMMY.START", static request => request.WriteInt(100)));
        server.Advance(0.1);
        IncomingMessage note = player.Heard("GAME.EXIT").Single();
        Assert.Equal((0, 99L, "war"), (note.ReadByte(), note.ReadLong(), note.ReadString()));
    }

    private sealed record Turn(int Height, int Prize, int Higher, int Lower, bool Lost, int Seconds);

    private Turn Ask(int choice)
    {
        IncomingMessage reply = player.Ask("CAOTHAP.START", request => request.WriteInt(10_000).WriteByte(choice));
        // A remainder of 0 becomes 13, the highest card: 14 has height 1, and 26 has height 13.
        int card = reply.ReadByte() % 13;
        (int prize, int higher, int lower) = (reply.ReadInt(), reply.ReadInt(), reply.ReadInt());
        // Both lists must be read although their values are not kept, since the lost flag and the
        // seconds follow them.
        reply.ReadList(static ace => ace.ReadInt());
        Assert.NotEmpty(reply.ReadByteList());
        return new(card == 0 ? 13 : card, prize, higher, lower, reply.ReadBool(), reply.ReadInt());
    }
}
