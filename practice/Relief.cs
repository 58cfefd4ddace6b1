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

        /// <summary>All that he has given away on it.</summary>
        public long Gold { get; set; }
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

        // In the lobby and in the list of tables a player has come back from his table; what he has lost in a window shows there too.
        server.Clock.Every(SecondsBetween, () =>
        {
            foreach (Session session in server.Sessions.Where(static session => session.Account != null).ToArray())
            {
                Need need = session.Note<Need>();
                need.Since = IsBroke(session) ? need.Since ?? server.Clock.Now : null;
                if (server.Places.TableOf(session) == null && server.Clock.Now - need.Since >= ResultIsSeen)
                {
                    Help(session, 0);
                }
            }
        });
    }

    /// <summary>What somebody gives away the house does not replace on the same day.</summary>
    public static void NoteGift(PracticeServer server, Account giver, long gold)
    {
        Generosity given = server.Accounts.Keep<Generosity>(giver);
        (given.LastDay, given.Gold) = (server.Today, GivenToday(server, giver) + gold);
    }

    private static long GivenToday(PracticeServer server, Account giver) =>
        server.Accounts.Keep<Generosity>(giver) is var given && given.LastDay == server.Today ? given.Gold : 0;

    private static bool IsBroke(Session session)
    {
        (PracticeServer server, Account player) = (session.Server, session.Player);
        return player.Gold < Least(server) && server.OpenLedgers.All(match => match[player] == 0) && server.StillRuns.TrueForAll(stake => stake(player) == null);
    }

    private static void Help(Session session, double wordAfter)
    {
        (PracticeServer server, Account player) = (session.Server, session.Player);
        long given = GivenToday(server, player), enough = Math.Max(Least(server), Accounts.FirstGold - given);
        string why = given > 0 ? $" (đã trừ {given:N0} Gold bạn chuyển hôm nay)" : "";
        server.Credit(player, History.Gift, enough - player.Gold);
        server.Clock.After(wordAfter, () => session.Push("ALERT", note => note
            .WriteString($"Bạn đã hết Gold. Hệ thống tặng thêm để bạn có đủ {enough:N0} Gold chơi tiếp{why}. Chúc bạn may mắn!")));
    }
}
