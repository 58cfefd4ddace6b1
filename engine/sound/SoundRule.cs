namespace Korval.Engine;

public enum SoundKind
{
    Overlapping,

    /// <summary>Sounds once at a time: a new one ends the last.</summary>
    Single,

    /// <summary>Of several results only the greatest is heard.</summary>
    Result,

    /// <summary>A small result that is told line by line, one after the other.</summary>
    Line,
}

/// <summary>How a sound gives way to others.</summary>
/// <param name="Kind">Whom it silences.</param>
/// <param name="Priority">The greatness of a result.</param>
/// <param name="MusicReduction">The share of the music that makes room while it sounds.</param>
/// <param name="PitchVariation">The share by which its pitch differs from one time to the next: no two cards sound alike.</param>
public readonly record struct SoundRule(SoundKind Kind, int Priority = 0, float MusicReduction = 0, float PitchVariation = 0);
