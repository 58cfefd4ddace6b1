using Korval.CardTable;
using Korval.Common;
using Korval.Engine.Look;
using Korval.Games.TienLen;
using Korval.Net;

namespace Korval.Tests.TienLen;

/// <summary>Match after match against the practice server, with a player who presses whatever he likes.</summary>
public sealed class EveningTests : IDisposable
{
    private readonly TestClient client = new(options: new() { Seed = 5 });
    private readonly Guest guest = new();

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private TLMNControler? Table => Host.Host.Scenes.Current?.TryGet<TLMNControler>();

    /// <summary>What outlives the scenes: asks for places and hands on the news of balances, as the lobby does.</summary>
    private sealed class Guest : Component
    {
        protected override void OnStart() => this.Listen("BALANCE_CHANGED", note =>
        {
            (int slot, long chip, long man) = (note.ReadByte(), note.ReadLong(), note.ReadLong());
            if (slot < 0)
            {
                Host.Get<SessionData>().chipBalance = chip;
            }

            Host.Get<GameRegistry>().Table?.balanceChanged(slot, chip, man);
        });
    }

    [Theory]
    [InlineData(1, 10, false)]
    [InlineData(2, 10, true)]
    public void An_evening_at_the_table(int seed, int matches, bool faults)
    {
        client.LogIn();
        Host.Show(new("guest", Box.In(0, 0, 0, 0), guest));
        TienLenGame.Add(Host.Host);
        Host.Host.Scenes.Add("TableList", static () => new("TableList", Box.All));
        Host.Host.Scenes.Load("TableList");
        Host.Advance(0.1);
        int held = Host.StillHeld;
        if (faults)
        {
            Random dice = new(seed);
            client.Server.Options.Refuses = _ => dice.Next(12) == 0;
            client.Server.Options.Spoils = frame => dice.Next(60) == 0 ? frame[..dice.Next(2, frame.Length + 1)] : frame;
        }

        RandomPlayer player = new(Host, seed);
        bool playing = false;
        while (matches > 0)
        {
            if (Host.Host.Scenes.Name == "TableList")
            {
                Assert.Equal(held, Host.StillHeld);
                SitDown();
            }

            player.Act();
            if (Table is { } table && table.isPlaying != playing)
            {
                playing = table.isPlaying;
                matches -= playing ? 0 : 1;
            }

            if (!faults)
            {
                CompareWithServer();
            }
        }
    }

    private void SitDown()
    {
        while (client.Link!.Session!.Path != "Lobby")
        {
            Ask("ENTER_PARENT_PLACE", request => request.WriteString("").WriteByte(0));
        }

        Ask("ENTER_CHILD_PLACE", request => request.WriteAsciiString("1").WriteString("").WriteByte(0));
        Ask("ENTER_CHILD_PLACE", request => request.WriteAsciiString("0").WriteString("").WriteByte(0));
        Ask("CREATE_RULE", request => request.WriteByte(0));
        client.Session.tableBet = "100";
        Host.Host.Scenes.Load("TLMN");
        Host.Advance(0.5);
    }

    // Again and again, until it is granted.
    private void Ask(string command, Action<OutgoingRequest> write)
    {
        bool granted = false;
        for (int tries = 0; !granted; tries++)
        {
            Assert.True(tries < 50, $"{command} is refused for good.");
            OutgoingRequest request = new(command);
            write(request);
            bool answered = false;
            guest.Send(request, _ => (answered, granted) = (true, true), lost: () => answered = true);
            Host.Until(() => answered, what: command);
        }
    }

    // What is seen at a quiet moment is what the server would tell somebody who comes in now.
    private void CompareWithServer()
    {
        Host.Advance(0.8);
        if (Table is not { isPlaying: true } table || Host.Find("hand").Get<OwnHand>() is not { IsDragging: false } hand)
        {
            return;
        }

        TableSnapshot? told = null;
        guest.Send(new OutgoingRequest("GET_TABLE_DATA_EX").WriteAsciiString(""), reply =>
        {
            told = TableSnapshot.Read(reply);
            foreach (CardGroup group in told.Playing ? CardGroup.ReadBoard(reply) : [])
            {
                if (group.Slot == told.MySlot)
                {
                    Assert.Equal(group.Cards!.Order(), hand.Cards.Select(card => card.Code).Order());
                }
                else if (group.Slot >= 0)
                {
                    Assert.Equal(group.Count, Host.Find("pile" + (group.Slot - told.MySlot + 4) % 4).Get<HandPile>().Count);
                }
            }

            foreach (SeatPlayer seated in told.Players)
            {
                CardTable.Seat seat = table.Seats[(seated.slotId - told.MySlot + 4) % 4];
                Assert.Equal((seated.userName, seated.chips), (seat.Player?.userName, seat.Node.Get<CountUp>("amount").Amount));
            }
        });
        Host.Until(() => told != null);
    }
}
