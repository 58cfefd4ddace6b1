using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>
/// The layer in which chips fly above everything else. When a chip lands on a gate (an area for bets), it moves below the gate's texts.
/// </summary>
internal sealed class FlyingChipLayer : Component
{
    // The picture is larger than the chip, because it includes the chip's shadow.
    private const float ChipSize = 67, ChipPictureSize = ChipSize * 200 / 168;
    private const double FlySeconds = 0.5, SettleSeconds = 0.2;

    private static readonly int[] chipValuesInUnits = [20, 10, 5, 1];

    /// <summary>Splits a bet into as few chips as possible. A very large bet is shown with only 30 chips.</summary>
    /// <param name="units">The bet, as a multiple of the table's bet.</param>
    public static List<int> SplitIntoChips(long units)
    {
        const int MaxChips = 30;
        List<int> chips = [];
        foreach (int value in chipValuesInUnits)
        {
            for (; units >= value && chips.Count < MaxChips; units -= value)
            {
                chips.Add(value);
            }
        }

        return chips;
    }

    /// <summary>Throws a chip onto a gate. If 200 chips lie there already, no chip is added, because nobody would notice it.</summary>
    public void PlaceChip(ChipPile pile, int units, int playerSlot, Vector2 startPoint, Vector2? clickedPoint = null)
    {
        const int MaxChipsPerGate = 200;
        if (pile.Chips.Count < MaxChipsPerGate)
        {
            pile.Add(ThrowChip(pile, units, playerSlot, startPoint, clickedPoint));
        }
    }

    /// <summary>
    /// Throws the prizes onto a gate: one new chip for each chip there, with the same value and owner. Returns the new chips, which do not
    /// belong to the pile.
    /// </summary>
    public List<TableChip> ThrowPrizeChips(ChipPile pile, Vector2 startPoint) => [.. pile.Chips.Select(chip =>
    {
        TableChip prize = ThrowChip(pile, chip.Units, chip.PlayerSlot, startPoint);
        prize.Node.Scale = new(pile.ChipScale);
        return prize;
    })];

    private TableChip ThrowChip(ChipPile pile, int units, int playerSlot, Vector2 startPoint, Vector2? clickedPoint = null)
    {
        Vector2 target = pile.FindChipPosition(clickedPoint);
        string picture = $"xocdia/chip-{(chipValuesInUnits.Contains(units) ? units : 1)}";
        Node chip = Ui.Picture("chip", AroundPointInParent(0, 0, ChipPictureSize / 2), picture);
        Node.Add(chip);
        chip.CanvasPosition = startPoint;
        chip.MoveOnCanvasTo(target, FlySeconds).With(Ease.BackOut).Then(() =>
        {
            chip.MoveInto(pile.Node);
            chip.ScaleTo(pile.ChipScale, SettleSeconds);
        });
        return new(chip, playerSlot, units, target);
    }

    /// <summary>Lets chips fly to their targets, where they fade and are removed.</summary>
    public void FlyAndRemove(IEnumerable<TableChip> chips, Func<TableChip, Vector2> getTarget, double flySeconds, double fadeSeconds = 0.25)
    {
        foreach (TableChip chip in chips)
        {
            Node node = chip.Node;
            node.MoveInto(Node);
            node.MoveOnCanvasTo(getTarget(chip), flySeconds).With(Ease.CubicOut).Then(() =>
            {
                node.ScaleTo(0.5f * node.Scale.X, fadeSeconds);
                node.FadeTo(0, fadeSeconds).Then(node.Destroy);
            });
        }
    }

    public void Clear() => Node.DestroyChildren();
}
