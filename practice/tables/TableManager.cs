using Korval.Net;

namespace Korval.Practice;

/// <summary>Opens and closes card tables, and passes requests to the table at which the player is.</summary>
public sealed class TableManager
{
    private readonly PracticeServer server;
    private readonly Dictionary<int, TableHost> hosts = [];
    private int lastTableId;

    internal TableManager(PracticeServer server)
    {
        this.server = server;
        PlaceCommands.RegisterCommands(server);
        server.OnPlayerCommand("GET_TABLE_DATA_EX", SendTableData);
        server.OnPlayerCommand("KICK_PLAYER", (session, request) => RequireHost(session).Kick(session, request));
        Invitations.RegisterCommands(server);
        server.LoggedOut += session => HostOf(session)?.Leave(session, isDisconnected: true);
        server.LoggedIn += session => server.Clock.After(PracticeServer.LobbyLoadSeconds, () => RemindOfUnfinishedMatches(session));
    }

    // ---- finding tables

    public IReadOnlyCollection<CardTable> Tables => [.. hosts.Values.Select(static host => host.Table)];

    /// <summary>Returns the table at which the player is, or null.</summary>
    public CardTable? TableOf(Session session) => HostOf(session)?.Table;

    internal TableHost? HostOf(Session session) => FindHost(session.LocationPath);

    private TableHost? FindHost(string path) => hosts.Values.FirstOrDefault(host => host.Settings.TablePath == path);

    /// <summary>Returns the table with this path. Refuses the request if the table has closed.</summary>
    internal TableHost RequireHost(string path) => FindHost(path) ?? throw new RefusedException("Bàn chơi không còn nữa.");

    internal TableHost RequireHost(Session session) => HostOf(session) ?? throw new RefusedException("Bạn không ở bàn chơi nào.");

    internal static CardGame? GameOf(Session session) =>
        Place.Of(session).GameCode is { } code ? session.Server.CardGames.FirstOrDefault(game => game.Code == code) : null;

    // ---- opening tables

    /// <summary>
    /// Returns the table that is offered to a player at a bet level. This is the table of their unfinished match or, so that friends
    /// meet, the one with the most people. Tables whose owner has removed the player are left out. If none remains, a new table is
    /// opened.
    /// </summary>
    internal TableHost FindOrOpenTable(CardGame game, int betIndex, Account player)
    {
        TableHost? best = hosts.Values
            .Where(host => host.Settings.Game == game && host.Settings.BetIndex == betIndex && host.Settings.Password.Length == 0)
            .Where(host => (host.Table.Seats.HasSeatForPlayer && !host.WasKicked(player)) || host.Table.SeatOf(player) != null)
            .MaxBy(host => (host.Table.SeatOf(player) != null, host.Table.Seats.Sessions.Count()));
        if (best == null)
        {
            best = Open(game, betIndex, game.DefaultRules, creator: null);
            best.AddInitialBots();
        }

        return best;
    }

    /// <summary>Opens a new table with the usual rules.</summary>
    /// <param name="betIndex">The index of the table's bet in <see cref="CardGame.Bets"/>.</param>
    public CardTable OpenTable(CardGame game, int betIndex, Account? creator = null) => Open(game, betIndex, game.DefaultRules, creator).Table;

    internal TableHost Open(CardGame game, int betIndex, IReadOnlyDictionary<string, string> rules, Account? creator)
    {
        do
        {
            lastTableId = lastTableId % short.MaxValue + 1;
        }
        while (hosts.ContainsKey(lastTableId));

        TableSettings settings = new(server, game, lastTableId, betIndex, rules) { Creator = creator };
        TableHost host = new(game.CreateTable(settings));
        host.Closed += () =>
        {
            hosts.Remove(settings.Id);
            server.Chat.DeleteTableMessages(settings.TablePath);
        };
        hosts[settings.Id] = host;
        return host;
    }

    // ---- requests

    /// <summary>Registers the commands that the tables of a game accept. A temporary table provides the list.</summary>
    internal void RegisterCommands(CardGame game)
    {
        foreach (string command in game.CreateTable(new(server, game, Id: 0, BetIndex: 0, game.DefaultRules)).Commands)
        {
            server.OnPlayerCommand(command, (session, request) => RequireHost(session).Table.HandleRequest(command, session, request));
        }
    }

    // If the player is at no table, their client has missed the event of their removal. It is sent again, and the client returns to the
    // table list.
    private void SendTableData(Session session, IncomingMessage request)
    {
        if (HostOf(session) is { } host)
        {
            host.SendTableData(session);
        }
        else
        {
            session.Refuse("GET_TABLE_DATA_EX", "Bạn không ở bàn chơi nào.");
            TableHost.SendRemoval(session, "Bạn không còn ở bàn chơi này.");
        }
    }

    // A disconnected player cannot know that their match is still running.
    private void RemindOfUnfinishedMatches(Session session)
    {
        if (session is { LocationPath: "Lobby", Account: { } player })
        {
            // A player can have lost the connection at several tables.
            string[] reminders =
            [
                .. Tables.Where(table => table.HasUnfinishedMatch(player)).Select(static table =>
                    $"Ván {table.Settings.Game.Name} của bạn chưa xong. Vào lại bàn {table.Settings.Bet:N0} Gold để chơi tiếp."),
            ];
            if (reminders.Length > 0)
            {
                session.SendEvent("ALERT", message => message.WriteString(string.Join('\n', reminders)));
            }
        }
    }
}
