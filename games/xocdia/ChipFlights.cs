using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>The way of all chips: over everything from one place to the next, and under the words of the gate where they lie.</summary>
internal sealed class ChipFlights : Component
{
    private const float Face = 67, Picture = Face * 200 / 168;
    private const double Lands = 0.5, Settles = 0.2;

    private static readonly int[] values = [20, 10, 5, 1];

    /// <summary>Makes units into as few chips as can be; a heap that nobody could count stays smaller.</summary>
    public static List<int> Split(long units)
    {
        const int Most = 30;
        List<int> chips = [];
        foreach (int value in values)
        {
            for (; units >= value && chips.Count < Most; units -= value)
            {
                chips.Add(value);
            }
        }

        return chips;
    }

    /// <summary>A chip sets out for a gate, whose it is from now on. On a full one nobody could tell it from the others.</summary>
    public void Lay(Gate gate, int units, int slot, Vector2 from, Vector2? aim = null)
    {
        const int Most = 200;
        if (gate.Chips.Count < Most)
        {
            gate.Chips.Add(Throw(gate, units, slot, from, aim));
        }
    }

    /// <summary>Puts as much beside each chip of a gate, for whoever it belongs to.</summary>
    public List<TableChip> Pay(Gate gate, Vector2 from) => [.. gate.Chips.Select(chip =>
    {
        TableChip prize = Throw(gate, chip.Units, chip.Slot, from);
        prize.Node.Scale = new(gate.ChipScale);
        return prize;
    })];

    private TableChip Throw(Gate gate, int units, int slot, Vector2 from, Vector2? aim = null)
    {
        Vector2 goal = gate.PlaceFor(aim);
        Node chip = Ui.Picture("chip", InDisc(0, 0, Picture / 2), $"xocdia/chip-{(values.Contains(units) ? units : 1)}");
        Node.Add(chip);
        chip.CanvasPosition = from;
        chip.MoveOnCanvasTo(goal, Lands).With(Ease.BackOut).Then(() =>
        {
            chip.MoveInto(gate.Cloth);
            chip.ScaleTo(gate.ChipScale, Settles);
        });
        return new(chip, slot, units, goal);
    }

    /// <summary>Chips fly to where they are going and are gone there.</summary>
    public void Send(IEnumerable<TableChip> chips, Func<TableChip, Vector2> to, double seconds, double fades = 0.25)
    {
        foreach (TableChip chip in chips)
        {
            Node node = chip.Node;
            node.MoveInto(Node);
            node.MoveOnCanvasTo(to(chip), seconds).With(Ease.CubicOut).Then(() =>
            {
                node.ScaleTo(0.5f * node.Scale.X, fades);
                node.FadeTo(0, fades).Then(node.Destroy);
            });
        }
    }

    public void Clear() => Node.DestroyChildren();
}
