using Korval.CardTable;
using Korval.Common;
using Korval.Net;

namespace Korval.Tests.SharedTable;

/// <summary>
/// A client that goes to real tables of the practice server. This part of it outlives the scenes: it asks for places and
/// hands on the news of balances, as the lobby does.
/// </summary>
internal class TableVisitor : Component
{
    private readonly CardGameInfo game;

    /// <param name="game">What he plays.</param>
    /// <param name="addGame">Adds it to his client.</param>
    public TableVisitor(TestClient client, string name, CardGameInfo game, Action<Host> addGame)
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

    protected override void OnStart() => this.Listen("BALANCE_CHANGED", note =>
    {
        (int slot, long chip, long man) = (note.ReadByte(), note.ReadLong(), note.ReadLong());
        if (slot < 0)
        {
            Client.Session.chipBalance = chip;
        }

        Client.Games.Table?.balanceChanged(slot, chip, man);
    });

    /// <summary>Asks again and again, until it is granted or done in another way.</summary>
    public void Ask(string command, Action<OutgoingRequest> write, Action<IncomingMessage>? read = null, Func<bool>? isDone = null)
    {
        bool granted = false;
        for (int tries = 0; !granted; tries++)
        {
            Assert.True(tries < 50, $"{command} is refused for good.");
            OutgoingRequest request = new(command);
            write(request);
            bool answered = false;
            this.Send(request, reply =>
            {
                read?.Invoke(reply);
                (answered, granted) = (true, true);
            }, onFailed: () => answered = true);
            Client.Host.Until(() => answered, what: command);
            granted |= isDone?.Invoke() == true;
        }
    }

    // The answer can be lost on its way: then he is there, and cannot enter once more.
    private void Enter(string child)
    {
        string from = Client.Link!.Session!.Path;
        Ask("ENTER_CHILD_PLACE", request => request.WriteAsciiString(child).WriteString("").WriteByte(0), isDone: () => Client.Link.Session.Path != from);
    }

    /// <summary>Opens a table of the lowest bet, or joins the one at a path.</summary>
    public void SitDown(string? path = null)
    {
        while (Client.Link!.Session!.Path != "Lobby")
        {
            Ask("ENTER_PARENT_PLACE", request => request.WriteString("").WriteByte(0));
        }

        Enter(game.ServerKey);
        Enter("0");
        if (path == null)
        {
            Ask("CREATE_RULE", request => request.WriteByte(0));
        }
        else
        {
            Ask("ENTER_PLACE", request => request.WriteAsciiString(path).WriteString("").WriteByte(1));
        }

        Client.Session.table = new(game) { PlacesToEnter = 0, Bet = 100 };
        Host.Scenes.Load(game.Scene);
        Client.Host.Advance(0.5);
    }
}
