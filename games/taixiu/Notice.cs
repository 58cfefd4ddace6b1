using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The line at the bottom, in the place of the stakes: what comes back, what is won or lost.</summary>
internal sealed class Notice(Node[] stakes) : Component
{
    private const double Changes = 0.12, Sinks = 0.2;
    private Node note = null!, won = null!;
    private Picture picture = null!;
    private Label text = null!;
    private CountUp gold = null!;
    private Routine? timer;

    public static Node Make(params Node[] stakes)
    {
        Notice notice = new(stakes);
        return Ui.Group("told", All, notice,
            Ui.Well("note", In(170, 518, 760, 70), 99, 0.62f,
                new Node("content", All, new Row { Gap = 14, Align = 0.5f },
                    Ui.Picture("picture", In(0, 0, 44, 44), "effects/coin-1").As(out notice.picture),
                    new Node("text", In(0, 0, 0, 0), new Label("", new(24, Weight.ExtraBold, Palette.Cream)) { Fit = true, Maximum = 660 }.Out(out notice.text)))).Hidden().As(out notice.note),
            Ui.Group("won", In(0, 477, TaiXiuLook.Width, 140),
                Ui.Picture("heap", InDisc(248, 70, 62), "shop/coins-3"),
                Ui.Picture("heap", InDisc(850, 73, 59), "shop/coins-2"),
                Ui.Surface("sum", In(320, 41, 460, 70), new Surface(Palette.JackpotWell, 99) { Line = Palette.LeafFrame, LineWidth = 3 },
                    Ui.Text("gold", TextPlace.Mid(230, 53, 420).Inside, "", new(50, Weight.ExtraBold, Palette.GoldText))
                        .With(new CountUp { Format = static gold => "+ " + AppUtil.FormatGrouped(gold) }.Out(out notice.gold)))).Hidden().As(out notice.won));
    }

    /// <param name="words">Sums in gold.</param>
    /// <param name="art">Before the words; none leaves it out.</param>
    /// <param name="seconds">0 lets it stand until the next one.</param>
    public void Show(string words, string art = "effects/coin-1", double seconds = 0)
    {
        Hide();
        text.Text = words;
        picture.Node.Active = art.Length > 0;
        picture.Name = art;
        note.Active = true;
        note.Alpha = 0;
        note.FadeTo(1, Changes).With(delay: Sinks / 2); // when the stakes are half gone
        ShowStakes();
        timer = seconds > 0 ? UntilDisabled.After(seconds, Hide) : null;
    }

    public void ShowWin(long sum, double seconds)
    {
        Hide();
        (won.Active, won.Zoom) = (true, 0.6f);
        won.ZoomTo(1, 0.22).With(Ease.BackOut);
        ShowStakes();
        gold.Show(0, atOnce: true);
        gold.Show(sum);
        timer = UntilDisabled.After(seconds, Hide);
    }

    public void Hide()
    {
        timer?.Stop();
        note.Active = won.Active = false;
        ShowStakes();
    }

    /// <summary>Chips and toggle stand pale while nothing can be bet, and make room for what is told.</summary>
    public void ShowStakes()
    {
        bool isTold = note.Active || won.Active;
        Ease ease = isTold ? Ease.QuadIn : Ease.QuadOut;
        foreach (Node part in stakes)
        {
            part.Active |= !isTold;
            part.LiftTo(new(0, isTold ? -60 : 0), Sinks).With(ease);
            part.VeilTo(isTold ? 1 : part.Locked ? 0.65f : 0, Sinks).With(ease).Then(() => part.Active = !isTold);
        }
    }

    // Whoever comes back finds the stakes, or what stands until the next news.
    protected override void OnEnable()
    {
        if (timer != null)
        {
            Hide();
        }
        else
        {
            ShowStakes();
        }
    }
}
