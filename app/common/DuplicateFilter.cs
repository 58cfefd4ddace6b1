namespace Korval.Common;

/// <summary>
/// The same words can come in two ways, in either order: what the player has said as an answer and as an event, what is said to
/// all as two events. They are shown once, and twice when they were said twice.
/// </summary>
public sealed class DuplicateFilter
{
    /// <summary>Where one way stays silent, no more is remembered than could still come by it.</summary>
    private const int MaxRememberedTexts = 50;

    private readonly List<string> first = [], second = [];

    /// <summary>They have come by the first way. True if they have not been shown yet.</summary>
    public bool AcceptFromFirstSource(string text) => Accept(text, first, second);

    /// <summary>They have come by the second way. True if they have not been shown yet.</summary>
    public bool AcceptFromSecondSource(string text) => Accept(text, second, first);

    private static bool Accept(string text, List<string> sameSource, List<string> otherSource)
    {
        if (otherSource.Remove(text))
        {
            return false;
        }

        sameSource.Add(text);
        sameSource.RemoveRange(0, Math.Max(0, sameSource.Count - MaxRememberedTexts));
        return true;
    }
}
