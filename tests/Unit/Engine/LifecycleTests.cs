/*
 * Tests how nodes and their components are created, enabled, updated and destroyed by the engine,
 * and how timers, routines, tweens, signals, layouts and scenes behave along the way. A test
 * builds a small tree in the TestHost, lets time pass with RunFrame, Advance or AdvanceUntil, and
 * then checks the events list, a counter or the state of a node. The host and the list belong to
 * one test case, because xUnit creates the class anew for each. Where a callback is meant to fail,
 * host.ThrowsErrors is switched off beforehand and the errors are read from host.Errors.
 */
using System.Numerics;
using Korval.Look;
using SkiaSharp;

namespace Korval.Tests.Engine;

public sealed class LifecycleTests : IDisposable
{
    private readonly TestHost host = new();
    private readonly List<string> events = [];

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Adds a line to the given list for each callback, and makes its two lifetimes public so that
    /// a test can attach work to them from outside. The list is passed in because a nested class
    /// has no access to the fields of the test instance; a separate list hides callbacks that a
    /// test does not check.
    /// </summary>
    private sealed class CallbackRecorder(string name, List<string> events) : Component
    {
        public Lifetime EnabledLifetime => UntilDisabled;
        public Lifetime NodeLifetime => UntilDestroyed;
        protected override void OnCreated() => events.Add(name + " created");
        protected override void OnEnable() => events.Add(name + " enabled");
        protected override void OnStart() => events.Add(name + " started");
        protected override void OnUpdate(double seconds) => events.Add(name + " frame");
        protected override void OnDisable() => events.Add(name + " disabled");
        protected override void OnDestroyed() => events.Add(name + " destroyed");
    }

    [Fact]
    public void Parents_are_enabled_before_their_children_and_disabled_after_them()
    {
        Node child = new("child", Box.FillParent, new CallbackRecorder("child", events));
        Node parent = new("parent", Box.FillParent, new CallbackRecorder("parent", events), child);
        host.Root.Add(parent);
        // Creation is finished for parent and child before either is enabled.
        Assert.Equal(["parent created", "child created", "parent enabled", "child enabled"], events);

        events.Clear();
        host.RunFrame();
        // Nothing is started when a node is added; that happens in its first frame, directly
        // before its first update. The parent completes both steps before the child begins.
        Assert.Equal(["parent started", "parent frame", "child started", "child frame"], events);

        events.Clear();
        // Disabling goes from the child to the parent and enabling goes the other way. The frame
        // in between leaves no entry, because inactive components are not updated.
        parent.Active = false;
        host.RunFrame();
        parent.Active = true;
        // The node is active again at this point, so destruction begins with another round of
        // OnDisable before any OnDestroyed.
        parent.Destroy();
        Assert.Equal(
            ["child disabled", "parent disabled", "parent enabled", "child enabled", "child disabled", "parent disabled", "child destroyed", "parent destroyed"],
            events);
        Assert.True(child.Destroyed);
        // A destroyed node no longer has a host, and asking for it throws instead of returning
        // null.
        Assert.Throws<InvalidOperationException>(() => child.Host);
    }

    [Fact]
    public void Timers_end_when_their_component_is_disabled_or_destroyed()
    {
        CallbackRecorder one = new("one", []), two = new("two", []);
        Node node = new("node", Box.FillParent, one, two);
        host.Show(node);
        // The amounts 1, 100 and 1000 keep the three sources apart in a single number.
        int callCount = 0;
        one.EnabledLifetime.AtEnd(() => events.Add("first"));
        one.EnabledLifetime.AtEnd(() => events.Add("second"));
        one.EnabledLifetime.Every(0.1, () => callCount++);
        one.NodeLifetime.After(0.5, () => callCount += 100);
        node.MoveTo(new(100, 0), 0.3).Then(() => callCount += 1000);
        // Ends EnabledLifetime immediately, without waiting for a frame. The repeated call is
        // dropped before its first tick, and the AtEnd actions run in reverse order of their
        // registration.
        node.Active = false;
        Assert.Equal(["second", "first"], events);

        // After 0.4 seconds the tween of 0.3 has finished and added 1000, while the call planned
        // for 0.5 is still waiting on NodeLifetime.
        host.Advance(0.4);
        Assert.Equal(1000, callCount); // tweens continue while their node is inactive
        // Destruction ends NodeLifetime, so the waiting call is dropped and the count stays at
        // 1000 even when its time has passed.
        node.Destroy();
        host.Advance(1);
        Assert.Equal(1000, callCount);
        // Ended timers, listeners and tweens must also be released by the host; a count above 0
        // would mean that something is kept after its owner is gone.
        Assert.Equal(0, host.OwnedObjectAndTweenCount);
    }

    [Fact]
    public void Ten_waits_of_a_tenth_of_a_second_take_one_second()
    {
        CallbackRecorder owner = new("owner", []);
        host.Show(new("node", Box.FillParent, owner));
        double endTime = 0;
        Routine routine = owner.NodeLifetime.Run(Steps());
        // The first step runs inside Run itself, before the host has advanced.
        Assert.Equal(["begun"], events);
        host.AdvanceUntil(() => routine.Done);
        // The upper limit allows one frame and a little rounding for all ten waits together. A
        // delay of part of a frame in each wait would add up over the loop, so each wait has to
        // continue from the planned time of the one before.
        Assert.InRange(endTime, 1, 1.0001 + TestHost.FrameSeconds);
        Assert.Equal(["begun", "cleaned"], events);

        IEnumerator<Wait> Steps()
        {
            events.Add("begun");
            try
            {
                for (int i = 0; i < 10; i++)
                {
                    yield return 0.1;
                }

                endTime = host.Now - TestHost.FrameSeconds;
            }
            finally
            {
                // This also runs when the routine comes to its normal end, so "cleaned" follows
                // without a call to Stop.
                events.Add("cleaned");
            }
        }
    }

    [Fact]
    public void Stopping_a_routine_runs_its_finally_block_once()
    {
        CallbackRecorder owner = new("owner", []);
        host.Show(new("node", Box.FillParent, owner));
        Routine stoppedRoutine = owner.NodeLifetime.Run(StepsWithFinally());
        // Calls that are due in the same frame run in the order in which they were started.
        owner.NodeLifetime.After(0.5, () => events.Add("a"));
        // Although this call is due 0.0001 seconds earlier than "a", both times fall into one
        // frame, so "b" is expected second.
        owner.NodeLifetime.After(0.4999, () => events.Add("b"));
        // The finally block runs during this call, long before the wait of 10 seconds is over.
        // Stopping once more has no effect, otherwise "cleaned" would appear twice.
        stoppedRoutine.Stop();
        stoppedRoutine.Stop();
        host.Advance(1);
        Assert.Equal(["cleaned", "a", "b"], events);

        IEnumerator<Wait> StepsWithFinally()
        {
            try
            {
                yield return 10.0;
                events.Add("never");
            }
            finally
            {
                events.Add("cleaned");
            }
        }
    }

    [Fact]
    public void An_error_in_a_finally_block_or_task_ends_only_its_own_routine()
    {
        // Errors are now collected in host.Errors, so several can be provoked in one test.
        host.ThrowsErrors = false;
        CallbackRecorder owner = new("owner", []);
        host.Show(new("node", Box.FillParent, owner));
        // Stop is called while the routine waits, and the exception thrown by the finally block is
        // recorded without reaching this test.
        owner.NodeLifetime.Run(ThrowInFinally(() => 10.0)).Stop();
        Routine? selfStoppingRoutine = null;
        // The variable is null in the first step, which runs before Run returns, and the ?. skips
        // the call. In the next step the routine stops itself while it is running, and its finally
        // block must still run and report once.
        selfStoppingRoutine = owner.NodeLifetime.Run(ThrowInFinally(() =>
        {
            selfStoppingRoutine?.Stop();
            return Wait.NextFrame;
        }));
        owner.NodeLifetime.Run(WaitForFailingTask());
        owner.NodeLifetime.After(0.1, () => events.Add("next"));
        host.Advance(0.2);
        Assert.Equal(["next"], events);
        // The order is that of the failures: the routine stopped from outside, the one that
        // stopped itself, and the one whose task failed.
        Assert.Equal(["torn", "torn", "no answer"], host.Errors.Select(static fault => fault.Message));
        Assert.Equal(0, host.OwnedObjectAndTweenCount);

        static IEnumerator<Wait> ThrowInFinally(Func<Wait> wait)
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

        IEnumerator<Wait> WaitForFailingTask()
        {
            // Yielding a task waits for it. As this one has failed, its exception ends the routine
            // and "never" is not added.
            yield return Task.FromException(new IOException("no answer"));
            events.Add("never");
        }
    }

    [Fact]
    public void A_listener_destroyed_by_an_earlier_listener_is_not_called()
    {
        Signal<int> signal = new();
        CallbackRecorder second = new("second", []);
        Node screen = host.Show(new("screen", Box.FillParent, second));
        // The screen owns the second component, so this ends the lifetime of the next listener in
        // the middle of Raise. That listener must be passed over, and the third, which is bound to
        // no lifetime, must still be called.
        signal.Listen(_ => screen.Destroy());
        signal.Listen(second.NodeLifetime, _ => events.Add("second"));
        signal.Listen(_ => events.Add("third"));
        signal.Raise(1);
        Assert.Equal(["third"], events);
    }

    [Fact]
    public void A_failing_call_is_logged_and_does_not_stop_other_calls()
    {
        host.ThrowsErrors = false;
        CallbackRecorder owner = new("owner", []);
        host.Show(new("broken", Box.FillParent, owner));
        owner.NodeLifetime.After(0.1, () => throw new InvalidOperationException("out of cards"));
        // The condition throws when it is checked, which ends this routine but leaves the timers
        // before and after it untouched.
        owner.NodeLifetime.Run(WaitForFailingCondition());
        owner.NodeLifetime.After(0.1, () => events.Add("next"));
        host.Engine.Post(() => throw new InvalidOperationException("bad message"));
        host.Engine.Post(() => events.Add("next message"));
        host.Advance(0.5);
        // The message was posted without a delay and so comes before the timer of 0.1 seconds.
        // Both were registered after a failing call of their own kind.
        Assert.Equal(["next message", "next"], events);
        // The log names the node by its path from the root, followed by the message of the
        // exception.
        Assert.Contains(host.LogLines, line => line.Level == LogLevel.Error && line.Text.Contains("root/broken: out of cards"));
        Assert.Equal(3, host.Errors.Count);

        static IEnumerator<Wait> WaitForFailingCondition()
        {
            yield return Wait.Until(() => throw new InvalidOperationException("bad condition"));
        }
    }

    /// <summary>
    /// Leaves a saved state and an empty clip behind when it throws. Later nodes can be seen only
    /// if the canvas is restored after the error.
    /// </summary>
    private sealed class FailingDrawing : Component
    {
        protected internal override void Draw(Painter painter, SKRect box, float alpha)
        {
            painter.Canvas.Save();
            painter.Canvas.ClipRect(default);
            throw new InvalidOperationException("no paint");
        }
    }

    [Fact]
    public void A_drawing_error_is_reported_once_and_does_not_affect_other_nodes()
    {
        host.ThrowsErrors = false;
        host.Show(new("torn", Box.FillParent, new FailingDrawing()));
        host.Show(new("whole", Box.InParent(0, 0, 10, 10), new ColourFill(SKColors.Red)));
        // The first picture is thrown away. The second drawing shows that the failed component
        // does not add another error, while the red node behind it in the order is still painted.
        host.Draw().Dispose();
        using SKBitmap picture = host.Draw();
        Assert.Equal(SKColors.Red, picture.GetPixel(5, 5));
        Assert.Single(host.Errors);
    }

    /// <summary>
    /// Moves or destroys its own node from inside the callbacks, and so changes the children of the
    /// parent during activation and deactivation. An index below 0 stands for destruction.
    /// </summary>
    private sealed class SelfMovingComponent(int index) : Component
    {
        protected override void OnEnable() => MoveOrDestroyNode();
        protected override void OnDisable() => MoveOrDestroyNode();

        private void MoveOrDestroyNode()
        {
            if (index < 0)
            {
                Node.Destroy();
            }
            else
            {
                Node.SiblingIndex = index;
            }
        }
    }

    /// <summary>
    /// The values send a node to the front, to a place beyond the five children, which must not
    /// throw, and out of the tree.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(10)]
    [InlineData(-1)]
    public void Nodes_reordered_or_destroyed_during_activation_do_not_affect_their_siblings(int newIndex)
    {
        // Odd numbers get the moving component, which leaves the recorders 0, 2 and 4. A skipped
        // sibling would give fewer than three entries and a repeated one more.
        Node[] children = [.. Enumerable.Range(0, 5).Select(i => new Node($"{i}", Box.FillParent, i % 2 == 1 ? new SelfMovingComponent(newIndex) : new CallbackRecorder($"{i}", events)))];
        Node parent = new("parent", Box.FillParent, children);
        host.Root.Add(parent);
        parent.Active = false;
        Assert.Equal(3, events.Count(step => step.EndsWith("enabled")));
        Assert.Equal(3, events.Count(step => step.EndsWith("disabled")));
    }

    private sealed class FailingLayout : LayoutComponent
    {
        protected internal override void ArrangeChildren() => throw new InvalidOperationException("no room");
    }

    /// <summary>
    /// Calls DestroyChildren on its node and on the parent from within OnDestroyed, when both are
    /// already being destroyed. The calls must neither throw nor go round in circles.
    /// </summary>
    private sealed class ChildDestroyer : Component
    {
        protected override void OnDestroyed()
        {
            Node.DestroyChildren();
            Node.Parent!.DestroyChildren();
        }
    }

    [Fact]
    public void Nothing_can_be_added_to_a_destroyed_node()
    {
        Node node = host.Show(new("node", Box.FillParent, new Node("a", Box.FillParent, new ChildDestroyer(), new Node("b")), new Node("c", Box.FillParent, new ChildDestroyer())));
        node.Destroy();
        // Clearing a node that has been destroyed is allowed and does nothing, whereas adding a
        // child or a component to it throws.
        node.DestroyChildren();
        Assert.Throws<InvalidOperationException>(() => node.Add(new Node("late")));
        Assert.Throws<InvalidOperationException>(() => node.Add(new InputBlocker()));
    }

    [Fact]
    public void A_failing_layout_does_not_affect_other_layouts()
    {
        host.ThrowsErrors = false;
        Node child = new("child", Box.InParent(50, 50, 20, 20));
        host.Show(new("crowded", Box.FillParent, new FailingLayout()));
        host.Show(new("row", Box.InParent(0, 0, 100, 100), new StackLayout(), child));
        // X goes from 50 to 0 only if the StackLayout has arranged its child, and the single error
        // is that of the failing layout.
        Assert.Equal((0, 1), ((int)child.Box.X, host.Errors.Count));
    }

    [Fact]
    public void Tweens_ending_in_the_same_frame_finish_in_the_order_of_their_start()
    {
        Node one = host.Show(new("one", Box.InParent(0, 0, 10, 10))), two = host.Show(new("two", Box.InParent(0, 0, 10, 10)));
        // This tween is started first although its node was added second, so the expected order
        // depends on the start and not on the place in the tree.
        two.FadeTo(0, 0.5).Then(() => events.Add("two"));
        one.FadeTo(0, 0.5).Then(() => events.Add("one"));
        // A second tween of the same property takes the place of this one, and a replaced tween
        // does not run its Then.
        one.MoveXTo(50, 0.5).Then(() => events.Add("replaced"));
        one.MoveXTo(80, 0.5).Then(() => events.Add("one moved"));
        host.Advance(0.6);
        Assert.Equal(["two", "one", "one moved"], events);
        Assert.Equal(80, one.X);
    }

    [Fact]
    public void Animating_the_X_position_does_not_stop_the_movement_along_Y()
    {
        Node node = host.Show(new("node", Box.InParent(0, 0, 10, 10)) { Position = default });
        node.MoveTo(new(100, 100), 0.5).Then(() => events.Add("both"));
        host.Advance(0.1);
        // The first tween loses X but keeps Y and its Then, so the node ends at (-50, 100) and
        // "both" is still added.
        node.MoveXTo(-50, 0.2);
        host.Advance(1);
        Assert.True(Vector2.Distance(new(-50, 100), node.Position) < 0.001f, $"{node.Position}");
        Assert.Equal(["both"], events);

        // This one would last longer than the next, which takes over both axes. It must be
        // stopped, or X would go on towards 500.
        node.MoveXTo(500, 0.5);
        node.MoveTo(default, 0.2);
        host.Advance(1);
        Assert.Equal(default, node.Position);
    }

    [Theory]
    [InlineData(1, false, 100, 0.5)]
    [InlineData(2, true, 0, 1)]
    [InlineData(3, true, 100, 1.5)]
    public void A_repeated_tween_ends_at_the_target_of_its_last_loop(int loops, bool backAndForth, float expectedX, double seconds)
    {
        Node node = host.Show(new("node", Box.InParent(0, 0, 10, 10)) { X = 0 });
        Tween tween = node.MoveXTo(100, 0.5).With(Ease.Linear, loops: loops, backAndForth: backAndForth);
        // With 2 loops of 0.5 seconds the tween must be unfinished at 0.95 and finished at 1.05.
        // Going back and forth, an even number of loops ends at 0 and an odd one at 100.
        host.Advance(seconds - 0.05);
        Assert.False(tween.Done);
        host.Advance(0.1);
        Assert.True(tween.Done);
        Assert.Equal(expectedX, node.X);
    }

    [Fact]
    public void A_node_moved_to_another_parent_stays_in_place_on_the_screen()
    {
        Node rotatedParent = new("turned", Box.InParent(300, 200, 400, 300)) { Rotation = 30, Scale = new(2, 2) };
        Node plainParent = new("flat", Box.InParent(900, 500, 100, 100));
        Node card = new("card", Box.InParent(50, 60, 80, 120)) { Rotation = 10 };
        host.Root.Add(rotatedParent, plainParent);
        rotatedParent.Add(card);
        // The far corner depends on position, rotation and scale together, so comparing it before
        // and after the move covers all three.
        Vector2 cornerBefore = card.ToCanvasPoint(new(80, 120));
        card.MoveInto(plainParent);
        Vector2 cornerAfter = card.ToCanvasPoint(new(80, 120));
        Assert.True(Vector2.Distance(cornerBefore, cornerAfter) < 0.01f, $"{cornerBefore} became {cornerAfter}");
        // The plain parent adds no rotation or scale, so the card itself must now carry 10 + 30 =
        // 40 degrees and 1 * 2 = 2.
        Assert.Equal(40, card.Rotation, 3);
        Assert.Equal(2, card.Scale.X, 3);
    }

    [Fact]
    public void A_requested_scene_replaces_the_current_scene_at_the_end_of_the_frame()
    {
        // A box in canvas coordinates is converted to the coordinates of its parent.
        Node inner = new("inner", Box.OnCanvas(700, 300, 50, 40));
        host.Show(new("outer", Box.OnCanvas(601, 200, 500, 400), inner));
        Assert.Equal(Box.InParent(99, 100, 50, 40), inner.Box);
        // The position is the centre of the box, 700 + 25 and 300 + 20, with Y counted from the
        // opposite edge of a canvas 960 high.
        Assert.Equal(new Vector2(725, 960 - 320), inner.CanvasPosition);

        host.Engine.Scenes.Add("one", () => new("one", Box.FillParent));
        host.Engine.Scenes.Add("two", () => new("two", Box.FillParent, new CallbackRecorder("two", events)));
        host.Engine.Scenes.Load("one");
        // Load does not build the scene at once; Current stays null until a frame has been run.
        Assert.Null(host.Engine.Scenes.Current);
        host.RunFrame();
        Node one = host.Engine.Scenes.Current!;
        host.Engine.Scenes.Load("two");
        host.RunFrame();
        Assert.True(one.Destroyed);
        // The inner node hangs below a node shown directly in the host, outside the scenes, and so
        // it outlives the scene that is replaced.
        Assert.False(inner.Destroyed);
        Assert.Equal("two", host.Engine.Scenes.CurrentName);
        Assert.Equal(["two created", "two enabled", "two started", "two frame"], events); // the new scene has been started in the same frame
    }
}
