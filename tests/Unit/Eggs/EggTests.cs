using Korval.Practice;

namespace Korval.Tests.Eggs;

/// <summary>The window of egg breaking; the server answers with what a test wants.</summary>
public sealed class EggTests : IDisposable
{
    private const string Window = "Windows/daptrung/window/";

    private readonly TestClient client = TestClient.Whole();
    private readonly List<int> stakes = [];
    private readonly Account player;
    private (int Gold, bool Jackpot)[] list = [(100, false), (200, false), (300, false), (400, false), (500, false), (9_000_000, true)];
    private bool refuses, jackpot;

    public EggTests()
    {
        player = client.LogIn();
        client.Server.OnPlayerCommand("EGGY.START", (session, request) =>
        {
            stakes.Add(request.ReadInt());
            if (refuses)
            {
                throw new RefusedException("Hệ thống đang bận.");
            }

            client.Server.Pay(player, 777);
            session.Reply("EGGY.START", reply => reply.WriteInt(777).WriteBool(jackpot).WriteList(list, static (row, prize) => row.WriteInt(prize.Gold).WriteBool(prize.Jackpot)).WriteLong(0).WriteByte(0));
        });
        client.Games.OpenWindow("daptrung");
        Host.Advance(0.5);
    }

    private TestHost Host => client.Host;
    private string[] Sums => [.. Enumerable.Range(0, 5).Select(egg => Host.Find($"{Window}egg{egg}")).Select(static egg => egg.Find("plate")!.Active ? egg.Get<Label>("own").Text : egg.Get<Label>("sum").Text)];
    private string Balance => Host.Find(Window + "balance/amount").Get<Label>().Text;

    public void Dispose() => client.Dispose();

    [Fact]
    public void Three_quick_taps_break_one_egg_for_the_second_stake()
    {
        for (int egg = 1; egg < 4; egg++)
        {
            Host.Click($"{Window}egg{egg}/shell");
        }

        Host.Advance(0.5);
        Assert.Equal("2,000,000", Balance); // nothing may tell it before the egg does
        Assert.False(Host.Find(Window + "history button").Get<Button>().Usable);
        Host.Advance(2.8);
        Assert.Equal([500], stakes);
        Assert.Equal("+777", Sums[1]);
        Assert.Equal(4, Sums.Where(static (_, egg) => egg != 1).Distinct().Count());
        Assert.Equal($"{player.Gold:N0}", Balance);
        Host.Advance(1);
        Assert.Equal(["?", "?", "?", "?", "?"], Sums);
    }

    [Theory]
    [InlineData(0.08)]
    [InlineData(0.35)]
    public void A_double_press_on_an_open_egg_brings_new_ones_and_breaks_none(double pause)
    {
        System.Numerics.Vector2 egg = TestHost.MiddleOf(Host.Find(Window + "egg1/shell"));
        Host.ClickAt(egg);
        Host.Advance(2.5);
        Host.ClickAt(egg);
        Host.Advance(pause);
        Host.ClickAt(egg);
        Host.Advance(1);
        Assert.Equal((1, "?"), (stakes.Count, Sums[1]));
        Host.ClickAt(egg);
        Host.Advance(0.5);
        Assert.Equal([500, 500], stakes);
    }

    [Fact]
    public void Broken_eggs_wait_for_who_looks_away()
    {
        Host.Click(Window + "egg1/shell");
        Host.Advance(0.5);
        Host.Engine.Panes.IsWindowMinimised = true;
        Host.Advance(20);
        Host.Engine.Panes.IsWindowMinimised = false;
        Host.Advance(2);
        Assert.Equal("+777", Sums[1]);
        Host.Advance(1);
        Assert.Equal("?", Sums[1]);
    }

    [Fact]
    public void What_is_answered_late_does_not_change_the_stake_that_he_has_chosen()
    {
        Host.Click(Window + "bets/tab3");
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        client.Server.OnPlayerCommand("EGGY.GET_INFO", (session, _) => client.Server.Clock.After(5, () => session.Reply("EGGY.GET_INFO", static reply => reply
            .WriteList([100, 500, 1000, 5000], static (row, stake) => row.WriteString($"{stake}").WriteInt(stake)).WriteInt(0).WriteByte(0))));
        client.Games.OpenWindow("daptrung");
        Host.Advance(0.5);
        Host.Click(Window + "egg1/shell"); // each opening begins with the second one
        Host.Advance(4);
        Host.Click(Window + "bets/tab2");
        Host.Advance(3);
        Host.Click(Window + "egg1/shell");
        Host.Advance(0.5);
        Assert.Equal([500, 1000], stakes);
    }

    [Theory]
    [InlineData(4)]
    [InlineData(1)]
    [InlineData(0)]
    public void A_short_list_of_prizes_fills_all_eggs_all_the_same(int prizes)
    {
        list = list[..prizes];
        Host.Click(Window + "egg4/shell");
        Host.Advance(3.2);
        Assert.Equal("+777", Sums[4]);
        Assert.DoesNotContain("?", Sums);
    }

    [Fact]
    public void There_is_one_jackpot_which_waits_for_who_looks_away_and_his_purse_does_not()
    {
        jackpot = true;
        Host.Click(Window + "egg0/shell");
        Host.Advance(3.3);
        Assert.True(Host.Find(Window + "win").Active);
        Assert.DoesNotContain("9,000,000", Sums);
        Host.Engine.Panes.IsWindowMinimised = true;
        Host.Advance(10);
        Assert.Equal((true, $"{player.Gold:N0}"), (Host.Find(Window + "win").Active, Balance));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Refused_or_hidden_in_mid_stroke_the_eggs_are_whole_again(bool refused)
    {
        refuses = refused;
        Host.Click(Window + "egg2/shell");
        Host.Advance(1.4);
        if (!refused)
        {
            Host.Find("Windows/daptrung").Active = false;
            Host.Advance(0.5);
            client.Games.OpenWindow("daptrung");
            Host.Advance(0.5);
        }

        Assert.Equal(["?", "?", "?", "?", "?"], Sums);
        Assert.All(Enumerable.Range(0, 5), egg => Assert.DoesNotContain("crack", Host.Find($"{Window}egg{egg}/shell").Get<Picture>("picture").Name));
        refuses = false;
        Host.PressKey(Key.Escape); // the message box, if there is one
        client.Games.OpenWindow("daptrung");
        Host.Advance(0.5);
        Host.Click(Window + "egg2/shell");
        Host.Advance(0.5);
        Assert.Equal(2, stakes.Count);
    }
}
