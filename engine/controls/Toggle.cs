namespace Korval.Engine;

/// <summary>On or off. A change by code reports like one by the player.</summary>
public sealed class Toggle : ClickControl
{
    private bool isChecked;

    public Action<bool>? Changed { get; set; }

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

    // One of a group goes off only when another comes on.
    private protected override bool MayClick => !isChecked || Group == null;

    private protected override void OnClick() => Checked = !isChecked;
}

public interface IToggleLook
{
    void OnChecked(bool isChecked, bool atOnce);
}

/// <summary>Of the toggles below its node one is on.</summary>
public sealed class ToggleGroup : Component
{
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
}
