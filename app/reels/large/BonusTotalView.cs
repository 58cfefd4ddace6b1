using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Reels;

/// <summary>Shows the total win amount of a bonus game over the slot: the amount counts up, stays for a while and disappears.</summary>
internal sealed class BonusTotalView : Component
{
    private const double DropSeconds = 0.5, CountUpSeconds = 1.5, StaySeconds = 3, ExtraTextSeconds = 1;
    private const float StartZoom = 5;

    private Routine? showRoutine;
    private Label title = null!, extraText = null!;
    private CountUp amount = null!;

    private BonusTotalView() { }

    /// <summary>
    /// The time at which the total starts to disappear, unless the player skips the count-up. The next autoplay spin waits until then.
    /// </summary>
    public double PlannedHideTime { get; private set; }

    /// <summary>The count-up of the total. Null while no total is shown.</summary>
    public SkippableCountUp? CountUp { get; private set; }

    public static Node MakeNode()
    {
        BonusTotalView view = new();
        TextStyle titleStyle = new TextStyle(48, FontWeight.ExtraBold, Palette.GoldText).WithOutline(8, Palette.Red4);
        TextStyle extraTextStyle = new TextStyle(34, FontWeight.ExtraBold, SKColors.White).WithOutline(8, Palette.Red4);
        Surface amountBackground = new(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 3 };
        return Ui.Group("bonus total", OnCanvas(533, 300, 640, 300), view,
            new Node("rays", AroundPointInParent(320, 130, 330), new LightRays(Palette.Gold2)).WithAlpha(0.8f),
            Ui.Picture("ribbon", InParent(0, 10, 640, 150), "effects/ribbon", null,
                Ui.Text("title", Centre(320, 87, 400).InParent, "", titleStyle).AssignTo(out view.title)),
            Ui.Surface("sum", InParent(105, 163, 430, 92), amountBackground,
                Ui.Text("gold", Centre(215, 68, 390).InParent, "0", new(62, FontWeight.ExtraBold, Palette.GoldText))
                    .With(new CountUp { Seconds = CountUpSeconds }.AssignTo(out view.amount))),
            Ui.Text("besides", Centre(320, 300, 600).InParent, "", extraTextStyle).AssignTo(out view.extraText)).Hidden();
    }

    /// <param name="bonusName">The title.</param>
    /// <param name="gold">The Gold won in the bonus game.</param>
    /// <param name="extraMessage">A message about free spins that appears after the amount, or null.</param>
    public void Show(string bonusName, long gold, string? extraMessage)
    {
        Hide();
        if (gold == 0 && extraMessage == null)
        {
            return;
        }

        double shownSeconds = extraMessage == null ? StaySeconds : StaySeconds + ExtraTextSeconds;
        double countUpSeconds = gold > 0 ? CountUpSeconds : 0;
        Node.Active = true;
        PlannedHideTime = Host.Now + shownSeconds;
        SkippableCountUp countUp = new(Host);
        CountUp = countUp;
        title.Text = bonusName;
        extraText.Text = "";
        showRoutine = UntilDisabled.Run(PlayAnimation());

        IEnumerator<Wait> PlayAnimation()
        {
            PlaySound("button_click");
            amount.Show(0, immediately: true);
            Node.Transparency = 0;
            yield return Node.DropOntoScreen(StartZoom, DropSeconds);
            foreach (Wait wait in countUp.Run(amount, gold, countUpSeconds))
            {
                yield return wait;
            }

            extraText.Text = extraMessage ?? "";
            yield return shownSeconds - DropSeconds - countUpSeconds;
            yield return Node.AnimateTransparency(1, AnimationSeconds.FadeScrim);
            Node.Active = false;
        }
    }

    protected override void OnDisable() => CountUp = null;

    public void Hide()
    {
        showRoutine?.Stop();
        Node.StopTweens();
        Node.Active = false;
    }
}
