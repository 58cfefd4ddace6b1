/*
 * Draws the remaining free spins as a number and a row of up to twelve pearls over fixed holes.
 * Make builds the band hidden and attaches the component to the group around it; OnEnable then
 * listens to the stake and calls Show once itself. Show compares the count with the one shown
 * last, and only a step down by one that leaves some over sends a pearl up through Rise.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Pearls;

/// <summary>A pearl for each free spin that is left. The one that is used up becomes a bubble and rises.</summary>
internal sealed class FreePearls : Component
{
    private const int Most = 12;
    private const double Leaves = 0.7;

    private readonly Stake stake;
    private readonly Func<int, string> caption;
    private readonly Node[] pearls;
    private Node band = null!;
    private Label number = null!, text = null!;
    private int shown;

    private FreePearls(Stake stake, Func<int, string> caption)
    {
        (this.stake, this.caption) = (stake, caption);
        pearls = [.. Enumerable.Range(0, Most).Select(static i => Ui.Picture("pearl", InDisc(321 + 50 * i, 22, 37), "pearls/pearl"))];
    }

    /// <param name="stake">Knows how many there are.</param>
    /// <param name="caption">What stands before them.</param>
    public static Node Make(Stake stake, Func<int, string> caption)
    {
        FreePearls look = new(stake, caption);
        return Ui.Group("free spins", On(395, 758, 916, 44), look,
            Ui.Surface("band", All, new Surface("#04142C", 99) { Line = Palette.Gold2, LineWidth = 2.5f },
                Ui.Text("caption", Left(96, 31).Inside, "", new(24, Weight.ExtraBold, Palette.GoldText)).As(out look.text))
                .With([.. Enumerable.Range(0, Most).Select(static i => Ui.Surface("hole", InDisc(321 + 50 * i, 22, 11), new Surface("#02081C", 99) { Line = "#2A4A78" }))])
                .With(look.pearls)
                .With(Ui.Picture("badge", InDisc(33, 20, 52), "pearls/badge-free-spin", null, false,
                    Ui.Text("number", Mid(52, 64, 60).Inside, "", new TextStyle(34, Weight.ExtraBold, SKColors.White).Outlined(7, "#102C70")).As(out look.number)))
                .Hidden().As(out look.band));
    }

    protected override void OnEnable()
    {
        stake.Changed.Listen(UntilDisabled, _ => Show());
        Show();
    }

    private void Show()
    {
        int left = stake.Free?.Left ?? 0;
        // The field starts at 0, so without free spins the band stays hidden as it was built.
        if (left == shown)
        {
            return;
        }

        (band.Active, number.Text, text.Text) = (left > 0, $"{left}", caption(left));
        for (int i = 0; i < Most; i++)
        {
            // From 5 to 4, pearl 4 rises and pearls 0 to 3 stay. A larger drop, a gain or the last
            // spin sets the pearls at once. From 13 to 12 nothing rises, as index 12 lies past the
            // row.
            if (i == left && shown == left + 1 && left > 0)
            {
                Rise(pearls[i]);
            }
            else
            {
                // Ends a rise that is still running, which would otherwise go on changing the
                // values set here.
                pearls[i].StopTweens();
                (pearls[i].Lift, pearls[i].Veil, pearls[i].Zoom) = (default, i < left ? 0 : 1, 1);
            }
        }

        shown = left;
    }

    private static void Rise(Node pearl)
    {
        pearl.LiftTo(new(0, 120), Leaves).With(Ease.QuadIn);
        pearl.ZoomTo(0.6f, Leaves);
        pearl.VeilTo(1, Leaves).With(Ease.QuadIn);
    }
}
