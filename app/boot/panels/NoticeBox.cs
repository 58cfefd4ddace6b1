using static Korval.Engine.Box;

namespace Korval.Boot.Panels;

/// <summary>A box with a text and up to two buttons, as high as its text. A new notice replaces the current one.</summary>
internal sealed class NoticeBox : Component
{
    private const float ScrollBarGap = 18;

    /// <summary>How long a new box ignores clicks. Otherwise, the second click of a double click could press one of its buttons.</summary>
    private const double ClickBlockSeconds = 0.3;

    /// <summary>
    /// How long a question ignores clicks if it replaces another notice. The player may be about to click a button of that notice.
    /// </summary>
    private const double ClickBlockAfterReplacementSeconds = 1;

    private Notice? currentNotice;

    /// <summary>Shown after the current notice.</summary>
    private Notice? pendingNotice;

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
        NoticeLayout layout = new(textHeight: 64, lineHeight: 32, isLongText: false, buttonCount: 2, minButtonTop: 0); // until the first notice
        Node window = Ui.Window("window", layout.WindowBox, " ", box.Decline,
            Ui.ScrollArea("body", layout.TextBox, 0,
                new Node("text", InParent(0, 0, layout.TextBox.Width, layout.TextBox.Height),
                    new Label("", TextStyles.Body) { Wrap = true, VerticalAlign = 0 }.AssignTo(out box.text))).AssignTo(out box.body),
            Ui.Button("back", layout.BackButtonBox, " ", ButtonColour.Blue, box.OnBackButtonClicked).AssignTo(out box.backButton),
            Ui.Button("act", layout.AcceptButtonBox, " ", ButtonColour.Gold, box.Accept, shortcut: Key.Enter).AssignTo(out box.acceptButton))
            .AssignTitleTo(out box.title).AssignCloseButtonTo(out box.closeButton).AssignTo(out box.window);
        Node node = Ui.Dialog(name, window).AssignTo(out box.popup).With(box);
        box.popup.AutoClose = autoClose;
        box.popup.Scrim.Get<InputBlocker>().Clicked = box.OnPressedOutside;
        return node;
    }

    public bool IsOpen => popup.IsOpen;

    /// <summary>The text that the box shows; null if the box is closed.</summary>
    public string? Text => IsOpen ? currentNotice?.Text : null;

    public void Show(Notice notice)
    {
        Notice? openNotice = IsOpen ? currentNotice : null;
        if (openNotice is { HasToBeRead: true })
        {
            pendingNotice = notice;
        }
        else if (notice.HasToBeRead)
        {
            pendingNotice = openNotice;
            Display(notice, ClickBlockSeconds);
        }
        else
        {
            bool isQuestionAfterNotice = openNotice != null && !notice.IsInformational;
            Display(notice, isQuestionAfterNotice ? ClickBlockAfterReplacementSeconds : ClickBlockSeconds);
            openNotice?.Declined?.Invoke();
        }
    }

    private void Display(Notice notice, double clickBlockSeconds)
    {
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
        Host.Input.BlockPresses(Node, clickBlockSeconds);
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

        if (text.PreferredHeight > NoticeLayout.MaxTextHeight)
        {
            text.MaxWidth = NoticeLayout.TextWidth - ScrollBarGap;
        }

        text.Node.Height = MathF.Ceiling(text.PreferredHeight);
        int buttonCount = (acceptButton.Node.Active ? 1 : 0) + (backButton.Node.Active ? 1 : 0);
        NoticeLayout layout = new(text.Node.Height, text.PreferredHeight / text.LineCount, isLong, buttonCount, minButtonTop);
        body.Box = layout.TextBox;
        body.Get<ScrollView>().Offset = 0;
        backButton.Node.Box = layout.BackButtonBox;
        acceptButton.Node.Box = layout.AcceptButtonBox;
        window.Box = layout.WindowBox;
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
