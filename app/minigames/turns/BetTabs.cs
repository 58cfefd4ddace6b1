using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>The bets that the server offers, one of which is chosen.</summary>
public sealed class BetTabs : Component
{
    private IReadOnlyList<int> bets = [];
    private Tabs tabs = null!;
    private LoadingIndicator loadingIndicator = null!;
    private Routine? requestRoutine;

    /// <summary>0 until the server has told of any: nothing can be played for that.</summary>
    public int Bet => tabs.SelectedIndex < bets.Count ? bets[tabs.SelectedIndex] : 0;

    /// <summary>Pale, and not to be changed: a turn is being played.</summary>
    public bool IsLocked
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    /// <summary>Asks the server for them: as long as there are none the player can do so, too.</summary>
    public Action RequestBets { get; set; } = static () => { };

    /// <summary>They are on their way, or have not come.</summary>
    public bool IsLoading
    {
        set
        {
            if (value)
            {
                loadingIndicator.Show(true);
            }
            else
            {
                loadingIndicator.ShowRetry(() => RequestBets());
            }
        }
    }

    /// <summary>Tells the player at a press why they are locked. Without it they cannot be pressed then.</summary>
    public Action? PressedWhileLocked { get; set; }

    /// <summary>Told of every press on a bet, also on the one that is chosen already.</summary>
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

    /// <param name="box">Where it stands.</param>
    /// <param name="maxBets">How many bets have room; further ones are left out.</param>
    /// <param name="changed">Told of the bet, also of the first one.</param>
    /// <param name="bets">Wants to know what the server offers.</param>
    public static Node Make(Box box, int maxBets, Action<int> changed, out BetTabs bets)
    {
        BetTabs made = bets = new();
        return Ui.Tabs("bets", box, _ => changed(made.Bet), [.. Enumerable.Repeat("", maxBets)]).WithClickSound("sl7_click").AssignTo(out made.tabs).With(made,
            LoadingIndicator.Make(AroundPointInParent(box.Width / 2, box.Height / 2, box.Height / 2 - 12), box.Height - 8).AssignTo(out made.loadingIndicator));
    }

    /// <summary>Asks for them until the server has told, and shows that.</summary>
    /// <param name="game">It has to be on.</param>
    /// <param name="request">Of the game.</param>
    /// <param name="onReply">For an answer that is more than their list.</param>
    public void LoadBets(Component game, OutgoingRequest request, Action<IncomingMessage>? onReply = null)
    {
        requestRoutine?.Stop();
        (RequestBets, IsLoading) = (() => LoadBets(game, request, onReply), true);
        requestRoutine = game.SendWithRetry(request, answer =>
        {
            IsLoading = false;
            (onReply ?? (answer => Show(answer.ReadList(static bet => bet.ReadInt()))))(answer);
        }, onRefused: () => IsLoading = false);
    }

    protected override void OnCreated() => Refresh();

    /// <summary>Back to the first bet.</summary>
    public void SelectFirstBet() => tabs.SelectedIndex = 0;

    /// <summary>Keeps the bet that was chosen, as far as it is still offered.</summary>
    /// <param name="offeredBets">What can be played for.</param>
    /// <param name="names">As the server writes them, if it does.</param>
    public void Show(IReadOnlyList<int> offeredBets, IReadOnlyList<string>? names = null)
    {
        int before = Bet;
        bets = [.. offeredBets.Where(bet => bet > 0 || names != null).Take(tabs.Count)];
        for (int i = 0; i < tabs.Count; i++)
        {
            tabs[i].Node.SetText(i < bets.Count ? names?[i] ?? AppUtil.FormatExactMoney(bets[i]) : "");
        }

        int chosen = Math.Max(0, bets.ToList().IndexOf(before));
        if (tabs.SelectedIndex != chosen)
        {
            tabs.SelectedIndex = chosen;
        }
        else if (Bet != before)
        {
            tabs.Changed?.Invoke(chosen);
        }

        Refresh();
    }

    /// <summary>Chooses a bet for the player, as his running round has it, or the first one. What is not offered changes nothing.</summary>
    public void SelectBet(int? bet = null)
    {
        int at = bet == null ? 0 : bets.ToList().IndexOf(bet.Value);
        if (at >= 0 && at < bets.Count)
        {
            tabs.SelectedIndex = at;
            Refresh();
        }
    }

    private void Refresh()
    {
        tabs.PressOverride = IsLocked ? PressedWhileLocked : null;
        tabs.VisibleCount = bets.Count;
        loadingIndicator.Node.Active = bets.Count == 0;
        for (int i = 0; i < tabs.Count; i++)
        {
            tabs.SetUsable(i, i < bets.Count && (!IsLocked || PressedWhileLocked != null || i == tabs.SelectedIndex)); // what is played for stands out
            tabs[i].LooksDisabled = IsLocked && i != tabs.SelectedIndex;
        }
    }
}
