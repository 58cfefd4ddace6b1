using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>The name of the hand that wins.</summary>
public sealed class HandNameRibbon : Component
{
    private Node ribbon = null!;
    private Label title = null!;

    public static Node Make(string name, Box box, float textSize)
    {
        HandNameRibbon hand = new();
        return new Node(name, box, hand,
            Ui.Picture("ribbon", FillParent, "effects/ribbon").AssignTo(out hand.ribbon),
            Ui.Text("title", TextPosition.Centre(box.Width / 2, 0.44f * box.Height + 0.36f * textSize, 0.58f * box.Width).InParent, "", TextStyles.WindowTitle.WithSize(textSize)).AssignTo(out hand.title)).Hidden();
    }

    protected override void OnCreated() => Host.Pictures.Preload(ribbon);

    /// <summary>Drops in from above.</summary>
    public void Show(string handName)
    {
        title.Text = handName;
        Node.Active = true;
        (Node.Scale, Node.Alpha) = (new(1.6f), 0);
        Node.ScaleTo(1, 0.3).With(Ease.BackOut);
        Node.FadeTo(1, 0.12);
    }

    public void Hide() => Node.FadeFromTable();
}
