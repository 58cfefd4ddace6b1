using Korval.Net;

namespace Korval.Practice;

/// <summary>The commands for maintenance, new versions, and which buttons to show. They need no login.</summary>
internal static class StartupCommands
{
    public static void RegisterCommands(PracticeServer server)
    {
        PracticeOptions options = server.Options;
        server.On("APP.MAINTAIN", (session, _) => session.Reply("APP.MAINTAIN", reply =>
            WriteNotice(reply, options.MaintenanceMode, options.MaintenanceText)));
        server.On("APP.NEW_VERSION", (session, _) => session.Reply("APP.NEW_VERSION", reply =>
            WriteNotice(reply, options.NewVersionMode, options.NewVersionText).WriteString(options.WebAddress + "update")));
        server.On("UTIL.STORE_REVIEW_BYPASS_EX", (session, _) => session.Reply("UTIL.STORE_REVIEW_BYPASS_EX", reply => reply.WriteByte(0)));
        server.On("BONUS_BUTTON.SHOW", (session, _) => session.Reply("BONUS_BUTTON.SHOW", reply => reply.WriteByte(1)));
    }

    private static OutgoingRequest WriteNotice(OutgoingRequest reply, NoticeMode mode, string text) => reply
        .WriteString(mode == NoticeMode.None ? "0" : "1").WriteString(mode == NoticeMode.Blocking ? "1" : "0").WriteString(text);
}
