namespace Korval.Engine;

/// <summary>A switch that is on or off. <see cref="Changed"/> is called for changes by the player and from code.</summary>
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
            if (IsInScene)
            {
                Group?.OnChanged(this);
                RefreshState(immediately: false);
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

    // The selected toggle of a group can only be switched off by switching on another one.
    private protected override bool CanBeClicked => !isChecked || Group == null;

    private protected override void OnClick() => Checked = !isChecked;
}

public interface IToggleLook
{
    void OnCheckedChanged(bool isChecked, bool immediately);
}

/// <summary>Makes sure that at most one toggle among its node's descendants is on.</summary>
public sealed class ToggleGroup : Component
{
    internal void OnChanged(Toggle changedToggle)
    {
        if (changedToggle.Checked)
        {
            foreach (Toggle other in Node.FindAll<Toggle>(includeHidden: true).ToArray())
            {
                if (other != changedToggle)
                {
                    other.Checked = false;
                }
            }
        }
    }
}
