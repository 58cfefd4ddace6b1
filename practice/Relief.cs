namespace Korval.Practice;

/// <summary>New play money for whoever cannot pay the smallest table any more, so that no bad evening is the last one.</summary>
internal static class Relief
{
    private const double SecondsBetween = 3;

    /// <summary>By then the slowest game has shown what has become of the last bet.</summary>
    private const double ResultIsSeen = 15;

    /// <summary>With so much a player finds a table in every game.</summary>
    private static long Least(PracticeServer server) => CardGame.Bets[0] * server.CardGames.Max(static game => (long)game.LeastBets);

    private sealed class Need
    {
        public double? Since { get; set; }
    }

    private sealed class Generosity
    {
        public DateOnly LastDay { get; set; }
    }

    public static void Add(PracticeServer server)
    {
        server.LoggedIn += session =>
        {
            if (IsBroke(session))
            {
                Help(session, PracticeServer.SecondsToLobby);
            }
        };

        // In the lobby a player has come back from his table; what he has lost in a window shows there too.
        server.Clock.Every(SecondsBetween, () =>
        {
            foreach (Session session in server.Sessions.Where(static session => session.Account != null).ToArray())
            {
                Need need = session.Note<Need>();
                need.Since = IsBroke(session) ? need.Since ?? server.Clock.Now : null;
                if (session.Path == "Lobby" && server.Clock.Now - need.Since >= ResultIsSeen)
                {
                    Help(session, 0);
                }
            }
        });
    }

    /// <summary>Whoever gives Gold away is not made rich again for it on the same day.</summary>
    public static void NoteGift(PracticeServer server, Account giver) => server.Accounts.Keep<Generosity>(giver).LastDay = server.Today;

    private static bool IsBroke(Session session)
    {
        (PracticeServer server, Account player) = (session.Server, session.Player);
        return player.Gold < Least(server) && server.OpenLedgers.All(match => match[player] == 0) && server.StillRuns.TrueForAll(stake => stake(player) == null);
    }

    private static void Help(Session session, double wordAfter)
    {
        (PracticeServer server, Account player) = (session.Server, session.Player);
        long enough = server.Accounts.Keep<Generosity>(player).LastDay == server.Today ? Least(server) : Accounts.FirstGold;
        server.Credit(player, History.Gift, enough - player.Gold);
        server.Clock.After(wordAfter, () => session.Push("ALERT", note => note
            .WriteString($"Bạn đã hết Gold. Hệ thống tặng thêm để bạn có đủ {enough:N0} Gold chơi tiếp. Chúc bạn may mắn!")));
    }
}
