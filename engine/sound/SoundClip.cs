using NVorbis;

namespace Korval.Engine;

/// <summary>A sound in memory: 16-bit samples, one or two channels.</summary>
public sealed record SoundClip(short[] Samples, int Channels, int SampleRate)
{
    public int FrameCount => Samples.Length / Channels;
    public double Seconds => (double)FrameCount / SampleRate;

    /// <summary>The sample at a place, which may lie between two.</summary>
    internal float SampleAt(double frame, int channel)
    {
        int at = (int)frame;
        float share = (float)(frame - at), sample = Samples[at * Channels + channel];
        return share == 0 ? sample : sample + (Samples[(at + 1) % FrameCount * Channels + channel] - sample) * share;
    }

    public static SoundClip Read(Stream file)
    {
        using VorbisReader reader = new(file, closeOnDispose: true);
        short[] samples = new short[reader.TotalSamples * reader.Channels];
        float[] buffer = new float[reader.Channels * 8192];
        int count = 0, read;
        while ((read = Math.Min(reader.ReadSamples(buffer, 0, buffer.Length), samples.Length - count)) > 0)
        {
            for (int i = 0; i < read; i++)
            {
                samples[count++] = (short)(Math.Clamp(buffer[i], -1, 1) * short.MaxValue);
            }
        }

        if (count == 0)
        {
            throw new InvalidDataException("There is no sound in it.");
        }

        Array.Resize(ref samples, count); // copies nothing when the file holds what it says
        return new(samples, reader.Channels, reader.SampleRate);
    }
}
