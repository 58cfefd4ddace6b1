using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Reels;

/// <summary>What a bonus game has brought, over the machine that is back: it counts up, stays a while and goes by itself.</summary>
internal sealed class BonusTotal : Component
{
    private const double Lands = 0.5, Counts = 1.5, Stays = 3, MoreToRead = 1;
    private const float From = 5;

    private Routine? showing;
    private Label title = null!, besides = null!;
    private CountUp sum = null!;
    private double stands;
    private bool isHurried;

    private BonusTotal() { }

    /// <summary>By then it has been read.</summary>
    public double Read { get; private set; }

    public static Node Make(out BonusTotal total)
    {
        BonusTotal made = total = new();
        return Ui.Group("bonus total", On(533, 300, 640, 300), made,
            new Node("rays", InDisc(320, 130, 330), new Rays(Palette.Gold2)).Faded(0.8f),
            Ui.Picture("ribbon", In(0, 10, 640, 150), "effects/ribbon", null, false,
                Ui.Text("title", Mid(320, 87, 400).Inside, "", new TextStyle(48, Weight.ExtraBold, Palette.GoldText).Outlined(8, Palette.Red4)).As(out made.title)),
            Ui.Surface("sum", In(105, 163, 430, 92), new Surface(Palette.JackpotWell, 99) { Line = Palette.LeafFrame, LineWidth = 3 },
                Ui.Text("gold", Mid(215, 68, 390).Inside, "0", new(62, Weight.ExtraBold, Palette.GoldText)).With(new CountUp { Seconds = Counts }.Out(out made.sum))),
            Ui.Text("besides", Mid(320, 300, 600).Inside, "", new TextStyle(34, Weight.ExtraBold, SKColors.White).Outlined(8, Palette.Red4)).As(out made.besides)).Hidden();
    }

    /// <summary>The first press ends the count, and does nothing else until the sum can have been seen.</summary>
    /// <param name="seen">By so many seconds later.</param>
    public bool EndsCount(double seen)
    {
        isHurried = true;
        return showing is { Done: false } && Host.Now < stands + seen;
    }

    /// <param name="bonus">Its name.</param>
    /// <param name="gold">Found in it.</param>
    /// <param name="news">What else the spin has brought.</param>
    public void Show(string bonus, long gold, string? news)
    {
        Hide();
        double stays = news == null ? Stays : Stays + MoreToRead;
        if (gold > 0 || news != null)
        {
            (Node.Active, Read) = (true, Host.Now + stays);
            (title.Text, besides.Text) = (bonus, "");
            (stands, isHurried) = (double.PositiveInfinity, false);
            showing = UntilDisabled.Run(Steps());
        }

        IEnumerator<Wait> Steps()
        {
            PlaySound("button_click");
            sum.Show(0, atOnce: true);
            Node.Veil = 0;
            yield return Node.LandFrom(From, Lands);
            sum.Show(gold);
            double counted = Host.Now + (gold > 0 ? Counts : 0);
            yield return Wait.Until(() => isHurried || Host.Now >= counted);
            if (isHurried)
            {
                sum.Show(gold, atOnce: true);
            }

            stands = Host.Now;
            besides.Text = news ?? "";
            yield return stays - Lands - (gold > 0 ? Counts : 0);
            yield return Node.VeilTo(1, Motion.Scrim);
            Node.Active = false;
        }
    }

    public void Hide()
    {
        showing?.Stop();
        Node.StopTweens();
        Node.Active = false;
    }
}
