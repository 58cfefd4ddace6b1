using Korval.Games.XocDia;
using Korval.Net;
using Korval.Practice;
using Korval.Tests.SharedTable;

namespace Korval.Tests.Net;

/// <summary>
/// Tests the connection with which many other tests simulate unusual servers. This connection omits, swaps and repeats messages, but
/// only in ways in which a real server could do so.
/// </summary>
public sealed class UnusualServerConnectionTests
{
    private sealed class FakeConnection : IConnection
    {
        public event Action? Opened { add { } remove { } }
        public event Action<byte[]>? Received;
        public event Action<string>? Closed { add { } remove { } }

        public List<byte[]> Replies { get; set; } = [];
        public void Open() { }
        public void Send(byte[] frame) => Replies.ForEach(Receive);
        public void Receive(byte[] frame) => Received?.Invoke(frame);
        public void Dispose() { }
    }

    private static byte[] CreateFrame(string command, params byte[] fields) => [.. new OutgoingRequest(command).ToBytes(CommandTable.Standard), .. fields];

    // The last arguments are all sequences of messages that the client receives if the same two messages are sent a hundred times.
    [Theory]
    [InlineData("PASS_TURN", "SET_TURN", true, "SET_TURN", "SET_TURN PASS_TURN", "PASS_TURN SET_TURN")]
    [InlineData("BALANCE_CHANGED", "GAMEOVER", false, "BALANCE_CHANGED GAMEOVER", "GAMEOVER BALANCE_CHANGED", "BALANCE_CHANGED BALANCE_CHANGED GAMEOVER", "GAMEOVER BALANCE_CHANGED BALANCE_CHANGED")]
    [InlineData("SHOW_PLAYER_CARD", "DROP", false, "SHOW_PLAYER_CARD DROP", "DROP SHOW_PLAYER_CARD")]
    [InlineData("SLOT_IN_TABLE_CHANGED", "BALANCE_CHANGED", false, "SLOT_IN_TABLE_CHANGED BALANCE_CHANGED", "SLOT_IN_TABLE_CHANGED BALANCE_CHANGED BALANCE_CHANGED")]
    [InlineData("SUBMIT", "SET_PLAYER_ATTR", true, "SUBMIT SET_PLAYER_ATTR")]
    [InlineData("MOVE", "CLEAR_CARDS", false, "MOVE CLEAR_CARDS")]
    public void The_simulated_server_changes_messages_only_as_a_real_server_could(string first, string second, bool isReply, params string[] expectedSequences)
    {
        Clock clock = new();
        FakeConnection innerConnection = new();
        using UnusualServerConnection connection = new(innerConnection, clock, 7, static () => "TLMN");
        List<string> received = [];
        connection.Received += frame => received.Add(CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber));
        connection.Open();
        HashSet<string> sequences = [];
        for (int i = 0; i < 100; i++)
        {
            received.Clear();
            if (isReply)
            {
                innerConnection.Replies = [CreateFrame(first, 0), CreateFrame(second, 1)];
                connection.Send(CreateFrame(first));
            }
            else
            {
                innerConnection.Receive(CreateFrame(first, 1));
                innerConnection.Receive(CreateFrame(second, 1));
            }

            clock.Advance(1);
            sequences.Add(string.Join(' ', received));
        }

        Assert.Equal(expectedSequences.Order(), sequences.Order());
    }

    [Theory]
    [InlineData(7, "2 3 2")]
    [InlineData(8, "2 2 3 3 3 2")] // an even seed can repeat a state
    public void The_seed_determines_whether_the_simulated_server_repeats_unchanged_states(int seed, string expected)
    {
        Clock clock = new();
        FakeConnection innerConnection = new();
        using UnusualServerConnection connection = new(innerConnection, clock, seed, static () => "Lobby");
        List<int> received = [];
        connection.Received += frame => received.Add(frame[2]);
        connection.Open();
        Array.ForEach<byte>([2, 2, 3, 3, 2], state => innerConnection.Receive(CreateFrame("ENTER_STATE", state)));
        clock.Advance(1);
        Assert.Equal(expected, string.Join(' ', received));
    }

    [Fact]
    public void The_simulated_server_updates_the_seat_balance_before_the_account_balance()
    {
        using TestClient client = new();
        client.UseUnusualServer(2);
        TablePlayer player = new(client, "maytrang", XocDiaGame.Info, XocDiaGame.Add);
        player.SitDown();
        client.Host.Advance(5);
        long oldBalance = client.Session.chipBalance;
        client.Server.Cashier.Pay(client.Account!, 1_000);
        client.Host.Advance(0.2);
        client.Server.Cashier.Pay(client.Account!, 500);
        client.Host.Advance(0.2);
        Assert.Equal((oldBalance, oldBalance + 1_500), (client.Session.chipBalance, player.Table!.Seats[0].Gold));
        client.Host.Advance(5);
        Assert.Equal(oldBalance + 1_500, client.Session.chipBalance);
    }

    [Fact]
    public void The_simulated_server_always_delivers_refusals()
    {
        Clock clock = new();
        FakeConnection innerConnection = new() { Replies = [CreateFrame("PASS_TURN", 1, 0, 0)] };
        using UnusualServerConnection connection = new(innerConnection, clock, 7, static () => "TLMN");
        int receivedCount = 0;
        connection.Received += _ => receivedCount++;
        connection.Open();
        for (int i = 0; i < 100; i++)
        {
            connection.Send(CreateFrame("PASS_TURN"));
        }

        clock.Advance(1);
        Assert.Equal(100, receivedCount);
    }
}
