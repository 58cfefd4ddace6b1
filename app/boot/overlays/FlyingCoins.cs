/*
 * Creates coin nodes, moves them over the screen and removes them after landing. flyCoins picks
 * one of three iterators by name and runs it as a routine, which makes its coins through MakeCoin;
 * each coin ends in RemoveLandedCoin. Routines and coins are also kept in two lists, so that
 * delCoins can end everything early.
 */
using System.Numerics;

namespace Korval.Boot.Overlays;

/// <summary>Animates coins that fly over the screen, for example from a player to the pot or to a winner.</summary>
internal sealed class FlyingCoins : Component, ICoins
{
    private const float CoinSize = 54;
    private const double CoinIntervalSeconds = 0.05, LineFlightSeconds = 0.5, ShrinkSeconds = 0.1;

    private readonly List<Routine> flightRoutines = [];
    private readonly List<Node> flyingCoins = [];

    public void flyCoins(string kind, int count, Vector2 from, Vector2 to, double delay = 0, Node? holder = null)
    {
        // Calling an iterator method runs none of its body yet; that starts with the routine. Only
        // "line" uses the target, the delay and the holder, and an unknown kind does nothing.
        IEnumerator<Wait>? flight = kind switch
        {
            "line" => AnimateLine(count, from, to, delay, holder),
            "volcano" => AnimateVolcano(count, from),
            "fireWorks" => AnimateFireworks(count, from),
            _ => null,
        };
        if (flight != null)
        {
            // Finished routines and destroyed coins are dropped here, at the next flight, so the
            // lists do not grow with each call.
            flightRoutines.RemoveAll(static flight => flight.Done);
            flyingCoins.RemoveAll(static coin => coin.Destroyed);
            flightRoutines.Add(UntilDestroyed.Run(flight));
        }
    }

    public void delCoins()
    {
        // Routines are stopped before the coins are destroyed, so that none of them adds a coin
        // afterwards.
        flightRoutines.ForEach(static flight => flight.Stop());
        flightRoutines.Clear();
        flyingCoins.ForEach(static coin => coin.Destroy());
        flyingCoins.Clear();
    }

    // Adds the coins to the holder, a node of a card table. If the player leaves the table during the delay, the holder no longer exists.
    private IEnumerator<Wait> AnimateLine(int count, Vector2 from, Vector2 to, double delaySeconds, Node? holder)
    {
        yield return delaySeconds;
        // A null holder does not match this pattern: the coins are then added to this component's
        // own node.
        if (holder is { IsInScene: false })
        {
            yield break;
        }

        holder?.Active = true;
        try
        {
            // Checked again before each coin, since the table can also be left between two of
            // them.
            for (int i = 0; i < count && holder is not { IsInScene: false }; i++)
            {
                Node coin = MakeCoin(from, holder ?? Node);
                // The coins spread around the target: Next excludes its upper bound, so each
                // offset is a whole number from -50 to 49.
                coin.MoveOnCanvasTo(to + new Vector2(Host.Random.Next(-50, 50), Host.Random.Next(-50, 50)), LineFlightSeconds)
                    .With(Ease.CubicOut).Then(() => RemoveLandedCoin(coin, ShrinkSeconds, removalDelaySeconds: ShrinkSeconds));
                yield return CoinIntervalSeconds;
            }

            // 0.5 seconds of flight, 0.1 of shrinking and 0.1 until removal make 0.7 after the
            // last interval.
            yield return LineFlightSeconds + 2 * ShrinkSeconds; // the holder stays visible until the last coin has landed and disappeared
        }
        finally
        {
            holder?.Active = false;
        }
    }

    private IEnumerator<Wait> AnimateVolcano(int count, Vector2 from)
    {
        yield return 0.5;
        for (int i = 0; i < count; i++)
        {
            Node coin = MakeCoin(from, Node);
            // Coins land up to 400 to either side and 100 to 400 below the start in y, as the
            // upper bounds 401 and -99 are excluded.
            coin.JumpTo(from + new Vector2(Host.Random.Next(-400, 401), Host.Random.Next(-400, -99)), 400, 1)
                .With(Ease.CubicOut).Then(() => RemoveLandedCoin(coin, ShrinkSeconds));
            yield return CoinIntervalSeconds;
        }
    }

    // The coins fly off in two bursts, half a second apart.
    private IEnumerator<Wait> AnimateFireworks(int count, Vector2 from)
    {
        // Makes twice the given number of coins: 20 for a count of 10.
        for (int i = 0; i < 2 * count; i++)
        {
            (float sin, float cos) = MathF.SinCos(Host.Random.Next(360));
            Node coin = MakeCoin(from, Node);
            // All coins fly 500 units, but each takes 0.1 seconds longer than the one before. With
            // a count of 10 the first takes 0.5 seconds and the last 2.4.
            coin.MoveTo(from + 500 * new Vector2(cos, sin), 0.5 + 0.1 * i).With(Ease.CubicOut).Then(() => RemoveLandedCoin(coin, 0.25));
            if (i == count)
            {
                yield return 0.5;
            }
        }
    }

    /// <summary>
    /// Every coin has to be made here, because only coins entered in flyingCoins are found by
    /// delCoins. It takes no pointer input, so the controls beneath stay usable.
    /// </summary>
    private Node MakeCoin(Vector2 position, Node parent)
    {
        Node coin = new("flying coin", Box.InParent(0, 0, CoinSize, CoinSize), new Picture("effects/coin-1"))
        {
            AcceptsPointer = false,
            AnchorMin = Vector2.Zero,
            AnchorMax = Vector2.Zero,
        };
        parent.Add(coin);
        // Set after adding, because the place on the canvas also depends on the parent, which can
        // be a holder or this node.
        coin.CanvasPosition = position;
        coin.FlipTo(360, LineFlightSeconds).With(Ease.Linear);
        flyingCoins.Add(coin);
        return coin;
    }

    /// <summary>
    /// Shrinks the coin to a quarter, from 54 to 13.5, and then destroys it, after a further delay
    /// if one is given.
    /// </summary>
    private static void RemoveLandedCoin(Node coin, double shrinkSeconds, double removalDelaySeconds = 0) =>
        coin.ScaleTo(0.25f, shrinkSeconds).Then(() => coin.DestroyLater(removalDelaySeconds));
}
