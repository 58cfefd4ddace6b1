using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>Shows refunds, wins and losses at the bottom of the window. While a message is visible, it replaces other controls.</summary>
/// <param name="replacedControls">The controls that slide out while a message is visible.</param>
internal sealed class NoticeBar(Node[] replacedControls) : Component
{
    private const double FadeSeconds = 0.12, SlideSeconds = 0.2;
    private Node messagePanel = null!, winPanel = null!;
    private Picture picture = null!;
    private Label text = null!;
    private CountUp gold = null!;
    private Routine? hideRoutine;

    public static Node MakeNode(params Node[] replacedControls)
    {
        NoticeBar notice = new(replacedControls);
        return Ui.Group("told", FillParent, notice,
            Ui.SunkenArea("note", InParent(170, 518, 760, 70), 99, 0.62f,
                new Node("content", FillParent, new StackLayout { Gap = 14, Align = 0.5f },
                    Ui.Picture("picture", InParent(0, 0, 44, 44), "effects/coin-1").AssignTo(out notice.picture),
                    new Node("text", InParent(0, 0, 0, 0),
                        new Label("", new(24, FontWeight.ExtraBold, Palette.Cream)) { AutoSize = true, MaxWidth = 660 }
                            .AssignTo(out notice.text))))
                .Hidden().AssignTo(out notice.messagePanel),
            Ui.Group("won", InParent(0, 477, TXControl.Width, 140),
                Ui.Picture("heap", AroundPointInParent(248, 70, 62), "shop/coins-3"),
                Ui.Picture("heap", AroundPointInParent(850, 73, 59), "shop/coins-2"),
                Ui.Surface("sum", InParent(320, 41, 460, 70),
                    new Surface(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 3 },
                    Ui.Text("gold", TextPosition.Centre(230, 53, 420).InParent, "", new(50, FontWeight.ExtraBold, Palette.GoldText))
                        .With(new CountUp { FormatAmount = static gold => "+ " + AppUtil.FormatGrouped(gold) }.AssignTo(out notice.gold))))
                .Hidden().AssignTo(out notice.winPanel));
    }

    /// <param name="message">The text, which can contain markup.</param>
    /// <param name="pictureName">The picture in front of the text, if any.</param>
    /// <param name="seconds">How long the message stays. By default, it stays until the next one.</param>
    public void Show(string message, string? pictureName, double? seconds = null)
    {
        Hide();
        text.Text = message;
        picture.Node.Active = pictureName != null;
        picture.Name = pictureName ?? "";
        messagePanel.Active = true;
        messagePanel.Alpha = 0;
        messagePanel.FadeTo(1, FadeSeconds).With(delay: SlideSeconds / 2); // the message appears when the chips have slid halfway out
        UpdateReplacedControls();
        hideRoutine = seconds is { } shownSeconds ? UntilDisabled.After(shownSeconds, Hide) : null;
    }

    public void ShowWin(long amount, double seconds)
    {
        Hide();
        winPanel.Active = true;
        winPanel.Zoom = 0.6f;
        winPanel.ZoomTo(1, 0.22).With(Ease.BackOut);
        UpdateReplacedControls();
        gold.Show(0, immediately: true);
        gold.Show(amount);
        hideRoutine = UntilDisabled.After(seconds, Hide);
    }

    public void Hide()
    {
        hideRoutine?.Stop();
        messagePanel.Active = winPanel.Active = false;
        UpdateReplacedControls();
    }

    /// <summary>Called when a replaced control has been locked or unlocked, or a message has appeared or disappeared.</summary>
    public void UpdateReplacedControls()
    {
        bool isShowingMessage = messagePanel.Active || winPanel.Active;
        Ease ease = isShowingMessage ? Ease.QuadIn : Ease.QuadOut;
        foreach (Node part in replacedControls)
        {
            part.Active |= !isShowingMessage;
            part.AnimateDrawOffset(new(0, isShowingMessage ? -60 : 0), SlideSeconds).With(ease);
            float visibleTransparency = part.InputLocked ? 0.65f : 0;
            part.AnimateTransparency(isShowingMessage ? 1 : visibleTransparency, SlideSeconds).With(ease)
                .Then(() => part.Active = !isShowingMessage);
        }
    }

    // What a message says can have become untrue while the window was closed. If it still applies, the game shows it again.
    protected override void OnEnable() => Hide();
}
