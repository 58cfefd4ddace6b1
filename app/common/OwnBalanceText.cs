namespace Korval.Common;

/// <summary>Shows the player's balance in the label of the same node.</summary>
public sealed class OwnBalanceText : Component
{
    private MoneyManager money = null!;
    private Label label = null!;

    /// <summary>The label's zoom when the balance begins to rise. The label then shrinks back to its normal size.</summary>
    public float ZoomFactor { get; init; } = 1;

    protected override void OnCreated()
    {
        money = Host.Get<MoneyManager>();
        label = Node.Get<Label>();
        label.Text = money.FakeCoin;
    }

    protected override void OnEnable()
    {
        if (ZoomFactor != 1)
        {
            Node.Zoom = 1;
            money.BalanceIncreaseStarted.Listen(UntilDisabled, _ =>
            {
                Node.Zoom = ZoomFactor;
                Node.ZoomTo(1, MoneyManager.CountUpSeconds);
            });
        }
    }

    protected override void OnUpdate(double seconds) => label.Text = money.FakeCoin;
}
