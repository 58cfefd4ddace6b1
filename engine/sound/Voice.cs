namespace Korval.Engine;

/// <summary>A sound that is playing or about to play.</summary>
public sealed class Voice : IDisposable
{
    /// <summary>Stands for a sound that is not played, for example because its channel is muted.</summary>
    internal static readonly Voice Silent = new() { Done = true };

    // The sound device reads and changes the same values on its own thread.
    private readonly Lock stateLock = new();
    private double samplePosition;
    private double speed = 1;
    private float gain = 1, targetGain = 1, gainChangePerSample;
    private int delaySamples;

    public string Name { get; internal init; } = "";

    /// <summary>The window or screen to which the sound belongs. The sound stops when this window or screen closes.</summary>
    internal Node? Owner { get; init; }
    internal SoundChannel Channel { get; init; }
    internal SoundRule Rule { get; init; }
    internal bool Loops { get; init; }

    /// <summary>The time until the sound starts.</summary>
    internal double DelaySeconds { init => delaySamples = (int)(value * Mixer.SampleRate); }

    /// <summary>The volume factor, which changes during a fade.</summary>
    internal float Gain
    {
        get => gain;
        init
        {
            gain = value;
            targetGain = value;
        }
    }

    /// <summary>The current position in samples per channel, from the start of the clip.</summary>
    internal double SamplePosition
    {
        get => samplePosition;
        init => samplePosition = value;
    }

    /// <summary>The decoded sound; null until its file has been loaded.</summary>
    internal SoundClip? Clip { get; private set; }
    internal bool IsStopping { get; private set; }
    public bool Done { get; private set; }

    internal bool IsAudible => !Done && !IsStopping && Clip != null && delaySamples <= 0;

    /// <summary>Changes the pitch at random, as far as the sound's rule allows.</summary>
    internal void VaryPitch(Random random) => speed = 1 + Rule.PitchVariation * (random.NextDouble() - 0.5);

    /// <summary>Sets the decoded sound, or ends this voice if the file could not be read.</summary>
    internal void SetClip(SoundClip? clip)
    {
        lock (stateLock)
        {
            Clip = clip;
            Done |= clip == null;
        }
    }

    /// <summary>Fades the sound out and ends it. Does nothing if the sound is already stopping or has ended.</summary>
    public void Stop(double fadeSeconds = 0.03) => FadeTo(0, fadeSeconds, stopsAtEnd: true);

    internal void FadeTo(float target, double seconds, bool stopsAtEnd = false)
    {
        lock (stateLock)
        {
            if (IsStopping || Done)
            {
                return;
            }

            targetGain = target;
            gainChangePerSample = (target - gain) / Math.Max(1, (float)(seconds * Mixer.SampleRate));
            IsStopping = stopsAtEnd;
            Done = stopsAtEnd && (Clip == null || delaySamples > 0); // a sound that has not started yet ends immediately
        }
    }

    void IDisposable.Dispose() => Stop();

    /// <summary>Adds the next part of the sound to a buffer with alternating samples for left and right.</summary>
    internal void MixInto(Span<float> buffer, float volume)
    {
        lock (stateLock)
        {
            if (Clip is not { } clip)
            {
                return;
            }

            double positionChange = speed * clip.SampleRate / Mixer.SampleRate;
            for (int i = 0; i < buffer.Length && !Done; i += 2)
            {
                if (delaySamples > 0)
                {
                    delaySamples--;
                    continue;
                }

                if (samplePosition >= clip.SamplesPerChannel && Loops)
                {
                    samplePosition -= clip.SamplesPerChannel; // continues without a gap, to avoid a click
                }

                AdvanceFade();
                Done = samplePosition >= clip.SamplesPerChannel || IsStopping && gain <= 0;
                if (!Done)
                {
                    float sampleGain = volume * gain / short.MaxValue;
                    buffer[i] += clip.GetSampleAt(samplePosition, 0) * sampleGain;
                    buffer[i + 1] += clip.GetSampleAt(samplePosition, clip.Channels - 1) * sampleGain;
                    samplePosition += positionChange;
                }
            }
        }
    }

    private void AdvanceFade()
    {
        gain += gainChangePerSample;
        if (gainChangePerSample > 0 ? gain >= targetGain : gain <= targetGain)
        {
            gain = targetGain;
            gainChangePerSample = 0;
        }
    }
}
