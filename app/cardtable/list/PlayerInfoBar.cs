/*
 * Shows who the player is and what they own, fed in two ways. OnStart fills in the name, avatar
 * and man balance and listens for changes of the latter two. The chip balance isn't set there:
 * OnUpdate polls MoneyManager for it. Both balances pass through FormatBalance.
 */
namespace Korval.CardTable.List;

/// <summary>The player's avatar, name and balances at the top of the screen, and the buttons for Gold and settings.</summary>
internal sealed class PlayerInfoBar : Component
{
    private const int MaxNameLength = 9;

    public required Picture Avatar { get; init; }
    public required Label UserName { get; init; }
    public required Label ManBalance { get; init; }
    public required CountUp ChipBalance { get; init; }
    public required Button RechargeButton { get; init; }
    public required Button SettingsButton { get; init; }

    private SessionData Session => Host.Get<SessionData>();

    protected override void OnStart()
    {
        UserName.UsesMarkup = false; // the name is shown as typed, including tags
        UserName.Text = AppUtil.TruncateText(Session.ShownName, MaxNameLength);
        Avatar.Name = Session.avatarSprite;
        Session.AvatarChanged.Listen(UntilDestroyed, picture => Avatar.Name = picture);
        ManBalance.Text = FormatBalance(Session.manBalance);
        ChipBalance.FormatAmount = FormatBalance;
        RechargeButton.Clicked = () => Host.Get<IAppPanels>().showRechargeScene(fromTable: true);
        SettingsButton.Clicked = () => Host.Get<ScreenOpener>().Open(Door.Settings);
        Session.BalanceChanged.Listen(UntilDestroyed, onBalanceChanged);
    }

    private void onBalanceChanged(string currency)
    {
        // Other currencies need no work here, as the chip balance is polled.
        if (currency == "man")
        {
            ManBalance.Text = FormatBalance(Session.manBalance);
        }
    }

    protected override void OnUpdate(double seconds)
    {
        long gold = Host.Get<MoneyManager>().ShownBalance;
        // Compares first, so that the counter is written only when the amount differs.
        if (ChipBalance.Amount != gold)
        {
            ChipBalance.Show(gold, immediately: true);
        }
    }

    /// <summary>
    /// A negative balance is shown as 0.
    /// </summary>
    private static string FormatBalance(long balance) => AppUtil.FormatThousands(Math.Max(0, balance));
}
