using Korval.Games.Wheel;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Wheel;

/// <summary>The window of the lucky wheel; the server draws what a test wants.</summary>
public sealed class WheelTests : IDisposable
{
    private const string Window = "Windows/vongquay/window/";

    private readonly TestClient client = TestClient.Whole();
    private readonly Account player;
    private int prize, asked;
    private bool refuses;

    public WheelTests()
    {
        player = client.LogIn();
        client.Server.OnPlayerCommand("SPIN_LUCKY_WHEEL", (session, _) =>
        {
            asked++;
            if (refuses)
            {
                throw new RefusedException("Hệ thống đang bận.");
            }

            client.Server.Pay(player, 50_000); // told at once: the window has to wait by itself
            session.Reply("SPIN_LUCKY_WHEEL", reply => reply.WriteByte(prize).WriteString("").WriteInt(50_000).WriteBool(prize == 0).WriteLong(7));
        });
        client.Games.OpenWindow("vongquay");
        Host.Advance(0.5);
    }

    private TestHost Host => client.Host;
    private WheelView Wheel => Host.Find(Window + "wheel").Get<WheelView>();
    private bool IsOpen => Host.Find("Windows/vongquay").Active;
    private bool MaySpin => Host.Find(Window + "spin").Get<Button>().AcceptsInput;

    private string Text(string path) => Host.Find(Window + path).Get<Label>().Text;

    public void Dispose() => client.Dispose();

    [Fact]
    public void It_rests_on_what_was_drawn_and_then_the_purse_grows()
    {
        for (prize = 1; prize < 12; prize++)
        {
            string before = Text("balance");
            Host.Click(Window + "spin");
            Host.Advance(4);
            Assert.Equal((prize, before), (Wheel.PrizeIndex, Text("balance")));
            Assert.Equal("50K", Host.Find(Window + "wheel/disc/face/names").Children[prize].Get<Label>().Text); // what it pays, not what is painted there
            Host.Until(() => MaySpin);
            Host.Advance(2.1);
            Assert.Equal($"{player.Gold:N0}", Text("balance"));
        }
    }

    [Fact]
    public void The_jackpot_waits_for_who_looks_away_and_his_purse_does_not()
    {
        Host.Click(Window + "spin");
        Host.Until(() => Host.Find(Window + "jackpot").Active);
        Host.Engine.Panes.IsWindowMinimised = true;
        Host.Advance(20);
        Assert.Equal((true, $"{player.Gold:N0}"), (Host.Find(Window + "jackpot").Active, Text("balance")));
        Host.Engine.Panes.IsWindowMinimised = false;
        Host.Advance(1);
        Assert.True(Host.Find(Window + "jackpot").Active);
        Host.Until(() => MaySpin);
    }

    [Fact]
    public void A_double_press_spends_one_turn_and_the_window_stays_until_the_prize_has_landed()
    {
        prize = 5;
        Host.Click(Window + "spin");
        Host.ClickAt(TestHost.MiddleOf(Host.Find(Window + "spin")));
        Host.Click(Window + "close");
        Host.Advance(1);
        Assert.True(IsOpen);
        Assert.Equal((1, "LƯỢT QUAY: 2"), (asked, Text("turns")));
        Assert.Equal("QUAY : 2", Host.Find("floating/wheel").Get<Label>("plate/text").Text);
    }

    /// <summary>He may have used turns elsewhere: a refusal brings the number that the server knows.</summary>
    [Theory]
    [InlineData(3)]
    [InlineData(0)]
    public void Refused_it_stands_as_before_and_can_be_turned_again(int left)
    {
        refuses = true;
        client.Server.OnPlayerCommand("GET_REMAIN_SPIN", (session, _) => session.Reply("GET_REMAIN_SPIN", reply => reply.WriteInt(left).WriteInt(0)));
        float stood = Wheel.Angle;
        Host.Click(Window + "spin");
        Host.Advance(1);
        Assert.Equal(stood, Wheel.Angle, 0.01f); // a little further it would show another prize
        Assert.True(MaySpin);
        Assert.Equal(stood, Wheel.Angle, 0.1f);
        Assert.Equal($"LƯỢT QUAY: {left}", Text("turns"));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(0, 4.5)]
    [InlineData(5, 3.8)]
    public void Hidden_in_mid_turn_it_opens_as_if_nothing_had_been(int drawn, double after)
    {
        prize = drawn;
        Host.Click(Window + "spin");
        Host.Advance(after);
        Host.Find("Windows/vongquay").Active = false;
        Host.Advance(2);
        client.Games.OpenWindow("vongquay");
        Host.Advance(0.5);
        Assert.True(MaySpin);
        Assert.False(Host.Find(Window + "jackpot").Active);
        Assert.Empty(Host.Find(Window + "prizes").Children);
        Assert.Equal($"{player.Gold:N0}", Text("balance"));
    }

    [Fact]
    public void The_jackpot_is_the_first_one_that_the_news_name_for_the_wheel()
    {
        client.Link!.Session!.Push("MINIGAME.POT_CHANGED", static note => note.WriteByte(0).WriteByte(3)
            .WriteString("war").WriteByte(1).WriteInt(100).WriteInt(5)
            .WriteString("daptrung").WriteByte(0)
            .WriteString("vongquay").WriteByte(2).WriteInt(500).WriteInt(98_206_844).WriteInt(10_000).WriteInt(7));
        Host.Advance(1);
        Assert.Equal("98,206,844", Text("pot/amount"));
    }

    [Fact]
    public void Further_turns_are_bought_once_even_if_the_window_closes()
    {
        Host.Click(Window + "package1/buy");
        Host.Advance(0.5);
        Host.PressKey(Key.Enter); // yes
        Host.PressKey(Key.Enter);
        Host.Find("Windows/vongquay").Active = false;
        Host.Advance(1);
        Assert.Equal(Accounts.InitialGold - 41_000, player.Gold);
        Assert.Equal(8, client.Session.luckySpins);
    }

    [Fact]
    public void A_second_purchase_before_the_answer_to_the_first_counts_too()
    {
        List<int> bought = [];
        client.Server.OnPlayerCommand("BUY_ITEM", (session, request) =>
        {
            request.ReadAsciiString();
            bought.Add(request.ReadByte());
            client.Server.Clock.After(1.5, () => session.Reply("BUY_ITEM"));
        });
        foreach (int package in (int[])[0, 1])
        {
            Host.Click(Window + $"package{package}/buy");
            Host.Advance(0.5);
            Host.PressKey(Key.Enter);
            Host.Advance(0.2);
        }

        Host.Advance(3);
        Assert.Equal((2, 3 + bought.Sum()), (bought.Count, client.Session.luckySpins));
    }

    [Fact]
    public void Who_never_hears_of_his_purchase_is_told_so_and_sees_the_turns_that_he_has_paid_for()
    {
        client.Server.OnPlayerCommand("BUY_ITEM", (_, _) => client.Server.OnPlayerCommand("GET_REMAIN_SPIN", static (session, _) => session.Reply("GET_REMAIN_SPIN", static reply => reply.WriteInt(8).WriteInt(0))));
        Host.Click(Window + "package0/buy");
        Host.Advance(0.5);
        Host.PressKey(Key.Enter);
        Host.Advance(GameSocket.ReplyTimeoutSeconds + 1);
        Assert.Equal("LƯỢT QUAY: 8", Text("turns"));
        Assert.Contains(Host.Root.FindAll<Label>(), static label => label.PlainText.StartsWith("Máy chủ chưa trả lời. Hãy xem số Gold", StringComparison.Ordinal));
    }

    private sealed class Calendar : TimeProvider
    {
        public DateTimeOffset Now { get; set; } = new(2026, 8, 15, 12, 0, 0, TimeSpan.Zero);
        public override DateTimeOffset GetUtcNow() => Now;
    }

    [Fact]
    public void Each_day_brings_its_free_turns_and_bought_ones_stay()
    {
        Calendar calendar = new();
        using PracticeServer server = new(new() { Time = calendar });
        using TestClient guest = TestClient.Whole(server, new() { Clock = calendar });
        guest.Host.FrameBegins += seconds => server.Advance(seconds);
        guest.LogIn();
        ShowsInLobby(3);
        Send(new OutgoingRequest("BUY_ITEM").WriteAsciiString("WOODEN_WHEEL").WriteByte(5));
        Array.ForEach([1, 2, 3, 4], _ => Send(new("SPIN_LUCKY_WHEEL"))); // one of them is bought
        calendar.Now += TimeSpan.FromDays(1);
        ShowsInLobby(3 + 4);
        calendar.Now += TimeSpan.FromDays(1);
        ShowsInLobby(3 + 4);

        // He stays up late.
        foreach (bool isOpen in (bool[])[false, true])
        {
            Send(new("SPIN_LUCKY_WHEEL"));
            guest.Games.OpenWindow("vongquay");
            guest.Host.Advance(1);
            Assert.Equal("LƯỢT QUAY: 6", guest.Host.Find(Window + "turns").Get<Label>().Text);
            guest.Host.Find("Windows/vongquay").Active = isOpen;
            calendar.Now += TimeSpan.FromDays(1);
            guest.Host.Advance(1);
            Assert.Equal("QUAY : 7", guest.Host.Find("floating/wheel").Get<Label>("plate/text").Text);
        }

        Assert.Equal("LƯỢT QUAY: 7", guest.Host.Find(Window + "turns").Get<Label>().Text);

        void Send(OutgoingRequest request)
        {
            guest.Util.requestSender!.Send(request);
            guest.Host.Advance(0.1);
        }

        void ShowsInLobby(int turns)
        {
            guest.Host.Engine.Scenes.Load("Lobby");
            guest.Host.Advance(3);
            Assert.Equal($"QUAY : {turns}", guest.Host.Find("floating/wheel").Get<Label>("plate/text").Text);
        }
    }
}
