using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.TienLen.Board;

/// <summary>Cards lie as they were thrown.</summary>
internal sealed class ThrownPlayArea : PlayArea
{
    private static readonly Vector2 back = new(0, 90), liftOffset = new(0, 70);
    private readonly Dictionary<int, CardPosition> latestPositions = []; // the latest play
    private Vector2 playOffset; // a play stays together

    protected override float EarlierPlayTilt => 0;
    protected override bool SharesFlash => true;

    protected override CardPosition? GetLiftedPosition(CardPosition handPosition) => handPosition with { Centre = handPosition.Centre + liftOffset, Scale = handPosition.Scale * 0.75f };

    protected override CardPosition GetLatestPlayPosition(int index, int count)
    {
        if (index == 0)
        {
            playOffset = new(Host.Random.Next(-20, 21), Host.Random.Next(-25, 26));
        }

        CardPosition place = base.GetLatestPlayPosition(index, count);
        return latestPositions[index] = place with { Centre = place.Centre + playOffset, Tilt = Host.Random.Next(-10, 10) };
    }

    // As they lie, only pushed away.
    protected override CardPosition GetEarlierPlayPosition(int index, int count)
    {
        CardPosition place = latestPositions.GetValueOrDefault(index, base.GetLatestPlayPosition(index, count));
        return place with { Centre = place.Centre + back, Scale = place.Scale * 0.8f };
    }
}
