namespace Korval.AccountUi.Frame;

/// <summary>A ring that turns while an answer is on its way. A quick answer needs none.</summary>
internal sealed class Waiting : Component
{
    private const double Patience = 0.4;

    public static Node Make(Box box) => new("waiting", box, new Ring { Turning = true }, new Waiting()) { Alpha = 0, TakesHits = false };

    public void Show(bool waiting)
    {
        Node.StopTweens("alpha");
        Node.Alpha = 0;
        if (waiting)
        {
            Node.FadeTo(1, 0.2).With(delay: Patience);
        }
    }
}
