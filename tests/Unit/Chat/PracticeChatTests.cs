/*
 * Runs several clients against one PracticeServer to check who receives table messages, private
 * messages and the chatter of bots. LogInPlayer gives each client a Player component, which
 * subscribes to the two message types and records them as text lines. Server and clients advance
 * separately, so a test must run a frame on a client before it reads what others sent to it. The
 * last test calls BotPhrases directly and needs no login.
 */
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Chat;

public sealed class PracticeChatTests : IDisposable
{
    /// <summary>
    /// The fixed seed keeps the bots' random choices repeatable, which the message count in the bot
    /// test depends on.
    /// </summary>
    private readonly PracticeServer server = new(new() { RandomSeed = 1, PasswordHashRounds = 1 });
    private readonly List<TestClient> clients = [];

    public void Dispose()
    {
        // Clients go first, while the server they are connected to still exists.
        clients.ForEach(client => client.Dispose());
        server.Dispose();
    }

    /// <summary>A player who records all messages that they receive.</summary>
    private sealed class Player(TestClient client) : Component
    {
        public List<string> ReceivedMessages { get; } = [];
        public List<string> ErrorMessages => client.Panels.ShownTexts;

        /// <summary>
        /// Sets the location directly in the session, so no table has to be opened. The client must
        /// be logged in, or Connection or Session may be null.
        /// </summary>
        public void MoveToTable(string path) => client.Connection!.Session!.LocationPath = path;

        protected override void OnCreated()
        {
            // The reads must follow the order of the fields in the message. A table line starts
            // with the sender, a private line with a number.
            this.Listen("BROADCAST", message => ReceivedMessages.Add($"{message.ReadAsciiString()}: {message.ReadString()}"));
            this.Listen("PM.CREATE", message => ReceivedMessages.Add($"{message.ReadLong()} {message.ReadAsciiString()}: {message.ReadString()}"));
            this.Send(new("PM.SUBS"));
        }

        public void SendToTable(string text) => Send(new OutgoingRequest("BROADCAST").WriteString(text).WriteAsciiString("").WriteByte(2));
        public void SendPrivateMessage(string name, string text) => Send(new OutgoingRequest("PM.CREATE").WriteAsciiString(name).WriteString(text));

        /// <summary>
        /// The one-argument calls in this class, including the subscription in OnCreated, come here
        /// and advance only the sender's own host.
        /// </summary>
        private void Send(OutgoingRequest request)
        {
            this.Send(request, static _ => { });
            client.Host.Advance(0.1);
        }
    }

    private Player LogInPlayer(string name)
    {
        TestClient client = new(server);
        // Added before the login, so that Dispose also reaches a client whose login throws.
        clients.Add(client);
        client.LogIn(name);
        Player player = new(client);
        client.Host.Show(new("player", Box.FillParent, player));
        return player;
    }

    [Fact]
    public void Players_receive_no_messages_meant_for_other_players()
    {
        (Player first, Player second, Player third) = (LogInPlayer("motnguoi"), LogInPlayer("hainguoi"), LogInPlayer("banguoi"));
        // Sent before the player has a table, so it must reach nobody, not even its sender.
        first.SendToTable("không ở bàn");
        first.MoveToTable("Lobby.1.0.4");
        second.MoveToTable("Lobby.1.0.4");
        third.MoveToTable("Lobby.1.0.5");
        first.SendToTable("chào");
        second.SendPrivateMessage("banguoi", "hi");
        second.SendPrivateMessage("khongcoai", "hi");
        // Recipients' hosts have not moved since the messages were sent, so each needs a frame to
        // process them.
        clients.ForEach(client => client.Host.RunFrame());
        Assert.Equal(["motnguoi: chào"], first.ReceivedMessages);
        Assert.Equal(["motnguoi: chào"], second.ReceivedMessages);
        Assert.EndsWith("hainguoi: hi", Assert.Single(third.ReceivedMessages));
        Assert.Equal(["Không tìm thấy người chơi."], second.ErrorMessages);

        for (int i = 0; i < 5; i++)
        {
            first.SendToTable($"{i}");
        }

        Assert.Equal(["Bạn nhắn nhanh quá, chờ một chút nhé."], first.ErrorMessages);
    }

    [Fact]
    public void A_single_player_receives_messages_from_bots()
    {
        Player player = LogInPlayer("motnguoi");
        server.Advance(120);
        clients[0].Host.RunFrame();
        Assert.InRange(player.ReceivedMessages.Count, 12, 60);
        // Table lines begin with a sender's name, so a leading digit singles out private lines as
        // long as no bot's name starts with one.
        Assert.Single(player.ReceivedMessages, line => char.IsDigit(line[0])); // the private welcome message begins with a number
    }

    [Theory]
    [InlineData("Vãi xoài", true)]
    [InlineData("Ù này", true)]
    [InlineData("con mình đang khóc", false)]
    [InlineData("sương mù này dày ghê", false)]
    public void Bots_at_a_table_laugh_only_at_exclamations(string text, bool shouldLaugh)
    {
        Random random = new(1);
        // Fifty draws give a random laugh ample chance to appear. "sương mù này" contains the
        // letters of "ù này" inside another word and must still get no laugh.
        HashSet<string> replies = [.. Enumerable.Range(0, 50).Select(_ => BotPhrases.GetReply(text, null, random, isAtTable: true))];
        Assert.Equal(shouldLaugh, replies.Overlaps(["haha", "vui ghê", "cười hoài luôn"]));
    }
}
