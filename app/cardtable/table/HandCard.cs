namespace Korval.CardTable;

/// <summary>A card of the own hand: a tap chooses it, a drag moves it.</summary>
public sealed class HandCard(OwnHand hand) : Control
{
    private const float HoverOffsetY = 6, HighlightOffsetY = 26, HintOffsetY = 19;
    private CardView view = null!;
    private bool isHighlighted, isHeld, isHinted;
    private double pressTime;

    public int Code => view.Code;

    /// <summary>Raised, to be played next.</summary>
    public bool IsSelected { get; private set; }

    /// <summary>Another card would change places with this one.</summary>
    internal bool IsHighlighted
    {
        set
        {
            isHighlighted = value;
            UpdateOffset();
            Node.Animate("mark", () => view.MarkStrength, value ? 1 : 0, 0.08, to => view.MarkStrength = to);
        }
    }

    /// <summary>It would go well with a card that can be had.</summary>
    internal bool IsHinted
    {
        get => isHinted;
        set
        {
            isHinted = value;
            UpdateGlow();
            UpdateOffset();
        }
    }

    /// <summary>The finger has it.</summary>
    internal bool IsHeld
    {
        set
        {
            isHeld = value;
            UpdateGlow();
        }
    }

    /// <summary>Pressed for so long that a drag is meant, not a tap.</summary>
    internal bool IsLongPress => Host.Now - pressTime > 0.25;

    protected override void OnCreated() => view = Node.Get<CardView>();

    internal void SetSelected(bool isSelected)
    {
        IsSelected = isSelected;
        UpdateGlow();
    }

    private void UpdateGlow() => view.GlowTo(IsSelected || isHeld || isHinted ? 1 : 0);

    private void UpdateOffset()
    {
        float lift = isHighlighted ? HighlightOffsetY : isHinted ? HintOffsetY : IsHovered && !isHeld ? HoverOffsetY : 0;
        Node.Animate("lift", () => view.OffsetY, lift, 0.08, to => view.OffsetY = to);
    }

    protected override void OnStateChanged(ControlState state, bool immediately) => UpdateOffset();

    protected override bool Accepts(PointerEvent step) => step == PointerEvent.DragBegin || base.Accepts(step);

    protected override void OnPointer(PointerEvent step, Pointer pointer)
    {
        base.OnPointer(step, pointer);
        switch (step)
        {
            case PointerEvent.Press:
                pressTime = Host.Now;
                break;
            case PointerEvent.Click when AcceptsInput:
                hand.ToggleSelection(this);
                break;
            case PointerEvent.DragBegin when AcceptsInput:
                hand.BeginDrag(this, pointer);
                break;
            case PointerEvent.DragEnd:
                hand.Drop(this);
                break;
        }
    }

    protected override void OnFocusChanged(bool focused) => IsHighlighted = focused && Host.Input.FocusVisible;

    protected override bool OnKey(Key key, KeyModifiers with)
    {
        if (key is Key.Enter or Key.Space)
        {
            hand.ToggleSelection(this);
            return true;
        }

        return false;
    }
}
