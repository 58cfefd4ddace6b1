namespace Korval.Look;

/// <summary>Brings its node in front of its brothers when anything in it is pressed: for windows that stand side by side.</summary>
public sealed class InFront : Component
{
    private Pointer? over;

    protected override bool Takes(PointerStep step) => step == PointerStep.Enter;

    protected override void OnPointer(PointerStep step, Pointer pointer) => over = step == PointerStep.Enter ? pointer : null;

    protected override void OnUpdate(double seconds)
    {
        if (over is { IsDown: true } && Node.Parent!.Children[^1] != Node)
        {
            Node.ToFront();
        }
    }
}
