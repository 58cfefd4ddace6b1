using NVorbis;

namespace Korval.Engine;

/// <summary>A sound in memory: 16-bit samples, one or two channels.</summary>
public sealed record SoundClip(string Name, short[] Samples, int Channels, int Rate)
{
    public int Frames => Samples.Length / Channels;
    public double Seconds => (double)Frames / Rate;

    public static SoundClip Read(string name, Stream file)
    {
        using VorbisReader reader = new(file, closeOnDispose: true);
        List<short> samples = new((int)(reader.TotalSamples * reader.Channels));
        float[] buffer = new float[reader.Channels * 8192];
        int read;
        while ((read = reader.ReadSamples(buffer, 0, buffer.Length)) > 0)
        {
            for (int i = 0; i < read; i++)
            {
                samples.Add((short)(Math.Clamp(buffer[i], -1, 1) * short.MaxValue));
            }
        }

        return new(name, [.. samples], reader.Channels, reader.SampleRate);
    }
}
