using NVorbis;

namespace Korval.Engine;

/// <summary>A decoded sound: 16-bit samples with one or two channels.</summary>
public sealed record SoundClip(short[] Samples, int Channels, int SampleRate)
{
    public int SamplesPerChannel => Samples.Length / Channels;
    public double Seconds => (double)SamplesPerChannel / SampleRate;

    /// <summary>Returns the sample at a position, interpolated if the position lies between two samples.</summary>
    internal float GetSampleAt(double position, int channel)
    {
        int index = (int)position;
        float fraction = (float)(position - index);
        float sample = Samples[index * Channels + channel];
        return fraction == 0 ? sample : sample + (Samples[(index + 1) % SamplesPerChannel * Channels + channel] - sample) * fraction;
    }

    public static SoundClip Read(Stream file)
    {
        using VorbisReader reader = new(file, closeOnDispose: true);
        short[] samples = new short[reader.TotalSamples * reader.Channels];
        float[] buffer = new float[reader.Channels * 8192];
        int count = 0;
        while (true)
        {
            int readCount = Math.Min(reader.ReadSamples(buffer, 0, buffer.Length), samples.Length - count);
            if (readCount == 0)
            {
                break;
            }

            for (int i = 0; i < readCount; i++)
            {
                samples[count++] = (short)(Math.Clamp(buffer[i], -1, 1) * short.MaxValue);
            }
        }

        if (count == 0)
        {
            throw new InvalidDataException("The sound file contains no sound.");
        }

        Array.Resize(ref samples, count); // copies the array only if the file is shorter than announced
        return new(samples, reader.Channels, reader.SampleRate);
    }
}
