using System.Numerics;

namespace Korval.Practice.TienLen;

/// <summary>
/// Plays a hand sensibly. It splits the hand into the plays that get rid of it soonest and judges each move by what it
/// does to that plan: low cards go first, twos and bombs wait, and all of that matters less when somebody is nearly out.
/// </summary>
public sealed class Player
{
    private readonly Card[] dealt;
    private readonly (int Mask, Combo Combo)[] moves;

    // The cost of getting rid of some of the dealt cards, by their bits.
    private readonly Dictionary<int, double> plans = new() { [0] = 0 };

    /// <param name="hand">The cards as they were dealt.</param>
    public Player(IEnumerable<Card> hand)
    {
        dealt = [.. hand];
        moves = [.. Moves.Of(dealt).Select(combo => (MaskOf(combo.Cards), combo))];
    }

    private int MaskOf(IEnumerable<Card> cards) => cards.Sum(card => 1 << Array.IndexOf(dealt, card));

    /// <summary>What to play now; none to pass.</summary>
    /// <param name="match">Only what lies open to this player is looked at.</param>
    public Combo? Choose(Match match)
    {
        int left = MaskOf(match.Hands[match.Turn].Cards);
        int leastOthers = match.Hands.Where((_, player) => player != match.Turn).Min(other => other.Cards.Count);
        var allowed = Allowed(match, left);
        if (allowed.Length == 0)
        {
            return null;
        }

        if (allowed.FirstOrDefault(move => move.Mask == left).Combo is { } last)
        {
            return last;
        }

        return match.Top == null ? Lead(allowed, left, leastOthers) : Follow(allowed, left, leastOthers, match.Top);
    }

    private (int Mask, Combo Combo)[] Allowed(Match match, int left) =>
        [.. moves.Where(move => (move.Mask & ~left) == 0 && match.Objection(match.Turn, move.Combo.Cards) == null)];

    /// <summary>How hard the move is: 0 when there is nothing to decide, 2 when something dear is played or held back.</summary>
    public int Effort(Match match)
    {
        List<Card> hand = match.Hands[match.Turn].Cards;
        return Choose(match) switch
        {
            null => Allowed(match, MaskOf(hand)).Length == 0 ? 0 : 2,
            { } last when last.Count == hand.Count => 0,
            { IsTwos: true } or { IsBomb: true } => 2,
            _ => 1,
        };
    }

    private Combo Lead((int Mask, Combo Combo)[] allowed, int left, int leastOthers) => allowed.MinBy(move =>
    {
        int rest = left & ~move.Mask;
        if (move.Combo.IsHighest && moves.Any(last => last.Mask == rest))
        {
            return double.NegativeInfinity; // he has the trick, and is out with the next
        }

        double total = Plan(rest) + Cost(move.Combo);

        // Of equal plans the one that starts low and with many cards; but never what lets the next one out.
        bool letsOut = move.Combo.Count == leastOthers && leastOthers <= 2;
        double low = 0.04 * move.Combo.Top.Height - 0.03 * move.Combo.Count + (move.Combo.IsBomb ? 0.5 : 0);
        return total + (letsOut ? 3 - 0.04 * move.Combo.Top.Strength : low);
    }).Combo;

    private Combo? Follow((int Mask, Combo Combo)[] allowed, int left, int leastOthers, Combo top)
    {
        (double rest, Combo best) = allowed
            .Select(move => (Plan(left & ~move.Mask) + 0.01 * move.Combo.Top.Height, move.Combo))
            .MinBy(move => move.Item1);
        if (top.IsTwos || top.IsBomb)
        {
            return best; // a bomb that is paid for
        }

        if (leastOthers == 1 && top.Count == 1)
        {
            return allowed.MaxBy(move => move.Combo.Top.Strength).Combo; // keep the last card in his hand
        }

        bool isNearlyOut = rest < 1.2;
        double worth = isNearlyOut ? -0.3 : leastOthers switch { <= 3 => -0.2, <= 6 => 0.1, <= 9 => 0.3, _ => 0.4 };
        return Plan(left) - rest >= worth ? best : null;
    }

    /// <summary>What it costs to play all these cards, in tricks that have to be won back.</summary>
    private double Plan(int cards)
    {
        if (!plans.TryGetValue(cards, out double best))
        {
            int lowest = 1 << BitOperations.TrailingZeroCount(cards);
            best = double.MaxValue;
            foreach ((int mask, Combo combo) in moves)
            {
                if ((mask & lowest) != 0 && (mask & ~cards) == 0)
                {
                    best = Math.Min(best, Cost(combo) + Plan(cards & ~mask));
                }
            }

            plans[cards] = best;
        }

        return best;
    }

    // A play that nobody beats costs no trick.
    private static double Cost(Combo combo)
    {
        double height = combo.Top.Height / 12.0;
        return combo switch
        {
            { IsBomb: true } => 0.3,
            { Shape: Shape.Single } => 1 - 0.8 * height * height,
            { Shape: Shape.Straight } => 0.85 - 0.04 * combo.Count - 0.3 * height,
            _ => 0.95 - 0.7 * height * height,
        };
    }
}
