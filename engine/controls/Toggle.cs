namespace Korval.Engine;

/// <summary>On or off. A change by code reports like one by the player.</summary>
public sealed class Toggle : ClickableControl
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
                Refresh(immediately: false);
                ShowChecked(immediately: !IsActive);
            }

            Changed?.Invoke(value);
        }
    }

    private ToggleGroup? Group => Node.Parent?.FindUpwards<ToggleGroup>();

    private void ShowChecked(bool immediately)
    {
        foreach (Component component in Node.Components)
        {
            (component as IToggleLook)?.OnCheckedChanged(isChecked, immediately);
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        ShowChecked(immediately: true);
    }

    // One of a group goes off only when another comes on.
    private protected override bool CanClick => !isChecked || Group == null;

    private protected override void OnClick() => Checked = !isChecked;
}

public interface IToggleLook
{
    void OnCheckedChanged(bool isChecked, bool immediately);
}

/// <summary>Of the toggles below its node one is on.</summary>
public sealed class ToggleGroup : Component
{
    internal void OnChanged(Toggle changed)
    {
        if (changed.Checked)
        {
            foreach (Toggle other in Node.FindAll<Toggle>(includeHidden: true).ToArray())
            {
                if (other != changed)
                {
                    other.Checked = false;
                }
            }
        }
    }
}
