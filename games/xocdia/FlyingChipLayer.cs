using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>The layer in which chips fly above everything else. A chip that has landed on a gate moves into the gate, below its texts.</summary>
internal sealed class FlyingChipLayer : Component
{
    private const float ChipSize = 67, PictureSize = ChipSize * 200 / 168;
    private const double FlySeconds = 0.5, SettleSeconds = 0.2;

    private static readonly int[] chipUnits = [20, 10, 5, 1];

    /// <summary>Splits a bet into as few chips as possible. Large bets get only 30 chips, because nobody counts more.</summary>
    /// <param name="units">The bet, as a multiple of the table's bet.</param>
    public static List<int> SplitIntoChips(long units)
    {
        const int MaxChips = 30;
        List<int> chips = [];
        foreach (int value in chipUnits)
        {
            for (; units >= value && chips.Count < MaxChips; units -= value)
            {
                chips.Add(value);
            }
        }

        return chips;
    }

    /// <summary>Throws a chip onto a gate. A gate that already has 200 chips gets no more, because nobody would notice another one.</summary>
    public void PlaceChip(Gate gate, int units, int slot, Vector2 from, Vector2? dropPoint = null)
    {
        const int MaxChipsPerGate = 200;
        if (gate.Chips.Count < MaxChipsPerGate)
        {
            gate.Chips.Add(ThrowChip(gate, units, slot, from, dropPoint));
        }
    }

    /// <summary>Throws a second chip of the same value and owner next to each chip of a gate, and returns these prizes.</summary>
    public List<TableChip> PayChips(Gate gate, Vector2 from) => [.. gate.Chips.Select(chip =>
    {
        TableChip prize = ThrowChip(gate, chip.Units, chip.Slot, from);
        prize.Node.Scale = new(gate.ChipScale);
        return prize;
    })];

    private TableChip ThrowChip(Gate gate, int units, int slot, Vector2 from, Vector2? dropPoint = null)
    {
        Vector2 target = gate.FindChipPosition(dropPoint);
        Node chip = Ui.Picture("chip", AroundPointInParent(0, 0, PictureSize / 2), $"xocdia/chip-{(chipUnits.Contains(units) ? units : 1)}");
        Node.Add(chip);
        chip.CanvasPosition = from;
        chip.MoveOnCanvasTo(target, FlySeconds).With(Ease.BackOut).Then(() =>
        {
            chip.MoveInto(gate.ChipLayer);
            chip.ScaleTo(gate.ChipScale, SettleSeconds);
        });
        return new(chip, slot, units, target);
    }

    /// <summary>Lets chips fly to their targets, where they fade and are removed.</summary>
    public void FlyAndRemove(IEnumerable<TableChip> chips, Func<TableChip, Vector2> getTarget, double seconds, double fadeSeconds = 0.25)
    {
        foreach (TableChip chip in chips)
        {
            Node node = chip.Node;
            node.MoveInto(Node);
            node.MoveOnCanvasTo(getTarget(chip), seconds).With(Ease.CubicOut).Then(() =>
            {
                node.ScaleTo(0.5f * node.Scale.X, fadeSeconds);
                node.FadeTo(0, fadeSeconds).Then(node.Destroy);
            });
        }
    }

    public void Clear() => Node.DestroyChildren();
}
