/*
 * Plays the wheel window of a full test client against a server whose answer to a spin is
 * scripted. The constructor logs in, registers that answer and opens the window; a test then sets
 * prizeIndex or refusesSpins before it clicks, because the handler reads these fields when the
 * request arrives. Time is moved by hand with Host.Advance, and the labels of the window are
 * compared with the gold and spins that the server or session holds. The test of the daily renewal
 * builds its own server and client around a calendar that it can set.
 */
using Korval.Games.Wheel;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Wheel;

/// <summary>Tests the window of the lucky wheel with prepared replies of the server.</summary>
public sealed class WheelTests : IDisposable
{
    private const string WindowPath = "Windows/vongquay/window/";

    private readonly TestClient client = TestClient.CreateFullClient();
    private readonly Account player;
    /// <summary>
    /// The default prizeIndex of 0 makes the reply carry true in its bool, so a test that wants the
    /// jackpot leaves the field alone.
    /// </summary>
    private int prizeIndex, spinRequestCount;
    private bool refusesSpins;

    public WheelTests()
    {
        player = client.LogIn();
        client.Server.OnPlayerCommand("SPIN_LUCKY_WHEEL", (session, _) =>
        {
            // Counted before the refusal, so refused requests count too.
            spinRequestCount++;
            if (refusesSpins)
            {
                throw new RefusedException("Hệ thống đang bận.");
            }

            client.Server.Cashier.Pay(player, 50_000); // the new balance arrives before the reply, so the window must delay it
            session.Reply("SPIN_LUCKY_WHEEL", reply => reply.WriteByte(prizeIndex).WriteString("").WriteInt(50_000).WriteBool(prizeIndex == 0).WriteLong(7));
        });
        client.Games.OpenWindow("vongquay");
        Host.Advance(0.5);
    }

    private TestHost Host => client.Host;
    private WheelView Wheel => Host.Find(WindowPath + "wheel").Get<WheelView>();
    private bool IsWindowOpen => Host.Find("Windows/vongquay").Active;
    private bool CanSpin => Host.Find(WindowPath + "spin").Get<Button>().AcceptsInput;

    private string GetText(string path) => Host.Find(WindowPath + path).Get<Label>().Text;

    public void Dispose() => client.Dispose();

    [Fact]
    public void The_wheel_stops_at_the_drawn_prize_before_the_balance_increases()
    {
        // The field itself is the loop variable, so the handler answers with the sector under
        // test. Sector 0 is left out because its reply announces the jackpot.
        for (prizeIndex = 1; prizeIndex < 12; prizeIndex++)
        {
            string balanceBefore = GetText("balance");
            Host.Click(WindowPath + "spin");
            // After 4 seconds the wheel already stands on the prize while the label still shows
            // the old balance, although the gold was paid before the reply.
            Host.Advance(4);
            Assert.Equal((prizeIndex, balanceBefore), (Wheel.PrizeIndex, GetText("balance")));
            Assert.Equal("50K", Host.Find(WindowPath + "wheel/disc/face/names").Children[prizeIndex].Get<Label>().Text); // the amount that was paid, not the usual prize of this sector
            Host.AdvanceUntil(() => CanSpin);
            Host.Advance(2.1);
            Assert.Equal($"{player.Gold:N0}", GetText("balance"));
        }
    }

    [Fact]
    public void The_balance_increases_while_the_jackpot_animation_is_still_running()
    {
        Host.Click(WindowPath + "spin");
        Host.AdvanceUntil(() => Host.Find(WindowPath + "jackpot").Active);
        // While the window is minimised, 20 seconds pass. The balance must catch up in that time,
        // but the animation must still be there when the player comes back, and then end by
        // itself.
        Host.Engine.IsWindowMinimised = true;
        Host.Advance(20);
        Assert.Equal((true, $"{player.Gold:N0}"), (Host.Find(WindowPath + "jackpot").Active, GetText("balance")));
        Host.Engine.IsWindowMinimised = false;
        Host.Advance(1);
        Assert.True(Host.Find(WindowPath + "jackpot").Active);
        Host.AdvanceUntil(() => CanSpin);
    }

    [Fact]
    public void A_double_click_on_the_spin_button_uses_only_one_spin()
    {
        prizeIndex = 5;
        Host.Click(WindowPath + "spin");
        // This click goes to a point on the screen, as a real second click would, and comes before
        // any time has passed.
        Host.ClickAt(TestHost.GetCentre(Host.Find(WindowPath + "spin")));
        Host.Click(WindowPath + "close");
        Host.Advance(1);
        // The close button was pressed during the spin and must have had no effect.
        Assert.True(IsWindowOpen);
        // One of the three spins at the start is used, so 2 remain both here and on the button in
        // the lobby.
        Assert.Equal((1, "LƯỢT QUAY: 2"), (spinRequestCount, GetText("turns")));
        Assert.Equal("QUAY : 2", Host.Find("floating/wheel").Get<Label>("plate/text").Text);
    }

    /// <summary>After a refusal, the client requests the number of remaining spins, because the player may have used spins elsewhere.</summary>
    [Theory]
    [InlineData(3)]
    [InlineData(0)]
    public void A_refused_spin_returns_the_wheel_to_its_last_position(int remainingSpins)
    {
        refusesSpins = true;
        client.Server.OnPlayerCommand("GET_REMAIN_SPIN", (session, _) => session.Reply("GET_REMAIN_SPIN", reply => reply.WriteInt(remainingSpins).WriteInt(0)));
        float angleBefore = Wheel.Angle;
        Host.Click(WindowPath + "spin");
        Host.Advance(1);
        Assert.Equal(angleBefore, Wheel.Angle, 0.01f); // a slightly different angle could show another prize
        // Holds for 0 remaining spins as well: the button is released after a refusal, whatever
        // number the server names.
        Assert.True(CanSpin);
        Assert.Equal(angleBefore, Wheel.Angle, 0.1f);
        Assert.Equal($"LƯỢT QUAY: {remainingSpins}", GetText("turns"));
    }

    /// <summary>
    /// The first test finds the wheel on its prize after 4 seconds, so 3.8 closes the window
    /// shortly before that mark and 4.5 shortly after it.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(0, 4.5)]
    [InlineData(5, 3.8)]
    public void Closing_the_window_during_a_spin_does_not_block_the_next_spin(int drawnPrize, double closeAfterSeconds)
    {
        prizeIndex = drawnPrize;
        Host.Click(WindowPath + "spin");
        Host.Advance(closeAfterSeconds);
        // The node is switched off directly, because the close button does nothing during a spin.
        Host.Find("Windows/vongquay").Active = false;
        Host.Advance(2);
        client.Games.OpenWindow("vongquay");
        Host.Advance(0.5);
        Assert.True(CanSpin);
        Assert.False(Host.Find(WindowPath + "jackpot").Active);
        Assert.Empty(Host.Find(WindowPath + "prizes").Children);
        // The payment must show although the animation that delays it was cut off.
        Assert.Equal($"{player.Gold:N0}", GetText("balance"));
    }

    [Fact]
    public void The_window_shows_the_first_of_several_jackpots_for_the_wheel()
    {
        // After two leading bytes, of which the second counts the games, each game has its name, a
        // number of jackpots and two integers for each. A game with 0 jackpots has no integers,
        // and the reader must still find the next name. The amount shown is the second integer of
        // the first pair of "vongquay".
        client.Connection!.Session!.SendEvent("MINIGAME.POT_CHANGED", static message => message.WriteByte(0).WriteByte(3)
            .WriteString("war").WriteByte(1).WriteInt(100).WriteInt(5)
            .WriteString("daptrung").WriteByte(0)
            .WriteString("vongquay").WriteByte(2).WriteInt(500).WriteInt(98_206_844).WriteInt(10_000).WriteInt(7));
        Host.Advance(1);
        Assert.Equal("98,206,844", GetText("pot/amount"));
    }

    [Fact]
    public void Confirming_a_purchase_twice_buys_the_spins_only_once()
    {
        Host.Click(WindowPath + "package1/buy");
        Host.Advance(0.5);
        Host.PressKey(Key.Enter); // confirms the purchase
        Host.PressKey(Key.Enter);
        // Hiding the window right after the confirmation must not lose the purchase.
        Host.Find("Windows/vongquay").Active = false;
        Host.Advance(1);
        Assert.Equal(Accounts.InitialGold - 41_000, player.Gold);
        // 3 spins at the start and 5 bought. A second purchase would give 13 spins and take 82,000
        // gold.
        Assert.Equal(8, client.Session.luckySpins);
    }

    [Fact]
    public void Two_purchases_in_quick_succession_both_add_spins()
    {
        List<int> bought = [];
        client.Server.OnPlayerCommand("BUY_ITEM", (session, request) =>
        {
            request.ReadAsciiString();
            bought.Add(request.ReadByte());
            // The first request leaves after about 0.5 seconds and is answered at about 2.0, while
            // the second leaves at about 1.2, so both are open at the same time.
            client.Server.Clock.After(1.5, () => session.Reply("BUY_ITEM"));
        });
        foreach (int package in (int[])[0, 1])
        {
            Host.Click(WindowPath + $"package{package}/buy");
            Host.Advance(0.5);
            Host.PressKey(Key.Enter);
            Host.Advance(0.2);
        }

        Host.Advance(3);
        // The reply is empty, so the expected total is the 3 spins from the start plus the numbers
        // read from both requests.
        Assert.Equal((2, 3 + bought.Sum()), (bought.Count, client.Session.luckySpins));
    }

    [Fact]
    public void A_missing_reply_to_a_purchase_shows_a_message()
    {
        // The purchase gets no reply, and only its arrival makes the server answer 8 to
        // GET_REMAIN_SPIN. The label can therefore show 8 only if the client asks again after the
        // purchase.
        client.Server.OnPlayerCommand("BUY_ITEM", (_, _) => client.Server.OnPlayerCommand("GET_REMAIN_SPIN", static (session, _) => session.Reply("GET_REMAIN_SPIN", static reply => reply.WriteInt(8).WriteInt(0))));
        Host.Click(WindowPath + "package0/buy");
        Host.Advance(0.5);
        Host.PressKey(Key.Enter);
        Host.Advance(GameSocket.ReplyTimeoutSeconds + 1);
        Assert.Equal("LƯỢT QUAY: 8", GetText("turns"));
        Assert.Contains(Host.Root.FindAll<Label>(), static label => label.PlainText.StartsWith("Máy chủ chưa trả lời. Hãy xem số Gold", StringComparison.Ordinal));
    }

    /// <summary>
    /// A clock that stands still until a test moves it. Server and client get the same instance, so
    /// the date changes for both at once.
    /// </summary>
    private sealed class TestCalendar : TimeProvider
    {
        public DateTimeOffset Now { get; set; } = new(2026, 8, 15, 12, 0, 0, TimeSpan.Zero);
        public override DateTimeOffset GetUtcNow() => Now;
    }

    [Fact]
    public void The_daily_renewal_of_free_spins_keeps_bought_spins()
    {
        TestCalendar calendar = new();
        using PracticeServer server = new(new() { Time = calendar });
        using TestClient calendarClient = TestClient.CreateFullClient(server, new() { Clock = calendar });
        // This server was created apart from the client, so its time has to be moved along with
        // the client's frames.
        calendarClient.Host.FrameStarting += seconds => server.Advance(seconds);
        calendarClient.LogIn();
        AssertSpinsInLobby(3);
        Send(new OutgoingRequest("BUY_ITEM").WriteAsciiString("WOODEN_WHEEL").WriteByte(5));
        Array.ForEach([1, 2, 3, 4], _ => Send(new("SPIN_LUCKY_WHEEL"))); // the three free spins and a bought one
        // 3 + 5 - 4 leaves 4 bought spins, and the new day adds 3 free ones. The second day
        // changes nothing, because unused free spins are replaced and do not pile up.
        calendar.Now += TimeSpan.FromDays(1);
        AssertSpinsInLobby(3 + 4);
        calendar.Now += TimeSpan.FromDays(1);
        AssertSpinsInLobby(3 + 4);

        // The date also changes while the client is running.
        foreach (bool isOpen in (bool[])[false, true])
        {
            // This uses a free spin: 7 becomes 6, and the next day brings it back to 7. Had a
            // bought spin been used, the renewal would end at 6.
            Send(new("SPIN_LUCKY_WHEEL"));
            calendarClient.Games.OpenWindow("vongquay");
            calendarClient.Host.Advance(1);
            Assert.Equal("LƯỢT QUAY: 6", calendarClient.Host.Find(WindowPath + "turns").Get<Label>().Text);
            // The first pass hides the window before the date changes, the second leaves it open,
            // so the label in the window is checked after the loop.
            calendarClient.Host.Find("Windows/vongquay").Active = isOpen;
            calendar.Now += TimeSpan.FromDays(1);
            calendarClient.Host.Advance(1);
            Assert.Equal("QUAY : 7", calendarClient.Host.Find("floating/wheel").Get<Label>("plate/text").Text);
        }

        Assert.Equal("LƯỢT QUAY: 7", calendarClient.Host.Find(WindowPath + "turns").Get<Label>().Text);

        void Send(OutgoingRequest request)
        {
            // Sends past the window, so no animation has to end before the next request.
            calendarClient.Util.requestSender!.Send(request);
            calendarClient.Host.Advance(0.1);
        }

        void AssertSpinsInLobby(int expectedSpins)
        {
            // Loading the lobby again makes its button show the number anew.
            calendarClient.Host.Engine.Scenes.Load("Lobby");
            calendarClient.Host.Advance(3);
            Assert.Equal($"QUAY : {expectedSpins}", calendarClient.Host.Find("floating/wheel").Get<Label>("plate/text").Text);
        }
    }
}
