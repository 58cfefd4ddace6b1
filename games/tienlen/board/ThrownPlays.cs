/*
 * Places the cards of the latest play with a random shift and tilt, and remembers each place by
 * card index so that Earlier can push the same arrangement back.
 */
using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.TienLen.Board;

/// <summary>Cards lie as they were thrown.</summary>
internal sealed class ThrownPlays : PlayArea
{
    private static readonly Vector2 back = new(0, 90), rise = new(0, 70);
    private readonly Dictionary<int, CardPlace> thrown = []; // the latest play
    private Vector2 aim; // a play stays together

    protected override float Turn => 0;
    protected override bool SharesFlash => true;

    protected override CardPlace? Over(CardPlace hand) => hand with { Middle = hand.Middle + rise, Scale = hand.Scale * 0.75f };

    protected override CardPlace Latest(int index, int count)
    {
        // The shift is drawn at index 0 and reused for the rest, so a play must be placed starting
        // with its first card.
        if (index == 0)
        {
            aim = new(Host.Random.Next(-20, 21), Host.Random.Next(-25, 26));
        }

        CardPlace place = base.Latest(index, count);
        // The upper bound is excluded, so the tilt is a whole number from -10 to 9, drawn
        // separately for each card.
        return thrown[index] = place with { Middle = place.Middle + aim, Tilt = Host.Random.Next(-10, 10) };
    }

    // As they lie, only pushed away.
    protected override CardPlace Earlier(int index, int count)
    {
        CardPlace place = thrown.GetValueOrDefault(index, base.Latest(index, count));
        return place with { Middle = place.Middle + back, Scale = place.Scale * 0.8f };
    }
}
