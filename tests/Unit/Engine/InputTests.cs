/*
 * Sends simulated pointer, wheel, key and text input to nodes on a TestHost and checks which of
 * them react, and when. A test shows its nodes, sends input through the host or directly through
 * host.Engine.Input, lets simulated time pass and then compares click counts, recorded events or
 * component state. Many cases depend on exact pauses, distances and sizes, so changing such a
 * number can turn a case into a different one.
 */
using System.Numerics;
using Korval.Look;
using SkiaSharp;

namespace Korval.Tests.Engine;

public sealed class InputTests : IDisposable
{
    private readonly TestHost host = new();
    /// <summary>
    /// xUnit creates a new instance of the class for every test case, so the list starts empty.
    /// </summary>
    private readonly List<string> events = [];

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Writes the events of its node into a list that it gets from the test. Two recorders with the
    /// same list show the order of events between their nodes.
    /// </summary>
    private sealed class EventRecorder(string name, List<string> events) : Component, IHitTarget
    {
        /// <summary>
        /// The wheel is refused because the switch below has no arm for it and would record it as
        /// "drag ended".
        /// </summary>
        protected internal override bool Accepts(PointerEvent pointerEvent) => pointerEvent != PointerEvent.Wheel;

        protected internal override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
        {
            // Drag is left out for the same reason. An event type added later needs an arm or a
            // place in one of the filters, or it passes for the end of a drag.
            if (pointerEvent != PointerEvent.Drag)
            {
                events.Add(name + pointerEvent switch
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

    /// <summary>
    /// The card is dragged by 5, 25 and 50 units. The first two movements stay below the threshold
    /// in force and end as clicks. The third becomes a drag, which ends with a release and the end
    /// of the drag but without a click.
    /// </summary>
    [Fact]
    public void A_dragged_node_receives_the_end_of_the_drag_instead_of_a_click()
    {
        Node card = host.Show(new("card", Box.InParent(100, 100, 100, 100), new EventRecorder("card", events)));
        host.Show(new("pile", Box.InParent(400, 100, 100, 100), new EventRecorder("pile", events)));
        Vector2 from = TestHost.GetCentre(card), to = from + new Vector2(300, 0);

        host.Drag(from, from + new Vector2(5, 0));
        Assert.Equal(["card entered", "card pressed", "card released", "card clicked"], events);

        events.Clear();
        host.Engine.Input.DragThreshold = 30; // a screen with a higher pixel density
        host.Drag(from, from + new Vector2(25, 0));
        // There is no second "entered", as the first drag left the pointer on the card.
        Assert.Equal(["card pressed", "card released", "card clicked"], events);
        host.Engine.Input.DragThreshold = 0;

        events.Clear();
        // One frame without accepting the pointer makes the card lose it, so the next sequence
        // begins with "left" and "entered".
        card.AcceptsPointer = false;
        host.RunFrame();
        card.AcceptsPointer = true;
        host.Drag(from, from + new Vector2(50, 0), release: false);
        card.AcceptsPointer = false; // a dragged card lets the pointer reach what lies below
        host.Engine.Input.Move(to);
        host.RunFrame();
        // The release goes to the card that was pressed, although the pointer is over the pile by
        // now.
        host.Engine.Input.Release(to);
        host.RunFrame();
        Assert.Equal(
            ["card left", "card entered", "card pressed", "card drag began", "card left", "pile entered", "card released", "card drag ended"],
            events);
    }

    /// <summary>
    /// Ten rows of 60 overflow the view of 200, two rows fit, and without other rows there is no
    /// list at all. Sideways movement cannot scroll the list, so even 40 units leave the click
    /// alone, while 20 units along the list turn the press into scrolling.
    /// </summary>
    [Theory]
    [InlineData(0, 40, 0, true)]
    [InlineData(1, 0, 20, true)] // the list does not need to scroll
    [InlineData(9, 40, 0, true)]
    [InlineData(9, 0, 20, false)]
    public void A_button_is_clicked_by_a_moving_pointer_unless_the_movement_scrolls_its_list(int otherRowCount, float moveX, float moveY, bool isClicked)
    {
        int clickCount = 0;
        Node button = Ui.Button("bet", Box.InParent(0, 0, 300, 60), "Cược", clicked: () => clickCount++);
        Node[] otherRows = [.. Enumerable.Range(0, otherRowCount).Select(static _ => new Node("row", Box.InParent(0, 0, 300, 60)))];
        Node list = otherRowCount == 0 ? button : Ui.ScrollArea("list", Box.InParent(50, 50, 300, 200), 0, [button, .. otherRows]);
        host.Show(Ui.Window("window", Box.OnCanvas(100, 100, 400, 300), "", null, list));
        // Both movements end inside the button, which is 300 by 60, so a missing click cannot come
        // from leaving it.
        host.Drag(TestHost.GetCentre(button), TestHost.GetCentre(button) + new Vector2(moveX, moveY));
        Assert.Equal(isClicked, clickCount == 1);
    }

    /// <summary>
    /// Moving by (12, 12) covers about 17 units and still counts as a click that leaves the window
    /// in place. 30 units move the window by the full 30 and add no click, though the pointer is
    /// still on the button.
    /// </summary>
    [Theory]
    [InlineData(true)] // like the button of the mini games
    [InlineData(false)] // like a button on a window
    public void A_draggable_button_is_clicked_unless_the_pointer_moves_far(bool isButtonHandle)
    {
        int clickCount = 0;
        Node button = Ui.Button("ok", Box.InParent(100, 100, 200, 60), "OK", clicked: () => clickCount++);
        Node window = host.Show(isButtonHandle ? button : new("window", Box.InParent(100, 100, 500, 400), button)).With(new DragHandle());
        Vector2 start = window.CanvasPosition, centre = TestHost.GetCentre(button);
        host.Drag(centre, centre + new Vector2(12, 12));
        Assert.Equal((1, start), (clickCount, window.CanvasPosition));
        host.Drag(centre, centre + new Vector2(30, 0));
        Assert.Equal((1, start + new Vector2(30, 0)), (clickCount, window.CanvasPosition));
    }

    [Fact]
    public void A_button_that_appears_during_a_double_click_ignores_the_second_click()
    {
        // The lambda below captures both variables, so they need a value before the nodes exist.
        // The first click comes after both have been set.
        Node endButton = null!, startButton = null!;
        int startCount = 0, endCount = 0;
        endButton = host.Show(new("end", Box.InParent(100, 100, 100, 100), new Button
        {
            Clicked = () =>
            {
                endCount++;
                (endButton.Active, startButton.Active) = (false, true);
            },
        }));
        startButton = host.Show(new Node("start", Box.InParent(100, 100, 100, 100), new Button { Clicked = () => startCount++ }).Hidden());
        Vector2 position = TestHost.GetCentre(endButton);
        host.ClickAt(position);
        host.Advance(0.3); // a slow double click
        host.ClickAt(position);
        Assert.Equal((1, 0), (endCount, startCount));
        // About 0.7 seconds after it appeared, the start button takes both clicks, even without a
        // pause between them.
        host.Advance(0.4);
        host.ClickAt(position);
        host.ClickAt(position); // a double click on a button that was already visible counts twice
        Assert.Equal((1, 2), (endCount, startCount));
    }

    [Theory]
    [InlineData(Pointer.MouseId)]
    [InlineData(1)]
    public void A_button_that_has_just_appeared_under_the_pointer_ignores_presses(int pointerId)
    {
        int drawCount = 0, playCount = 0;
        Node drawButton = host.Show(new("draw", Box.InParent(100, 100, 100, 100), new Button { Clicked = () => drawCount++ }));
        Node playButton = host.Show(new Node("play", Box.InParent(100, 100, 100, 100), new Button { Clicked = () => playCount++ }));
        Vector2 position = TestHost.GetCentre(drawButton);
        // The play button is shown later and lies on top. It comes up in three ways: activated,
        // made usable, or moved from x = 900 to x = 100. All three must start the same protection.
        foreach (Action<bool> showPlayButton in (Action<bool>[])[isShown => playButton.Active = isShown, isShown => playButton.Get<Button>().Usable = isShown, isShown => playButton.Box = Box.InParent(isShown ? 100 : 900, 100, 100, 100)])
        {
            (drawCount, playCount) = (0, 0);
            (playButton.Active, playButton.Get<Button>().Usable, playButton.Box) = (true, true, Box.InParent(100, 100, 100, 100));
            showPlayButton(false);
            playButton.AcceptsPointer = playButton.Get<Button>().Usable; // while disabled, this button must not cover the draw button
            host.Advance(0.5);
            Press(position);
            host.Advance(1); // a slow reply
            playButton.AcceptsPointer = true;
            showPlayButton(true);
            // These presses come roughly 0.2, 0.3 and 0.5 seconds after the button appeared. They
            // must not fall through to the draw button either, whose count stays at 1.
            foreach (double pause in (double[])[0.2, 0.1, 0.2]) // rapid presses: the player is not looking at the screen
            {
                host.Advance(pause);
                Press(position + new Vector2(3, 0));
            }

            Assert.Equal((1, 0), (drawCount, playCount));
            host.Advance(0.4);
            Press(position);
            Assert.Equal((1, 1), (drawCount, playCount));
        }

        // Hardly any time passes between hiding and showing here, so it is the distance of 30
        // units that lets the press through. The 3 units above were too few.
        playButton.Active = false;
        Press(position);
        playButton.Active = true;
        Press(position + new Vector2(30, 0)); // the player has moved the pointer, so the press is intended
        Assert.Equal(2, playCount);

        void Press(Vector2 pressPosition)
        {
            host.Engine.Input.Press(pressPosition, pointerId);
            host.RunFrame();
            host.Engine.Input.Release(pressPosition, pointerId);
            host.RunFrame();
        }
    }

    [Fact]
    public void A_new_button_under_the_pointer_accepts_presses_after_a_short_delay()
    {
        int playCount = 0;
        Node chooseButton = host.Show(new("choose", Box.InParent(500, 100, 100, 100), new Button()));
        Node playButton = host.Show(new Node("play", Box.InParent(100, 100, 100, 100), new Button { Clicked = () => playCount++ }));
        Vector2 position = TestHost.GetCentre(playButton);
        host.ClickAt(TestHost.GetCentre(chooseButton));
        playButton.Active = false;
        foreach (double pause in (double[])[0, 0.08, 0.08]) // the player starts to press before the button appears
        {
            host.Advance(pause);
            host.ClickAt(position);
            Assert.Equal(0, playCount);
            // The first pass clicks on an empty spot and then shows the button. The later passes
            // find it active already, so their clicks come at least 0.08 and 0.16 seconds after it
            // appeared and are ignored. After another 0.1 seconds a click counts.
            playButton.Active = true;
        }

        host.Advance(0.1);
        host.ClickAt(position);
        Assert.Equal(1, playCount);
    }

    /// <summary>
    /// The cases vary the time from the click to the reply and from the reply to the next click. A
    /// pause of 0.3 seconds is refused after replies of 0.5 and 2.3 seconds but accepted after 3.
    /// After a reply of 0.5 seconds, a pause of 0.55 is long enough. Back buttons are exempt.
    /// </summary>
    [Theory]
    [InlineData(0.1, 0.35, true)] // the press itself has opened the button
    [InlineData(0.5, 0.3, false)] // a slow reply: the player presses again
    [InlineData(0.5, 0.55, true)]
    [InlineData(2.3, 0.3, false)]
    [InlineData(3, 0.3, true)] // a press in the player's next turn
    [InlineData(0.5, 0.3, true, true)] // back buttons lie at the same position on all screens
    public void A_button_that_appears_after_a_slow_server_reply_ignores_impatient_presses(double replySeconds, double secondsAfterReply, bool isAccepted, bool areBackButtons = false)
    {
        int playCount = 0;
        Node drawButton = host.Show(new("draw", Box.InParent(100, 100, 100, 100), new Button { IsBackButton = areBackButtons }));
        Node playButton = host.Show(new Node("play", Box.InParent(100, 100, 100, 100), new Button { IsBackButton = areBackButtons, Clicked = () => playCount++ }).Hidden());
        host.ClickAt(TestHost.GetCentre(drawButton));
        // Stands for a running request. Both buttons lie at the same position, so an impatient
        // second press on this one would hit the play button.
        drawButton.Get<Button>().Waiting = true;
        host.Advance(replySeconds);
        (drawButton.Active, playButton.Active) = (false, true);
        host.Advance(secondsAfterReply);
        host.ClickAt(TestHost.GetCentre(playButton));
        Assert.Equal(isAccepted, playCount == 1);
    }

    /// <summary>
    /// A press that began on a disabled button does not become a click when the button is enabled
    /// before the release. This holds even if the button merely looked disabled, although a whole
    /// click in that state counts.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_button_enabled_during_a_press_is_not_clicked(bool onlyLooksDisabled)
    {
        int clickCount = 0;
        Button button = host.Show(Ui.Button("spin", Box.InParent(100, 100, 200, 60), "QUAY", clicked: () => clickCount++)).Get<Button>();
        Vector2 position = TestHost.GetCentre(button.Node);
        SetDisabled(isDisabled: true);
        host.Engine.Input.Press(position);
        host.Advance(0.2);
        SetDisabled(isDisabled: false);
        host.Engine.Input.Release(position);
        host.RunFrame();
        Assert.Equal(0, clickCount);

        host.Advance(0.2);
        host.ClickAt(position);
        SetDisabled(isDisabled: true);
        host.ClickAt(position); // a button that only looks disabled can be clicked, to show what is missing
        Assert.Equal(onlyLooksDisabled ? 2 : 1, clickCount);

        // Sets (looks disabled, usable). Disabled means (true, true) if the button only looks
        // disabled and (false, false) otherwise. Enabled means (false, true) in both cases.
        void SetDisabled(bool isDisabled) => (button.LooksDisabled, button.Usable) = (onlyLooksDisabled && isDisabled, onlyLooksDisabled || !isDisabled);
    }

    [Theory]
    [InlineData(Pointer.MouseId)]
    [InlineData(1)]
    public void A_button_that_is_blocked_during_a_press_is_not_clicked(int pointerId)
    {
        int clickCount = 0;
        Node offer = host.Show(new("offer", Box.InParent(100, 100, 400, 200), Ui.Button("accept", Box.InParent(0, 0, 200, 60), "Nhận", clicked: () => clickCount++)));
        Vector2 position = TestHost.GetCentre(offer.Find("accept")!);
        host.Engine.Input.Press(position, pointerId);
        host.RunFrame();
        // Blocking the offer also cancels a press that has begun on a button inside it, so the
        // release a second later gives no click. The block has run out by then, and a fresh click
        // on the same spot counts.
        host.Engine.Input.BlockPresses(offer); // another offer has replaced the one that the player is accepting
        host.Advance(1);
        host.Engine.Input.Release(position, pointerId);
        host.RunFrame();
        Assert.Equal(0, clickCount);
        host.ClickAt(position);
        Assert.Equal(1, clickCount);
    }

    [Fact]
    public void Clicking_Send_also_sends_text_that_an_input_method_is_composing()
    {
        int sendCount = 0;
        Button send = host.Show(Ui.Button("send", Box.InParent(100, 100, 200, 60), "Gửi", clicked: () => sendCount++)).Get<Button>();
        TextField textField = host.Show(Ui.Field("words", Box.InParent(100, 300, 300, 58))).Get<TextField>();
        // Nothing but this handler enables Send again, so the click can count only if the handler
        // has received a text that is not empty. The composed text must also end up in the field
        // exactly once.
        textField.Changed = text => send.Usable = text.Length > 0;
        send.Usable = false;
        host.Click(textField.Node);
        host.Engine.Input.SetComposition("vâng");
        host.Advance(1);
        host.Click(send.Node);
        Assert.Equal(("vâng", 1), (textField.Text, sendCount));
    }

    [Fact]
    public void A_blocked_button_looks_disabled_and_ignores_presses_and_keys()
    {
        int clickCount = 0;
        Button button = host.Show(Ui.Button("call", Box.InParent(100, 100, 200, 60), "Theo", clicked: () => clickCount++)).Get<Button>();
        host.PressKey(Key.Tab);
        host.Engine.Input.BlockPresses(button.Node, 0.5);
        // Two blocks of different length overlap, one on the button and one on the root. The wait
        // of 0.7 seconds below is longer than both.
        host.Engine.Input.BlockPresses(host.Root, 0.6);
        host.PressKey(Key.Space);
        host.Click(button.Node);
        Assert.Equal((0, ControlState.Disabled), (clickCount, button.State));
        host.Advance(0.7);
        // The pointer has rested on the button since the ignored click, hence Hover and not
        // Normal.
        Assert.Equal(ControlState.Hover, button.State);
        host.Click(button.Node);
        host.PressKey(Key.Tab);
        host.PressKey(Key.Space);
        Assert.Equal(2, clickCount);
    }

    [Fact]
    public void A_waiting_button_stays_pressed_and_shows_a_ring_only_if_the_reply_is_slow()
    {
        Button button = host.Show(Ui.Button("send", Box.InParent(100, 100, 200, 60), "Gửi")).Get<Button>();
        button.Clicked = () => button.Waiting = true;
        host.Click(button.Node);
        host.Advance(0.3);
        Assert.Equal((ControlState.Pressed, false), (button.State, button.AcceptsInput));
        button.Waiting = false;
        Assert.Equal(ControlState.Hover, button.State);

        // The second request has its own delay, counted from its click: no ring after 0.3 seconds,
        // but one after 0.45.
        host.Click(button.Node);
        host.Advance(0.3); // the ring of the first request would appear now
        Assert.Equal(ControlState.Pressed, button.State);
        host.Advance(0.15);
        Assert.Equal(ControlState.Waiting, button.State);
    }

    /// <summary>
    /// Time ends the pressed look: it is still there after 0.05 seconds and gone after 0.15. The
    /// state is then Normal and not Hover, because no pointer is on the button.
    /// </summary>
    [Fact]
    public void A_button_clicked_by_a_key_looks_pressed_for_a_moment()
    {
        Button button = host.Show(Ui.Button("send", Box.InParent(100, 100, 200, 60), "Gửi")).Get<Button>();
        host.PressKey(Key.Tab);
        host.PressKey(Key.Space);
        host.Advance(0.05);
        Assert.Equal(ControlState.Pressed, button.State);
        host.Advance(0.1);
        Assert.Equal(ControlState.Normal, button.State);
    }

    [Fact]
    public void A_button_scrolled_under_the_pointer_can_be_clicked_immediately()
    {
        host.Show(Ui.ScrollArea("list", Box.InParent(100, 100, 300, 200), 0, [.. Enumerable.Range(0, 30).Select(i => Ui.Button($"row{i}", Box.InParent(0, 0, 300, 60), "", clicked: () => events.Add($"{i}")))]));
        host.ClickAt(new(250, 800));
        host.Engine.Input.TurnWheel(new(250, 800), -3);
        // The wheel has brought another row under the resting pointer. Unlike a button that is
        // shown or moved into place, this row must take a click 0.2 seconds later. Two different
        // names in the list prove both the scrolling and the clicks.
        host.Advance(0.2);
        host.ClickAt(new(250, 800));
        Assert.Equal(2, events.Distinct().Count());
    }

    [Fact]
    public void The_Tab_key_reaches_the_buttons_that_are_scrolled_out_of_view()
    {
        string[] rowNames = [.. Enumerable.Range(0, 12).Select(static i => $"row{i}")];
        host.Show(Ui.ScrollArea("list", Box.InParent(100, 100, 300, 200), 0, [.. rowNames.Select(name => Ui.Button(name, Box.InParent(0, 0, 300, 60), "", clicked: () => events.Add(name)))]));
        // The view of 200 shows little more than three rows of 60, so the later rows are out of
        // view until the focus reaches them. Enter clicks the focused row, which records the order
        // of the focus.
        foreach (string _ in rowNames)
        {
            host.PressKey(Key.Tab);
            host.PressKey(Key.Enter);
        }

        Assert.Equal(rowNames, events);
        // After the last row the focus wraps to the first, and the list scrolls back to its start
        // to show it.
        host.PressKey(Key.Tab);
        Assert.Equal((rowNames[0], 0), (host.Engine.Input.Focus!.Node.Name, host.Find("list").Get<ScrollView>().Offset));
    }

    [Fact]
    public void The_arrow_and_page_keys_scroll_the_text_that_was_touched_last()
    {
        host.Show(MakeText("text"));
        host.Show(new("window", Box.FillParent, new Pane(), MakeText("covering text")));
        // The keys go to the text in the window that was shown last, and the covered text stays at
        // 0. One Up takes back the Down, so the 40 left over is a page less one arrow step.
        host.PressKey(Key.PageDown);
        host.PressKey(Key.Down);
        host.PressKey(Key.Up);
        host.PressKey(Key.Up);
        host.Advance(0.5);
        Assert.Equal((0, 40), (host.Find("text").Get<ScrollView>().Offset, host.Find("covering text").Get<ScrollView>().Offset));

        static Node MakeText(string name) => Ui.ScrollArea(name, Box.InParent(100, 100, 300, 200), 0, new Node("content", Box.InParent(0, 0, 300, 2_000)));
    }

    [Fact]
    public void The_end_of_a_drag_is_reported_to_a_hidden_but_not_to_a_destroyed_node()
    {
        Node card = host.Show(new("card", Box.InParent(100, 100, 100, 100), new EventRecorder("card", events)));
        Vector2 position = TestHost.GetCentre(card);
        host.Drag(position, position + new Vector2(40, 0), release: false);
        card.Active = false;
        host.Engine.Input.Release(position);
        host.RunFrame();
        Assert.Equal(["card released", "card drag ended"], events[^2..]);

        card.Active = true;
        host.Drag(position, position + new Vector2(40, 0), release: false);
        // Clearing comes before Destroy, so an event sent during the destruction would be caught
        // as well.
        events.Clear();
        card.Destroy();
        host.Engine.Input.Release(position);
        host.RunFrame();
        Assert.Empty(events);
    }

    [Fact]
    public void Two_fingers_can_drag_two_windows_at_the_same_time()
    {
        Node firstWindow = host.Show(new("one", Box.InParent(100, 100, 200, 200), new DragHandle()));
        Node secondWindow = host.Show(new("two", Box.InParent(700, 100, 200, 200), new DragHandle()));
        Vector2 firstStart = firstWindow.CanvasPosition, secondStart = secondWindow.CanvasPosition;
        host.Drag(firstStart, firstStart + new Vector2(0, -100), release: false, pointer: 1);
        host.Drag(secondStart, secondStart + new Vector2(100, 0), release: false, pointer: 2);
        // Lifting the first finger must not disturb the drag of the second. The 150 units are
        // measured from where that drag began, not from its last position.
        host.Engine.Input.Release(firstStart + new Vector2(0, -100), 1);
        host.Engine.Input.Move(secondStart + new Vector2(150, 0), 2);
        host.RunFrame();
        Assert.Equal(firstStart + new Vector2(0, -100), firstWindow.CanvasPosition);
        Assert.Equal(secondStart + new Vector2(150, 0), secondWindow.CanvasPosition);

        host.Engine.Input.Move(new(5000, 5000), 2);
        host.RunFrame();
        Assert.True(secondWindow.Box.X <= Host.CanvasWidth - DragHandle.MinVisibleSize, "a part of the window stays on the canvas");
    }

    [Fact]
    public void The_title_of_a_dragged_window_always_stays_on_the_canvas()
    {
        Node window = host.Show(Ui.Window("window", Box.OnCanvas(600, 300, 400, 300), "Tài Xỉu", null).With(new DragHandle())); // the background of the window also handles drags
        // Canvas y grows upwards while Box.Y is measured down from the top, so moving the pointer
        // by +5000 pushes the window against the top, where Box.Y is 0.
        Vector2 start = window.CanvasPosition, grabPoint = start + new Vector2(120, 30);
        host.Drag(grabPoint, grabPoint + new Vector2(0, 5000), release: false);
        Assert.Equal(0, window.Box.Y, 3);
        // On the left and at the bottom the window may leave the canvas until MinVisibleSize
        // remains, so Box.X can fall to that size minus the width of 400.
        host.Engine.Input.Move(grabPoint + new Vector2(-5000, -5000));
        host.RunFrame();
        Assert.Equal((-400 + DragHandle.MinVisibleSize, Host.CanvasHeight - DragHandle.MinVisibleSize), (window.Box.X, window.Box.Y));
        // Being held at an edge does not shift the grab point: when the pointer returns, the
        // window lies where the total movement of (50, 20) puts it.
        host.Engine.Input.Move(grabPoint + new Vector2(50, 20));
        host.RunFrame();
        Assert.True(Vector2.Distance(start + new Vector2(50, 20), window.CanvasPosition) < 0.01f);
    }

    [Fact]
    public void A_slider_reacts_only_to_presses_on_its_track_or_knob()
    {
        Slider slider = new();
        Node node = host.Show(new("slider", Box.InParent(200, 100, 200, 48), slider));
        // "knob" is the place of the knob at value 0, the left end of the 200 wide track.
        // leftOffset goes 15 beyond that end, which still counts as a hit. aboveOffset goes 30 up,
        // while the height of 48 reaches just 24 from the middle.
        Vector2 knob = TestHost.GetCentre(node) - new Vector2(100, 0), leftOffset = new(-15, 0), aboveOffset = new(20, 30);
        host.Drag(knob + leftOffset, knob + new Vector2(50, 0));
        // The value follows the pointer itself, not the distance dragged: 50 / 200 = 0.25,
        // although the drag covered 65 units.
        Assert.Equal(0.25f, slider.Value, 0.001f);
        slider.Value = 1;
        // A press just past the right end is held at 1. The press above is ignored; on the track
        // it would have set 20 / 200 = 0.1.
        host.ClickAt(knob + new Vector2(200, 0) - leftOffset);
        host.ClickAt(knob + aboveOffset);
        Assert.Equal(1, slider.Value);
        host.ClickAt(knob + leftOffset);
        Assert.Equal(0, slider.Value);
    }

    [Fact]
    public void The_knob_of_a_slider_also_follows_small_movements()
    {
        Slider slider = new();
        Vector2 centre = TestHost.GetCentre(host.Show(new("slider", Box.InParent(200, 100, 200, 48), slider)));
        // The press at the centre sets 0.5 and the movement adds 6 / 200 = 0.03. A movement this
        // short would not move a window with a DragHandle.
        host.Drag(centre, centre + new Vector2(6, 0));
        Assert.Equal(0.53f, slider.Value, 0.001f);
    }

    [Fact]
    public void A_component_added_to_a_button_also_receives_the_clicks_of_the_button()
    {
        Node node = host.Show(new("ok", Box.InParent(100, 100, 200, 60), new Button { Clicked = () => events.Add("button") }, new EventRecorder("touch", events)));
        host.Click(node);
        // The Button is listed first in the node, and its handler has run by the time the recorder
        // receives the click.
        Assert.Equal(["touch entered", "touch pressed", "touch released", "button", "touch clicked"], events);
    }

    private sealed class FailingHitTarget : Component, IHitTarget
    {
        public bool IsHit(Vector2 point) => throw new InvalidOperationException("no shape");
    }

    [Fact]
    public void A_failing_hit_test_is_reported_once_and_does_not_block_presses()
    {
        host.ThrowsErrors = false;
        int clickCount = 0;
        Node button = host.Show(Ui.Button("ok", Box.InParent(100, 100, 200, 60), "OK", clicked: () => clickCount++));
        // The failing node fills its parent and is shown after the button, so it lies over it. It
        // must count as not hit for the press to get through.
        host.Show(new("broken", Box.FillParent, new FailingHitTarget()));
        host.Click(button);
        Assert.Equal((1, 1), (clickCount, host.Errors.Count));
    }

    [Fact]
    public void A_second_finger_on_a_window_takes_over_the_drag()
    {
        Node window = host.Show(new("window", Box.InParent(600, 300, 400, 300), new DragHandle()));
        Vector2 start = window.CanvasPosition;
        host.Drag(start, start + new Vector2(100, 0), release: false, pointer: 1);
        // The second finger takes the window where the first has left it, so 100 to the side and
        // 100 up add up. The first finger has then lost the window, and its move to 400 changes
        // nothing.
        host.Drag(start, start + new Vector2(0, 100), release: false, pointer: 2);
        host.Engine.Input.Move(start + new Vector2(400, 0), 1);
        host.RunFrame();
        Assert.Equal(start + new Vector2(100, 100), window.CanvasPosition);
    }

    [Fact]
    public void Covered_or_locked_buttons_ignore_clicks()
    {
        int clickCount = 0;
        Node button = Ui.Button("ok", Box.InParent(100, 100, 200, 60), "OK", clicked: () => clickCount++);
        Node group = host.Show(new("group", Box.FillParent, button));
        host.Click(button);
        Assert.Equal(1, clickCount);

        // A locked group and a waiting button ignore the click without an exception, and the count
        // stays at 1.
        group.InputLocked = true;
        host.Click(button);
        group.InputLocked = false;
        button.Get<Button>().Waiting = true;
        host.Click(button);
        Assert.Equal(1, clickCount);
        button.Get<Button>().Waiting = false;

        Node cover = host.Show(new("cover", Box.FillParent, new InputBlocker()));
        // For a covered node host.Click itself throws, so a test cannot mistake a covered button
        // for one that ignores the click.
        Assert.Throws<InvalidOperationException>(() => host.Click(button));
        cover.AcceptsPointer = false;
        host.Click(button);
        Assert.Equal(2, clickCount);

        // The button starts at 80 in a window that is 50 high, so the ClipMask cuts it off
        // completely, and a click at its position must not reach it.
        Node window = host.Show(new("window", Box.InParent(500, 500, 100, 50), new ClipMask(), Ui.Button("below", Box.InParent(0, 80, 100, 60), "", clicked: () => clickCount++)));
        host.ClickAt(TestHost.GetCentre(window.Find("below")!));
        Assert.Equal(2, clickCount);
    }

    [Fact]
    public void The_Tab_key_moves_the_focus_and_the_Enter_key_clicks_the_default_button()
    {
        Node firstButton = host.Show(Ui.Button("first", Box.InParent(100, 100, 200, 60), "A", clicked: () => events.Add("first"), shortcut: Key.Enter));
        host.Show(Ui.Field("field", Box.InParent(100, 200, 200, 58)));
        host.Advance(0.3);
        host.PressKey(Key.Enter);
        host.PressKey(Key.Tab);
        Assert.True(firstButton.Get<Button>().IsFocused && host.Engine.Input.IsFocusVisible);
        host.PressKey(Key.Tab);
        host.Engine.Input.TypeText("xin chào");
        host.RunFrame();
        Assert.Equal("xin chào", host.Find("field").Get<TextField>().Text);
        host.PressKey(Key.Enter);
        Assert.Equal(["first", "first"], events);

        host.Show(new("dialog", Box.FillParent, new InputBlocker(), Ui.Button("second", Box.InParent(600, 100, 200, 60), "B", clicked: () => events.Add("second"), shortcut: Key.Enter)));
        // The same 0.3 seconds were enough for the first button, but this dialog appears right
        // after an Enter that was meant for another button.
        host.Advance(0.3);
        host.PressKey(Key.Enter); // too early: the player could still mean the first button
        Assert.Equal(2, events.Count);
        host.Advance(0.5);
        host.PressKey(Key.Enter);
        // The focus must go to the button in the dialog, whose InputBlocker covers the page, and
        // not to the first button or the field.
        host.PressKey(Key.Tab);
        Assert.Equal("second", events[^1]);
        Assert.Equal("second", host.Engine.Input.Focus!.Node.Name);
    }

    [Fact]
    public void The_Enter_key_on_a_focused_button_that_has_become_disabled_clicks_no_other_button()
    {
        Button less = host.Show(Ui.RoundButton("less", Box.InParent(100, 100, 48, 48), "minus")).Get<Button>();
        less.Clicked = () => less.Usable = false; // the lowest amount
        host.Show(Ui.Button("create", Box.InParent(100, 300, 200, 60), "Tạo bàn", clicked: () => events.Add("created"), shortcut: Key.Enter));
        host.PressKey(Key.Tab);
        host.PressKey(Key.Enter);
        host.Advance(1);
        // The focus is still on the disabled button and holds the key back. Otherwise a player who
        // presses Enter repeatedly to lower the amount would trigger the default button by
        // accident.
        host.PressKey(Key.Enter);
        Assert.Equal((false, 0), (less.Usable, events.Count));

        host.Show(new("message", Box.FillParent, new Pane { HasEnterKeyPriority = true }, Ui.Button("ok", Box.InParent(600, 300, 200, 60), "OK", clicked: () => events.Add("closed"), shortcut: Key.Enter)));
        // Puts the focus back on the disabled button below the message, to show that a pane with
        // HasEnterKeyPriority wins over it and its own default button gets the key.
        host.Engine.Input.SetFocus(less, isFocusVisible: true);
        host.Advance(1);
        host.PressKey(Key.Enter);
        Assert.Equal(["closed"], events);
    }

    [Fact]
    public void The_Tab_key_continues_from_a_focused_button_that_has_become_disabled()
    {
        Button[] buttons = [.. Enumerable.Range(0, 4).Select(i => host.Show(Ui.Button($"{i}", Box.InParent(100, 100 + 80 * i, 200, 60), "")).Get<Button>())];
        host.Engine.Input.SetFocus(buttons[2], isFocusVisible: true);
        // A disabled button keeps its place in the order: from 2 the focus goes on to 3, and
        // Shift+Tab from there skips 2 and reaches 1.
        buttons[2].Usable = false;
        host.PressKey(Key.Tab);
        Assert.True(buttons[3].IsFocused);
        host.PressKey(Key.Tab, KeyModifiers.Shift);
        Assert.True(buttons[1].IsFocused);
    }

    [Fact]
    public void Clicking_another_text_field_keeps_text_that_an_input_method_is_composing()
    {
        host.Show(new("page", Box.FillParent, Ui.Field("name", Box.InParent(100, 100, 400, 58)), Ui.Field("password", Box.InParent(100, 200, 400, 58))));
        host.EnterText("name", "xin ");
        host.Engine.Input.SetComposition("chào");
        host.RunFrame();
        // Moving the focus takes the composed text over into the field where it was begun, and the
        // new field stays empty.
        host.Click("password");
        Assert.Equal(("xin chào", ""), (host.Find("name").Get<TextField>().Text, host.Find("password").Get<TextField>().Text));
    }

    [Fact]
    public void Text_that_an_input_method_is_composing_replaces_the_selection_on_the_screen()
    {
        TextField field = host.Show(Ui.Field("name", Box.InParent(100, 100, 400, 58))).Get<TextField>();
        host.EnterText("name", "maytrang");
        field.Select(3, 5);
        host.Engine.Input.SetComposition("mưa");
        host.RunFrame();
        using SKBitmap shown = host.Draw();
        // The selection from 3 with length 5 was "trang". The composition goes on while the text
        // is cut to "may", so the second image shows "may" followed by "mưa". Equal bytes mean
        // that the first image showed nothing of "trang".
        field.Text = "may";
        using SKBitmap expected = host.Draw();
        Assert.Equal(expected.Bytes, shown.Bytes);
    }

    [Fact]
    public void A_text_field_supports_the_usual_editing_keys()
    {
        Node node = host.Show(Ui.Field("field", Box.InParent(100, 100, 400, 58), maxLength: 12));
        TextField field = node.Get<TextField>();
        host.EnterText("field", "Nguyễn <b>");
        Assert.Equal("Nguyễn <b>", field.Text);

        host.PressKey(Key.Backspace, KeyModifiers.Control);
        host.Engine.Input.SetComposition("Á");
        host.RunFrame();
        Assert.Equal("Nguyễn ", field.Text); // the input method is still composing the next word
        // Seven of the twelve characters are in use, so 5 of the 9 typed ones fit and the rest is
        // cut off.
        host.Engine.Input.TypeText("Ánh Dương");
        host.RunFrame();
        Assert.Equal("Nguyễn Ánh D", field.Text);

        host.PressKey(Key.A, KeyModifiers.Control);
        host.PressKey(Key.X, KeyModifiers.Control);
        Assert.Equal("", field.Text);
        host.PressKey(Key.V, KeyModifiers.Control);
        host.PressKey(Key.Home);
        host.PressKey(Key.Right, KeyModifiers.Shift);
        host.PressKey(Key.Delete);
        Assert.Equal("guyễn Ánh D", field.Text);

        field.Waiting = true; // waiting for a reply: the text can neither be changed nor sent again
        field.Submitted = _ => events.Add("sent again");
        host.PressKey(Key.Backspace);
        host.PressKey(Key.Enter);
        host.Engine.Input.TypeText("x");
        host.RunFrame();
        Assert.Equal("guyễn Ánh D", field.Text);
        Assert.Empty(events);
        field.Waiting = false;

        field.Kind = TextFieldKind.Password;
        host.PressKey(Key.A, KeyModifiers.Control);
        // The clipboard still holds the text that was cut above. It is emptied first, or the check
        // could not tell whether the password was copied.
        host.Engine.Input.Clipboard.Text = "";
        host.PressKey(Key.C, KeyModifiers.Control);
        Assert.Equal("", host.Engine.Input.Clipboard.Text);
    }

    [Theory]
    [InlineData(0.1, "x")]
    [InlineData(1, "50,000x")]
    public void A_double_click_selects_a_word_to_be_replaced(double secondsBetweenClicks, string expectedText)
    {
        TextField field = host.Show(Ui.Field("amount", Box.InParent(100, 100, 400, 58))).Get<TextField>();
        field.Text = "50,000";
        host.Click("amount");
        // Clicks 0.1 seconds apart select the whole amount, comma included, and x replaces it. A
        // second apart, they leave the caret at the end, where x is added.
        host.Advance(secondsBetweenClicks);
        host.Click("amount");
        host.Engine.Input.TypeText("x");
        host.RunFrame();
        Assert.Equal(expectedText, field.Text);
    }

    [Fact]
    public void Two_quick_clicks_at_different_positions_of_a_text_select_nothing()
    {
        TextField field = host.Show(Ui.Field("message", Box.InParent(100, 100, 400, 58))).Get<TextField>();
        field.Text = "chào bạn";
        host.ClickAt(field.Node.ToCanvasPoint(new(30, 29)));
        host.Advance(0.2);
        host.ClickAt(field.Node.ToCanvasPoint(new(350, 29)));
        // The caret is behind the eighth and last character with nothing selected. Taken as a
        // double click, the pair would have selected a word.
        Assert.Equal((8, 0), field.Selection);
    }

    [Fact]
    public void A_visible_password_is_hidden_when_its_form_opens_again()
    {
        Node form = host.Show(Ui.Group("form", Box.FillParent, Ui.Field("password", Box.InParent(100, 100, 400, 58), kind: TextFieldKind.Password)));
        TextField field = form.Get<TextField>("password");
        Picture eye = form.Get<Picture>("password/eye");
        SKColor? normalColour = eye.Colour;
        host.Click("eye");
        Assert.True(field.IsPasswordVisible);
        Assert.NotEqual(normalColour, eye.Colour);
        // Hiding and showing the form must reset the field and its eye at once, as no frame runs
        // before the check.
        form.Active = false;
        form.Active = true;
        Assert.Equal((false, normalColour), (field.IsPasswordVisible, eye.Colour));
    }

    [Fact]
    public void A_click_on_a_hidden_password_selects_it_to_be_replaced()
    {
        TextField field = host.Show(Ui.Field("password", Box.InParent(100, 100, 400, 58), kind: TextFieldKind.Password)).Get<TextField>();
        field.Text = "matkhau1";
        host.Click("password");
        host.Advance(1);
        host.Click("password"); // the player may not have noticed that the field has the focus already
        Type("mat");
        host.Click("password");
        host.Click("eye");
        // This text is added behind "mat", so nothing may be selected any more once the password
        // is visible.
        Type("khau");
        host.Click("eye"); // hides the password again, which must not select what the player is typing
        Type("2");
        Assert.Equal("matkhau2", field.Text);

        void Type(string text)
        {
            host.Engine.Input.TypeText(text);
            host.Advance(0.5);
        }
    }

    [Theory]
    [InlineData(1)]
    [InlineData(10)]
    public void A_released_list_keeps_scrolling_at_the_speed_of_the_drag(int eventsPerFrame)
    {
        ScrollView view = host.Show(Ui.ScrollArea("list", Box.InParent(100, 100, 300, 200), 0, new Node("long", Box.InParent(0, 0, 300, 9000)))).Get<ScrollView>();
        // A speed that falls to 5 % per second covers about 600 / ln 20, or 200 units, which is
        // the upper end of the range. The frame that handles the release is not counted.
        Assert.InRange(GetDistanceAfterRelease(pauseSeconds: 0), 160, 200); // 600 units per second, falling to 5 % within each second
        // A pointer held still for 0.15 seconds before the release has lost its speed, so the list
        // stays exactly where it is.
        Assert.Equal(0, GetDistanceAfterRelease(pauseSeconds: 0.15));

        float GetDistanceAfterRelease(double pauseSeconds)
        {
            Vector2 position = new(250, 700);
            host.Engine.Input.Press(position);
            for (int i = 1; i <= 10 * eventsPerFrame; i++)
            {
                // The pointer moves up by 10 units per frame in both cases, in one step or in ten,
                // so the speed must not depend on the number of events.
                host.Engine.Input.Move(position += new Vector2(0, 10f / eventsPerFrame));
                if (i % eventsPerFrame == 0)
                {
                    host.RunFrame();
                }
            }

            host.Advance(pauseSeconds);
            host.Engine.Input.Release(position);
            host.RunFrame();
            float offsetAtRelease = view.Offset;
            host.Advance(3);
            return view.Offset - offsetAtRelease;
        }
    }

    [Fact]
    public void A_press_on_a_list_that_is_still_moving_only_stops_the_list()
    {
        int clickCount = 0;
        Node[] rows = [.. Enumerable.Range(0, 100).Select(_ => Ui.Button("row", Box.InParent(0, 0, 300, 60), "", clicked: () => clickCount++))];
        ScrollView view = host.Show(Ui.ScrollArea("list", Box.InParent(100, 100, 300, 200), 0, rows)).Get<ScrollView>();
        host.Drag(new(250, 700), new(250, 800));
        host.Advance(0.1);
        // This press meets a list that is still moving. It stops the list and must not click the
        // row that happens to lie below.
        host.ClickAt(new(250, 750));
        float offset = view.Offset;
        host.Advance(0.5);
        Assert.Equal((offset, 0), (view.Offset, clickCount));
        host.ClickAt(new(250, 750));
        Assert.Equal(1, clickCount);
    }

    [Fact]
    public void Scrolling_from_code_ends_any_earlier_movement_of_a_list()
    {
        ScrollView view = host.Show(Ui.ScrollArea("list", Box.InParent(100, 100, 300, 200), 0, new Node("long", Box.InParent(0, 0, 300, 9000)))).Get<ScrollView>();
        view.ScrollTo(1000, 0.5);
        host.Advance(0.1);
        // Setting Offset ends the running ScrollTo, which would otherwise carry the list on to
        // 1000.
        view.Offset = 50;
        host.Advance(1);
        Assert.Equal(50, view.Offset);

        host.Drag(new(250, 700), new(250, 800));
        // This time the drag has left the list in motion. If that went on, the list would not rest
        // at exactly 1000 three seconds later.
        view.ScrollTo(1000, 0.1);
        host.Advance(3);
        Assert.Equal(1000, view.Offset);
    }

    [Fact]
    public void The_dragged_thumb_of_a_scroll_bar_stays_under_the_pointer()
    {
        ScrollView view = host.Show(Ui.Window("window", Box.OnCanvas(100, 100, 400, 300), "", null,
            Ui.ScrollArea("list", Box.InParent(50, 50, 300, 200), 0, new Node("long", Box.InParent(0, 0, 300, 2000)))).With(new DragHandle())).Get<ScrollView>("list");
        Vector2 thumb = view.Node.ToCanvasPoint(new(310, 20)); // the thumb is 40 long and can move by 160
        // Content of 2,000 in a view of 200 can scroll by 1,800. The thumb moves by 80 of its 160,
        // so the offset is half of that, 900.
        host.Drag(thumb, thumb - new Vector2(0, 80));
        Assert.Equal(900, view.Offset, 0.1f);
        host.Drag(thumb - new Vector2(0, 80), thumb - new Vector2(0, 500), release: false);
        Assert.Equal(1800, view.Offset, 0.1f);
        // After the pointer was far beyond the end, the thumb is again where the pointer is, 40
        // below its start: 40 / 160 of 1,800 is 450. The window, which has a DragHandle of its
        // own, must stay at 100.
        host.Engine.Input.Move(thumb - new Vector2(0, 40));
        host.Engine.Input.Release(thumb - new Vector2(0, 40));
        host.Advance(1);
        Assert.Equal((450, 100), (MathF.Round(view.Offset), view.Node.Parent!.Box.X));
    }

    [Fact]
    public void A_growing_list_keeps_showing_its_end_until_the_player_scrolls()
    {
        Node list = host.Show(Ui.Rows("list", Box.InParent(100, 100, 300, 200), 0, static () => new("row", Box.InParent(0, 0, 300, 50), new Label("", TextStyles.Body)), out RowList<int> rows));
        ScrollView view = list.Get<ScrollView>();
        view.SticksToEnd = true;
        rows.Show([.. Enumerable.Range(0, 10)], i => i, (row, i) => row.SetText(i.ToString()));
        host.Advance(0.1);
        // Ten rows of 50 make 500, and the view shows 200, so the end is at 300.
        Assert.Equal(300, view.Offset);

        host.Drag(new(250, 800), new(250, 750));
        host.Advance(2);
        // Dragging down shows earlier rows. Two seconds later the list must not have been pulled
        // back to its end at 300.
        Assert.InRange(view.Offset, 0, 299);
        host.Engine.Input.TurnWheel(new(250, 800), 20);
        host.Advance(1);
        Assert.Equal(0, view.Offset);

        rows.Show([3, 3, 2], i => i, (_, _) => { });
        host.Advance(0.1);
        // The key 3 occurs twice but gets one row, and the rows of missing keys are gone. Sorting
        // by SiblingIndex compares the order of the nodes, whatever the order in Rows is.
        Assert.Equal([3, 2], rows.Rows.OrderBy(row => row.Value.SiblingIndex).Select(row => (int)row.Key));
    }
}
