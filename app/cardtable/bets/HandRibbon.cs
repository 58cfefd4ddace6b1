/*
 * Shows the winning hand's name on a ribbon that Make builds hidden, Show fills and animates in,
 * and Hide fades out.
 */
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>The name of the hand that wins.</summary>
public sealed class HandRibbon : Component
{
    private Node ribbon = null!;
    private Label title = null!;

    public static Node Make(string name, Box box, float size)
    {
        HandRibbon hand = new();
        return new Node(name, box, hand,
            Ui.Picture("ribbon", All, "effects/ribbon").As(out hand.ribbon),
            Ui.Text("title", TextPlace.Mid(box.Width / 2, 0.44f * box.Height + 0.36f * size, 0.58f * box.Width).Inside, "", Texts.WindowTitle.Sized(size)).As(out hand.title)).Hidden();
    }

    protected override void OnCreated() => Host.Pictures.Prepare(ribbon);

    /// <summary>Drops in from above.</summary>
    public void Show(string hand)
    {
        title.Text = hand;
        // Make leaves the node hidden, so without this the tweens below would run unseen.
        Node.Active = true;
        (Node.Scale, Node.Alpha) = (new(1.6f), 0);
        // Shrinks from 1.6; BackOut overshoots, so the scale dips just below 1 before settling.
        Node.ScaleTo(1, 0.3).With(Ease.BackOut);
        Node.FadeTo(1, 0.12);
    }

    public void Hide() => Node.FadeFromTable();
}
