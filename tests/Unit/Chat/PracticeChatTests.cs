using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Chat;

public sealed class PracticeChatTests : IDisposable
{
    private readonly PracticeServer server = new(new() { RandomSeed = 1, HashRounds = 1 });
    private readonly List<TestClient> clients = [];

    public void Dispose()
    {
        clients.ForEach(client => client.Dispose());
        server.Dispose();
    }

    /// <summary>A player who writes down what he hears.</summary>
    private sealed class Player(TestClient client) : Component
    {
        public List<string> Heard { get; } = [];
        public List<string> Told => client.Panels.Said;

        public void Go(string path) => client.Link!.Session!.Path = path;

        protected override void OnCreated()
        {
            this.Listen("BROADCAST", note => Heard.Add($"{note.ReadAsciiString()}: {note.ReadString()}"));
            this.Listen("PM.CREATE", note => Heard.Add($"{note.ReadLong()} {note.ReadAsciiString()}: {note.ReadString()}"));
            this.Send(new("PM.SUBS"));
        }

        public void SayAtTable(string text) => Send(new OutgoingRequest("BROADCAST").WriteString(text).WriteAsciiString("").WriteByte(2));
        public void Write(string name, string text) => Send(new OutgoingRequest("PM.CREATE").WriteAsciiString(name).WriteString(text));

        private void Send(OutgoingRequest request)
        {
            this.Send(request, static _ => { });
            client.Host.Advance(0.1);
        }
    }

    private Player Join(string name)
    {
        TestClient client = new(server);
        clients.Add(client);
        client.LogIn(name);
        Player player = new(client);
        client.Host.Show(new("player", Box.FillParent, player));
        return player;
    }

    [Fact]
    public void Players_hear_their_own_table_and_their_own_letters_only()
    {
        (Player one, Player two, Player three) = (Join("motnguoi"), Join("hainguoi"), Join("banguoi"));
        one.SayAtTable("không ở bàn");
        one.Go("Lobby.1.0.4");
        two.Go("Lobby.1.0.4");
        three.Go("Lobby.1.0.5");
        one.SayAtTable("chào");
        two.Write("banguoi", "hi");
        two.Write("khongcoai", "hi");
        clients.ForEach(client => client.Host.Frame());
        Assert.Equal(["motnguoi: chào"], one.Heard);
        Assert.Equal(["motnguoi: chào"], two.Heard);
        Assert.EndsWith("hainguoi: hi", Assert.Single(three.Heard));
        Assert.Equal(["Không tìm thấy người chơi."], two.Told);

        for (int i = 0; i < 5; i++)
        {
            one.SayAtTable($"{i}");
        }

        Assert.Equal(["Bạn nhắn nhanh quá, chờ một chút nhé."], one.Told);
    }

    [Fact]
    public void Nobody_is_alone()
    {
        Player player = Join("motnguoi");
        server.Advance(120);
        clients[0].Host.Frame();
        Assert.InRange(player.Heard.Count, 12, 60);
        Assert.Single(player.Heard, line => char.IsDigit(line[0])); // a welcome
    }

    [Theory]
    [InlineData("Vãi xoài", true)]
    [InlineData("Ù này", true)]
    [InlineData("con mình đang khóc", false)]
    [InlineData("sương mù này dày ghê", false)]
    public void At_a_table_the_house_laughs_at_calls_alone(string text, bool laughs)
    {
        Random random = new(1);
        HashSet<string> answers = [.. Enumerable.Range(0, 50).Select(_ => BotPhrases.GetReply(text, null, random, isAtTable: true))];
        Assert.Equal(laughs, answers.Overlaps(["haha", "vui ghê", "cười hoài luôn"]));
    }
}
