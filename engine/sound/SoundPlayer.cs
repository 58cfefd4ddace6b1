using System.Collections.Concurrent;

namespace Korval.Engine;

public enum SoundChannel { Interface, Effects, Game, Ambience, Music }

/// <summary>
/// Plays sounds by file name. An empty name plays nothing; an unknown name is also logged. Files are decoded on other threads and
/// cached. Music is only decoded when it is played, and is cached until other music starts. If the same music is played again, it
/// continues from the position at which it was stopped.
/// </summary>
public sealed class SoundPlayer : IDisposable
{
    private const int MaxPlayingSounds = 8;

    // Files of at least this size are music, which is only loaded when it is played.
    private const long MaxShortFileBytes = 1 << 18;
    private readonly Host host;
    private readonly ConcurrentDictionary<string, Task<SoundClip?>> clips = new();
    private readonly Dictionary<string, double> lastPlayTimes = [], musicPositions = [];
    private double lastWinningLineSoundTime = double.NegativeInfinity;
    private string lastMusicName = ""; // kept after the music has stopped, because the same music usually returns
    private Voice? musicVoice;

    internal SoundPlayer(Host host) => this.host = host;

    public Mixer Mixer { get; } = new();

    /// <summary>Whether a sound device is available. Without one, no file is decoded and the music does not start.</summary>
    public bool HasDevice
    {
        get;
        set
        {
            field = value;
            StartMusic();
            if (value)
            {
                LoadingTask = Task.Run(LoadShortClips); // otherwise the first click would be heard a tenth of a second late
            }
        }
    }

    internal Task LoadingTask { get; private set; } = Task.CompletedTask;

    /// <summary>Called with the name of a sound. Returns the rule that decides how the sound affects other sounds.</summary>
    public Func<string, SoundRule> GetRule { get; set; } = static _ => default;

    public string MusicName { get; private set; } = "";

    /// <summary>Whether the music is paused. When resumed, it continues from the same position.</summary>
    public bool IsMusicPaused
    {
        get => Mixer.IsMusicPaused;
        set => Mixer.IsMusicPaused = value;
    }

    /// <summary>The names of all sound files, in alphabetical order.</summary>
    public IReadOnlyList<string> Names => field ??=
        [
            .. Directory.EnumerateFiles(Folder, "*.ogg")
                .Select(static file => Path.GetFileNameWithoutExtension(file))
                .Order(StringComparer.OrdinalIgnoreCase),
        ];

    /// <summary>Raised with the name and channel of each sound that starts.</summary>
    public event Action<string, SoundChannel>? Played;

    public bool Has(string name) => File.Exists(GetPath(name));

    private bool ExistsOrLogError(string name)
    {
        bool exists = name.Length > 0 && Has(name);
        if (!exists && name.Length > 0)
        {
            host.Log.Error($"The sound '{name}' does not exist.");
        }

        return exists;
    }

    private string Folder => Path.Combine(host.Options.AssetFolder, "sounds");

    private string GetPath(string name) => Path.Combine(Folder, Path.GetFileName(name) + ".ogg");

    public void SetVolume(SoundChannel channel, float volume) => Mixer.SetVolume(channel, Math.Clamp(volume, 0, 1));

    /// <summary>Mutes a channel or makes it audible again. Muting ends the sounds of the channel, but music continues silently.</summary>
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

    /// <summary>Plays a sound, if its rule and the other sounds allow it.</summary>
    /// <param name="sourceNode">
    /// The node that causes the sound. The sound stops when the window around this node closes or, without a window, when the screen
    /// changes.
    /// </param>
    /// <param name="name">The file name without its extension.</param>
    /// <param name="channel">The channel whose volume applies.</param>
    /// <param name="gain">The volume factor. If it is below 1, the sound does not lower the music or stop other sounds.</param>
    public Voice Play(Node? sourceNode, string name, SoundChannel channel = SoundChannel.Effects, float gain = 1)
    {
        Voice voice = new(Mixer)
        {
            Name = name,
            Owner = PaneManager.GetPane(sourceNode)?.Node ?? host.Scenes.Current,
            Channel = channel,
            Gain = gain,
            TargetGain = gain,
        };
        if (!ExistsOrLogError(name) || Mixer.IsMuted(channel) || !TryApplyRule(voice))
        {
            voice.Done = true;
            return voice;
        }

        lastPlayTimes[name] = host.Now;
        Played?.Invoke(name, channel);
        Start(voice);
        return voice;
    }

    /// <summary>Fades out all sounds that belong to a window or screen, or to a window inside it.</summary>
    public void StopAllIn(Node owner, double fadeSeconds) =>
        Mixer.FindPlaying(voice => voice.Owner?.IsInSubtreeOf(owner) == true).ForEach(voice => voice.Stop(fadeSeconds));

    /// <summary>Returns the time since a sound was last started, or infinity if it has not been played.</summary>
    public double GetSecondsSincePlayed(string name) => host.Now - lastPlayTimes.GetValueOrDefault(name, double.NegativeInfinity);

    private bool TryApplyRule(Voice voice)
    {
        SoundRule rule = GetRule(voice.Name);
        voice.Rule = voice.Gain < 1 ? rule with { Priority = 0, MusicReduction = 0 } : rule;
        double secondsSincePlayed = GetSecondsSincePlayed(voice.Name);
        if (secondsSincePlayed < 0.04)
        {
            return false;
        }

        if (secondsSincePlayed < 0.15)
        {
            voice.Gain *= 0.7f;
            voice.TargetGain = voice.Gain;
        }

        (SoundKind kind, int priority, _, _) = voice.Rule;
        List<Voice> playing = Mixer.FindPlaying(other => other.Channel != SoundChannel.Music);
        if (kind == SoundKind.Single)
        {
            foreach (Voice previousVoice in playing.Where(other => other.Name == voice.Name))
            {
                previousVoice.Stop();
            }
        }

        if (kind is SoundKind.Result or SoundKind.WinningLine)
        {
            foreach (Voice other in playing.Where(static other => other.Rule.Priority > 0 && !other.IsStopping))
            {
                if (other.Rule.Priority > priority)
                {
                    return false;
                }

                if (other.Rule.Priority < priority || kind != SoundKind.WinningLine)
                {
                    other.Stop(0.12);
                }
            }
        }

        if (kind == SoundKind.WinningLine)
        {
            double startTime = Math.Max(host.Now, lastWinningLineSoundTime + 0.25);
            lastWinningLineSoundTime = startTime;
            voice.DelaySamples = (int)((startTime - host.Now) * Mixer.SampleRate);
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
        Mixer.Add(voice); // added before its file is loaded, so that it counts in the rules for other sounds
        Task<SoundClip?> loading = clips.GetOrAdd(voice.Name, LoadClip);
        if (loading.IsCompletedSuccessfully)
        {
            SetClip(loading.Result);
        }
        else
        {
            loading.ContinueWith(task => host.Post(() => SetClip(task.Result)), TaskScheduler.Default);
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

    // Loads the files one after another, so that other processors stay free for building the lobby. The shortest files come first.
    private async Task LoadShortClips()
    {
        IEnumerable<FileInfo> shortFiles = new DirectoryInfo(Folder)
            .EnumerateFiles("*.ogg")
            .Where(static file => file.Length < MaxShortFileBytes)
            .OrderBy(static file => file.Length);
        foreach (FileInfo file in shortFiles)
        {
            await clips.GetOrAdd(Path.GetFileNameWithoutExtension(file.Name), LoadClip).ConfigureAwait(false);
        }
    }

    private Task<SoundClip?> LoadClip(string name) => Task.Run(() =>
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

    /// <summary>Fades from the current music to another piece, which is repeated endlessly. An empty name stops the music.</summary>
    public void PlayMusic(string name)
    {
        if (name == MusicName)
        {
            return;
        }

        bool startsFromSilence = musicVoice == null;
        if (musicVoice != null)
        {
            musicPositions[musicVoice.Name] = musicVoice.SamplePosition;
            musicVoice.Stop(1.2);
        }

        MusicName = name;
        musicVoice = null;
        if (!ExistsOrLogError(name))
        {
            return;
        }

        if (name != lastMusicName)
        {
            clips.TryRemove(lastMusicName, out _);
            lastMusicName = name;
        }

        Played?.Invoke(name, SoundChannel.Music);
        musicVoice = new(Mixer)
        {
            Name = name,
            Channel = SoundChannel.Music,
            Loops = true,
            Gain = 0,
            SamplePosition = musicPositions.GetValueOrDefault(name),
        };
        musicVoice.FadeTo(1, startsFromSilence ? 0.8 : 1.2);
        StartMusic();
    }

    private void StartMusic()
    {
        if (HasDevice && musicVoice is { Done: false } && !Mixer.IsMuted(SoundChannel.Music)
            && Mixer.FindPlaying(voice => voice == musicVoice).Count == 0)
        {
            Start(musicVoice);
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
