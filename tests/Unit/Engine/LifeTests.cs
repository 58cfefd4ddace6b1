/*
 * Runs components, routines, tweens, signals, layouts and scenes inside a TestHost and checks the
 * order of their callbacks and what is left after an error or a destruction. Many tests attach a
 * Recorder to a node, move time on with Frame, Advance or Until, and compare the steps list with
 * an exact sequence. xUnit makes a new instance of the class for each test case, so host and steps
 * start afresh, and Dispose closes the host afterwards. Tests that provoke an error inside a
 * callback first set host.Throws to false and then read host.Faults.
 */
using System.Numerics;
using Korval.Look;
using SkiaSharp;

namespace Korval.Tests.Engine;

public sealed class LifeTests : IDisposable
{
    private readonly TestHost host = new();
    private readonly List<string> steps = [];

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Writes each callback into the list it was given, with its name in front, and opens its two
    /// lifetimes to the tests so that they can hang timers, routines and listeners on them. A test
    /// that does not look at these callbacks passes a new list, which keeps them out of the shared
    /// steps.
    /// </summary>
    private sealed class Recorder(string name, List<string> steps) : Component
    {
        public Lifetime Now => UntilDisabled;
        public Lifetime Always => UntilDestroyed;
        protected override void OnCreated() => steps.Add(name + " created");
        protected override void OnEnable() => steps.Add(name + " enabled");
        protected override void OnStart() => steps.Add(name + " started");
        protected override void OnUpdate(double seconds) => steps.Add(name + " frame");
        protected override void OnDisable() => steps.Add(name + " disabled");
        protected override void OnDestroyed() => steps.Add(name + " destroyed");
    }

    [Fact]
    public void A_component_goes_through_its_steps_in_order_from_parent_to_child_and_back()
    {
        Node child = new("child", Box.FillParent, new Recorder("child", steps));
        Node parent = new("parent", Box.FillParent, new Recorder("parent", steps), child);
        host.Root.Add(parent);
        // The whole subtree is created before the first node is enabled, so an OnEnable can rely
        // on its children having been created.
        Assert.Equal(["parent created", "child created", "parent enabled", "child enabled"], steps);

        steps.Clear();
        host.Frame();
        // OnStart waits for the first frame. The parent has its start and its first update before
        // the child is started.
        Assert.Equal(["parent started", "parent frame", "child started", "child frame"], steps);

        steps.Clear();
        // The frame run while the parent is inactive adds nothing to the list, and switching it on
        // again enables it without a second OnCreated.
        parent.Active = false;
        host.Frame();
        parent.Active = true;
        // Destroying an active node first disables the whole subtree and only then destroys it,
        // each time from the child up to the parent.
        parent.Destroy();
        Assert.Equal(
            ["child disabled", "parent disabled", "parent enabled", "child enabled", "child disabled", "parent disabled", "child destroyed", "parent destroyed"],
            steps);
        Assert.True(child.Destroyed);
        Assert.Throws<InvalidOperationException>(() => child.Host);
    }

    [Fact]
    public void What_a_component_started_ends_with_it_newest_first_and_no_call_comes_later()
    {
        Recorder one = new("one", []), two = new("two", []);
        Node node = new("node", Box.FillParent, one, two);
        host.Show(node);
        // Each source adds its own amount, so the sum tells which of them ran: 1 for a tick of
        // Every, 100 for After and 1000 for the end of the tween.
        int calls = 0;
        one.Now.AtEnd(() => steps.Add("first"));
        one.Now.AtEnd(() => steps.Add("second"));
        one.Now.Every(0.1, () => calls++);
        one.Always.After(0.5, () => calls += 100);
        node.MoveTo(new(100, 0), 0.3).Then(() => calls += 1000);
        // This ends the lifetime Now at once: its AtEnd actions run newest first and its Every
        // stops before the first tick. The lifetime Always and the tween go on.
        node.Active = false;
        Assert.Equal(["second", "first"], steps);

        host.Advance(0.4);
        Assert.Equal(1000, calls); // a tween goes on while its node is hidden
        // At 0.4 seconds the After of 0.5 is still pending. Destroying the node cancels it, so the
        // next second passes its due time without adding 100.
        node.Destroy();
        host.Advance(1);
        Assert.Equal(1000, calls);
        Assert.Equal(0, host.StillHeld);
    }

    [Fact]
    public void A_routine_runs_its_first_step_at_once_and_keeps_to_the_planned_moments()
    {
        Recorder owner = new("owner", []);
        host.Show(new("node", Box.FillParent, owner));
        double end = 0;
        Routine routine = owner.Always.Run(Steps());
        // Run carries the routine to its first yield before it returns, so this holds before any
        // frame has passed.
        Assert.Equal(["begun"], steps);
        host.Until(() => routine.Done);
        // Ten waits of 0.1 must add up to one second with at most one frame on top. If each wait
        // were counted from the frame that resumed the routine, the small delays could add up and
        // push the end beyond this range.
        Assert.InRange(end, 1, 1.0001 + TestHost.FrameTime);
        Assert.Equal(["begun", "cleaned"], steps);

        IEnumerator<Wait> Steps()
        {
            steps.Add("begun");
            try
            {
                for (int i = 0; i < 10; i++)
                {
                    yield return 0.1;
                }

                end = host.Now - TestHost.FrameTime;
            }
            finally
            {
                steps.Add("cleaned");
            }
        }
    }

    [Fact]
    public void Stopping_a_routine_runs_its_finally_blocks_and_those_due_together_keep_their_order()
    {
        Recorder owner = new("owner", []);
        host.Show(new("node", Box.FillParent, owner));
        Routine stopped = owner.Always.Run(Guarded());
        owner.Always.After(0.5, () => steps.Add("a"));
        // This is due 0.0001 seconds before the call above but in the same frame, and there the
        // order of registration counts, so "a" still comes before "b".
        owner.Always.After(0.4999, () => steps.Add("b"));
        // Stopping runs the finally block at once, ahead of the timers, though the wait of 10
        // seconds is not over. The second Stop must do nothing, as "cleaned" is expected once.
        stopped.Stop();
        stopped.Stop();
        host.Advance(1);
        Assert.Equal(["cleaned", "a", "b"], steps);

        IEnumerator<Wait> Guarded()
        {
            try
            {
                yield return 10.0;
                steps.Add("never");
            }
            finally
            {
                steps.Add("cleaned");
            }
        }
    }

    [Fact]
    public void An_error_in_a_finally_block_or_a_task_ends_only_its_own_routine()
    {
        // With Throws off, errors from callbacks are gathered in host.Faults and the test can go
        // on to count them.
        host.Throws = false;
        Recorder owner = new("owner", []);
        host.Show(new("node", Box.FillParent, owner));
        // The routine is stopped from outside during its wait. The error from its finally block is
        // recorded and does not come out of Stop.
        owner.Always.Run(Torn(() => 10.0)).Stop();
        Routine? itself = null;
        // During the first step itself is still null, because Run has not returned yet, so the
        // routine survives it. When resumed, it stops itself from within its own step, and this
        // gives the second "torn".
        itself = owner.Always.Run(Torn(() =>
        {
            itself?.Stop();
            return Wait.NextFrame;
        }));
        owner.Always.Run(Failing());
        owner.Always.After(0.1, () => steps.Add("next"));
        host.Advance(0.2);
        Assert.Equal(["next"], steps);
        Assert.Equal(["torn", "torn", "no answer"], host.Faults.Select(static fault => fault.Message));
        Assert.Equal(0, host.StillHeld);

        // The loop has no exit of its own, so the finally block is reached when the routine is
        // stopped or when wait throws.
        static IEnumerator<Wait> Torn(Func<Wait> wait)
        {
            try
            {
                while (true)
                {
                    yield return wait();
                }
            }
            finally
            {
                throw new InvalidOperationException("torn");
            }
        }

        IEnumerator<Wait> Failing()
        {
            // The task has already failed when it is yielded. Its exception becomes the fault of
            // the routine, and the line after the yield is not reached.
            yield return Task.FromException(new IOException("no answer"));
            steps.Add("never");
        }
    }

    [Fact]
    public void Who_ends_while_a_signal_is_being_raised_hears_it_no_more()
    {
        Signal<int> signal = new();
        Recorder second = new("second", []);
        Node screen = host.Show(new("screen", Box.FillParent, second));
        // Destroying the screen ends second.Always while Raise is still going through the
        // listeners. The second listener must then be skipped, although it was registered when
        // raising began, while the third has no lifetime and is still called.
        signal.Listen(_ => screen.Destroy());
        signal.Listen(second.Always, _ => steps.Add("second"));
        signal.Listen(_ => steps.Add("third"));
        signal.Raise(1);
        Assert.Equal(["third"], steps);
    }

    [Fact]
    public void An_error_ends_only_its_own_step_and_is_logged_with_the_path()
    {
        host.Throws = false;
        Recorder owner = new("owner", []);
        host.Show(new("broken", Box.FillParent, owner));
        owner.Always.After(0.1, () => throw new InvalidOperationException("out of cards"));
        owner.Always.Run(Waiting());
        owner.Always.After(0.1, () => steps.Add("next"));
        host.Engine.Post(() => throw new InvalidOperationException("bad message"));
        host.Engine.Post(() => steps.Add("next message"));
        host.Advance(0.5);
        // Posted messages run before the timers of 0.1 seconds are due, and in both groups the
        // entry after the failing one still runs.
        Assert.Equal(["next message", "next"], steps);
        Assert.Contains(host.Lines, line => line.Level == LogLevel.Error && line.Text.Contains("root/broken: out of cards"));
        // One fault each comes from the timer, the wait condition and the posted message.
        Assert.Equal(3, host.Faults.Count);

        static IEnumerator<Wait> Waiting()
        {
            yield return Wait.Until(() => throw new InvalidOperationException("bad condition"));
        }
    }

    /// <summary>
    /// Throws with a Save left open and an empty clip on the canvas. Unless the state is restored
    /// after the error, the clip would hide whatever is drawn next.
    /// </summary>
    private sealed class Torn : Component
    {
        protected internal override void Draw(Painter painter, SKRect box, float alpha)
        {
            painter.Canvas.Save();
            painter.Canvas.ClipRect(default);
            throw new InvalidOperationException("no paint");
        }
    }

    [Fact]
    public void What_cannot_be_drawn_is_left_out_and_told_once()
    {
        host.Throws = false;
        host.Show(new("torn", Box.FillParent, new Torn()));
        host.Show(new("whole", Box.InParent(0, 0, 10, 10), new ColourFill(SKColors.Red)));
        // The picture is drawn twice so that the single fault at the end proves that the error is
        // not reported for each drawing.
        host.Draw().Dispose();
        using SKBitmap picture = host.Draw();
        Assert.Equal(SKColors.Red, picture.GetPixel(5, 5));
        Assert.Single(host.Faults);
    }

    /// <summary>
    /// Changes the list of siblings while the parent may be going through it, both on enabling and
    /// on disabling. A negative index destroys the node instead of moving it.
    /// </summary>
    private sealed class Restless(int index) : Component
    {
        protected override void OnEnable() => Move();
        protected override void OnDisable() => Move();

        private void Move()
        {
            if (index < 0)
            {
                Node.Destroy();
            }
            else
            {
                Node.Index = index;
            }
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(10)]
    [InlineData(-1)]
    public void Nobody_is_passed_over_when_a_brother_moves_or_ends_as_it_comes_and_goes(int move)
    {
        // The nodes 1 and 3 are restless and 0, 2 and 4 record. Three entries of each kind
        // therefore mean that no recorder was skipped or called twice, whether the others go to
        // the front, past the end or away.
        Node[] children = [.. Enumerable.Range(0, 5).Select(i => new Node($"{i}", Box.FillParent, i % 2 == 1 ? new Restless(move) : new Recorder($"{i}", steps)))];
        Node parent = new("parent", Box.FillParent, children);
        host.Root.Add(parent);
        parent.Active = false;
        Assert.Equal(3, steps.Count(step => step.EndsWith("enabled")));
        Assert.Equal(3, steps.Count(step => step.EndsWith("disabled")));
    }

    private sealed class Crowded : Arranger
    {
        protected internal override void Arrange() => throw new InvalidOperationException("no room");
    }

    /// <summary>
    /// Asks for destruction again while it is already under way, both below its own node and among
    /// its siblings. Node.Parent must still be set when OnDestroyed runs.
    /// </summary>
    private sealed class Clearing : Component
    {
        protected override void OnDestroyed()
        {
            Node.DestroyChildren();
            Node.Parent!.DestroyChildren();
        }
    }

    [Fact]
    public void A_destroyed_node_takes_nothing_more_and_can_be_cleared_at_any_time()
    {
        Node node = host.Show(new("node", Box.FillParent, new Node("a", Box.FillParent, new Clearing(), new Node("b")), new Node("c", Box.FillParent, new Clearing())));
        node.Destroy();
        node.DestroyChildren();
        Assert.Throws<InvalidOperationException>(() => node.Add(new Node("late")));
        Assert.Throws<InvalidOperationException>(() => node.Add(new InputBlocker()));
    }

    [Fact]
    public void A_layout_that_fails_costs_only_itself()
    {
        host.Throws = false;
        Node child = new("child", Box.InParent(50, 50, 20, 20));
        host.Show(new("crowded", Box.FillParent, new Crowded()));
        host.Show(new("row", Box.InParent(0, 0, 100, 100), new StackLayout(), child));
        // The child starts at 50, so 0 shows that the StackLayout did its work although the other
        // arranger threw, which accounts for the one fault.
        Assert.Equal((0, 1), ((int)child.Box.X, host.Faults.Count));
    }

    [Fact]
    public void Tweens_that_end_together_end_in_the_order_of_their_start()
    {
        Node one = host.Show(new("one", Box.InParent(0, 0, 10, 10))), two = host.Show(new("two", Box.InParent(0, 0, 10, 10)));
        two.FadeTo(0, 0.5).Then(() => steps.Add("two"));
        one.FadeTo(0, 0.5).Then(() => steps.Add("one"));
        // The next tween of X on the same node replaces this one, so its Then is not run. The fade
        // of the same node is left alone.
        one.MoveXTo(50, 0.5).Then(() => steps.Add("replaced"));
        one.MoveXTo(80, 0.5).Then(() => steps.Add("one moved"));
        host.Advance(0.6);
        Assert.Equal(["two", "one", "one moved"], steps);
        Assert.Equal(80, one.X);
    }

    [Fact]
    public void Who_moves_one_axis_takes_it_from_who_moves_both()
    {
        Node node = host.Show(new("node", Box.InParent(0, 0, 10, 10)) { Position = default });
        node.MoveTo(new(100, 100), 0.5).Then(() => steps.Add("both"));
        host.Advance(0.1);
        // Only X is taken over. The earlier tween still brings Y to 100 and runs its Then, which
        // gives (-50, 100).
        node.MoveXTo(-50, 0.2);
        host.Advance(1);
        Assert.True(Vector2.Distance(new(-50, 100), node.Position) < 0.001f, $"{node.Position}");
        Assert.Equal(["both"], steps);

        node.MoveXTo(500, 0.5);
        // Here the newer tween takes both axes. If the slower one kept X, the node would end at
        // 500 after this tween had finished.
        node.MoveTo(default, 0.2);
        host.Advance(1);
        Assert.Equal(default, node.Position);
    }

    [Theory]
    [InlineData(1, false, 100, 0.5)]
    [InlineData(2, true, 0, 1)]
    [InlineData(3, true, 100, 1.5)]
    public void Loops_end_where_their_last_round_leads(int loops, bool backAndForth, float end, double seconds)
    {
        Node node = host.Show(new("node", Box.InParent(0, 0, 10, 10)) { X = 0 });
        Tween tween = node.MoveXTo(100, 0.5).With(Ease.Linear, loops: loops, backAndForth: backAndForth);
        // The whole tween lasts loops times 0.5 seconds, and it is checked 0.05 seconds before and
        // after that moment. Two rounds back and forth end at the start, three at the target.
        host.Advance(seconds - 0.05);
        Assert.False(tween.Done);
        host.Advance(0.1);
        Assert.True(tween.Done);
        Assert.Equal(end, node.X);
    }

    [Fact]
    public void A_node_keeps_its_place_on_screen_under_another_parent()
    {
        Node turned = new("turned", Box.InParent(300, 200, 400, 300)) { Rotation = 30, Scale = new(2, 2) };
        Node flat = new("flat", Box.InParent(900, 500, 100, 100));
        Node card = new("card", Box.InParent(50, 60, 80, 120)) { Rotation = 10 };
        host.Root.Add(turned, flat);
        turned.Add(card);
        // A corner away from the node's position is compared, so an error in rotation or scale
        // would show as well as one in the place.
        Vector2 corner = card.ToCanvasPoint(new(80, 120));
        card.MoveInto(flat);
        Vector2 after = card.ToCanvasPoint(new(80, 120));
        Assert.True(Vector2.Distance(corner, after) < 0.01f, $"{corner} became {after}");
        // The new parent is neither turned nor scaled, so the card must take over what the old one
        // gave it: 30 + 10 degrees and a scale of 2.
        Assert.Equal(40, card.Rotation, 3);
        Assert.Equal(2, card.Scale.X, 3);
    }

    [Fact]
    public void Places_on_the_canvas_hold_inside_any_parent_and_scenes_change_after_the_frame()
    {
        Node inner = new("inner", Box.On(700, 300, 50, 40));
        host.Show(new("outer", Box.On(601, 200, 500, 400), inner));
        // The canvas place is turned into one inside the parent: 700 - 601 = 99 and 300 - 200 =
        // 100.
        Assert.Equal(Box.InParent(99, 100, 50, 40), inner.Box);
        // The centre of the box is at 700 + 25 = 725 and 300 + 20 = 320. CanvasPosition counts Y
        // in the opposite direction, hence 960 - 320.
        Assert.Equal(new Vector2(725, 960 - 320), inner.CanvasPosition);

        host.Engine.Scenes.Add("one", () => new("one", Box.FillParent));
        host.Engine.Scenes.Add("two", () => new("two", Box.FillParent, new Recorder("two", steps)));
        host.Engine.Scenes.Load("one");
        // Load only notes the request, and the scene is built and made current during the next
        // frame.
        Assert.Null(host.Engine.Scenes.Current);
        host.Frame();
        Node one = host.Engine.Scenes.Current!;
        host.Engine.Scenes.Load("two");
        host.Frame();
        Assert.True(one.Destroyed);
        // The outer node was shown directly and belongs to no scene, so the change of scenes
        // leaves it and its child alone.
        Assert.False(inner.Destroyed);
        Assert.Equal("two", host.Engine.Scenes.CurrentName);
        Assert.Equal(["two created", "two enabled", "two started", "two frame"], steps); // it is drawn in this frame already
    }
}
