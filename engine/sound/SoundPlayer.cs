using System.Collections.Concurrent;

namespace Korval.Engine;

public enum SoundChannel { Interface, Effects, Game, Ambience, Music }

/// <summary>
/// Plays clips by name; "" is silence, and so is an unknown one, which the log tells. Files are read beside the main thread
/// and kept, music only from when it is first heard until the next tune. A tune goes on where it was left.
/// </summary>
public sealed class SoundPlayer : IDisposable
{
    private const int MaxPlayingSounds = 8;

    // Bytes of its file: all but the music.
    private const long MaxShortFileBytes = 1 << 18;
    private readonly Host host;
    private readonly ConcurrentDictionary<string, Task<SoundClip?>> clips = new();
    private readonly Dictionary<string, double> lastPlayTimes = [], musicPositions = [];
    private double lastLine = double.NegativeInfinity;
    private string lastMusicName = ""; // the last that was asked for: after a silence it mostly comes back
    private Voice? music;

    internal SoundPlayer(Host host) => this.host = host;

    public Mixer Mixer { get; } = new();

    /// <summary>The device is there: without one nothing is decoded, and the tune waits for it.</summary>
    public bool HasDevice
    {
        get;
        set
        {
            field = value;
            StartMusic();
            if (value)
            {
                LoadingTask = Task.Run(LoadShortClips); // or the first click would be heard a tenth of a second late
            }
        }
    }

    internal Task LoadingTask { get; private set; } = Task.CompletedTask;

    /// <summary>How each sound gives way to others, by its name.</summary>
    public Func<string, SoundRule> GetRule { get; set; } = static _ => default;

    public string MusicName { get; private set; } = "";

    /// <summary>The tune waits, and goes on from where it was.</summary>
    public bool IsMusicPaused
    {
        get => Mixer.IsMusicPaused;
        set => Mixer.IsMusicPaused = value;
    }

    /// <summary>All that there are, by name.</summary>
    public IReadOnlyList<string> Names => field ??=
        [.. Directory.EnumerateFiles(Folder, "*.ogg").Select(static file => Path.GetFileNameWithoutExtension(file)).Order(StringComparer.OrdinalIgnoreCase)];

    /// <summary>Told of each sound that starts.</summary>
    public event Action<string, SoundChannel>? Played;

    public bool Has(string name) => File.Exists(GetPath(name));

    private bool CheckExists(string name)
    {
        bool known = name.Length > 0 && Has(name);
        if (!known && name.Length > 0)
        {
            host.Log.Error($"No sound '{name}'.");
        }

        return known;
    }

    private string Folder => Path.Combine(host.Options.AssetFolder, "sounds");

    private string GetPath(string name) => Path.Combine(Folder, Path.GetFileName(name) + ".ogg");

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
            Mixer.FindPlaying(voice => voice.Channel == channel).ForEach(static voice => voice.Stop());
        }
    }

    public bool IsMuted(SoundChannel channel) => Mixer.IsMuted(channel);

    /// <param name="from">The sound ends with the window in which this node is, or with the screen; without a node, with the screen.</param>
    /// <param name="name">Of the file, without its ending.</param>
    /// <param name="channel">Whose volume counts.</param>
    /// <param name="gain">Below 1 for something that another sound is to outdo: it silences nothing itself, nor the music.</param>
    public Voice Play(Node? from, string name, SoundChannel channel = SoundChannel.Effects, float gain = 1)
    {
        Voice voice = new(Mixer) { Name = name, Owner = PaneManager.GetPane(from)?.Node ?? host.Scenes.Current, Channel = channel, Gain = gain, TargetGain = gain };
        if (!CheckExists(name) || Mixer.IsMuted(channel) || !TryApplyRule(voice))
        {
            voice.Done = true;
            return voice;
        }

        lastPlayTimes[name] = host.Now;
        Played?.Invoke(name, channel);
        Start(voice);
        return voice;
    }

    /// <summary>A window or a screen ends, with all that sounds in it.</summary>
    public void StopAllIn(Node owner, double fadeSeconds) => Mixer.FindPlaying(voice => voice.Owner?.IsIn(owner) == true).ForEach(voice => voice.Stop(fadeSeconds));

    /// <summary>How long ago it has last begun.</summary>
    public double SecondsSincePlayed(string name) => host.Now - lastPlayTimes.GetValueOrDefault(name, double.NegativeInfinity);

    private bool TryApplyRule(Voice voice)
    {
        SoundRule rule = GetRule(voice.Name);
        voice.Rule = voice.Gain < 1 ? rule with { Priority = 0, MusicReduction = 0 } : rule;
        double since = SecondsSincePlayed(voice.Name);
        if (since < 0.04)
        {
            return false;
        }

        if (since < 0.15)
        {
            voice.Gain = voice.TargetGain = 0.7f * voice.Gain;
        }

        (SoundKind kind, int rank, _, _) = voice.Rule;
        List<Voice> playing = Mixer.FindPlaying(other => other.Channel != SoundChannel.Music);
        if (kind == SoundKind.Single)
        {
            foreach (Voice same in playing.Where(other => other.Name == voice.Name))
            {
                same.Stop();
            }
        }

        if (kind is SoundKind.Result or SoundKind.Line)
        {
            foreach (Voice other in playing.Where(static other => other.Rule.Priority > 0 && !other.IsStopping))
            {
                if (other.Rule.Priority > rank)
                {
                    return false;
                }

                if (other.Rule.Priority < rank || kind != SoundKind.Line)
                {
                    other.Stop(0.12);
                }
            }
        }

        if (kind == SoundKind.Line)
        {
            double start = Math.Max(host.Now, lastLine + 0.25);
            lastLine = start;
            voice.DelayFrames = (int)((start - host.Now) * Mixer.SampleRate);
        }

        return playing.Count(other => !other.IsStopping) < MaxPlayingSounds;
    }

    private void Start(Voice voice)
    {
        if (!HasDevice)
        {
            voice.Done = true;
            return;
        }

        voice.Speed = 1 + voice.Rule.PitchVariation * (host.Random.NextDouble() - 0.5);
        Mixer.Add(voice); // it counts from now on, also while its file is read
        Task<SoundClip?> loading = clips.GetOrAdd(voice.Name, Load);
        if (loading.IsCompletedSuccessfully)
        {
            SetClip(loading.Result);
        }
        else
        {
            loading.ContinueWith(done => host.Post(() => SetClip(done.Result)), TaskScheduler.Default);
        }

        void SetClip(SoundClip? clip)
        {
            voice.Clip = clip;
            if (clip == null)
            {
                voice.Done = true;
            }
        }
    }

    // One after the other, the shortest first: the lobby is being built at the same time.
    private async Task LoadShortClips()
    {
        foreach (FileInfo file in new DirectoryInfo(Folder).EnumerateFiles("*.ogg").Where(static file => file.Length < MaxShortFileBytes).OrderBy(static file => file.Length))
        {
            await clips.GetOrAdd(Path.GetFileNameWithoutExtension(file.Name), Load).ConfigureAwait(false);
        }
    }

    private Task<SoundClip?> Load(string name) => Task.Run(() =>
    {
        try
        {
            return SoundClip.Read(File.OpenRead(GetPath(name)));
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
            musicPositions[music.Name] = music.Position;
            music.Stop(1.2);
        }

        MusicName = name;
        music = null;
        if (!CheckExists(name))
        {
            return;
        }

        if (name != lastMusicName)
        {
            clips.TryRemove(lastMusicName, out _);
            lastMusicName = name;
        }

        Played?.Invoke(name, SoundChannel.Music);
        music = new(Mixer) { Name = name, Channel = SoundChannel.Music, Loops = true, Gain = 0, Position = musicPositions.GetValueOrDefault(name) };
        music.FadeTo(1, first ? 0.8 : 1.2);
        StartMusic();
    }

    private void StartMusic()
    {
        if (HasDevice && music is { Done: false } && !Mixer.IsMuted(SoundChannel.Music) && Mixer.FindPlaying(voice => voice == music).Count == 0)
        {
            Start(music);
        }
    }

    public void Dispose()
    {
        foreach (Voice voice in Mixer.FindPlaying(static _ => true))
        {
            voice.Done = true;
        }
    }
}
