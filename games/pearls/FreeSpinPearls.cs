using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls;

/// <summary>A pearl for each free spin that is left. The one that is used up becomes a bubble and rises.</summary>
internal sealed class FreeSpinPearls : Component
{
    private const int MaxPearls = 12;
    private const double RiseSeconds = 0.7;

    private readonly Stake stake;
    private readonly Func<int, string> caption;
    private readonly Node[] pearls;
    private Node band = null!;
    private Label number = null!, text = null!;
    private int shownCount;

    private FreeSpinPearls(Stake stake, Func<int, string> caption)
    {
        (this.stake, this.caption) = (stake, caption);
        pearls = [.. Enumerable.Range(0, MaxPearls).Select(static i => Ui.Picture("pearl", AroundPointInParent(321 + 50 * i, 22, 37), "pearls/pearl"))];
    }

    /// <param name="stake">Knows how many there are.</param>
    /// <param name="caption">What stands before them.</param>
    public static Node Make(Stake stake, Func<int, string> caption)
    {
        FreeSpinPearls look = new(stake, caption);
        return Ui.Group("free spins", On(395, 758, 916, 44), look,
            Ui.Surface("band", FillParent, new Surface("#04142C", 99) { Line = Palette.Gold2, LineWidth = 2.5f },
                Ui.Text("caption", Left(96, 31).InParent, "", new(24, FontWeight.ExtraBold, Palette.GoldText)).AssignTo(out look.text))
                .With([.. Enumerable.Range(0, MaxPearls).Select(static i => Ui.Surface("hole", AroundPointInParent(321 + 50 * i, 22, 11), new Surface("#02081C", 99) { Line = "#2A4A78" }))])
                .With(look.pearls)
                .With(Ui.Picture("badge", AroundPointInParent(33, 20, 52), "pearls/badge-free-spin", null, false,
                    Ui.Text("number", Centre(52, 64, 60).InParent, "", new TextStyle(34, FontWeight.ExtraBold, SKColors.White).WithOutline(7, "#102C70")).AssignTo(out look.number)))
                .Hidden().AssignTo(out look.band));
    }

    protected override void OnEnable()
    {
        stake.Changed.Listen(UntilDisabled, _ => Show());
        Show();
    }

    private void Show()
    {
        int left = stake.FreeSpins?.Remaining ?? 0;
        if (left == shownCount)
        {
            return;
        }

        (band.Active, number.Text, text.Text) = (left > 0, $"{left}", caption(left));
        for (int i = 0; i < MaxPearls; i++)
        {
            if (i == left && shownCount == left + 1 && left > 0)
            {
                Rise(pearls[i]);
            }
            else
            {
                pearls[i].StopTweens();
                (pearls[i].DrawOffset, pearls[i].Transparency, pearls[i].Zoom) = (default, i < left ? 0 : 1, 1);
            }
        }

        shownCount = left;
    }

    private static void Rise(Node pearl)
    {
        pearl.OffsetTo(new(0, 120), RiseSeconds).With(Ease.QuadIn);
        pearl.ZoomTo(0.6f, RiseSeconds);
        pearl.TransparencyTo(1, RiseSeconds).With(Ease.QuadIn);
    }
}
