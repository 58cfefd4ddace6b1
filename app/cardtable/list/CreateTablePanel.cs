namespace Korval.CardTable.List;

/// <summary>The panel in which the player sets the options of a new table.</summary>
internal sealed class CreateTablePanel : Component
{
    private static readonly long[] maxBetChoices = [10, 50, 100, 200, 500, 1000];
    private IReadOnlyList<BetLevel> levels = [];

    public required CardGameInfo Game { get; init; }
    public required Popup Popup { get; init; }
    public required AmountSelector Bet { get; init; }
    public required AmountSelector? MaxRaiseSelector { get; init; }
    public required Toggle? FourSeatsToggle { get; init; }
    public required Button CreateButton { get; init; }

    public BetLevel SelectedBet => levels[Bet.SelectedIndex];
    public int SeatCount => FourSeatsToggle is { Checked: false } ? 2 : Game.Seats;

    /// <summary>The selected maximum raise, as a multiple of the bet. Until the panel is opened, this is the lowest choice.</summary>
    public int SelectedMaxRaiseInBets => (int)maxBetChoices[MaxRaiseSelector?.SelectedIndex ?? 0];

    /// <summary>Opens the panel and selects the bet that suits the player's Gold.</summary>
    public void showCreateTablePanels(IReadOnlyList<BetLevel> offeredLevels)
    {
        levels = offeredLevels;
        Bet.Show([.. levels.Select(level => level.Amount)], Game.FindSuitableLevel(Host.Get<SessionData>().chipBalance, levels));
        MaxRaiseSelector?.Show(maxBetChoices, maxBetChoices.Length - 1);
        Popup.Open();
    }
}
