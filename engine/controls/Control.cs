namespace Korval.Engine;

public enum ControlState { Normal, Hover, Pressed, Disabled, Waiting }

/// <summary>Something that a player presses, drags or types into. Its look is a <see cref="ControlLook"/> beside it.</summary>
public abstract class Control : Component, IHitTarget
{
    /// <summary>The least height and width of what can be pressed, even where the drawing is smaller.</summary>
    public const float LeastPressArea = 48;

    private bool usable = true, waiting, wasReady;
    private ControlState shown;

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
    public bool LooksOff
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    /// <summary>A press would not be meant for it yet, and does nothing.</summary>
    internal bool HeldOff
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
    public bool StaysDown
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
    public bool IsUsable
    {
        get
        {
            if (!usable || waiting || !IsOn)
            {
                return false;
            }

            for (Node? node = Node; node != null; node = node.Parent)
            {
                if (node.Locked)
                {
                    return false;
                }
            }

            return true;
        }
    }

    public virtual bool TakesFocus => true;

    /// <summary>Tab comes to it when it has been at all others.</summary>
    public bool IsLastStop { get; init; }

    /// <summary>It leads a screen back. Whoever presses on where such a one was before means the next one, too.</summary>
    public bool LeadsBack { get; set; }

    /// <summary>All that is typed in its window is meant for it, wherever he presses there; into a text field he writes on from elsewhere, too.</summary>
    public bool KeepsKeys { get; set; }

    /// <summary>Letters can be typed into it, not only keys pressed.</summary>
    public virtual bool TakesText => false;

    public ControlState State =>
        !usable ? ControlState.Disabled
        : waiting ? ControlState.Waiting
        : LooksOff || HeldOff ? ControlState.Disabled
        : IsPressed || StaysDown ? ControlState.Pressed
        : IsHovered ? ControlState.Hover
        : ControlState.Normal;

    public virtual float HitMargin => Math.Max(0, (LeastPressArea - Math.Min(Node.Width, Node.Height)) / 2);

    /// <summary>When it has begun to take presses.</summary>
    internal double ReadySince { get; private set; }

    protected void Refresh(bool atOnce = false)
    {
        bool isReady = usable && !waiting;
        if (isReady && (!wasReady || atOnce) && IsLive)
        {
            ReadySince = Host.Now;
        }

        wasReady = isReady;
        ControlState now = State;
        if ((now != shown || atOnce) && IsLive)
        {
            shown = now;
            OnState(now, atOnce);
        }
    }

    protected virtual void OnState(ControlState state, bool atOnce)
    {
        foreach (Component component in Node.Components)
        {
            (component as ControlLook)?.OnState(state, atOnce);
        }
    }

    protected override void OnEnable() => Refresh(atOnce: true);

    protected override void OnDisable()
    {
        (IsHovered, IsPressed) = (false, false);
        if (IsFocused)
        {
            Host.Input.SetFocus(null);
        }
    }

    protected internal override bool Takes(PointerStep step) =>
        step is PointerStep.Press or PointerStep.Click or PointerStep.Enter;

    protected internal override void OnPointer(PointerStep step, Pointer pointer)
    {
        switch (step)
        {
            case PointerStep.Enter:
                IsHovered = true;
                break;
            case PointerStep.Leave:
                IsHovered = false;
                break;
            case PointerStep.Press:
                IsPressed = true;
                break;
            case PointerStep.Release:
                IsPressed = false;
                break;
        }

        Refresh();
    }

    protected internal virtual void OnFocus(bool focused) { }

    /// <summary>True when the key has been used.</summary>
    protected internal virtual bool OnKey(Key key, KeyModifiers with) => false;

    protected internal virtual void OnText(string text) { }
    protected internal virtual void OnCompose(string text) { }

    /// <summary>Whoever goes on with something else means a word that is still being put together as it stands.</summary>
    protected internal virtual void EndWord() { }
}

/// <summary>A control that a click, Enter or Space uses.</summary>
public abstract class ClickControl : Control
{
    public string Sound { get; set; } = "button_click";

    /// <summary>As if the player had pressed it.</summary>
    public void Click()
    {
        if (!IsUsable || !MayClick)
        {
            return;
        }

        if (Sound.Length > 0)
        {
            Host.Sounds.Play(null, Sound, SoundChannel.Interface); // it may close its own window
        }

        OnClick();
    }

    private protected virtual bool MayClick => true;

    private protected abstract void OnClick();

    protected internal override void OnPointer(PointerStep step, Pointer pointer)
    {
        base.OnPointer(step, pointer);
        if (step == PointerStep.Click)
        {
            Click();
        }
    }

    protected internal override bool OnKey(Key key, KeyModifiers with)
    {
        if (key is Key.Enter or Key.Space)
        {
            if (!Host.Input.IsStrange(this))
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
    protected internal virtual void OnState(ControlState state, bool atOnce) { }
}
