using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Korval.Common;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Net;

public sealed class ConnectionTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly List<string> results = [];

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    private sealed class Screen : Component;

    private Screen ShowScreen()
    {
        Screen screen = new();
        Host.Show(new("screen", Box.FillParent, screen));
        return screen;
    }

    [Fact]
    public void A_player_can_log_in_again_after_losing_the_connection()
    {
        RequestSender sender = client.Connect();
        sender.Send(new OutgoingRequest("REGISTER_ACCOUNT_EX").WriteAsciiString(AppUtil.PlatformTag).WriteAsciiString("maytrang").WriteAsciiString("matkhau1").WriteAsciiString("0").WriteString("device"), _ => results.Add("registered"));
        Host.AdvanceUntil(() => results.Count == 1);
        Account account = client.LogIn("maytrang");

        client.Session.BalanceChanged.Listen(ShowScreen().UntilDestroyed, results.Add);
        client.Util.requestSender!.AddHandler("BALANCE_CHANGED", ShowScreen().UntilDestroyed, message =>
        {
            message.ReadByte();
            client.Session.UpdateBalance("chip", message.ReadLong());
        });
        client.Server.Cashier.Pay(account, 500);
        Host.Advance(0.1);
        Assert.Equal(Accounts.InitialGold + 500, client.Session.chipBalance);

        client.Util.requestSender.Send(new("XENG.START"), _ => results.Add("never"), onFailed: () => results.Add("refused"));
        Host.Advance(0.1);
        Assert.Equal(["registered", "chip", "refused"], results);
        Assert.Equal(["Sắp ra mắt"], client.Panels.ShownTexts);

        client.BreakConnection();
        Host.Advance(0.1);
        Assert.Equal("disconnected", client.Panels.ShownTexts[^1]);
        Assert.False(client.Util.connectionActive);
        client.Session.ClearSession();
        Assert.Equal(account.Id, client.LogIn("maytrang").Id);
    }

    [Fact]
    public void Replies_reach_the_request_callback_and_events_reach_the_event_handler()
    {
        client.LogIn();
        Screen screen = ShowScreen();
        screen.Listen("PLAYER_PROFILE", _ => results.Add("event"));
        OutgoingRequest CreateProfileRequest() => new OutgoingRequest("PLAYER_PROFILE").WriteLong(client.Session.userId).WriteByte(15).WriteAsciiString("");
        screen.Send(CreateProfileRequest(), reply => results.Add(reply.ReadAsciiString()));
        Host.Advance(0.1);
        client.Util.requestSender!.Send(CreateProfileRequest(), keepCallback: false);
        Host.Advance(0.1);
        Assert.Equal(["maytrang", "event"], results);

        screen.Send(CreateProfileRequest(), _ => results.Add("too late"));
        screen.Node.Destroy();
        Host.Advance(0.1);
        Assert.Equal(2, results.Count);
    }

    [Fact]
    public void An_event_reaches_its_handler_while_a_request_with_the_same_command_is_pending()
    {
        client.LogIn();
        Screen screen = ShowScreen();
        screen.Listen("INVITE", message => results.Add("invited by " + message.ReadAsciiString()));
        screen.Listen("PM.CREATE", message => results.Add($"message {message.ReadLong()}"));
        client.Server.On("INVITE", (session, _) =>
        {
            foreach (string name in (ReadOnlySpan<string>)["havy", ""]) // some players have no name
            {
                session.SendEvent("INVITE", message => message.WriteAsciiString(name).WriteByte(1).WriteShort(7).WriteString("").WriteByte(0).WriteByte(2));
            }

            session.Reply("INVITE");
        });
        client.Server.On("BROADCAST", static (session, _) => session.SendEvent("BROADCAST", static message => message.WriteAsciiString("").WriteString("chào").WriteAsciiString("").WriteByte(2)));
        screen.Listen("BROADCAST", message => results.Add($"said by '{message.ReadAsciiString()}'"));
        client.Server.On("PM.CREATE", (session, _) =>
        {
            session.SendEvent("PM.CREATE", message => message.WriteLong(42).WriteAsciiString("havy").WriteString("chào"));
            session.Reply("PM.CREATE", reply => reply.WriteLong(42).WriteString("chào")); // a reply may have more fields than the client reads
        });
        client.Server.On("SIDE_BET", (session, _) =>
        {
            session.SendEvent("SIDE_BET", static message => message.WriteByte(0).WriteByte(3).WriteShort(5).WriteByte(1));
            session.Reply("SIDE_BET");
        });
        screen.Listen("SIDE_BET", message => results.Add($"taken: {message.ReadByte()} by {message.ReadByte()}"));
        client.Server.On("KICK_PLAYER", (session, _) => session.SendEvent("KICK_PLAYER", message => message.WriteByte(2).WriteString("Bàn đã đóng")));
        screen.Listen("KICK_PLAYER", message => results.Add($"sent away: {message.ReadByte()}"));
        screen.Send(new OutgoingRequest("INVITE").WriteAsciiString("giomua"), _ => results.Add("sent"));
        screen.Send(new OutgoingRequest("PM.CREATE").WriteAsciiString("giomua").WriteString(""), _ => results.Add("written"));
        screen.Send(new("SIDE_BET"), _ => results.Add("offered"));
        screen.Send(new("BROADCAST"), waitMode: 0);
        screen.Send(new OutgoingRequest("KICK_PLAYER").WriteAsciiString("giomua"));
        Host.Advance(0.1);
        Assert.Equal(["invited by havy", "invited by ", "sent", "message 42", "written", "taken: 0 by 3", "offered", "said by ''", "sent away: 2"], results);
        Assert.Empty(client.Panels.ShownTexts);
    }

    [Fact]
    public void Requests_with_the_same_command_each_receive_their_own_reply()
    {
        client.LogIn();
        Screen screen = ShowScreen();
        screen.Listen("INVITE", _ => results.Add("event"));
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
            screen.Send(new OutgoingRequest("INVITE").WriteAsciiString(name), _ => results.Add(name), onFailed: () => results.Add("not " + name));
        }

        Host.Advance(0.5);
        Assert.Equal(["giomua", "not havy", "haiau"], results);
    }

    [Fact]
    public void Delayed_replies_are_matched_to_requests_in_the_order_of_sending()
    {
        client.LogIn();
        Screen screen = ShowScreen();
        List<(Session Session, string Name)> unansweredRequests = [];
        client.Server.On("INVITE", (session, request) => unansweredRequests.Add((session, request.ReadAsciiString())));
        Host.Advance(5); // until the first events after login have arrived
        foreach (string name in (string[])["giomua", "havy"])
        {
            screen.Send(new OutgoingRequest("INVITE").WriteAsciiString(name), _ => results.Add(name), onFailed: () => results.Add("not " + name));
            Host.Advance(9);
        }

        unansweredRequests[0].Session.Reply("INVITE");
        unansweredRequests[1].Session.Refuse("INVITE", "Người chơi không rảnh.");
        Host.Advance(0.1);
        Assert.Equal(["giomua", "not havy"], results);
    }

    [Fact]
    public void The_next_reply_belongs_to_the_newer_request_if_the_older_one_is_overdue()
    {
        client.LogIn();
        Screen screen = ShowScreen();
        client.Server.On("INVITE", static (_, _) => { });
        Session serverSession = client.Connection!.Session!;
        screen.Send(new OutgoingRequest("INVITE").WriteAsciiString("giomua"), _ => results.Add("giomua"));
        Host.Advance(9);
        serverSession.SendEvent("ALERT"); // the server is not just slow
        Host.Advance(0.1);
        screen.Send(new OutgoingRequest("INVITE").WriteAsciiString("havy"), _ => results.Add("havy"));
        serverSession.Reply("INVITE");
        Host.Advance(0.1);
        Assert.Equal(["havy"], results);
    }

    [Fact]
    public void A_request_that_counts_as_granted_still_receives_a_refusal()
    {
        client.LogIn();
        Screen screen = ShowScreen();
        screen.Listen("CHECK", message => results.Add($"checked: {message.ReadByte()}"));
        client.Server.On("CHECK", static (_, _) => { });
        screen.Send(new("CHECK"), _ => results.Add("granted"), waitMode: 0, onFailed: () => results.Add("refused"));
        client.Util.requestSender!.PresumeGranted("CHECK");
        Session serverSession = client.Connection!.Session!;
        serverSession.SendEvent("CHECK", static message => message.WriteByte(0));
        serverSession.Refuse("CHECK", "Chưa đến lượt bạn.");
        Host.Advance(0.1);
        Assert.Equal(["checked: 0", "refused"], results);
    }

    /// <summary>Sending the second request ends the wait for the first, so only the failure callback of the second is called.</summary>
    [Theory]
    [InlineData(false, "Một", "Hai")]
    [InlineData(true)]
    public void A_refusal_is_reported_even_if_the_reply_is_optional(bool hidesErrors, params string[] expectedMessages)
    {
        client.LogIn();
        Screen screen = ShowScreen();
        screen.Listen("BROADCAST", _ => results.Add("event"));
        Session serverSession = client.Connection!.Session!;
        client.Server.On("BROADCAST", static (_, _) => { });
        screen.Send(new("BROADCAST"), waitMode: 0, hidesErrors: hidesErrors, onFailed: () => results.Add("not the first"));
        screen.Send(new("BROADCAST"), waitMode: 0, hidesErrors: hidesErrors, onFailed: () => results.Add("not the second"));
        Host.Advance(0.1);
        serverSession.Refuse("BROADCAST", "Một");
        serverSession.Refuse("BROADCAST", "Hai");
        serverSession.SendEvent("BROADCAST", static message => message.WriteAsciiString("havy").WriteString("chào").WriteAsciiString("").WriteByte(0));
        Host.Advance(0.1);
        Assert.Equal(["not the second", "event"], results);
        Assert.Equal(expectedMessages, client.Panels.ShownTexts);

        screen.Send(new("BROADCAST"), waitMode: 0, hidesErrors: true);
        screen.Send(new("BROADCAST"), waitMode: 0, hidesErrors: true);
        serverSession.Refuse("BROADCAST", "Ba");
        serverSession.Reply("BROADCAST"); // a reply must not reach the event handler
        Host.Advance(0.1);
        Assert.Equal(2, results.Count);
    }

    [Fact]
    public void Late_profile_replies_do_not_overwrite_the_players_current_data()
    {
        Account account = client.LogIn();
        client.Server.OnPlayerCommand("PLAYER_PROFILE", (session, request) =>
        {
            (string name, long gold) = request.ReadLong() == account.Id ? ("maytrang", 500L) : ("havy", 77_000_000L);
            client.Server.Clock.After(1, () => session.Reply("PLAYER_PROFILE", reply => reply.WriteAsciiString(name).WriteString(name)
                .WriteAsciiString("").WriteByte(0).WriteAsciiString("").WriteString("").WriteLong(gold).WriteLong(0).WriteAsciiString("")));
        });
        Screen table = ShowScreen();
        table.SendAndWait(new OutgoingRequest("PLAYER_PROFILE").WriteLong(7).WriteByte(15).WriteAsciiString(""), _ => { });
        table.Node.Destroy();
        Screen lobby = ShowScreen();
        lobby.RequestOwnProfile(() => results.Add($"{client.Session.nickname} {client.Session.chipBalance}"));
        Host.Advance(2.5);

        client.Session.BalanceChanged.Listen(lobby.UntilDestroyed, static _ => { });
        lobby.RequestOwnProfile(() => results.Add($"{client.Session.nickname} {client.Session.chipBalance}"));
        client.Session.UpdateBalance("chip", 900);
        Host.Advance(1.5);
        Assert.Equal(["maytrang 500", "maytrang 900"], results);
    }

    [Fact]
    public void An_invalid_frame_or_a_failing_handler_does_not_affect_later_messages()
    {
        (Host.ThrowsErrors, Host.AllowsInvalidFrames) = (false, true);
        client.LogIn();
        Screen screen = ShowScreen();
        screen.Listen("MOVE", message => results.Add($"move {message.ReadLong()}"));
        screen.Listen("DROP", _ => throw new InvalidOperationException("broken"));
        Session serverSession = client.Connection!.Session!;
        serverSession.SendEvent("MOVE", message => message.WriteInt(1));
        serverSession.SendEvent("DROP");
        serverSession.SendEvent("MOVE", message => message.WriteLong(5));
        Host.Advance(0.1);
        Assert.Equal(["move 5"], results);
        Assert.Single(Host.Errors);
        Assert.True(client.Util.requestSender!.Socket.IsConnected);
    }

    [Fact]
    public void Each_kind_of_connection_error_is_reported_once()
    {
        client.LogIn();
        client.Server.On("EVENT.LIST", (_, _) => { });
        client.Util.requestSender!.Send(new("EVENT.LIST"), _ => { }, onFailed: () => results.Add("lost"));
        client.Server.AcceptsClients = false;
        Host.Advance(GameSocket.SilenceTimeoutSeconds - 1);
        Assert.Equal(["Máy chủ chưa trả lời. Vui lòng thử lại."], client.Panels.ShownTexts);
        client.Panels.ShownTexts.Clear();
        Host.Advance(2);
        Assert.Equal(["disconnected"], client.Panels.ShownTexts);
        Assert.Equal(["lost"], results);

        RequestSender sender = client.Util.InitRequestSender();
        sender.Socket.UntilDestroyed.Run(sender.Socket.Connect(() => results.Add("never")));
        Host.Advance(1);
        Assert.Equal(["disconnected", "disconnected"], client.Panels.ShownTexts);

        sender.Send(new("69C.HISTORY"), onFailed: () => results.Add("unknown"));
        Assert.Equal(["lost", "unknown"], results);
        Assert.Equal("Lỗi không xác định", client.Panels.ShownTexts[^1]);
    }

    [Fact]
    public void A_silent_server_is_detected_even_if_no_request_is_pending()
    {
        client.LogIn();
        ShowScreen().Listen("MOVE", static _ => { });
        client.Connection!.Session!.SendEvent("MOVE"); // the last message from the server
        Host.Advance(GameSocket.SilenceTimeoutSeconds - 1);
        Assert.Empty(client.Panels.ShownTexts);
        Host.Advance(2);
        Assert.Equal(["disconnected"], client.Panels.ShownTexts);
    }

    [Fact]
    public void A_reply_without_a_callback_still_stops_the_connection_timeout()
    {
        client.LogIn();
        client.Server.On("EVENT.LIST", static (session, _) => session.Reply("EVENT.LIST"));
        client.Util.requestSender!.Send(new("EVENT.LIST"), keepCallback: false);
        Host.Advance(0.1);
        Assert.Null(client.Util.requestSender.Socket.SilenceSeconds);
    }

    [Fact]
    public void A_refused_request_for_the_current_room_is_not_repeated()
    {
        client.LogIn();
        int requestCount = 0;
        client.Server.On("GET_CURRENT_PATH", (_, _) =>
        {
            requestCount++;
            throw new RefusedException("NotInRoom");
        });
        client.Server.On("BET", static (_, _) => throw new RefusedException("NotInRoom"));
        client.Util.requestSender!.Send(new("BET"));
        Host.Advance(0.5);
        Assert.Equal(1, requestCount);
    }

    [Fact]
    public void The_wrong_room_error_shows_the_players_current_room()
    {
        client.LogIn();
        client.Server.On("GET_CURRENT_PATH", static (session, _) => session.Reply("GET_CURRENT_PATH", static reply => reply.WriteByte(2)
            .WriteAsciiString("zone").WriteAsciiString("1").WriteString("Tiến Lên").WriteAsciiString("room").WriteAsciiString("0").WriteString("Vườn Sen")));
        client.Server.On("BET", static (_, _) => throw new RefusedException("NotInRoom"));
        client.Util.requestSender!.Send(new("BET"));
        Host.Advance(0.5);
        Assert.Equal(["Bạn không còn ở phòng chơi này.\nBạn đang ở: Tiến Lên, Vườn Sen"], client.Panels.ShownTexts);
    }

    private sealed class LateConnection : IConnection
    {
        public event Action? Opened;
        public event Action<byte[]>? Received;
        public event Action<string>? Closed;

        public void Open() => Opened?.Invoke();
        public void Send(byte[] frame) { }
        public void Dispose() { }

        public void RaiseLateEvents()
        {
            Received?.Invoke([1, 45]);
            Closed?.Invoke("late");
        }
    }

    [Fact]
    public void Events_of_a_closed_connection_are_ignored()
    {
        LateConnection connection = new();
        RequestSender sender = new(Host.Engine, () => connection);
        sender.Socket.ConnectionLost = () => results.Add("lost");
        sender.Socket.UntilDestroyed.Run(sender.Socket.Connect());
        Host.AdvanceUntil(() => sender.Socket.IsConnected);
        sender.Dispose();
        connection.RaiseLateEvents(); // an exception here would end the connection's thread before it has closed the socket
        Host.RunFrame();
        Assert.Empty(results);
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
    public void Server_errors_are_translated_into_messages_for_players(string error, string? expectedMessage, string command = "BET")
    {
        client.LogIn();
        client.Server.On(command, (_, _) => throw new RefusedException(error));
        client.Util.requestSender!.Send(new(command));
        Host.Advance(0.1);
        Assert.Equal(expectedMessage, client.Panels.ShownTexts.SingleOrDefault());
    }

    private static async Task WaitUntil(TestHost host, Func<bool> condition)
    {
        for (int i = 0; i < 1000 && !condition(); i++)
        {
            await Task.Delay(10);
            host.RunFrame();
        }

        Assert.True(condition());
    }

    [Fact]
    public async Task Too_many_unprocessed_frames_close_the_connection()
    {
        using PracticeServer server = new(new() { RandomSeed = 1 });
        await using WebServer web = await WebServer.StartAsync(server);
        server.On("EVENT.LIST", static (session, _) => Array.ForEach(new int[30_000], _ => session.SendEvent("ALERT")));
        using TestHost host = new();
        TaskCompletionSource<string> connectionClosed = new(TaskCreationOptions.RunContinuationsAsynchronously);
        RequestSender sender = new(host.Engine, () =>
        {
            WebSocketConnection connection = new(web.WebSocketAddress);
            connection.Closed += connectionClosed.SetResult;
            return connection;
        });
        sender.Socket.ConnectionLost = () => results.Add("lost");
        sender.Socket.UntilDestroyed.Run(sender.Socket.Connect());
        await WaitUntil(host, () => sender.Socket.IsConnected);
        sender.Send(new("EVENT.LIST"));
        await connectionClosed.Task.WaitAsync(TimeSpan.FromSeconds(20)); // the client runs no frames during this time, so the received frames pile up
        await WaitUntil(host, () => results.Count > 0);
    }

    /// <summary>The server reads nothing until the connection has been closed, so that thirty frames wait in the client's socket.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Queued_frames_are_sent_on_a_normal_close_but_discarded_on_failure(bool isBroken)
    {
        const int FrameCount = 30, FrameLength = 10_000;
        using TcpListener listener = new(IPAddress.Loopback, 0);
        listener.Server.ReceiveBufferSize = 4096;
        listener.Start();
        using WebSocketConnection connection = new(new Uri($"ws://localhost:{((IPEndPoint)listener.LocalEndpoint).Port}"));
        connection.Received += static _ => throw new IOException("broken");
        connection.Closed += _ =>
        {
            connection.Dispose(); // as the client does when a connection has ended
            SpinWait.SpinUntil(static () => false, 50); // gives Dispose time to send waiting frames, which must not happen
        };
        connection.Opened += () => Array.ForEach(new int[FrameCount], _ => connection.Send(new byte[FrameLength]));
        connection.Open();

        using Socket serverSocket = await listener.AcceptSocketAsync();
        byte[] buffer = new byte[64 << 10];
        string handshake = Encoding.ASCII.GetString(buffer, 0, await serverSocket.ReceiveAsync(buffer));
        string key = handshake.Split("Sec-WebSocket-Key: ")[1].Split('\r')[0] + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
        string acceptKey = Convert.ToBase64String(SHA1.HashData(Encoding.ASCII.GetBytes(key)));
        await serverSocket.SendAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: {acceptKey}\r\n\r\n"));
        await Task.Delay(200); // until all frames wait in the socket
        if (isBroken)
        {
            await serverSocket.SendAsync(new byte[] { 0x82, 1, 0 });
        }
        else
        {
            connection.Dispose();
        }

        await connection.Completion;
        int receivedBytes = 0;
        try
        {
            for (int count; (count = await serverSocket.ReceiveAsync(buffer)) > 0;)
            {
                receivedBytes += count;
            }
        }
        catch (SocketException)
        {
            // the connection was reset
        }

        Assert.Equal(!isBroken, receivedBytes >= FrameCount * FrameLength);
    }

    [Fact]
    public async Task The_client_can_connect_and_log_in_over_a_real_socket()
    {
        HttpClient.DefaultProxy = new WebProxy("127.0.0.1:9"); // the practice server must be reachable even if the computer uses a proxy
        using PracticeServer server = new(new() { RandomSeed = 1 });
        await using WebServer web = await WebServer.StartAsync(server);
        using TestHost host = new();
        host.Engine.Add(new SessionData());
        RecordingPanels panels = new();
        host.Engine.Add<IAppPanels>(panels);
        AppUtil util = host.Engine.Add(new AppUtil(host.Engine, new() { CreateConnection = () => new WebSocketConnection(web.WebSocketAddress) }));
        RequestSender sender = util.InitRequestSender();
        Routine connectRoutine = sender.Socket.UntilDestroyed.Run(sender.Socket.Connect());
        await WaitUntil(host, () => connectRoutine.Done);
        Assert.True(sender.Socket.IsConnected);

        bool hasReceivedRequest = false;
        server.On("EVENT.LIST", (_, _) => hasReceivedRequest = true);
        sender.Send(new("EVENT.LIST"));
        sender.Socket.Close(); // waiting frames are sent before the connection closes
        await WaitUntil(host, () => hasReceivedRequest && server.Sessions.Count == 0);
        Assert.False(panels.IsDisconnectPanelShown);

        connectRoutine = sender.Socket.UntilDestroyed.Run(sender.Socket.Connect());
        await WaitUntil(host, () => connectRoutine.Done);
        long id = 0;
        sender.Send(new OutgoingRequest("LOGIN_NOW").WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0).WriteString("device").WriteAsciiString("").WriteString("").WriteString("").WriteString("VN").WriteByte(1), reply => id = reply.ReadLong());
        await WaitUntil(host, () => id != 0);
        await web.DisposeAsync();
        await WaitUntil(host, () => panels.IsDisconnectPanelShown);
    }
}
