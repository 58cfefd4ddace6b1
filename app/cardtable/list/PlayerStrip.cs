/*
 * Fills the strip from the session at start, then keeps it current in two ways: the picture and
 * Man follow session events, while Chip is polled from MoneyManager on each update. The name is
 * read once, in OnStart.
 */
namespace Korval.CardTable.List;

/// <summary>The own face, name and balances at the top of the screen, and the ways to more Gold and to the settings.</summary>
internal sealed class PlayerStrip : Component
{
    private const int longestName = 9;

    public required Picture Face { get; init; }
    public required Label UserName { get; init; }
    public required Label Man { get; init; }
    public required CountUp Chip { get; init; }
    public required Button Recharge { get; init; }
    public required Button Settings { get; init; }

    private SessionData Session => Host.Get<SessionData>();

    protected override void OnStart()
    {
        UserName.Tags = false; // as he wrote it
        UserName.Text = AppUtil.TruncateText(Session.ShownName, longestName);
        Face.Name = Session.avatarSprite;
        Session.AvatarChanged.Listen(UntilDestroyed, picture => Face.Name = picture);
        Man.Text = Shown(Session.manBalance);
        Chip.Format = Shown;
        Recharge.Clicked = () => Host.Get<IAppPanels>().showRechargeScene(fromTable: true);
        Settings.Clicked = () => Host.Get<Doors>().Open(Door.Settings);
        Session.BalanceChanged.Listen(UntilDestroyed, onBalanceChanged);
    }

    /// <summary>
    /// The event carries just the currency's name, so the new balance is read from the session;
    /// other currencies are ignored here.
    /// </summary>
    private void onBalanceChanged(string currency)
    {
        if (currency == "man")
        {
            Man.Text = Shown(Session.manBalance);
        }
    }

    protected override void OnUpdate(double seconds)
    {
        long gold = Host.Get<MoneyManager>().ShownCoin;
        // Comparing first avoids setting Chip again while the amount is unchanged.
        if (Chip.Amount != gold)
        {
            Chip.Show(gold, atOnce: true);
        }
    }

    /// <summary>
    /// Negative balances are raised to zero before formatting, so -250 is formatted as 0.
    /// </summary>
    private static string Shown(long balance) => AppUtil.FormatThousands(Math.Max(0, balance));
}
