using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>The name of the hand that wins.</summary>
public sealed class HandRibbon : Component
{
    public static Node Make(string name, Box box, float size) => new Node(name, box, new HandRibbon(),
        Ui.Picture("ribbon", All, "effects/ribbon"),
        Ui.Text("title", TextPlace.Mid(box.Width / 2, 0.44f * box.Height + 0.36f * size, 0.58f * box.Width).Inside, "", Texts.WindowTitle.Sized(size))).Hidden();

    protected override void OnCreated() => Host.Pictures.Prepare(Node.Find("ribbon")!);

    /// <summary>Drops in from above.</summary>
    public void Show(string hand)
    {
        Node.Get<Label>("title").Text = hand;
        Node.Active = true;
        (Node.Scale, Node.Alpha) = (new(1.6f), 0);
        Node.ScaleTo(1, 0.3).With(Ease.BackOut);
        Node.FadeTo(1, 0.12);
    }

    public void Hide() => Node.Active = false;
}
