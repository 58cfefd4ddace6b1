namespace Korval.Common;

/// <summary>
/// The same words can come in two ways, in either order: what the player has said as an answer and as an event, what is said to
/// all as two events. They are shown once, and twice when they were said twice.
/// </summary>
public sealed class Echoes
{
    /// <summary>Where one way stays silent, no more is remembered than could still come by it.</summary>
    private const int Remembered = 50;

    private readonly List<string> first = [], second = [];

    /// <summary>They have come by the first way. True if they have not been shown yet.</summary>
    public bool First(string words) => IsNew(words, first, second);

    /// <summary>They have come by the second way. True if they have not been shown yet.</summary>
    public bool Second(string words) => IsNew(words, second, first);

    private static bool IsNew(string words, List<string> here, List<string> there)
    {
        if (there.Remove(words))
        {
            return false;
        }

        here.Add(words);
        here.RemoveRange(0, Math.Max(0, here.Count - Remembered));
        return true;
    }
}
