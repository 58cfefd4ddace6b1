namespace Korval.Engine;

public enum SoundKind
{
    Overlapping,

    /// <summary>Only one sound with the same name plays at a time. A new one stops the previous one.</summary>
    Single,

    /// <summary>
    /// The sound of a result. It stops result sounds of the same or lower priority, and is not played while one of higher
    /// priority is playing.
    /// </summary>
    Result,

    /// <summary>
    /// Like <see cref="Result"/>, but sounds of the same priority start one after another, for example for several winning lines.
    /// </summary>
    WinningLine,
}

/// <summary>How a sound affects other sounds.</summary>
/// <param name="Kind">Which other sounds are stopped when the sound starts.</param>
/// <param name="Priority">The importance of a result sound; 0 for all other sounds.</param>
/// <param name="MusicReduction">The fraction by which the music is lowered while the sound is playing.</param>
/// <param name="PitchVariation">The range of random pitch changes, as a fraction. It makes repeated sounds differ slightly.</param>
public readonly record struct SoundRule(SoundKind Kind, int Priority = 0, float MusicReduction = 0, float PitchVariation = 0);
