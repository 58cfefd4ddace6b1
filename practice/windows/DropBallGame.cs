namespace Korval.Practice;

/// <summary>The hunt for treasures: each ball that the journey slot has awarded falls into one of fourteen cells.</summary>
public sealed class DropBallGame : WindowGame
{
    /// <summary>In the order of the ring: a cell pays so many times the bet of a line, and so often a ball falls there.</summary>
    private static readonly (int Rate, int Chance)[] cells =
    [
        (500, 1), (1, 20), (50, 14), (3, 26), (20, 26), (2, 24), (10, 36), (200, 3), (4, 28), (30, 20), (5, 30), (100, 6), (6, 30), (15, 28),
    ];

    private static readonly WeightedReel reel = new([.. cells.Select(static cell => cell.Chance)]);

    private sealed class Balls
    {
        public int Left { get; set; }
        public int Bet { get; set; }
        public bool IsTrial { get; set; }
        public long Won { get; set; }
    }

    public DropBallGame(PracticeServer server) : base(server, new("dropball", "Săn báu vật"))
    {
        server.LoggedOut += DropRest;
        On("DROPBALL.GET_INFO", static (player, _) => player.Reply("DROPBALL.GET_INFO", static reply => reply.WriteList(cells, static (row, cell) => row.WriteInt(cell.Rate))));
        On("DROPBALL.START", (player, request) =>
        {
            int prize = Drop(player, AwardOf(player, request.ReadInt()));
            player.Reply("DROPBALL.START", reply => reply.WriteInt(prize).WriteInt(player.Note<Balls>().Left).WriteByte(0));
        });
        On("DROPBALL.SHOWUP", (player, request) =>
        {
            request.ReadInt(); // all that there are, whatever he says
            Balls award = AwardOf(player, request.ReadInt());
            int total = 0;
            while (award.Left > 0)
            {
                total += Drop(player, award);
            }

            player.Reply("DROPBALL.SHOWUP", reply => reply.WriteInt(total));
        });
    }

    /// <summary>What a ball brings on average, in bets of a line.</summary>
    public static double Worth => Enumerable.Range(0, cells.Length).Sum(static cell => cells[cell].Rate * reel.Chance(cell));

    /// <summary>A spin has won balls.</summary>
    public void Give(Session player, int bet, int balls, bool trial)
    {
        DropRest(player);
        Balls award = player.Note<Balls>();
        (award.Left, award.Bet, award.IsTrial, award.Won) = (balls, bet, trial, 0);
    }

    private static Balls AwardOf(Session player, int bet)
    {
        Balls award = player.Note<Balls>();
        return award.Left > 0 && award.Bet == bet ? award : throw new RefusedException("Bạn không còn bóng nào.");
    }

    // Who goes away in the middle of it loses nothing.
    private void DropRest(Session player)
    {
        Balls award = player.Note<Balls>();
        while (award.Left > 0)
        {
            Drop(player, award);
        }
    }

    private int Drop(Session player, Balls award)
    {
        int prize = cells[reel.Draw(Random)].Rate * award.Bet;
        award.Left--;
        award.Won += prize;
        if (!award.IsTrial)
        {
            Pay(player.Player, prize);
            if (award.Left == 0)
            {
                Remember(player.Player, 0, award.Won);
            }
        }

        return prize;
    }
}
