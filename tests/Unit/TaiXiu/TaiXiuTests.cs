using Korval.Common;
using Korval.Games.TaiXiu;
using Korval.Look;
using Korval.MiniGames;
using Korval.Net;

namespace Korval.Tests.TaiXiu;

/// <summary>The window against a server that says what the test wants.</summary>
public sealed partial class TaiXiuTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly Weather weather = new();
    private readonly List<string> requests = [];
    private readonly List<(long Gold, int Side)> bets = [];
    private string phase = "bet";
    private int seconds = 40;
    private (long Tai, long Xiu) own;

    public TaiXiuTests()
    {
        client.Road = link => new RoughLink(link, client.Server.Clock, weather);
        client.LogIn();
        client.Server.OnPlayerCommand("TAIXIU.ENTER", (session, _) =>
        {
            requests.Add("enter");
            session.Reply("TAIXIU.ENTER", reply => reply.WriteString(phase).WriteByte(seconds).WriteInt(12).WriteInt(1234).WriteLong(5_000_000_000).WriteLong(70)
                .WriteLong(own.Tai).WriteLong(own.Xiu).WriteByte(3).WriteByte(0).WriteByte(1).WriteByte(1).WriteInt(128_405));
        });
        client.Server.OnPlayerCommand("TAIXIU.EXIT", (session, _) =>
        {
            requests.Add("exit");
            session.Reply("TAIXIU.EXIT");
        });
        client.Server.OnPlayerCommand("TAIXIU.BET", (session, request) =>
        {
            bets.Add((request.ReadLong(), request.ReadByte()));
            client.Server.Clock.After(0.3, () => session.Reply("TAIXIU.BET"));
        });
        Host.Engine.Add(new SoundManager(Host.Engine));
        MiniGameScreens.Add(Host.Engine);
        TaiXiuGame.Add(Host.Engine);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private Node Window => Host.Find("Windows/taixiu/window");
    private string Text(string path) => Window.Find(path) is { } node ? node.Get<Label>().PlainText : throw new InvalidOperationException(path);
    private bool Shown(string path) => Window.Find(path)!.ActiveInTree;

    /// <summary>From now on the server is as far away as the real one.</summary>
    private void MoveAway(int seed = 1)
    {
        Weather far = Weather.Far(seed);
        (weather.Delay, weather.DelayThere) = (far.Delay, far.DelayThere);
    }

    private void Open()
    {
        client.Games.OpenWindow(TaiXiuGame.Info.Id);
        Host.Advance(0.6);
    }

    private void Push(string command, Action<OutgoingRequest> write)
    {
        client.Link!.Session!.Push("TAIXIU." + command, note => write(note.WriteByte(0)));
        Host.Frame();
    }

    private void ShowResult(int side, params int[] dice) =>
        Push("SHOW_RESULT", note => note.WriteByte(dice[0]).WriteByte(dice[1]).WriteByte(dice[2]).WriteByte(side).WriteInt(15));

    private void Bet(string side, string amount)
    {
        Host.Click($"Windows/taixiu/window/{side}/enter");
        Host.Advance(0.3);
        Host.Engine.Input.Type(amount);
        Host.PressKey(Key.Enter);
    }

    [Fact]
    public void Button_and_window_follow_one_round_whoever_is_open()
    {
        DiceRound house = Host.Engine.Get<DiceRound>();
        Host.Engine.Get<ILogin>().LoggedIn.Raise(1);
        Host.Advance(1.5);
        Assert.Equal((40, true), (house.RemainingSecondsAt(Host.Now), house.IsBettingOpen));

        Open();
        Assert.True(house.IsWindowOpen);
        Host.Click("Windows/taixiu/window/close");
        Host.Advance(0.5);
        Assert.Equal(["enter", "enter", "exit", "enter"], requests);
        Push("SELL_GATE", static note => note.WriteByte(5));
        Assert.Equal((5, false, false), (house.RemainingSecondsAt(Host.Now), house.IsBettingOpen, house.IsWindowOpen));
        ShowResult(1, 1, 2, 3);
        Assert.Equal(1, house.WinningSide);
        Push("PREPARE", static note => note.WriteByte(5));
        Assert.Null(house.WinningSide);
    }

    [Fact]
    public void A_newer_message_outlives_the_time_of_the_one_before()
    {
        own = (50_000, 50_000);
        Open();
        Push("SELL_GATE", static note => note.WriteByte(5));
        Push("REFUND", static note => note.WriteLong(30_000).WriteByte(0));
        Host.Advance(3);
        Push("REFUND", static note => note.WriteLong(10_000).WriteByte(1));
        Host.Advance(2);
        Assert.True(Shown("told/note"));
        Host.Advance(2.5);
        Assert.False(Shown("told/note"));
    }

    [Fact]
    public void A_game_that_the_house_has_switched_off_says_so_to_who_opens_it_and_not_to_who_leaves()
    {
        foreach (string command in (string[])["TAIXIU.ENTER", "TAIXIU.EXIT"])
        {
            client.Server.OnPlayerCommand(command, static (_, _) => throw new Korval.Practice.RefusedException("Trò chơi đang đóng."));
        }

        MoveAway();
        Open();
        Host.Advance(2);
        Host.Click("Windows/taixiu/window/close");
        Host.Advance(60);
        Assert.Equal(["Trò chơi đang đóng."], client.Panels.Said);
    }

    [Fact]
    public void A_round_that_begins_at_once_begins_without_old_bets_and_dice()
    {
        own = (50_000, 0);
        Open();
        ShowResult(1, 1, 2, 3);
        Host.Advance(5);
        Push("START", static note => note.WriteByte(50).WriteInt(128_406));
        Host.Advance(1);
        Assert.Equal(("0", false), (Text("tai/own/gold"), Shown("dice")));
    }

    [Theory]
    [InlineData("showResult", 7, "VUI LÒNG CHỜ", false)]
    [InlineData("bet", 10, "ĐẶT CỬA", true)]
    public void Who_comes_late_sees_what_he_can_do_and_how_far_the_round_is(string state, int left, string said, bool canBet)
    {
        (phase, seconds, own) = (state, left, (50_000, 0));
        Open();
        Assert.Equal((said, "50,000", canBet), (Text("clock/phase"), Text("tai/own/gold"), !Window.Find("stakes")!.InputLocked));
        if (canBet)
        {
            Assert.Equal(0.2f, Window.Get<ProgressRing>("clock/ring").RemainingFraction, 0.02f); // of fifty seconds
        }
    }

    [Fact]
    public void Who_comes_before_the_bets_finds_none_whatever_is_told()
    {
        (phase, own) = ("prepare", (50_000, 0));
        Open();
        Assert.Equal(("0", "0", "0"), (Text("tai/own/gold"), Text("tai/pot/gold"), Text("xiu/players")));
    }

    [Theory]
    [InlineData("bet", true)]
    [InlineData("prepare", true)]
    [InlineData("elsewhere", true)]
    [InlineData("sellGate", false)]
    public void Who_wants_to_lift_the_bowl_says_so_before_the_bets_are_closed(string state, bool can)
    {
        phase = state;
        Open();
        Host.Click("molding");
        Host.Click("chip2");
        Assert.Equal((can, state == "bet"), (Host.Engine.Get<TaiXiuRound>().IsManualReveal, Window.Get<Picture>("chip2/chip").Name.EndsWith("selected", StringComparison.Ordinal)));
        Push("PREPARE", static note => note.WriteByte(5));
        ShowResult(0, 6, 3, 5);
        Host.Click("molding");
        Assert.Equal(can, Host.Engine.Get<TaiXiuRound>().IsManualReveal);
    }

    [Fact]
    public void Odd_news_cost_only_themselves()
    {
        Host.OddFrames = true;
        Open();
        ShowResult(2, 7, 0, 3);
        Push("REFUND", static note => note.WriteLong(5).WriteByte(9));
        Push("PREPARE", static _ => { }); // ends before its seconds
        Host.Advance(3);
        Assert.False(Shown("dice"));
        Push("START", static note => note.WriteByte(50).WriteInt(128_406));
        Assert.Equal(("50", "Phiên 128406"), (Text("clock/seconds"), Text("session")));
    }
}
