using Korval.Engine;
using Korval.Engine.Look;

namespace Korval.CardTable;

/// <summary>A card of the own hand: a tap chooses it, a drag moves it.</summary>
public sealed class HandCard(OwnHand hand) : Control
{
    private const float HoverLift = 6;
    private CardView view = null!;

    public int Code => view.Code;

    /// <summary>Raised, to be played next.</summary>
    public bool Chosen { get; private set; }

    /// <summary>Another card would change places with this one.</summary>
    internal bool Marked { set => Node.Animate("edge", () => view.Edge, value ? 1 : 0, 0.08, to => view.Edge = to); }

    protected override void OnCreated() => view = Node.Get<CardView>();

    internal void Choose(bool chosen)
    {
        Chosen = chosen;
        Node.Animate("glow", () => view.Glow, chosen ? 1 : 0, Motion.ChooseCard, to => view.Glow = to);
    }

    protected override void OnState(ControlState state, bool atOnce) =>
        Node.Animate("lift", () => view.Lift, state == ControlState.Hover ? HoverLift : 0, 0.08, to => view.Lift = to);

    protected override bool Takes(PointerStep step) => step == PointerStep.DragBegin || base.Takes(step);

    protected override void OnPointer(PointerStep step, Pointer pointer)
    {
        base.OnPointer(step, pointer);
        switch (step)
        {
            case PointerStep.Click when IsUsable:
                hand.Toggle(this);
                break;
            case PointerStep.DragBegin when IsUsable:
                hand.Lift(this, pointer);
                break;
            case PointerStep.DragEnd:
                hand.Drop(this);
                break;
        }
    }

    protected override void OnFocus(bool focused)
    {
        base.OnFocus(focused);
        Marked = focused && Host.Input.FocusVisible;
    }

    protected override bool OnKey(Key key, KeyModifiers with)
    {
        if (key == Key.Space)
        {
            hand.Toggle(this);
            return true;
        }

        return false;
    }
}
