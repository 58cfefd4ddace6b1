using Korval.Net;

namespace Korval.Practice;

/// <summary>The one-line slot: three reels, one line.</summary>
internal sealed class WarGame : WindowGame
{
    private const int ToJackpot = 100;

    /// <summary>The symbols rest on the player's reels so many seconds after the answer.</summary>
    private const double Shown = 1.1;

    private static readonly int[] bets = [100, 1_000, 10_000];

    public WarGame(PracticeServer server) : base(server, "war", "War")
    {
        On("GUMMY.GET_INFO", static (player, _) => player.Reply("GUMMY.GET_INFO", static reply => reply.WriteList(bets, static (row, bet) => row.WriteInt(bet))));
        On("GUMMY.START", Spin);
        ShowGlory("GUMMY.GLORY_BOARD");
    }

    private void Spin(Session player, IncomingMessage request)
    {
        int bet = request.ReadInt();
        if (!bets.Contains(bet))
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        Take(player.Player, bet);
        FeedJackpot(bet, bet / ToJackpot);
        WarSpin spin = WarSpin.Draw(Random);
        long won = (long)spin.Times * bet;
        if (spin.IsJackpot)
        {
            won = PayJackpot(bet, player.Player, Shown);
        }
        else if (won > 0)
        {
            Pay(player.Player, won, Shown);
        }

        if (spin.IsBig)
        {
            Praise(player.Player, bet, won);
        }

        Remember(player.Player, bet, won - bet);
        player.Reply("GUMMY.START", reply => reply
            .WriteString(string.Join('-', spin.Symbols.Select(static symbol => (char)('a' + symbol)))).WriteInt((int)won)
            .WriteString(string.Join('-', spin.Won)).WriteBool(spin.IsBig).WriteBool(spin.IsJackpot));
    }
}
