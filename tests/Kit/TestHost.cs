using System.Collections.Concurrent;
using System.Numerics;
using System.Runtime.ExceptionServices;
using Korval.Engine;
using Korval.Look;
using Korval.Net;
using SkiaSharp;

namespace Korval.Kit;

/// <summary>
/// A host on the calling thread: no window, no sleeping, always the same. What the program notices about itself is thrown
/// from the call that stepped the frame: an error in a handler or routine, and whatever else the log tells as an error, such
/// as a picture that is not there; and a frame that its reader does not understand.
/// </summary>
public sealed class TestHost : IDisposable
{
    public const double FrameTime = 1.0 / 60;
    private readonly ConcurrentQueue<Exception> faults = [];
    private double owed;

    public TestHost(HostOptions? options = null)
    {
        Log = options?.Log ?? new Log { MinLevel = LogLevel.Debug };
        Hear(Log);
        Engine = new((options ?? new()) with { Log = Log, RandomSeed = options?.RandomSeed ?? 1, RenderPicturesSynchronously = true, BackgroundColour = Palette.Ink });
        Engine.Add(new Browser());
        Engine.Add<Downloader>(new Pages(this));
    }

    public Host Engine { get; }
    public Log Log { get; }

    /// <summary>All that was logged.</summary>
    public List<LogLine> Lines { get; } = [];
    public Node Root => Engine.Root;
    public double Now => Engine.Now;

    /// <summary>Live tweens, routines, subscriptions and owned things.</summary>
    public int StillHeld => Engine.ActiveItemCount;

    /// <summary>What the web answers to an address; nothing means that the page is not there.</summary>
    public Func<string, byte[]?> WebPage { get; set; } = static _ => null;

    private sealed class Pages(TestHost host) : Downloader
    {
        public override Download Get(string address, double timeoutSeconds = 20, long maxBytes = 64 << 20, string? file = null, long minBytes = 0) => new(host.WebPage(address), file);
    }

    /// <summary>False keeps errors in <see cref="Faults"/> instead of throwing them.</summary>
    public bool Throws { get; set; } = true;
    public IReadOnlyCollection<Exception> Faults => faults;

    /// <summary>Frames are spoiled on purpose: that one is dropped is no fault.</summary>
    public bool OddFrames { get; set; }

    /// <summary>The program has noticed something about itself that should not be.</summary>
    public static bool IsFault(LogLine line) => line.Level == LogLevel.Error || line.Exception is InvalidFrameException;

    /// <summary>What a server on the same thread notices about itself counts as well.</summary>
    public void Hear(Log log) => log.LineWritten += Read;

    private void Read(LogLine line)
    {
        Lines.Add(line);
        if (OddFrames && line.Exception is InvalidFrameException)
        {
            return;
        }

        if (line.Level >= LogLevel.Warning)
        {
            Console.Error.WriteLine($"{line.Level}: {line.Text}");
        }

        if (IsFault(line))
        {
            faults.Enqueue(line.Exception ?? new InvalidOperationException(line.Text));
        }
    }

    /// <summary>Told of the seconds of each frame before it runs: a server that shares the clock listens here.</summary>
    public event Action<double>? FrameBegins;

    /// <summary>Adds a node to the scene and runs its first frame.</summary>
    public Node Show(Node node)
    {
        Root.Add(node);
        Frame();
        return node;
    }

    public void Frame()
    {
        FrameBegins?.Invoke(FrameTime);
        Engine.Step(FrameTime);
        ThrowFault();
    }

    private void ThrowFault()
    {
        if (Throws && faults.TryDequeue(out Exception? first))
        {
            faults.Clear();
            ExceptionDispatchInfo.Throw(first);
        }
    }

    /// <summary>Whole frames of exactly 1/60 s; what is left over counts next time.</summary>
    public void Advance(double seconds)
    {
        owed += seconds;
        while (owed >= FrameTime - 1e-9)
        {
            owed -= FrameTime;
            Frame();
        }
    }

    /// <summary>Advances until something holds; fails when it does not in so many game seconds.</summary>
    public void Until(Func<bool> condition, double limit = 10, string what = "the condition")
    {
        double end = Now + limit;
        while (!condition())
        {
            if (Now >= end)
            {
                throw new TimeoutException($"After {limit} s {what} does not hold.");
            }

            Frame();
        }
    }

    public Node Find(string path) => Root.Find(path) ?? throw new InvalidOperationException($"There is no '{path}'.");

    /// <summary>Presses the middle of a node as a player does. Fails when something covers it.</summary>
    public void Click(string path) => Click(Find(path));

    public void Click(Node node)
    {
        Engine.Step(0); // what has just been built is laid out first
        if (!Engine.Input.CanReach(node))
        {
            Node? over = Engine.Input.NodeAt(MiddleOf(node));
            throw new InvalidOperationException($"'{node.Path}' cannot be pressed: {(over == null ? "it takes no press or is hidden" : $"'{over.Path}' lies there")}.");
        }

        ClickAt(MiddleOf(node));
    }

    public void ClickAt(Vector2 at)
    {
        Engine.Input.Move(at);
        Engine.Input.Press(at);
        Frame();
        Engine.Input.Release(at);
        Frame();
    }

    /// <summary>Drags from one point of the canvas to another (y upward) in so many steps.</summary>
    public void Drag(Vector2 from, Vector2 to, int steps = 6, bool release = true, int pointer = Pointer.MouseId)
    {
        Engine.Input.Press(from, pointer);
        Frame();
        for (int i = 1; i <= steps; i++)
        {
            Engine.Input.Move(Vector2.Lerp(from, to, (float)i / steps), pointer);
            Frame();
        }

        if (release)
        {
            Engine.Input.Release(to, pointer);
            Frame();
        }
    }

    public static Vector2 MiddleOf(Node node) => node.ToCanvasPoint(node.Size / 2);

    /// <summary>Clicks into a field, empties it and types.</summary>
    public void Type(string path, string text)
    {
        Click(path);
        PressKey(Key.A, KeyModifiers.Control);
        Engine.Input.Type(text);
        Frame();
    }

    public void PressKey(Key key, KeyModifiers with = KeyModifiers.None)
    {
        Engine.Input.PressKey(key, with);
        Frame();
    }

    /// <summary>What the player would see, a pixel for a unit.</summary>
    public SKBitmap Draw(float scale = 1)
    {
        SKBitmap bitmap = new((int)(Host.CanvasWidth * scale), (int)(Host.CanvasHeight * scale));
        using SKCanvas canvas = new(bitmap);
        canvas.Clear(SKColors.Black);
        Engine.Draw(canvas, scale);
        ThrowFault();
        return bitmap;
    }

    public void Dispose() => Engine.Dispose();
}
