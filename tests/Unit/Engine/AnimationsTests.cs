/*
 * Tests AnimationPlayer, which runs animations written as iterators: a yielded Wait holds the
 * steps back until a tween or a time has ended. Switching to another animation must stop the old
 * steps and the tweens they started. Flags choose the animation that plays, and a last test
 * follows the zoom of DropOntoScreen frame by frame.
 */
namespace Korval.Tests.Engine;

public sealed class AnimationsTests : IDisposable
{
    private readonly TestHost host = new();

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Never ends by itself, so it runs until the player stops it. A round takes 1 second; after
    /// 2.25 seconds the head is halfway through its move to 10.
    /// </summary>
    private static IEnumerator<Wait> IdleSteps(Node figure)
    {
        Node head = figure.Find("head")!;
        while (true)
        {
            yield return head.MoveYTo(10, 0.5);
            yield return head.MoveYTo(0, 0.5);
        }
    }

    private static IEnumerator<Wait> WinSteps(Node figure)
    {
        // Not yielded, so the turn runs at the same time as the scaling below.
        figure.RotateBy(360, 0.4);
        yield return figure.ScaleTo(2, 0.4);
        yield return 0.1;
        figure.ScaleTo(1, 5);
        figure.Get<AnimationPlayer>().Play("idle"); // stops this animation and the tween that it has just started
    }

    /// <summary>
    /// "idle" has no flag and plays when no flag is set, while "win" and "sleep" each depend on
    /// their own.
    /// </summary>
    private static Node CreateFigure() => new("figure", Box.InParent(100, 100, 50, 50), new Node("head", Box.InParent(0, 0, 20, 20)) { AnchorMin = new(0, 0), AnchorMax = new(0, 0), Y = 0 },
        new AnimationPlayer().Add("idle", IdleSteps).Add("win", WinSteps, "won").Add("sleep", SleepSteps, "asleep"));

    private static IEnumerator<Wait> SleepSteps(Node figure)
    {
        yield return figure.FadeTo(0.5f, 0.2);
    }

    [Fact]
    public void Playing_an_animation_stops_the_previous_one_and_its_tweens()
    {
        Node figure = host.Show(CreateFigure()), head = figure.Find("head")!;
        AnimationPlayer animations = figure.Get<AnimationPlayer>();
        animations.Play("idle");
        host.Advance(2.25);
        Assert.True(head.Y is > 1 and < 10);

        animations.Play("win");
        // The head must stand still from here on, which shows that the tween of "idle" was stopped
        // along with its steps.
        float stoppedY = head.Y;
        host.Advance(0.2);
        Assert.Equal(stoppedY, head.Y);
        Assert.True(figure.Scale.X > 1);
        host.Advance(0.5);
        Assert.Equal("idle", animations.Current);
        // "win" ended after 0.5 seconds. The scale is still exactly 2 because its tween back to 1
        // was stopped before it could move.
        Assert.Equal(2, figure.Scale.X);
        Assert.NotEqual(stoppedY, head.Y);

        figure.Destroy();
        // Destroying the node while "idle" is running must leave no tween or other owned object
        // behind.
        Assert.Equal(0, host.OwnedObjectAndTweenCount);
        host.Advance(1);
    }

    [Fact]
    public void Setting_or_clearing_a_flag_changes_the_animation()
    {
        AnimationPlayer animations = host.Show(CreateFigure()).Get<AnimationPlayer>();
        animations["asleep"] = true;
        Assert.Equal("sleep", animations.Current);
        // "sleep" keeps playing although "won" is now set too. Clearing "asleep" then lets "win"
        // play, and clearing the last flag leads back to "idle".
        animations["won"] = true;
        Assert.Equal("sleep", animations.Current);
        animations["asleep"] = false;
        Assert.Equal("win", animations.Current);
        animations["won"] = false;
        Assert.Equal("idle", animations.Current);
        Assert.Throws<InvalidOperationException>(() => animations.Play("dance"));
    }

    [Theory]
    [InlineData(5, 0.5)]
    [InlineData(10, 0.8)]
    public void The_drop_animation_shrinks_a_node_smoothly_to_its_normal_size(float startZoom, double seconds)
    {
        Node board = host.Show(new Node("board", Box.InParent(100, 100, 50, 50)));
        bool hasLanded = false;
        board.DropOntoScreen(startZoom, seconds).Then(() => hasLanded = true);
        while (!hasLanded)
        {
            float previousZoom = board.Zoom;
            host.RunFrame();
            // In one frame the zoom may shrink by at most 15 per cent, so there is no visible
            // jump, and grow by at most 10, which leaves room for a small bounce.
            Assert.InRange(board.Zoom / previousZoom, 0.85f, 1.1f);
        }

        Assert.Equal(1, board.Zoom, 4);
    }
}
