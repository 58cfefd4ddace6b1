namespace Korval.Common;

/// <summary>What the player has said can come back as an event too, before its answer or after it. It is shown once.</summary>
public sealed class Echoes
{
    private readonly List<string> granted = [], told = [];

    /// <summary>The server has taken a text. True if it has not been shown yet.</summary>
    public bool Granted(string text) => IsNew(text, granted, told);

    /// <summary>The server tells of a text that the player has said, here or elsewhere. True if it has not been shown yet.</summary>
    public bool Told(string text) => IsNew(text, told, granted);

    private static bool IsNew(string text, List<string> here, List<string> there)
    {
        if (there.Remove(text))
        {
            return false;
        }

        here.Add(text);
        return true;
    }
}
