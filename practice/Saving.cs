namespace Korval.Practice;

/// <summary>Saves the accounts, and tells the players when that fails: what they win then is lost in the end.</summary>
internal static class Saving
{
    private const double SecondsBetween = 5;
    private const string Fault = "Máy không lưu được Gold: ổ đĩa đầy hoặc không cho ghi. Hãy kiểm tra ổ đĩa"; // long enough for a box that stays, at a table too
    private const string Fails = Fault + ".", FailsForGood = Fault + " rồi mở lại Korval.";
    private const string Works = "Gold của bạn đã lưu lại được bình thường.";

    public static void Add(PracticeServer server)
    {
        // Another program can hold the file for a moment.
        (string failure, int lasting) = server.Options.KeepsNothing ? (FailsForGood, 1) : (Fails, 3);
        int failures = 0;
        bool fails = false;
        server.Clock.Every(SecondsBetween, () =>
        {
            server.Accounts.Save(toDisk: true);
            failures = server.Accounts.AreUnsaved ? failures + 1 : 0;
            if (fails != (failures >= lasting))
            {
                fails = !fails;
                server.Everyone("ALERT", note => note.WriteString(fails ? failure : Works));
            }
        });
        server.LoggedIn += session =>
        {
            if (fails)
            {
                server.Clock.After(PracticeServer.SecondsToLobby, () => session.Push("ALERT", note => note.WriteString(failure)));
            }
        };
    }
}
