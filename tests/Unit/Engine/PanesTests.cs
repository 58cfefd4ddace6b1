/*
 * Checks which window, dialog or button receives keys and clicks when several are open, and which
 * of them close or count as visible when the screen changes. The constructor puts a screen behind
 * two layers, one for windows and one for panels, and the tests add chats and dialogs to these.
 * Buttons write to the shared list of clicks, so its content and order tell who received each
 * Enter or Escape. Several tests depend on short waits, because a newly opened button ignores
 * input at first.
 */
using Korval.Look;

namespace Korval.Tests.Engine;

public sealed class PanesTests : IDisposable
{
    private readonly TestHost host = new();
    private readonly List<string> clicks = [];
    /// <summary>
    /// The order in which the constructor adds the layers decides what is drawn and hit in front,
    /// so panels cover windows.
    /// </summary>
    private readonly Node windowLayer = new("behind", Box.FillParent), panelLayer = new("front", Box.FillParent);

    /// <summary>
    /// Both scenes are built by the same method and differ in name, which is enough to test a
    /// change of screen. The frame at the end lets the loaded screen appear before a test looks for
    /// its nodes.
    /// </summary>
    public PanesTests()
    {
        host.Engine.Scenes.Add("list", () => CreateScreen("list"));
        host.Engine.Scenes.Add("table", () => CreateScreen("table"));
        host.Root.Add(windowLayer, panelLayer);
        host.Engine.Panes.PanelLayer = panelLayer;
        host.Engine.Scenes.Load("list");
        host.RunFrame();
    }

    public void Dispose() => host.Dispose();

    /// <summary>
    /// The play and back buttons have Enter and Escape as shortcuts, so they take these keys when
    /// no window claims them. The felt blocks input and serves as a surface whose visibility can be
    /// asked for.
    /// </summary>
    private Node CreateScreen(string name) => new(name, Box.FillParent,
        new Node("felt", Box.InParent(0, 0, 1706, 700), new InputBlocker()),
        Ui.Button("play", Box.InParent(1400, 880, 200, 60), "Đánh", clicked: () => clicks.Add("played"), shortcut: Key.Enter),
        Ui.Button("back", Box.InParent(20, 880, 200, 60), "Về", clicked: () => clicks.Add("left"), shortcut: Key.Escape),
        Ui.Dialog("rules", Ui.Window("window", Box.OnCanvas(500, 300, 600, 300), "Luật", null), closesOnOutsidePress: true));

    /// <summary>Opens a window with a text field and a send button, which Enter clicks. Several such windows can be open side by side.</summary>
    private Node CreateChat(string name, float x)
    {
        Node window = Ui.Window(name, Box.InParent(x, 200, 300, 300), "", null,
            Ui.Field("field", Box.InParent(20, 40, 200, 58)),
            Ui.Button("send", Box.InParent(20, 200, 200, 60), "Gửi", clicked: () => clicks.Add(name), shortcut: Key.Enter));
        // The pane makes the window take part in the handling of keys. Escape reaches
        // CloseRequested, which merely deactivates the node, and a press raises the whole window
        // within its layer.
        windowLayer.Add(window.With(new Pane { CloseRequested = () => window.Active = false, NodeToBringToFront = window }));
        return window;
    }

    /// <summary>
    /// The number field moves into a keypad that is a pane of its own. When the keypad closes, the
    /// focus must not fall back to the chat field, although that field takes the focus on a press
    /// of its window; the remaining digits are dropped.
    /// </summary>
    [Fact]
    public void Digits_typed_after_a_keypad_has_closed_do_not_go_to_the_chat()
    {
        Node chat = CreateChat("chat", 100), window = CreateChat("window", 500);
        TextField chatField = chat.Get<TextField>("field"), numberField = window.Get<TextField>("field");
        chatField.GetsFocusWhenWindowPressed = true;
        Node keypad = Ui.Window("pad", Box.InParent(0, 100, 290, 90), "", null, numberField.Node, new Pane());
        window.Add(keypad);
        host.Advance(0.3);
        host.Click(chatField.Node);
        host.Click(numberField.Node);
        host.Engine.Input.TypeText("5");
        host.RunFrame();
        keypad.Active = false;
        host.Engine.Input.TypeText("000");
        host.RunFrame();
        Assert.Equal(("5", ""), (numberField.Text, chatField.Text));
    }

    [Fact]
    public void The_Enter_key_goes_to_the_last_touched_window_and_Escape_to_the_last_opened_one()
    {
        Node first = CreateChat("first", 100), second = CreateChat("second", 200);
        host.Advance(0.3);
        host.PressKey(Key.Enter);
        // The windows span 100 to 400 and 200 to 500. The point 140 left of the first one's centre
        // is at 110, where the second does not cover it.
        host.ClickAt(TestHost.GetCentre(first) - new System.Numerics.Vector2(140, 0));
        host.PressKey(Key.Enter);
        Assert.Equal(first, windowLayer.Children[^1]);
        // Pressing outside both windows gives Enter back to the screen, which plays, while Escape
        // still closes the window opened last, the second, even though the first was touched
        // later.
        host.ClickAt(new(1600, 900));
        host.PressKey(Key.Enter);
        host.PressKey(Key.Escape);
        Assert.Equal((true, false), (first.Active, second.Active));
        host.PressKey(Key.Escape);
        // With both windows closed, this Escape reaches the back button.
        host.PressKey(Key.Escape);
        Assert.Equal(["second", "first", "played", "left"], clicks);
    }

    [Fact]
    public void The_Escape_key_closes_a_window_dragged_almost_off_the_screen()
    {
        Node window = CreateChat("first", 100);
        // For a width of 300 this is 20 - 150 = -130, so part of the window hangs off the left
        // edge and only the rest can be seen. It must still count as open for Escape.
        window.CanvasPosition = new(20 - window.Width / 2, 500);
        host.Advance(0.3);
        host.PressKey(Key.Escape);
        Assert.False(window.Active);
    }

    [Fact]
    public void A_dialog_opened_by_the_program_does_not_interrupt_typing()
    {
        TextField field = CreateChat("chat", 100).Get<TextField>("field");
        Node dialogLayer = panelLayer;
        dialogLayer.Add(Ui.Dialog("question", Ui.Window("window", Box.OnCanvas(500, 300, 600, 300), "Lời mời", null,
            Ui.Button("accept", Box.InParent(20, 200, 200, 60), "Tham gia", clicked: () => clicks.Add("accepted"), shortcut: Key.Enter)), hasCloseButton: true));
        Popup popup = dialogLayer.Get<Popup>("question");
        host.EnterText("field", "xin ");
        popup.Open(); // opened by the program, for example by a routine
        host.Engine.Input.TypeText("chào");
        host.PressKey(Key.Enter);
        // Neither the accept button nor the send button was clicked: the dialog is open and has
        // not taken the focus from the field.
        Assert.Equal(("xin chào", true, 0), (field.Text, popup.IsOpen, clicks.Count));
        host.Advance(0.5);
        host.Click("question/close");
        host.Advance(0.3);
        // Closing the dialog gives the focus back to the chat field, so typing goes on without
        // another click on it.
        host.Engine.Input.TypeText("!");
        host.PressKey(Key.Enter);
        Assert.Equal("xin chào!", field.Text);

        host.Engine.Panes.OpenWithoutFocus(popup.Open);
        host.PressKey(Key.Enter);
        popup.Open(); // opened by the player
        host.PressKey(Key.Enter); // ignored: the player cannot have read the dialog yet
        host.Advance(0.8);
        // Of the Enter presses since the dialog was closed, one has clicked the chat's button and
        // none has accepted the invitation.
        Assert.Equal(["chat"], clicks);
        host.PressKey(Key.Enter);
        Assert.Equal(["chat", "accepted"], clicks);

        popup.Close();
        host.Advance(0.3);
        // Clicks are held back for a moment after opening, just as keys are; the same click counts
        // after 0.3 seconds.
        host.Engine.Panes.OpenWithoutFocus(popup.Open);
        host.Click("question/window/accept"); // ignored: the pointer was moving to what had been there before
        Assert.Equal(2, clicks.Count);
        host.Advance(0.3);
        host.Click("question/window/accept");
        Assert.Equal(3, clicks.Count);
    }

    [Fact]
    public void The_Enter_key_clicks_a_new_button_immediately_only_if_typing_has_enabled_it()
    {
        Node chat = CreateChat("chat", 100);
        Button send = chat.Get<Button>("send");
        // Deleting the "a" disables the button and typing "b" enables it again just before Enter.
        // Since the player's own typing did this, the click must not be delayed as it is for a
        // button that appears by itself.
        chat.Get<TextField>("field").Changed = text => send.Usable = text.Length > 0;
        host.Click("field");
        host.Engine.Input.TypeText("a");
        host.PressKey(Key.Backspace);
        host.Engine.Input.TypeText("b");
        host.PressKey(Key.Enter);
        Assert.Equal(["chat"], clicks);

        host.Advance(1);
        CreateChat("other", 500);
        host.PressKey(Key.Enter); // ignored: the player cannot have seen the new button yet
        Assert.Equal(["chat"], clicks);
        host.Advance(0.3);
        host.PressKey(Key.Enter);
        Assert.Equal(["chat", "other"], clicks);
    }

    [Fact]
    public void The_Enter_key_clicks_nothing_if_the_chat_has_closed_during_typing()
    {
        Node chat = CreateChat("chat", 100);
        host.Advance(0.3);
        host.Click("field");
        chat.Active = false;
        host.Advance(0.3);
        // A typed character shows that the player still believes the chat is open, so the
        // following Enter must not play by accident.
        host.PressKey(Key.Character);
        host.PressKey(Key.Enter);
        Assert.Empty(clicks);
        host.PressKey(Key.Character);
        host.PressKey(Key.Escape); // clicks the back button, so the player is looking at the screen
        host.PressKey(Key.Enter);
        host.Advance(0.8);
        host.PressKey(Key.Other); // a key that types no character, such as a volume key
        host.PressKey(Key.Enter);
        // Escape ends that protection by clicking a button of the screen, and a key without a
        // character does not start it again, so the last two Enter presses both play.
        Assert.Equal(["left", "played", "played"], clicks);
    }

    /// <summary>
    /// The dialogs share one place and open from the front layer to the back. The layer must
    /// decide, not the time of opening: with the message gone, the page is hit and not the rules,
    /// which opened last.
    /// </summary>
    [Fact]
    public void Windows_of_a_screen_open_behind_panels_and_messages()
    {
        Node messageLayer = new("top", Box.FillParent, Ui.Dialog("lost", Ui.Window("window", Box.OnCanvas(500, 300, 600, 300), "Mất kết nối", null)));
        panelLayer.Add(Ui.Dialog("page", Ui.Window("window", Box.OnCanvas(500, 300, 600, 300), "Trang", null)));
        host.Root.Add(messageLayer);
        host.Find("lost").Get<Popup>().Open();
        host.Find("page").Get<Popup>().Open();
        host.Find("rules").Get<Popup>().Open();
        host.Advance(0.5);
        Assert.Equal(host.Find("lost/window"), host.Engine.Input.FindNodeAt(new(800, 500)));
        host.Find("lost").Active = false;
        Assert.Equal(host.Find("page/window"), host.Engine.Input.FindNodeAt(new(800, 500)));
    }

    [Fact]
    public void A_dialog_of_a_screen_covers_mini_games_and_closes_with_the_screen()
    {
        Node game = CreateChat("game", 300), tableSurface = host.Find("felt");
        Popup page = Ui.Dialog("page", Ui.Window("window", Box.OnCanvas(500, 300, 600, 300), "Trang", null), hasCloseButton: true).AssignTo(out Node pageNode).Get<Popup>();
        panelLayer.Add(pageNode);
        Assert.Equal((true, true), (host.Engine.Panes.IsVisible(game), host.Engine.Panes.IsVisible(tableSurface)));
        host.Engine.IsWindowMinimised = true;
        Assert.False(host.Engine.Panes.IsVisible(game));
        host.Engine.IsWindowMinimised = false;

        host.Find("rules").Get<Popup>().Open();
        host.Advance(0.5);
        Assert.False(host.Engine.Panes.IsVisible(game) || host.Engine.Panes.IsVisible(tableSurface));
        // The scrim of a screen's dialog also covers the window layer, although the screen lies
        // behind that layer while no dialog is open.
        Assert.Equal(host.Find("rules/scrim"), host.Engine.Input.FindNodeAt(TestHost.GetCentre(game)));
        page.Open();
        host.Engine.Panes.ClosePanesForScreenChange(isAutomaticChange: true);
        host.Engine.Scenes.Load("table");
        host.RunFrame();
        // After an automatic change the rules are gone with their screen, while the game and the
        // page stay, listed in the order of opening.
        Assert.Equal([game.Get<Pane>(), page], host.Engine.Panes.OpenPanes);
        // A change that is not automatic closes the page too, but leaves the game window open.
        host.Engine.Panes.ClosePanesForScreenChange(isAutomaticChange: false);
        Assert.Equal([game.Get<Pane>()], host.Engine.Panes.OpenPanes);
    }
}
