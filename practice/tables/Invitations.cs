using Korval.Net;

namespace Korval.Practice;

/// <summary>Invitations to a table. People receive a message; bots come by themselves if there is a seat.</summary>
internal static class Invitations
{
    public static void RegisterCommands(PracticeServer server)
    {
        server.OnPlayerCommand("LIST_ZONE_PLAYER", SendPlayersToInvite);
        server.OnPlayerCommand("INVITE", Invite);
        server.Clock.Every(1, () => InviteSearchingPlayers(server));
    }

    /// <summary>Returns the players who are looking for a table of the host's game. Other clients could not show the invitation.</summary>
    private static IEnumerable<Session> FindPlayersToInvite(Session host)
    {
        string? gameCode = Place.Of(host).GameCode;
        return host.Server.Sessions.Where(session =>
            session.Account != null && session != host && Place.Of(session) is { IsRoom: true } room && room.GameCode == gameCode);
    }

    private static void SendPlayersToInvite(Session session, IncomingMessage request)
    {
        Account[] players =
        [
            .. FindPlayersToInvite(session).Select(other => other.Account!),
            .. session.Server.Bots.AvailableBots.Take(10),
        ];
        session.Reply("LIST_ZONE_PLAYER", reply =>
        {
            reply.WriteShort(players.Length);
            foreach (Account player in players)
            {
                reply.WriteLong(player.Id).WriteAsciiString(player.Name).WriteByte(0)
                    .WriteLong(player.Gold).WriteLong(player.Man).WriteLong(0)
                    .WriteShort(player.Avatar).WriteAsciiString("").WriteShort(0);
            }
        });
    }

    private static void Invite(Session session, IncomingMessage request)
    {
        string name = request.ReadAsciiString();
        TableHost table = session.Server.TableManager.RequireHost(session);
        Session? guest = FindPlayersToInvite(session).FirstOrDefault(other => other.Account!.Name == name);
        table.RefuseIfFull(guest);
        if (guest != null && !table.Settings.Game.IsEnoughGold(guest.Server.Cashier.GetFreeGold(guest.Player), table.Settings.Bet))
        {
            throw new RefusedException("Người chơi này không đủ chip để vào bàn.");
        }

        session.Server.RateLimiter.RecordOrRefuse(session.Player, "mời");
        session.Reply("INVITE");
        if (guest != null)
        {
            SendInvitation(guest, session.Account!, table.Settings);
            // A bot's invitation replaces this one on the guest's screen. So the bots wait again, and then invite the guest to a table with
            // the same bet, usually this one.
            TableSearch search = guest.GetState<TableSearch>();
            search.StartTime = guest.Server.Clock.Now;
            search.InvitedBetIndex = table.Settings.BetIndex;
            table.OnGuestInvited(guest.Player, session.Player);
        }
        else
        {
            table.OnBotInvited(); // a bot accepts by joining the table
        }
    }

    private static void SendInvitation(Session guest, Account host, TableSettings table) => guest.SendEvent("INVITE", message => message
        .WriteAsciiString(host.Name).WriteByte(table.RoomIndex).WriteShort(table.Id).WriteString(table.Password)
        .WriteByte(0).WriteByte(table.BetIndex));

    // ---- invitations by bots

    /// <summary>The room in which a player is looking for a table, and the invitations that they have received there.</summary>
    private sealed class TableSearch
    {
        public Place? Room { get; set; }

        /// <summary>When the player entered the room or was last invited by another person.</summary>
        public double StartTime { get; set; }
        public bool IsInvitedByBot { get; set; }

        /// <summary>The bet of the table to which another person has invited the player; null if nobody has.</summary>
        public int? InvitedBetIndex { get; set; }
    }

    // Invites players who have been looking for a table for a while.
    private static void InviteSearchingPlayers(PracticeServer server)
    {
        const double SecondsUntilInvitation = 45;
        foreach (Session guest in server.Sessions.Where(static session => session.Account != null).ToArray())
        {
            TableSearch search = guest.GetState<TableSearch>();
            Place? room = Place.Of(guest) is { IsRoom: true } place ? place : null;
            if (search.Room != room)
            {
                search.Room = room;
                search.StartTime = server.Clock.Now;
                search.IsInvitedByBot = false;
                search.InvitedBetIndex = null;
            }
            else if (room != null && !search.IsInvitedByBot && server.Clock.Now - search.StartTime >= SecondsUntilInvitation)
            {
                search.IsInvitedByBot = true;
                InviteAsBot(guest, TableManager.GameOf(guest)!, room.Room!.Value);
            }
        }
    }

    // Invites the player to a table with the bet to which a person has invited them, with the bet that they last played for, or with the
    // lowest bet of this room. At each bet, tables with people come first.
    private static void InviteAsBot(Session guest, CardGame game, int room)
    {
        PracticeServer server = guest.Server;
        long? lastBet = server.History.GetEntries(guest.Player).LastOrDefault(play => play.Code == game.Code)?.Bet;
        int lowestBetIndex = room * CardGame.BetLevelsPerRoom;
        int betIndex = guest.GetState<TableSearch>().InvitedBetIndex
            ?? Enumerable.Range(0, CardGame.Bets.Count).FirstOrDefault(index => CardGame.Bets[index] == lastBet, lowestBetIndex);
        if (game.IsEnoughGold(server.Cashier.GetFreeGold(guest.Player), CardGame.Bets[betIndex])
            && server.TableManager.FindOrOpenTable(game, betIndex, guest.Player).Table is var table
            && table.Seats.FirstOrDefault(static seat => seat.IsBot) is { } host)
        {
            SendInvitation(guest, host.Player, table.Settings);
        }
    }
}
