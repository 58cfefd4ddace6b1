using System.Collections.Concurrent;

namespace Korval.Engine;

public enum SoundChannel { Interface, Effects, Game, Scenery, Music }

/// <summary>
/// Plays clips by name; "" is silence, and so is an unknown one, which the log tells. Files are read beside the main thread
/// and kept, music only from when it is first heard until the next tune. A tune goes on where it was left.
/// </summary>
public sealed class Sounds : IDisposable
{
    private const int MostEffects = 8;

    // Bytes of its file: all but the music.
    private const long Short = 1 << 18;
    private readonly Host host;
    private readonly ConcurrentDictionary<string, Task<SoundClip?>> clips = new();
    private readonly Dictionary<string, double> lastPlayed = [], leftAt = [];
    private double lastLine = double.NegativeInfinity;
    private string tune = ""; // the last that was asked for: after a silence it mostly comes back
    private Voice? music;

    internal Sounds(Host host) => this.host = host;

    public Mixer Mixer { get; } = new();

    /// <summary>The device is there: without one nothing is decoded, and the tune waits for it.</summary>
    public bool Audible
    {
        get;
        set
        {
            field = value;
            StartMusic();
            if (value)
            {
                Reading = Task.Run(ReadShortOnes); // or the first click would be heard a tenth of a second late
            }
        }
    }

    internal Task Reading { get; private set; } = Task.CompletedTask;

    /// <summary>How each sound gives way to others, by its name.</summary>
    public Func<string, SoundRule> RuleOf { get; set; } = static _ => default;

    public string MusicName { get; private set; } = "";

    /// <summary>The tune waits, and goes on from where it was.</summary>
    public bool MusicPauses
    {
        get => Mixer.MusicPauses;
        set => Mixer.MusicPauses = value;
    }

    /// <summary>All that there are, by name.</summary>
    public IReadOnlyList<string> Names => field ??=
        [.. Directory.EnumerateFiles(Folder, "*.ogg").Select(static file => Path.GetFileNameWithoutExtension(file)).Order(StringComparer.OrdinalIgnoreCase)];

    /// <summary>Told of each sound that starts.</summary>
    public event Action<string, SoundChannel>? Played;

    public bool Has(string name) => File.Exists(PathOf(name));

    private bool IsThere(string name)
    {
        bool known = name.Length > 0 && Has(name);
        if (!known && name.Length > 0)
        {
            host.Log.Error($"No sound '{name}'.");
        }

        return known;
    }

    private string Folder => Path.Combine(host.Options.AssetFolder, "sounds");

    private string PathOf(string name) => Path.Combine(Folder, Path.GetFileName(name) + ".ogg");

    public void SetVolume(SoundChannel channel, float volume) => Mixer.SetVolume(channel, Math.Clamp(volume, 0, 1));

    /// <summary>What sounds there ends; music only falls silent, so that it can go on.</summary>
    public void SetMuted(SoundChannel channel, bool muted)
    {
        Mixer.SetMuted(channel, muted);
        if (channel == SoundChannel.Music)
        {
            StartMusic();
        }
        else if (muted)
        {
            Mixer.Playing(voice => voice.Channel == channel).ForEach(static voice => voice.Stop());
        }
    }

    public bool IsMuted(SoundChannel channel) => Mixer.IsMuted(channel);

    /// <param name="from">The sound ends with the window in which this node is, or with the screen; without a node, with the screen.</param>
    /// <param name="name">Of the file, without its ending.</param>
    /// <param name="channel">Whose volume counts.</param>
    /// <param name="gain">Below 1 for something that another sound is to outdo: it silences nothing itself, nor the music.</param>
    public Voice Play(Node? from, string name, SoundChannel channel = SoundChannel.Effects, float gain = 1)
    {
        Voice voice = new(Mixer) { Name = name, Owner = Panes.Of(from)?.Node ?? host.Scenes.Current, Channel = channel, Gain = gain, Target = gain };
        if (!IsThere(name) || Mixer.IsMuted(channel) || !MayPlay(voice))
        {
            voice.Done = true;
            return voice;
        }

        lastPlayed[name] = host.Now;
        Played?.Invoke(name, channel);
        Start(voice);
        return voice;
    }

    /// <summary>A window or a screen ends, with all that sounds in it.</summary>
    public void End(Node owner, double fade) => Mixer.Playing(voice => voice.Owner?.IsIn(owner) == true).ForEach(voice => voice.Stop(fade));

    /// <summary>How long ago it has last begun.</summary>
    public double SecondsSince(string name) => host.Now - lastPlayed.GetValueOrDefault(name, double.NegativeInfinity);

    private bool MayPlay(Voice voice)
    {
        SoundRule rule = RuleOf(voice.Name);
        voice.Rule = voice.Gain < 1 ? rule with { Rank = 0, Hush = 0 } : rule;
        double since = SecondsSince(voice.Name);
        if (since < 0.04)
        {
            return false;
        }

        if (since < 0.15)
        {
            voice.Gain = voice.Target = 0.7f * voice.Gain;
        }

        (SoundKind kind, int rank, _, _) = voice.Rule;
        List<Voice> playing = Mixer.Playing(other => other.Channel != SoundChannel.Music);
        if (kind == SoundKind.Single)
        {
            foreach (Voice same in playing.Where(other => other.Name == voice.Name))
            {
                same.Stop();
            }
        }

        if (kind is SoundKind.Result or SoundKind.Line)
        {
            foreach (Voice other in playing.Where(static other => other.Rule.Rank > 0 && !other.Ending))
            {
                if (other.Rule.Rank > rank)
                {
                    return false;
                }

                if (other.Rule.Rank < rank || kind != SoundKind.Line)
                {
                    other.Stop(0.12);
                }
            }
        }

        if (kind == SoundKind.Line)
        {
            double start = Math.Max(host.Now, lastLine + 0.25);
            lastLine = start;
            voice.Delay = (int)((start - host.Now) * Mixer.Rate);
        }

        return playing.Count(other => !other.Ending) < MostEffects;
    }

    private void Start(Voice voice)
    {
        if (!Audible)
        {
            voice.Done = true;
            return;
        }

        voice.Speed = 1 + voice.Rule.Varies * (host.Random.NextDouble() - 0.5);
        Mixer.Add(voice); // it counts from now on, also while its file is read
        Task<SoundClip?> loading = clips.GetOrAdd(voice.Name, Load);
        if (loading.IsCompletedSuccessfully)
        {
            Begin(loading.Result);
        }
        else
        {
            loading.ContinueWith(done => host.Post(() => Begin(done.Result)), TaskScheduler.Default);
        }

        void Begin(SoundClip? clip)
        {
            voice.Clip = clip;
            if (clip == null)
            {
                voice.Done = true;
            }
        }
    }

    // One after the other, the shortest first: the lobby is being built at the same time.
    private async Task ReadShortOnes()
    {
        foreach (FileInfo file in new DirectoryInfo(Folder).EnumerateFiles("*.ogg").Where(static file => file.Length < Short).OrderBy(static file => file.Length))
        {
            await clips.GetOrAdd(Path.GetFileNameWithoutExtension(file.Name), Load).ConfigureAwait(false);
        }
    }

    private Task<SoundClip?> Load(string name) => Task.Run(() =>
    {
        try
        {
            return SoundClip.Read(File.OpenRead(PathOf(name)));
        }
        catch (Exception fault) when (fault is IOException or InvalidDataException or ArgumentException)
        {
            host.Log.Error($"The sound '{name}' cannot be read.", fault);
            return null;
        }
    });

    /// <summary>Fades from the tune that plays to another one, round and round; "" is silence.</summary>
    public void PlayMusic(string name)
    {
        if (name == MusicName)
        {
            return;
        }

        bool first = music == null;
        if (music != null)
        {
            leftAt[music.Name] = music.Position;
            music.Stop(1.2);
        }

        MusicName = name;
        music = null;
        if (!IsThere(name))
        {
            return;
        }

        if (name != tune)
        {
            clips.TryRemove(tune, out _);
            tune = name;
        }

        Played?.Invoke(name, SoundChannel.Music);
        music = new(Mixer) { Name = name, Channel = SoundChannel.Music, Loops = true, Gain = 0, Position = leftAt.GetValueOrDefault(name) };
        music.FadeTo(1, first ? 0.8 : 1.2);
        StartMusic();
    }

    private void StartMusic()
    {
        if (Audible && music is { Done: false } && !Mixer.IsMuted(SoundChannel.Music) && Mixer.Playing(voice => voice == music).Count == 0)
        {
            Start(music);
        }
    }

    public void Dispose()
    {
        foreach (Voice voice in Mixer.Playing(static _ => true))
        {
            voice.Done = true;
        }
    }
}
