namespace Korval.CardTable;

/// <summary>A card of the own hand: a tap chooses it, a drag moves it.</summary>
public sealed class HandCard(OwnHand hand) : Control
{
    private const float HoverLift = 6, MarkedLift = 26, AwaitingLift = 19;
    private CardView view = null!;
    private bool marked, held, awaiting;
    private double pressedAt;

    public int Code => view.Code;

    /// <summary>Raised, to be played next.</summary>
    public bool Chosen { get; private set; }

    /// <summary>Another card would change places with this one.</summary>
    internal bool Marked
    {
        set
        {
            marked = value;
            ShowLift();
            Node.Animate("mark", () => view.Mark, value ? 1 : 0, 0.08, to => view.Mark = to);
        }
    }

    /// <summary>It would go well with a card that can be had.</summary>
    internal bool Awaiting
    {
        get => awaiting;
        set
        {
            awaiting = value;
            ShowGlow();
            ShowLift();
        }
    }

    /// <summary>The finger has it.</summary>
    internal bool Held
    {
        set
        {
            held = value;
            ShowGlow();
        }
    }

    /// <summary>Pressed for so long that a drag is meant, not a tap.</summary>
    internal bool IsHeldFirmly => Host.Now - pressedAt > 0.25;

    protected override void OnCreated() => view = Node.Get<CardView>();

    internal void Choose(bool chosen)
    {
        Chosen = chosen;
        ShowGlow();
    }

    private void ShowGlow() => view.GlowTo(Chosen || held || awaiting ? 1 : 0);

    private void ShowLift()
    {
        float lift = marked ? MarkedLift : awaiting ? AwaitingLift : IsHovered && !held ? HoverLift : 0;
        Node.Animate("lift", () => view.Lift, lift, 0.08, to => view.Lift = to);
    }

    protected override void OnState(ControlState state, bool atOnce) => ShowLift();

    protected override bool Takes(PointerStep step) => step == PointerStep.DragBegin || base.Takes(step);

    protected override void OnPointer(PointerStep step, Pointer pointer)
    {
        base.OnPointer(step, pointer);
        switch (step)
        {
            case PointerStep.Press:
                pressedAt = Host.Now;
                break;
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

    protected override void OnFocus(bool focused) => Marked = focused && Host.Input.FocusVisible;

    protected override bool OnKey(Key key, KeyModifiers with)
    {
        if (key is Key.Enter or Key.Space)
        {
            hand.Toggle(this);
            return true;
        }

        return false;
    }
}
