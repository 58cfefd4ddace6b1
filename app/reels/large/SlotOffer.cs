namespace Korval.Reels;

/// <summary>The bets and prizes that the server offers in a large slot.</summary>
/// <param name="game">The component that sends the requests.</param>
/// <param name="stake">Contains the bets after <paramref name="onBetsReceived"/> has been called.</param>
/// <param name="createRequest">Creates the request for the bets and prizes.</param>
/// <param name="onBetsReceived">Called with the bets of each reply.</param>
public sealed class SlotOffer(
    Component game, Stake stake, Func<OutgoingRequest> createRequest, Action<IReadOnlyList<int>> onBetsReceived)
{
    private LoadingIndicator? loadingIndicator;
    private Routine? betsRequestRoutine;

    /// <summary>The prizes, as worded by the server. Empty until the server has sent them.</summary>
    public IReadOnlyList<SlotPrize> Prizes { get; private set; } = [];

    /// <summary>The symbol that wins the jackpot. Null until the server has sent the prizes.</summary>
    public int? JackpotSymbol => Prizes.FirstOrDefault(static prize => prize.IsJackpot)?.Symbol;

    /// <summary>Creates the indicator that is shown in place of the bets until they are known.</summary>
    public Node MakeLoadingIndicator(float centreX, float centreY)
    {
        Node node = LoadingIndicator.MakeNode(Box.AroundPointInParent(centreX, centreY, 30));
        loadingIndicator = node.Get<LoadingIndicator>();
        return node;
    }

    /// <summary>Requests the bets for the bet picker, unless a request is already pending.</summary>
    public void RequestBets()
    {
        if (betsRequestRoutine is not { Done: false })
        {
            loadingIndicator?.Show(stake.Bets.Count == 0);
            betsRequestRoutine = Request();
        }
    }

    /// <summary>Requests the bets and the prizes.</summary>
    public Routine Request(Action? onUpdated = null) => game.SendAndWait(createRequest(), reply =>
    {
        List<int> bets = reply.ReadList(static bet => bet.ReadInt());
        Prizes = reply.RemainingBytes > 0 ? reply.ReadList(SlotPrize.Read) : []; // some servers send only the bets
        onBetsReceived(bets);
        EndLoading();
        onUpdated?.Invoke();
    }, EndLoading);

    private void EndLoading() => loadingIndicator?.ShowRetry(stake.Bets.Count == 0 ? RequestBets : null);
}
