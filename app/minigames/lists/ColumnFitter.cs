namespace Korval.MiniGames;

/// <summary>Limits the widths of the texts in a row of a list, so that they do not overlap.</summary>
public static class ColumnFitter
{
    private const float MinTextGap = 12;

    /// <summary>
    /// Returns the maximum width of each text. Two texts that would overlap share the space between them in proportion to their widths.
    /// </summary>
    /// <param name="columns">The columns, from left to right.</param>
    /// <param name="preferredWidths">The width of each text if it is not limited.</param>
    public static float[] GetMaxWidths<T>(IReadOnlyList<Column<T>> columns, IReadOnlyList<float> preferredWidths)
    {
        float[] maxWidths = [.. columns.Select(static column => column.MaxWidth ?? float.PositiveInfinity)];
        float[] widths = [.. preferredWidths.Zip(maxWidths, Math.Min)];
        for (int left = 0; left < columns.Count; left++)
        {
            for (int right = left + 1; right < columns.Count; right++)
            {
                // The parts of the two texts that lie between the positions of their columns.
                float leftTextFraction = 1 - GetFractionLeftOfPosition(columns[left].Align);
                float rightTextFraction = GetFractionLeftOfPosition(columns[right].Align);
                float neededWidth = leftTextFraction * widths[left] + rightTextFraction * widths[right];
                float distance = columns[right].X - columns[left].X;
                if (neededWidth == 0 || distance <= 0 || AreOnDifferentLines(columns[left], columns[right]))
                {
                    continue;
                }

                float widthFactor = (distance - MinTextGap) / neededWidth;
                maxWidths[left] = leftTextFraction > 0 ? Math.Min(maxWidths[left], widths[left] * widthFactor) : maxWidths[left];
                maxWidths[right] = rightTextFraction > 0 ? Math.Min(maxWidths[right], widths[right] * widthFactor) : maxWidths[right];
            }
        }

        return maxWidths;
    }

    private static bool AreOnDifferentLines<T>(Column<T> column, Column<T> otherColumn) =>
        (column.LineLayout?.OffsetY ?? 0) * (otherColumn.LineLayout?.OffsetY ?? 0) < 0;

    private static float GetFractionLeftOfPosition(Align align) => align switch { Align.Left => 0, Align.Right => 1, _ => 0.5f };
}
