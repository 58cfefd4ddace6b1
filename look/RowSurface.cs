namespace Korval.Look;

/// <summary>The backgrounds of list rows.</summary>
public static class RowSurface
{
    /// <summary>Returns a lighter background for even rows and a darker one for odd rows.</summary>
    public static Surface ForRow(int index, float radius = 12) => new(index % 2 == 0 ? "#13FFFFFF" : "#08FFFFFF", radius);

    /// <summary>The background of a special row, such as the player's own or the selected one.</summary>
    public static readonly Surface Highlighted = new(Palette.HighlightedRow, 12) { Line = Palette.Gold2 };
}
