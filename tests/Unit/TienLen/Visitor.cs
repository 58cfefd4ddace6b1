using Korval.CardTable;
using Korval.Games.TienLen;
using Korval.Net;

namespace Korval.Tests.TienLen;

/// <summary>
/// A client that goes to real tables of the practice server. This part of it outlives the scenes: it asks for places and
/// hands on the news of balances, as the lobby does.
/// </summary>
internal sealed class Visitor : Component
{
    private readonly TestClient client;
    private readonly string zone, scene;

    public Visitor(TestClient client, string name, Action<Host>? add = null, string zone = "1", string scene = "TLMN")
    {
        (this.client, this.zone, this.scene) = (client, zone, scene);
        client.LogIn(name);
        (add ?? TienLenGame.Add)(client.Host.Host);
        client.Host.Host.Scenes.Add("TableList", static () => new("TableList", Box.All));
        client.Host.Host.Scenes.Load("TableList");
        client.Host.Show(new("visitor", Box.In(0, 0, 0, 0), this));
    }

    public TableController? Table => Host.Scenes.Current?.TryGet<TableController>();
    public OwnHand Hand => client.Host.Find("hand").Get<OwnHand>();

    protected override void OnStart() => this.Listen("BALANCE_CHANGED", note =>
    {
        (int slot, long chip, long man) = (note.ReadByte(), note.ReadLong(), note.ReadLong());
        if (slot < 0)
        {
            client.Session.chipBalance = chip;
        }

        client.Games.Table?.balanceChanged(slot, chip, man);
    });

    /// <summary>Asks again and again, until it is granted.</summary>
    public void Ask(string command, Action<OutgoingRequest> write, Action<IncomingMessage>? read = null)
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
            }, lost: () => answered = true);
            client.Host.Until(() => answered, what: command);
        }
    }

    /// <summary>Opens a table of the lowest bet, or joins the one at a path.</summary>
    public void SitDown(string? path = null)
    {
        while (client.Link!.Session!.Path != "Lobby")
        {
            Ask("ENTER_PARENT_PLACE", request => request.WriteString("").WriteByte(0));
        }

        Ask("ENTER_CHILD_PLACE", request => request.WriteAsciiString(zone).WriteString("").WriteByte(0));
        Ask("ENTER_CHILD_PLACE", request => request.WriteAsciiString("0").WriteString("").WriteByte(0));
        if (path == null)
        {
            Ask("CREATE_RULE", request => request.WriteByte(0));
        }
        else
        {
            Ask("ENTER_PLACE", request => request.WriteAsciiString(path).WriteString("").WriteByte(1));
        }

        client.Session.tableBet = "100";
        Host.Scenes.Load(scene);
        client.Host.Advance(0.5);
    }

    /// <summary>On his turn he tries one card after the other, as a beginner does, and passes when none will do.</summary>
    public IEnumerable<double> Play()
    {
        while (true)
        {
            yield return 0.2;
            if (Table?.CurrentState?.name != "turn")
            {
                continue;
            }

            int before = Hand.Cards.Count;
            for (int i = 0; i < Hand.Cards.Count && Hand.Cards.Count == before; i++)
            {
                client.Host.ClickAt(TestHost.MiddleOf(Hand.Cards[i].Node) - new System.Numerics.Vector2(40, 0));
                yield return 0.15;
                client.Host.Click("fire");
                yield return 0.15;
                Hand.Unselect();
            }

            if (Hand.Cards.Count == before && Table?.CurrentState?.name == "turn")
            {
                client.Host.Click("pass");
            }
        }
    }
}
