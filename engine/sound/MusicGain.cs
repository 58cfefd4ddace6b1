namespace Korval.Engine;

/// <summary>How loud the music is. Other sounds lower it, and it fades out while the music is paused or muted.</summary>
internal sealed class MusicGain
{
    // The music becomes quieter within LowerSeconds and returns to full volume within RaiseSeconds, however large the difference is.
    private const float LowerSeconds = 0.15f, RaiseSeconds = 0.9f;

    // Music that stops without a fade causes an audible click.
    private const float PauseFadeSamples = 0.02f * Mixer.SampleRate;

    // The factor by which other sounds lower the music, and the value to which they lowered it last.
    private float loweredGain = 1, lastLoweredTarget = 1;

    // Falls to 0 while the music is paused or muted.
    private float pauseGain = 1;

    /// <summary>The number of samples after which paused music is silent.</summary>
    public int SamplesUntilSilence => (int)MathF.Ceiling(pauseGain * PauseFadeSamples);

    /// <summary>Adds the music to a buffer. Both contain alternating samples for left and right.</summary>
    /// <param name="target">The volume factor that the sounds playing now leave to the music.</param>
    /// <param name="isSilent">Whether the music is paused or muted.</param>
    public void AddMusic(ReadOnlySpan<float> music, Span<float> buffer, float target, bool isSilent)
    {
        int sampleCount = buffer.Length / 2;
        float previousGain = loweredGain;
        UpdateLoweredGain(target, (float)sampleCount / Mixer.SampleRate);
        float pauseGainChange = (isSilent ? -1 : 1) / PauseFadeSamples;
        for (int i = 0; i < sampleCount; i++)
        {
            float gain = previousGain + (loweredGain - previousGain) * i / sampleCount;
            gain *= Math.Clamp(pauseGain + pauseGainChange * i, 0, 1);
            buffer[2 * i] += music[2 * i] * gain;
            buffer[2 * i + 1] += music[2 * i + 1] * gain;
        }

        pauseGain = Math.Clamp(pauseGain + pauseGainChange * sampleCount, 0, 1);
    }

    private void UpdateLoweredGain(float target, float seconds)
    {
        lastLoweredTarget = target < 1 ? target : lastLoweredTarget;
        float fullChange = 1 - lastLoweredTarget;
        loweredGain = target < loweredGain
            ? Math.Max(target, loweredGain - fullChange * seconds / LowerSeconds)
            : Math.Min(target, loweredGain + fullChange * seconds / RaiseSeconds);
    }
}
