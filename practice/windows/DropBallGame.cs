namespace Korval.Practice;

/// <summary>The hunt for treasures: each ball that the journey slot has awarded falls into one of eight cells.</summary>
public sealed class DropBallGame : WindowGame
{
    /// <summary>In the order of the ring: a cell pays so many times the bet of a line, and so often a ball falls there.</summary>
    private static readonly (int Multiplier, int Chance)[] cells = [(500, 1), (3, 38), (20, 65), (2, 27), (100, 9), (5, 60), (50, 20), (10, 72)];

    private static readonly WeightedReel reel = new([.. cells.Select(static cell => cell.Chance)]);

    private sealed class Balls
    {
        public int Left { get; set; }
        public int Bet { get; set; }
        public bool IsTrial { get; set; }
        public long Won { get; set; }
    }

    public DropBallGame(PracticeServer server) : base(server, new("dropball", "Săn báu vật") { AwardingSlotCode = JourneySlot.Code })
    {
        server.LoggedOut += session => DropRemainingBalls(session.Player);
        server.LoggedIn += session => DropRemainingBalls(session.Player); // a server that was killed could not do it
        server.OpenStakes.Add(player => BallsOf(player) is { Left: > 0, IsTrial: false } ? 0 : null);
        On("DROPBALL.GET_INFO", static (player, _) => player.Reply("DROPBALL.GET_INFO", static reply => reply.WriteList(cells, static (row, cell) => row.WriteInt(cell.Multiplier))));
        On("DROPBALL.START", (player, request) =>
        {
            Balls award = RequireBalls(player);
            int prize = DropBall(player.Player, award);
            player.Reply("DROPBALL.START", reply => reply.WriteInt(prize).WriteInt(award.Left).WriteByte(0));
        });
        On("DROPBALL.SHOWUP", (player, request) =>
        {
            Balls award = RequireBalls(player); // all that there are, whatever he says
            int total = 0;
            while (award.Left > 0)
            {
                total += DropBall(player.Player, award);
            }

            player.Reply("DROPBALL.SHOWUP", reply => reply.WriteInt(total));
        });
    }

    /// <summary>What a ball brings on average, in bets of a line.</summary>
    public static double AveragePayoutInBets => Enumerable.Range(0, cells.Length).Sum(static cell => cells[cell].Multiplier * reel.Chance(cell));

    /// <summary>A spin has won balls.</summary>
    public void AwardBalls(Session player, int bet, int ballCount, bool isTrial)
    {
        DropRemainingBalls(player.Player);
        Balls award = BallsOf(player.Player);
        (award.Left, award.Bet, award.IsTrial, award.Won) = (ballCount, bet, isTrial, 0);
    }

    private Balls BallsOf(Account player) => Server.Accounts.GetData<Balls>(player);

    // At their own bet: who has come back to free spins cannot know it.
    private Balls RequireBalls(Session player)
    {
        Balls award = BallsOf(player.Player);
        return award.Left > 0 ? award : throw new RefusedException("Bạn không còn bóng nào.");
    }

    // Who goes away in the middle of it loses nothing.
    private void DropRemainingBalls(Account player)
    {
        Balls award = BallsOf(player);
        while (award.Left > 0)
        {
            DropBall(player, award);
        }
    }

    private int DropBall(Account player, Balls award)
    {
        int prize = cells[reel.Draw(Random)].Multiplier * award.Bet;
        award.Left--;
        award.Won += prize;
        Server.Accounts.RequireSave();
        if (award.Left == 0 && !award.IsTrial)
        {
            Pay(player, award.Won); // when all have come to rest
            AddToHistory(player, 0, award.Won);
        }

        return prize;
    }
}
