/*
 * Keeps two counts of spins for each player: free ones, which GetTodaysSpins renews on the first
 * request of a new day, and bought ones, which stay until used. BuySpins takes the price, puts a
 * hundredth of it into the jackpot and raises the bought count. Spin draws a prize, pays it and
 * then uses up one spin.
 */
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// The lucky wheel, with twelve prizes. Players have three free spins a day and can buy more. The average prize is lower than the price
/// of a spin.
/// </summary>
internal sealed class WheelGame : WindowGame
{
    private const string SpinItemCode = "WOODEN_WHEEL";
    private const int FreeSpinsPerDay = 3, JackpotBet = 10_000, JackpotContributionDivisor = 100;

    /// <summary>The prizes on the wheel, clockwise, and how many of 100,000 spins win each. The first one is the jackpot.</summary>
    private static readonly (int Gold, int Weight)[] prizes =
    [
        (0, 20), (2_000, 22_000), (50_000, 1_200), (5_000, 21_000), (200_000, 200), (10_000, 10_000),
        (100_000, 400), (1_000, 23_000), (500_000, 50), (20_000, 3_000), (1_000_000, 20), (3_000, 19_110),
    ];

    /// <summary>
    /// Symbols of the reel are indexes into prizes, and Spin sends the same index to the client, so
    /// the order matters. Without the jackpot, these weights give an average of about 5,743 Gold,
    /// below the 8,000 that a spin costs in the largest package.
    /// </summary>
    private static readonly WeightedReel reel = new([.. prizes.Select(static prize => prize.Weight)]);

    /// <summary>
    /// A price must be above 0, because BuySpins takes 0 to mean that no package was found.
    /// </summary>
    private static readonly (int Spins, int Price)[] spinPackages = [(1, 8_400), (5, 41_000), (10, 80_000)];

    private sealed class Turns
    {
        /// <summary>The spins that the player has bought. They do not expire.</summary>
        public int Left { get; set; }

        /// <summary>The remaining free spins of <see cref="Day"/>.</summary>
        public int Free { get; set; }
        public DateOnly Day { get; set; }

        public int All => Free + Left;
    }

    public WheelGame(PracticeServer server)
        : base(server, new("vongquay", "Vòng quay")
        {
            RankingKey = "vongquay",
            Bets = [JackpotBet],
            PrizeMultipliers = [1, 2, 5, 10],
            InitialJackpotInBets = 500,
        })
    {
        // Unused spins are paid for, but can still win Gold.
        server.Cashier.AddStakeLookup(player => server.Accounts.GetData<Turns>(player).Left > 0 ? 0 : null);
        On("MINIGAME.LUCKY_STATUS", (session, _) => session.Reply("MINIGAME.LUCKY_STATUS", reply => reply
            .WriteByte(1).WriteInt(GetTodaysSpins(session).All)
            .WriteString("Vòng quay may mắn").WriteString("Mỗi ngày ba lượt quay miễn phí.").WriteInt(0)));
        On("GET_REMAIN_SPIN", (session, _) => session.Reply("GET_REMAIN_SPIN", reply => reply
            .WriteInt(GetTodaysSpins(session).All).WriteInt((int)GetJackpot(JackpotBet))));
        On("ROULETTE.GET_DATA", static (session, _) => session.Reply("ROULETTE.GET_DATA", static reply => reply
            .WriteList(spinPackages, static (row, package) => row.WriteByte(package.Spins).WriteInt(package.Price))));
        On("BUY_ITEM", BuySpins);
        On("SPIN_LUCKY_WHEEL", Spin);
    }

    /// <summary>
    /// Read the spins through this method, or the free count may belong to an earlier day. It is
    /// set to three, not increased, so unused free spins are lost.
    /// </summary>
    private Turns GetTodaysSpins(Session session)
    {
        Turns remainingSpins = Server.Accounts.GetData<Turns>(session.Player);
        if (remainingSpins.Day != Server.Today)
        {
            remainingSpins.Day = Server.Today;
            remainingSpins.Free = FreeSpinsPerDay;
        }

        return remainingSpins;
    }

    private void BuySpins(Session session, IncomingMessage request)
    {
        string itemCode = request.ReadAsciiString();
        // Keeps the low eight bits, so the count is 0 to 255 even if the byte is read as a
        // negative number.
        int spinCount = request.ReadByte() & 0xFF;
        (_, int price) = Array.Find(spinPackages, package => package.Spins == spinCount);
        // Find returns (0, 0) when no package has this count, for example for 3 spins.
        if (itemCode != SpinItemCode || price == 0)
        {
            throw new RefusedException("Gói này không còn bán.");
        }

        // Comes before the spins are added, so a player who cannot pay receives none.
        Take(session.Player, price);
        AddToHistory(session.Player, price, -price);
        ContributeToJackpot(JackpotBet, price / JackpotContributionDivisor);
        GetTodaysSpins(session).Left += spinCount;
        session.Reply("BUY_ITEM");
    }

    private void Spin(Session session, IncomingMessage request)
    {
        Turns remainingSpins = GetTodaysSpins(session);
        if (remainingSpins.All == 0)
        {
            throw new RefusedException("Bạn đã hết lượt quay hôm nay. Hãy mua thêm lượt.");
        }

        int prize = reel.Draw(Random);
        long winAmount = prizes[prize].Gold;
        if (prize == 0)
        {
            // The table lists 0 Gold for this prize. PayJackpot pays the amount itself, so Pay is
            // called only in the other branch.
            winAmount = PayJackpot(JackpotBet, session.Player);
        }
        else
        {
            Pay(session.Player, winAmount);
        }

        // The bet is 0 because bought spins were already entered with their price in BuySpins.
        long historyNumber = AddToHistory(session.Player, 0, winAmount);
        // Free spins go first, because they lapse with the day and bought ones do not.
        if (remainingSpins.Free > 0)
        {
            remainingSpins.Free--;
        }
        else
        {
            remainingSpins.Left--;
        }

        session.Reply("SPIN_LUCKY_WHEEL", reply => reply
            .WriteByte(prize).WriteString($"{winAmount:N0} Gold").WriteInt((int)winAmount)
            .WriteByte(prize == 0 ? 1 : 0).WriteLong(historyNumber));
    }
}
