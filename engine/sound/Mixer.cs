namespace Korval.Engine;

/// <summary>A sound on its way out. Stopping it twice, or after its end, does nothing.</summary>
public sealed class Voice : IDisposable
{
    private readonly Mixer mixer;

    internal SoundClip? Clip;
    internal double Position, Speed = 1;
    internal bool Loops;
    internal float Gain = 1, Target = 1, Step;
    internal SoundChannel Channel;
    internal bool Ending;
    internal int Delay;

    internal Voice(Mixer mixer) => this.mixer = mixer;

    public string Name { get; internal init; } = "";

    /// <summary>The window or the screen with which it ends.</summary>
    internal Node? Owner { get; init; }
    internal SoundRule Rule { get; set; }
    public bool Done { get; internal set; }

    /// <summary>Fades out in so many seconds.</summary>
    public void Stop(double fade = 0.03) => FadeTo(0, fade, end: true);

    // The sound device reads and writes the same values on its own thread.
    internal void FadeTo(float target, double seconds, bool end = false)
    {
        lock (mixer.Gate)
        {
            if (Ending)
            {
                return;
            }

            (Target, Ending) = (target, end);
            Step = (target - Gain) / Math.Max(1, (float)(seconds * Mixer.Rate));
            Done |= end && (Clip == null || Delay > 0); // nothing of it has been heard
        }
    }

    void IDisposable.Dispose() => Stop();
}

/// <summary>Adds up what sounds at present. The sound device asks for it on its own thread.</summary>
public sealed class Mixer
{
    /// <summary>That of the game's sounds: other rates are for the device to work out, which does it without a hiss.</summary>
    public const int Rate = 44100;

    // A sound that breaks off clicks.
    private const float MusicFades = 0.02f;
    private readonly List<Voice> voices = [];
    private readonly float[] volumes = [1, 1, 1, 1, 0.6f];
    private readonly bool[] muted = new bool[5];
    private float duck = 1, deepest = 1, music = 1;

    /// <summary>Music waits where it is.</summary>
    internal bool MusicPauses { get; set; }

    internal Lock Gate { get; } = new();

    internal void Add(Voice voice)
    {
        lock (Gate)
        {
            voices.Add(voice);
        }
    }

    internal List<Voice> Playing(Func<Voice, bool> which)
    {
        lock (Gate)
        {
            return [.. voices.Where(voice => !voice.Done && which(voice))];
        }
    }

    internal void SetVolume(SoundChannel channel, float volume) => volumes[(int)channel] = volume;
    internal void SetMuted(SoundChannel channel, bool off) => muted[(int)channel] = off;
    internal bool IsMuted(SoundChannel channel) => muted[(int)channel];

    /// <summary>Fills a buffer of left and right samples.</summary>
    public void Fill(Span<float> buffer)
    {
        buffer.Clear();
        lock (Gate)
        {
            float wanted = 1;
            foreach (Voice voice in voices)
            {
                if (voice is { Done: false, Ending: false, Clip: not null, Delay: <= 0 } && !muted[(int)voice.Channel])
                {
                    wanted = Math.Min(wanted, 1 - voice.Rule.Hush);
                }
            }

            // Down in 150 ms, back in 900 ms, however deep.
            deepest = wanted < 1 ? wanted : deepest;
            float before = duck, way = (1 - deepest) * buffer.Length / 2 / Rate;
            duck = wanted < duck ? Math.Max(wanted, duck - way / 0.15f) : Math.Min(wanted, duck + way / 0.9f);
            float step = (MusicPauses || muted[(int)SoundChannel.Music] ? -1 : 1) / (MusicFades * Rate);
            foreach (Voice voice in voices)
            {
                if (voice.Channel == SoundChannel.Music)
                {
                    Add(voice, buffer, (before, duck), (music, step));
                }
                else
                {
                    Add(voice, buffer, (1, 1), (1, 0));
                }
            }

            music = Math.Clamp(music + step * buffer.Length / 2, 0, 1);
            voices.RemoveAll(static voice => voice.Done);
        }

        for (int i = 0; i < buffer.Length; i++)
        {
            buffer[i] = Math.Clamp(buffer[i], -1, 1);
        }
    }

    private void Add(Voice voice, Span<float> buffer, (float From, float To) duck, (float From, float Step) heard)
    {
        if (voice.Clip is not { } clip || voice.Done)
        {
            return;
        }

        bool waits = MusicPauses && voice.Channel == SoundChannel.Music;
        float volume = volumes[(int)voice.Channel] / short.MaxValue;
        double speed = voice.Speed * clip.Rate / Rate;
        int frames = buffer.Length / 2;
        for (int i = 0; i < frames; i++)
        {
            float share = Math.Clamp(heard.From + heard.Step * i, 0, 1);
            if (waits && share <= 0)
            {
                return;
            }

            if (voice.Delay > 0)
            {
                voice.Delay--;
                continue;
            }

            if (voice.Position >= clip.Frames)
            {
                if (!voice.Loops)
                {
                    voice.Done = true;
                    return;
                }

                voice.Position -= clip.Frames; // on from the last sample to the first
            }

            if (voice.Step != 0)
            {
                voice.Gain += voice.Step;
                if (voice.Step > 0 ? voice.Gain >= voice.Target : voice.Gain <= voice.Target)
                {
                    (voice.Gain, voice.Step) = (voice.Target, 0);
                }
            }

            if (voice is { Ending: true, Gain: <= 0 })
            {
                voice.Done = true;
                return;
            }

            float gain = volume * voice.Gain * share * (duck.From + (duck.To - duck.From) * i / frames);
            buffer[2 * i] += clip.At(voice.Position, 0) * gain;
            buffer[2 * i + 1] += clip.At(voice.Position, clip.Channels - 1) * gain;
            voice.Position += speed;
        }
    }
}
