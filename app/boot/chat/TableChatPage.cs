/*
 * Builds the table tab and wires its buttons to the `ChatBox` above it. `MakeNode` lays out the
 * nodes once and hands those that change later to the component. `OnCreated` sets the handlers
 * that stay the same, while `OnEnable` closes the emoticon panel and refills the quick messages
 * from the current table's game.
 */
using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>The table tab of the chat, with up to eight ready-made messages of the game and twenty emoticons.</summary>
internal sealed class TableChatPage(Node[] quickMessages, Node emoticons, Node openButton, Node closeButton) : Component
{
    /// <summary>
    /// Searched for on each use, so the page must sit below a `ChatBox` by the time a message or
    /// emoticon is clicked.
    /// </summary>
    private ChatBox ChatBox => Node.FindUpwards<ChatBox>()!;

    public static Node MakeNode(ChatRooms rooms)
    {
        // The third position is reserved for the emoticon button.
        Box GetButtonBox(int index) => OnCanvas(54 + index % 3 * 204, 458 + index / 3 * 50, 192, 42);
        // Indices from 2 on skip a position: button 2 takes position 3, at x 54 and y 508, and
        // button 7 takes position 8, the last of three rows. The blank caption stays until
        // `OnEnable` sets a text.
        Node[] quickMessages =
        [
            .. Enumerable.Range(0, 8).Select(i => Ui.Button($"quick{i}", GetButtonBox(i < 2 ? i : i + 1), " ", ButtonColour.Blue, fontSize: 17)),
        ];

        Surface background = new("#121A52", 16) { Line = Palette.GoldLeaf, Shadow = (4, 4, 0.45f) };
        Node emoticons = Ui.Surface("emoticons", OnCanvas(60, 322, 588, 118), background, new InputBlocker(), new Pane());
        emoticons.Pivot = new(0.5f, 0); // the panel grows upwards from the button below it
        for (int i = 0; i < Emoticons.Codes.Count; i++)
        {
            string code = Emoticons.Codes[i];
            // Ten to a row: emoticon 13 is centred at x 93 + 3 * 58 = 267 and y 355 + 52 = 407. A
            // third row would be centred at 459, below the panel's end at 440.
            Box box = AroundPointOnCanvas(93 + i % 10 * 58, 355 + i / 10 * 52, 26);
            emoticons.Add(Ui.Picture(code.Trim(':'), box, Emoticons.GetPictureName(code), null,
                new Button(),
                new EmoticonHoverLook(),
                new FocusRingOverlay(26)));
        }

        Node openButton = Ui.Button("open emoticons", GetButtonBox(2), "Biểu cảm", ButtonColour.Blue, icon: "emoticon", fontSize: 17);
        // Shares its box with the open button; `ShowEmoticons` keeps just one of them active.
        Node closeButton = Ui.Button("close emoticons", GetButtonBox(2), "Biểu cảm", icon: "emoticon", fontSize: 17);
        return Ui.Group("table", FillParent,
            ChatMessageList.MakeNode("lines", OnCanvas(54, 212, 600, 234), "Chào cả bàn một tiếng đi nào!", rooms, ChatChannel.Table),
            Ui.Group("quick messages", FillParent, [.. quickMessages]),
            openButton, closeButton, emoticons)
            .With(new TableChatPage(quickMessages, emoticons, openButton, closeButton));
    }

    protected override void OnCreated()
    {
        openButton.Get<Button>().Clicked = () => ShowEmoticons(true);
        closeButton.Get<Button>().Clicked = emoticons.Get<Pane>().CloseRequested = () => ShowEmoticons(false);
        // Pairs by position, so the panel's children must stay in the order of `Emoticons.Codes`.
        foreach ((Node emoticon, string code) in emoticons.Children.Zip(Emoticons.Codes))
        {
            emoticon.Get<Button>().Clicked = () => ChatBox.SendEmoticon(code);
        }
    }

    protected override void OnEnable()
    {
        ShowEmoticons(false);
        IReadOnlyList<string> texts = Host.Get<SessionData>().table?.Game.QuickChatTexts ?? [];
        // Runs over the buttons, not the texts: with five texts the last three buttons are hidden,
        // a ninth text would be ignored, and without a table no button shows.
        for (int i = 0; i < quickMessages.Length; i++)
        {
            quickMessages[i].Active = i < texts.Count;
            if (i < texts.Count)
            {
                // The handler captures this local because `i` is shared by all rounds of the loop
                // and would be past the end by the time of a click.
                string text = texts[i];
                quickMessages[i].SetText(text);
                quickMessages[i].Get<Button>().Clicked = () => ChatBox.SendQuickMessage(text);
            }
        }
    }

    private void ShowEmoticons(bool show)
    {
        emoticons.Active = show;
        closeButton.Active = show;
        openButton.Active = !show;
        if (show)
        {
            emoticons.Alpha = 0;
            emoticons.Scale = new(1, 0.3f);
            emoticons.FadeTo(1, 0.16);
            emoticons.ScaleTo(1, 0.16).With(Ease.CubicOut);
        }
    }

    /// <summary>Enlarges an emoticon while the pointer is over it.</summary>
    private sealed class EmoticonHoverLook : ControlLook
    {
        /// <summary>
        /// Grows the 52 wide picture to 60. Its half, 30, plus a neighbour's 26 stays below the
        /// spacing of 58, so they don't touch.
        /// </summary>
        protected override void OnStateChanged(ControlState state, bool immediately) =>
            Node.ZoomTo(state switch { ControlState.Hover => 60f / 52, ControlState.Pressed => 0.95f, _ => 1 }, immediately ? 0 : 0.1);
    }
}
