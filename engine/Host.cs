using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// A running game: one scene tree, one clock, one thread. A frame is input, posted calls (server messages), routines,
/// updates from parent to child, tweens, layout; then the picture can be drawn.
/// </summary>
public sealed class Host : IDisposable
{
    public const float CanvasWidth = 1706, CanvasHeight = 960;

    // After a stall clocks are right at once, but what moves by steps makes no leap.
    private const double LongestStep = 0.1, LongestStall = 10;
    private readonly Queue<Action> posted = [];
    private readonly Queue<Action> running = [];
    private readonly List<Component> updating = [];
    private readonly List<(Node Node, double Time)> ending = [];
    private readonly List<Node> toArrange = [];
    private readonly Dictionary<Type, object> services = [];
    private readonly Renderer renderer;

    // The last frame that was drawn anywhere, and the last one in the window.
    private long drawn = -2, shown = -2;
    private (long Count, DateTimeOffset Day)? stepped;

    // Until it is told to look, Skia takes every processor for one of the oldest, and draws at half the speed.
    static Host() => SKGraphics.Init();

    public Host(HostOptions? options = null)
    {
        Options = options ?? new();
        Log = Options.Log ?? new Log();
        Random = Options.Seed is { } seed ? new(seed) : new();
        Routines = new();
        Tweens = new(this);
        Pictures = new(this);
        Sounds = new(this);
        Preferences = new(Options.DataFolder, Options.KeyFolder, Log);
        Input = new(this);
        Panes = new(this);
        Scenes = new(this);
        renderer = new(this);
        Add(new Web());
        Root = new("root") { AnchorMin = Vector2.Zero, AnchorMax = Vector2.Zero, Size = new(CanvasWidth, CanvasHeight) };
        Root.Create(this);
        Root.Enable();
    }

    public HostOptions Options { get; }
    public Node Root { get; }
    public Log Log { get; }
    public Random Random { get; }
    public Input Input { get; }
    public Panes Panes { get; }
    public Pictures Pictures { get; }
    public Sounds Sounds { get; }
    public Preferences Preferences { get; }
    public Scenes Scenes { get; }
    internal Routines Routines { get; }
    internal TweenList Tweens { get; }

    /// <summary>Seconds since the start.</summary>
    public double Now { get; private set; }

    public long Frame { get; private set; }

    /// <summary>Date and time of day.</summary>
    public DateTimeOffset Today => Options.Clock.GetLocalNow();

    /// <summary>
    /// The computer has slept, or the program has stood still, for so many seconds. No time has passed for what runs here, but
    /// the server may have gone on: who shows something of it asks again.
    /// </summary>
    public Signal<double> Woke { get; } = new();

    /// <summary>What lifetimes hold at present: routines, subscriptions and owned things.</summary>
    public int Held { get; internal set; }

    /// <summary>All that is alive: what lifetimes hold, and running tweens.</summary>
    public int StillHeld => Held + Tweens.Count;

    // ---- services: one of each type for the whole game, instead of statics

    public T Add<T>(T service) where T : class
    {
        services[typeof(T)] = service;
        return service;
    }

    public T Get<T>() where T : class => TryGet<T>() ?? throw new InvalidOperationException($"No {typeof(T).Name} has been added to this host.");

    public T? TryGet<T>() where T : class => services.GetValueOrDefault(typeof(T)) as T;

    // ---- one frame

    /// <summary>From any thread: runs on the main thread in the next frame, in the order of posting.</summary>
    public void Post(Action call)
    {
        lock (posted)
        {
            posted.Enqueue(call);
        }
    }

    /// <summary>One frame, as long after the last one as the clock says.</summary>
    public void Step()
    {
        (long Count, DateTimeOffset Day) now = (Options.Clock.GetTimestamp(), Options.Clock.GetUtcNow());
        (long Count, DateTimeOffset Day) last = stepped ?? now;
        stepped = now;
        double counted = Options.Clock.GetElapsedTime(last.Count, now.Count).TotalSeconds, passed = (now.Day - last.Day).TotalSeconds;
        Step(passed > counted + LongestStall ? passed : counted); // on some systems nothing is counted while the computer sleeps
    }

    public void Step(double seconds)
    {
        Frame++;
        if (seconds > LongestStall)
        {
            double slept = seconds;
            Now += LongestStep;
            Guard(Root, () => Woke.Raise(slept));
        }
        else
        {
            Now += seconds;
        }

        Input.Flush();
        RunPosted();
        Routines.Step();
        Update(Math.Min(seconds, LongestStep));
        Tweens.Step();
        ArrangeAll();
        Scenes.Step();
        EndNodes();
        StartNewcomers();
        ArrangeAll();
    }

    private void RunPosted()
    {
        lock (posted)
        {
            while (posted.TryDequeue(out Action? call))
            {
                running.Enqueue(call);
            }
        }

        while (running.TryDequeue(out Action? call))
        {
            Guard(Root, call);
        }
    }

    /// <summary>Something has come that has not started yet.</summary>
    internal bool HasNewcomers { get; set; }

    // What has come since the updates, such as another screen, is drawn in this frame already.
    private void StartNewcomers()
    {
        const int Most = 5; // what starts can bring others
        for (int i = 0; i < Most && HasNewcomers; i++)
        {
            Update(0, newcomers: true);
        }
    }

    private void Update(double seconds, bool newcomers = false)
    {
        HasNewcomers = false;
        updating.Clear();
        Root.Collect(updating);
        if (newcomers)
        {
            updating.RemoveAll(static component => component.Started);
        }

        foreach (Component component in updating)
        {
            if (component.IsOn)
            {
                component.RunFrame(seconds);
            }
        }
    }

    internal void DestroyLater(Node node, double seconds) => ending.Add((node, Now + seconds));

    private void EndNodes()
    {
        for (int i = 0; i < ending.Count; i++)
        {
            if (ending[i].Time <= Now + 1e-9)
            {
                ending[i].Node.Destroy();
                ending.RemoveAt(i--);
            }
        }
    }

    internal void Arrange(Node node)
    {
        if (!node.ArrangePending)
        {
            node.ArrangePending = true;
            toArrange.Add(node);
        }
    }

    private void ArrangeAll()
    {
        // An inner row can change the size of an outer one, which is added to the list again.
        for (int i = 0; i < toArrange.Count && i < 100_000; i++)
        {
            Node node = toArrange[i];
            if (node.IsLive)
            {
                node.ArrangeNow();
            }

            node.ArrangePending = false;
        }

        toArrange.Clear();
    }

    // ---- errors

    /// <summary>Runs a call; an error is logged with the node's path and ends only the call.</summary>
    public void Guard(Node node, Action call)
    {
        try
        {
            call();
        }
        catch (Exception fault)
        {
            Report(node, fault);
        }
    }

    internal void Report(Node node, Exception fault) => Log.Error($"{node.Path}: {fault.Message}", fault);

    // ---- the picture

    /// <summary>Draws the scene; the canvas of the game fills the given number of pixels across.</summary>
    /// <param name="canvas">Holds nothing else.</param>
    /// <param name="pixelsPerUnit">The size.</param>
    /// <param name="kept">Takes what <see cref="DrawChanges"/> has kept, so that no pixel differs from it.</param>
    public void Draw(SKCanvas canvas, float pixelsPerUnit, bool kept = false)
    {
        drawn = Frame;
        renderer.DrawAll(canvas, pixelsPerUnit, kept);
    }

    /// <summary>
    /// Draws only what has changed since the last call with the same surface, and returns where. Nobody else draws on it.
    /// </summary>
    public IReadOnlyList<SKRectI> DrawChanges(SKSurface surface, float pixelsPerUnit, SKPoint corner = default)
    {
        drawn = shown = Frame;
        return renderer.DrawChanges(surface, pixelsPerUnit, corner);
    }

    /// <summary>What the player sees right now, as a picture to keep; none while nobody looks.</summary>
    public SKImage? TakePicture()
    {
        if (Frame - drawn > 1)
        {
            return null;
        }

        if (Frame - shown <= 1)
        {
            return renderer.CopyWindow();
        }

        float scale = renderer.PixelsPerUnit;
        SKImageInfo size = new((int)MathF.Ceiling(CanvasWidth * scale), (int)MathF.Ceiling(CanvasHeight * scale), SKImageInfo.PlatformColorType, SKAlphaType.Opaque);
        using SKSurface surface = SKSurface.Create(size);
        renderer.DrawAll(surface.Canvas, scale);
        return surface.Snapshot();
    }

    public void Dispose()
    {
        Root.Destroy();
        Sounds.Dispose();
        Pictures.Dispose();
        Preferences.Dispose();
    }
}

public sealed record HostOptions
{
    public TimeProvider Clock { get; init; } = TimeProvider.System;
    public int? Seed { get; init; }
    public Log? Log { get; init; }

    /// <summary>Preferences, secrets and downloads lie here; none keeps them in memory.</summary>
    public string? DataFolder { get; init; }

    /// <summary>The key to the secrets lies here, apart from them; none forgets them at the end.</summary>
    public string? KeyFolder { get; init; }

    /// <summary>The colour behind everything, seen beside the picture.</summary>
    public SKColor Ground { get; init; } = SKColors.Black;

    public string AssetFolder { get; init; } = Path.Combine(AppContext.BaseDirectory, "assets");

    /// <summary>Pictures are made on the calling thread when they are first drawn, so that a test sees them at once.</summary>
    public bool PicturesAtOnce { get; set; }
}
