/*
 * Plays the mini games round by round and recalculates the balance from the messages the server
 * sends, so a prize that is announced but not paid, or paid differently, is noticed at once. Bau
 * Cua runs on the server's clock, and its test waits for each new round. Cao Thap moves only when
 * the player chooses, and its tests send every choice through SendCaoThapChoice and decide from
 * the returned TurnResult whether to guess again. The remaining tests cover unfinished rounds, the
 * jackpot and leaving a game without enough Gold.
 */
using Korval.Net;

namespace Korval.Tests.Practice;

/// <summary>Many rounds of the mini games. The reported results must match the player's balance.</summary>
public sealed class MiniGameTests : ServerFixture
{
    private readonly TestPlayer player;

    /// <summary>
    /// The balance must last until three aces appear: at 10,000 a round it covers 10,000 lost
    /// rounds.
    /// </summary>
    public MiniGameTests() : base(5) => player = new(server, "maytrang", gold: 100_000_000);

    [Fact]
    public void Bau_Cua_pays_exactly_the_announced_prizes()
    {
        player.Request("BAUCUA.ENTER");
        Assert.NotEmpty(player.GetRefusal("BAUCUA.BET", static request => request.WriteInt(1).WriteString("1-0-0-0-0-0"))); // bets are not open yet
        AdvanceToNextRound();
        // The stakes of 5,000 and -5,000 add up to the stated total of 0, so a check of the sum
        // alone would accept them. The next bet has only a wrong total, 1 instead of 5,000.
        Assert.NotEmpty(player.GetRefusal("BAUCUA.BET", static request => request.WriteInt(0).WriteString("5000--5000-0-0-0-0")));
        Assert.NotEmpty(player.GetRefusal("BAUCUA.BET", static request => request.WriteInt(1).WriteString("5000-0-0-0-0-0")));

        long expectedGold = player.Account.Gold;
        int prizeCount = 0;
        for (int round = 0; round < 70; round++)
        {
            player.Request("BAUCUA.BET", static request => request.WriteInt(60_000).WriteString("10000-20000-0-0-0-30000"));
            AdvanceToNextRound();
            expectedGold -= 60_000;
            IncomingMessage message = player.GetReceived("BAUCUA.DIVIDE_CHIP")[^1];
            message.ReadByte();
            // Every prize ends with a semicolon, so the last piece is empty and is dropped. With
            // no prizes, the text gives one empty piece and the loop does not run.
            foreach (string prize in message.ReadString().Split(';')[..^1])
            {
                string[] parts = prize.Split('-');
                // The announced prize does not include the stake, which is returned as well:
                // "2-40000" adds 40,000 and the 20,000 that was bet.
                expectedGold += long.Parse(parts[1]) + (parts[0] switch { "1" => 10_000, "2" => 20_000, _ => 30_000 });
                prizeCount++;
            }

            Assert.Equal(expectedGold, player.Account.Gold);
        }

        // Guards against a game that agrees with its messages but pays almost never or almost
        // always.
        Assert.InRange(prizeCount, 50, 150);

        // Counts the starts instead of looking for one, because the messages of earlier rounds are
        // kept.
        void AdvanceToNextRound()
        {
            int previousRounds = player.ReceivedCommands.Count(static name => name == "BAUCUA.START");
            while (player.ReceivedCommands.Count(static name => name == "BAUCUA.START") == previousRounds)
            {
                server.Advance(1);
            }
        }
    }

    [Fact]
    public void Cao_Thap_pays_exactly_the_announced_prizes()
    {
        const int Bet = 10_000, NewRound = 2;
        int lostRounds = 0, jackpots = 0;
        for (int round = 0; round < 100; round++)
        {
            long previousGold = player.Account.Gold;
            Assert.NotEmpty(player.GetRefusal("CAOTHAP.START", static request => request.WriteInt(Bet).WriteByte(0))); // a guess cannot start a round
            TurnResult turn = SendCaoThapChoice(NewRound);
            Assert.Equal(previousGold - Bet, player.Account.Gold);
            // A round is running, so a second one cannot be started.
            Assert.NotEmpty(player.GetRefusal("CAOTHAP.START", static request => request.WriteInt(Bet).WriteByte(NewRound)));
            for (int i = 0; i < 4 && !turn.IsLost && turn.RemainingSeconds > 0; i++)
            {
                // Guess 0 means higher and 1 means lower. The smaller prize marks the likelier
                // side, and a prize of 0 means that side is impossible. With 12,000 for higher and
                // 30,000 for lower, the guess is 0.
                int guess = turn.PrizeIfHigher == 0 || turn.PrizeIfLower > 0 && turn.PrizeIfLower < turn.PrizeIfHigher ? 1 : 0, promisedPrize = guess == 0 ? turn.PrizeIfHigher : turn.PrizeIfLower;
                Assert.InRange(promisedPrize, turn.Prize, int.MaxValue);
                (int previousRank, turn) = (turn.RankValue, SendCaoThapChoice(guess));
                // The guess was right exactly when the round goes on. From rank 5 to rank 9, guess
                // 0 must survive and guess 1 must lose.
                Assert.Equal(guess == 0 == turn.RankValue > previousRank, !turn.IsLost);
                Assert.Equal(turn.IsLost ? 0 : promisedPrize, turn.Prize);
            }

            if (turn.IsLost)
            {
                lostRounds++;
                Assert.Equal(previousGold - Bet, player.Account.Gold);
                // A lost round is already over and has nothing to collect, so END_GAME is not
                // requested.
                continue;
            }

            IncomingMessage end = player.Request("CAOTHAP.END_GAME");
            (int winAmount, bool isJackpot) = (end.ReadInt(), end.ReadBool());
            jackpots += isJackpot ? 1 : 0;
            // The jackpot comes on top of the prize, so only then may the payment be larger.
            Assert.True(isJackpot ? winAmount > turn.Prize : winAmount == turn.Prize);
            Assert.Equal(previousGold - Bet + winAmount, player.Account.Gold);
        }

        Assert.InRange(lostRounds, 30, 80);
    }

    /// <summary>
    /// The second session uses the same account and finds a round that was left open. Asking for
    /// the game's information in time takes the place of the reminder.
    /// </summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void A_returning_player_is_reminded_of_an_unfinished_Cao_Thap_round(bool reopensGame, int reminderCount)
    {
        SendCaoThapChoice(2);
        TestPlayer returning = new(server, player.Account.Name, gold: null);
        if (reopensGame)
        {
            returning.Request("CAOTHAP.GET_INFO", static request => request.WriteInt(10_000));
        }

        server.Advance(10);
        Assert.Equal(reminderCount, returning.GetReceived("ALERT").Count(static message => message.ReadString().Contains("Cao Thấp")));
    }

    [Fact]
    public void Three_aces_win_the_Cao_Thap_jackpot()
    {
        const int NewRound = 2;
        long jackpot = 0, prize = 0;
        while (player.GetReceived("CAOTHAP.END_GAME").Length == 0)
        {
            TurnResult turn = SendCaoThapChoice(NewRound);
            while (!turn.IsLost && turn.RemainingSeconds > 0)
            {
                turn = SendCaoThapChoice(turn.PrizeIfHigher == 0 || turn.PrizeIfLower > 0 && turn.PrizeIfLower < turn.PrizeIfHigher ? 1 : 0);
            }

            // A round that ends with no time left and is not lost has won the jackpot.
            if (!turn.IsLost)
            {
                (jackpot, prize) = (server.Jackpots["caothap", 10_000], turn.Prize);
                long previousGold = player.Account.Gold;
                // No further guess is accepted now. The server ends the round by itself, so the
                // test only has to wait for the payment.
                Assert.NotEmpty(player.GetRefusal("CAOTHAP.START", static request => request.WriteInt(10_000).WriteByte(0)));
                server.Advance(3);
                // The payment may be up to one percent above the amounts that were read before the
                // wait.
                Assert.InRange(player.Account.Gold - previousGold, jackpot + prize, 1.01 * (jackpot + prize));
            }
        }

        IncomingMessage end = player.GetReceived("CAOTHAP.END_GAME")[0];
        Assert.Equal((0, true), (end.ReadByte(), end.ReadInt() >= jackpot + prize && end.ReadBool()));
    }

    [Fact]
    public void A_player_can_leave_the_game_after_an_unaffordable_spin()
    {
        // One Gold less than the bet.
        player.Account.Gold = 99;
        Assert.Equal("Bạn không đủ Gold.", player.GetRefusal("GUMMY.START", static request => request.WriteInt(100)));
        // The exit message is not part of the refusal but follows it, so the clock has to move a
        // little.
        server.Advance(0.1);
        IncomingMessage message = player.GetReceived("GAME.EXIT").Single();
        Assert.Equal((0, 99L, "war"), (message.ReadByte(), message.ReadLong(), message.ReadString()));
    }

    private sealed record TurnResult(int RankValue, int Prize, int PrizeIfHigher, int PrizeIfLower, bool IsLost, int RemainingSeconds);

    /// <summary>
    /// Sends a new round or a guess with the fixed bet of 10,000 and reads the whole reply in wire
    /// order. The list and the bytes in the middle are read mainly to reach the last two fields.
    /// </summary>
    private TurnResult SendCaoThapChoice(int choice)
    {
        IncomingMessage reply = player.Request("CAOTHAP.START", request => request.WriteInt(10_000).WriteByte(choice));
        int card = reply.ReadByte() % 13;
        (int prize, int higher, int lower) = (reply.ReadInt(), reply.ReadInt(), reply.ReadInt());
        reply.ReadList(static ace => ace.ReadInt());
        Assert.NotEmpty(reply.ReadByteList());
        // A remainder of 0 is the highest rank, so it becomes 13 and can be compared with the
        // others: codes 0, 13 and 26 all rank above 12.
        return new(card == 0 ? 13 : card, prize, higher, lower, reply.ReadBool(), reply.ReadInt());
    }
}
