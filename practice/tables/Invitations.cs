using Korval.Net;

namespace Korval.Practice;

/// <summary>Asking others to the own table: people get a question, bots come if there is a seat.</summary>
internal static class Invitations
{
    public static void Add(PracticeServer server)
    {
        server.OnPlayer("LIST_ZONE_PLAYER", ListPlayers);
        server.OnPlayer("INVITE", Invite);
        server.Clock.Every(1, () => AskSeekers(server));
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
        table.CheckRoom(guest);
        if (guest != null && !table.Order.Game.Admits(guest.Server.Free(guest.Player), table.Order.Bet))
        {
            throw new RefusedException("Người chơi này không đủ chip để vào bàn.");
        }

        session.Server.Pace.Check(session.Player, "mời");
        session.Reply("INVITE");
        if (guest != null)
        {
            Ask(guest, session.Account!, table);
            guest.Note<Search>().Since = guest.Server.Clock.Now; // the house does not ask over it
            table.Expect(guest.Player, session.Player);
        }
        else
        {
            table.CallBot(); // those of the house answer by coming
        }
    }

    private static void Ask(Session guest, Account host, CardTable table) => guest.Push("INVITE", note => note
        .WriteAsciiString(host.Name).WriteByte(table.Order.Room).WriteShort(table.Order.Id).WriteString(table.Order.Password)
        .WriteByte(0).WriteByte(table.Order.BetIndex));

    // ---- those of the house

    /// <summary>Since when a player has been looking for a table.</summary>
    private sealed class Search
    {
        public string Room { get; set; } = "";
        public double Since { get; set; }
        public bool IsAsked { get; set; }
    }

    // Who still looks around after a while is asked to a table.
    private static void AskSeekers(PracticeServer server)
    {
        const double Patience = 45;
        foreach (Session guest in server.Sessions.Where(static session => session.Account != null).ToArray())
        {
            Search search = guest.Note<Search>();
            string room = IsInRoom(guest) ? guest.Path : "";
            if (search.Room != room)
            {
                (search.Room, search.Since, search.IsAsked) = (room, server.Clock.Now, false);
            }
            else if (room.Length > 0 && !search.IsAsked && server.Clock.Now - search.Since >= Patience)
            {
                search.IsAsked = true;
                AskByHouse(guest, Places.GameOf(guest)!);
            }
        }
    }

    // To play for what he has played for the last time, or for the least in this room.
    private static void AskByHouse(Session guest, CardGame game)
    {
        PracticeServer server = guest.Server;
        long? last = server.History.Of(guest.Player).LastOrDefault(play => play.Code == game.Code)?.Bet;
        int least = int.Parse(guest.Path.Split('.')[2]) * CardGame.BetsPerRoom;
        int bet = Enumerable.Range(0, CardGame.Bets.Count).FirstOrDefault(level => CardGame.Bets[level] == last, least);
        if (game.Admits(server.Free(guest.Player), CardGame.Bets[bet])
            && server.Places.Propose(game, bet, guest.Player) is { } table && table.Seats.FirstOrDefault(static seat => seat.IsBot) is { } host)
        {
            Ask(guest, host.Player, table);
        }
    }
}
