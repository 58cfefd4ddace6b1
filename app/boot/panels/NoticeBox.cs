using static Korval.Engine.Box;

namespace Korval.Boot.Panels;

/// <summary>A text for the player, and what he may answer.</summary>
internal sealed record Notice(string Title, string Text)
{
    /// <summary>The gold button; empty leaves it out.</summary>
    public string AcceptText { get; init; } = "Đồng ý";
    public Action? Accepted { get; init; }

    /// <summary>The act leaves the box open, as where a page opens outside.</summary>
    public bool StaysOpen { get; init; }

    /// <summary>The blue button; empty leaves it out.</summary>
    public string Back { get; init; } = "";

    /// <summary>What the blue button does, where it is more than a way back.</summary>
    public Action? BackClicked { get; init; }

    /// <summary>Closed without either.</summary>
    public Action? Declined { get; init; }

    /// <summary>It is closed by a button alone, and the last of all other words waits, be it said before or after.</summary>
    public bool HasToBeRead { get; init; }

    /// <summary>It was open and is closed, in whatever way.</summary>
    public Action? Closed { get; init; }

    /// <summary>Its buttons stand so far from the top at least.</summary>
    public float MinButtonTop { get; init; }

    /// <summary>There is a red button to close it.</summary>
    public bool IsClosable { get; init; } = true;

    /// <summary>Nothing is asked: Enter closes it, even if the player last touched something else.</summary>
    public bool IsInformational => Accepted == null && Back.Length == 0 && Declined == null;
}

/// <summary>A box with a text and one or two buttons, as high as its text. What it shows next takes the place of the last.</summary>
internal sealed class NoticeBox : Component
{
    private const float Width = 470, SideMargin = 34, TopMargin = 46, ButtonHeight = 60, MaxTextHeight = 480, CloseButtonGap = 12, ScrollBarGap = 18;

    /// <summary>A double press that opened the box must not answer it unread.</summary>
    private const double InputDelaySeconds = 0.3;

    /// <summary>The same where he has been reading another question, with his hand on its button.</summary>
    private const double LongInputDelaySeconds = 1;

    private Notice? currentNotice, pendingNotice;
    private Popup popup = null!;
    private Label title = null!, text = null!;
    private Node window = null!, body = null!;
    private Button accept = null!, back = null!, close = null!;

    /// <param name="name">Of its node.</param>
    /// <param name="box">Shows what there is to say.</param>
    /// <param name="autoClose">A question ends with the screen on which it was asked.</param>
    public static Node Make(string name, out NoticeBox box, AutoClose autoClose = AutoClose.Never)
    {
        box = new();
        Node window = Ui.Window("window", InParent((Host.CanvasWidth - Width) / 2, 362, Width, 236), " ", box.Decline,
            Ui.Scroll("body", InParent(SideMargin, TopMargin, Width - 2 * SideMargin, 64), 0,
                new Node("text", InParent(0, 0, Width - 2 * SideMargin, 64), new Label("", TextStyles.Body) { Wrap = true, VerticalAlign = 0 }.AssignTo(out box.text))).AssignTo(out box.body),
            Ui.Button("back", InParent(SideMargin, 136, 193, ButtonHeight), " ", ButtonColour.Blue, box.GoBack).AssignTo(out box.back),
            Ui.Button("act", InParent(243, 136, 193, ButtonHeight), " ", ButtonColour.Gold, box.Accept, shortcut: Key.Enter).AssignTo(out box.accept))
            .AssignTitleTo(out box.title).AssignCloseButtonTo(out box.close).AssignTo(out box.window);
        Node node = Ui.Dialog(name, window).AssignTo(out box.popup).With(box);
        box.popup.AutoClose = autoClose;
        box.popup.Scrim.Get<InputBlocker>().Clicked = box.OnPressedOutside;
        return node;
    }

    public bool IsOpen => popup.IsOpen;

    /// <summary>What can be read there now.</summary>
    public string Text => IsOpen ? currentNotice?.Text ?? "" : "";

    public void Show(Notice notice)
    {
        if (IsOpen && currentNotice is { HasToBeRead: true })
        {
            pendingNotice = notice;
            return;
        }

        Notice? before = IsOpen ? currentNotice : null;
        if (notice.HasToBeRead)
        {
            (pendingNotice, before) = (before, null);
        }

        currentNotice = notice;
        title.Text = notice.Title;
        accept.Node.SetText(notice.AcceptText);
        back.Node.SetText(notice.Back);
        accept.Node.Active = notice.AcceptText.Length > 0;
        back.Node.Active = notice.Back.Length > 0;
        close.Node.Active = notice.IsClosable;
        ShowText(notice.Text, notice.MinButtonTop);
        popup.CloseRequested = notice.IsClosable ? Decline : null;
        popup.HasEnterPriority = !notice.IsClosable || notice.IsInformational;
        popup.Open();
        Host.Input.BlockPresses(Node, before != null && !notice.IsInformational ? LongInputDelaySeconds : InputDelaySeconds);
        before?.Declined?.Invoke();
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
            BalanceLines();
        }

        if (text.PreferredHeight > MaxTextHeight)
        {
            text.MaxWidth = Width - 2 * SideMargin - ScrollBarGap;
        }

        text.Node.Height = MathF.Ceiling(text.PreferredHeight);
        bool one = accept.Node.Active != back.Node.Active, none = !accept.Node.Active && !back.Node.Active;
        float air = isLong ? CloseButtonGap : one || none ? 0 : 8; // a question stands freer than a word
        float line = text.PreferredHeight / text.LineCount;
        float height = text.Node.Height > MaxTextHeight ? MathF.Floor(MaxTextHeight / line) * line : Math.Max(32, text.Node.Height);
        float top = TopMargin + air + height + 26 + (isLong ? 0 : air);
        body.Box = InParent(SideMargin, TopMargin + air, body.Width, height);
        body.Get<ScrollView>().Offset = 0;
        float width = one ? 220 : (Width - 2 * SideMargin - 16) / 2;
        back.Node.Box = InParent(one ? (Width - width) / 2 : SideMargin, top, width, ButtonHeight);
        accept.Node.Box = InParent(one ? (Width - width) / 2 : Width - SideMargin - width, top, width, ButtonHeight);
        float whole = none ? top + 8 : top + ButtonHeight + 40;
        window.Box = InParent(window.Box.X, Math.Max(MathF.Round((Host.CanvasHeight - whole) / 2), minButtonTop - top), Width, whole);
    }

    // Lines of about the same length, instead of a last one with a single word.
    private void BalanceLines()
    {
        int lines = text.LineCount;
        for (float width = text.Node.Width; lines > 1 && width > 160; width -= 16)
        {
            text.MaxWidth = width - 16;
            if (text.LineCount > lines)
            {
                text.MaxWidth = width;
                return;
            }
        }
    }

    /// <summary>Closes it as code that knows why: nobody hears of an answer.</summary>
    public void Close()
    {
        currentNotice?.Closed?.Invoke();
        (currentNotice, Notice? next, pendingNotice) = (null, pendingNotice, null);
        popup.Close();
        if (next != null)
        {
            Show(next);
        }
    }

    private void Accept()
    {
        Action? acted = currentNotice?.Accepted;
        if (currentNotice is not { StaysOpen: true })
        {
            Close();
        }

        acted?.Invoke();
    }

    private void GoBack()
    {
        if (currentNotice?.BackClicked is { } instead)
        {
            Close();
            instead();
        }
        else
        {
            Decline();
        }
    }

    // The hurried player goes on with any press.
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
