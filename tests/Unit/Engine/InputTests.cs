using System.Numerics;
using Korval.Look;

namespace Korval.Tests.Engine;

public sealed class InputTests : IDisposable
{
    private readonly TestHost host = new();
    private readonly List<string> steps = [];

    public void Dispose() => host.Dispose();

    private sealed class Recorder(string name, List<string> steps) : Component, IHitTarget
    {
        protected internal override bool Accepts(PointerEvent step) => step != PointerEvent.Wheel;

        protected internal override void OnPointer(PointerEvent step, Pointer pointer)
        {
            if (step != PointerEvent.Drag)
            {
                steps.Add(name + step switch
                {
                    PointerEvent.Press => " pressed",
                    PointerEvent.Release => " released",
                    PointerEvent.Click => " clicked",
                    PointerEvent.Enter => " entered",
                    PointerEvent.Leave => " left",
                    PointerEvent.DragBegin => " drag began",
                    _ => " drag ended",
                });
            }
        }
    }

    [Fact]
    public void A_press_that_drags_is_no_click_and_its_end_reaches_what_was_pressed()
    {
        Node card = host.Show(new("card", Box.InParent(100, 100, 100, 100), new Recorder("card", steps)));
        host.Show(new("pile", Box.InParent(400, 100, 100, 100), new Recorder("pile", steps)));
        Vector2 from = TestHost.MiddleOf(card), to = from + new Vector2(300, 0);

        host.Drag(from, from + new Vector2(5, 0));
        Assert.Equal(["card entered", "card pressed", "card released", "card clicked"], steps);

        steps.Clear();
        host.Engine.Input.DragThreshold = 30; // a denser screen
        host.Drag(from, from + new Vector2(25, 0));
        Assert.Equal(["card pressed", "card released", "card clicked"], steps);
        host.Engine.Input.DragThreshold = 0;

        steps.Clear();
        card.AcceptsPointer = false;
        host.Frame();
        card.AcceptsPointer = true;
        host.Drag(from, from + new Vector2(50, 0), release: false);
        card.AcceptsPointer = false; // a dragged card lets the pointer through to what lies below
        host.Engine.Input.Move(to);
        host.Frame();
        host.Engine.Input.Release(to);
        host.Frame();
        Assert.Equal(
            ["card left", "card entered", "card pressed", "card drag began", "card left", "pile entered", "card released", "card drag ended"],
            steps);
    }

    [Fact]
    public void The_second_half_of_a_double_press_does_not_reach_what_the_first_has_brought_there()
    {
        Node ends = null!, starts = null!;
        int started = 0, ended = 0;
        ends = host.Show(new("end", Box.InParent(100, 100, 100, 100), new Button
        {
            Clicked = () =>
            {
                ended++;
                (ends.Active, starts.Active) = (false, true);
            },
        }));
        starts = host.Show(new Node("start", Box.InParent(100, 100, 100, 100), new Button { Clicked = () => started++ }).Hidden());
        Vector2 at = TestHost.MiddleOf(ends);
        host.ClickAt(at);
        host.Advance(0.3); // slowly
        host.ClickAt(at);
        Assert.Equal((1, 0), (ended, started));
        host.Advance(0.4);
        host.ClickAt(at);
        host.ClickAt(at); // who presses the same thing twice means it
        Assert.Equal((1, 2), (ended, started));
    }

    [Theory]
    [InlineData(Pointer.MouseId)]
    [InlineData(1)]
    public void Nobody_presses_what_has_come_under_his_hand_a_moment_ago(int pointer)
    {
        int drawn = 0, played = 0;
        Node draw = host.Show(new("draw", Box.InParent(100, 100, 100, 100), new Button { Clicked = () => drawn++ }));
        Node play = host.Show(new Node("play", Box.InParent(100, 100, 100, 100), new Button { Clicked = () => played++ }));
        Vector2 at = TestHost.MiddleOf(draw);
        foreach (Action<bool> cover in (Action<bool>[])[covers => play.Active = covers, covers => play.Get<Button>().Usable = covers, covers => play.Box = Box.InParent(covers ? 100 : 900, 100, 100, 100)])
        {
            (drawn, played) = (0, 0);
            (play.Active, play.Get<Button>().Usable, play.Box) = (true, true, Box.InParent(100, 100, 100, 100));
            cover(false);
            play.AcceptsPointer = play.Get<Button>().Usable; // greyed out it lies below
            host.Advance(0.5);
            Press(at);
            host.Advance(1); // a slow answer
            play.AcceptsPointer = true;
            cover(true);
            foreach (double pause in (double[])[0.2, 0.1, 0.2]) // on and on, without a look
            {
                host.Advance(pause);
                Press(at + new Vector2(3, 0));
            }

            Assert.Equal((1, 0), (drawn, played));
            host.Advance(0.4);
            Press(at);
            Assert.Equal((1, 1), (drawn, played));
        }

        play.Active = false;
        Press(at);
        play.Active = true;
        Press(at + new Vector2(30, 0)); // he has moved on to it
        Assert.Equal(2, played);

        void Press(Vector2 at)
        {
            host.Engine.Input.Press(at, pointer);
            host.Frame();
            host.Engine.Input.Release(at, pointer);
            host.Frame();
        }
    }

    [Fact]
    public void Who_waits_for_something_with_his_hand_there_is_heard_as_soon_as_he_can_have_seen_it()
    {
        int played = 0;
        Node choose = host.Show(new("choose", Box.InParent(500, 100, 100, 100), new Button()));
        Node play = host.Show(new Node("play", Box.InParent(100, 100, 100, 100), new Button { Clicked = () => played++ }));
        Vector2 at = TestHost.MiddleOf(play);
        host.ClickAt(TestHost.MiddleOf(choose));
        play.Active = false;
        foreach (double pause in (double[])[0, 0.08, 0.08]) // he begins too early
        {
            host.Advance(pause);
            host.ClickAt(at);
            Assert.Equal(0, played);
            play.Active = true;
        }

        host.Advance(0.1);
        host.ClickAt(at);
        Assert.Equal(1, played);
    }

    [Theory]
    [InlineData(0.1, 0.35, true)] // the press itself has opened it
    [InlineData(0.5, 0.3, false)] // the answer is slow: he presses once more
    [InlineData(0.5, 0.55, true)]
    [InlineData(2.3, 0.3, false)]
    [InlineData(3, 0.3, true)] // his next turn
    [InlineData(0.5, 0.3, true, true)] // from screen to screen the arrow back lies in one place
    public void Who_presses_once_more_for_want_of_an_answer_does_not_press_what_it_brings(double answer, double later, bool counts, bool leadBack = false)
    {
        int played = 0;
        Node draw = host.Show(new("draw", Box.InParent(100, 100, 100, 100), new Button { IsBackButton = leadBack }));
        Node play = host.Show(new Node("play", Box.InParent(100, 100, 100, 100), new Button { IsBackButton = leadBack, Clicked = () => played++ }).Hidden());
        host.ClickAt(TestHost.MiddleOf(draw));
        draw.Get<Button>().Waiting = true;
        host.Advance(answer);
        (draw.Active, play.Active) = (false, true);
        host.Advance(later);
        host.ClickAt(TestHost.MiddleOf(play));
        Assert.Equal(counts, played == 1);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_press_that_began_while_the_button_was_off_is_not_meant_for_it_when_it_is_back(bool pale)
    {
        int pressed = 0;
        Button button = host.Show(Ui.Button("spin", Box.InParent(100, 100, 200, 60), "QUAY", clicked: () => pressed++)).Get<Button>();
        Vector2 at = TestHost.MiddleOf(button.Node);
        Switch(off: true);
        host.Engine.Input.Press(at);
        host.Advance(0.2);
        Switch(off: false);
        host.Engine.Input.Release(at);
        host.Frame();
        Assert.Equal(0, pressed);

        host.Advance(0.2);
        host.ClickAt(at);
        Switch(off: true);
        host.ClickAt(at); // a pale one says what is missing
        Assert.Equal(pale ? 2 : 1, pressed);

        void Switch(bool off) => (button.LooksDisabled, button.Usable) = (pale && off, pale || !off);
    }

    [Fact]
    public void A_press_that_ends_an_unfinished_word_is_meant_for_the_button_which_that_makes_ready()
    {
        int sent = 0;
        Button send = host.Show(Ui.Button("send", Box.InParent(100, 100, 200, 60), "Gửi", clicked: () => sent++)).Get<Button>();
        TextField words = host.Show(Ui.Field("words", Box.InParent(100, 300, 300, 58))).Get<TextField>();
        words.Changed = text => send.Usable = text.Length > 0;
        send.Usable = false;
        host.Click(words.Node);
        host.Engine.Input.Compose("vâng");
        host.Advance(1);
        host.Click(send.Node);
        Assert.Equal(("vâng", 1), (words.Text, sent));
    }

    [Fact]
    public void What_is_held_off_is_pale_as_long_and_takes_no_press_and_no_key()
    {
        int pressed = 0;
        Button button = host.Show(Ui.Button("call", Box.InParent(100, 100, 200, 60), "Theo", clicked: () => pressed++)).Get<Button>();
        host.PressKey(Key.Tab);
        host.Engine.Input.BlockPresses(button.Node, 0.5);
        host.Engine.Input.BlockPresses(host.Root, 0.6);
        host.PressKey(Key.Space);
        host.Click(button.Node);
        Assert.Equal((0, ControlState.Disabled), (pressed, button.State));
        host.Advance(0.7);
        Assert.Equal(ControlState.Hover, button.State);
        host.Click(button.Node);
        host.PressKey(Key.Tab);
        host.PressKey(Key.Space);
        Assert.Equal(2, pressed);
    }

    [Fact]
    public void Who_turns_the_wheel_until_something_lies_under_his_hand_means_it()
    {
        host.Show(Ui.Scroll("list", Box.InParent(100, 100, 300, 200), 0, [.. Enumerable.Range(0, 30).Select(i => Ui.Button($"row{i}", Box.InParent(0, 0, 300, 60), "", clicked: () => steps.Add($"{i}")))]));
        host.ClickAt(new(250, 800));
        host.Engine.Input.Wheel(new(250, 800), -3);
        host.Advance(0.2);
        host.ClickAt(new(250, 800));
        Assert.Equal(2, steps.Distinct().Count());
    }

    [Fact]
    public void A_hidden_node_still_gets_the_end_of_its_drag_and_a_destroyed_one_nothing()
    {
        Node card = host.Show(new("card", Box.InParent(100, 100, 100, 100), new Recorder("card", steps)));
        Vector2 at = TestHost.MiddleOf(card);
        host.Drag(at, at + new Vector2(40, 0), release: false);
        card.Active = false;
        host.Engine.Input.Release(at);
        host.Frame();
        Assert.Equal(["card released", "card drag ended"], steps[^2..]);

        card.Active = true;
        host.Drag(at, at + new Vector2(40, 0), release: false);
        steps.Clear();
        card.Destroy();
        host.Engine.Input.Release(at);
        host.Frame();
        Assert.Empty(steps);
    }

    [Fact]
    public void Two_fingers_drag_two_windows_each_its_own()
    {
        Node one = host.Show(new("one", Box.InParent(100, 100, 200, 200), new DragHandle()));
        Node two = host.Show(new("two", Box.InParent(700, 100, 200, 200), new DragHandle()));
        Vector2 first = one.CanvasPosition, second = two.CanvasPosition;
        host.Drag(first, first + new Vector2(0, -100), release: false, pointer: 1);
        host.Drag(second, second + new Vector2(100, 0), release: false, pointer: 2);
        host.Engine.Input.Release(first + new Vector2(0, -100), 1);
        host.Engine.Input.Move(second + new Vector2(150, 0), 2);
        host.Frame();
        Assert.Equal(first + new Vector2(0, -100), one.CanvasPosition);
        Assert.Equal(second + new Vector2(150, 0), two.CanvasPosition);

        host.Engine.Input.Move(new(5000, 5000), 2);
        host.Frame();
        Assert.True(two.Box.X <= Host.CanvasWidth - DragHandle.MinVisibleSize, "a window keeps a piece of itself on the canvas");
    }

    [Fact]
    public void A_dragged_window_keeps_the_point_where_it_was_grabbed_and_its_title_in_reach()
    {
        Node window = host.Show(Ui.Window("window", Box.On(600, 300, 400, 300), "Tài Xỉu", null).With(new DragHandle())); // its cover takes drags too
        Vector2 start = window.CanvasPosition, grip = start + new Vector2(120, 30);
        host.Drag(grip, grip + new Vector2(0, 5000), release: false);
        Assert.Equal(0, window.Box.Y, 3);
        host.Engine.Input.Move(grip + new Vector2(-5000, -5000));
        host.Frame();
        Assert.Equal((-400 + DragHandle.MinVisibleSize, Host.CanvasHeight - DragHandle.MinVisibleSize), (window.Box.X, window.Box.Y));
        host.Engine.Input.Move(grip + new Vector2(50, 20));
        host.Frame();
        Assert.True(Vector2.Distance(start + new Vector2(50, 20), window.CanvasPosition) < 0.01f);
    }

    [Fact]
    public void A_slider_is_grabbed_by_either_half_of_its_knob_and_leaves_alone_what_is_above_it()
    {
        Slider slider = new();
        Node node = host.Show(new("slider", Box.InParent(200, 100, 200, 48), slider));
        Vector2 knob = TestHost.MiddleOf(node) - new Vector2(100, 0), left = new(-15, 0), above = new(20, 30);
        host.Drag(knob + left, knob + new Vector2(50, 0));
        Assert.Equal(0.25f, slider.Value, 0.001f);
        slider.Value = 1;
        host.ClickAt(knob + new Vector2(200, 0) - left);
        host.ClickAt(knob + above);
        Assert.Equal(1, slider.Value);
        host.ClickAt(knob + left);
        Assert.Equal(0, slider.Value);
    }

    [Fact]
    public void What_lies_beside_a_button_hears_of_the_press_as_well()
    {
        Node node = host.Show(new("ok", Box.InParent(100, 100, 200, 60), new Button { Clicked = () => steps.Add("button") }, new Recorder("touch", steps)));
        host.Click(node);
        Assert.Equal(["touch entered", "touch pressed", "touch released", "button", "touch clicked"], steps);
    }

    private sealed class Shapeless : Component, IHitTarget
    {
        public bool IsHit(Vector2 at) => throw new InvalidOperationException("no shape");
    }

    [Fact]
    public void What_cannot_say_its_shape_is_told_once_and_lets_the_press_through()
    {
        host.Throws = false;
        int pressed = 0;
        Node button = host.Show(Ui.Button("ok", Box.InParent(100, 100, 200, 60), "OK", clicked: () => pressed++));
        host.Show(new("broken", Box.FillParent, new Shapeless()));
        host.Click(button);
        Assert.Equal((1, 1), (pressed, host.Faults.Count));
    }

    [Fact]
    public void Of_two_fingers_on_one_window_the_later_one_moves_it()
    {
        Node window = host.Show(new("window", Box.InParent(600, 300, 400, 300), new DragHandle()));
        Vector2 start = window.CanvasPosition;
        host.Drag(start, start + new Vector2(100, 0), release: false, pointer: 1);
        host.Drag(start, start + new Vector2(0, 100), release: false, pointer: 2);
        host.Engine.Input.Move(start + new Vector2(400, 0), 1);
        host.Frame();
        Assert.Equal(start + new Vector2(100, 100), window.CanvasPosition);
    }

    [Fact]
    public void Covers_locks_and_clips_keep_presses_away()
    {
        int pressed = 0;
        Node button = Ui.Button("ok", Box.InParent(100, 100, 200, 60), "OK", clicked: () => pressed++);
        Node group = host.Show(new("group", Box.FillParent, button));
        host.Click(button);
        Assert.Equal(1, pressed);

        group.InputLocked = true;
        host.Click(button);
        group.InputLocked = false;
        button.Get<Button>().Waiting = true;
        host.Click(button);
        Assert.Equal(1, pressed);
        button.Get<Button>().Waiting = false;

        Node cover = host.Show(new("cover", Box.FillParent, new InputBlocker()));
        Assert.Throws<InvalidOperationException>(() => host.Click(button));
        cover.AcceptsPointer = false;
        host.Click(button);
        Assert.Equal(2, pressed);

        Node window = host.Show(new("window", Box.InParent(500, 500, 100, 50), new ClipMask(), Ui.Button("below", Box.InParent(0, 80, 100, 60), "", clicked: () => pressed++)));
        host.ClickAt(TestHost.MiddleOf(window.Find("below")!));
        Assert.Equal(2, pressed);
    }

    [Fact]
    public void The_keyboard_goes_round_and_presses_the_newest_windows_own_button()
    {
        Node first = host.Show(Ui.Button("first", Box.InParent(100, 100, 200, 60), "A", clicked: () => steps.Add("first"), shortcut: Key.Enter));
        host.Show(Ui.Field("field", Box.InParent(100, 200, 200, 58)));
        host.Advance(0.3);
        host.PressKey(Key.Enter);
        host.PressKey(Key.Tab);
        Assert.True(first.Get<Button>().IsFocused && host.Engine.Input.FocusVisible);
        host.PressKey(Key.Tab);
        host.Engine.Input.Type("xin chào");
        host.Frame();
        Assert.Equal("xin chào", host.Find("field").Get<TextField>().Text);
        host.PressKey(Key.Enter);
        Assert.Equal(["first", "first"], steps);

        host.Show(new("dialog", Box.FillParent, new InputBlocker(), Ui.Button("second", Box.InParent(600, 100, 200, 60), "B", clicked: () => steps.Add("second"), shortcut: Key.Enter)));
        host.Advance(0.3);
        host.PressKey(Key.Enter); // still for the first
        Assert.Equal(2, steps.Count);
        host.Advance(0.5);
        host.PressKey(Key.Enter);
        host.PressKey(Key.Tab);
        Assert.Equal("second", steps[^1]);
        Assert.Equal("second", host.Engine.Input.Focus!.Node.Name);
    }

    [Fact]
    public void An_unfinished_word_stays_in_the_field_in_which_it_was_begun()
    {
        host.Show(new("page", Box.FillParent, Ui.Field("name", Box.InParent(100, 100, 400, 58)), Ui.Field("password", Box.InParent(100, 200, 400, 58))));
        host.Type("name", "xin ");
        host.Engine.Input.Compose("chào");
        host.Frame();
        host.Click("password");
        Assert.Equal(("xin chào", ""), (host.Find("name").Get<TextField>().Text, host.Find("password").Get<TextField>().Text));
    }

    [Fact]
    public void A_text_field_edits_as_a_player_expects()
    {
        Node node = host.Show(Ui.Field("field", Box.InParent(100, 100, 400, 58), maxLength: 12));
        TextField field = node.Get<TextField>();
        host.Type("field", "Nguyễn <b>");
        Assert.Equal("Nguyễn <b>", field.Text);

        host.PressKey(Key.Backspace, KeyModifiers.Control);
        host.Engine.Input.Compose("Á");
        host.Frame();
        Assert.Equal("Nguyễn ", field.Text); // not before the composer is done
        host.Engine.Input.Type("Ánh Dương");
        host.Frame();
        Assert.Equal("Nguyễn Ánh D", field.Text);

        host.PressKey(Key.A, KeyModifiers.Control);
        host.PressKey(Key.X, KeyModifiers.Control);
        Assert.Equal("", field.Text);
        host.PressKey(Key.V, KeyModifiers.Control);
        host.PressKey(Key.Home);
        host.PressKey(Key.Right, KeyModifiers.Shift);
        host.PressKey(Key.Delete);
        Assert.Equal("guyễn Ánh D", field.Text);

        field.Waiting = true; // sent: neither changed nor sent again
        field.Submitted = _ => steps.Add("sent again");
        host.PressKey(Key.Backspace);
        host.PressKey(Key.Enter);
        host.Engine.Input.Type("x");
        host.Frame();
        Assert.Equal("guyễn Ánh D", field.Text);
        Assert.Empty(steps);
        field.Waiting = false;

        field.Kind = TextFieldKind.Password;
        host.PressKey(Key.A, KeyModifiers.Control);
        host.Engine.Input.Clipboard.Text = "";
        host.PressKey(Key.C, KeyModifiers.Control);
        Assert.Equal("", host.Engine.Input.Clipboard.Text);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(10)]
    public void A_list_coasts_as_fast_as_it_was_thrown_and_not_after_holding_still(int eventsInFrame)
    {
        ScrollView view = host.Show(Ui.Scroll("list", Box.InParent(100, 100, 300, 200), 0, new Node("long", Box.InParent(0, 0, 300, 9000)))).Get<ScrollView>();
        Assert.InRange(Throw(still: 0), 160, 200); // 600 units in a second, which fall to a twentieth with each one
        Assert.Equal(0, Throw(still: 0.15));

        float Throw(double still)
        {
            Vector2 at = new(250, 700);
            host.Engine.Input.Press(at);
            for (int i = 1; i <= 10 * eventsInFrame; i++)
            {
                host.Engine.Input.Move(at += new Vector2(0, 10f / eventsInFrame));
                if (i % eventsInFrame == 0)
                {
                    host.Frame();
                }
            }

            host.Advance(still);
            host.Engine.Input.Release(at);
            host.Frame();
            float released = view.Offset;
            host.Advance(3);
            return view.Offset - released;
        }
    }

    [Fact]
    public void A_list_scrolls_by_drag_and_wheel_and_sticks_to_its_end()
    {
        Node list = host.Show(Ui.Rows("list", Box.InParent(100, 100, 300, 200), 0, static () => new("row", Box.InParent(0, 0, 300, 50), new Label("", TextStyles.Body)), out RowList<int> rows));
        ScrollView view = list.Get<ScrollView>();
        view.StickToEnd = true;
        rows.Show([.. Enumerable.Range(0, 10)], i => i, (row, i) => row.SetText(i.ToString()));
        host.Advance(0.1);
        Assert.Equal(300, view.Offset);

        host.Drag(new(250, 800), new(250, 750));
        host.Advance(2);
        Assert.InRange(view.Offset, 0, 299);
        host.Engine.Input.Wheel(new(250, 800), 20);
        host.Advance(1);
        Assert.Equal(0, view.Offset);

        rows.Show([3, 3, 2], i => i, (_, _) => { });
        host.Advance(0.1);
        Assert.Equal([3, 2], rows.Rows.OrderBy(row => row.Value.Index).Select(row => (int)row.Key));
    }
}
