/*
 * Builds and drives the overlay that explains why a hand is invalid. MakeNode creates the hidden
 * node tree and stores the changing parts in the component's fields, so the other methods rely on
 * it having run. The controller calls Show or Hide each time it evaluates the arrangement, and
 * Pulse when sending is refused. Show compares the new texts with those in the labels to decide
 * whether to play the entrance again.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>Marks an invalid hand, in which a row beats the row behind it: shows a crack between the two rows and the reason.</summary>
internal sealed class InvalidHandMark : Component
{
    private const double CrackGrowSeconds = 0.18;
    /// <summary>
    /// The panel's vertical centre is 700 + 80 / 2 = 740, level with the lower crack, so its arrow
    /// can point straight left.
    /// </summary>
    private const float Left = 1194, Top = 700, Width = 330, Height = 80;
    private Node crack = null!, crackPicture = null!, reasonPanel = null!;
    private Label comparedRowsLabel = null!, comparedHandsLabel = null!;

    public static Node MakeNode()
    {
        InvalidHandMark mark = new();
        Node swapIcon = Ui.Icon("swap", AroundPointInParent(23, 23, 14), SKColors.White);
        swapIcon.Rotation = 90;
        return new Node("foul", FillParent, mark,
            new Node("crack", OnCanvas(518, 700, 670, 80),
                new ClipMask(),
                new Node("split", InParent(0, 0, 670, 80), new Picture("table/split")).AssignTo(out mark.crackPicture))
            { Pivot = new(0, 0.5f) }.AssignTo(out mark.crack),
            new Node("reason", OnCanvas(Left, Top, Width, Height), new DrawingView(),
                new Node("disc", AroundPointInParent(40, 40, 23),
                    new DrawingView(new Surface("#FF7A5C #E23A2E@42 #C32428", 999)),
                    swapIcon),
                Ui.Text("rows", TextPosition.Left(76, 34, 240).InParent, "", new(21, FontWeight.ExtraBold, Palette.Cream))
                    .AssignTo(out mark.comparedRowsLabel),
                Ui.Text("hands", TextPosition.Left(76, 62, 240).InParent, "", TextStyles.Secondary.WithSize(18))
                    .AssignTo(out mark.comparedHandsLabel))
            { Pivot = new(0, 0.5f) }.AssignTo(out mark.reasonPanel)).Hidden();
    }

    /// <param name="arrangement">The rows of an invalid hand.</param>
    public void Show(HandArrangement arrangement)
    {
        // Must be at least 1, because the row before it is read below. Rows count from 0 but are
        // displayed from 1: a value of 1 gives "Chi 2 mạnh hơn Chi 1".
        int strongerRow = arrangement.FirstInvalidRow;
        string rowsText = $"Chi {strongerRow + 1} mạnh hơn Chi {strongerRow}";
        string handsText = GetReason(arrangement[strongerRow], arrangement[strongerRow - 1]);
        // Show runs after every card change that leaves the hand invalid. Without this check, the
        // crack would grow again and the sound repeat although the reason is the same.
        if (Node is { Active: true, Alpha: 1 } && handsText == comparedHandsLabel.Text && rowsText == comparedRowsLabel.Text)
        {
            Node.ShowImmediately(); // the mark may have just begun to fade out
            return; // the player sees this reason already
        }

        bool isLowerCrack = strongerRow == 1;
        float width = isLowerCrack ? 670 : 430;
        // Keeps the proportions at both widths: 670 gives a height of about 79, 430 about 51.
        float height = width * 80 / 680;
        crack.Box = OnCanvas(853 - width / 2, (isLowerCrack ? 740 : 632) - height / 2, width, height);
        crackPicture.Box = InParent(0, 0, width, height);
        reasonPanel.Get<DrawingView>().Drawing = new ReasonTextBackground(isLowerCrack);
        comparedRowsLabel.Text = rowsText;
        comparedHandsLabel.Text = handsText;
        Node.ShowImmediately();

        // Only the clipping node grows. The picture inside already has its full width, so it is
        // uncovered from the left instead of being stretched.
        crack.Animate("run", 0, width, CrackGrowSeconds, to => crack.Width = to).With(Ease.Linear);
        // An earlier flicker may have left the crack partly transparent. The new one starts after
        // 0.4 seconds, when the crack has finished growing.
        crack.Alpha = 1;
        crack.FadeTo(0.88f, 0.6).With(Ease.QuadInOut, delay: 0.4, loops: -1, backAndForth: true);
        reasonPanel.Scale = new(0.1f);
        reasonPanel.ScaleTo(1, 0.22).With(Ease.BackOut, delay: 0.12);
        PlaySound("missed");
    }

    /// <summary>
    /// Different hand names are reason enough. With equal names, such as two pairs, the ranks that
    /// decide between them are named instead.
    /// </summary>
    private static string GetReason(BandValue stronger, BandValue weaker)
    {
        if (stronger.name != weaker.name)
        {
            return $"{stronger.name} thắng {weaker.name}";
        }

        (string high, string low) = HandEvaluator.FindDecidingRanks(stronger, weaker);
        return $"{stronger.name}: {high} lớn hơn {low}";
    }

    /// <summary>Emphasises why the hand is invalid. Called when the player tries to send it.</summary>
    public void Pulse() => reasonPanel.ScaleTo(1.08f, 0.12).With(Ease.QuadInOut, loops: 2, backAndForth: true);

    public void Hide()
    {
        if (Node.Active)
        {
            Node.FadeOut(0.15).With(Ease.QuadIn);
        }
    }

    /// <param name="HasArrow">Whether an arrow points from the label to the crack.</param>
    private sealed record ReasonTextBackground(bool HasArrow) : Drawing
    {
        /// <summary>
        /// The arrow tip extends 16 units beyond the left edge of the box, which this margin
        /// covers.
        /// </summary>
        public override float Margin => 24;

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            SKRect box = new(0, 0, width, height);
            using SKPathBuilder bodyBuilder = new();
            using SKPathBuilder arrowBuilder = new();
            bodyBuilder.AddRoundRect(box.Inset(1), 16, 16, SKPathDirection.Clockwise);
            if (HasArrow)
            {
                // The arrow's base at x = 4 overlaps the body, which begins at x = 1, so the union
                // has one continuous outline without a line between them.
                arrowBuilder.MoveTo(4, height / 2 - 12);
                arrowBuilder.LineTo(-16, height / 2);
                arrowBuilder.LineTo(4, height / 2 + 12);
                arrowBuilder.Close();
            }

            using SKPath body = bodyBuilder.Detach();
            using SKPath arrow = arrowBuilder.Detach();
            using SKPath outline = body.Op(arrow, SKPathOp.Union);
            canvas.DrawShadow(box, 16, 4, 4, 0.45f);
            canvas.DrawShape(outline, SKColor.Parse("#F20A0E2E"), 0, height);
            canvas.DrawShape(outline, Palette.Red1, 0, height, 2);
        }
    }
}
