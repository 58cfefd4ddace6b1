namespace Korval.Engine;

/// <summary>On or off. A change by code reports like one by the player.</summary>
public sealed class Toggle : Control
{
    private bool isChecked;

    public Action<bool>? Changed { get; set; }
    public string Sound { get; set; } = "button_click";

    public bool Checked
    {
        get => isChecked;
        set
        {
            if (isChecked == value)
            {
                return;
            }

            isChecked = value;
            if (IsLive)
            {
                Group?.OnChanged(this);
                Refresh(atOnce: false);
                ShowChecked(atOnce: !IsOn);
            }

            Changed?.Invoke(value);
        }
    }

    private ToggleGroup? Group => Node.Parent?.Above<ToggleGroup>();

    private void ShowChecked(bool atOnce)
    {
        foreach (Component component in Node.Components)
        {
            (component as IToggleLook)?.OnChecked(isChecked, atOnce);
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        ShowChecked(atOnce: true);
    }

    /// <summary>As if the player had pressed it.</summary>
    public void Click()
    {
        if (IsUsable && !(isChecked && Group is { AllowNone: false }))
        {
            if (Sound.Length > 0)
            {
                Host.Sounds.Play(Sound, SoundChannel.Interface);
            }

            Checked = !isChecked;
        }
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
        var from = (Toggle)template;
        (isChecked, Sound) = (from.isChecked, from.Sound);
    }
}

public interface IToggleLook
{
    void OnChecked(bool isChecked, bool atOnce);
}

/// <summary>Of the toggles below its node one is on.</summary>
public sealed class ToggleGroup : Component
{
    public bool AllowNone { get; set; }

    internal void OnChanged(Toggle changed)
    {
        if (changed.Checked)
        {
            foreach (Toggle other in Node.All<Toggle>(hiddenToo: true).ToArray())
            {
                if (other != changed)
                {
                    other.Checked = false;
                }
            }
        }
    }

    protected internal override void CopyFrom(Component template, CopyMap map) => AllowNone = ((ToggleGroup)template).AllowNone;
}
