/*
 * Keeps a band with a number, a caption and twelve pearls in step with the stake's free spins, and
 * gives the place back to the news when none are left. The constructor makes the pearls and
 * MakeNode puts them over their holes, in a band that starts hidden. Show runs on enabling and on
 * changes of the stake; it compares the new count with shownFreeSpins to choose between RaisePearl
 * and setting a pearl directly.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls;

/// <summary>Shows a pearl for each remaining free spin. When a free spin is used, its pearl rises like a bubble and fades.</summary>
internal sealed class FreeSpinPearls : Component
{
    private const int MaxPearls = 12;
    private const double RiseSeconds = 0.7;

    private readonly Stake stake;
    private readonly Node? newsTicker;
    private readonly Func<int, string> getCaption;
    private readonly Node[] pearls;
    private Node band = null!;
    private Label number = null!, text = null!;
    private int shownFreeSpins;

    private FreeSpinPearls(Stake stake, Node? newsTicker, Func<int, string> getCaption)
    {
        this.stake = stake;
        this.newsTicker = newsTicker;
        this.getCaption = getCaption;
        pearls = [.. Enumerable.Range(0, MaxPearls).Select(static i =>
            Ui.Picture("pearl", AroundPointInParent(321 + 50 * i, 22, 37), "pearls/pearl"))];
    }

    /// <param name="stake">Provides the number of free spins.</param>
    /// <param name="newsTicker">The news in the same place, which are hidden during free spins.</param>
    /// <param name="getCaption">Returns the text in front of the pearls for a number of free spins.</param>
    public static Node MakeNode(Stake stake, Node? newsTicker, Func<int, string> getCaption)
    {
        FreeSpinPearls view = new(stake, newsTicker, getCaption);
        Node[] holes = [.. Enumerable.Range(0, MaxPearls).Select(static i =>
            Ui.Surface("hole", AroundPointInParent(321 + 50 * i, 22, 11), new Surface("#02081C", 99) { Line = "#2A4A78" }))];
        TextStyle numberStyle = new TextStyle(34, FontWeight.ExtraBold, SKColors.White).WithOutline(7, "#102C70");
        return Ui.Group("free spins", OnCanvas(395, 758, 916, 44), view,
            Ui.Surface("band", FillParent, new Surface("#04142C", 99) { Line = Palette.Gold2, LineWidth = 2.5f },
                Ui.Text("caption", Left(96, 31).InParent, "", new(24, FontWeight.ExtraBold, Palette.GoldText)).AssignTo(out view.text))
                .With(holes)
                .With(view.pearls)
                .With(Ui.Picture("badge", AroundPointInParent(33, 20, 52), "pearls/badge-free-spin", null,
                    Ui.Text("number", Centre(52, 64, 60).InParent, "", numberStyle).AssignTo(out view.number)))
                .Hidden().AssignTo(out view.band));
    }

    protected override void OnEnable()
    {
        stake.Changed.Listen(UntilDisabled, _ => Show());
        // Catches up with a count that changed while nothing was listening.
        Show();
    }

    private void Show()
    {
        int remaining = stake.FreeSpins?.Remaining ?? 0;
        // Changes of the stake that leave the count alone end here, so they do not cut off a pearl
        // that is still rising.
        if (remaining == shownFreeSpins)
        {
            return;
        }

        band.Active = remaining > 0;
        newsTicker?.Active = remaining == 0;
        number.Text = $"{remaining}";
        text.Text = getCaption(remaining);
        for (int i = 0; i < MaxPearls; i++)
        {
            // Only a drop by exactly one is animated: from 3 to 2, pearl 2 rises while 0 and 1
            // stay. From 1 to 0 the band is hidden, so the last pearl is just reset. Above twelve
            // the row is full and only the number tells the count.
            if (i == remaining && shownFreeSpins == remaining + 1 && remaining > 0)
            {
                RaisePearl(pearls[i]);
            }
            else
            {
                pearls[i].StopTweens();
                pearls[i].DrawOffset = default;
                pearls[i].Transparency = i < remaining ? 0 : 1;
                pearls[i].Zoom = 1;
            }
        }

        // Set last, because the loop needs the previous count to recognise a drop by one.
        shownFreeSpins = remaining;
    }

    private static void RaisePearl(Node pearl)
    {
        // A positive offset is upwards. The pearl ends invisible, shifted and shrunk, and Show
        // resets it at the next change of the count.
        pearl.AnimateDrawOffset(new(0, 120), RiseSeconds).With(Ease.QuadIn);
        pearl.ZoomTo(0.6f, RiseSeconds);
        pearl.AnimateTransparency(1, RiseSeconds).With(Ease.QuadIn);
    }
}
