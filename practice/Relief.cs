namespace Korval.Practice;

/// <summary>New play money for whoever cannot pay the smallest table any more, so that no bad evening is the last one.</summary>
internal static class Relief
{
    private const double CheckIntervalSeconds = 3;

    /// <summary>By then the slowest game has shown what has become of the last bet.</summary>
    private const double MaxResultSeconds = 15;

    /// <summary>With so much a player finds a table in every game.</summary>
    private static long GetMinGold(PracticeServer server) => CardGame.Bets[0] * server.CardGames.Max(static game => (long)game.MinBalanceInBets);

    private sealed class BrokeState
    {
        public double? StartTime { get; set; }
    }

    private sealed class Generosity
    {
        public DateOnly LastDay { get; set; }

        /// <summary>All that he has given away on it.</summary>
        public long Gold { get; set; }
    }

    public static void Add(PracticeServer server)
    {
        server.LoggedIn += session =>
        {
            if (IsBroke(session))
            {
                RefillGold(session, PracticeServer.SecondsToLobby);
            }
        };

        // In the lobby and in the list of tables a player has come back from his table; what he has lost in a window shows there too.
        server.Clock.Every(CheckIntervalSeconds, () =>
        {
            foreach (Session session in server.Sessions.Where(static session => session.Account != null).ToArray())
            {
                BrokeState need = session.GetState<BrokeState>();
                need.StartTime = IsBroke(session) ? need.StartTime ?? server.Clock.Now : null;
                if (server.TableManager.TableOf(session) == null && server.Clock.Now - need.StartTime >= MaxResultSeconds)
                {
                    RefillGold(session, 0);
                }
            }
        });
    }

    /// <summary>What somebody gives away the house does not replace on the same day.</summary>
    public static void RecordGift(PracticeServer server, Account giver, long gold)
    {
        Generosity given = server.Accounts.GetData<Generosity>(giver);
        (given.LastDay, given.Gold) = (server.Today, GetGoldGivenToday(server, giver) + gold);
    }

    private static long GetGoldGivenToday(PracticeServer server, Account giver) =>
        server.Accounts.GetData<Generosity>(giver) is var given && given.LastDay == server.Today ? given.Gold : 0;

    private static bool IsBroke(Session session)
    {
        (PracticeServer server, Account player) = (session.Server, session.Player);
        return player.Gold < GetMinGold(server) && server.OpenLedgers.All(match => match[player] == 0) && server.OpenStakes.TrueForAll(stake => stake(player) == null);
    }

    private static void RefillGold(Session session, double messageDelay)
    {
        (PracticeServer server, Account player) = (session.Server, session.Player);
        long given = GetGoldGivenToday(server, player), enough = Math.Max(GetMinGold(server), Accounts.InitialGold - given);
        string why = given > 0 ? $" (đã trừ {given:N0} Gold bạn chuyển hôm nay)" : "";
        server.Credit(player, History.Gift, enough - player.Gold);
        server.Clock.After(messageDelay, () => session.Push("ALERT", note => note
            .WriteString($"Bạn đã hết Gold. Hệ thống tặng thêm để bạn có đủ {enough:N0} Gold chơi tiếp{why}. Chúc bạn may mắn!")));
    }
}
