using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.TienLen.Board;

/// <summary>A play area in which the cards lie slightly askew, as if players had thrown them.</summary>
internal sealed class UntidyPlayArea : PlayArea
{
    private static readonly Vector2 moveBackOffset = new(0, 90), liftOffset = new(0, 70);

    protected override float EarlierCardTilt => 0;
    protected override bool SkipsOverlappingGlow => true;

    protected override CardPosition? GetLiftedPosition(CardPosition handPosition) =>
        handPosition with { Centre = handPosition.Centre + liftOffset, Scale = handPosition.Scale * 0.75f };

    protected override CardPosition[] Arrange(int count)
    {
        if (count == 0)
        {
            return [];
        }

        Vector2 offset = new(Host.Random.Next(-20, 21), Host.Random.Next(-25, 26)); // the same for all cards that are played together
        return [.. base.Arrange(count).Select(TiltRandomly)];

        CardPosition TiltRandomly(CardPosition position) =>
            position with { Centre = position.Centre + offset, Tilt = Host.Random.Next(-10, 10) };
    }

    // Earlier cards keep their arrangement and only move back.
    protected override CardPosition MoveBack(CardPosition latestPosition, int index, int count) =>
        latestPosition with { Centre = latestPosition.Centre + moveBackOffset, Scale = latestPosition.Scale * 0.8f };
}
