using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Korval.Common;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Net;

public sealed class LinkTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly List<string> steps = [];

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    private sealed class Screen : Component;

    private Screen Show()
    {
        Screen screen = new();
        Host.Show(new("screen", Box.FillParent, screen));
        return screen;
    }

    [Fact]
    public void A_player_registers_logs_in_is_paid_is_refused_loses_the_link_and_comes_back()
    {
        RequestSender sender = client.Connect();
        sender.Send(new OutgoingRequest("REGISTER_ACCOUNT_EX").WriteAsciiString(AppUtil.PlatformTag).WriteAsciiString("maytrang").WriteAsciiString("matkhau1").WriteAsciiString("0").WriteString("device"), _ => steps.Add("registered"));
        Host.Until(() => steps.Count == 1);
        Account account = client.LogIn("maytrang");

        client.Session.BalanceChanged.Listen(Show().UntilDestroyed, steps.Add);
        client.Util.requestSender!.AddHandler("BALANCE_CHANGED", Show().UntilDestroyed, note =>
        {
            note.ReadByte();
            client.Session.UpdateBalance("chip", note.ReadLong());
        });
        client.Server.Pay(account, 500);
        Host.Advance(0.1);
        Assert.Equal(Accounts.InitialGold + 500, client.Session.chipBalance);

        client.Util.requestSender.Send(new("XENG.START"), _ => steps.Add("never"), onFailed: () => steps.Add("refused"));
        Host.Advance(0.1);
        Assert.Equal(["registered", "chip", "refused"], steps);
        Assert.Equal(["Sắp ra mắt"], client.Panels.Said);

        client.Cut();
        Host.Advance(0.1);
        Assert.Equal("disconnected", client.Panels.Said[^1]);
        Assert.False(client.Util.connectionActive);
        client.Session.ClearSession();
        Assert.Equal(account.Id, client.LogIn("maytrang").Id);
    }

    [Fact]
    public void A_reply_goes_to_its_caller_once_and_an_event_to_its_handler()
    {
        client.LogIn();
        Screen screen = Show();
        screen.Listen("PLAYER_PROFILE", _ => steps.Add("event"));
        OutgoingRequest Ask() => new OutgoingRequest("PLAYER_PROFILE").WriteLong(client.Session.userId).WriteByte(15).WriteAsciiString("");
        screen.Send(Ask(), reply => steps.Add(reply.ReadAsciiString()));
        Host.Advance(0.1);
        screen.Send(Ask(), keepCallback: false);
        Host.Advance(0.1);
        Assert.Equal(["maytrang", "event"], steps);

        screen.Send(Ask(), _ => steps.Add("too late"));
        screen.Node.Destroy();
        Host.Advance(0.1);
        Assert.Equal(2, steps.Count);
    }

    [Fact]
    public void An_event_that_shares_its_name_with_an_awaited_reply_reaches_its_handler()
    {
        client.LogIn();
        Screen screen = Show();
        screen.Listen("INVITE", note => steps.Add("invited by " + note.ReadAsciiString()));
        screen.Listen("PM.CREATE", note => steps.Add($"message {note.ReadLong()}"));
        client.Server.On("INVITE", (session, _) =>
        {
            foreach (string name in (ReadOnlySpan<string>)["havy", ""]) // not every player has one
            {
                session.Push("INVITE", note => note.WriteAsciiString(name).WriteByte(1).WriteShort(7).WriteString("").WriteByte(0).WriteByte(2));
            }

            session.Reply("INVITE");
        });
        client.Server.On("BROADCAST", static (session, _) => session.Push("BROADCAST", static note => note.WriteAsciiString("").WriteString("chào").WriteAsciiString("").WriteByte(2)));
        screen.Listen("BROADCAST", note => steps.Add($"said by '{note.ReadAsciiString()}'"));
        client.Server.On("PM.CREATE", (session, _) =>
        {
            session.Push("PM.CREATE", note => note.WriteLong(42).WriteAsciiString("havy").WriteString("chào"));
            session.Reply("PM.CREATE", reply => reply.WriteLong(42).WriteString("chào")); // it may tell more than is read
        });
        client.Server.On("SIDE_BET", (session, _) =>
        {
            session.Push("SIDE_BET", static note => note.WriteByte(0).WriteByte(3).WriteShort(5).WriteByte(1));
            session.Reply("SIDE_BET");
        });
        screen.Listen("SIDE_BET", note => steps.Add($"taken: {note.ReadByte()} by {note.ReadByte()}"));
        client.Server.On("KICK_PLAYER", (session, _) => session.Push("KICK_PLAYER", note => note.WriteByte(2).WriteString("Bàn đã đóng")));
        screen.Listen("KICK_PLAYER", note => steps.Add($"sent away: {note.ReadByte()}"));
        screen.Send(new OutgoingRequest("INVITE").WriteAsciiString("giomua"), _ => steps.Add("sent"));
        screen.Send(new OutgoingRequest("PM.CREATE").WriteAsciiString("giomua").WriteString(""), _ => steps.Add("written"));
        screen.Send(new("SIDE_BET"), _ => steps.Add("offered"));
        screen.Send(new("BROADCAST"), waitMode: 0);
        screen.Send(new OutgoingRequest("KICK_PLAYER").WriteAsciiString("giomua"));
        Host.Advance(0.1);
        Assert.Equal(["invited by havy", "invited by ", "sent", "message 42", "written", "taken: 0 by 3", "offered", "said by ''", "sent away: 2"], steps);
        Assert.Empty(client.Panels.Said);
    }

    [Fact]
    public void Two_requests_of_one_command_each_get_their_own_answer()
    {
        client.LogIn();
        Screen screen = Show();
        screen.Listen("INVITE", _ => steps.Add("event"));
        client.Server.On("INVITE", (session, request) =>
        {
            string name = request.ReadAsciiString();
            client.Server.Clock.After(0.3, () =>
            {
                if (name == "havy")
                {
                    session.Refuse("INVITE", "Người chơi không rảnh.");
                }
                else
                {
                    session.Reply("INVITE");
                }
            });
        });
        foreach (string name in (string[])["giomua", "havy", "haiau"])
        {
            screen.Send(new OutgoingRequest("INVITE").WriteAsciiString(name), _ => steps.Add(name), onFailed: () => steps.Add("not " + name));
        }

        Host.Advance(0.5);
        Assert.Equal(["giomua", "not havy", "haiau"], steps);
    }

    [Fact]
    public void After_a_stall_the_answers_still_come_in_the_order_of_their_requests()
    {
        client.LogIn();
        Screen screen = Show();
        List<(Session Session, string Name)> held = [];
        client.Server.On("INVITE", (session, request) => held.Add((session, request.ReadAsciiString())));
        Host.Advance(5); // the news of the first moments are there
        foreach (string name in (string[])["giomua", "havy"])
        {
            screen.Send(new OutgoingRequest("INVITE").WriteAsciiString(name), _ => steps.Add(name), onFailed: () => steps.Add("not " + name));
            Host.Advance(9);
        }

        held[0].Session.Reply("INVITE");
        held[1].Session.Refuse("INVITE", "Người chơi không rảnh.");
        Host.Advance(0.1);
        Assert.Equal(["giomua", "not havy"], steps);
    }

    /// <summary>Nobody waits for the first one when the second has gone.</summary>
    [Theory]
    [InlineData(false, "Một", "Hai")]
    [InlineData(true)]
    public void Each_refusal_is_told_though_the_answers_could_have_been_left_out(bool quiet, params string[] told)
    {
        client.LogIn();
        Screen screen = Show();
        screen.Listen("BROADCAST", _ => steps.Add("event"));
        Session server = client.Link!.Session!;
        client.Server.On("BROADCAST", static (_, _) => { });
        screen.Send(new("BROADCAST"), waitMode: 0, hidesErrors: quiet, onFailed: () => steps.Add("not the first"));
        screen.Send(new("BROADCAST"), waitMode: 0, hidesErrors: quiet, onFailed: () => steps.Add("not the second"));
        Host.Advance(0.1);
        server.Refuse("BROADCAST", "Một");
        server.Refuse("BROADCAST", "Hai");
        server.Push("BROADCAST", static note => note.WriteAsciiString("havy").WriteString("chào").WriteAsciiString("").WriteByte(0));
        Host.Advance(0.1);
        Assert.Equal(["not the second", "event"], steps);
        Assert.Equal(told, client.Panels.Said);

        screen.Send(new("BROADCAST"), waitMode: 0, hidesErrors: true);
        screen.Send(new("BROADCAST"), waitMode: 0, hidesErrors: true);
        server.Refuse("BROADCAST", "Ba");
        server.Reply("BROADCAST"); // no event
        Host.Advance(0.1);
        Assert.Equal(2, steps.Count);
    }

    [Fact]
    public void The_own_profile_is_neither_that_of_another_nor_older_than_the_balance()
    {
        Account account = client.LogIn();
        client.Server.OnPlayerCommand("PLAYER_PROFILE", (session, request) =>
        {
            (string name, long gold) = request.ReadLong() == account.Id ? ("maytrang", 500L) : ("havy", 77_000_000L);
            client.Server.Clock.After(1, () => session.Reply("PLAYER_PROFILE", reply => reply.WriteAsciiString(name).WriteString(name)
                .WriteAsciiString("").WriteByte(0).WriteAsciiString("").WriteString("").WriteLong(gold).WriteLong(0).WriteAsciiString("")));
        });
        Screen table = Show();
        table.SendAndWait(new OutgoingRequest("PLAYER_PROFILE").WriteLong(7).WriteByte(15).WriteAsciiString(""), _ => { });
        table.Node.Destroy();
        Screen lobby = Show();
        lobby.RequestOwnProfile(() => steps.Add($"{client.Session.nickname} {client.Session.chipBalance}"));
        Host.Advance(2.5);

        client.Session.BalanceChanged.Listen(lobby.UntilDestroyed, static _ => { });
        lobby.RequestOwnProfile(() => steps.Add($"{client.Session.nickname} {client.Session.chipBalance}"));
        client.Session.UpdateBalance("chip", 900);
        Host.Advance(1.5);
        Assert.Equal(["maytrang 500", "maytrang 900"], steps);
    }

    [Fact]
    public void One_bad_frame_or_handler_costs_only_itself()
    {
        (Host.Throws, Host.OddFrames) = (false, true);
        client.LogIn();
        Screen screen = Show();
        screen.Listen("MOVE", note => steps.Add($"move {note.ReadLong()}"));
        screen.Listen("DROP", _ => throw new InvalidOperationException("broken"));
        Session server = client.Link!.Session!;
        server.Push("MOVE", note => note.WriteInt(1));
        server.Push("DROP");
        server.Push("MOVE", note => note.WriteLong(5));
        Host.Advance(0.1);
        Assert.Equal(["move 5"], steps);
        Assert.Single(Host.Faults);
        Assert.True(client.Util.requestSender!.Socket.IsConnected);
    }

    [Fact]
    public void Silence_a_closed_door_and_an_unknown_command_are_told_once()
    {
        client.LogIn();
        client.Server.On("EVENT.LIST", (_, _) => { });
        client.Util.requestSender!.Send(new("EVENT.LIST"), _ => { }, onFailed: () => steps.Add("lost"));
        client.Server.AcceptsClients = false;
        Host.Advance(GameSocket.SilenceTimeoutSeconds - 1);
        Assert.Equal(["Máy chủ chưa trả lời. Vui lòng thử lại."], client.Panels.Said);
        client.Panels.Said.Clear();
        Host.Advance(2);
        Assert.Equal(["disconnected"], client.Panels.Said);
        Assert.Equal(["lost"], steps);

        RequestSender sender = client.Util.InitRequestSender();
        sender.Socket.UntilDestroyed.Run(sender.Socket.Connect(() => steps.Add("never")));
        Host.Advance(1);
        Assert.Equal(["disconnected", "disconnected"], client.Panels.Said);

        sender.Send(new("69C.HISTORY"), onFailed: () => steps.Add("unknown"));
        Assert.Equal(["lost", "unknown"], steps);
        Assert.Equal("Lỗi không xác định", client.Panels.Said[^1]);
    }

    [Fact]
    public void Who_only_looks_on_learns_of_a_dead_link()
    {
        client.LogIn();
        Show().Listen("MOVE", static _ => { });
        client.Link!.Session!.Push("MOVE"); // the last that comes
        Host.Advance(GameSocket.SilenceTimeoutSeconds - 1);
        Assert.Empty(client.Panels.Said);
        Host.Advance(2);
        Assert.Equal(["disconnected"], client.Panels.Said);
    }

    [Fact]
    public void An_answer_that_nobody_reads_ends_the_wait_for_it()
    {
        client.LogIn();
        client.Server.On("EVENT.LIST", static (session, _) => session.Reply("EVENT.LIST"));
        client.Util.requestSender!.Send(new("EVENT.LIST"), keepCallback: false);
        Host.Advance(0.1);
        Assert.True(client.Util.requestSender.Socket.CurrMessTime < 0);
    }

    [Fact]
    public void A_player_who_is_nowhere_is_asked_for_his_place_once()
    {
        client.LogIn();
        int asked = 0;
        client.Server.On("GET_CURRENT_PATH", (_, _) =>
        {
            asked++;
            throw new RefusedException("NotInRoom");
        });
        client.Server.On("BET", static (_, _) => throw new RefusedException("NotInRoom"));
        client.Util.requestSender!.Send(new("BET"));
        Host.Advance(0.5);
        Assert.Equal(1, asked);
    }

    [Fact]
    public void A_player_who_is_elsewhere_reads_where()
    {
        client.LogIn();
        client.Server.On("GET_CURRENT_PATH", static (session, _) => session.Reply("GET_CURRENT_PATH", static reply => reply.WriteByte(2)
            .WriteAsciiString("zone").WriteAsciiString("1").WriteString("Tiến Lên").WriteAsciiString("room").WriteAsciiString("0").WriteString("Vườn Sen")));
        client.Server.On("BET", static (_, _) => throw new RefusedException("NotInRoom"));
        client.Util.requestSender!.Send(new("BET"));
        Host.Advance(0.5);
        Assert.Equal(["Bạn không còn ở phòng chơi này.\nBạn đang ở: Tiến Lên, Vườn Sen"], client.Panels.Said);
    }

    private sealed class LateLink : IConnection
    {
        public event Action? Opened;
        public event Action<byte[]>? Received;
        public event Action<string>? Closed;

        public void Open() => Opened?.Invoke();
        public void Send(byte[] frame) { }
        public void Dispose() { }

        public void Speak()
        {
            Received?.Invoke([1, 45]);
            Closed?.Invoke("late");
        }
    }

    [Fact]
    public void What_a_link_says_after_its_end_disturbs_nobody()
    {
        LateLink link = new();
        RequestSender sender = new(Host.Engine, () => link);
        sender.Socket.ConnectionLost = () => steps.Add("lost");
        sender.Socket.UntilDestroyed.Run(sender.Socket.Connect());
        Host.Until(() => sender.Socket.IsConnected);
        sender.Dispose();
        link.Speak(); // an error here would end the link's thread before it has let go of its socket
        Host.Frame();
        Assert.Empty(steps);
    }

    [Theory]
    [InlineData("NoAnswer", "Máy chủ chưa trả lời. Hãy xem số Gold và lịch sử trước khi thử lại.")]
    [InlineData("NoAnswer", "Máy chủ chưa trả lời. Vui lòng thử lại.", "TAIXIU.ENTER")]
    [InlineData("<b></b> ", "Máy chủ không thực hiện được yêu cầu này.")]
    [InlineData("NotEnoughAmount", "Bạn không đủ Gold.")]
    [InlineData("NoSpinAvailable", "Số lượt quay của bạn đã hết.")]
    [InlineData("<color=red>Không đủ tiền cược, không đủ</color>", "Không đủ tiền cược, không đủ")]
    [InlineData("Bạn không được vào chơi do không đủ Gold", "not enough: Bạn không được vào chơi do không đủ Gold")]
    [InlineData("Người chơi chưa đăng nhập vào game", "Gửi lời mời thành công")]
    [InlineData("Bàn đã bị đóng bởi chủ bàn", null)]
    [InlineData("Bạn không ở bàn chơi", null)]
    [InlineData("<b>Lỗi lạ</b>", "Lỗi lạ")]
    public void Each_refusal_has_its_words(string error, string? told, string command = "BET")
    {
        client.LogIn();
        client.Server.On(command, (_, _) => throw new RefusedException(error));
        client.Util.requestSender!.Send(new(command));
        Host.Advance(0.1);
        Assert.Equal(told, client.Panels.Said.SingleOrDefault());
    }

    private static async Task Until(TestHost host, Func<bool> condition)
    {
        for (int i = 0; i < 1000 && !condition(); i++)
        {
            await Task.Delay(10);
            host.Frame();
        }

        Assert.True(condition());
    }

    [Fact]
    public async Task A_server_that_sends_without_end_loses_its_client()
    {
        using PracticeServer server = new(new() { RandomSeed = 1 });
        await using WebServer web = await WebServer.StartAsync(server);
        server.On("EVENT.LIST", static (session, _) => Array.ForEach(new int[30_000], _ => session.Push("ALERT")));
        using TestHost host = new();
        TaskCompletionSource<string> closed = new(TaskCreationOptions.RunContinuationsAsynchronously);
        RequestSender sender = new(host.Engine, () =>
        {
            WebSocketConnection link = new(web.GameAddress);
            link.Closed += closed.SetResult;
            return link;
        });
        sender.Socket.ConnectionLost = () => steps.Add("lost");
        sender.Socket.UntilDestroyed.Run(sender.Socket.Connect());
        await Until(host, () => sender.Socket.IsConnected);
        sender.Send(new("EVENT.LIST"));
        await closed.Task.WaitAsync(TimeSpan.FromSeconds(20)); // the window stands still meanwhile
        await Until(host, () => steps.Count > 0);
    }

    /// <summary>The network takes nothing while thirty frames wait in the socket.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task What_waits_is_lost_with_a_broken_link_but_arrives_before_a_goodbye(bool breaks)
    {
        const int Frames = 30, Length = 10_000;
        using TcpListener server = new(IPAddress.Loopback, 0);
        server.Server.ReceiveBufferSize = 4096;
        server.Start();
        using WebSocketConnection link = new(new Uri($"ws://localhost:{((IPEndPoint)server.LocalEndpoint).Port}"));
        link.Received += static _ => throw new IOException("broken");
        link.Closed += _ =>
        {
            link.Dispose(); // as whoever hears of it does
            SpinWait.SpinUntil(static () => false, 50); // its goodbye is under way
        };
        link.Opened += () => Array.ForEach(new int[Frames], _ => link.Send(new byte[Length]));
        link.Open();

        using Socket line = await server.AcceptSocketAsync();
        byte[] part = new byte[64 << 10];
        string asked = Encoding.ASCII.GetString(part, 0, await line.ReceiveAsync(part));
        string key = asked.Split("Sec-WebSocket-Key: ")[1].Split('\r')[0] + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
        string answer = Convert.ToBase64String(SHA1.HashData(Encoding.ASCII.GetBytes(key)));
        await line.SendAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: {answer}\r\n\r\n"));
        await Task.Delay(200); // by now all of it waits in the socket
        if (breaks)
        {
            await line.SendAsync(new byte[] { 0x82, 1, 0 });
        }
        else
        {
            link.Dispose();
        }

        await link.Completion;
        int arrived = 0;
        try
        {
            for (int read; (read = await line.ReceiveAsync(part)) > 0;)
            {
                arrived += read;
            }
        }
        catch (SocketException)
        {
            // It was cut off.
        }

        Assert.Equal(!breaks, arrived >= Frames * Length);
    }

    [Fact]
    public async Task The_same_bytes_travel_over_a_real_socket()
    {
        HttpClient.DefaultProxy = new WebProxy("127.0.0.1:9"); // many offices have one, and the practice server does not lie behind it
        using PracticeServer server = new(new() { RandomSeed = 1 });
        await using WebServer web = await WebServer.StartAsync(server);
        using TestHost host = new();
        host.Engine.Add(new SessionData());
        SpokenPanels panels = new();
        host.Engine.Add<IAppPanels>(panels);
        AppUtil util = host.Engine.Add(new AppUtil(host.Engine, new() { CreateConnection = () => new WebSocketConnection(web.GameAddress) }));
        RequestSender sender = util.InitRequestSender();
        Routine connecting = sender.Socket.UntilDestroyed.Run(sender.Socket.Connect());
        await Until(host, () => connecting.Done);
        Assert.True(sender.Socket.IsConnected);

        bool heard = false;
        server.On("EVENT.LIST", (_, _) => heard = true);
        sender.Send(new("EVENT.LIST"));
        sender.Socket.Close(); // what waits is sent before the goodbye
        await Until(host, () => heard && server.Sessions.Count == 0);
        Assert.False(panels.Disconnected);

        connecting = sender.Socket.UntilDestroyed.Run(sender.Socket.Connect());
        await Until(host, () => connecting.Done);
        long id = 0;
        sender.Send(new OutgoingRequest("LOGIN_NOW").WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0).WriteString("device").WriteAsciiString("").WriteString("").WriteString("").WriteString("VN").WriteByte(1), reply => id = reply.ReadLong());
        await Until(host, () => id != 0);
        await web.DisposeAsync();
        await Until(host, () => panels.Disconnected);
    }
}
