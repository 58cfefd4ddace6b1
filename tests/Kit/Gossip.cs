using Korval.Common;
using Korval.Engine;
using Korval.Look;

namespace Korval.Kit;

/// <summary>Finds whatever tells of Gold, for a player who is not to know of it yet.</summary>
public static class Gossip
{
    /// <summary>The first label in sight that names a sum, in whatever way, or runs to it; none if all keep quiet.</summary>
    public static string? About(long gold, Node root) => All(gold, root).FirstOrDefault()?.Node.Path;

    public static IEnumerable<Component> All(long gold, Node root)
    {
        string[] names = [AppUtil.FormatThousands(gold), $"{gold}", AppUtil.FormatShortThousands(gold), AppUtil.FormatShortMoneyFineM(gold)];
        return root.FindAll<Label>().Where(label => Array.Exists(names, name => label.PlainText.Contains(name, StringComparison.Ordinal)))
            .Concat<Component>(root.FindAll<CountUp>().Where(sum => sum.Amount == gold));
    }
}
