using Korval.Net;

namespace Korval.Practice;

/// <summary>The fruit slot: five reels, and five lines over the first three of them.</summary>
internal sealed class FruitGame : WindowGame
{
    private const int ToJackpot = 100;

    /// <summary>The fruits rest on the player's reels so many seconds after the answer.</summary>
    private const double Shown = 1.4;

    private static readonly int[] bets = [100, 1_000, 10_000];

    public FruitGame(PracticeServer server) : base(server, "hoaqua", "Đại chiến hoa quả")
    {
        On("KEOHOLO.GET_INFO", static (player, _) => player.Reply("KEOHOLO.GET_INFO", static reply => reply.WriteList(bets, static (row, bet) => row.WriteInt(bet))));
        On("KEOHOLO.START", Spin);
        ShowGlory("KEOHOLO.GLORY_BOARD");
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
        FruitSpin spin = FruitSpin.Draw(Random);
        long won = (long)spin.Times * bet;
        if (won > 0)
        {
            Pay(player.Player, won, Shown);
        }

        if (spin.IsJackpot)
        {
            won += PayJackpot(bet, player.Player, Shown);
        }
        else if (spin.IsBig)
        {
            Praise(player.Player, bet, won);
        }

        Remember(player.Player, bet, won - bet);
        player.Reply("KEOHOLO.START", reply =>
        {
            reply.WriteInt(spin.Cells.Count);
            foreach (int fruit in spin.Cells)
            {
                reply.WriteString(FruitSpin.Fruits[fruit].Name);
            }

            reply.WriteInt(0).WriteInt((int)won).WriteInt(spin.Won.Count);
            foreach (int[] line in spin.Won)
            {
                reply.WriteString(string.Join('-', line));
            }

            reply.WriteBool(spin.IsBig).WriteBool(spin.IsJackpot);
        });
    }
}
