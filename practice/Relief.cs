namespace Korval.Practice;

/// <summary>New play money for whoever cannot pay the smallest table any more, so that no bad evening is the last one.</summary>
internal static class Relief
{
    private const double SecondsBetween = 3, SecondsToLobby = 4;

    /// <summary>With so much a player finds a table in every game.</summary>
    private static long Least(PracticeServer server) => CardGame.Bets[0] * server.CardGames.Max(static game => (long)game.LeastBets);

    public static void Add(PracticeServer server)
    {
        server.LoggedIn += session => Help(session, SecondsToLobby);

        // In the lobby a player has come back from his table; what he has lost in a window shows there too.
        server.Clock.Every(SecondsBetween, () =>
        {
            foreach (Session session in server.Sessions.Where(static session => session is { Account: not null, Path: "Lobby" }).ToArray())
            {
                Help(session, 0);
            }
        });
    }

    private static void Help(Session session, double wordAfter)
    {
        Account player = session.Account!;
        if (player.Gold < Least(session.Server))
        {
            session.Server.Pay(player, Accounts.FirstGold - player.Gold);
            session.Server.Clock.After(wordAfter, () => session.Push("ALERT", static note => note
                .WriteString($"Bạn đã hết Gold để chơi, nên nhận thêm cho đủ {Accounts.FirstGold:N0} Gold. Chúc bạn may mắn!")));
        }
    }
}
