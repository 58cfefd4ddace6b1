namespace Korval.Engine;

public sealed class Button : Control
{
    /// <summary>Set by the behaviour; setting it replaces the listener before.</summary>
    public Action? Clicked { get; set; }

    /// <summary>Belongs to the look: stays when the behaviour changes its own listener.</summary>
    public Action? LayoutClicked { get; set; }

    /// <summary>The key that presses this button while nothing covers it: Enter for the window's act, Escape for its way back.</summary>
    public Key? Shortcut { get; set; }

    public string Sound { get; set; } = "button_click";

    public override bool TakesFocus => Shortcut != Key.Escape;

    /// <summary>As if the player had pressed it.</summary>
    public void Click()
    {
        if (!IsUsable)
        {
            return;
        }

        if (Sound.Length > 0)
        {
            Host.Sounds.Play(Sound, SoundChannel.Interface);
        }

        LayoutClicked?.Invoke();
        Clicked?.Invoke();
    }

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
            Click();
            return true;
        }

        return false;
    }

    protected internal override void CopyFrom(Component template, CopyMap map)
    {
        base.CopyFrom(template, map);
        var from = (Button)template;
        (Shortcut, Sound) = (from.Shortcut, from.Sound);
    }
}
