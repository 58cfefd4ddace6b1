namespace Korval.Practice;

/// <summary>Saves the accounts every few seconds, and warns the players if that fails, because their winnings would be lost.</summary>
internal static class AutoSave
{
    private const double SaveIntervalSeconds = 5;
    // At a table, clients show a short text only briefly. This text is long enough for a message box, which stays open.
    private const string FailureTextStart = "Máy không lưu được Gold: ổ đĩa đầy hoặc không cho ghi. Hãy kiểm tra ổ đĩa";
    private const string FailureText = FailureTextStart + ".", PermanentFailureText = FailureTextStart + " rồi mở lại Korval.";
    private const string RecoveryText = "Gold của bạn đã lưu lại được bình thường.";

    public static void Start(PracticeServer server)
    {
        // One or two failures are normal: another program can lock the file for a moment.
        (string failureText, int minFailureCount) = server.Options.AreAccountsReadOnly ? (PermanentFailureText, 1) : (FailureText, 3);
        int failureCount = 0;
        bool isFailing = false;
        server.Clock.Every(SaveIntervalSeconds, () =>
        {
            server.Accounts.Save(flushToDisk: true);
            failureCount = server.Accounts.HasSaveFailed ? failureCount + 1 : 0;
            if (isFailing != (failureCount >= minFailureCount))
            {
                isFailing = !isFailing;
                server.Broadcast("ALERT", message => message.WriteString(isFailing ? failureText : RecoveryText));
            }
        });
        server.LoggedIn += session =>
        {
            if (isFailing)
            {
                server.Clock.After(
                    PracticeServer.LobbyLoadSeconds,
                    () => session.SendEvent("ALERT", message => message.WriteString(failureText)));
            }
        };
    }
}
