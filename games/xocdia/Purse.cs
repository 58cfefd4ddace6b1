namespace Korval.Games.XocDia;

/// <summary>
/// What the player can still bet, at the foot of the screen: the balance that the server has told, and the bets that it does
/// not know of yet.
/// </summary>
internal sealed class Purse
{
    private long told, moved;
    private long? asked;

    // Filled in by the look.
    public CountUp Sum = null!;

    /// <summary>The server has told a balance, which is shown with <see cref="Show"/>. The same once more is no news.</summary>
    public void Tell(long balance)
    {
        if (balance != told)
        {
            (told, moved) = (balance, 0);
        }
    }

    /// <summary>A bet or its withdrawal is asked for.</summary>
    public void Ask() => asked = told;

    /// <summary>It has been granted: unless a balance has come meanwhile, the one that is known goes without it.</summary>
    public void Move(long gold)
    {
        if ((asked ?? told) == told)
        {
            moved += gold;
        }

        Show();
    }

    /// <summary>The match is over: the balance that is known holds all of it.</summary>
    public void Settle()
    {
        (moved, asked) = (0, null);
        Show();
    }

    public void Show(bool atOnce = false) => Sum.Show(told + moved, atOnce);
}
