using Korval.Look;

namespace Korval.Tests.Engine;

public sealed class PanesTests : IDisposable
{
    private readonly TestHost host = new();
    private readonly List<string> steps = [];
    private readonly Node behind = new("behind", Box.FillParent), front = new("front", Box.FillParent);

    public PanesTests()
    {
        host.Engine.Scenes.Add("list", () => Screen("list"));
        host.Engine.Scenes.Add("table", () => Screen("table"));
        host.Root.Add(behind, front);
        host.Engine.Panes.PanelLayer = front;
        host.Engine.Scenes.Load("list");
        host.Frame();
    }

    public void Dispose() => host.Dispose();

    private Node Screen(string name) => new(name, Box.FillParent,
        new Node("felt", Box.InParent(0, 0, 1706, 700), new InputBlocker()),
        Ui.Button("play", Box.InParent(1400, 880, 200, 60), "Đánh", clicked: () => steps.Add("played"), shortcut: Key.Enter),
        Ui.Button("back", Box.InParent(20, 880, 200, 60), "Về", clicked: () => steps.Add("left"), shortcut: Key.Escape),
        Ui.Dialog("rules", Ui.Window("window", Box.On(500, 300, 600, 300), "Luật", null), closesOnOutsidePress: true));

    /// <summary>Beside others, with a field and a button for Enter.</summary>
    private Node Chat(string name, float x)
    {
        Node window = Ui.Window(name, Box.InParent(x, 200, 300, 300), "", null,
            Ui.Field("field", Box.InParent(20, 40, 200, 58)),
            Ui.Button("send", Box.InParent(20, 200, 200, 60), "Gửi", clicked: () => steps.Add(name), shortcut: Key.Enter));
        behind.Add(window.With(new Pane { CloseRequested = () => window.Active = false, NodeToBringToFront = window }));
        return window;
    }

    [Fact]
    public void When_a_pad_closes_under_his_hands_the_rest_of_a_number_is_not_said_in_the_chat_before()
    {
        Node chat = Chat("chat", 100), window = Chat("window", 500);
        TextField line = chat.Get<TextField>("field"), number = window.Get<TextField>("field");
        line.CapturesTyping = true;
        Node pad = Ui.Window("pad", Box.InParent(0, 100, 290, 90), "", null, number.Node, new Pane());
        window.Add(pad);
        host.Advance(0.3);
        host.Click(line.Node);
        host.Click(number.Node);
        host.Engine.Input.Type("5");
        host.Frame();
        pad.Active = false;
        host.Engine.Input.Type("000");
        host.Frame();
        Assert.Equal(("5", ""), (number.Text, line.Text));
    }

    [Fact]
    public void Enter_belongs_to_what_was_touched_last_and_Escape_closes_what_opened_last()
    {
        Node first = Chat("first", 100), second = Chat("second", 200);
        host.Advance(0.3);
        host.PressKey(Key.Enter);
        host.ClickAt(TestHost.MiddleOf(first) - new System.Numerics.Vector2(140, 0));
        host.PressKey(Key.Enter);
        Assert.Equal(first, behind.Children[^1]);
        host.ClickAt(new(1600, 900));
        host.PressKey(Key.Enter);
        host.PressKey(Key.Escape);
        Assert.Equal((true, false), (first.Active, second.Active));
        host.PressKey(Key.Escape);
        host.PressKey(Key.Escape);
        Assert.Equal(["second", "first", "played", "left"], steps);
    }

    [Fact]
    public void Escape_closes_a_window_of_which_only_a_strip_is_left_on_the_canvas()
    {
        Node window = Chat("first", 100);
        window.CanvasPosition = new(20 - window.Width / 2, 500);
        host.Advance(0.3);
        host.PressKey(Key.Escape);
        Assert.False(window.Active);
    }

    [Fact]
    public void Whoever_types_goes_on_when_a_question_comes_that_he_has_not_asked_for()
    {
        TextField field = Chat("chat", 100).Get<TextField>("field");
        Node question = front;
        question.Add(Ui.Dialog("question", Ui.Window("window", Box.On(500, 300, 600, 300), "Lời mời", null,
            Ui.Button("accept", Box.InParent(20, 200, 200, 60), "Tham gia", clicked: () => steps.Add("accepted"), shortcut: Key.Enter)), close: true));
        Popup popup = question.Get<Popup>("question");
        host.Type("field", "xin ");
        popup.Open(); // by itself: a routine has come to its end
        host.Engine.Input.Type("chào");
        host.PressKey(Key.Enter);
        Assert.Equal(("xin chào", true, 0), (field.Text, popup.IsOpen, steps.Count));
        host.Advance(0.5);
        host.Click("question/close");
        host.Advance(0.3);
        host.Engine.Input.Type("!");
        host.PressKey(Key.Enter);
        Assert.Equal("xin chào!", field.Text);

        host.Engine.Panes.OpenWithoutFocus(popup.Open);
        host.PressKey(Key.Enter);
        popup.Open(); // his own
        host.PressKey(Key.Enter); // but he cannot have read it
        host.Advance(0.8);
        Assert.Equal(["chat"], steps);
        host.PressKey(Key.Enter);
        Assert.Equal(["chat", "accepted"], steps);

        popup.Close();
        host.Advance(0.3);
        host.Engine.Panes.OpenWithoutFocus(popup.Open);
        host.Click("question/window/accept"); // on its way the hand was meant for what lay there
        Assert.Equal(2, steps.Count);
        host.Advance(0.3);
        host.Click("question/window/accept");
        Assert.Equal(3, steps.Count);
    }

    [Fact]
    public void Enter_can_follow_at_once_on_the_letter_that_makes_its_button_ready()
    {
        Node chat = Chat("chat", 100);
        Button send = chat.Get<Button>("send");
        chat.Get<TextField>("field").Changed = text => send.Usable = text.Length > 0;
        host.Click("field");
        host.Engine.Input.Type("a");
        host.PressKey(Key.Backspace);
        host.Engine.Input.Type("b");
        host.PressKey(Key.Enter);
        Assert.Equal(["chat"], steps);
    }

    [Fact]
    public void Who_types_on_when_the_chat_has_closed_presses_nothing_else_with_its_Enter()
    {
        Node chat = Chat("chat", 100);
        host.Advance(0.3);
        host.Click("field");
        chat.Active = false;
        host.Advance(0.3);
        host.PressKey(Key.Letter);
        host.PressKey(Key.Enter);
        Assert.Empty(steps);
        host.PressKey(Key.Letter);
        host.PressKey(Key.Escape); // leads back: he has looked
        host.PressKey(Key.Enter);
        host.Advance(0.8);
        host.PressKey(Key.Other); // louder
        host.PressKey(Key.Enter);
        Assert.Equal(["left", "played", "played"], steps);
    }

    [Fact]
    public void What_lies_in_front_of_the_panels_stays_there()
    {
        Node top = new("top", Box.FillParent, Ui.Dialog("lost", Ui.Window("window", Box.On(500, 300, 600, 300), "Mất kết nối", null)));
        front.Add(Ui.Dialog("page", Ui.Window("window", Box.On(500, 300, 600, 300), "Trang", null)));
        host.Root.Add(top);
        host.Find("lost").Get<Popup>().Open();
        host.Find("page").Get<Popup>().Open();
        host.Find("rules").Get<Popup>().Open();
        host.Advance(0.5);
        Assert.Equal(host.Find("lost/window"), host.Engine.Input.NodeAt(new(800, 500)));
        host.Find("lost").Active = false;
        Assert.Equal(host.Find("page/window"), host.Engine.Input.NodeAt(new(800, 500)));
    }

    [Fact]
    public void Windows_of_a_screen_lie_over_all_that_is_open_hold_what_plays_there_and_end_with_it()
    {
        Node game = Chat("game", 300), felt = host.Find("felt");
        Popup page = Ui.Dialog("page", Ui.Window("window", Box.On(500, 300, 600, 300), "Trang", null), close: true).AssignTo(out Node made).Get<Popup>();
        front.Add(made);
        Assert.Equal((true, true), (host.Engine.Panes.IsVisible(game), host.Engine.Panes.IsVisible(felt)));
        host.Engine.Panes.IsWindowMinimised = true;
        Assert.False(host.Engine.Panes.IsVisible(game));
        host.Engine.Panes.IsWindowMinimised = false;

        host.Find("rules").Get<Popup>().Open();
        host.Advance(0.5);
        Assert.False(host.Engine.Panes.IsVisible(game) || host.Engine.Panes.IsVisible(felt));
        Assert.Equal(host.Find("rules/scrim"), host.Engine.Input.NodeAt(TestHost.MiddleOf(game)));
        page.Open();
        host.Engine.Panes.CloseScreenPanes(isPlayerSentBack: true);
        host.Engine.Scenes.Load("table");
        host.Frame();
        Assert.Equal([game.Get<Pane>(), page], host.Engine.Panes.OpenPanes);
        host.Engine.Panes.CloseScreenPanes(isPlayerSentBack: false);
        Assert.Equal([game.Get<Pane>()], host.Engine.Panes.OpenPanes);
    }
}
