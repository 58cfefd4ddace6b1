namespace Korval.Engine;

public enum ControlState { Normal, Hover, Pressed, Disabled, Waiting }

/// <summary>Something that a player presses, drags or types into. Its look is a <see cref="ControlLook"/> beside it.</summary>
public abstract class Control : Component, IHitTarget
{
    /// <summary>The least height and width of what can be pressed, even where the drawing is smaller.</summary>
    public const float MinPressSize = 48;

    private bool usable = true, waiting, wasReady;
    private ControlState shownState;

    /// <summary>False greys the control out.</summary>
    public bool Usable
    {
        get => usable;
        set
        {
            usable = value;
            Refresh();
        }
    }

    /// <summary>It is grey but can still be pressed: the answer says what is missing.</summary>
    public bool LooksDisabled
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    /// <summary>A press would not be meant for it yet, and does nothing.</summary>
    internal bool LooksBlocked
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    /// <summary>An answer is awaited: a ring turns and nothing can be pressed.</summary>
    public bool Waiting
    {
        get => waiting;
        set
        {
            waiting = value;
            Refresh();
        }
    }

    /// <summary>It is seen pressed, as long as what it has opened is there.</summary>
    public bool LooksPressed
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    public bool IsHovered { get; private set; }
    public bool IsPressed { get; private set; }
    public bool IsFocused => IsLive && Host.Input.Focus == this;

    /// <summary>Can be used right now: on, usable, not waiting, in no locked group.</summary>
    public bool AcceptsInput
    {
        get
        {
            if (!usable || waiting || !IsActive)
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

    /// <summary>Tab comes to it when it has been at all others.</summary>
    public bool IsLastTabStop { get; init; }

    /// <summary>It leads a screen back. Whoever presses on where such a one was before means the next one, too.</summary>
    public bool IsBackButton { get; set; }

    /// <summary>All that is typed in its window is meant for it, wherever he presses there; into a text field he writes on from elsewhere, too.</summary>
    public bool CapturesTyping { get; set; }

    /// <summary>Letters can be typed into it, not only keys pressed.</summary>
    public virtual bool AcceptsText => false;

    public ControlState State =>
        !usable ? ControlState.Disabled
        : waiting ? ControlState.Waiting
        : LooksDisabled || LooksBlocked ? ControlState.Disabled
        : IsPressed || LooksPressed ? ControlState.Pressed
        : IsHovered ? ControlState.Hover
        : ControlState.Normal;

    public virtual float HitMargin => Math.Max(0, (MinPressSize - Math.Min(Node.Width, Node.Height)) / 2);

    /// <summary>When it has begun to take presses.</summary>
    internal double ReadySince { get; private set; }

    protected void Refresh(bool immediately = false)
    {
        bool isReady = usable && !waiting;
        if (isReady && (!wasReady || immediately) && IsLive)
        {
            ReadySince = Host.Now;
        }

        wasReady = isReady;
        ControlState now = State;
        if ((now != shownState || immediately) && IsLive)
        {
            shownState = now;
            OnStateChanged(now, immediately);
        }
    }

    protected virtual void OnStateChanged(ControlState state, bool immediately)
    {
        foreach (Component component in Node.Components)
        {
            (component as ControlLook)?.OnStateChanged(state, immediately);
        }
    }

    protected override void OnEnable() => Refresh(immediately: true);

    protected override void OnDisable()
    {
        (IsHovered, IsPressed) = (false, false);
        if (IsFocused)
        {
            Host.Input.SetFocus(null);
        }
    }

    protected internal override bool Accepts(PointerEvent step) =>
        step is PointerEvent.Press or PointerEvent.Click or PointerEvent.Enter;

    protected internal override void OnPointer(PointerEvent step, Pointer pointer)
    {
        switch (step)
        {
            case PointerEvent.Enter:
                IsHovered = true;
                break;
            case PointerEvent.Leave:
                IsHovered = false;
                break;
            case PointerEvent.Press:
                IsPressed = true;
                break;
            case PointerEvent.Release:
                IsPressed = false;
                break;
        }

        Refresh();
    }

    protected internal virtual void OnFocusChanged(bool focused) { }

    /// <summary>True when the key has been used.</summary>
    protected internal virtual bool OnKey(Key key, KeyModifiers modifiers) => false;

    protected internal virtual void OnText(string text) { }
    protected internal virtual void OnCompose(string text) { }

    /// <summary>Whoever goes on with something else means a word that is still being put together as it stands.</summary>
    protected internal virtual void CommitComposition() { }
}

/// <summary>A control that a click, Enter or Space uses.</summary>
public abstract class ClickableControl : Control
{
    public string ClickSound { get; set; } = "button_click";

    /// <summary>As if the player had pressed it.</summary>
    public void Click()
    {
        if (!AcceptsInput || !CanClick)
        {
            return;
        }

        if (ClickSound.Length > 0)
        {
            Host.Sounds.Play(null, ClickSound, SoundChannel.Interface); // it may close its own window
        }

        OnClick();
    }

    private protected virtual bool CanClick => true;

    private protected abstract void OnClick();

    protected internal override void OnPointer(PointerEvent step, Pointer pointer)
    {
        base.OnPointer(step, pointer);
        if (step == PointerEvent.Click)
        {
            Click();
        }
    }

    protected internal override bool OnKey(Key key, KeyModifiers modifiers)
    {
        if (key is Key.Enter or Key.Space)
        {
            if (!Host.Input.IsBlocked(this))
            {
                Click();
            }

            return true;
        }

        return false;
    }
}

/// <summary>Draws a control in each of its states.</summary>
public abstract class ControlLook : Component
{
    protected internal virtual void OnStateChanged(ControlState state, bool immediately) { }
}
