namespace Korval.Practice;

/// <summary>The bonus game of the slot Tây du ký. The slot awards balls, and each ball falls into one of eight cells with a prize.</summary>
public sealed class DropBallGame : WindowGame
{
    /// <summary>
    /// The cells in the order in which the client shows them: the prize as a multiple of the line bet, and how often a ball falls there.
    /// </summary>
    private static readonly (int Multiplier, int Weight)[] cells =
        [(500, 1), (3, 38), (20, 65), (2, 27), (100, 9), (5, 60), (50, 20), (10, 72)];

    private static readonly WeightedReel reel = new([.. cells.Select(static cell => cell.Weight)]);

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

        // Balls are left if the server was killed before it could drop them.
        server.LoggedIn += session => DropRemainingBalls(session.Player);
        server.Cashier.AddStakeLookup(player => GetBalls(player) is { Left: > 0, IsTrial: false } ? 0 : null);
        On("DROPBALL.GET_INFO", static (session, _) => session.Reply("DROPBALL.GET_INFO", static reply => reply
            .WriteList(cells, static (row, cell) => row.WriteInt(cell.Multiplier))));
        On("DROPBALL.START", (session, request) =>
        {
            Balls balls = RequireBalls(session);
            int prize = DropBall(session.Player, balls);
            session.Reply("DROPBALL.START", reply => reply.WriteInt(prize).WriteInt(balls.Left).WriteByte(0));
        });
        On("DROPBALL.SHOWUP", (session, request) =>
        {
            Balls balls = RequireBalls(session); // drops all balls; the number in the request is ignored
            int total = 0;
            while (balls.Left > 0)
            {
                total += DropBall(session.Player, balls);
            }

            session.Reply("DROPBALL.SHOWUP", reply => reply.WriteInt(total));
        });
    }

    /// <summary>The average prize of a ball, as a multiple of the line bet.</summary>
    public static double AveragePayoutInBets =>
        Enumerable.Range(0, cells.Length).Sum(static cell => cells[cell].Multiplier * reel.GetChance(cell));

    /// <summary>Called when a spin has won balls.</summary>
    public void AwardBalls(Session session, int bet, int ballCount, bool isTrial)
    {
        DropRemainingBalls(session.Player);
        Balls balls = GetBalls(session.Player);
        balls.Left = ballCount;
        balls.Bet = bet;
        balls.IsTrial = isTrial;
        balls.Won = 0;
    }

    private Balls GetBalls(Account player) => Server.Accounts.GetData<Balls>(player);

    // The bet in the request is ignored. After a reconnect, the client does not know with which bet the balls were won.
    private Balls RequireBalls(Session session)
    {
        Balls balls = GetBalls(session.Player);
        return balls.Left > 0 ? balls : throw new RefusedException("Bạn không còn bóng nào.");
    }

    // Drops the balls that a player has left behind, so that they lose nothing.
    private void DropRemainingBalls(Account player)
    {
        Balls balls = GetBalls(player);
        while (balls.Left > 0)
        {
            DropBall(player, balls);
        }
    }

    private int DropBall(Account player, Balls balls)
    {
        int prize = cells[reel.Draw(Random)].Multiplier * balls.Bet;
        balls.Left--;
        balls.Won += prize;
        Server.Accounts.RequireSave();
        if (balls.Left == 0 && !balls.IsTrial)
        {
            Pay(player, balls.Won); // paid together after the last ball
            AddToHistory(player, 0, balls.Won);
        }

        return prize;
    }
}
