namespace Korval.CardTable;

/// <summary>Makes a button repeat its action while the player holds it down.</summary>
internal sealed class HoldRepeater(Action action) : Component
{
    private const double DelaySeconds = 0.35, IntervalSeconds = 1 / 8.0;
    private Button button = null!;
    private double? nextRepeatTime; // null while the button is not held
    private bool hasRepeated;

    protected override void OnCreated()
    {
        button = Node.Get<Button>();
        button.Clicked = () =>
        {
            if (!hasRepeated) // otherwise the click only ends the repetition
            {
                action();
            }
        };
    }

    protected override void OnUpdate(double seconds)
    {
        if (button is not { IsPressed: true, IsHovered: true })
        {
            nextRepeatTime = null;
            hasRepeated = false;
        }
        else if (nextRepeatTime == null)
        {
            nextRepeatTime = Host.Now + DelaySeconds;
        }
        else if (button.AcceptsInput && Host.Now >= nextRepeatTime)
        {
            action();
            hasRepeated = true;
            nextRepeatTime = Host.Now + IntervalSeconds;
        }
    }
}
