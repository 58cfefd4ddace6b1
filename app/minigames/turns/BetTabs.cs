using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>The tabs with which the player selects one of the bets that the server offers.</summary>
public sealed class BetTabs : Component
{
    private IReadOnlyList<int> bets = [];
    private Tabs tabs = null!;
    private LoadingIndicator loadingIndicator = null!;
    private Routine? requestRoutine;

    /// <summary>The selected bet. 0 until the server has sent the bets. No turn can start before that.</summary>
    public int Bet => tabs.SelectedIndex < bets.Count ? bets[tabs.SelectedIndex] : 0;

    /// <summary>Whether a turn is running. During a turn, the player cannot change the bet, and the other bets are greyed out.</summary>
    public bool IsLocked
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    /// <summary>
    /// Called when the player clicks a bet while the tabs are locked, to explain why. If null, locked tabs ignore clicks.
    /// </summary>
    public Action? PressedWhileLocked { get; set; }

    /// <summary>Called for each click on a bet, even on the selected one.</summary>
    public Action Pressed
    {
        set
        {
            for (int i = 0; i < tabs.Count; i++)
            {
                tabs[i].Clicked = value;
            }
        }
    }

    /// <param name="tabCount">The number of tabs. Further bets are not shown.</param>
    /// <param name="onBetChanged">Called with the new bet when it changes, also when the first bets arrive.</param>
    /// <param name="bets">The new component.</param>
    public static Node MakeNode(Box box, int tabCount, Action<int> onBetChanged, out BetTabs bets)
    {
        BetTabs betTabs = new();
        bets = betTabs;
        return Ui.Tabs("bets", box, _ => onBetChanged(betTabs.Bet), [.. Enumerable.Repeat("", tabCount)])
            .WithClickSound("sl7_click")
            .AssignTo(out betTabs.tabs)
            .With(
                betTabs,
                LoadingIndicator.MakeNode(AroundPointInParent(box.Width / 2, box.Height / 2, box.Height / 2 - 12), box.Height - 8)
                    .AssignTo(out betTabs.loadingIndicator));
    }

    /// <summary>Requests the bets until the server replies, and shows them.</summary>
    /// <param name="game">The component that sends the request. It must be enabled.</param>
    /// <param name="request">The game's request for its bets.</param>
    /// <param name="onReply">Reads the reply and calls <see cref="Show"/>. By default the reply is a list of bets.</param>
    public void LoadBets(Component game, OutgoingRequest request, Action<IncomingMessage>? onReply = null)
    {
        requestRoutine?.Stop();
        OnBetsRequested();
        requestRoutine = game.SendWithRetry(request, reply =>
        {
            OnRequestEnded(RequestAgain);
            if (onReply != null)
            {
                onReply(reply);
            }
            else
            {
                Show(reply.ReadList(static bet => bet.ReadInt()));
            }
        }, onRefused: () => OnRequestEnded(RequestAgain));

        void RequestAgain() => LoadBets(game, request, onReply);
    }

    /// <summary>Called when the bets have been requested, by <see cref="LoadBets"/> or by a game with a request of its own.</summary>
    public void OnBetsRequested() => loadingIndicator.Show(true);

    /// <summary>Called when the server has replied to the request for the bets, or has refused it.</summary>
    /// <param name="requestAgain">Called by the retry button, which is visible as long as there are no bets.</param>
    public void OnRequestEnded(Action requestAgain) => loadingIndicator.ShowRetry(requestAgain);

    protected override void OnCreated() => Refresh();

    public void SelectFirstBet() => tabs.SelectedIndex = 0;

    /// <summary>Shows the bets. The selected bet stays selected if it is still offered.</summary>
    /// <param name="offeredBets">The bets that the server offers.</param>
    /// <param name="names">The texts on the tabs, if the server sends them.</param>
    public void Show(IReadOnlyList<int> offeredBets, IReadOnlyList<string>? names = null)
    {
        int previousBet = Bet;
        bets = [.. offeredBets.Where(bet => bet > 0 || names != null).Take(tabs.Count)];
        for (int i = 0; i < tabs.Count; i++)
        {
            tabs[i].Node.SetText(i < bets.Count ? names?[i] ?? AppUtil.FormatExactMoney(bets[i]) : "");
        }

        int selectedIndex = Math.Max(0, bets.ToList().IndexOf(previousBet));
        if (tabs.SelectedIndex != selectedIndex)
        {
            tabs.SelectedIndex = selectedIndex;
        }
        else if (Bet != previousBet)
        {
            tabs.Changed?.Invoke(selectedIndex);
        }

        Refresh();
    }

    /// <summary>
    /// Selects a bet, for example the bet of a running round. Null selects the first bet. Does nothing if the bet is not offered.
    /// </summary>
    public void SelectBet(int? bet = null)
    {
        int index = bet == null ? 0 : bets.ToList().IndexOf(bet.Value);
        if (index >= 0 && index < bets.Count)
        {
            tabs.SelectedIndex = index;
            Refresh();
        }
    }

    private void Refresh()
    {
        tabs.LockedTabClicked = IsLocked ? PressedWhileLocked : null;
        tabs.VisibleCount = bets.Count;
        loadingIndicator.Node.Active = bets.Count == 0;
        for (int i = 0; i < tabs.Count; i++)
        {
            bool isUsable = !IsLocked || PressedWhileLocked != null || i == tabs.SelectedIndex; // the selected bet stays highlighted
            tabs.SetUsable(i, i < bets.Count && isUsable);
            tabs[i].LooksDisabled = IsLocked && i != tabs.SelectedIndex;
        }
    }
}
