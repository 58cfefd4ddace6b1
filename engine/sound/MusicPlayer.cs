namespace Korval.Engine;

/// <summary>
/// Plays the music, which is repeated endlessly. If the same piece is selected again, it continues from the position at which it was
/// stopped.
/// </summary>
/// <param name="play">Loads and plays a sound.</param>
internal sealed class MusicPlayer(SoundLibrary library, Action<Voice> play)
{
    private const double StartFadeSeconds = 0.8, ChangeFadeSeconds = 1.2;
    private readonly Dictionary<string, double> lastPositions = [];
    private string? loadedName; // stays loaded after the music has stopped, because the same music usually returns

    // The selected music, and whether it has started. It waits while there is no sound device or music is muted.
    private Voice? voice;
    private bool hasStarted;

    /// <summary>The name of the selected music; empty if there is none.</summary>
    public string Name => voice?.Name ?? "";

    /// <summary>Fades out the current music and selects another piece, which <see cref="Start"/> plays.</summary>
    public void ChangeTo(string name)
    {
        double fadeSeconds = voice == null ? StartFadeSeconds : ChangeFadeSeconds;
        Stop();
        if (loadedName != null && loadedName != name)
        {
            library.Unload(loadedName);
        }

        loadedName = name;
        voice = new()
        {
            Name = name,
            Channel = SoundChannel.Music,
            Loops = true,
            Gain = 0,
            SamplePosition = lastPositions.GetValueOrDefault(name),
        };
        voice.FadeTo(1, fadeSeconds);
        hasStarted = false;
    }

    /// <summary>Starts the selected music. Does nothing if it has already started.</summary>
    public void Start()
    {
        if (voice != null && !hasStarted)
        {
            hasStarted = true;
            play(voice);
        }
    }

    public void Stop()
    {
        if (voice != null)
        {
            lastPositions[voice.Name] = voice.SamplePosition;
            voice.Stop(ChangeFadeSeconds);
            voice = null;
        }
    }
}
