namespace Korval.Engine;

/// <summary>A sound that is playing or about to play.</summary>
public sealed class Voice : IDisposable
{
    private readonly Mixer mixer;

    internal SoundClip? Clip;
    // The position is measured in samples per channel, from the start of the clip.
    internal double SamplePosition, Speed = 1;
    internal bool Loops;
    internal float Gain = 1, TargetGain = 1, GainChangePerSample;
    internal SoundChannel Channel;
    internal bool IsStopping;
    internal int DelaySamples;

    internal Voice(Mixer mixer) => this.mixer = mixer;

    public string Name { get; internal init; } = "";

    /// <summary>The window or screen to which the sound belongs. The sound stops when this window or screen closes.</summary>
    internal Node? Owner { get; init; }
    internal SoundRule Rule { get; set; }
    public bool Done { get; internal set; }

    /// <summary>Fades the sound out and ends it. Does nothing if the sound is already stopping or has ended.</summary>
    public void Stop(double fadeSeconds = 0.03) => FadeTo(0, fadeSeconds, stopsAtEnd: true);

    // Locked because the sound device uses the same values on its own thread.
    internal void FadeTo(float target, double seconds, bool stopsAtEnd = false)
    {
        lock (mixer.VoicesLock)
        {
            if (IsStopping)
            {
                return;
            }

            TargetGain = target;
            IsStopping = stopsAtEnd;
            GainChangePerSample = (target - Gain) / Math.Max(1, (float)(seconds * Mixer.SampleRate));
            Done |= stopsAtEnd && (Clip == null || DelaySamples > 0); // a sound that has not started yet ends immediately
        }
    }

    void IDisposable.Dispose() => Stop();
}

/// <summary>Mixes all playing sounds. The sound device calls <see cref="Fill"/> on its own thread.</summary>
public sealed class Mixer
{
    /// <summary>
    /// The sample rate of the mixed output. It is also that of the game's sound files, because converting them here would add audible
    /// noise. If the sound device needs another rate, the device converts the output.
    /// </summary>
    public const int SampleRate = 44100;

    // Music that stops without a fade causes an audible click.
    private const float MusicPauseFadeSeconds = 0.02f;
    private readonly List<Voice> voices = [];
    private readonly float[] volumes = [1, 1, 1, 1, 0.6f];
    private readonly bool[] muted = new bool[5];
    // Three volume factors for the music. reducedMusicGain is below 1 while other sounds lower the music, lastMusicTargetGain is the
    // value to which they lowered it last, and musicPauseGain falls to 0 while the music is paused or muted.
    private float reducedMusicGain = 1, lastMusicTargetGain = 1, musicPauseGain = 1;

    /// <summary>Whether the music is paused. When resumed, it continues from the same position.</summary>
    internal bool IsMusicPaused { get; set; }

    internal Lock VoicesLock { get; } = new();

    internal void Add(Voice voice)
    {
        lock (VoicesLock)
        {
            voices.Add(voice);
        }
    }

    internal List<Voice> FindPlaying(Func<Voice, bool> predicate)
    {
        lock (VoicesLock)
        {
            return [.. voices.Where(voice => !voice.Done && predicate(voice))];
        }
    }

    internal void SetVolume(SoundChannel channel, float volume) => volumes[(int)channel] = volume;
    internal void SetMuted(SoundChannel channel, bool isMuted) => muted[(int)channel] = isMuted;
    internal bool IsMuted(SoundChannel channel) => muted[(int)channel];

    /// <summary>Fills a buffer with alternating samples for left and right.</summary>
    public void Fill(Span<float> buffer)
    {
        buffer.Clear();
        lock (VoicesLock)
        {
            float musicTargetGain = 1;
            foreach (Voice voice in voices)
            {
                if (voice is { Done: false, IsStopping: false, Clip: not null, DelaySamples: <= 0 } && !muted[(int)voice.Channel])
                {
                    musicTargetGain = Math.Min(musicTargetGain, 1 - voice.Rule.MusicReduction);
                }
            }

            // The music becomes quieter within 150 ms and returns to full volume within 900 ms, however large the difference is.
            lastMusicTargetGain = musicTargetGain < 1 ? musicTargetGain : lastMusicTargetGain;
            float previousMusicGain = reducedMusicGain;
            float gainChange = (1 - lastMusicTargetGain) * buffer.Length / 2 / SampleRate;
            reducedMusicGain = musicTargetGain < reducedMusicGain
                ? Math.Max(musicTargetGain, reducedMusicGain - gainChange / 0.15f)
                : Math.Min(musicTargetGain, reducedMusicGain + gainChange / 0.9f);
            float musicPauseGainStep = (IsMusicPaused || muted[(int)SoundChannel.Music] ? -1 : 1) / (MusicPauseFadeSeconds * SampleRate);
            foreach (Voice voice in voices)
            {
                if (voice.Channel == SoundChannel.Music)
                {
                    Mix(voice, buffer, (previousMusicGain, reducedMusicGain), (musicPauseGain, musicPauseGainStep));
                }
                else
                {
                    Mix(voice, buffer, (1, 1), (1, 0));
                }
            }

            musicPauseGain = Math.Clamp(musicPauseGain + musicPauseGainStep * buffer.Length / 2, 0, 1);
            voices.RemoveAll(static voice => voice.Done);
        }

        for (int i = 0; i < buffer.Length; i++)
        {
            buffer[i] = Math.Clamp(buffer[i], -1, 1);
        }
    }

    private void Mix(Voice voice, Span<float> buffer, (float From, float To) reducedGain, (float From, float Step) musicFade)
    {
        if (voice.Clip is not { } clip || voice.Done)
        {
            return;
        }

        bool isPaused = IsMusicPaused && voice.Channel == SoundChannel.Music;
        float volume = volumes[(int)voice.Channel] / short.MaxValue;
        double speed = voice.Speed * clip.SampleRate / SampleRate;
        int sampleCount = buffer.Length / 2;
        for (int i = 0; i < sampleCount; i++)
        {
            float musicFadeGain = Math.Clamp(musicFade.From + musicFade.Step * i, 0, 1);
            if (isPaused && musicFadeGain <= 0)
            {
                return;
            }

            if (voice.DelaySamples > 0)
            {
                voice.DelaySamples--;
                continue;
            }

            if (voice.SamplePosition >= clip.SamplesPerChannel)
            {
                if (!voice.Loops)
                {
                    voice.Done = true;
                    return;
                }

                voice.SamplePosition -= clip.SamplesPerChannel; // continues without a gap, to avoid a click
            }

            if (voice.GainChangePerSample != 0)
            {
                voice.Gain += voice.GainChangePerSample;
                if (voice.GainChangePerSample > 0 ? voice.Gain >= voice.TargetGain : voice.Gain <= voice.TargetGain)
                {
                    voice.Gain = voice.TargetGain;
                    voice.GainChangePerSample = 0;
                }
            }

            if (voice is { IsStopping: true, Gain: <= 0 })
            {
                voice.Done = true;
                return;
            }

            float gain = volume * voice.Gain * musicFadeGain * (reducedGain.From + (reducedGain.To - reducedGain.From) * i / sampleCount);
            buffer[2 * i] += clip.GetSampleAt(voice.SamplePosition, 0) * gain;
            buffer[2 * i + 1] += clip.GetSampleAt(voice.SamplePosition, clip.Channels - 1) * gain;
            voice.SamplePosition += speed;
        }
    }
}
