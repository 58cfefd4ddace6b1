namespace Korval.Engine;

public enum ControlState { Normal, Hover, Pressed, Disabled, Waiting }

/// <summary>Something that a player can press, drag or type into. A <see cref="ControlLook"/> on the same node draws its states.</summary>
public abstract class Control : Component, IHitTarget
{
    /// <summary>The minimum width and height of the area that reacts to presses, even if the control is drawn smaller.</summary>
    private const float MinPressSize = 48;

    /// <summary>How long a waiting control looks pressed. If the reply takes longer, the control shows that it is waiting.</summary>
    private const double QuickReplySeconds = 0.4;

    private Routine? quickReplyTimer; // null if the control is not waiting, or has been waiting for longer
    private bool wasReady;
    private ControlState shownState;

    /// <summary>Whether the control is enabled. If not, it is greyed out and ignores input.</summary>
    public bool Usable { get; set => SetAndRefresh(ref field, value); } = true;

    /// <summary>Whether the control is greyed out although it can be pressed. A press then shows the player what is missing.</summary>
    public bool LooksDisabled { get; set => SetAndRefresh(ref field, value); }

    /// <summary>
    /// Whether the control looks disabled because presses on it are blocked for a moment: see <see cref="Input.BlockPresses"/>.
    /// </summary>
    internal bool LooksTemporarilyDisabled { get; set => SetAndRefresh(ref field, value); }

    /// <summary>
    /// Whether the control is waiting for a reply. If so, it ignores input. It looks pressed at first, and after a moment some controls
    /// show a turning ring.
    /// </summary>
    public bool Waiting
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                quickReplyTimer?.Stop();
                quickReplyTimer = value && IsInScene ? UntilDestroyed.After(QuickReplySeconds, OnReplyDelayed) : null;
                RefreshState();
            }
        }
    }

    /// <summary>Whether the control is drawn pressed, for example while the panel that it has opened is visible.</summary>
    public bool LooksPressed { get; set => SetAndRefresh(ref field, value); }

    public bool IsHovered { get; private set; }
    public bool IsPressed { get; private protected set; }
    public bool IsFocused => IsInScene && Host.Input.Focus == this;

    /// <summary>Whether the control can be used now: active, enabled, not waiting, and not inside a node with locked input.</summary>
    public bool AcceptsInput
    {
        get
        {
            if (!Usable || Waiting || !IsActive)
            {
                return false;
            }

            for (Node? node = Node; node != null; node = node.Parent)
            {
                if (node.InputLocked)
                {
                    return false;
                }
            }

            return true;
        }
    }

    public virtual bool AcceptsFocus => true;

    /// <summary>Whether the Tab key reaches this control after all others.</summary>
    public bool IsLastTabStop { get; init; }

    /// <summary>
    /// Whether this button leads back to the previous screen. Players press back buttons repeatedly to go back several screens. After a
    /// slow reply, a back button that appears in the place of another back button therefore ignores presses for a shorter time than other
    /// new buttons.
    /// </summary>
    public bool IsBackButton { get; set; }

    /// <summary>
    /// Whether this control gets the keyboard focus when the player presses anywhere in its window. A text field with this
    /// property is a chat field: it also gets the focus back when the player types after pressing elsewhere.
    /// </summary>
    public bool GetsFocusWhenWindowPressed { get; set; }

    /// <summary>Whether text can be typed into this control.</summary>
    public virtual bool AcceptsText => false;

    public ControlState State => this switch
    {
        { Usable: false } => ControlState.Disabled,
        { Waiting: true } => quickReplyTimer != null ? ControlState.Pressed : ControlState.Waiting,
        { LooksDisabled: true } or { LooksTemporarilyDisabled: true } => ControlState.Disabled,
        { IsPressed: true } or { LooksPressed: true } => ControlState.Pressed,
        { IsHovered: true } => ControlState.Hover,
        _ => ControlState.Normal,
    };

    public virtual float HitMargin => Math.Max(0, (MinPressSize - Math.Min(Node.Width, Node.Height)) / 2);

    /// <summary>When the control last became enabled or active.</summary>
    internal double LastEnabledTime { get; private set; }

    private void SetAndRefresh(ref bool field, bool value)
    {
        field = value;
        RefreshState();
    }

    private void OnReplyDelayed()
    {
        quickReplyTimer = null;
        RefreshState();
    }

    protected void RefreshState(bool immediately = false)
    {
        bool isReady = Usable && !Waiting;
        if (isReady && (!wasReady || immediately) && IsInScene)
        {
            LastEnabledTime = Host.Now;
        }

        wasReady = isReady;
        ControlState newState = State;
        if ((newState != shownState || immediately) && IsInScene)
        {
            shownState = newState;
            OnStateChanged(newState, immediately);
        }
    }

    protected virtual void OnStateChanged(ControlState state, bool immediately)
    {
        foreach (Component component in Node.Components)
        {
            (component as ControlLook)?.OnStateChanged(state, immediately);
        }
    }

    protected override void OnEnable() => RefreshState(immediately: true);

    protected override void OnDisable()
    {
        IsHovered = false;
        IsPressed = false;
        if (IsFocused)
        {
            Host.Input.SetFocus(null);
        }
    }

    protected internal override bool Accepts(PointerEvent pointerEvent) =>
        pointerEvent is PointerEvent.Press or PointerEvent.Click or PointerEvent.Enter;

    protected internal override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        switch (pointerEvent)
        {
            case PointerEvent.Enter or PointerEvent.Leave:
                IsHovered = pointerEvent == PointerEvent.Enter;
                break;
            case PointerEvent.Press or PointerEvent.Release:
                IsPressed = pointerEvent == PointerEvent.Press;
                break;
        }

        RefreshState();
    }

    protected internal virtual void OnFocusChanged(bool focused) { }

    /// <summary>Handles a key and returns whether the control has used it.</summary>
    protected internal virtual bool OnKey(Key key, KeyModifiers modifiers) => false;

    protected internal virtual void OnTextTyped(string text) { }
    protected internal virtual void OnCompositionChanged(string text) { }

    /// <summary>
    /// Turns the text that an input method is still composing into typed text. Called when the player presses something, when the focus
    /// moves, and before the input method would discard the text.
    /// </summary>
    protected internal virtual void CommitComposition() { }
}

/// <summary>A control that is activated by a click, Enter or Space.</summary>
public abstract class ClickableControl : Control
{
    public string ClickSound { get; set; } = "button_click";

    /// <summary>Does the same as a click by the player, if the control accepts input.</summary>
    public void Click()
    {
        if (!AcceptsInput || !CanBeClicked)
        {
            return;
        }

        if (ClickSound.Length > 0)
        {
            // Played without a node, because the click can close the window, which would stop the sound.
            Host.Sounds.Play(null, ClickSound, SoundChannel.Interface);
        }

        OnClick();
    }

    /// <summary>
    /// Clicks the control for a key, unless presses on it are blocked: see <see cref="Input.BlockPresses"/>. The control looks pressed for
    /// a moment.
    /// </summary>
    internal void ClickByKey()
    {
        const double PressSeconds = 0.1;
        if (Host.Input.IsBlocked(this) || !AcceptsInput)
        {
            return;
        }

        SetPressed(true);
        UntilDisabled.After(PressSeconds, () => SetPressed(false));
        Click();

        void SetPressed(bool isPressed)
        {
            IsPressed = isPressed;
            RefreshState();
        }
    }

    private protected virtual bool CanBeClicked => true;

    private protected abstract void OnClick();

    protected internal override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        base.OnPointer(pointerEvent, pointer);
        if (pointerEvent == PointerEvent.Click)
        {
            Click();
        }
    }

    protected internal override bool OnKey(Key key, KeyModifiers modifiers)
    {
        bool isClick = key is Key.Enter or Key.Space;
        if (isClick)
        {
            ClickByKey();
        }

        return isClick;
    }
}

/// <summary>Draws the states of the control on the same node.</summary>
public abstract class ControlLook : Component
{
    protected internal virtual void OnStateChanged(ControlState state, bool immediately) { }
}
