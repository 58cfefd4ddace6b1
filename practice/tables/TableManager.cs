using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// Opens tables and moves players between the lobby, rooms and tables. The place of a player is a path: "Lobby.maubinh.2.17"
/// is table 17 in the third room of Mậu Binh. Each card game has three rooms, and each room has four bet levels.
/// </summary>
public sealed class TableManager
{
    private readonly PracticeServer server;
    private readonly Dictionary<int, CardTable> tables = [];
    private int lastTableId;

    internal TableManager(PracticeServer server)
    {
        this.server = server;
        server.OnPlayerCommand("ENTER_CHILD_PLACE", EnterGameOrRoom);
        server.OnPlayerCommand("ENTER_SIBLING_PLACE", SwitchRoom);
        server.OnPlayerCommand("ENTER_PARENT_PLACE", LeaveTableOrRoom);
        server.OnPlayerCommand("ENTER_PLACE", EnterTable);
        server.OnPlayerCommand("GET_CURRENT_PATH", SendPath);
        server.OnPlayerCommand("LIST_BET_AMT", SendBets);
        server.OnPlayerCommand("LIST_ZONE_TABLE", SendTables);
        server.OnPlayerCommand("GET_TABLE_DATA", SendTableSummary);
        server.OnPlayerCommand("CREATE_RULE", CreateTable);
        server.OnPlayerCommand("SET_CLIENT_MODE", (session, request) =>
        {
            request.ReadByte(); // this server treats all clients alike
            session.Reply("SET_CLIENT_MODE");
        });
        server.OnPlayerCommand("GET_TABLE_DATA_EX", SendTableData);
        ForwardToTable("KICK_PLAYER");
        Invitations.RegisterCommands(server);
        server.LoggedOut += session => TableOf(session)?.Leave(session, isDisconnected: true);
        server.LoggedIn += session => server.Clock.After(PracticeServer.LobbyLoadSeconds, () => RemindOfUnfinishedMatches(session));
    }

    // A disconnected player cannot know that their match is still running.
    private void RemindOfUnfinishedMatches(Session session)
    {
        if (session is { LocationPath: "Lobby", Account: { } player })
        {
            // A player can have lost the connection at several tables.
            string[] reminders =
            [
                .. tables.Values.Where(table => table.HasUnfinishedMatch(player)).Select(static table =>
                    $"Ván {table.Settings.Game.Name} của bạn chưa xong. Vào lại bàn {table.Settings.Bet:N0} Gold để chơi tiếp."),
            ];
            if (reminders.Length > 0)
            {
                session.SendEvent("ALERT", message => message.WriteString(string.Join('\n', reminders)));
            }
        }
    }

    /// <summary>Registers the commands that the tables of a game accept. A temporary table provides the list.</summary>
    internal void RegisterCommands(CardGame game)
    {
        foreach (string command in game.CreateTable(new(server, game, Id: 0, BetIndex: 0, game.DefaultRules)).Commands)
        {
            ForwardToTable(command);
        }
    }

    // Passes a request to the table at which the player is.
    private void ForwardToTable(string command) => server.OnPlayerCommand(command, (session, request) =>
        (TableOf(session) ?? throw new RefusedException("Bạn không ở bàn chơi nào.")).HandleRequest(command, session, request));

    // If the player is at no table, their client has missed the event of their removal. It is sent again, and the client returns to the
    // table list.
    private void SendTableData(Session session, IncomingMessage request)
    {
        if (TableOf(session) is { } table)
        {
            table.SendTableData(session);
        }
        else
        {
            session.Refuse("GET_TABLE_DATA_EX", "Bạn không ở bàn chơi nào.");
            CardTable.SendRemoval(session, "Bạn không còn ở bàn chơi này.");
        }
    }

    public IReadOnlyCollection<CardTable> Tables => tables.Values;

    /// <summary>Returns the table at which the player is, or null.</summary>
    public CardTable? TableOf(Session session) => FindTable(session.LocationPath);

    private CardTable? FindTable(string path)
    {
        bool hasId = int.TryParse(path.AsSpan(path.LastIndexOf('.') + 1), out int id);
        return hasId && tables.GetValueOrDefault(id) is { } table && table.Settings.TablePath == path ? table : null;
    }

    internal static CardGame? GameOf(Session session) =>
        session.LocationPath.Split('.') is [_, string code, ..] ? session.Server.CardGames.FirstOrDefault(game => game.Code == code) : null;

    // ---- moving between places

    private void EnterGameOrRoom(Session session, IncomingMessage request)
    {
        string name = request.ReadAsciiString();
        session.LocationPath = session.LocationPath.Split('.') switch
        {
            [_] when server.CardGames.Any(game => game.Code == name) => $"Lobby.{name}",
            [_, string game] => GetRoomPath(game, name),
            _ => throw new RefusedException("Không tìm thấy khu vực này."),
        };
        session.Reply("ENTER_CHILD_PLACE");
    }

    // Moves the player to another room of the game. If they are still at a table, they leave it.
    private void SwitchRoom(Session session, IncomingMessage request)
    {
        string path = session.LocationPath.Split('.') is [_, string game, _, ..]
            ? GetRoomPath(game, request.ReadAsciiString())
            : throw new RefusedException("Bạn chưa vào phòng chơi.");
        TableOf(session)?.Leave(session);
        session.LocationPath = path;
        session.Reply("ENTER_SIBLING_PLACE");
    }

    private static string GetRoomPath(string game, string room) =>
        int.TryParse(room, out int number) && number >= 0 && number < CardGame.RoomNames.Count
            ? $"Lobby.{game}.{number}"
            : throw new RefusedException("Không tìm thấy phòng chơi này.");

    // In the lobby there is nothing to leave. The request is still granted, because the player did nothing wrong.
    private void LeaveTableOrRoom(Session session, IncomingMessage request)
    {
        TableOf(session)?.Leave(session);
        int end = session.LocationPath.LastIndexOf('.');
        session.LocationPath = end < 0 ? session.LocationPath : session.LocationPath[..end];
        session.Reply("ENTER_PARENT_PLACE");
    }

    private void SendPath(Session session, IncomingMessage request)
    {
        List<(string Type, string Id, string Name)> places = [];
        string[] pathParts = session.LocationPath.Split('.');
        if (GameOf(session) is { } game)
        {
            places.Add(("zone", game.Code, game.Name));
        }

        if (pathParts.Length > 2)
        {
            places.Add(("room", pathParts[2], CardGame.RoomNames[int.Parse(pathParts[2])]));
        }

        if (pathParts.Length > 3)
        {
            places.Add(("table", pathParts[3], $"Bàn {pathParts[3]}"));
        }

        session.Reply("GET_CURRENT_PATH", reply => reply.WriteList(places, (row, place) =>
            row.WriteAsciiString(place.Type).WriteAsciiString(place.Id).WriteString(place.Name)));
    }

    // ---- bets and tables

    // If the player was disconnected and their match still runs, they can select only the bet of this match. This leads them back to the
    // match.
    private void SendBets(Session session, IncomingMessage request)
    {
        CardGame game = GameOf(session) ?? server.CardGames[0];
        int[] unfinishedMatchBets =
        [
            .. tables.Values
                .Where(table => table.Settings.Game == game && table.HasUnfinishedMatch(session.Player))
                .Select(static table => table.Settings.Bet),
        ];
        session.Reply("LIST_BET_AMT", reply =>
        {
            reply.WriteList(CardGame.Bets, (row, bet) => row.WriteInt(bet));
            foreach (int bet in CardGame.Bets)
            {
                bool isOpen = unfinishedMatchBets.Length > 0
                    ? unfinishedMatchBets.Contains(bet)
                    : game.IsEnoughGold(server.Cashier.GetFreeGold(session.Player), bet);
                reply.WriteInt(isOpen ? 1 : 0);
            }
        });
    }

    private void SendTables(Session session, IncomingMessage request)
    {
        request.ReadByte();
        string room = request.ReadAsciiString();
        CardGame game = GameOf(session) ?? throw new RefusedException("Bạn chưa chọn trò chơi.");
        HashSet<CardTable> joinableTables =
        [
            .. Enumerable.Range(0, CardGame.Bets.Count)
                .Where(betIndex => $"{betIndex / CardGame.BetLevelsPerRoom}" == room)
                .Select(betIndex => FindOrOpenTable(game, betIndex, session.Account!))
                .OfType<CardTable>(),
        ];
        CardTable[] roomTables = [.. tables.Values.Where(table => table.Settings.Game == game && $"{table.Settings.RoomIndex}" == room)];
        session.Reply("LIST_ZONE_TABLE", reply =>
        {
            reply.WriteInt(roomTables.Length);
            foreach (CardTable table in roomTables)
            {
                // A bot gives up its seat for a player, so a table with a bot has a free seat.
                int takenSeats = joinableTables.Contains(table) ? Math.Min(table.Seats.Count(), table.SeatCount - 1) : table.Seats.Count();
                reply.WriteShort(table.Settings.Id).WriteString($"Bàn {table.Settings.Id}").WriteByte(0).WriteByte(table.Settings.BetIndex)
                    .WriteByte(takenSeats).WriteByte(0).WriteBool(!joinableTables.Contains(table));
            }
        });
    }

    /// <summary>
    /// Returns the table that is offered to a player at a bet level. This is the table of their unfinished match or, so that friends
    /// meet, the one with the most people. Tables whose owner has removed the player are left out. If none remains, a new table is
    /// opened.
    /// </summary>
    internal CardTable? FindOrOpenTable(CardGame game, int betIndex, Account player)
    {
        CardTable? best = tables.Values
            .Where(table => table.Settings.Game == game && table.Settings.BetIndex == betIndex && table.Settings.Password.Length == 0)
            .Where(table => (table.HasSeatForPlayer && !table.WasKicked(player)) || table.SeatOf(player) != null)
            .MaxBy(table => (table.SeatOf(player) != null, table.Sessions.Count()));
        if (best == null)
        {
            best = OpenTable(game, betIndex);
            best.AddInitialBots();
        }

        return best;
    }

    private void SendTableSummary(Session session, IncomingMessage request)
    {
        CardTable table = FindTable(request.ReadAsciiString()) ?? throw new RefusedException("Bàn chơi không còn nữa.");
        session.Reply("GET_TABLE_DATA", reply =>
        {
            reply.WriteAsciiString(table.Settings.TablePath);
            reply.WriteList([.. table.Seats], (row, seat) => row
                .WriteLong(seat.Player.Id).WriteAsciiString(seat.Player.Name).WriteAsciiString("").WriteShort(seat.Player.Avatar)
                .WriteLong(seat.Gold).WriteLong(seat.Player.Man).WriteLong(0).WriteByte(seat.Slot));
            reply.WriteList(
                [.. table.Settings.Rules.Where(rule => rule.Key != "password")],
                (row, rule) => row.WriteAsciiString(rule.Key).WriteString(rule.Value));
            reply.WriteByte(0).WriteByte(0);
        });
    }

    private void EnterTable(Session session, IncomingMessage request)
    {
        string path = request.ReadAsciiString();
        string password = request.ReadString();
        CardTable table = FindTable(path) ?? throw new RefusedException("Bàn chơi không còn nữa.");
        if (password != table.Settings.Password)
        {
            throw new RefusedException("Mật khẩu bàn chơi không đúng.");
        }

        if (table.SeatOf(session.Player) == null)
        {
            table.RefuseIfFull(session);
            RequireBalance(session, table.Settings.Game, table.Settings.Bet);
        }

        MoveToTable(session, table);
        session.Reply("ENTER_PLACE");
    }

    private void CreateTable(Session session, IncomingMessage request)
    {
        int betIndex = request.ReadByte();
        Dictionary<string, string> rules = [];
        for (int remainingRules = request.RemainingBytes > 0 ? request.ReadByte() : 0; remainingRules > 0; remainingRules--)
        {
            rules[request.ReadAsciiString()] = request.ReadString();
        }

        CardGame game = GameOf(session) ?? throw new RefusedException("Bạn chưa chọn trò chơi.");
        if (betIndex < 0 || betIndex >= CardGame.Bets.Count)
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        RequireBalance(session, game, CardGame.Bets[betIndex]);
        CardTable table = OpenTable(game, betIndex, rules, session.Player);
        MoveToTable(session, table);
        session.Reply("CREATE_RULE", reply => reply.WriteAsciiString($"{table.Settings.Id}"));
    }

    /// <summary>Opens a new table.</summary>
    /// <param name="betIndex">The index of the table's bet in <see cref="CardGame.Bets"/>.</param>
    public CardTable OpenTable(CardGame game, int betIndex, IReadOnlyDictionary<string, string>? rules = null, Account? creator = null)
    {
        do
        {
            lastTableId = lastTableId % short.MaxValue + 1;
        }
        while (tables.ContainsKey(lastTableId));

        TableSettings settings = new(server, game, lastTableId, betIndex, rules ?? game.DefaultRules) { Creator = creator };
        CardTable table = game.CreateTable(settings);
        tables[lastTableId] = table;
        return table;
    }

    private void RequireBalance(Session session, CardGame game, int bet) =>
        server.Cashier.RequireBalance(session.Player, (long)bet * game.MinBalanceInBets, "Bạn không được vào chơi do không đủ Gold.");

    private void MoveToTable(Session session, CardTable table)
    {
        if (TableOf(session) is { } previousTable && previousTable != table)
        {
            previousTable.Leave(session);
        }

        table.Join(session);
        session.LocationPath = table.Settings.TablePath;
    }

    /// <summary>Removes a table that everybody has left.</summary>
    internal void Close(CardTable table)
    {
        tables.Remove(table.Settings.Id);
        server.Chat.DeleteTableMessages(table.Settings.TablePath);
    }
}
