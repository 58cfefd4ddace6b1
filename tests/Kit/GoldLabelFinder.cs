using Korval.Common;
using Korval.Engine;
using Korval.Look;

namespace Korval.Kit;

/// <summary>Finds labels that show an amount of Gold. Tests use this class to check that a win is not shown too early.</summary>
public static class GoldLabelFinder
{
    /// <summary>Returns the path of the first label that shows the amount in any format or counts up to it. Returns null if there is none.</summary>
    public static string? FindFirstLabelPath(long gold, Node root) => FindAll(gold, root).FirstOrDefault()?.Node.Path;

    public static IEnumerable<Component> FindAll(long gold, Node root)
    {
        string[] formattedAmounts = [AppUtil.FormatThousands(gold), $"{gold}", AppUtil.FormatShortThousands(gold), AppUtil.FormatShortMoneyFineM(gold)];
        return root.FindAll<Label>().Where(label => Array.Exists(formattedAmounts, formatted => label.PlainText.Contains(formatted, StringComparison.Ordinal)))
            .Concat<Component>(root.FindAll<CountUp>().Where(countUp => countUp.Amount == gold));
    }
}
