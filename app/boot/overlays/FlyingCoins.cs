using System.Numerics;

namespace Korval.Boot.Overlays;

/// <summary>Coins that fly over the screens: from a player to the pot, to a winner, or just for joy.</summary>
internal sealed class FlyingCoins : Component, ICoins
{
    private const float CoinSize = 54;
    private const double CoinIntervalSeconds = 0.05, LineFlightSeconds = 0.5, ShrinkSeconds = 0.1;

    private readonly List<Routine> flightRoutines = [];
    private readonly List<Node> flyingCoins = [];

    public void flyCoins(string kind, int count, Vector2 from, Vector2 to, double delay = 0, Node? holder = null)
    {
        IEnumerator<Wait>? flight = kind switch
        {
            "line" => Line(count, from, to, delay, holder),
            "volcano" => RunVolcano(count, from),
            "fireWorks" => RunFireworks(count, from),
            _ => null,
        };
        if (flight != null)
        {
            flightRoutines.RemoveAll(static flight => flight.Done);
            flyingCoins.RemoveAll(static coin => coin.Destroyed);
            flightRoutines.Add(UntilDestroyed.Run(flight));
        }
    }

    public void delCoins()
    {
        flightRoutines.ForEach(static flight => flight.Stop());
        flightRoutines.Clear();
        flyingCoins.ForEach(static coin => coin.Destroy());
        flyingCoins.Clear();
    }

    // The holder belongs to a table, which may have been left meanwhile.
    private IEnumerator<Wait> Line(int count, Vector2 from, Vector2 to, double delay, Node? holder)
    {
        yield return delay;
        if (holder is { IsLive: false })
        {
            yield break;
        }

        holder?.Active = true;
        try
        {
            for (int i = 0; i < count && holder is not { IsLive: false }; i++)
            {
                Node coin = Make(from, holder ?? Node);
                coin.MoveOnCanvasTo(to + new Vector2(Host.Random.Next(-50, 50), Host.Random.Next(-50, 50)), LineFlightSeconds)
                    .With(Ease.CubicOut).Then(() => Land(coin, ShrinkSeconds, removalDelaySeconds: ShrinkSeconds));
                yield return CoinIntervalSeconds;
            }

            yield return LineFlightSeconds + 2 * ShrinkSeconds; // the last one still shows when it lands
        }
        finally
        {
            holder?.Active = false;
        }
    }

    private IEnumerator<Wait> RunVolcano(int count, Vector2 from)
    {
        yield return 0.5;
        for (int i = 0; i < count; i++)
        {
            Node coin = Make(from, Node);
            coin.JumpTo(from + new Vector2(Host.Random.Next(-400, 401), Host.Random.Next(-400, -99)), 400, 1)
                .With(Ease.CubicOut).Then(() => Land(coin, ShrinkSeconds));
            yield return CoinIntervalSeconds;
        }
    }

    // Two bursts, half a second apart.
    private IEnumerator<Wait> RunFireworks(int count, Vector2 from)
    {
        for (int i = 0; i < 2 * count; i++)
        {
            (float sin, float cos) = MathF.SinCos(Host.Random.Next(360));
            Node coin = Make(from, Node);
            coin.MoveTo(from + 500 * new Vector2(cos, sin), 0.5 + 0.1 * i).With(Ease.CubicOut).Then(() => Land(coin, 0.25));
            if (i == count)
            {
                yield return 0.5;
            }
        }
    }

    private Node Make(Vector2 position, Node parent)
    {
        Node coin = new("flying coin", Box.InParent(0, 0, CoinSize, CoinSize), new Picture("effects/coin-1"))
        {
            AcceptsPointer = false,
            AnchorMin = Vector2.Zero,
            AnchorMax = Vector2.Zero,
        };
        parent.Add(coin);
        coin.CanvasPosition = position;
        coin.FlipTo(360, LineFlightSeconds).With(Ease.Linear);
        flyingCoins.Add(coin);
        return coin;
    }

    private static void Land(Node coin, double shrinkSeconds, double removalDelaySeconds = 0) =>
        coin.ScaleTo(0.25f, shrinkSeconds).Then(() => coin.DestroyLater(removalDelaySeconds));
}
