using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.TienLen.Board;

/// <summary>A play area in which the cards lie slightly askew, as if players had thrown them.</summary>
internal sealed class ThrownPlayArea : PlayArea
{
    private static readonly Vector2 pushBackOffset = new(0, 90), liftOffset = new(0, 70);
    private readonly Dictionary<int, CardPosition> latestPositions = []; // of the latest play, by card index
    private Vector2 playOffset; // the same for all cards of a play

    protected override float EarlierPlayTilt => 0;
    protected override bool SkipsOverlappingFlash => true;

    protected override CardPosition? GetLiftedPosition(CardPosition handPosition) => handPosition with { Centre = handPosition.Centre + liftOffset, Scale = handPosition.Scale * 0.75f };

    protected override CardPosition GetLatestPlayPosition(int index, int count)
    {
        if (index == 0)
        {
            playOffset = new(Host.Random.Next(-20, 21), Host.Random.Next(-25, 26));
        }

        CardPosition position = base.GetLatestPlayPosition(index, count);
        return latestPositions[index] = position with { Centre = position.Centre + playOffset, Tilt = Host.Random.Next(-10, 10) };
    }

    // Earlier plays keep their arrangement and only move back.
    protected override CardPosition GetEarlierPlayPosition(int index, int count)
    {
        CardPosition position = latestPositions.GetValueOrDefault(index, base.GetLatestPlayPosition(index, count));
        return position with { Centre = position.Centre + pushBackOffset, Scale = position.Scale * 0.8f };
    }
}
