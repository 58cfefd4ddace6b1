using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>
/// The layer in which chips fly over the table. When a chip lands on a gate (an area for bets), it moves below the gate's texts.
/// </summary>
/// <param name="getPlayerPosition">Returns the point on the canvas from which and to which the chips of a player fly.</param>
internal sealed class FlyingChipLayer(Func<int, Vector2> getPlayerPosition) : Component
{
    // The picture is larger than the chip, because it includes the chip's shadow.
    private const float ChipSize = 67, ChipPictureSize = ChipSize * 200 / 168;
    private const double FlySeconds = 0.5, SettleSeconds = 0.2;

    /// <summary>Splits a bet into as few chips as possible. A very large bet is shown with only 30 chips.</summary>
    /// <param name="units">The bet, as a multiple of the table's bet.</param>
    public static List<int> SplitIntoChips(long units)
    {
        const int MaxChips = 30;
        List<int> chips = [];
        foreach (int value in OwnBets.ChipValuesInUnits.Reverse())
        {
            for (; units >= value && chips.Count < MaxChips; units -= value)
            {
                chips.Add(value);
            }
        }

        return chips;
    }

    /// <summary>Throws a new chip onto a gate. The caller decides whether it belongs to the pile there.</summary>
    /// <param name="throwerSlot">The player who throws the chip: the owner or, for a prize, who pays it.</param>
    public TableChip Throw(ChipPile pile, int units, int ownerSlot, int throwerSlot, Vector2? clickedPoint = null)
    {
        Vector2 target = pile.FindChipPosition(clickedPoint);
        string picture = $"xocdia/chip-{(OwnBets.ChipValuesInUnits.Contains(units) ? units : 1)}";
        Node chip = Ui.Picture("chip", AroundPointInParent(0, 0, ChipPictureSize / 2), picture);
        Node.Add(chip);
        chip.CanvasPosition = getPlayerPosition(throwerSlot);
        chip.MoveOnCanvasTo(target, FlySeconds).With(Ease.BackOut).Then(() =>
        {
            chip.MoveInto(pile.Node);
            chip.ScaleTo(pile.ChipScale, SettleSeconds);
        });
        return new(chip, ownerSlot, units, target);
    }

    /// <summary>Lets chips fly to a player, where they fade and are removed.</summary>
    /// <param name="recipientSlot">The player who gets all chips; null if each chip flies to its owner.</param>
    public void FlyAndRemove(IEnumerable<TableChip> chips, int? recipientSlot, double flySeconds, double fadeSeconds)
    {
        foreach (TableChip chip in chips)
        {
            Node node = chip.Node;
            node.MoveInto(Node);
            node.MoveOnCanvasTo(getPlayerPosition(recipientSlot ?? chip.PlayerSlot), flySeconds).With(Ease.CubicOut).Then(() =>
            {
                node.ScaleTo(0.5f * node.Scale.X, fadeSeconds);
                node.FadeTo(0, fadeSeconds).Then(node.Destroy);
            });
        }
    }

    public void Clear() => Node.DestroyChildren();
}
