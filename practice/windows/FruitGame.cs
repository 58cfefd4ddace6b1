/*
 * Draws fifteen fruits for each spin and pays for matching lines. Spin takes the stake first, lets
 * FruitSpin decide the result and then settles it. The reply describes that same spin, with the
 * fruits sent by name.
 */
using Korval.Net;

namespace Korval.Practice;

/// <summary>The fruit slot: five reels, with five lines across the first three.</summary>
internal sealed class FruitGame : SmallSlot
{
    public FruitGame(PracticeServer server)
        : base(server, new("hoaqua", "Đại chiến hoa quả")
        {
            RankingKey = "xengfull",
            PrizeMultipliers = [20, 20, 20, 50, 100],
            InitialJackpotInBets = 1_000,
        })
    {
        On("KEOHOLO.GET_INFO", static (session, _) => session.Reply("KEOHOLO.GET_INFO", static reply => reply
            .WriteList(Bets, static (row, bet) => row.WriteInt(bet))));
        On("KEOHOLO.START", Spin);
        RegisterBigWinsCommand("KEOHOLO.GLORY_BOARD");
    }

    private void Spin(Session session, IncomingMessage request)
    {
        int bet = request.ReadInt();
        int stake = TakeStake(session.Player, bet);
        FruitSpin spin = FruitSpin.Draw(Random);
        // Multiplier is the sum over the winning lines: three durians on one line at a bet of
        // 1,000 give 100 * 1,000 = 100,000. A jackpot line adds 0 and is passed as a flag instead.
        long winAmount = SettleSpin(session.Player, bet, stake, (long)spin.Multiplier * bet, spin.IsJackpot, spin.IsBigWin);
        session.Reply("KEOHOLO.START", reply =>
        {
            reply.WriteInt(spin.Cells.Count);
            foreach (int fruit in spin.Cells)
            {
                reply.WriteString(FruitSpin.Fruits[fruit].Name);
            }

            reply.WriteInt(0).WriteInt((int)winAmount).WriteInt(spin.WinningLines.Count);
            foreach (int[] line in spin.WinningLines)
            {
                // Positions count from 1, so a diagonal is sent as "1-5-9".
                reply.WriteString(string.Join('-', line));
            }

            reply.WriteBool(spin.IsBigWin).WriteBool(spin.IsJackpot);
        });
    }
}
