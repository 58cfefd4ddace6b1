/*
 * Registers two request handlers: one sends the stakes and the jackpot, the other plays a complete
 * round in a single request. A round takes the stake, feeds the jackpot, draws the contents of six
 * eggs, pays for one and replies with all of them. No round state is kept between requests, so
 * nothing has to be resumed after a lost connection.
 */
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Egg breaking: each egg contains a prize that depends on the bet. All bets share one jackpot, and the chance to win it is proportional
/// to the bet.
/// </summary>
internal sealed class EggGame : WindowGame
{
    private const int UnbrokenEggCount = 5, BigWinMultiplier = 20;
    /// <summary>
    /// An egg holds the jackpot with a chance of stake / StakedGoldPerJackpot: 1 in 1,000,000 for a
    /// stake of 100, 1 in 1,000 for 100,000.
    /// </summary>
    private const int JackpotBet = 10_000, JackpotContributionDivisor = 50, StakedGoldPerJackpot = 100_000_000;

    private static readonly int[] stakes = [100, 500, 1_000, 5_000, 10_000, 50_000, 100_000];

    /// <summary>The possible prizes in tenths of the bet, and how many of 10,000 eggs contain each.</summary>
    private static readonly (int TenthsOfStake, int Weight)[] prizes =
        [(2, 3_307), (5, 2_700), (8, 1_500), (10, 1_300), (20, 900), (50, 250), (10 * BigWinMultiplier, 40), (1_000, 3)];

    private static readonly WeightedReel reel = new([.. prizes.Select(static prize => prize.Weight)]);

    public EggGame(PracticeServer server)
        : base(server, new("daptrung", "Đập trứng")
        {
            RankingKey = "daptrung",
            Bets = [JackpotBet],
            PrizeMultipliers = [2, 2, 5, BigWinMultiplier],
            InitialJackpotInBets = 300,
        })
    {
        On("EGGY.GET_INFO", (session, _) => session.Reply("EGGY.GET_INFO", reply => reply
            .WriteList(stakes, static (row, stake) => row.WriteString(stake < 1_000 ? $"{stake}" : $"{stake / 1_000}K").WriteInt(stake))
            .WriteInt((int)GetJackpot(JackpotBet)).WriteByte(0)));
        On("EGGY.START", BreakEgg);
    }

    private void BreakEgg(Session session, IncomingMessage request)
    {
        int stake = request.ReadInt();
        if (!stakes.Contains(stake))
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        Take(session.Player, stake);
        ContributeToJackpot(JackpotBet, stake / JackpotContributionDivisor);
        // Read after the contribution, so that the eggs show a jackpot that includes this stake's
        // share. The other five eggs are drawn the same way but only shown, never paid.
        long jackpot = GetJackpot(JackpotBet);
        (long Gold, bool IsJackpot)[] unbrokenEggs = [.. Enumerable.Range(0, UnbrokenEggCount).Select(_ => DrawEggContent(stake, jackpot))];
        (long winAmount, bool isJackpot) = DrawEggContent(stake, jackpot);
        bool isBigWin = winAmount >= (long)BigWinMultiplier * stake;
        // The payment's return value replaces the drawn amount, so the history and the reply
        // report what the payment returned.
        winAmount = isJackpot
            ? PayJackpot(JackpotBet, session.Player)
            : PayPrize(session.Player, stake, winAmount, isBigWin, isJackpot: false);

        AddToHistory(session.Player, stake, winAmount - stake);
        session.Reply("EGGY.START", reply => reply.WriteInt((int)winAmount).WriteBool(isJackpot)
            .WriteList(unbrokenEggs, static (row, egg) => row.WriteInt((int)egg.Gold).WriteBool(egg.IsJackpot))
            .WriteLong(session.Player.Gold).WriteByte(0));
    }

    /// <summary>
    /// Multiplies before dividing, so tenths are not lost: a stake of 100 with 2 tenths gives 20.
    /// </summary>
    private (long Gold, bool IsJackpot) DrawEggContent(int stake, long jackpot) => Random.Next(StakedGoldPerJackpot) < stake
        ? (jackpot, true)
        : ((long)stake * prizes[reel.Draw(Random)].TenthsOfStake / 10, false);
}
