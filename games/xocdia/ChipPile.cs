using System.Numerics;

namespace Korval.Games.XocDia;

/// <summary>A chip on the table.</summary>
/// <param name="PlayerSlot">Slot of the player who has bet the chip.</param>
/// <param name="Units">Value of the chip, as a multiple of the table's bet.</param>
/// <param name="TargetPosition">Where the chip lies or will land, on the canvas.</param>
internal sealed record TableChip(Node Node, int PlayerSlot, int Units, Vector2 TargetPosition);

/// <summary>The chips on a gate, including those that are still flying to it.</summary>
/// <param name="isLarge">Whether the gate is one of the two large ones.</param>
internal sealed class ChipPile(bool isLarge) : Component
{
    private const float NameHalfWidth = 120, NameBottom = 88; // chips are not placed on the gate's name, because they would hide it

    private readonly List<TableChip> chips = [];

    /// <summary>The chips in the order of the bets.</summary>
    public IReadOnlyList<TableChip> Chips => chips;

    /// <summary>Scale of a chip on this gate, relative to a flying chip.</summary>
    public float ChipScale => isLarge ? 0.6f : 0.54f;

    public void Add(TableChip chip) => chips.Add(chip);

    /// <summary>Removes and returns the chips of one player, or all chips if the slot is null. The caller then moves the chips.</summary>
    public List<TableChip> Take(int? slot = null)
    {
        List<TableChip> takenChips = [.. chips.Where(chip => slot == null || chip.PlayerSlot == slot)];
        chips.RemoveAll(takenChips.Contains);
        return takenChips;
    }

    public void Clear()
    {
        chips.Clear();
        Node.DestroyChildren();
    }

    /// <summary>
    /// Returns a position for a new chip: near the clicked point or, if there is none, at random but away from other chips.
    /// </summary>
    /// <returns>A point on the canvas.</returns>
    public Vector2 FindChipPosition(Vector2? clickedPoint)
    {
        const float Margin = 24; // keeps the whole chip inside the gate
        const int AttemptCount = 5;
        if (clickedPoint is { } point)
        {
            Vector2 position = Vector2.Clamp(Node.FromCanvasPoint(point), new(Margin), Node.Size - new Vector2(Margin));
            bool isAtName = isLarge && Math.Abs(position.X - Node.Width / 2) < NameHalfWidth;
            return Node.ToCanvasPoint(isAtName ? position with { Y = Math.Max(position.Y, NameBottom) } : position);
        }

        return Enumerable.Range(0, AttemptCount)
            .Select(_ => GetRandomPosition())
            .MaxBy(candidate => chips.Select(chip => Vector2.Distance(chip.TargetPosition, candidate)).DefaultIfEmpty().Min());
    }

    private Vector2 GetRandomPosition()
    {
        const float SideMargin = 60;
        (float top, float bottom) = isLarge ? (NameBottom, 124) : (66, 76); // between the gate's name and the total bet
        return Node.ToCanvasPoint(new(RandomBetween(SideMargin, Node.Width - SideMargin), RandomBetween(top, bottom)));

        float RandomBetween(float from, float to) => from + Math.Max(0, to - from) * (float)Host.Random.NextDouble();
    }
}
