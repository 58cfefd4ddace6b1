namespace Korval.Practice;

/// <summary>Gives new play money to players who cannot join the cheapest tables any more, so that everybody can continue.</summary>
internal static class Relief
{
    private const double CheckIntervalSeconds = 3;

    /// <summary>The time after which even the slowest game has shown the result of the player's last bet.</summary>
    private const double MaxSecondsUntilResult = 15;

    /// <summary>Returns the balance with which a player can join the cheapest table of every card game.</summary>
    private static long GetMinGoldToPlay(PracticeServer server) =>
        CardGame.Bets[0] * server.CardGames.Max(static game => (long)game.MinBalanceInBets);

    /// <summary>Stores since when a connected player has been out of Gold.</summary>
    private sealed class OutOfGoldState
    {
        /// <summary>The time when the player ran out of Gold; null if they have enough.</summary>
        public double? StartTime { get; set; }
    }

    /// <summary>The Gold that a player has given to others today.</summary>
    private sealed class Generosity
    {
        public DateOnly LastDay { get; set; }

        /// <summary>The total that the player gave away on <see cref="LastDay"/>.</summary>
        public long Gold { get; set; }
    }

    public static void Start(PracticeServer server)
    {
        server.LoggedIn += session =>
        {
            if (IsOutOfGold(session))
            {
                RefillGold(session, PracticeServer.LobbyLoadSeconds);
            }
        };

        // A player at a table gets no new play money until they have left the table.
        server.Clock.Every(CheckIntervalSeconds, () =>
        {
            foreach (Session session in server.Sessions.Where(static session => session.Account != null).ToArray())
            {
                OutOfGoldState state = session.GetState<OutOfGoldState>();
                state.StartTime = IsOutOfGold(session) ? state.StartTime ?? server.Clock.Now : null;
                if (server.TableManager.TableOf(session) == null && server.Clock.Now - state.StartTime >= MaxSecondsUntilResult)
                {
                    RefillGold(session, 0);
                }
            }
        });
    }

    /// <summary>
    /// Records Gold that a player has given away. If the player runs out of Gold on the same day, they get that much less new play money.
    /// </summary>
    public static void RecordGift(PracticeServer server, Account giver, long gold)
    {
        Generosity gifts = server.Accounts.GetData<Generosity>(giver);
        long givenToday = GetGoldGivenToday(server, giver) + gold; // depends on the previous value of LastDay
        gifts.LastDay = server.Today;
        gifts.Gold = givenToday;
    }

    private static long GetGoldGivenToday(PracticeServer server, Account giver) =>
        server.Accounts.GetData<Generosity>(giver) is var gifts && gifts.LastDay == server.Today ? gifts.Gold : 0;

    private static bool IsOutOfGold(Session session)
    {
        PracticeServer server = session.Server;
        Account player = session.Player;
        return player.Gold < GetMinGoldToPlay(server) && !server.Cashier.HasGoldAtStake(player);
    }

    private static void RefillGold(Session session, double messageDelaySeconds)
    {
        PracticeServer server = session.Server;
        Account player = session.Player;
        long givenGold = GetGoldGivenToday(server, player);
        long newBalance = Math.Max(GetMinGoldToPlay(server), Accounts.InitialGold - givenGold);
        string howSoon = player.Gold > 0 ? "sắp" : "đã";
        string reason = givenGold > 0 ? $" (đã trừ {givenGold:N0} Gold bạn chuyển hôm nay)" : "";
        server.Cashier.Credit(player, PaymentKind.Gift, newBalance - player.Gold);
        server.Clock.After(messageDelaySeconds, () => session.SendEvent("ALERT", message => message
            .WriteString($"Bạn {howSoon} hết Gold. Hệ thống tặng thêm để bạn có đủ {newBalance:N0} Gold chơi tiếp{reason}. Chúc bạn may mắn!")));
    }
}
