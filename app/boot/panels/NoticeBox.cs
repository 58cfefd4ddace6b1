using static Korval.Engine.Box;

namespace Korval.Boot.Panels;

/// <summary>A text for the player, and the buttons with which they can reply.</summary>
internal sealed record Notice(string Title, string Text)
{
    /// <summary>The text of the gold button; if empty, there is no such button.</summary>
    public string AcceptButtonText { get; init; } = "Đồng ý";
    public Action? Accepted { get; init; }

    /// <summary>Whether the box stays open after a click on the gold button, for example if the button opens a web page.</summary>
    public bool StaysOpenAfterAccept { get; init; }

    /// <summary>The text of the blue button; if empty, there is no such button.</summary>
    public string BackButtonText { get; init; } = "";

    /// <summary>Called when the blue button is clicked. If null, the button calls <see cref="Declined"/> instead.</summary>
    public Action? BackClicked { get; init; }

    /// <summary>Called when the player declines or closes the box, and when another notice replaces this one.</summary>
    public Action? Declined { get; init; }

    /// <summary>
    /// Whether the player must close the box before another notice is shown. Of the notices that arrive meanwhile, only the latest is
    /// shown then. A click outside the box does not close it.
    /// </summary>
    public bool HasToBeRead { get; init; }

    /// <summary>Called when the box closes, no matter how. Not called when another notice replaces this one.</summary>
    public Action? Closed { get; init; }

    /// <summary>The minimum distance of the buttons from the upper edge of the screen.</summary>
    public float MinButtonTop { get; init; }

    /// <summary>Whether there is a red button that closes the box.</summary>
    public bool IsClosable { get; init; } = true;

    /// <summary>
    /// Whether the notice only informs the player. The Enter key then closes it, even if the player has clicked another window since.
    /// </summary>
    public bool IsInformational => Accepted == null && BackButtonText.Length == 0 && Declined == null;
}

/// <summary>A box with a text and up to two buttons, as high as its text. A new notice replaces the current one.</summary>
internal sealed class NoticeBox : Component
{
    private const float Width = 470, SideMargin = 34, TopMargin = 46, ButtonHeight = 60;
    private const float MaxTextHeight = 480, CloseButtonGap = 12, ScrollBarGap = 18;

    /// <summary>How long a new box ignores clicks. Otherwise, the second click of a double click could press one of its buttons.</summary>
    private const double ClickBlockSeconds = 0.3;

    /// <summary>
    /// How long a question ignores clicks if it replaces another notice. The player may be about to click a button of that notice.
    /// </summary>
    private const double ClickBlockAfterReplacementSeconds = 1;

    private Notice? currentNotice, pendingNotice;
    private Popup popup = null!;
    private Label title = null!, text = null!;
    private Node window = null!, body = null!;
    private Button acceptButton = null!, backButton = null!, closeButton = null!;

    /// <param name="name">The name of the node.</param>
    /// <param name="box">The component that shows notices in the new node.</param>
    /// <param name="autoClose">When the box closes by itself. Questions close with the screen on which they were asked.</param>
    public static Node MakeNode(string name, out NoticeBox box, AutoClose autoClose = AutoClose.Never)
    {
        box = new();
        Node window = Ui.Window("window", InParent((Host.CanvasWidth - Width) / 2, 362, Width, 236), " ", box.Decline,
            Ui.ScrollArea("body", InParent(SideMargin, TopMargin, Width - 2 * SideMargin, 64), 0,
                new Node("text", InParent(0, 0, Width - 2 * SideMargin, 64),
                    new Label("", TextStyles.Body) { Wrap = true, VerticalAlign = 0 }.AssignTo(out box.text))).AssignTo(out box.body),
            Ui.Button("back", InParent(SideMargin, 136, 193, ButtonHeight), " ", ButtonColour.Blue, box.OnBackButtonClicked)
                .AssignTo(out box.backButton),
            Ui.Button("act", InParent(243, 136, 193, ButtonHeight), " ", ButtonColour.Gold, box.Accept, shortcut: Key.Enter)
                .AssignTo(out box.acceptButton))
            .AssignTitleTo(out box.title).AssignCloseButtonTo(out box.closeButton).AssignTo(out box.window);
        Node node = Ui.Dialog(name, window).AssignTo(out box.popup).With(box);
        box.popup.AutoClose = autoClose;
        box.popup.Scrim.Get<InputBlocker>().Clicked = box.OnPressedOutside;
        return node;
    }

    public bool IsOpen => popup.IsOpen;

    /// <summary>The text that the box shows; empty if the box is closed.</summary>
    public string Text => IsOpen ? currentNotice?.Text ?? "" : "";

    public void Show(Notice notice)
    {
        if (IsOpen && currentNotice is { HasToBeRead: true })
        {
            pendingNotice = notice;
            return;
        }

        Notice? replacedNotice = IsOpen ? currentNotice : null;
        if (notice.HasToBeRead)
        {
            pendingNotice = replacedNotice;
            replacedNotice = null;
        }

        currentNotice = notice;
        title.Text = notice.Title;
        acceptButton.Node.SetText(notice.AcceptButtonText);
        backButton.Node.SetText(notice.BackButtonText);
        acceptButton.Node.Active = notice.AcceptButtonText.Length > 0;
        backButton.Node.Active = notice.BackButtonText.Length > 0;
        closeButton.Node.Active = notice.IsClosable;
        ShowText(notice.Text, notice.MinButtonTop);
        popup.CloseRequested = notice.IsClosable ? Decline : null;
        popup.HasEnterKeyPriority = !notice.IsClosable || notice.IsInformational;
        popup.Open();
        Host.Input.BlockPresses(Node, replacedNotice != null && !notice.IsInformational ? ClickBlockAfterReplacementSeconds : ClickBlockSeconds);
        replacedNotice?.Declined?.Invoke();
    }

    private void ShowText(string newText, float minButtonTop)
    {
        text.Text = newText;
        text.Style = TextStyles.Body;
        text.Align = Align.Centre;
        text.MaxWidth = 0;
        bool isLong = text.LineCount > 4;
        if (isLong)
        {
            text.Style = TextStyles.Secondary.WithFill(Palette.Cream);
            text.Align = Align.Left;
        }
        else
        {
            EqualizeLineLengths();
        }

        if (text.PreferredHeight > MaxTextHeight)
        {
            text.MaxWidth = Width - 2 * SideMargin - ScrollBarGap;
        }

        text.Node.Height = MathF.Ceiling(text.PreferredHeight);
        bool hasOneButton = acceptButton.Node.Active != backButton.Node.Active;
        bool hasNoButton = !acceptButton.Node.Active && !backButton.Node.Active;
        float padding = hasOneButton || hasNoButton ? 0 : 8; // a text above two buttons has more space around it
        if (isLong)
        {
            padding = CloseButtonGap;
        }

        float lineHeight = text.PreferredHeight / text.LineCount;
        float textHeight = text.Node.Height > MaxTextHeight
            ? MathF.Floor(MaxTextHeight / lineHeight) * lineHeight
            : Math.Max(32, text.Node.Height);
        float buttonTop = TopMargin + padding + textHeight + 26 + (isLong ? 0 : padding);
        body.Box = InParent(SideMargin, TopMargin + padding, body.Width, textHeight);
        body.Get<ScrollView>().Offset = 0;
        float buttonWidth = hasOneButton ? 220 : (Width - 2 * SideMargin - 16) / 2;
        float singleButtonLeft = (Width - buttonWidth) / 2;
        float acceptButtonLeft = hasOneButton ? singleButtonLeft : Width - SideMargin - buttonWidth;
        backButton.Node.Box = InParent(hasOneButton ? singleButtonLeft : SideMargin, buttonTop, buttonWidth, ButtonHeight);
        acceptButton.Node.Box = InParent(acceptButtonLeft, buttonTop, buttonWidth, ButtonHeight);
        float windowHeight = hasNoButton ? buttonTop + 8 : buttonTop + ButtonHeight + 40;
        float windowTop = Math.Max(MathF.Round((Host.CanvasHeight - windowHeight) / 2), minButtonTop - buttonTop);
        window.Box = InParent(window.Box.X, windowTop, Width, windowHeight);
    }

    // Makes all lines about equally long, so that the last one is not a single word.
    private void EqualizeLineLengths()
    {
        int lineCount = text.LineCount;
        for (float width = text.Node.Width; lineCount > 1 && width > 160; width -= 16)
        {
            text.MaxWidth = width - 16;
            if (text.LineCount > lineCount)
            {
                text.MaxWidth = width;
                return;
            }
        }
    }

    /// <summary>Closes the box from code: the notice is neither accepted nor declined.</summary>
    public void Close()
    {
        currentNotice?.Closed?.Invoke();
        Notice? nextNotice = pendingNotice;
        currentNotice = null;
        pendingNotice = null;
        popup.Close();
        if (nextNotice != null)
        {
            Show(nextNotice);
        }
    }

    private void Accept()
    {
        Action? accepted = currentNotice?.Accepted;
        if (currentNotice is not { StaysOpenAfterAccept: true })
        {
            Close();
        }

        accepted?.Invoke();
    }

    private void OnBackButtonClicked()
    {
        if (currentNotice?.BackClicked is { } backClicked)
        {
            Close();
            backClicked();
        }
        else
        {
            Decline();
        }
    }

    // A click outside the box closes a notice that only informs the player.
    private void OnPressedOutside()
    {
        if (currentNotice is { IsInformational: true, IsClosable: true, HasToBeRead: false })
        {
            Close();
        }
    }

    private void Decline()
    {
        Action? declined = currentNotice?.Declined;
        Close();
        declined?.Invoke();
    }
}
