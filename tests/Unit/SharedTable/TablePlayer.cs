using Korval.CardTable;
using Korval.Common;
using Korval.Net;

namespace Korval.Tests.SharedTable;

/// <summary>
/// A player who joins tables of the practice server. This component stays when the scene changes. It takes over two tasks of the
/// lobby: entering places on the server and passing on balance updates to the table.
/// </summary>
internal class TablePlayer : Component
{
    private readonly CardGameInfo game;

    /// <param name="game">The game to play.</param>
    /// <param name="addGame">Adds the game to the client.</param>
    public TablePlayer(TestClient client, string name, CardGameInfo game, Action<Host> addGame)
    {
        (Client, this.game) = (client, game);
        client.LogIn(name);
        addGame(client.Host.Engine);
        client.Host.Engine.Scenes.Add("TableList", static () => new("TableList", Box.FillParent));
        client.Host.Engine.Scenes.Load("TableList");
        client.Host.Show(new("visitor", Box.InParent(0, 0, 0, 0), this));
    }

    protected TestClient Client { get; }
    public TableController? Table => Host.Scenes.Current?.TryGet<TableController>();
    public OwnHand Hand => Client.Host.Find("hand").Get<OwnHand>();

    protected override void OnStart() => this.Listen("BALANCE_CHANGED", message =>
    {
        (int slot, long chip, long man) = (message.ReadByte(), message.ReadLong(), message.ReadLong());
        if (slot < 0)
        {
            Client.Session.chipBalance = chip;
        }

        Client.Games.Table?.balanceChanged(slot, chip, man);
    });

    /// <summary>Repeats a request until the server grants it or the condition is met.</summary>
    public void SendUntilGranted(string command, Action<OutgoingRequest> write, Action<IncomingMessage>? read = null, Func<bool>? isDone = null)
    {
        bool isGranted = false;
        for (int attempts = 0; !isGranted; attempts++)
        {
            Assert.True(attempts < 50, $"{command} is refused every time.");
            OutgoingRequest request = new(command);
            write(request);
            bool hasReply = false;
            this.Send(request, reply =>
            {
                read?.Invoke(reply);
                (hasReply, isGranted) = (true, true);
            }, onFailed: () => hasReply = true);
            Client.Host.AdvanceUntil(() => hasReply, conditionDescription: command);
            isGranted |= isDone?.Invoke() == true;
        }
    }

    // If only the reply was lost, the player is already in the place. A repeated request would then be refused.
    private void EnterPlace(string place)
    {
        string previousPath = Client.Connection!.Session!.LocationPath;
        SendUntilGranted("ENTER_CHILD_PLACE", request => request.WriteAsciiString(place).WriteString("").WriteByte(0), isDone: () => Client.Connection.Session.LocationPath != previousPath);
    }

    /// <summary>Creates a table with the lowest bet, or joins the table with this path.</summary>
    public void SitDown(string? path = null)
    {
        while (Client.Connection!.Session!.LocationPath != "Lobby")
        {
            SendUntilGranted("ENTER_PARENT_PLACE", request => request.WriteString("").WriteByte(0));
        }

        EnterPlace(game.ServerKey);
        EnterPlace("0");
        if (path == null)
        {
            SendUntilGranted("CREATE_RULE", request => request.WriteByte(0));
        }
        else
        {
            SendUntilGranted("ENTER_PLACE", request => request.WriteAsciiString(path).WriteString("").WriteByte(1));
        }

        Client.Session.table = new(game) { ServerPlacesToEnter = 0, Bet = 100 };
        Host.Scenes.Load(game.Scene);
        Client.Host.Advance(0.5);
    }
}
