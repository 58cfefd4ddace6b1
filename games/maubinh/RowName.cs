/*
 * Displays the number and worth of one row, with a red frame when the row is fouled. Show fades
 * the sign in if it was hidden and pops it when the worth differs from what Text reports. The
 * shake is separate: Show never starts it, so a caller that wants it must call Refuse.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>Says what a row of the own hand is worth, and at once when it is worth something else.</summary>
internal sealed class RowName : Component
{
    public const float Width = 236, Height = 46;
    private static readonly Surface sound = new(SKColor.Parse("#E60A0E2E"), 14) { Line = Palette.Leaf.Fade(0.8f), Shadow = (4, 4, 0.45f) };
    /// <summary>
    /// The with expression copies the fill, corner and shadow, so only the line differs.
    /// </summary>
    private static readonly Surface fouled = sound with { Line = Palette.Red1 };
    private static readonly TextStyle worth = new(21, Weight.ExtraBold, Palette.Cream);

    private Label row = null!, value = null!;
    private bool shown;

    /// <param name="name">Of the node.</param>
    /// <param name="right">Its right edge.</param>
    /// <param name="middle">Its middle, from above.</param>
    public static Node Make(string name, float right, float middle)
    {
        RowName sign = new();
        return new Node(name, On(right - Width, middle - Height / 2, Width, Height), new Skin(sound), sign,
            Ui.Text("row", TextPlace.Left(16, Height / 2 + 6).Inside, "", Texts.Label).As(out sign.row),
            Ui.Text("worth", TextPlace.Right(Width - 16, Height / 2 + 7.5f, 150).Inside, "", worth).As(out sign.value)).Hidden();
    }

    /// <summary>
    /// Reports only what counts as shown; this is what makes Show treat a repeated name as news
    /// after Hide.
    /// </summary>
    public string Text => shown && Node.Active ? value.Text : "";

    public void Show(int band, string name, bool isFouled = false)
    {
        // Compared before the next statement replaces the old text, otherwise nothing would ever
        // be news.
        bool isNews = name != Text;
        (value.Text, value.Style) = (name, isFouled ? worth.In("#FF9C86") : worth);
        // Bands count from 0, so band 2 reads "Chi 3".
        row.Text = $"Chi {band + 1}";
        Node.Get<Skin>().Drawing = isFouled ? fouled : sound;
        if (!shown)
        {
            shown = true;
            // Keeps the alpha reached if a fade-out is still running, and starts from 0 on an
            // inactive node.
            Node.Alpha = Node.Active ? Node.Alpha : 0;
            Node.Active = true;
            Node.FadeTo(1, 0.15);
        }

        if (isNews)
        {
            Node.Scale = new(1.14f);
            Node.ScaleTo(1, 0.3).With(Ease.BackOut);
        }
    }

    /// <summary>Six to each side, three times.</summary>
    public void Refuse() => Node.Animate("shake", 0, 1, 0.3, t => Node.Lift = new(6 * (1 - t) * MathF.Sin(t * 3 * MathF.Tau), 0)).With(Ease.Linear);

    public void Hide()
    {
        // Cleared at once rather than after the fade, so a Show during these 0.15 seconds fades
        // the sign back in.
        shown = false;
        Node.FadeAway(0.15);
    }
}
