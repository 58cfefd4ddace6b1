using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>The way of all chips: over everything from one place to the next, and under the words of the gate where they lie.</summary>
internal sealed class FlyingChipLayer : Component
{
    private const float ChipSize = 67, PictureSize = ChipSize * 200 / 168;
    private const double FlySeconds = 0.5, SettleSeconds = 0.2;

    private static readonly int[] chipUnits = [20, 10, 5, 1];

    /// <summary>Makes units into as few chips as can be; a heap that nobody could count stays smaller.</summary>
    public static List<int> SplitIntoChips(long units)
    {
        const int Most = 30;
        List<int> chips = [];
        foreach (int value in chipUnits)
        {
            for (; units >= value && chips.Count < Most; units -= value)
            {
                chips.Add(value);
            }
        }

        return chips;
    }

    /// <summary>A chip sets out for a gate, whose it is from now on. On a full one nobody could tell it from the others.</summary>
    public void PlaceChip(Gate gate, int units, int slot, Vector2 from, Vector2? dropPoint = null)
    {
        const int Most = 200;
        if (gate.Chips.Count < Most)
        {
            gate.Chips.Add(ThrowChip(gate, units, slot, from, dropPoint));
        }
    }

    /// <summary>Puts as much beside each chip of a gate, for whoever it belongs to.</summary>
    public List<TableChip> PayChips(Gate gate, Vector2 from) => [.. gate.Chips.Select(chip =>
    {
        TableChip prize = ThrowChip(gate, chip.Units, chip.Slot, from);
        prize.Node.Scale = new(gate.ChipScale);
        return prize;
    })];

    private TableChip ThrowChip(Gate gate, int units, int slot, Vector2 from, Vector2? dropPoint = null)
    {
        Vector2 goal = gate.FindChipPosition(dropPoint);
        Node chip = Ui.Picture("chip", AroundPointInParent(0, 0, PictureSize / 2), $"xocdia/chip-{(chipUnits.Contains(units) ? units : 1)}");
        Node.Add(chip);
        chip.CanvasPosition = from;
        chip.MoveOnCanvasTo(goal, FlySeconds).With(Ease.BackOut).Then(() =>
        {
            chip.MoveInto(gate.ChipLayer);
            chip.ScaleTo(gate.ChipScale, SettleSeconds);
        });
        return new(chip, slot, units, goal);
    }

    /// <summary>Chips fly to where they are going and are gone there.</summary>
    public void Send(IEnumerable<TableChip> chips, Func<TableChip, Vector2> to, double seconds, double fadeSeconds = 0.25)
    {
        foreach (TableChip chip in chips)
        {
            Node node = chip.Node;
            node.MoveInto(Node);
            node.MoveOnCanvasTo(to(chip), seconds).With(Ease.CubicOut).Then(() =>
            {
                node.ScaleTo(0.5f * node.Scale.X, fadeSeconds);
                node.FadeTo(0, fadeSeconds).Then(node.Destroy);
            });
        }
    }

    public void Clear() => Node.DestroyChildren();
}
