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
    private const double MaxStepSeconds = 0.1, MaxStallSeconds = 10;
    private readonly Queue<Action> postedCalls = [];
    private readonly Queue<Action> runningCalls = [];
    private readonly List<Component> updatingComponents = [];
    private readonly List<(Node Node, double Time)> nodesToDestroy = [];
    private readonly List<Node> nodesToArrange = [];
    private readonly Dictionary<Type, object> services = [];
    private readonly Renderer renderer;

    // The last frame that was drawn anywhere, and the last one in the window.
    private long lastDrawnFrame = -2, lastWindowFrame = -2;
    private (long Timestamp, DateTimeOffset UtcTime)? lastStepTime;

    // Until it is told to look, Skia takes every processor for one of the oldest, and draws at half the speed.
    static Host() => SKGraphics.Init();

    public Host(HostOptions? options = null)
    {
        Options = options ?? new();
        Log = Options.Log ?? new Log();
        Random = Options.RandomSeed is { } seed ? new(seed) : new();
        Routines = new();
        Tweens = new(this);
        Pictures = new(this);
        Sounds = new(this);
        Preferences = new(Options.DataFolder, Options.EncryptionKeyFolder, Log);
        Input = new(this);
        Panes = new(this);
        Scenes = new(this);
        renderer = new(this);
        Add(new Downloader());
        Root = new("root") { AnchorMin = Vector2.Zero, AnchorMax = Vector2.Zero, Size = new(CanvasWidth, CanvasHeight) };
        Root.Create(this);
        Root.Enable();
    }

    public HostOptions Options { get; }
    public Node Root { get; }
    public Log Log { get; }
    public Random Random { get; }
    public Input Input { get; }
    public PaneManager Panes { get; }
    public PictureCache Pictures { get; }
    public SoundPlayer Sounds { get; }
    public Preferences Preferences { get; }
    public SceneManager Scenes { get; }
    internal RoutineRunner Routines { get; }
    internal TweenList Tweens { get; }

    /// <summary>Seconds since the start.</summary>
    public double Now { get; private set; }

    public long FrameNumber { get; private set; }

    /// <summary>Date and time of day.</summary>
    public DateTimeOffset LocalTime => Options.Clock.GetLocalNow();

    /// <summary>
    /// The computer has slept, or the program has stood still, for so many seconds. No time has passed for what runs here, but
    /// the server may have gone on: who shows something of it asks again.
    /// </summary>
    public Signal<double> Resumed { get; } = new();

    /// <summary>What lifetimes hold at present: routines, subscriptions and owned things.</summary>
    public int OwnedItemCount { get; internal set; }

    /// <summary>All that is alive: what lifetimes hold, and running tweens.</summary>
    public int ActiveItemCount => OwnedItemCount + Tweens.Count;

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
        lock (postedCalls)
        {
            postedCalls.Enqueue(call);
        }
    }

    /// <summary>One frame, as long after the last one as the clock says.</summary>
    public void Step()
    {
        (long Timestamp, DateTimeOffset UtcTime) now = (Options.Clock.GetTimestamp(), Options.Clock.GetUtcNow());
        (long Timestamp, DateTimeOffset UtcTime) last = lastStepTime ?? now;
        lastStepTime = now;
        double counted = Options.Clock.GetElapsedTime(last.Timestamp, now.Timestamp).TotalSeconds, passed = (now.UtcTime - last.UtcTime).TotalSeconds;
        Step(passed > counted + MaxStallSeconds ? passed : counted); // on some systems nothing is counted while the computer sleeps
    }

    public void Step(double seconds)
    {
        FrameNumber++;
        if (seconds > MaxStallSeconds)
        {
            double slept = seconds;
            Now += MaxStepSeconds;
            RunSafely(Root, () => Resumed.Raise(slept));
        }
        else
        {
            Now += seconds;
        }

        Input.Flush();
        RunPostedCalls();
        Routines.Step();
        Update(Math.Min(seconds, MaxStepSeconds));
        Tweens.Step();
        ArrangeQueuedNodes();
        Scenes.Step();
        DestroyDueNodes();
        StartNewComponents();
        ArrangeQueuedNodes();
    }

    private void RunPostedCalls()
    {
        lock (postedCalls)
        {
            while (postedCalls.TryDequeue(out Action? call))
            {
                runningCalls.Enqueue(call);
            }
        }

        while (runningCalls.TryDequeue(out Action? call))
        {
            RunSafely(Root, call);
        }
    }

    /// <summary>Something has come that has not started yet.</summary>
    internal bool HasNewComponents { get; set; }

    // What has come since the updates, such as another screen, is drawn in this frame already.
    private void StartNewComponents()
    {
        const int Most = 5; // what starts can bring others
        for (int i = 0; i < Most && HasNewComponents; i++)
        {
            Update(0, onlyNewComponents: true);
        }
    }

    private void Update(double seconds, bool onlyNewComponents = false)
    {
        HasNewComponents = false;
        updatingComponents.Clear();
        Root.CollectUpdatingComponents(updatingComponents);
        if (onlyNewComponents)
        {
            updatingComponents.RemoveAll(static component => component.Started);
        }

        foreach (Component component in updatingComponents)
        {
            if (component.IsActive)
            {
                component.RunFrame(seconds);
            }
        }
    }

    internal void DestroyLater(Node node, double seconds) => nodesToDestroy.Add((node, Now + seconds));

    private void DestroyDueNodes()
    {
        for (int i = 0; i < nodesToDestroy.Count; i++)
        {
            if (nodesToDestroy[i].Time <= Now + 1e-9)
            {
                nodesToDestroy[i].Node.Destroy();
                nodesToDestroy.RemoveAt(i--);
            }
        }
    }

    internal void QueueArrange(Node node)
    {
        if (!node.ArrangePending)
        {
            node.ArrangePending = true;
            nodesToArrange.Add(node);
        }
    }

    private void ArrangeQueuedNodes()
    {
        // An inner row can change the size of an outer one, which is added to the list again.
        for (int i = 0; i < nodesToArrange.Count && i < 100_000; i++)
        {
            Node node = nodesToArrange[i];
            if (node.IsLive)
            {
                node.ArrangeNow();
            }

            node.ArrangePending = false;
        }

        nodesToArrange.Clear();
    }

    // ---- errors

    /// <summary>Runs a call; an error is logged with the node's path and ends only the call.</summary>
    public void RunSafely(Node node, Action call)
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

    internal void Report(Node node, Exception exception) => Log.Error($"{node.Path}: {exception.Message}", exception);

    // ---- the picture

    /// <summary>Draws the scene; the canvas of the game fills the given number of pixels across.</summary>
    /// <param name="canvas">Holds nothing else.</param>
    /// <param name="pixelsPerUnit">The size.</param>
    /// <param name="kept">Takes what <see cref="DrawChanges"/> has kept, so that no pixel differs from it.</param>
    public void Draw(SKCanvas canvas, float pixelsPerUnit, bool kept = false)
    {
        lastDrawnFrame = FrameNumber;
        renderer.DrawAll(canvas, pixelsPerUnit, kept);
    }

    /// <summary>
    /// Draws only what has changed since the last call with the same surface, and returns where. Nobody else draws on it.
    /// </summary>
    public IReadOnlyList<SKRectI> DrawChanges(SKSurface surface, float pixelsPerUnit, SKPoint topLeft = default)
    {
        lastDrawnFrame = lastWindowFrame = FrameNumber;
        return renderer.DrawChanges(surface, pixelsPerUnit, topLeft);
    }

    /// <summary>What the player sees right now, as a picture to keep; none while nobody looks.</summary>
    public SKImage? TakeScreenshot()
    {
        if (FrameNumber - lastDrawnFrame > 1)
        {
            return null;
        }

        if (FrameNumber - lastWindowFrame <= 1)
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
    public int? RandomSeed { get; init; }
    public Log? Log { get; init; }

    /// <summary>Preferences, secrets and downloads lie here; none keeps them in memory.</summary>
    public string? DataFolder { get; init; }

    /// <summary>The key to the secrets lies here, apart from them; none forgets them at the end.</summary>
    public string? EncryptionKeyFolder { get; init; }

    /// <summary>The colour behind everything, seen beside the picture.</summary>
    public SKColor BackgroundColour { get; init; } = SKColors.Black;

    public string AssetFolder { get; init; } = Path.Combine(AppContext.BaseDirectory, "assets");

    /// <summary>Pictures are made on the calling thread when they are first drawn, so that a test sees them at once.</summary>
    public bool RenderPicturesSynchronously { get; set; }
}
