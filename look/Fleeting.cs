namespace Korval.Look;

/// <summary>A hint that has been seen: its node hides so many seconds after it has come.</summary>
public sealed class Fleeting(double seconds = 3) : Component
{
    protected override void OnEnable() => UntilDisabled.After(seconds, () => Node.Active = false);
}
