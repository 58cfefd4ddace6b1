using Korval.Net;

namespace Korval.Practice;

/// <summary>Asking others to the own table: people get a question, bots come if there is a seat.</summary>
internal static class Invitations
{
    public static void Add(PracticeServer server)
    {
        server.OnPlayer("LIST_ZONE_PLAYER", ListPlayers);
        server.OnPlayer("INVITE", Invite);
    }

    /// <summary>Who looks for a table of the same game. Only there a client knows what the invitation speaks of.</summary>
    private static IEnumerable<Session> Seekers(Session host) => host.Server.Sessions.Where(session =>
        session.Account != null && session != host && host.Path.StartsWith(RoomsOf(session), StringComparison.Ordinal) && IsInRoom(session));

    private static bool IsInRoom(Session session) => session.Path.Count(letter => letter == '.') == 2;
    private static string RoomsOf(Session session) => string.Join('.', session.Path.Split('.').Take(2)) + ".";

    private static void ListPlayers(Session session, IncomingMessage request)
    {
        Account[] found = [.. Seekers(session).Select(other => other.Account!), .. session.Server.Bots.Idle.Take(10)];
        session.Reply("LIST_ZONE_PLAYER", reply =>
        {
            reply.WriteShort(found.Length);
            foreach (Account player in found)
            {
                reply.WriteLong(player.Id).WriteAsciiString(player.Name).WriteByte(0).WriteLong(player.Gold).WriteLong(player.Man).WriteLong(0)
                    .WriteShort(player.Avatar).WriteAsciiString("").WriteShort(0);
            }
        });
    }

    private static void Invite(Session session, IncomingMessage request)
    {
        string name = request.ReadAsciiString();
        CardTable table = session.Server.Places.TableOf(session) ?? throw new RefusedException("Bạn không ở bàn chơi nào.");
        Session? guest = Seekers(session).FirstOrDefault(other => other.Account!.Name == name);
        if (guest != null && !table.Order.Game.Admits(guest.Server.Free(guest.Player), table.Order.Bet))
        {
            throw new RefusedException("Người chơi này không đủ chip để vào bàn.");
        }

        session.Reply("INVITE");
        if (guest != null)
        {
            Ask(guest, session.Account!, table);
        }
        else
        {
            table.ExpectBot(); // those of the house answer by coming
        }
    }

    private static void Ask(Session guest, Account host, CardTable table) => guest.Push("INVITE", note => note
        .WriteAsciiString(host.Name).WriteByte(table.Order.Room).WriteShort(table.Order.Id).WriteString(table.Order.Password)
        .WriteByte(0).WriteByte(table.Order.BetIndex));

    /// <summary>Who still looks around after a while is asked to a table that suits his purse.</summary>
    public static void Expect(Session guest, CardGame game)
    {
        const double Patience = 45;
        string room = guest.Path;
        guest.Server.Clock.After(Patience, () =>
        {
            int bet = CardGame.Bets.Count(bet => game.Admits(guest.Server.Free(guest.Player), 2 * bet)) - 1;
            if (guest.IsOpen && guest.Path == room && bet >= 0
                && guest.Server.Places.Propose(game, bet, guest.Account!) is { } table
                && table.Seats.FirstOrDefault(seat => seat.IsBot) is { } host)
            {
                Ask(guest, host.Player, table);
            }
        });
    }
}
