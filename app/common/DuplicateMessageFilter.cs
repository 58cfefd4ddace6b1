namespace Korval.Common;

/// <summary>
/// Removes duplicates of chat messages that arrive from two sources, in either order. For example, the player's own message
/// arrives as a reply and as an event, but is shown only once. If a player sends the same text twice, both messages are shown.
/// </summary>
public sealed class DuplicateMessageFilter
{
    /// <summary>Limits the memory in use if one of the sources never delivers a message.</summary>
    private const int MaxRememberedTexts = 50;

    private readonly List<string> firstSourceTexts = [], secondSourceTexts = [];

    /// <summary>Called for each message from the first source. Returns true if the message has not been shown yet.</summary>
    public bool TryAddFromFirstSource(string text) => TryAdd(text, firstSourceTexts, secondSourceTexts);

    /// <summary>Called for each message from the second source. Returns true if the message has not been shown yet.</summary>
    public bool TryAddFromSecondSource(string text) => TryAdd(text, secondSourceTexts, firstSourceTexts);

    private static bool TryAdd(string text, List<string> sameSourceTexts, List<string> otherSourceTexts)
    {
        if (otherSourceTexts.Remove(text))
        {
            return false;
        }

        sameSourceTexts.Add(text);
        sameSourceTexts.RemoveRange(0, Math.Max(0, sameSourceTexts.Count - MaxRememberedTexts));
        return true;
    }
}
