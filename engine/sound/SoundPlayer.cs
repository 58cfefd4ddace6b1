namespace Korval.Engine;

public enum SoundChannel { Interface, Effects, Game, Ambience, Music }

/// <summary>Plays sounds by file name. An empty name plays nothing; an unknown name is also logged.</summary>
public sealed class SoundPlayer : IDisposable
{
    private const int MaxPlayingSounds = 8;

    // A sound is not repeated within MinRepeatSeconds, and is quieter if it is repeated within QuietRepeatSeconds.
    private const double MinRepeatSeconds = 0.04, QuietRepeatSeconds = 0.15;
    private const float QuietRepeatGain = 0.7f;
    private const double ReplacedResultFadeSeconds = 0.12, WinningLineSeconds = 0.25;

    private readonly Host host;
    private readonly SoundLibrary library;
    private readonly MusicPlayer music;
    private readonly Dictionary<string, double> lastPlayTimes = [];
    private double nextWinningLineTime;

    internal SoundPlayer(Host host)
    {
        this.host = host;
        library = new(host);
        music = new(library, Start);
    }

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
                LoadingTask = Task.Run(library.LoadShortClips); // otherwise the first click would be heard a tenth of a second late
            }
        }
    }

    internal Task LoadingTask { get; private set; } = Task.CompletedTask;

    /// <summary>Called with the name of a sound. Returns the rule that decides how the sound affects other sounds.</summary>
    public Func<string, SoundRule> GetRule { get; set; } = static _ => default;

    /// <summary>The names of all sound files, in alphabetical order.</summary>
    public IReadOnlyList<string> Names => library.Names;

    /// <summary>Raised with the name and channel of each sound that starts.</summary>
    public event Action<string, SoundChannel>? Played;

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

    private bool ExistsOrLogError(string name)
    {
        bool exists = name.Length > 0 && library.Has(name);
        if (!exists && name.Length > 0)
        {
            host.Log.Error($"The sound '{name}' does not exist.");
        }

        return exists;
    }

    private void Start(Voice voice)
    {
        voice.VaryPitch(host.Random);
        Mixer.Add(voice); // added before its file is loaded, so that it counts in the rules for other sounds
        library.Load(voice.Name, voice.SetClip);
    }

    // ---- sounds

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
        double secondsSincePlayed = GetSecondsSincePlayed(name);
        if (!ExistsOrLogError(name) || Mixer.IsMuted(channel) || secondsSincePlayed < MinRepeatSeconds)
        {
            return Voice.Silent;
        }

        SoundRule rule = GetRule(name);
        if (gain < 1)
        {
            rule = rule with { Priority = 0, MusicReduction = 0 };
        }

        Node? pane = PaneManager.GetPane(sourceNode)?.Node;
        if (host.IsWindowMinimised && pane != null && rule.Priority == 0)
        {
            return Voice.Silent; // a game in a pane can go on without the player, who then only needs to hear their own results
        }

        if (!TryReplaceSounds(name, rule))
        {
            return Voice.Silent;
        }

        double delaySeconds = rule.Kind == SoundKind.WinningLine ? ReserveWinningLineTime() - host.Now : 0;
        if (Mixer.FindPlaying(static voice => voice.Channel != SoundChannel.Music && !voice.IsStopping).Count >= MaxPlayingSounds)
        {
            return Voice.Silent;
        }

        lastPlayTimes[name] = host.Now;
        Played?.Invoke(name, channel);
        if (!HasDevice)
        {
            return Voice.Silent;
        }

        Voice voice = new()
        {
            Name = name,
            Owner = pane ?? host.Scenes.Current,
            Channel = channel,
            Rule = rule,
            Gain = secondsSincePlayed < QuietRepeatSeconds ? gain * QuietRepeatGain : gain,
            DelaySeconds = delaySeconds,
        };
        Start(voice);
        return voice;
    }

    // Stops the sounds that a new sound replaces. Returns false if a more important sound is playing.
    private bool TryReplaceSounds(string name, SoundRule rule)
    {
        if (rule.Kind == SoundKind.Single)
        {
            Mixer.FindPlaying(voice => voice.Name == name).ForEach(static voice => voice.Stop());
        }

        if (rule.Kind is SoundKind.Result or SoundKind.WinningLine)
        {
            List<Voice> results = Mixer.FindPlaying(static voice => voice.Rule.Priority > 0 && !voice.IsStopping);
            if (results.Exists(voice => voice.Rule.Priority > rule.Priority))
            {
                return false;
            }

            results.RemoveAll(voice => rule.Kind == SoundKind.WinningLine && voice.Rule.Priority == rule.Priority);
            results.ForEach(static voice => voice.Stop(ReplacedResultFadeSeconds));
        }

        return true;
    }

    // The sounds of several winning lines start one after another. Returns the time at which the next one can start.
    private double ReserveWinningLineTime()
    {
        double startTime = Math.Max(host.Now, nextWinningLineTime);
        nextWinningLineTime = startTime + WinningLineSeconds;
        return startTime;
    }

    /// <summary>Fades out all sounds that belong to a window or screen, or to a window inside it.</summary>
    public void StopAllIn(Node owner, double fadeSeconds) =>
        Mixer.FindPlaying(voice => voice.Owner?.IsInSubtreeOf(owner) == true).ForEach(voice => voice.Stop(fadeSeconds));

    /// <summary>Returns the time since a sound was last started, or infinity if it has not been played.</summary>
    public double GetSecondsSincePlayed(string name) => host.Now - lastPlayTimes.GetValueOrDefault(name, double.NegativeInfinity);

    // ---- music

    /// <summary>The name of the selected music; empty if there is none.</summary>
    public string MusicName => music.Name;

    /// <summary>Fades from the current music to another piece, which is repeated endlessly. An empty name stops the music.</summary>
    public void PlayMusic(string name)
    {
        if (name == MusicName)
        {
            return;
        }

        if (ExistsOrLogError(name))
        {
            Played?.Invoke(name, SoundChannel.Music);
            music.ChangeTo(name);
            StartMusic();
        }
        else
        {
            music.Stop();
        }
    }

    private void StartMusic()
    {
        if (HasDevice && !IsMuted(SoundChannel.Music))
        {
            music.Start();
        }
    }

    public void Dispose() => Mixer.Clear();
}
