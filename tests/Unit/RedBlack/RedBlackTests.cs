using Korval.Games.RedBlack;
using Korval.Practice;

namespace Korval.Tests.RedBlack;

/// <summary>The red and black eggs; the server answers with what a test wants.</summary>
public sealed class RedBlackTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly BonusSlot slot;
    private readonly Queue<(int Gold, string Colour)> eggs = new();
    private double answersAfter;

    public RedBlackTests()
    {
        slot = new(client, RedBlackGame.Key, RedBlackGame.Add);
        slot.Answer("REDBLACK.START", player =>
        {
            (int gold, string colour) = eggs.Count > 0 ? eggs.Dequeue() : throw new RefusedException("Hệ thống đang bận.");
            client.Server.Clock.After(answersAfter, () => player.Reply("REDBLACK.START", reply => reply.WriteInt(gold).WriteString(colour).WriteBool(false)));
        });
        slot.Answer("REDBLACK.SHOWUP", static player => player.Reply("REDBLACK.SHOWUP", static reply => reply.WriteInt(25_000)));
    }

    private TestHost Host => client.Host;
    private string Total => Host.Find("total/gold").Get<Label>().Text;

    public void Dispose() => client.Dispose();

    [Fact]
    public void Red_eggs_add_up_until_a_black_one_gives_the_slot_its_controls_back()
    {
        eggs.Enqueue((1_234, "RED"));
        eggs.Enqueue((5_678, "RED"));
        eggs.Enqueue((88, "BLACK"));
        slot.Award(bet: 100, times: 2);
        Host.Advance(0.5);
        foreach (int egg in (ReadOnlySpan<int>)[2, 2, 0])
        {
            Host.Click($"egg{egg}/egg");
            Host.Advance(3.2);
        }

        const string Start = "REDBLACK.START 00000064" + "0008" + "0072006500640062006C00610063006B" + "00000002" + "00";
        Assert.Equal([Start + "01", Start + "00", Start + "00"], slot.Heard);
        Assert.Equal("7,000", Total);
        Assert.False(slot.HasControls);
        Host.Advance(5);
        Assert.True(slot.HasControls);

        eggs.Enqueue((0, "BLACK"));
        slot.Award(bet: 100, times: 2); // a second one opens, and begins anew
        Host.Advance(0.5);
        Host.Click("egg1/egg");
        Host.Advance(3.2);
        Assert.Equal(Start + "01", slot.Heard[^1]);
        Assert.Equal("0", Total);
    }

    /// <summary>Who lets the time pass has all eggs opened; who has chosen once goes on choosing.</summary>
    [Theory]
    [InlineData(false, 3)]
    [InlineData(true, 1)]
    [InlineData(true, 1, 2)] // the time ends before the answer comes
    public void Eggs_open_by_themselves_only_for_who_does_not_choose(bool chooses, int opened, double far = 0)
    {
        answersAfter = far;
        eggs.Enqueue((10, "RED"));
        eggs.Enqueue((20, "RED"));
        eggs.Enqueue((0, "BLACK"));
        slot.Award();
        Host.Advance(14);
        if (chooses)
        {
            Host.Click("egg3/egg");
        }

        Host.Advance(0.9);
        Assert.Equal(chooses ? 1 : 0, slot.Heard.Count);
        Host.Advance(8);
        Assert.Equal(opened, slot.Heard.Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void It_waits_while_he_does_not_see_it(bool opensAll)
    {
        eggs.Enqueue((10, "RED"));
        eggs.Enqueue((0, "BLACK"));
        slot.Award();
        Host.Advance(opensAll ? 0.5 : 15.1);
        if (opensAll)
        {
            Host.Click("first/all");
        }

        Assert.Single(slot.Heard);
        Host.Engine.Panes.IsWindowMinimised = true;
        Host.Advance(20);
        Assert.Equal((1, false, false), (slot.Heard.Count, Host.Find("total").Active, Host.Find("open").Active));
        Host.Engine.Panes.IsWindowMinimised = false;
        Host.Until(() => Host.Find("total").Active, limit: 6);
        Host.Advance(4);
        Assert.False(slot.HasControls);
    }

    [Fact]
    public void All_at_once_pays_what_the_server_says_and_opens_nothing_more()
    {
        slot.Award(bet: 100, times: 2, trial: true);
        Host.Advance(13.5);
        Host.Click("first/all");
        Host.Advance(3);
        Assert.Equal(["REDBLACK.SHOWUP 000000020000006401"], slot.Heard);
        Assert.Equal("25,000", Total);
        Host.Advance(3);
        Assert.True(slot.HasControls);
    }

    /// <summary>The server was busy for a moment: what he has still to open is his. One that goes on refusing lets him go.</summary>
    [Theory]
    [InlineData("egg1/egg")]
    [InlineData("first/all")]
    [InlineData(null)]
    public void After_a_refusal_he_can_try_again_and_after_two_he_is_let_go(string? pressed)
    {
        slot.Answer("REDBLACK.SHOWUP", static _ => throw new RefusedException("Hệ thống đang bận."));
        slot.Award();
        Host.Advance(pressed == null ? 15.2 : 0.5);
        if (pressed != null)
        {
            Host.Click(pressed);
        }

        Host.Advance(1);
        Assert.Equal((1, 1, false), (slot.Heard.Count, client.Panels.Said.Count, slot.HasControls));

        eggs.Enqueue((10, "RED"));
        Host.Click("egg2/egg");
        Host.Advance(4);
        Assert.Equal((2, false), (slot.Heard.Count, slot.HasControls));

        foreach (bool isLetGo in (ReadOnlySpan<bool>)[false, true])
        {
            Host.Click("egg3/egg");
            Host.Advance(1);
            Assert.Equal(isLetGo, slot.HasControls);
        }
    }
}
