/*
 * Registers the handlers for abuse reports, feedback and friend changes. Each reads its fields in
 * the order of the request and throws a RefusedException before it replies if a check fails.
 * Reports go to the server's log, feedback is acknowledged without being stored, and friends are
 * kept as ids on the player's account.
 */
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
            // The reason must not be blank, but the log entry below holds just the name and id.
            RequireText(request.ReadString());
            if (id == session.Player.Id)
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
        server.OnPlayerCommand("FRIEND.CREATE", (session, request) =>
        {
            // Add returns false if the id is already there, so a repeated request is refused and
            // the accounts are not marked as changed.
            if (!session.Player.Friends.Add(ReadFriendId(session, request)))
            {
                throw new RefusedException("Hai người đã là bạn của nhau.");
            }

            server.Accounts.MarkChanged();
            session.Reply("FRIEND.CREATE");
        });
        server.OnPlayerCommand("FRIEND.DELETE", (session, request) =>
        {
            if (!session.Player.Friends.Remove(ReadFriendId(session, request)))
            {
                throw new RefusedException("Người này không có trong danh sách bạn.");
            }

            server.Accounts.MarkChanged();
            session.Reply("FRIEND.DELETE");
        });
    }

    private static void RequireText(string text)
    {
        // Text of nothing but spaces or line breaks trims to length 0 and is refused too.
        if (text.Trim().Length == 0)
        {
            throw new RefusedException("Nội dung không được để trống.");
        }
    }

    /// <summary>
    /// Shared by both friend commands, so the player's own id is refused for deleting as well as
    /// for adding.
    /// </summary>
    private static long ReadFriendId(Session session, IncomingMessage request)
    {
        long id = request.ReadLong();
        return id != session.Player.Id ? id : throw new RefusedException("Bạn không thể kết bạn với chính mình.");
    }
}
