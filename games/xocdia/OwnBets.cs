using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>
/// Sends the player's bets on the gates, and shows the buttons for them. A bet appears on the table when the server announces it to all
/// players.
/// </summary>
internal sealed class OwnBets : Component
{
    /// <summary>Values of the chips, as multiples of the table's bet.</summary>
    public static readonly int[] ChipValuesInUnits = [1, 5, 10, 20];

    private const int MaxWithdrawals = 3;

    private readonly IReadOnlyList<Gate> gates;
    private readonly Seating seating;
    private readonly ChipButton[] chipButtons = [.. ChipValuesInUnits.Select(static units => new ChipButton(units))];
    private Button repeatButton = null!, doubleButton = null!, withdrawButton = null!;

    // The bets of this match and of the previous one. If another match has begun since a request was sent, its reply is out of date.
    private BetBook book;
    private IReadOnlyList<PlaceBetRequest> lastBets = [];

    // What the player has done in this match. Each button can be used only so many times.
    private bool hasRepeatedBets, hasDoubledBets;
    private int withdrawalCount;

    public OwnBets(IReadOnlyList<Gate> gates, Seating seating)
    {
        this.gates = gates;
        this.seating = seating;
        book = new(ShowBetIgnored);
    }

    public bool HasPendingRequests => book.PendingRequests.Count > 0;

    // ---- controls

    public Node[] MakeButtons() =>
    [
        MakeChipButtons(),
        MakeButton("rebet", 1058, "Đặt lại", RepeatLastBets).AssignTo(out repeatButton),
        MakeButton("betx2", 1264, "Gấp đôi", DoubleBets).AssignTo(out doubleButton),
        MakeButton("unbet", 1470, "Hủy cược", WithdrawBets).AssignTo(out withdrawButton),
    ];

    private VisibleInStates VisibleToBettors => new("bet") { Condition = () => !seating.IsOwner };

    private Node MakeButton(string name, float left, string text, Action clicked) =>
        Ui.Button(name, OnCanvas(left, 875, 190, 60), text, ButtonColour.Blue, clicked).With(VisibleToBettors).Hidden();

    private Node MakeChipButtons() =>
        Ui.Group("chips to bet", OnCanvas(380, 856, 430, 104), new ToggleGroup(), VisibleToBettors)
            .With([.. chipButtons.Select(static (chip, i) => chip.MakeNode("chip" + i, 44 + i * 112, 40))])
            .Hidden()
            .WithClickSound("sl7_click");

    protected override void OnStart() => chipButtons[0].Select();

    /// <summary>Updates the buttons, the values of the chips, and the gates on which bets are pending.</summary>
    public void UpdateControls()
    {
        long tableBet = Host.Get<SessionData>().table!.Bet;
        Array.ForEach(chipButtons, chip => chip.ShowValue(tableBet));

        bool hasBets = book.ExpectedBets.Count > 0;
        repeatButton.Usable = !hasRepeatedBets && lastBets.Count > 0;
        doubleButton.Usable = !hasDoubledBets && hasBets;
        withdrawButton.Usable = withdrawalCount < MaxWithdrawals && hasBets;
        foreach (Gate gate in gates)
        {
            gate.ShowPendingRequests(
                hasPendingBet: book.PendingRequests.Any(request => request is PlaceBetRequest bet && bet.Gate == gate.Id),
                hasPendingWithdrawal: book.PendingRequests.Any(static request => request is WithdrawBetsRequest { HidesBets: true }));
        }
    }

    // ---- requests of the player

    /// <summary>Bets the selected chip on a gate.</summary>
    public void PlaceChip(int gate, Vector2? clickedPoint) =>
        Send(new PlaceBetRequest(gate, chipButtons.First(static chip => chip.IsSelected).Units, clickedPoint: clickedPoint));

    /// <summary>Replaces the current bets with those of the previous match.</summary>
    private void RepeatLastBets()
    {
        withdrawalCount = 0;
        hasRepeatedBets = true;
        if (book.PlacedBets.Count > 0 || HasPendingRequests)
        {
            Send(new WithdrawBetsRequest(hidesBets: false));
        }

        RepeatBets(lastBets, onRefused: () => hasRepeatedBets = false);
    }

    /// <summary>Doubles the bet on each gate.</summary>
    private void DoubleBets()
    {
        withdrawalCount = 0;
        hasDoubledBets = true;
        RepeatBets(book.ExpectedBets, onRefused: () => hasDoubledBets = false);
    }

    // Calls onRefused if the server refuses all of these bets, so that the player can try again.
    private void RepeatBets(IReadOnlyList<PlaceBetRequest> bets, Action onRefused)
    {
        IReadOnlyDictionary<int, int> unitsByGate = BetBook.GetUnitsToRepeat(bets);
        int remainingCount = unitsByGate.Count;
        foreach ((int gate, int units) in unitsByGate)
        {
            Send(new PlaceBetRequest(gate, units, isRepeated: true), onRefused: () =>
            {
                remainingCount--;
                if (remainingCount == 0)
                {
                    onRefused();
                }
            });
        }
    }

    private void WithdrawBets() => Send(new WithdrawBetsRequest(hidesBets: true), onGranted: () => withdrawalCount++);

    // The server may send no reply to a granted bet, because it announces the bet to all players.
    private void Send(PlaceBetRequest bet, Action? onRefused = null)
    {
        book.AddRequest(bet);
        OutgoingRequest request = new OutgoingRequest("BET").WriteShort(bet.Units).WriteByte(bet.Gate);
        bool IsDecided() => !book.PendingRequests.Contains(bet);
        this.Send(request, waitMode: 0, isGranted: IsDecided, onFailed: () => OnRequestRefused(bet, onRefused));
        UpdateControls();
    }

    private void Send(WithdrawBetsRequest withdrawal, Action? onGranted = null)
    {
        BetBook bookOfRequest = book;
        book.AddRequest(withdrawal);
        this.Send(new("UNBET"), _ =>
        {
            if (book == bookOfRequest)
            {
                onGranted?.Invoke();
                book.OnWithdrawalGranted(withdrawal);
                UpdateControls();
            }
        }, onFailed: () => OnRequestRefused(withdrawal));
        UpdateControls();
    }

    private void OnRequestRefused(BetRequest request, Action? onRefused = null)
    {
        if (book.RemoveRefusedRequest(request))
        {
            onRefused?.Invoke();
        }

        UpdateControls();
    }

    private void ShowBetIgnored() => Host.Get<AppUtil>().ShowMessage("Nhà cái không nhận hết cược của bạn.");

    // ---- decisions of the server

    /// <inheritdoc cref="BetBook.AddPlacedBet"/>
    public Vector2? OnBetPlaced(int gate, int units)
    {
        Vector2? clickedPoint = book.AddPlacedBet(gate, units);
        UpdateControls();
        return clickedPoint;
    }

    /// <summary>Called when the server has announced that the player got all bets back.</summary>
    public void OnBetsReturned()
    {
        book.RemovePlacedBets();
        UpdateControls();
    }

    /// <summary>Called at the end of a match. The player can repeat its bets in the next match.</summary>
    public void EndMatch()
    {
        book.Close();
        lastBets = book.PlacedBets;
        Clear();
    }

    public void Clear()
    {
        book = new(ShowBetIgnored);
        hasRepeatedBets = false;
        hasDoubledBets = false;
        withdrawalCount = 0;
        UpdateControls();
    }
}
