using System.Numerics;
using Korval.Engine.Look;

namespace Korval.Tests.Engine;

public sealed class LookTests : IDisposable
{
    private readonly TestHost host = new(new() { Clock = new Noon() });

    public void Dispose() => host.Dispose();

    private sealed class Noon : TimeProvider
    {
        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
        public override DateTimeOffset GetUtcNow() => new(2026, 8, 17, 12, 0, 0, TimeSpan.Zero);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(3)]
    public void A_button_comes_up_again_after_a_press_of_any_length(int frames)
    {
        Node button = host.Show(Ui.Button("ok", Box.On(300, 300, 200, 60), "Đồng ý"));
        float rest = button.Find("content")!.Y;
        host.Host.Input.Press(TestHost.MiddleOf(button));
        host.Advance(frames * TestHost.FrameTime);
        host.Host.Input.Release(TestHost.MiddleOf(button));
        host.Advance(0.5);
        Assert.Equal(rest, button.Find("content")!.Y, 3);
    }

    [Fact]
    public void A_second_dialog_darkens_the_screen_only_a_little_more()
    {
        Popup[] dialogs = [.. Enumerable.Range(0, 2).Select(i => host.Show(Ui.Dialog("dialog" + i, Ui.Window("window", Box.On(600, 300, 500, 300), "", null))).Get<Popup>())];
        dialogs[0].Open();
        dialogs[1].Open();
        host.Advance(0.5);
        Assert.Equal((1, true), (dialogs[0].Scrim.Alpha, dialogs[1].Scrim.Alpha < 0.5f));
        dialogs[0].Close();
        host.Advance(0.5);
        Assert.Equal(1, dialogs[1].Scrim.Alpha);
    }

    [Fact]
    public void A_window_from_the_side_comes_back_to_where_it_was_dragged()
    {
        Node window = Ui.Window("window", Box.On(600, 300, 400, 300), "Chat", null).With(new DragHandle());
        Popup popup = host.Show(Ui.Dialog("chat", window, close: true, from: new(-1000, 0))).Get<Popup>();
        popup.Open();
        host.Advance(0.1);
        Assert.True(window.Box.X < 600);
        host.Advance(0.3);
        Assert.Equal(600, window.Box.X, 3);

        host.Drag(new(700, 500), new(800, 450));
        Vector2 dragged = window.Position;
        host.Click("close");
        host.Advance(0.5);
        Assert.False(popup.IsOpen);
        popup.Open();
        host.Advance(0.5);
        Assert.Equal(dragged, window.Position);
    }

    [Fact]
    public void A_day_is_chosen_in_the_calendar_or_typed_and_only_within_its_limits()
    {
        List<DateOnly> told = [];
        DayField field = host.Show(Ui.DayField("day", Box.On(300, 200, 300, 58), new(2026, 8, 15), told.Add)).Get<DayField>();
        field.Latest = new(2026, 8, 17);
        host.Click("day");
        Node calendar = host.Find("calendar");
        Assert.Equal("Tháng 8, 2026", calendar.Get<Label>("month").Text);
        Assert.False(calendar.Get<Button>("next").Usable);
        Node Cell(int day) => calendar.Find("days")!.Children.First(cell => cell.Active && cell.Get<Label>("number").Text == day.ToString());
        Assert.Equal(5, Cell(1).Index); // the first of August 2026 is a Saturday
        host.Click(Cell(18));
        Assert.True(field.IsOpen);

        host.Click(calendar.Find("back")!);
        host.Click(Cell(31));
        Assert.False(field.IsOpen);
        Assert.Equal("31-07-2026", field.Node.Get<TextField>().Text);

        host.Type("day", "02-01-2026");
        host.PressKey(Key.Escape);
        Assert.False(field.IsOpen);
        host.Type("day", "01-01-2027");
        host.PressKey(Key.Escape);
        host.ClickAt(new(10, 10));
        Assert.Equal("02-01-2026", field.Node.Get<TextField>().Text);
        Assert.Equal([new(2026, 7, 31), new(2026, 1, 2)], told);
    }

    [Fact]
    public void A_message_for_the_phone_is_copied_as_it_stands()
    {
        host.Show(Ui.PhoneMessage("message")).Get<PhoneMessage>().Open("8098", "NE MK <b>may");
        host.Advance(0.3);
        host.Click("copy text");
        Assert.Equal("NE MK <b>may", host.Host.Input.Clipboard.Text);
        host.Click("copy number");
        Assert.Equal("8098", host.Host.Input.Clipboard.Text);
        Assert.Equal("Đã chép", host.Find("toast").Get<Label>("text").Text);
    }

    private sealed class NoBrowser : Outside
    {
        protected override bool OpenAddress(string address) => false;
    }

    [Theory]
    [InlineData(true, "done", "opened")]
    [InlineData(false, "copy", "no browser")]
    public void A_web_page_opens_the_browser_and_reports_its_closing(bool browser, string act, string word)
    {
        host.Host.Add(browser ? new Outside() : new NoBrowser());
        WebPage page = host.Show(Ui.WebPage("page")).Get<WebPage>();
        int closed = 0;
        page.Closed = () => closed++;
        Assert.False(page.Open("file:///etc/passwd"));
        Assert.True(!page.IsOpen && host.Host.Get<Outside>().LastOpened == null);

        Assert.True(page.Open("https://id.korval.example/verify?token=1"));
        host.Advance(0.3);
        Assert.Equal("id.korval.example", page.Node.Get<Label>("host/value").Text);
        Assert.True(page.Node.Find(word)!.Active);
        host.Click(act);
        host.PressKey(Key.Escape);
        host.Advance(0.3);
        Assert.Equal(1, closed);
        Assert.DoesNotContain(host.Lines, line => line.Text.Contains("token"));
    }

    [Fact]
    public void A_tooltip_waits_for_the_mouse_to_rest_and_stays_on_the_canvas()
    {
        Tooltip tip = new("Mức cược tối thiểu");
        Node node = host.Show(Ui.RoundButton("help", Box.OnDisc(30, 30, 27), "help").With(tip));
        for (int i = 0; i < 10; i++)
        {
            host.Host.Input.Move(new(20 + i * 3, 930));
            host.Advance(0.1);
            Assert.False(tip.IsShown);
        }

        host.Advance(0.5);
        Assert.True(tip.IsShown);
        Box box = host.Find("tip").Box;
        Assert.True(box is { X: >= 0, Y: > 57 }, box.ToString());
        node.Destroy();
        host.Frame();
        Assert.Null(host.Root.Find("tip"));
        Assert.Equal(0, host.StillHeld);
    }
}
