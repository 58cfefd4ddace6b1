namespace Korval.Engine;

/// <summary>A sound on its way out. Stopping it twice, or after its end, does nothing.</summary>
public sealed class Voice : IDisposable
{
    private readonly Mixer mixer;

    internal SoundClip? Clip;
    internal double Position, Speed = 1;
    internal bool Loops;
    internal float Gain = 1, TargetGain = 1, GainStep;
    internal SoundChannel Channel;
    internal bool IsStopping;
    internal int DelayFrames;

    internal Voice(Mixer mixer) => this.mixer = mixer;

    public string Name { get; internal init; } = "";

    /// <summary>The window or the screen with which it ends.</summary>
    internal Node? Owner { get; init; }
    internal SoundRule Rule { get; set; }
    public bool Done { get; internal set; }

    /// <summary>Fades out in so many seconds.</summary>
    public void Stop(double fadeSeconds = 0.03) => FadeTo(0, fadeSeconds, end: true);

    // The sound device reads and writes the same values on its own thread.
    internal void FadeTo(float target, double seconds, bool end = false)
    {
        lock (mixer.VoicesLock)
        {
            if (IsStopping)
            {
                return;
            }

            (TargetGain, IsStopping) = (target, end);
            GainStep = (target - Gain) / Math.Max(1, (float)(seconds * Mixer.SampleRate));
            Done |= end && (Clip == null || DelayFrames > 0); // nothing of it has been heard
        }
    }

    void IDisposable.Dispose() => Stop();
}

/// <summary>Adds up what sounds at present. The sound device asks for it on its own thread.</summary>
public sealed class Mixer
{
    /// <summary>That of the game's sounds: other rates are for the device to work out, which does it without a hiss.</summary>
    public const int SampleRate = 44100;

    // A sound that breaks off clicks.
    private const float MusicPauseFadeSeconds = 0.02f;
    private readonly List<Voice> voices = [];
    private readonly float[] volumes = [1, 1, 1, 1, 0.6f];
    private readonly bool[] muted = new bool[5];
    private float duckGain = 1, lastDuckTarget = 1, musicGain = 1;

    /// <summary>Music waits where it is.</summary>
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

    /// <summary>Fills a buffer of left and right samples.</summary>
    public void Fill(Span<float> buffer)
    {
        buffer.Clear();
        lock (VoicesLock)
        {
            float wanted = 1;
            foreach (Voice voice in voices)
            {
                if (voice is { Done: false, IsStopping: false, Clip: not null, DelayFrames: <= 0 } && !muted[(int)voice.Channel])
                {
                    wanted = Math.Min(wanted, 1 - voice.Rule.MusicReduction);
                }
            }

            // Down in 150 ms, back in 900 ms, however deep.
            lastDuckTarget = wanted < 1 ? wanted : lastDuckTarget;
            float before = duckGain, way = (1 - lastDuckTarget) * buffer.Length / 2 / SampleRate;
            duckGain = wanted < duckGain ? Math.Max(wanted, duckGain - way / 0.15f) : Math.Min(wanted, duckGain + way / 0.9f);
            float step = (IsMusicPaused || muted[(int)SoundChannel.Music] ? -1 : 1) / (MusicPauseFadeSeconds * SampleRate);
            foreach (Voice voice in voices)
            {
                if (voice.Channel == SoundChannel.Music)
                {
                    Mix(voice, buffer, (before, duckGain), (musicGain, step));
                }
                else
                {
                    Mix(voice, buffer, (1, 1), (1, 0));
                }
            }

            musicGain = Math.Clamp(musicGain + step * buffer.Length / 2, 0, 1);
            voices.RemoveAll(static voice => voice.Done);
        }

        for (int i = 0; i < buffer.Length; i++)
        {
            buffer[i] = Math.Clamp(buffer[i], -1, 1);
        }
    }

    private void Mix(Voice voice, Span<float> buffer, (float From, float To) ducking, (float From, float Step) musicFade)
    {
        if (voice.Clip is not { } clip || voice.Done)
        {
            return;
        }

        bool waits = IsMusicPaused && voice.Channel == SoundChannel.Music;
        float volume = volumes[(int)voice.Channel] / short.MaxValue;
        double speed = voice.Speed * clip.SampleRate / SampleRate;
        int frames = buffer.Length / 2;
        for (int i = 0; i < frames; i++)
        {
            float share = Math.Clamp(musicFade.From + musicFade.Step * i, 0, 1);
            if (waits && share <= 0)
            {
                return;
            }

            if (voice.DelayFrames > 0)
            {
                voice.DelayFrames--;
                continue;
            }

            if (voice.Position >= clip.FrameCount)
            {
                if (!voice.Loops)
                {
                    voice.Done = true;
                    return;
                }

                voice.Position -= clip.FrameCount; // on from the last sample to the first
            }

            if (voice.GainStep != 0)
            {
                voice.Gain += voice.GainStep;
                if (voice.GainStep > 0 ? voice.Gain >= voice.TargetGain : voice.Gain <= voice.TargetGain)
                {
                    (voice.Gain, voice.GainStep) = (voice.TargetGain, 0);
                }
            }

            if (voice is { IsStopping: true, Gain: <= 0 })
            {
                voice.Done = true;
                return;
            }

            float gain = volume * voice.Gain * share * (ducking.From + (ducking.To - ducking.From) * i / frames);
            buffer[2 * i] += clip.SampleAt(voice.Position, 0) * gain;
            buffer[2 * i + 1] += clip.SampleAt(voice.Position, clip.Channels - 1) * gain;
            voice.Position += speed;
        }
    }
}
