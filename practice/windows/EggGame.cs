using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Egg breaking: each egg holds some part or some times of the stake. There is one jackpot for all stakes, and a higher
/// stake finds it more often in the same measure.
/// </summary>
internal sealed class EggGame : WindowGame
{
    private const int Eggs = 5, PotBet = 10_000, ToJackpot = 50, StakesToJackpot = 100_000_000, Big = 20;

    private static readonly int[] stakes = [100, 500, 1_000, 5_000, 10_000, 50_000, 100_000];

    /// <summary>What an egg holds, in tenths of the stake, and in how many of 10,000 eggs it lies.</summary>
    private static readonly (int Tenths, int Chance)[] prizes =
        [(2, 3_307), (5, 2_700), (8, 1_500), (10, 1_300), (20, 900), (50, 250), (10 * Big, 40), (1_000, 3)];

    private static readonly WeightedReel reel = new([.. prizes.Select(static prize => prize.Chance)]);

    public EggGame(PracticeServer server) : base(server, new("daptrung", "Đập trứng") { Ranking = "daptrung", Bets = [PotBet], Prizes = [2, 2, 5, Big], JackpotTimes = 300 })
    {
        On("EGGY.GET_INFO", (player, _) => player.Reply("EGGY.GET_INFO", reply => reply
            .WriteList(stakes, static (row, stake) => row.WriteString(stake < 1_000 ? $"{stake}" : $"{stake / 1_000}K").WriteInt(stake))
            .WriteInt((int)Jackpot(PotBet)).WriteByte(0)));
        On("EGGY.START", Break);
    }

    private void Break(Session player, IncomingMessage request)
    {
        int stake = request.ReadInt();
        if (!stakes.Contains(stake))
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        Take(player.Player, stake);
        FeedJackpot(PotBet, stake / ToJackpot);
        long pot = Jackpot(PotBet);
        (long Gold, bool IsJackpot)[] others = [.. Enumerable.Range(0, Eggs).Select(_ => Fill(stake, pot))];
        (long won, bool jackpot) = Fill(stake, pot);
        if (jackpot)
        {
            won = PayJackpot(PotBet, player.Player);
        }
        else
        {
            Pay(player.Player, won);
            if (won >= (long)Big * stake)
            {
                Praise(player.Player, stake, won);
            }
        }

        Remember(player.Player, stake, won - stake);
        player.Reply("EGGY.START", reply => reply.WriteInt((int)won).WriteBool(jackpot)
            .WriteList(others, static (row, prize) => row.WriteInt((int)prize.Gold).WriteBool(prize.IsJackpot))
            .WriteLong(player.Player.Gold).WriteByte(0));
    }

    private (long Gold, bool IsJackpot) Fill(int stake, long pot) => Random.Next(StakesToJackpot) < stake
        ? (pot, true)
        : ((long)stake * prizes[reel.Draw(Random)].Tenths / 10, false);
}
