using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// The lucky wheel: twelve prizes, three turns a day for nothing, further ones for Gold. What it pays on average stays below
/// the price of the cheapest turn.
/// </summary>
internal sealed class WheelGame : WindowGame
{
    private const string ItemCode = "WOODEN_WHEEL";
    private const int FreeTurnsPerDay = 3, JackpotBet = 10_000, ContributionDivisor = 100;

    /// <summary>The prizes round the wheel, clockwise, and how many of 100,000 turns end on each. The first one is the jackpot.</summary>
    private static readonly (int Gold, int Chance)[] prizes =
    [
        (0, 20), (2_000, 22_000), (50_000, 1_200), (5_000, 21_000), (200_000, 200), (10_000, 10_000),
        (100_000, 400), (1_000, 23_000), (500_000, 50), (20_000, 3_000), (1_000_000, 20), (3_000, 19_110),
    ];

    private static readonly WeightedReel reel = new([.. prizes.Select(static prize => prize.Chance)]);

    private static readonly (int Turns, int Price)[] packages = [(1, 8_400), (5, 41_000), (10, 80_000)];

    private sealed class Turns
    {
        /// <summary>Bought ones, which stay until they are played.</summary>
        public int Left { get; set; }

        /// <summary>Those of <see cref="Day"/>, which end with it.</summary>
        public int Free { get; set; }
        public DateOnly Day { get; set; }

        public int All => Free + Left;
    }

    public WheelGame(PracticeServer server) : base(server, new("vongquay", "Vòng quay") { RankingKey = "vongquay", Bets = [JackpotBet], PrizeMultipliers = [1, 2, 5, 10], JackpotMultiplier = 500 })
    {
        server.OpenStakes.Add(player => server.Accounts.GetData<Turns>(player).Left > 0 ? 0 : null); // paid for, and not played yet
        On("MINIGAME.LUCKY_STATUS", (player, _) => player.Reply("MINIGAME.LUCKY_STATUS", reply => reply
            .WriteByte(1).WriteInt(GetTurns(player).All).WriteString("Vòng quay may mắn").WriteString("Mỗi ngày ba lượt quay miễn phí.").WriteInt(0)));
        On("GET_REMAIN_SPIN", (player, _) => player.Reply("GET_REMAIN_SPIN", reply => reply
            .WriteInt(GetTurns(player).All).WriteInt((int)GetJackpot(JackpotBet))));
        On("ROULETTE.GET_DATA", static (player, _) => player.Reply("ROULETTE.GET_DATA", static reply => reply
            .WriteList(packages, static (row, package) => row.WriteByte(package.Turns).WriteInt(package.Price))));
        On("BUY_ITEM", BuyTurns);
        On("SPIN_LUCKY_WHEEL", Spin);
    }

    private Turns GetTurns(Session player)
    {
        Turns turns = Server.Accounts.GetData<Turns>(player.Player);
        if (turns.Day != Server.Today)
        {
            (turns.Day, turns.Free) = (Server.Today, FreeTurnsPerDay);
        }

        return turns;
    }

    private void BuyTurns(Session player, IncomingMessage request)
    {
        (string item, int count) = (request.ReadAsciiString(), request.ReadByte() & 0xFF);
        (_, int price) = Array.Find(packages, package => package.Turns == count);
        if (item != ItemCode || price == 0)
        {
            throw new RefusedException("Gói này không còn bán.");
        }

        Take(player.Player, price);
        AddToHistory(player.Player, price, -price);
        ContributeToJackpot(JackpotBet, price / ContributionDivisor);
        GetTurns(player).Left += count;
        player.Reply("BUY_ITEM");
    }

    private void Spin(Session player, IncomingMessage request)
    {
        Turns turns = GetTurns(player);
        if (turns.All == 0)
        {
            throw new RefusedException("Bạn đã hết lượt quay hôm nay. Hãy mua thêm lượt.");
        }

        int prize = reel.Draw(Random);
        long won = prizes[prize].Gold;
        if (prize == 0)
        {
            won = PayJackpot(JackpotBet, player.Player);
        }
        else
        {
            Pay(player.Player, won);
        }

        long number = AddToHistory(player.Player, 0, won);
        (turns.Free, turns.Left) = turns.Free > 0 ? (turns.Free - 1, turns.Left) : (0, turns.Left - 1);
        player.Reply("SPIN_LUCKY_WHEEL", reply => reply
            .WriteByte(prize).WriteString($"{won:N0} Gold").WriteInt((int)won).WriteByte(prize == 0 ? 1 : 0).WriteLong(number));
    }
}
