using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.TienLen.Board;

/// <summary>A play area in which the cards lie slightly askew, as if players had thrown them.</summary>
internal sealed class UntidyPlayArea : PlayArea
{
    private static readonly Vector2 pushBackOffset = new(0, 90), liftOffset = new(0, 70);
    private readonly Dictionary<int, CardPosition> latestCardPositions = []; // positions of the latest cards, by index
    private Vector2 randomOffset; // the same for all cards that are played together

    protected override float EarlierCardTilt => 0;
    protected override bool SkipsOverlappingGlow => true;

    protected override CardPosition? GetLiftedPosition(CardPosition handPosition) =>
        handPosition with { Centre = handPosition.Centre + liftOffset, Scale = handPosition.Scale * 0.75f };

    protected override CardPosition GetLatestCardPosition(int index, int count)
    {
        if (index == 0)
        {
            randomOffset = new(Host.Random.Next(-20, 21), Host.Random.Next(-25, 26));
        }

        CardPosition position = base.GetLatestCardPosition(index, count);
        position = position with { Centre = position.Centre + randomOffset, Tilt = Host.Random.Next(-10, 10) };
        latestCardPositions[index] = position;
        return position;
    }

    // Earlier cards keep their arrangement and only move back.
    protected override CardPosition GetEarlierCardPosition(int index, int count)
    {
        CardPosition position = latestCardPositions.GetValueOrDefault(index, base.GetLatestCardPosition(index, count));
        return position with { Centre = position.Centre + pushBackOffset, Scale = position.Scale * 0.8f };
    }
}
