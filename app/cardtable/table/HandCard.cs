namespace Korval.CardTable;

/// <summary>A card in the player's hand. A click selects it, a drag moves it.</summary>
public sealed class HandCard(OwnHand hand) : Control
{
    private const float HoverOffsetY = 6, HighlightOffsetY = 26, HintOffsetY = 19;
    private CardView view = null!;
    private bool isHighlighted, isDragged, isHinted;
    private double pressTime;

    public int Code => view.Code;

    /// <summary>Whether the card is selected to be played. Selected cards are raised.</summary>
    public bool IsSelected { get; private set; }

    /// <summary>Whether the card is raised a little and marked, because it has the focus or would be swapped with a dragged card.</summary>
    internal bool IsHighlighted
    {
        set
        {
            isHighlighted = value;
            UpdateOffset();
            Node.Animate("mark", () => view.FocusMarkStrength, value ? 1 : 0, 0.08, strength => view.FocusMarkStrength = strength);
        }
    }

    /// <summary>
    /// Whether the card stands out: it forms a meld with a card that the player can take, or the player is swapping it by key.
    /// </summary>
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

    /// <summary>Whether the player is dragging the card.</summary>
    internal bool IsDragged
    {
        set
        {
            isDragged = value;
            UpdateGlow();
        }
    }

    /// <summary>Whether the card was pressed long enough for a drag. A shorter press is treated as a click.</summary>
    internal bool IsLongPress => Host.Now - pressTime > 0.25;

    protected override void OnCreated() => view = Node.Get<CardView>();

    internal void SetSelected(bool isSelected)
    {
        IsSelected = isSelected;
        UpdateGlow();
    }

    private void UpdateGlow() => view.GlowTo(IsSelected || isDragged || isHinted ? 1 : 0);

    private void UpdateOffset()
    {
        float offset = 0;
        if (isHighlighted)
        {
            offset = HighlightOffsetY;
        }
        else if (isHinted)
        {
            offset = HintOffsetY;
        }
        else if (IsHovered && !isDragged)
        {
            offset = HoverOffsetY;
        }

        Node.Animate("lift", () => view.OffsetY, offset, 0.08, value => view.OffsetY = value);
    }

    protected override void OnStateChanged(ControlState state, bool immediately) => UpdateOffset();

    protected override bool Accepts(PointerEvent pointerEvent) => pointerEvent == PointerEvent.DragBegin || base.Accepts(pointerEvent);

    protected override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        base.OnPointer(pointerEvent, pointer);
        switch (pointerEvent)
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

    protected override void OnFocusChanged(bool focused) => IsHighlighted = focused && Host.Input.IsFocusVisible;

    protected override bool OnKey(Key key, KeyModifiers modifiers)
    {
        if (key is not (Key.Enter or Key.Space))
        {
            return false;
        }

        if (hand.CanSelect)
        {
            hand.ToggleSelection(this);
        }
        else
        {
            hand.SwapByKey(this);
        }

        return true;
    }
}
