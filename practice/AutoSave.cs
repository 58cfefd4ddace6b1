namespace Korval.Practice;

/// <summary>Saves the accounts, and tells the players when that fails: what they win then is lost in the end.</summary>
internal static class AutoSave
{
    private const double SaveIntervalSeconds = 5;
    private const string FailureTextStart = "Máy không lưu được Gold: ổ đĩa đầy hoặc không cho ghi. Hãy kiểm tra ổ đĩa"; // long enough for a box that stays, at a table too
    private const string FailureText = FailureTextStart + ".", PermanentFailureText = FailureTextStart + " rồi mở lại Korval.";
    private const string RecoveryText = "Gold của bạn đã lưu lại được bình thường.";

    public static void Add(PracticeServer server)
    {
        // Another program can hold the file for a moment.
        (string failure, int lasting) = server.Options.AreAccountsReadOnly ? (PermanentFailureText, 1) : (FailureText, 3);
        int failures = 0;
        bool fails = false;
        server.Clock.Every(SaveIntervalSeconds, () =>
        {
            server.Accounts.Save(toDisk: true);
            failures = server.Accounts.HasSaveFailed ? failures + 1 : 0;
            if (fails != (failures >= lasting))
            {
                fails = !fails;
                server.Broadcast("ALERT", note => note.WriteString(fails ? failure : RecoveryText));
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
