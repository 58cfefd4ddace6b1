/*
 * Handles the clients' requests to move around and to list bets and tables. A player's position is
 * the text in `Session.LocationPath`: handlers parse it with `Place.Of` or ask the `TableManager`
 * for the game, and moves write a new path back. Seats are kept separately by the `TableHost`, so
 * a move away from a table must call `Leave` as well as change the path. The checks here throw a
 * `RefusedException` before the player is moved, and a granted request is answered under its own
 * command name.
 */
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// The commands with which players move between the lobby, rooms and tables. Each card game has three rooms, and each room has four bet
/// levels.
/// </summary>
internal static class PlaceCommands
{
    /// <summary>
    /// The handlers are static and reach the server through the session, so they keep no state
    /// between requests.
    /// </summary>
    public static void RegisterCommands(PracticeServer server)
    {
        server.OnPlayerCommand("ENTER_CHILD_PLACE", EnterGameOrRoom);
        server.OnPlayerCommand("ENTER_SIBLING_PLACE", SwitchRoom);
        server.OnPlayerCommand("ENTER_PARENT_PLACE", LeaveTableOrRoom);
        server.OnPlayerCommand("ENTER_PLACE", EnterTable);
        server.OnPlayerCommand("GET_CURRENT_PATH", SendPath);
        server.OnPlayerCommand("LIST_BET_AMT", SendBets);
        server.OnPlayerCommand("LIST_ZONE_TABLE", SendTables);
        server.OnPlayerCommand("GET_TABLE_DATA", SendTableSummary);
        server.OnPlayerCommand("CREATE_RULE", CreateTable);
        server.OnPlayerCommand("SET_CLIENT_MODE", static (session, request) =>
        {
            request.ReadByte(); // this server treats all clients alike
            session.Reply("SET_CLIENT_MODE");
        });
    }

    /// <summary>
    /// For requests that make no sense without a game. `SendPath` and `SendBets` call `GameOf`
    /// directly because they also have an answer for a player without one.
    /// </summary>
    private static CardGame RequireGame(Session session) =>
        TableManager.GameOf(session) ?? throw new RefusedException("Bạn chưa chọn trò chơi.");

    /// <summary>
    /// The bet is widened to long before the multiplication, so that the product cannot overflow an
    /// int. With a bet of 500 and a minimum of 4 bets, the player needs 2000 Gold.
    /// </summary>
    private static void RequireBalance(Session session, CardGame game, int bet) =>
        session.Server.Cashier.RequireBalance(session.Player, (long)bet * game.MinBalanceInBets, "Bạn không được vào chơi do không đủ Gold.");

    // ---- moving between places

    private static void EnterGameOrRoom(Session session, IncomingMessage request)
    {
        string name = request.ReadAsciiString();
        // The meaning of the name depends on the current place: a game code in the lobby, a room
        // number inside a game. "maubinh" and then "2" lead from "Lobby" to "Lobby.maubinh" and
        // "Lobby.maubinh.2". An unknown code, or a request from inside a room, reaches the last
        // case.
        Place place = Place.Of(session) switch
        {
            { GameCode: null } when session.Server.CardGames.Any(game => game.Code == name) => new(name),
            { GameCode: { } game, Room: null } => new(game, ParseRoom(name)),
            _ => throw new RefusedException("Không tìm thấy khu vực này."),
        };
        session.LocationPath = place.ToString();
        session.Reply("ENTER_CHILD_PLACE");
    }

    // Moves the player to another room of the game. If they are still at a table, they leave it.
    private static void SwitchRoom(Session session, IncomingMessage request)
    {
        // The room is parsed before the player leaves the table, so a refused request costs them
        // no seat. The new place has no table number.
        Place place = Place.Of(session) is { GameCode: { } game, Room: not null }
            ? new(game, ParseRoom(request.ReadAsciiString()))
            : throw new RefusedException("Bạn chưa vào phòng chơi.");
        session.Server.TableManager.HostOf(session)?.Leave(session);
        session.LocationPath = place.ToString();
        session.Reply("ENTER_SIBLING_PLACE");
    }

    /// <summary>
    /// Rooms count from zero: with three rooms, "0" to "2" are accepted, while "3", "-1" and "x"
    /// are refused. `SendPath` relies on this range when it looks up the room's name.
    /// </summary>
    private static int ParseRoom(string text) => int.TryParse(text, out int room) && room >= 0 && room < CardGame.RoomNames.Count
        ? room
        : throw new RefusedException("Không tìm thấy phòng chơi này.");

    // In the lobby there is nothing to leave. The request is still granted, because the player did nothing wrong.
    private static void LeaveTableOrRoom(Session session, IncomingMessage request)
    {
        session.Server.TableManager.HostOf(session)?.Leave(session);
        // Goes up one level per request: "Lobby.maubinh.2.17" becomes "Lobby.maubinh.2", then
        // "Lobby.maubinh".
        session.LocationPath = Place.Of(session).Parent.ToString();
        session.Reply("ENTER_PARENT_PLACE");
    }

    /// <summary>
    /// Lists the levels from the outermost to the innermost, and only those that the player has
    /// entered.
    /// </summary>
    private static void SendPath(Session session, IncomingMessage request)
    {
        List<(string Type, string Id, string Name)> levels = [];
        if (TableManager.GameOf(session) is { } game)
        {
            levels.Add(("zone", game.Code, game.Name));
        }

        Place place = Place.Of(session);
        if (place.Room is { } room)
        {
            levels.Add(("room", $"{room}", CardGame.RoomNames[room]));
        }

        if (place.Table is { } table)
        {
            levels.Add(("table", $"{table}", $"Bàn {table}"));
        }

        session.Reply("GET_CURRENT_PATH", reply => reply.WriteList(levels, static (row, level) =>
            row.WriteAsciiString(level.Type).WriteAsciiString(level.Id).WriteString(level.Name)));
    }

    // ---- bets and tables

    // If the player was disconnected and their match still runs, they can select only the bet of this match. This leads them back to the
    // match.
    private static void SendBets(Session session, IncomingMessage request)
    {
        PracticeServer server = session.Server;
        CardGame game = TableManager.GameOf(session) ?? server.CardGames[0];
        int[] unfinishedMatchBets =
        [
            .. server.TableManager.Tables
                .Where(table => table.Settings.Game == game && table.HasUnfinishedMatch(session.Player))
                .Select(static table => table.Settings.Bet),
        ];
        session.Reply("LIST_BET_AMT", reply =>
        {
            reply.WriteList(CardGame.Bets, static (row, bet) => row.WriteInt(bet));
            // The flags follow in the order of the bets and without a count of their own, so both
            // loops must use the same list.
            foreach (int bet in CardGame.Bets)
            {
                bool isOpen = unfinishedMatchBets.Length > 0
                    ? unfinishedMatchBets.Contains(bet)
                    : game.IsEnoughGold(server.Cashier.GetFreeGold(session.Player), bet);
                reply.WriteInt(isOpen ? 1 : 0);
            }
        });
    }

    private static void SendTables(Session session, IncomingMessage request)
    {
        // The value is not used, but it must be read to reach the room that follows it.
        request.ReadByte();
        string room = request.ReadAsciiString();
        CardGame game = RequireGame(session);
        TableManager manager = session.Server.TableManager;
        // This can open new tables, so it must run before the tables of the room are collected
        // below. With four bet levels per room, room "1" covers the bet indexes 4 to 7. The room
        // is compared as text, so an unknown one gives an empty list instead of a refusal.
        HashSet<CardTable> joinableTables =
        [
            .. Enumerable.Range(0, CardGame.Bets.Count)
                .Where(betIndex => $"{betIndex / CardGame.BetLevelsPerRoom}" == room)
                .Select(betIndex => manager.FindOrOpenTable(game, betIndex, session.Player).Table),
        ];
        CardTable[] roomTables = [.. manager.Tables.Where(table => table.Settings.Game == game && $"{table.Settings.RoomIndex}" == room)];
        session.Reply("LIST_ZONE_TABLE", reply =>
        {
            reply.WriteInt(roomTables.Length);
            foreach (CardTable table in roomTables)
            {
                // Only the table found for each bet level is joinable; the others are listed as
                // closed. If all four seats are taken, a joinable table reports 3 and a closed one
                // 4.
                bool isJoinable = joinableTables.Contains(table);
                // A bot gives up its seat for a player, so a table with a bot has a free seat.
                int takenSeats = isJoinable ? Math.Min(table.Seats.Count(), table.Seats.Capacity - 1) : table.Seats.Count();
                reply.WriteShort(table.Settings.Id).WriteString($"Bàn {table.Settings.Id}").WriteByte(0).WriteByte(table.Settings.BetIndex)
                    .WriteByte(takenSeats).WriteByte(0).WriteBool(!isJoinable);
            }
        });
    }

    private static void SendTableSummary(Session session, IncomingMessage request)
    {
        // The table comes from the requested path, so the player need not sit there.
        CardTable table = session.Server.TableManager.RequireHost(request.ReadAsciiString()).Table;
        session.Reply("GET_TABLE_DATA", reply =>
        {
            reply.WriteAsciiString(table.Settings.TablePath);
            // `seat.Gold` leaves out a payment that the table has not shown yet, so the summary
            // does not reveal a result early.
            reply.WriteList([.. table.Seats], static (row, seat) => row
                .WriteLong(seat.Player.Id).WriteAsciiString(seat.Player.Name).WriteAsciiString("").WriteShort(seat.Player.Avatar)
                .WriteLong(seat.Gold).WriteLong(seat.Player.Man).WriteLong(0).WriteByte(seat.Slot));
            reply.WriteList(
                [.. table.Settings.Rules.Where(static rule => rule.Key != "password")],
                static (row, rule) => row.WriteAsciiString(rule.Key).WriteString(rule.Value));
            reply.WriteByte(0).WriteByte(0);
        });
    }

    private static void EnterTable(Session session, IncomingMessage request)
    {
        string path = request.ReadAsciiString();
        string password = request.ReadString();
        TableHost host = session.Server.TableManager.RequireHost(path);
        if (password != host.Settings.Password)
        {
            throw new RefusedException("Mật khẩu bàn chơi không đúng.");
        }

        // A player who still has a seat, for example after a lost connection, skips these checks:
        // the table may be full by now, and their Gold may be reserved for the running match.
        if (host.Table.SeatOf(session.Player) == null)
        {
            host.RefuseIfFull(session);
            RequireBalance(session, host.Settings.Game, host.Settings.Bet);
        }

        MoveToTable(session, host);
        session.Reply("ENTER_PLACE");
    }

    private static void CreateTable(Session session, IncomingMessage request)
    {
        int betIndex = request.ReadByte();
        Dictionary<string, string> rules = [];
        // The rules are optional: a message that ends after the bet has none. If a key is
        // repeated, the last value counts.
        for (int remainingRules = request.RemainingBytes > 0 ? request.ReadByte() : 0; remainingRules > 0; remainingRules--)
        {
            rules[request.ReadAsciiString()] = request.ReadString();
        }

        CardGame game = RequireGame(session);
        if (betIndex < 0 || betIndex >= CardGame.Bets.Count)
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        // Checked before the table is opened, so that a refusal leaves no empty table behind.
        RequireBalance(session, game, CardGame.Bets[betIndex]);
        TableHost host = session.Server.TableManager.Open(game, betIndex, rules, session.Player);
        MoveToTable(session, host);
        session.Reply("CREATE_RULE", reply => reply.WriteAsciiString($"{host.Settings.Id}"));
    }

    /// <summary>
    /// Leaves the previous table first, so that the player never holds seats at both. If it is the
    /// same table, they must not leave it, or they could lose their seat; `Join` then does nothing
    /// for a session that is already there.
    /// </summary>
    private static void MoveToTable(Session session, TableHost host)
    {
        if (session.Server.TableManager.HostOf(session) is { } previousHost && previousHost != host)
        {
            previousHost.Leave(session);
        }

        host.Join(session);
        session.LocationPath = host.Settings.TablePath;
    }
}
