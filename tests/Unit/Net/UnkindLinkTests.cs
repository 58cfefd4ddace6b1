using Korval.Games.XocDia;
using Korval.Net;
using Korval.Practice;
using Korval.Tests.SharedTable;

namespace Korval.Tests.Net;

/// <summary>The link that proves so much has to do what it says, and no more.</summary>
public sealed class UnkindLinkTests
{
    private sealed class Wire : IConnection
    {
        public event Action? Opened { add { } remove { } }
        public event Action<byte[]>? Received;
        public event Action<string>? Closed { add { } remove { } }

        public List<byte[]> Answers { get; set; } = [];
        public void Open() { }
        public void Send(byte[] frame) => Answers.ForEach(Tell);
        public void Tell(byte[] frame) => Received?.Invoke(frame);
        public void Dispose() { }
    }

    private static byte[] Frame(string command, params byte[] fields) => [.. new OutgoingRequest(command).ToBytes(CommandTable.Standard), .. fields];

    // What arrives of two neighbours in a hundred tries, by how often it does.
    [Theory]
    [InlineData("PASS_TURN", "SET_TURN", true, "SET_TURN", "SET_TURN PASS_TURN", "PASS_TURN SET_TURN")]
    [InlineData("BALANCE_CHANGED", "GAMEOVER", false, "BALANCE_CHANGED GAMEOVER", "GAMEOVER BALANCE_CHANGED", "BALANCE_CHANGED BALANCE_CHANGED GAMEOVER", "GAMEOVER BALANCE_CHANGED BALANCE_CHANGED")]
    [InlineData("SHOW_PLAYER_CARD", "DROP", false, "SHOW_PLAYER_CARD DROP", "DROP SHOW_PLAYER_CARD")]
    [InlineData("SLOT_IN_TABLE_CHANGED", "BALANCE_CHANGED", false, "SLOT_IN_TABLE_CHANGED BALANCE_CHANGED", "SLOT_IN_TABLE_CHANGED BALANCE_CHANGED BALANCE_CHANGED")]
    [InlineData("SUBMIT", "SET_PLAYER_ATTR", true, "SUBMIT SET_PLAYER_ATTR")]
    [InlineData("MOVE", "CLEAR_CARDS", false, "MOVE CLEAR_CARDS")]
    public void It_leaves_out_swaps_and_repeats_only_what_a_server_may(string first, string second, bool isAnswer, params string[] expected)
    {
        Clock clock = new();
        Wire wire = new();
        using UnkindLink link = new(wire, clock, 7, static () => "TLMN");
        List<string> heard = [];
        link.Received += frame => heard.Add(CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber));
        link.Open();
        HashSet<string> seen = [];
        for (int i = 0; i < 100; i++)
        {
            heard.Clear();
            if (isAnswer)
            {
                wire.Answers = [Frame(first, 0), Frame(second, 1)];
                link.Send(Frame(first));
            }
            else
            {
                wire.Tell(Frame(first, 1));
                wire.Tell(Frame(second, 1));
            }

            clock.Advance(1);
            seen.Add(string.Join(' ', heard));
        }

        Assert.Equal(expected.Order(), seen.Order());
    }

    [Theory]
    [InlineData(7, "2 3 2")]
    [InlineData(8, "2 2 3 3 3 2")] // one of them once more
    public void With_an_odd_seed_a_state_is_told_only_when_another_one_is_entered(int seed, string expected)
    {
        Clock clock = new();
        Wire wire = new();
        using UnkindLink link = new(wire, clock, seed, static () => "Lobby");
        List<int> heard = [];
        link.Received += frame => heard.Add(frame[2]);
        link.Open();
        Array.ForEach<byte>([2, 2, 3, 3, 2], state => wire.Tell(Frame("ENTER_STATE", state)));
        clock.Advance(1);
        Assert.Equal(expected, string.Join(' ', heard));
    }

    [Fact]
    public void Gold_is_told_for_the_seat_first_and_the_latest_for_the_player()
    {
        using TestClient client = new();
        client.MeetAnUnkindServer(2);
        TableVisitor visitor = new(client, "maytrang", XocDiaGame.Info, XocDiaGame.Add);
        visitor.SitDown();
        client.Host.Advance(5);
        long before = client.Session.chipBalance;
        client.Server.Pay(client.Account!, 1_000);
        client.Host.Advance(0.2);
        client.Server.Pay(client.Account!, 500);
        client.Host.Advance(0.2);
        Assert.Equal((before, before + 1_500), (client.Session.chipBalance, visitor.Table!.Seats[0].Gold));
        client.Host.Advance(5);
        Assert.Equal(before + 1_500, client.Session.chipBalance);
    }

    [Fact]
    public void A_refusal_always_arrives()
    {
        Clock clock = new();
        Wire wire = new() { Answers = [Frame("PASS_TURN", 1, 0, 0)] };
        using UnkindLink link = new(wire, clock, 7, static () => "TLMN");
        int heard = 0;
        link.Received += _ => heard++;
        link.Open();
        for (int i = 0; i < 100; i++)
        {
            link.Send(Frame("PASS_TURN"));
        }

        clock.Advance(1);
        Assert.Equal(100, heard);
    }
}
