namespace Korval.Practice;

/// <summary>The commands that clients send before the login: maintenance, new versions, and which buttons to show.</summary>
internal static class StartupCommands
{
    public static void RegisterCommands(PracticeServer server)
    {
        PracticeOptions options = server.Options;
        server.On("APP.MAINTAIN", (session, _) => session.Reply("APP.MAINTAIN", reply => reply
            .WriteString(options.MaintenanceMode == "0" ? "0" : "1")
            .WriteString(options.MaintenanceMode == "2" ? "1" : "0")
            .WriteString(options.MaintenanceText)));
        server.On("APP.NEW_VERSION", (session, _) => session.Reply("APP.NEW_VERSION", reply => reply
            .WriteString(options.NewVersionMode == "0" ? "0" : "1")
            .WriteString(options.NewVersionMode == "2" ? "1" : "0")
            .WriteString(options.NewVersionText)
            .WriteString(options.WebAddress + "update")));
        server.On("UTIL.STORE_REVIEW_BYPASS_EX", (session, _) => session.Reply("UTIL.STORE_REVIEW_BYPASS_EX", reply => reply.WriteByte(0)));
        server.On("BONUS_BUTTON.SHOW", (session, _) => session.Reply("BONUS_BUTTON.SHOW", reply => reply.WriteByte(1)));
    }
}
