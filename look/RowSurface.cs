namespace Korval.Look;

/// <summary>What the rows of lists lie on.</summary>
public static class RowSurface
{
    /// <summary>Light and dark in turn, from place 0 on.</summary>
    public static Surface ForRow(int index, float radius = 12) => new(index % 2 == 0 ? "#13FFFFFF" : "#08FFFFFF", radius);

    /// <summary>The player's own, or the one that is chosen.</summary>
    public static readonly Surface Highlighted = new(Palette.OwnRow, 12) { Line = Palette.Gold2 };
}
