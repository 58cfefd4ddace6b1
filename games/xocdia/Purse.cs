namespace Korval.Games.XocDia;

/// <summary>
/// What the player can still bet, at the foot of the screen. A bet is heard of twice, as a bet and as a new balance, in any
/// order, and counts once.
/// </summary>
internal sealed class Purse : Component
{
    private readonly List<long> ahead = [], behind = [];
    private long told, shown;
    private double shownAt;

    // Filled in by the look.
    public CountUp Sum = null!;

    private long Gold => told + behind.Sum();

    /// <summary>The server has told a balance, which is shown with <see cref="Show"/>.</summary>
    /// <param name="isAwaited">It can be that of a bet of which nothing has been said yet.</param>
    /// <param name="isWhole">Nobody can bet any more: it holds all that has been told of bets.</param>
    public void Tell(long balance, bool isAwaited = false, bool isWhole = false)
    {
        if (isWhole)
        {
            ahead.Clear();
            behind.Clear();
        }

        if (balance == told)
        {
            return; // once more
        }

        long news = balance - told;
        told = balance;
        for (int known = 1; known <= behind.Count; known++)
        {
            if (behind.Take(known).Sum() == news)
            {
                behind.RemoveRange(0, known);
                return;
            }
        }

        if (isAwaited)
        {
            ahead.Add(news - behind.Sum());
        }

        behind.Clear();
    }

    /// <summary>A bet, or its way back, has been told to everybody.</summary>
    public void Move(long gold)
    {
        if (!ahead.Remove(gold))
        {
            int some = ahead.FindIndex(sum => Math.Sign(sum) == Math.Sign(gold) && Math.Abs(sum) > Math.Abs(gold));
            if (some >= 0)
            {
                ahead[some] -= gold; // one balance for several bets
            }
            else
            {
                behind.Add(gold);
            }
        }

        Show();
    }

    /// <summary>The match is over: the balance that is known holds all of it.</summary>
    public void Settle()
    {
        ahead.Clear();
        behind.Clear();
        Show();
    }

    public void Show(bool atOnce = false)
    {
        if (Gold != shown)
        {
            (shown, shownAt) = (Gold, Host.Now);
        }

        Run(atOnce);
    }

    protected override void OnUpdate(double seconds) => Run();

    // What the player wins in a window beside the table he learns there.
    private void Run(bool atOnce = false)
    {
        long now = shown - Host.Get<MoneyManager>().Untold(shownAt);
        if (atOnce || Sum.Amount != now)
        {
            Sum.Show(now, atOnce);
        }
    }
}
