namespace Korval.Engine;

/// <summary>Mixes all playing sounds. The sound device calls <see cref="Fill"/> on its own thread.</summary>
public sealed class Mixer
{
    /// <summary>
    /// The sample rate of the mixed output. It is also that of the game's sound files, because converting them here would add audible
    /// noise. If the sound device needs another rate, the device converts the output.
    /// </summary>
    public const int SampleRate = 44100;

    private const float DefaultMusicVolume = 0.6f;
    private readonly Lock voicesLock = new();
    private readonly List<Voice> voices = [];
    private readonly MusicGain musicGain = new();
    private float[] musicBuffer = [];

    // The settings of each channel, in the order of SoundChannel.
    private readonly float[] volumes = [1, 1, 1, 1, DefaultMusicVolume];
    private readonly bool[] muted = new bool[5];

    /// <summary>Whether the music is paused. When resumed, it continues from the same position.</summary>
    public bool IsMusicPaused { get; set; }

    internal void SetVolume(SoundChannel channel, float volume) => volumes[(int)channel] = volume;
    internal void SetMuted(SoundChannel channel, bool isMuted) => muted[(int)channel] = isMuted;
    internal bool IsMuted(SoundChannel channel) => muted[(int)channel];

    internal void Add(Voice voice)
    {
        lock (voicesLock)
        {
            voices.Add(voice);
        }
    }

    internal List<Voice> FindPlaying(Func<Voice, bool> predicate)
    {
        lock (voicesLock)
        {
            return [.. voices.Where(voice => !voice.Done && predicate(voice))];
        }
    }

    /// <summary>Ends all sounds immediately.</summary>
    internal void Clear()
    {
        lock (voicesLock)
        {
            voices.Clear();
        }
    }

    /// <summary>Fills a buffer with alternating samples for left and right.</summary>
    public void Fill(Span<float> buffer)
    {
        if (musicBuffer.Length < buffer.Length)
        {
            musicBuffer = new float[buffer.Length];
        }

        Span<float> music = musicBuffer.AsSpan(0, buffer.Length);
        music.Clear();
        buffer.Clear();
        lock (voicesLock)
        {
            float musicTarget = 1;
            foreach (Voice voice in voices)
            {
                if (voice.IsAudible && !IsMuted(voice.Channel))
                {
                    musicTarget = Math.Min(musicTarget, 1 - voice.Rule.MusicReduction);
                }
            }

            // Paused music stops at its current position as soon as it is silent. Muted music continues silently.
            Span<float> playedMusic = IsMusicPaused ? music[..Math.Min(music.Length, 2 * musicGain.SamplesUntilSilence)] : music;
            foreach (Voice voice in voices)
            {
                voice.MixInto(voice.Channel == SoundChannel.Music ? playedMusic : buffer, volumes[(int)voice.Channel]);
            }

            musicGain.AddMusic(music, buffer, musicTarget, isSilent: IsMusicPaused || IsMuted(SoundChannel.Music));
            voices.RemoveAll(static voice => voice.Done);
        }

        for (int i = 0; i < buffer.Length; i++)
        {
            buffer[i] = Math.Clamp(buffer[i], -1, 1);
        }
    }
}
