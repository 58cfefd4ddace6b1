namespace Korval.Engine;

/// <summary>
/// Selects the music, which is repeated endlessly. If the same piece is selected again, it continues from the position at which it was
/// stopped.
/// </summary>
internal sealed class MusicPlayer(SoundLibrary library)
{
    private const double StartFadeSeconds = 0.8, ChangeFadeSeconds = 1.2;
    private readonly Dictionary<string, double> lastPositions = [];
    private string? loadedName; // stays loaded after the music has stopped, because the same music usually returns

    /// <summary>The selected music. It exists even if it cannot be heard yet, because there is no sound device or music is muted.</summary>
    public Voice? Voice { get; private set; }

    /// <summary>Fades from the current music to another piece.</summary>
    public void ChangeTo(string name)
    {
        double fadeSeconds = Voice == null ? StartFadeSeconds : ChangeFadeSeconds;
        Stop();
        if (loadedName != null && loadedName != name)
        {
            library.Unload(loadedName);
        }

        loadedName = name;
        Voice = new()
        {
            Name = name,
            Channel = SoundChannel.Music,
            Loops = true,
            Gain = 0,
            SamplePosition = lastPositions.GetValueOrDefault(name),
        };
        Voice.FadeTo(1, fadeSeconds);
    }

    public void Stop()
    {
        if (Voice != null)
        {
            lastPositions[Voice.Name] = Voice.SamplePosition;
            Voice.Stop(ChangeFadeSeconds);
            Voice = null;
        }
    }
}
