using Korval.Net;

namespace Korval.Practice;

/// <summary>The commands for friends, for reporting other players, and for feedback on the portal.</summary>
internal static class CommunityCommands
{
    public static void RegisterCommands(PracticeServer server)
    {
        server.OnPlayerCommand("REPORT_ABUSE", (session, request) =>
        {
            long id = request.ReadLong();
            string name = request.ReadAsciiString();
            RequireText(request.ReadString());
            if (id == session.Account!.Id)
            {
                throw new RefusedException("Bạn không thể tố cáo chính mình.");
            }

            server.Log.Info($"A player has reported '{name}' ({id}).");
            session.Reply("REPORT_ABUSE");
        });
        server.OnPlayerCommand("FEEDBACK", (session, request) =>
        {
            RequireText(request.ReadString());
            session.Reply("FEEDBACK");
        });
        server.OnPlayerCommand("FRIEND.CREATE", (session, request) => AddOrRemoveFriend(session, request, "FRIEND.CREATE"));
        server.OnPlayerCommand("FRIEND.DELETE", (session, request) => AddOrRemoveFriend(session, request, "FRIEND.DELETE"));
    }

    private static void RequireText(string text)
    {
        if (text.Trim().Length == 0)
        {
            throw new RefusedException("Nội dung không được để trống.");
        }
    }

    private static void AddOrRemoveFriend(Session session, IncomingMessage request, string command)
    {
        long id = request.ReadLong();
        Account player = session.Account!;
        if (id == player.Id)
        {
            throw new RefusedException("Bạn không thể kết bạn với chính mình.");
        }

        if (command == "FRIEND.CREATE" ? !player.Friends.Add(id) : !player.Friends.Remove(id))
        {
            throw new RefusedException(command == "FRIEND.CREATE"
                ? "Hai người đã là bạn của nhau."
                : "Người này không có trong danh sách bạn.");
        }

        session.Server.Accounts.MarkChanged();
        session.Reply(command);
    }
}
