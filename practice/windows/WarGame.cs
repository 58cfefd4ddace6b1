/*
 * Handles a spin in one request: the stake is taken first, so a refused bet draws nothing, then
 * WarSpin decides the symbols, SettleSpin pays, and the reply shows the outcome.
 */
using Korval.Net;

namespace Korval.Practice;

/// <summary>War: a slot with three reels and one line.</summary>
internal sealed class WarGame : SmallSlot
{
    public WarGame(PracticeServer server)
        : base(server, new("war", "War") { PrizeMultipliers = [20, 30, 50, 100], InitialJackpotInBets = 430 })
    {
        On("GUMMY.GET_INFO", static (session, _) => session.Reply("GUMMY.GET_INFO", static reply => reply
            .WriteList(Bets, static (row, bet) => row.WriteInt(bet))));
        On("GUMMY.START", Spin);
        RegisterBigWinsCommand("GUMMY.GLORY_BOARD");
    }

    private void Spin(Session session, IncomingMessage request)
    {
        int bet = request.ReadInt();
        int stake = TakeStake(session.Player, bet);
        WarSpin spin = WarSpin.Draw(Random);
        // The cast makes the product a long. For a jackpot the multiplier is 0, so the returned
        // amount is the jackpot alone.
        long winAmount = SettleSpin(session.Player, bet, stake, (long)spin.Multiplier * bet, spin.IsJackpot, spin.IsBigWin);
        // Symbols 0 to 7 become letters a to h: 0, 3, 3 is sent as "a-d-d" with winning positions
        // "1-2".
        session.Reply("GUMMY.START", reply => reply
            .WriteString(string.Join('-', spin.Symbols.Select(static symbol => (char)('a' + symbol)))).WriteInt((int)winAmount)
            .WriteString(string.Join('-', spin.WinningPositions)).WriteBool(spin.IsBigWin).WriteBool(spin.IsJackpot));
    }
}
