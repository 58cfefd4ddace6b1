namespace Korval.Engine;

public enum SoundKind
{
    Free,

    /// <summary>Sounds once at a time: a new one ends the last.</summary>
    Single,

    /// <summary>Of several results only the greatest is heard.</summary>
    Result,

    /// <summary>A small result that is told line by line, one after the other.</summary>
    Line,
}

/// <summary>How a sound gives way to others.</summary>
/// <param name="Kind">Whom it silences.</param>
/// <param name="Rank">The greatness of a result.</param>
/// <param name="Hush">The share of the music that makes room while it sounds.</param>
/// <param name="Varies">The share by which its pitch differs from one time to the next: no two cards sound alike.</param>
public readonly record struct SoundRule(SoundKind Kind, int Rank = 0, float Hush = 0, float Varies = 0);
