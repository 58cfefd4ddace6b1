using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Egg breaking: each egg holds some part or some times of the stake. There is one jackpot for all stakes, and a higher
/// stake finds it more often in the same measure.
/// </summary>
internal sealed class EggGame : WindowGame
{
    private const int Eggs = 5, JackpotBet = 10_000, ContributionDivisor = 50, StakedGoldPerJackpot = 100_000_000, BigWinMultiplier = 20;

    private static readonly int[] stakes = [100, 500, 1_000, 5_000, 10_000, 50_000, 100_000];

    /// <summary>What an egg holds, in tenths of the stake, and in how many of 10,000 eggs it lies.</summary>
    private static readonly (int TenthsOfStake, int Chance)[] prizes =
        [(2, 3_307), (5, 2_700), (8, 1_500), (10, 1_300), (20, 900), (50, 250), (10 * BigWinMultiplier, 40), (1_000, 3)];

    private static readonly WeightedReel reel = new([.. prizes.Select(static prize => prize.Chance)]);

    public EggGame(PracticeServer server) : base(server, new("daptrung", "Đập trứng") { RankingKey = "daptrung", Bets = [JackpotBet], PrizeMultipliers = [2, 2, 5, BigWinMultiplier], JackpotMultiplier = 300 })
    {
        On("EGGY.GET_INFO", (player, _) => player.Reply("EGGY.GET_INFO", reply => reply
            .WriteList(stakes, static (row, stake) => row.WriteString(stake < 1_000 ? $"{stake}" : $"{stake / 1_000}K").WriteInt(stake))
            .WriteInt((int)GetJackpot(JackpotBet)).WriteByte(0)));
        On("EGGY.START", BreakEgg);
    }

    private void BreakEgg(Session player, IncomingMessage request)
    {
        int stake = request.ReadInt();
        if (!stakes.Contains(stake))
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        Take(player.Player, stake);
        ContributeToJackpot(JackpotBet, stake / ContributionDivisor);
        long pot = GetJackpot(JackpotBet);
        (long Gold, bool IsJackpot)[] others = [.. Enumerable.Range(0, Eggs).Select(_ => FillEgg(stake, pot))];
        (long won, bool jackpot) = FillEgg(stake, pot);
        if (jackpot)
        {
            won = PayJackpot(JackpotBet, player.Player);
        }
        else
        {
            Pay(player.Player, won);
            if (won >= (long)BigWinMultiplier * stake)
            {
                AddToGloryBoard(player.Player, stake, won);
            }
        }

        AddToHistory(player.Player, stake, won - stake);
        player.Reply("EGGY.START", reply => reply.WriteInt((int)won).WriteBool(jackpot)
            .WriteList(others, static (row, prize) => row.WriteInt((int)prize.Gold).WriteBool(prize.IsJackpot))
            .WriteLong(player.Player.Gold).WriteByte(0));
    }

    private (long Gold, bool IsJackpot) FillEgg(int stake, long jackpot) => Random.Next(StakedGoldPerJackpot) < stake
        ? (jackpot, true)
        : ((long)stake * prizes[reel.Draw(Random)].TenthsOfStake / 10, false);
}
