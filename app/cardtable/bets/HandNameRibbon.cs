using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>The ribbon with the name of the winning hand.</summary>
public sealed class HandNameRibbon : Component
{
    private Node ribbon = null!;
    private Label title = null!;

    public static Node MakeNode(string name, Box box, float textSize)
    {
        HandNameRibbon component = new();
        return new Node(name, box, component,
            Ui.Picture("ribbon", FillParent, "effects/ribbon").AssignTo(out component.ribbon),
            Ui.Text("title", TextPosition.Centre(box.Width / 2, 0.44f * box.Height + 0.36f * textSize, 0.58f * box.Width).InParent, "",
                TextStyles.WindowTitle.WithSize(textSize)).AssignTo(out component.title))
            .Hidden();
    }

    protected override void OnCreated() => Host.Pictures.Preload(ribbon);

    /// <summary>Shows the name of a hand. The ribbon starts larger and shrinks, as if it dropped onto the table.</summary>
    public void Show(string handName)
    {
        title.Text = handName;
        Node.Active = true;
        Node.Scale = new(1.6f);
        Node.Alpha = 0;
        Node.ScaleTo(1, 0.3).With(Ease.BackOut);
        Node.FadeTo(1, 0.12);
    }

    public void Hide() => Node.FadeFromTable();
}
