/*
 * Checks widgets, dialogs, fields and animations by building nodes in a test host, sending input
 * to it and reading back the state of the nodes. xUnit creates a new instance of the class for
 * each test case, so a case starts with its own host, which Dispose releases afterwards. Most
 * steps show a node, click, type or drag, and then let time pass with Advance or RunFrame before
 * asserting, because effects progress with the host's frames. The waiting times therefore matter:
 * a shorter one can catch an animation halfway.
 */
using System.Numerics;
using Korval.Look;

namespace Korval.Tests.Engine;

public sealed class LookTests : IDisposable
{
    private readonly TestHost host = new(new() { Clock = new NoonClock() });

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Fixes the time at noon on 17 August 2026 and makes the local time zone UTC, so the local
    /// date is the same whatever the clock and zone of the computer are.
    /// </summary>
    private sealed class NoonClock : TimeProvider
    {
        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
        public override DateTimeOffset GetUtcNow() => new(2026, 8, 17, 12, 0, 0, TimeSpan.Zero);
    }

    /// <summary>
    /// With 0 the release follows the press after no time, so the press effect has hardly begun;
    /// with 3 it has had three frames to move the content. Either way the offset must be back at
    /// zero, to three decimals, half a second after the release.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(3)]
    public void A_released_button_returns_to_its_position(int pressedFrames)
    {
        Node button = host.Show(Ui.Button("ok", Box.OnCanvas(300, 300, 200, 60), "Đồng ý"));
        host.Engine.Input.Press(TestHost.GetCentre(button));
        host.Advance(pressedFrames * TestHost.FrameSeconds);
        host.Engine.Input.Release(TestHost.GetCentre(button));
        host.Advance(0.5);
        Assert.Equal(0, button.Find("content")!.DrawOffset.Y, 3);
    }

    /// <summary>
    /// The first string is the text to type, the others are the states expected after each frame,
    /// where a trailing ? stands for one character of any kind. For "ab" the label has one
    /// arbitrary character, then "a" and an arbitrary one, then "ab". In "a  b" the two spaces
    /// appear together with the step after "a", so spaces cost no frames of their own.
    /// </summary>
    [Theory]
    [InlineData("ab", "?", "a?", "ab")]
    [InlineData("a  b", "?", "a  ?", "a  b")]
    [InlineData("", "")]
    public void The_typewriter_effect_reveals_a_text_character_by_character(string text, params string[] expectedTexts)
    {
        Label label = new("", new(20, FontWeight.Bold, SkiaSharp.SKColors.White));
        TypewriterEffect typewriter = new() { SecondsPerCharacter = 0 };
        host.Show(new("text", Box.InParent(100, 100, 0, 30), label, typewriter));
        typewriter.TypeText("i");
        // The width of a single narrow letter is the measure for the next text: "ab" must be wider
        // at once, while the empty text must not be.
        float shortTextWidth = typewriter.Node.Width;
        typewriter.TypeText(text);
        Assert.Equal(text.Length > 1, typewriter.Node.Width > shortTextWidth); // the node has its final width before the text is complete
        foreach (string expected in expectedTexts)
        {
            host.RunFrame();
            string typedPart = expected.TrimEnd('?');
            // For the expected text "?" the typed part is empty, so this line accepts anything and
            // the length check below does the work.
            Assert.StartsWith(typedPart, label.PlainText);
            Assert.Equal(expected.Length, label.PlainText.Length);
        }

        // The effect must have switched itself off by the frame that completes the text, without
        // an extra frame.
        Assert.Equal((text, false), (label.Text, typewriter.On));
    }

    /// <summary>
    /// The second Show gets the same target as the first. If it were ignored because the target has
    /// not changed, the label would stay at the stopped amount.
    /// </summary>
    [Fact]
    public void A_stopped_amount_animation_keeps_its_value_until_it_is_restarted()
    {
        Node money = host.Show(Ui.Balance("money", Box.OnCanvas(300, 300, 300, 50)));
        CountUp count = money.FindAll<CountUp>().Single();
        count.Show(1_000_000);
        host.Advance(count.Seconds / 2);
        count.Stop();
        long stoppedAmount = count.Amount;
        host.Advance(2);
        Assert.Equal(stoppedAmount.ToString("N0"), count.Node.Get<Label>().Text);
        // Excluding both ends proves that Stop caught the count on its way, and neither left it at
        // zero nor jumped to the target.
        Assert.InRange(stoppedAmount, 1, 999_999);
        count.Show(1_000_000);
        host.Advance(2);
        Assert.Equal("1,000,000", count.Node.Get<Label>().Text);
    }

    /// <summary>
    /// Hovering, pulsing and disabling act on the same tile at once. Each must combine with the
    /// values set here instead of replacing them.
    /// </summary>
    [Fact]
    public void Button_effects_do_not_overwrite_the_position_and_opacity_set_by_the_screen()
    {
        List<bool> hovers = [];
        Node tile = host.Show(Ui.Pressable("tile", Box.OnCanvas(300, 300, 200, 60), null, new PressableLook { HoverRise = 10 }, new PointerListener { Entered = () => hovers.Add(true), Exited = () => hovers.Add(false) }));
        tile.ScaleTo(1.2f, 0.5).With(loops: -1, backAndForth: true);
        tile.Alpha = 0.9f;
        host.Engine.Input.Move(new(400, Host.CanvasHeight - 358)); // near the lower edge, which moves up while the mouse is over the button
        host.Advance(0.7);
        // The box reaches from 300 to 360 below the top and the pointer is at 358. A rise of 10
        // draws the unscaled lower edge at 350, above the pointer, so a hit test that followed the
        // rise would report an exit and flicker. One entry and no exit shows that it does not.
        Assert.Equal([true], hovers);
        Assert.Equal(10, tile.DrawOffset.Y, 3);
        // At 0.7 seconds the pulse is on its way back from 1.2, so a scale still above 1 shows
        // that the hover effect has not reset it.
        Assert.True(tile.Scale.X > 1.01f);

        // The tile now spans 600 to 800 while the pointer stays at 400, so the hover ends and the
        // rise must go back to zero.
        tile.Box = Box.OnCanvas(600, 300, 200, 60);
        host.Advance(0.3);
        tile.Get<Button>().Usable = false;
        host.RunFrame();
        // Disabling halves the effective opacity, 0.9 * 0.5 = 0.45, but leaves Alpha as it was
        // set.
        Assert.Equal((Box.InParent(600, 300, 200, 60), 0.9f, 0.45f), (tile.Box, tile.Alpha, tile.EffectiveOpacity));
        Assert.Equal(0, tile.DrawOffset.Y, 3);
    }

    /// <summary>
    /// The delays are meant to fall on different sides of the end of the closing animation, so that
    /// Open either interrupts the closing or follows a finished one.
    /// </summary>
    [Theory]
    [InlineData(0.02)]
    [InlineData(0.1)]
    [InlineData(0.3)]
    public void A_window_reopened_while_closing_is_visible_and_usable(double closingSeconds)
    {
        Popup popup = host.Show(Ui.Dialog("box", Ui.Window("window", Box.OnCanvas(600, 300, 400, 300), "Thông báo", null), hasCloseButton: true)).Get<Popup>();
        int closedCount = 0;
        popup.Closed = () => closedCount++;
        popup.Open();
        host.Advance(0.5);
        popup.Close();
        host.Advance(closingSeconds);
        popup.Open();
        host.Advance(0.5);
        Assert.Equal((1, 1), (popup.Window.EffectiveOpacity, popup.Scrim.EffectiveOpacity));
        host.Click("close");
        host.Advance(0.5);
        Assert.False(popup.Node.Active);
        // Closed is called when a closing animation has finished. A reopening before that cancels
        // the first call, which leaves the one from the click on the close button; a later
        // reopening gives two. The expected count follows the constant, so changing the animation
        // time can move a case to the other side.
        Assert.Equal(closingSeconds > AnimationSeconds.CloseWindow ? 2 : 1, closedCount);
    }

    /// <summary>
    /// A transparency of 1 makes the window invisible. The player must accept that while an
    /// animation is fading the window in, and report it by name once the value is set without one.
    /// The fixed seed makes the steps repeatable.
    /// </summary>
    [Fact]
    public void The_random_test_player_reports_an_invisible_window_that_accepts_clicks()
    {
        Node window = host.Show(Ui.Window("window", Box.OnCanvas(600, 300, 400, 300), "Thông báo", null, Ui.Button("ok", Box.InParent(100, 100, 200, 60), "Đồng ý")));
        RandomPlayer player = new(host, seed: 1);
        player.TakeStep();
        window.Transparency = 1;
        window.AnimateTransparency(0, 0.3);
        player.TakeStep();
        window.Transparency = 1;
        Assert.Contains("window", Assert.Throws<InvalidOperationException>(player.TakeStep).Message);
    }

    /// <summary>
    /// Two full scrims on top of each other would make the screen much darker, so the second stays
    /// below half while the first is open. When the first closes, the second must take over at full
    /// strength.
    /// </summary>
    [Fact]
    public void A_second_dialog_darkens_the_screen_only_a_little_more()
    {
        Popup[] dialogs = [.. Enumerable.Range(0, 2).Select(i => host.Show(Ui.Dialog("dialog" + i, Ui.Window("window", Box.OnCanvas(600, 300, 500, 300), "", null))).Get<Popup>())];
        dialogs[0].Open();
        dialogs[1].Open();
        host.Advance(0.5);
        Assert.Equal((1, true), (dialogs[0].Scrim.EffectiveOpacity, dialogs[1].Scrim.EffectiveOpacity < 0.5f));
        dialogs[0].Close();
        host.Advance(0.5);
        Assert.Equal(1, dialogs[1].Scrim.EffectiveOpacity);
    }

    [Fact]
    public void The_screen_stays_dark_while_one_dialog_replaces_another()
    {
        Popup[] dialogs = [.. Enumerable.Range(0, 2).Select(i => host.Show(Ui.Dialog("dialog" + i, Ui.Window("window", Box.OnCanvas(600, 300, 500, 300), "", null))).Get<Popup>())];
        dialogs[0].Open();
        host.Advance(0.5);
        // Taken with a single open dialog, this is the level that the change from one dialog to
        // the other may exceed by at most 0.05. Being darker for a moment is allowed.
        float darkBrightness = GetBrightness();
        dialogs[0].Close();
        dialogs[1].Open();
        for (int i = 0; i < 20; i++)
        {
            host.RunFrame();
            Assert.InRange(GetBrightness(), 0, darkBrightness + 0.05f);
        }

        // Each active scrim lets through a share of the light, and the shares are multiplied. Two
        // scrims that each block half leave 0.5 * 0.5 = 0.25. An inactive dialog counts as 1,
        // since its scrim is not drawn whatever its opacity.
        float GetBrightness() => dialogs.Aggregate(1f, static (brightness, dialog) =>
            brightness * (1 - (dialog.Node.Active ? dialog.Scrim.EffectiveOpacity * Palette.Scrim.Alpha / 255f : 0)));
    }

    [Fact]
    public void A_dragged_window_reopens_at_its_new_position()
    {
        Node window = Ui.Window("window", Box.OnCanvas(600, 300, 400, 300), "Chat", null).With(new DragHandle());
        Popup popup = host.Show(Ui.Dialog("chat", window, hasCloseButton: true, slideOffset: new(-1000, 0))).Get<Popup>();
        popup.Open();
        host.Advance(0.1);
        // The window slides in by its draw offset, while its box already holds the final position.
        // The drag below starts after the offset has returned to zero.
        Assert.True(window.DrawOffset.X < -1);
        host.Advance(0.3);
        Assert.Equal(default, window.DrawOffset);

        host.Drag(new(700, 500), new(800, 450));
        Vector2 draggedPosition = window.Position;
        // The pointer moved 100 to the right, which takes the box from 600 to 700. Reopening must
        // slide to this place and not to the one the window was built with.
        Assert.Equal(700, window.Box.X, 3);
        host.Click("close");
        host.Advance(0.5);
        Assert.False(popup.IsOpen);
        popup.Open();
        host.Advance(0.5);
        Assert.Equal(draggedPosition, window.Position);
    }

    [Fact]
    public void The_day_field_accepts_only_days_within_its_limits()
    {
        DayField field = host.Show(DayField.MakeNode("day", Box.OnCanvas(300, 200, 300, 58))).Get<DayField>();
        field.Show(new(2026, 8, 15));
        field.LatestDay = new(2026, 8, 17);
        host.Click("day");
        Node calendar = host.Find("calendar");
        Assert.Equal("Tháng 8, 2026", calendar.Get<Label>("month").Text);
        // September would begin after the latest day, 17 August, so there is nothing to choose in
        // it.
        Assert.False(calendar.Get<Button>("next").Usable);
        Node FindCell(int day) => calendar.Find("days")!.Children.First(cell => cell.Active && cell.Get<Label>("number").Text == day.ToString());
        // Index 5 is the sixth column, so the weeks begin on Monday.
        Assert.Equal(5, FindCell(1).SiblingIndex); // the first of August 2026 is a Saturday
        // The 18th is one day past the limit. The click must neither choose it nor close the
        // calendar.
        host.Click(FindCell(18));
        Assert.True(field.IsOpen);

        host.Click(calendar.Find("back")!);
        host.Click(FindCell(31));
        Assert.False(field.IsOpen);
        Assert.Equal((new DateOnly(2026, 7, 31), "31-07-2026"), (field.Day, field.Node.Get<TextField>().Text));

        host.EnterText("day", "02-01-2026");
        host.PressKey(Key.Escape);
        Assert.False(field.IsOpen);
        // This day is past the limit, so when the click elsewhere ends the editing, the field
        // returns to the last accepted day, 2 January.
        host.EnterText("day", "01-01-2027");
        host.PressKey(Key.Escape);
        host.ClickAt(new(10, 10));
        Assert.Equal((new DateOnly(2026, 1, 2), "02-01-2026"), (field.Day, field.Node.Get<TextField>().Text));
    }

    [Theory]
    [InlineData("5/1/2026")]
    [InlineData("05/01/2026")]
    [InlineData("5-1-2026")]
    [InlineData("5/1/26")]
    public void A_day_can_be_typed_with_slashes_and_without_zeros(string typed)
    {
        DayField field = host.Show(DayField.MakeNode("day", Box.OnCanvas(300, 200, 300, 58))).Get<DayField>();
        field.Show(new(2026, 8, 15));
        host.Click("day");
        // Selecting everything makes the first typed character replace the shown day instead of
        // being added to it.
        host.PressKey(Key.A, KeyModifiers.Control);
        // Typing one character at a time matters: on its way to 5/1/2026 the text passes through
        // 5/1/20, and if the field rewrote that as a finished date, the last two digits would end
        // up in the wrong place.
        foreach (char key in typed)
        {
            host.Engine.Input.TypeText(key.ToString());
        }

        host.PressKey(Key.Escape);
        host.ClickAt(new(10, 10));
        Assert.Equal((new DateOnly(2026, 1, 5), "05-01-2026"), (field.Day, field.Node.Get<TextField>().Text));
    }

    /// <summary>Each text of the input is typed at once, as when it is pasted. The arrow and the cross stand for Left and Backspace.</summary>
    [Theory]
    [InlineData("1,5", null)]
    [InlineData("1 , 5", null)]
    [InlineData("500.000,00", null)]
    [InlineData("5 0 0 , 0 0 0 , 0 0", null)]
    [InlineData("1,234,567", 1_234_567L)]
    [InlineData("1 , 2 3 4 , 5 6 7", 1_234_567L)]
    [InlineData("1.000.000", 1_000_000L)]
    [InlineData("1\u00A0000\u00A0000", 1_000_000L)]
    [InlineData("1,234 5", 12_345L)] // the comma belongs to the field now
    [InlineData("1234 ⌫ ⌫", 12L)]
    [InlineData("1234 . ⌫ 5", 12_345L)]
    [InlineData("1234 all 1,5", null)]
    [InlineData("12345 ← ← ← ⌫ ⌫", 1_345L)] // the first Backspace only moves the caret over the comma
    public void A_typed_comma_in_an_amount_only_separates_groups_of_three_digits(string input, long? expectedAmount)
    {
        AmountField amount = host.Show(Ui.Field("amount", Box.InParent(100, 100, 400, 58)).With(new AmountField())).Get<AmountField>();
        host.Click("amount");
        // Ordinary spaces separate the steps and are not typed. The no-break spaces in the test
        // data are not split, so they reach the field as part of the text.
        foreach (string text in input.Split(' '))
        {
            switch (text)
            {
                case "←":
                    host.PressKey(Key.Left);
                    break;
                case "⌫":
                    host.PressKey(Key.Backspace);
                    break;
                case "all":
                    host.PressKey(Key.A, KeyModifiers.Control);
                    break;
                default:
                    host.Engine.Input.TypeText(text);
                    break;
            }
        }

        host.RunFrame();
        Assert.Equal(expectedAmount, amount.Amount);
        // A null amount formats as an empty string, so the second assertion then demands that the
        // text is not empty: a rejected input stays in the field to be corrected. For a valid
        // amount the text must have its digits grouped, such as 12,345.
        Assert.Equal(expectedAmount != null, amount.Node.Get<TextField>().Text == $"{expectedAmount:N0}");
    }

    [Fact]
    public void A_long_dropdown_opens_scrolled_to_the_selected_option()
    {
        Dropdown games = host.Show(Ui.Dropdown("games", Box.OnCanvas(300, 190, 300, 58), 27, null, [.. Enumerable.Range(0, 30).Select(static i => $"Trò {i}")])).Get<Dropdown>();
        host.Click("games");
        host.Advance(0.3);
        // This click works without scrolling first, which is what shows that the list opened at
        // the selected option.
        host.Click("option27");
        Assert.False(games.IsOpen);
        host.Click("games");
        host.Advance(0.3);
        // Turning the wheel far beyond the length of the list must stop at the top, where option 0
        // can be clicked.
        host.Engine.Input.TurnWheel(TestHost.GetCentre(host.Find("option27")), 100);
        host.Advance(0.5);
        host.Click("option0");
        Assert.Equal(0, games.SelectedIndex);
    }

    [Fact]
    public void The_Tab_key_moves_to_the_next_field_after_a_dropdown_selection()
    {
        host.Show(new("form", Box.FillParent,
            Ui.Field("before", Box.InParent(100, 100, 300, 58)),
            Ui.Dropdown("value", Box.InParent(100, 200, 300, 58), 0, null, "10K", "20K"),
            Ui.Field("after", Box.InParent(100, 300, 300, 58))));
        host.Click("value");
        host.Advance(0.3);
        host.Click("option1");
        host.PressKey(Key.Tab);
        Assert.Equal("after", host.Engine.Input.Focus?.Node.Name);
    }

    /// <summary>
    /// A request leaves the pager waiting until Show or KeepCurrentPage answers it, and clicks in
    /// between are ignored. Here the first click comes before any page is shown, the click on back
    /// has no page before 1, and the second click on next finds page 2 already requested.
    /// </summary>
    [Fact]
    public void A_pager_requests_one_existing_page_at_a_time()
    {
        List<int> requestedPages = [];
        Pager pager = host.Show(Pager.MakeNode("pager", 500, 500, requestedPages.Add)).Get<Pager>();
        host.Click("next");
        pager.Show(1, hasNext: true);
        host.Click("back");
        host.Click("next");
        host.Click("next");
        Assert.Equal([2], requestedPages);
        pager.Show(2, hasNext: true);
        host.Click("next");
        pager.Show(2, hasNext: false); // the third page was empty
        host.Click("next");
        host.Click("back");
        pager.KeepCurrentPage(); // the request was refused
        host.Click("back");
        Assert.Equal([2, 3, 1, 1], requestedPages);
        // The last request for page 1 has not been answered, so the label still names the page on
        // display.
        Assert.Equal("Trang 2", pager.Node.Get<Label>("page").Text);
    }

    /// <summary>
    /// Before the first Show and after Clear the content is unknown, which differs from a list
    /// known to be empty. Only Show with no items may bring up the message.
    /// </summary>
    [Fact]
    public void An_empty_list_shows_its_message_only_after_loading()
    {
        Node list = host.Show(Ui.Rows("list", Box.InParent(0, 0, 300, 200), 0, static () => new("row", Box.InParent(0, 0, 300, 50)), out RowList<int> rows, Ui.EmptyListMessage(300, 200, "Chưa có gì")));
        Node emptyMessage = list.Find("empty")!;
        Assert.False(emptyMessage.Active);
        rows.Show([], i => i, (_, _) => { });
        Assert.True(emptyMessage.Active);
        rows.Show([1], i => i, (_, _) => { });
        Assert.False(emptyMessage.Active);
        rows.Clear();
        Assert.False(emptyMessage.Active);
    }

    [Fact]
    public void The_copied_text_of_an_SMS_keeps_its_markup_tags()
    {
        host.Show(SmsDialog.MakeNode("message")).Get<SmsDialog>().Open("8098", "NE MK <b>may");
        host.Advance(0.3);
        host.Click("copy text");
        Assert.Equal("NE MK <b>may", host.Engine.Input.Clipboard.Text);
        host.Advance(0.3);
        host.Click("copy number");
        Assert.Equal("8098", host.Engine.Input.Clipboard.Text);
        Assert.Equal(("Đã sao chép", 1f), (host.Find("toast").Get<Label>("text").Text, host.Find("toast").Alpha)); // a second copy updates the visible toast instead of fading it in again
    }

    /// <summary>
    /// Reports a failed opening, as on a computer where no browser can be started.
    /// </summary>
    private sealed class MissingBrowser : Browser
    {
        protected override bool OpenAddress(string address) => false;
    }

    /// <summary>
    /// Keeps the address as Browser passes it on, after escaping, and reports success without
    /// starting anything.
    /// </summary>
    private sealed class RecordingBrowser : Browser
    {
        public string Address { get; private set; } = "";

        protected override bool OpenAddress(string address)
        {
            Address = address;
            return true;
        }
    }

    [Fact]
    public void Quotes_and_spaces_in_a_web_address_are_escaped()
    {
        RecordingBrowser browser = new();
        Assert.True(browser.Open("https://korval.example/a?b=1&c=\" --run 'x'"));
        // The quote becomes %22 and the spaces %20, while the apostrophes and the separators of
        // the query stay as they are.
        Assert.Equal("https://korval.example/a?b=1&c=%22%20--run%20'x'", browser.Address);
    }

    [Theory]
    [InlineData(true, "done", "opened")]
    [InlineData(false, "copy", "no browser")]
    public void A_web_page_dialog_shows_whether_a_browser_has_opened(bool hasBrowser, string buttonName, string messageName)
    {
        host.Engine.Add(hasBrowser ? new Browser() : new MissingBrowser());
        WebPageDialog page = host.Show(WebPageDialog.MakeNode("page")).Get<WebPageDialog>();
        int closedCount = 0;
        page.Closed = () => closedCount++;
        // A file address is refused before anything happens: no dialog opens and no address is
        // recorded.
        Assert.False(page.Open("file:///etc/passwd"));
        Assert.True(!page.IsOpen && host.Engine.Get<Browser>().LastOpenedAddress == null);

        Assert.True(page.Open("https://id.korval.example/verify?token=1"));
        host.Advance(0.3);
        Assert.Equal("id.korval.example", page.Node.Get<Label>("host/value").Text);
        Assert.True(page.Node.Find(messageName)!.Active);
        host.Click(buttonName);
        // Escape follows the button in both cases. Whichever of the two closes the dialog, Closed
        // must be called exactly once.
        host.PressKey(Key.Escape);
        host.Advance(0.3);
        Assert.Equal(1, closedCount);
        // The query of an address can carry a secret, so it must not reach the log.
        Assert.DoesNotContain(host.LogLines, line => line.Text.Contains("token"));
    }
}
