namespace Korval.Practice;

/// <summary>Saves the accounts, and tells the players when that fails: what they win then is lost in the end.</summary>
internal static class Saving
{
    private const double SecondsBetween = 5;
    private const string Fails = "Máy không lưu được Gold: ổ đĩa đầy hoặc không cho ghi.", Works = "Gold của bạn đã lưu lại được bình thường.";

    public static void Add(PracticeServer server)
    {
        bool fails = false;
        server.Clock.Every(SecondsBetween, () =>
        {
            server.Accounts.Save(toDisk: true);
            if (fails != server.Accounts.AreUnsaved)
            {
                fails = !fails;
                server.Everyone("ALERT", note => note.WriteString(fails ? Fails : Works));
            }
        });
        server.LoggedIn += session =>
        {
            if (fails)
            {
                server.Clock.After(PracticeServer.SecondsToLobby, () => session.Push("ALERT", static note => note.WriteString(Fails)));
            }
        };
    }
}
