/*
 * Shows the count of free spins on a hanging badge and hides the badge at zero. MakeNode creates
 * the component first, because nodes it then builds are stored in the component's fields. On
 * enabling and on stake.Changed, Show compares the stake with shownFreeSpins to pick the
 * animation.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Journey;

/// <summary>A badge that hangs from the peach tree and shows how many free spins are left.</summary>
internal sealed class FreeSpinBadge(Stake stake) : Component
{
    private const float SwingDegrees = 4;
    private Node cord = null!;
    private Label number = null!;
    private int shownFreeSpins;

    public static Node MakeNode(Stake stake)
    {
        FreeSpinBadge badge = new(stake);
        TextStyle numberStyle = new TextStyle(52, FontWeight.ExtraBold, SKColors.White).WithOutline(8, Palette.Red4);
        // The number is a child of the badge picture, which hangs in the cord node, so it swings
        // along.
        Node node = new("free spins", FillParent, badge,
            new Node("cord", OnCanvas(1427, 484, 190, 204),
                Ui.Surface("line", InParent(90, 0, 10, 36), new Surface("#E8402F", 5) { Line = Palette.Outline, LineWidth = 2.5f }),
                Ui.Picture("badge", InParent(0, 14, 190, 190), "journey/badge-free-spin", null,
                    Ui.Text("number", Centre(95, 112, 100).InParent, "", numberStyle).AssignTo(out badge.number)))
                .AssignTo(out badge.cord),
            Ui.Surface("name", OnCanvas(1439, 718, 166, 42), new Surface("#EB0A0E2E", 99) { Line = Palette.GoldLeaf },
                Ui.Text("text", Centre(83, 28).InParent, "Lượt miễn phí", new(19, FontWeight.Bold, Palette.Cream))));
        badge.cord.ChangePivotInPlace(() => badge.cord.Pivot = new(0.5f, 1)); // the badge swings from the top of its cord
        return node;
    }

    protected override void OnEnable()
    {
        stake.Changed.Listen(UntilDisabled, _ => Show());
        Show();
    }

    private void Show()
    {
        int remaining = stake.FreeSpins?.Remaining ?? 0;
        // Zero is let through even when unchanged: the parts are not hidden when made, so the
        // first call has to do it.
        if (remaining == shownFreeSpins && remaining > 0)
        {
            return;
        }

        foreach (Node part in Node.Children)
        {
            part.Active = remaining > 0;
        }

        // From 0 to 5 the badge zooms in, from 5 to 4 it swings, and at 0 neither branch runs, as
        // the parts are inactive.
        if (remaining > 0 && shownFreeSpins == 0)
        {
            cord.ZoomFrom(0.3f, 0.22);
        }
        else if (remaining > 0)
        {
            cord.RotateTo(SwingDegrees, 0.15).Then(() => cord.RotateTo(0, 1.1).With(Ease.ElasticOut));
        }

        number.Text = $"{remaining}";
        shownFreeSpins = remaining;
    }
}
