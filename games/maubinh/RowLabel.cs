/*
 * Displays one row's number and hand name in a framed label that fades in, pops when the name
 * changes and shakes when the new hand is invalid. Show and Hide share isShown, which tells
 * whether a fade-in is needed and whether Text counts as visible. Repeated calls to Show with the
 * same name update the label without replaying the pop or shake.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>Shows the number of a row in the player's hand and the name of its cards, such as "Sảnh" for a straight.</summary>
internal sealed class RowLabel : Component
{
    private const float Width = 236, Height = 46;
    private static readonly Surface normalSurface =
        new(SKColor.Parse("#E60A0E2E"), 14) { Line = Palette.GoldLeaf.Fade(0.8f), Shadow = (4, 4, 0.45f) };
    private static readonly Surface invalidHandSurface = normalSurface with { Line = Palette.Red1 };
    private static readonly TextStyle handNameStyle = new(21, FontWeight.ExtraBold, Palette.Cream);

    private Label rowNumberLabel = null!, handName = null!;
    private bool isShown;

    /// <param name="right">The right edge of the label.</param>
    /// <param name="centreY">The vertical centre, measured from the top of the canvas.</param>
    public static Node MakeNode(string name, float right, float centreY)
    {
        // For right 584 and centreY 750, the label's left edge is 348 and its top 727.
        RowLabel label = new();
        return new Node(name, OnCanvas(right - Width, centreY - Height / 2, Width, Height), new DrawingView(normalSurface), label,
            Ui.Text("row", TextPosition.Left(16, Height / 2 + 6).InParent, "", TextStyles.Label).AssignTo(out label.rowNumberLabel),
            Ui.Text("worth", TextPosition.Right(Width - 16, Height / 2 + 7.5f, 150).InParent, "", handNameStyle)
                .AssignTo(out label.handName))
            .Hidden();
    }

    /// <summary>
    /// Empty as soon as Hide is called, although the label keeps its old text while fading out.
    /// </summary>
    public string Text => isShown && Node.Active ? handName.Text : "";

    public void Show(int row, string name, bool isInvalidHand = false)
    {
        // Must be read before the text is overwritten. After Hide, Text is empty, so the same name
        // counts as changed again.
        bool hasChanged = name != Text;
        handName.Text = name;
        handName.Style = isInvalidHand ? handNameStyle.WithFill("#FF9C86") : handNameStyle;
        rowNumberLabel.Text = $"Chi {row + 1}";
        Node.Get<DrawingView>().Drawing = isInvalidHand ? invalidHandSurface : normalSurface;
        if (!isShown)
        {
            isShown = true;
            // A label still fading out continues from its current alpha instead of jumping to 0.
            Node.Alpha = Node.Active ? Node.Alpha : 0;
            Node.Active = true;
            Node.FadeTo(1, 0.15);
        }

        if (hasChanged)
        {
            Node.Scale = new(1.14f);
            Node.ScaleTo(1, 0.3).With(Ease.BackOut);
            if (isInvalidHand)
            {
                // Three swings that shrink from almost 6 to 0: at t = 1/12 the offset is 6 × 11/12
                // = 5.5, and at t = 1 the label is back in place.
                Node.Animate("shake", 0, 1, 0.3, t => Node.DrawOffset = new(6 * (1 - t) * MathF.Sin(t * 3 * MathF.Tau), 0))
                    .With(Ease.Linear);
            }
        }
    }

    public void Hide()
    {
        isShown = false;
        Node.FadeOut(0.15);
    }
}
