/*
 * Handles abuse reports, feedback and friend changes for players. Add registers the handlers; the
 * two friend commands share ChangeFriend, which tells them apart by the command name. Failed
 * checks throw a RefusedException, so the reply and any change to the accounts come only after the
 * checks.
 */
using Korval.Net;

namespace Korval.Practice;

/// <summary>What players do about each other, and what they write to those who run the portal.</summary>
internal static class Friends
{
    public static void Add(PracticeServer server)
    {
        server.OnPlayer("REPORT_ABUSE", (session, request) =>
        {
            long id = request.ReadLong();
            string name = request.ReadAsciiString();
            Check(request.ReadString());
            // Relies on the session having an account by the time OnPlayer runs the handler.
            if (id == session.Account!.Id)
            {
                throw new RefusedException("Bạn không thể tố cáo chính mình.");
            }

            server.Log.Info($"'{name}' ({id}) has been reported.");
            session.Reply("REPORT_ABUSE");
        });
        server.OnPlayer("FEEDBACK", (session, request) =>
        {
            Check(request.ReadString());
            session.Reply("FEEDBACK");
        });
        // The name is passed on because it selects adding or removing and is also the command of
        // the reply.
        server.OnPlayer("FRIEND.CREATE", (session, request) => ChangeFriend(session, request, "FRIEND.CREATE"));
        server.OnPlayer("FRIEND.DELETE", (session, request) => ChangeFriend(session, request, "FRIEND.DELETE"));
    }

    private static void Check(string text)
    {
        if (text.Trim().Length == 0)
        {
            throw new RefusedException("Nội dung không được để trống.");
        }
    }

    private static void ChangeFriend(Session session, IncomingMessage request, string command)
    {
        long id = request.ReadLong();
        Account player = session.Account!;
        if (id == player.Id)
        {
            throw new RefusedException("Bạn không thể kết bạn với chính mình.");
        }

        // Add returns false for an id already present and Remove for one that is absent, so either
        // way true here means that nothing changed.
        if (command == "FRIEND.CREATE" ? !player.Friends.Add(id) : !player.Friends.Remove(id))
        {
            throw new RefusedException(command == "FRIEND.CREATE" ? "Hai người đã là bạn của nhau." : "Người này không có trong danh sách bạn.");
        }

        // Reached only after the friend list has really changed.
        session.Server.Accounts.Touch();
        session.Reply(command);
    }
}
