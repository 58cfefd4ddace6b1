using static Korval.Engine.Box;

namespace Korval.Boot.Panels;

/// <summary>A text for the player, and what he may answer.</summary>
internal sealed record Notice(string Title, string Text)
{
    /// <summary>The gold button; empty leaves it out.</summary>
    public string Act { get; init; } = "Đồng ý";
    public Action? Acted { get; init; }

    /// <summary>The act leaves the box open, as where a page opens outside.</summary>
    public bool StaysOpen { get; init; }

    /// <summary>The blue button; empty leaves it out.</summary>
    public string Back { get; init; } = "";

    /// <summary>What the blue button does, where it is more than a way back.</summary>
    public Action? Instead { get; init; }

    /// <summary>Closed without either.</summary>
    public Action? Declined { get; init; }

    /// <summary>It is closed by a button alone, and the last of all other words waits, be it said before or after.</summary>
    public bool HasToBeRead { get; init; }

    /// <summary>It was open and is closed, in whatever way.</summary>
    public Action? Read { get; init; }

    /// <summary>Its buttons stand so far from the top at least.</summary>
    public float Below { get; init; }

    /// <summary>There is a red button to close it.</summary>
    public bool Closable { get; init; } = true;

    /// <summary>Nothing is asked: Enter closes it, even if the player last touched something else.</summary>
    public bool OnlyTells => Acted == null && Back.Length == 0 && Declined == null;
}

/// <summary>A box with a text and one or two buttons, as high as its text. What it shows next takes the place of the last.</summary>
internal sealed class NoticeBox : Component
{
    private const float Width = 470, Side = 34, Top = 46, ButtonHeight = 60, LongestText = 480, BelowClose = 12, BesideBar = 18;

    /// <summary>A double press that opened the box must not answer it unread.</summary>
    private const double Unread = 0.3;

    /// <summary>The same where he has been reading another question, with his hand on its button.</summary>
    private const double Exchanged = 1;

    private Notice? shown, waiting;
    private Popup popup = null!;
    private Label title = null!, text = null!;
    private Node window = null!, body = null!;
    private Button act = null!, back = null!, close = null!;

    /// <param name="name">Of its node.</param>
    /// <param name="box">Shows what there is to say.</param>
    /// <param name="stays">A question ends with the screen on which it was asked.</param>
    public static Node Make(string name, out NoticeBox box, Stays stays = Stays.Always)
    {
        box = new();
        Node window = Ui.Window("window", In((Host.CanvasWidth - Width) / 2, 362, Width, 236), " ", box.Decline,
            Ui.Scroll("body", In(Side, Top, Width - 2 * Side, 64), 0,
                new Node("text", In(0, 0, Width - 2 * Side, 64), new Label("", Texts.Body) { Wrap = true, Upright = 0 }.Out(out box.text))).As(out box.body),
            Ui.Button("back", In(Side, 136, 193, ButtonHeight), " ", ButtonColour.Blue, box.GoBack).As(out box.back),
            Ui.Button("act", In(243, 136, 193, ButtonHeight), " ", ButtonColour.Gold, box.Accept, shortcut: Key.Enter).As(out box.act))
            .TitleAs(out box.title).CloseAs(out box.close).As(out box.window);
        Node node = Ui.Dialog(name, window).As(out box.popup).With(box);
        box.popup.Stays = stays;
        box.popup.Scrim.Get<Cover>().Clicked = box.PressBeside;
        return node;
    }

    public bool IsOpen => popup.IsOpen;

    /// <summary>What can be read there now.</summary>
    public string Text => IsOpen ? shown?.Text ?? "" : "";

    public void Show(Notice notice)
    {
        if (IsOpen && shown is { HasToBeRead: true })
        {
            waiting = notice;
            return;
        }

        Notice? before = IsOpen ? shown : null;
        if (notice.HasToBeRead)
        {
            (waiting, before) = (before, null);
        }

        shown = notice;
        title.Text = notice.Title;
        act.Node.SetText(notice.Act);
        back.Node.SetText(notice.Back);
        act.Node.Active = notice.Act.Length > 0;
        back.Node.Active = notice.Back.Length > 0;
        close.Node.Active = notice.Closable;
        ShowText(notice.Text, notice.Below);
        popup.Closes = notice.Closable ? Decline : null;
        popup.IsOnlyWay = !notice.Closable || notice.OnlyTells;
        popup.Open();
        Host.Input.HoldOff(Node, before != null && !notice.OnlyTells ? Exchanged : Unread);
        before?.Declined?.Invoke();
    }

    private void ShowText(string now, float below)
    {
        text.Text = now;
        text.Style = Texts.Body;
        text.Align = Align.Middle;
        text.Maximum = 0;
        bool isLong = text.LineCount > 4;
        if (isLong)
        {
            text.Style = Texts.Secondary.In(Palette.Cream);
            text.Align = Align.Left;
        }
        else
        {
            Balance();
        }

        if (text.PreferredHeight > LongestText)
        {
            text.Maximum = Width - 2 * Side - BesideBar;
        }

        text.Node.Height = MathF.Ceiling(text.PreferredHeight);
        bool one = act.Node.Active != back.Node.Active, none = !act.Node.Active && !back.Node.Active;
        float air = isLong ? BelowClose : one || none ? 0 : 8; // a question stands freer than a word
        float line = text.PreferredHeight / text.LineCount;
        float height = text.Node.Height > LongestText ? MathF.Floor(LongestText / line) * line : Math.Max(32, text.Node.Height);
        float top = Top + air + height + 26 + (isLong ? 0 : air);
        body.Box = In(Side, Top + air, body.Width, height);
        body.Get<ScrollView>().Offset = 0;
        float width = one ? 220 : (Width - 2 * Side - 16) / 2;
        back.Node.Box = In(one ? (Width - width) / 2 : Side, top, width, ButtonHeight);
        act.Node.Box = In(one ? (Width - width) / 2 : Width - Side - width, top, width, ButtonHeight);
        float whole = none ? top + 8 : top + ButtonHeight + 40;
        window.Box = In(window.Box.X, Math.Max(MathF.Round((Host.CanvasHeight - whole) / 2), below - top), Width, whole);
    }

    // Lines of about the same length, instead of a last one with a single word.
    private void Balance()
    {
        int lines = text.LineCount;
        for (float width = text.Node.Width; lines > 1 && width > 160; width -= 16)
        {
            text.Maximum = width - 16;
            if (text.LineCount > lines)
            {
                text.Maximum = width;
                return;
            }
        }
    }

    /// <summary>Closes it as code that knows why: nobody hears of an answer.</summary>
    public void Close()
    {
        shown?.Read?.Invoke();
        (shown, Notice? next, waiting) = (null, waiting, null);
        popup.Close();
        if (next != null)
        {
            Show(next);
        }
    }

    private void Accept()
    {
        Action? acted = shown?.Acted;
        if (shown is not { StaysOpen: true })
        {
            Close();
        }

        acted?.Invoke();
    }

    private void GoBack()
    {
        if (shown?.Instead is { } instead)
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
    private void PressBeside()
    {
        if (shown is { OnlyTells: true, Closable: true, HasToBeRead: false })
        {
            Close();
        }
    }

    private void Decline()
    {
        Action? declined = shown?.Declined;
        Close();
        declined?.Invoke();
    }
}
