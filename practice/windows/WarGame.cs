using Korval.Net;

namespace Korval.Practice;

/// <summary>The one-line slot: three reels, one line.</summary>
internal sealed class WarGame : SmallSlot
{
    public WarGame(PracticeServer server) : base(server, new("war", "War") { PrizeMultipliers = [20, 30, 50, 100], JackpotMultiplier = 430 })
    {
        On("GUMMY.GET_INFO", static (player, _) => player.Reply("GUMMY.GET_INFO", static reply => reply.WriteList(Bets, static (row, bet) => row.WriteInt(bet))));
        On("GUMMY.START", Spin);
        ShowGlory("GUMMY.GLORY_BOARD");
    }

    private void Spin(Session player, IncomingMessage request)
    {
        int bet = request.ReadInt();
        int stake = TakeStake(player.Player, bet);
        WarSpin spin = WarSpin.Draw(Random);
        long won = SettleSpin(player.Player, bet, stake, (long)spin.Multiplier * bet, spin.IsJackpot, spin.IsBigWin);
        player.Reply("GUMMY.START", reply => reply
            .WriteString(string.Join('-', spin.Symbols.Select(static symbol => (char)('a' + symbol)))).WriteInt((int)won)
            .WriteString(string.Join('-', spin.WinningPositions)).WriteBool(spin.IsBigWin).WriteBool(spin.IsJackpot));
    }
}
