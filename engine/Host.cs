using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// A running game, with one scene tree, one clock and one main thread. A frame processes, in this order: input, posted calls
/// (such as server messages), routines, updates from parent to child, tweens and layout. The scene can then be drawn.
/// </summary>
public sealed class Host : IDisposable
{
    public const float CanvasWidth = 1706, CanvasHeight = 960;

    // After a long frame, Now and all tweens advance by the whole duration. Only OnUpdate receives at most MaxUpdateSeconds, so that
    // what it moves does not jump. A frame of more than MinSuspensionSeconds means that the computer was suspended: see Resumed.
    private const double MaxUpdateSeconds = 0.1, MinSuspensionSeconds = 10;
    private readonly Queue<Action> postedCalls = [];
    private readonly Queue<Action> callsToRun = [];
    private readonly List<Component> componentsToUpdate = [];
    private readonly List<(Node Node, double DestroyTime)> nodesToDestroy = [];
    private readonly List<Node> nodesToArrange = [];
    private readonly Dictionary<Type, object> services = [];
    private readonly Renderer renderer;

    // The numbers of the last frame drawn on any canvas, and of the last frame drawn in the window.
    private long lastDrawnFrameNumber = -2, lastWindowFrameNumber = -2;
    private (long Timestamp, DateTimeOffset UtcTime)? lastFrameTime;

    // Without this call, Skia assumes a very old processor and draws at half the speed.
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
        Panes = Input.Panes;
        Scenes = new(this);
        renderer = new(this);
        Add(new Downloader());
        Root = new("root") { AnchorMin = Vector2.Zero, AnchorMax = Vector2.Zero, Size = new(CanvasWidth, CanvasHeight) };
        Root.AttachToHost(this);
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

    /// <summary>Seconds since the start, without the time for which the computer was suspended.</summary>
    public double Now { get; private set; }

    public long FrameNumber { get; private set; }

    /// <summary>Whether the program's window is minimised. The music pauses meanwhile.</summary>
    public bool IsWindowMinimised
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                Sounds.Mixer.IsMusicPaused = value; // only set on a change, because other code also pauses the music
            }
        }
    }

    public DateTimeOffset LocalTime => Options.Clock.GetLocalNow();

    /// <summary>
    /// Raised when the computer or the program was suspended and runs again. The argument is the length of the suspension in seconds,
    /// which <see cref="Now"/> does not include. The game on the server may have gone on meanwhile, so each screen must request its
    /// current state from the server.
    /// </summary>
    public Signal<double> Resumed { get; } = new();

    /// <summary>
    /// The number of routines, subscriptions and other items that a <see cref="Lifetime"/> owns. Tests use it to find leaks.
    /// </summary>
    public int OwnedObjectCount { get; internal set; }

    /// <summary><see cref="OwnedObjectCount"/> plus the number of running tweens.</summary>
    public int OwnedObjectAndTweenCount => OwnedObjectCount + Tweens.Count;

    // ---- services

    /// <summary>Registers a service, which components can then get by its type. A host has one service of each type.</summary>
    public T Add<T>(T service) where T : class
    {
        services[typeof(T)] = service;
        return service;
    }

    public T Get<T>() where T : class =>
        TryGet<T>() ?? throw new InvalidOperationException($"No {typeof(T).Name} has been added to this host.");

    public T? TryGet<T>() where T : class => services.GetValueOrDefault(typeof(T)) as T;

    // ---- one frame

    /// <summary>Queues an action, which the main thread runs in this or the next frame. Can be called on any thread.</summary>
    public void Post(Action call)
    {
        lock (postedCalls)
        {
            postedCalls.Enqueue(call);
        }
    }

    /// <summary>Runs a frame. Its duration is the time since the previous frame.</summary>
    public void RunFrame()
    {
        (long Timestamp, DateTimeOffset UtcTime) now = (Options.Clock.GetTimestamp(), Options.Clock.GetUtcNow());
        (long Timestamp, DateTimeOffset UtcTime) previous = lastFrameTime ?? now;
        lastFrameTime = now;
        double monotonicSeconds = Options.Clock.GetElapsedTime(previous.Timestamp, now.Timestamp).TotalSeconds;
        double wallClockSeconds = (now.UtcTime - previous.UtcTime).TotalSeconds;

        // Some systems stop the monotonic clock while the computer is suspended.
        bool hasMonotonicClockStopped = wallClockSeconds > monotonicSeconds + MinSuspensionSeconds;
        RunFrame(hasMonotonicClockStopped ? wallClockSeconds : monotonicSeconds);
    }

    public void RunFrame(double seconds)
    {
        FrameNumber++;
        if (seconds > MinSuspensionSeconds)
        {
            double suspendedSeconds = seconds;
            Now += MaxUpdateSeconds;
            RunSafely(Root, () => Resumed.Raise(suspendedSeconds));
        }
        else
        {
            Now += seconds;
        }

        Input.ProcessQueuedInputs();
        RunPostedCalls();
        Routines.RunDueSteps();
        UpdateComponents(Math.Min(seconds, MaxUpdateSeconds));
        Tweens.UpdateAll();
        ArrangeQueuedNodes();
        Scenes.LoadRequestedScene();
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
                callsToRun.Enqueue(call);
            }
        }

        while (callsToRun.TryDequeue(out Action? call))
        {
            RunSafely(Root, call);
        }
    }

    /// <summary>Whether there are components that have been added but not started.</summary>
    internal bool HasNewComponents { get; set; }

    // Starts components that were added after this frame's updates, such as those of a new screen. They must start before they are drawn.
    private void StartNewComponents()
    {
        const int MaxPasses = 5; // a component that starts can add further components
        for (int i = 0; i < MaxPasses && HasNewComponents; i++)
        {
            UpdateComponents(0, onlyNewComponents: true);
        }
    }

    private void UpdateComponents(double seconds, bool onlyNewComponents = false)
    {
        HasNewComponents = false;
        componentsToUpdate.Clear();
        Root.CollectComponentsToUpdate(componentsToUpdate);
        if (onlyNewComponents)
        {
            componentsToUpdate.RemoveAll(static component => component.HasStarted);
        }

        foreach (Component component in componentsToUpdate)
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
            if (nodesToDestroy[i].DestroyTime <= Now + 1e-9)
            {
                nodesToDestroy[i].Node.Destroy();
                nodesToDestroy.RemoveAt(i--);
            }
        }
    }

    internal void QueueLayout(Node node) => nodesToArrange.Add(node);

    private void ArrangeQueuedNodes()
    {
        // Arranging an inner layout can change the size of the layout around it, which is then added to this list again.
        for (int i = 0; i < nodesToArrange.Count && i < 100_000; i++)
        {
            nodesToArrange[i].RunScheduledLayout();
        }

        nodesToArrange.Clear();
    }

    // ---- errors

    /// <summary>Runs a call. An exception is logged with the node's path and ends only this call.</summary>
    public void RunSafely(Node node, Action call)
    {
        try
        {
            call();
        }
        catch (Exception fault)
        {
            ReportError(node, fault);
        }
    }

    internal void ReportError(Node node, Exception exception) => Log.Error($"{node.Path}: {exception.Message}", exception);

    // ---- drawing

    /// <summary>Draws the whole scene.</summary>
    /// <param name="canvas">The canvas to draw on. It must be empty.</param>
    /// <param name="windowScale">The scale. With 1, the scene is 1706 × 960 pixels large.</param>
    /// <param name="useCachedDrawings">
    /// Whether to use the pixels that <see cref="DrawChanges"/> has cached. The result then equals the window, except for rounding errors.
    /// </param>
    public void Draw(SKCanvas canvas, float windowScale, bool useCachedDrawings = false)
    {
        lastDrawnFrameNumber = FrameNumber;
        renderer.DrawAll(canvas, windowScale, useCachedDrawings);
    }

    /// <summary>
    /// Draws what has changed since the last call with the same surface, and returns the changed areas. The surface must not be used for
    /// any other drawing.
    /// </summary>
    public IReadOnlyList<SKRectI> DrawChanges(SKSurface surface, float windowScale, SKPoint topLeft = default)
    {
        lastDrawnFrameNumber = lastWindowFrameNumber = FrameNumber;
        return renderer.DrawChanges(surface, windowScale, topLeft);
    }

    /// <summary>Returns a picture of what the player sees, or null if the scene has not been drawn recently.</summary>
    public SKImage? TakeScreenshot()
    {
        if (FrameNumber - lastDrawnFrameNumber > 1)
        {
            return null;
        }

        if (FrameNumber - lastWindowFrameNumber <= 1)
        {
            return renderer.CopyWindow();
        }

        float windowScale = Pictures.WindowScale;
        int width = (int)MathF.Ceiling(CanvasWidth * windowScale);
        int height = (int)MathF.Ceiling(CanvasHeight * windowScale);
        SKImageInfo size = new(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque);
        using SKSurface surface = SKSurface.Create(size);
        renderer.DrawAll(surface.Canvas, windowScale);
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

    /// <summary>The folder for preferences, secrets and downloads. If null, nothing is saved.</summary>
    public string? DataFolder { get; init; }

    /// <summary>The folder for the encryption key, separate from the secrets. If null, secrets are lost when the program ends.</summary>
    public string? EncryptionKeyFolder { get; init; }

    /// <summary>The colour behind the scene. It is visible at the edges if the window has another aspect ratio than the canvas.</summary>
    public SKColor BackgroundColour { get; init; } = SKColors.Black;

    public string AssetFolder { get; init; } = Path.Combine(AppContext.BaseDirectory, "assets");

    /// <summary>Whether pictures are rendered immediately on the calling thread when they are first drawn. Tests need this.</summary>
    public bool RenderPicturesSynchronously { get; set; }
}
