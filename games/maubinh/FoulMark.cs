/*
 * Shows the player why their hand is fouled: a crack drawn between the two rows concerned and a
 * plate that names the stronger row and the reason. Make builds the nodes once, hidden, and stores
 * those that change later in the new mark. Show then fits them to the given arrangement and starts
 * the animations, Pulse draws attention to a plate that is already there, and Hide fades
 * everything out. The texts in the two labels double as the memory of what was shown last.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>A crack between two rows that lie in the wrong order, and the reason beside it.</summary>
internal sealed class FoulMark : Component
{
    private const double CrackSeconds = 0.18;
    private const float Left = 1194, Top = 700, Width = 330, Height = 80;
    private Node crack = null!, crackPicture = null!, reason = null!;
    private Label rows = null!, hands = null!;

    public static Node Make()
    {
        FoulMark mark = new();
        Node upAndDown = Ui.Icon("swap", AroundPointInParent(23, 23, 14), SKColors.White);
        upAndDown.Rotation = 90;
        return new Node("foul", FillParent, mark,
            new Node("crack", On(518, 700, 670, 80), new ClipMask(), new Node("split", InParent(0, 0, 670, 80), new Picture("table/split")).AssignTo(out mark.crackPicture)) { Pivot = new(0, 0.5f) }.AssignTo(out mark.crack),
            new Node("reason", On(Left, Top, Width, Height), new DrawingView(),
                new Node("disc", AroundPointInParent(40, 40, 23), new DrawingView(new Surface("#FF7A5C #E23A2E@42 #C32428", 999)), upAndDown),
                Ui.Text("rows", TextPosition.Left(76, 34, 240).InParent, "", new(21, FontWeight.ExtraBold, Palette.Cream)).AssignTo(out mark.rows),
                Ui.Text("hands", TextPosition.Left(76, 62, 240).InParent, "", TextStyles.Secondary.WithSize(18)).AssignTo(out mark.hands))
            { Pivot = new(0, 0.5f) }.AssignTo(out mark.reason)).Hidden();
    }

    /// <param name="arrangement">With a row that is stronger than the one behind it.</param>
    public void Show(HandArrangement arrangement)
    {
        // Must be 1 or 2: with 0, for a hand in the right order, the index of the row behind would
        // be -1. Rows count from 0 but players count from 1, so 1 gives "Chi 2 mạnh hơn Chi 1".
        int strong = arrangement.FoulBand;
        string which = $"Chi {strong + 1} mạnh hơn Chi {strong}", why = GetReason(arrangement[strong], arrangement[strong - 1]);
        // The same foul in full view must not replay its sound and animations after each move of a
        // card. An alpha below 1 means that the mark is fading out, so it is started afresh.
        if (Node is { Active: true, Alpha: 1 } && why == hands.Text && which == rows.Text)
        {
            Node.ShowImmediately(); // it can have been hidden just now, to be laid out anew
            return; // he knows
        }

        bool isLower = strong == 1;
        // Centred on x = 853, the lower crack spans 518 to 1188 and ends just before the plate at
        // 1194. The upper one ends at 1068, too far away for a pointer.
        float width = isLower ? 670 : 430, height = width * 80 / 680;
        crack.Box = On(853 - width / 2, (isLower ? 740 : 632) - height / 2, width, height);
        crackPicture.Box = InParent(0, 0, width, height);
        reason.Get<DrawingView>().Drawing = new ReasonPlate(isLower);
        (rows.Text, hands.Text) = (which, why);
        Node.ShowImmediately();

        // Only the clipping parent grows; the picture keeps its full width, so the crack is
        // uncovered from the left instead of being stretched.
        crack.Animate("run", 0, width, CrackSeconds, to => crack.Width = to).With(Ease.Linear);
        crack.Alpha = 1;
        crack.FadeTo(0.88f, 0.6).With(Ease.QuadInOut, delay: 0.4, loops: -1, backAndForth: true);
        reason.Scale = new(0.1f);
        reason.ScaleTo(1, 0.22).With(Ease.BackOut, delay: 0.12);
        PlaySound("missed");
    }

    /// <summary>
    /// A pair of aces before a pair of kings has the same name, so the ranks decide: "Đôi: A lớn
    /// hơn K".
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

    /// <summary>The player wanted to send it all the same.</summary>
    public void Pulse() => reason.ScaleTo(1.08f, 0.12).With(Ease.QuadInOut, loops: 2, backAndForth: true);

    public void Hide()
    {
        if (Node.Active)
        {
            Node.FadeOut(0.15).With(Ease.QuadIn);
        }
    }

    /// <param name="HasPointer">To the crack beside it.</param>
    private sealed record ReasonPlate(bool HasPointer) : Drawing
    {
        public override float Margin => 24;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            SKRect box = new(0, 0, width, height);
            using SKPathBuilder body = new(), point = new();
            body.AddRoundRect(box.Inset(1), 16, 16, SKPathDirection.Clockwise);
            // The pointer's base reaches 4 into the plate, so that the union has one unbroken
            // outline. Without a pointer the path stays empty and the union is the plate alone.
            if (HasPointer)
            {
                point.MoveTo(4, height / 2 - 12);
                point.LineTo(-16, height / 2);
                point.LineTo(4, height / 2 + 12);
                point.Close();
            }

            using SKPath plate = body.Detach(), pointer = point.Detach(), whole = plate.Op(pointer, SKPathOp.Union);
            canvas.DrawShadow(box, 16, 4, 4, 0.45f);
            canvas.DrawShape(whole, SKColor.Parse("#F20A0E2E"), 0, height);
            canvas.DrawShape(whole, Palette.Red1, 0, height, 2);
        }
    }
}
