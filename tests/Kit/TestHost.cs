using System.Collections.Concurrent;
using System.Numerics;
using System.Runtime.ExceptionServices;
using Korval.Engine;
using Korval.Look;
using Korval.Net;
using SkiaSharp;

namespace Korval.Kit;

/// <summary>
/// Runs the engine in a test: on the calling thread, without a window and in simulated time. Each run gives the same results.
/// If the client logs an error or receives an invalid message, the next frame or drawing throws an exception.
/// </summary>
public sealed class TestHost : IDisposable
{
    public const double FrameSeconds = 1.0 / 60;
    private readonly ConcurrentQueue<Exception> errors = [];
    private double pendingSeconds;

    public TestHost(HostOptions? options = null)
    {
        Log = options?.Log ?? new Log { MinLevel = LogLevel.Debug };
        WatchLog(Log);
        Engine = new((options ?? new()) with { Log = Log, RandomSeed = options?.RandomSeed ?? 1, RenderPicturesSynchronously = true, BackgroundColour = Palette.Ink });
        Engine.Add(new Browser());
        Engine.Add<Downloader>(new TestDownloader(this));
    }

    public Host Engine { get; }
    public Log Log { get; }

    public List<LogLine> LogLines { get; } = [];
    public Node Root => Engine.Root;
    public double Now => Engine.Now;

    /// <summary>Number of tweens, routines, subscriptions and other owned objects that still exist.</summary>
    public int OwnedObjectAndTweenCount => Engine.OwnedObjectAndTweenCount;

    /// <summary>Returns the content at a web address, or null if the page does not exist.</summary>
    public Func<string, byte[]?> GetWebPage { get; set; } = static _ => null;

    private sealed class TestDownloader(TestHost host) : Downloader
    {
        public override Download Get(string address, double? timeoutSeconds = 20, long maxBytes = 64 << 20, string? file = null, long minBytes = 0) => Download.FromResponse(host.GetWebPage(address), file);
    }

    /// <summary>Whether logged errors are thrown as exceptions. If false, they are only collected in <see cref="Errors"/>.</summary>
    public bool ThrowsErrors { get; set; } = true;
    public IReadOnlyCollection<Exception> Errors => errors;

    /// <summary>Whether the test sends invalid messages to the client on purpose. If false, each invalid message is an error.</summary>
    public bool AllowsInvalidFrames { get; set; }

    /// <summary>Whether a log line reports an error or an invalid message.</summary>
    public static bool IsError(LogLine line) => line.Level == LogLevel.Error || line.Exception is InvalidFrameException;

    /// <summary>Also treats errors in another log as errors of this host, for example in the log of a server on the same thread.</summary>
    public void WatchLog(Log log) => log.LineWritten += OnLineWritten;

    private void OnLineWritten(LogLine line)
    {
        LogLines.Add(line);
        if (AllowsInvalidFrames && line.Exception is InvalidFrameException)
        {
            return;
        }

        if (line.Level >= LogLevel.Warning)
        {
            Console.Error.WriteLine($"{line.Level}: {line.Text}");
        }

        if (IsError(line))
        {
            errors.Enqueue(line.Exception ?? new InvalidOperationException(line.Text));
        }
    }

    /// <summary>Called before each frame with the frame's duration in seconds. A practice server that shares the clock is advanced here.</summary>
    public event Action<double>? FrameStarting;

    /// <summary>Adds a node to the scene and runs one frame.</summary>
    public Node Show(Node node)
    {
        Root.Add(node);
        RunFrame();
        return node;
    }

    public void RunFrame()
    {
        FrameStarting?.Invoke(FrameSeconds);
        Engine.RunFrame(FrameSeconds);
        ThrowFirstError();
    }

    private void ThrowFirstError()
    {
        if (ThrowsErrors && errors.TryDequeue(out Exception? error))
        {
            errors.Clear();
            ExceptionDispatchInfo.Throw(error);
        }
    }

    /// <summary>Runs as many frames of 1/60 s as fit into the given time. The next call adds the time that remains.</summary>
    public void Advance(double seconds)
    {
        pendingSeconds += seconds;
        while (pendingSeconds >= FrameSeconds - 1e-9)
        {
            pendingSeconds -= FrameSeconds;
            RunFrame();
        }
    }

    /// <summary>Runs frames until a condition is true. Throws if that takes longer than the given number of simulated seconds.</summary>
    public void AdvanceUntil(Func<bool> condition, double maxSeconds = 10, string conditionDescription = "the condition")
    {
        double endTime = Now + maxSeconds;
        while (!condition())
        {
            if (Now >= endTime)
            {
                throw new TimeoutException($"After {maxSeconds} s, the test is still waiting for {conditionDescription}.");
            }

            RunFrame();
        }
    }

    public Node Find(string path) => Root.Find(path) ?? throw new InvalidOperationException($"There is no node '{path}'.");

    /// <summary>Clicks the centre of a node. Throws if another node covers it.</summary>
    public void Click(string path) => Click(Find(path));

    public void Click(Node node)
    {
        Engine.RunFrame(0); // new nodes need a layout before they can be clicked
        if (!Engine.Input.IsReachable(node))
        {
            Node? topNode = Engine.Input.FindNodeAt(GetCentre(node));
            string reason = topNode == null ? "it does not accept clicks or is hidden" : $"'{topNode.Path}' covers it";
            throw new InvalidOperationException($"'{node.Path}' cannot be clicked: {reason}.");
        }

        ClickAt(GetCentre(node));
    }

    public void ClickAt(Vector2 point)
    {
        Engine.Input.Move(point);
        Engine.Input.Press(point);
        RunFrame();
        Engine.Input.Release(point);
        RunFrame();
    }

    /// <summary>Drags the pointer from one point of the canvas to another in the given number of steps. The y axis points upwards.</summary>
    public void Drag(Vector2 from, Vector2 to, int steps = 6, bool release = true, int pointer = Pointer.MouseId)
    {
        Engine.Input.Press(from, pointer);
        RunFrame();
        for (int i = 1; i <= steps; i++)
        {
            Engine.Input.Move(Vector2.Lerp(from, to, (float)i / steps), pointer);
            RunFrame();
        }

        if (release)
        {
            Engine.Input.Release(to, pointer);
            RunFrame();
        }
    }

    public static Vector2 GetCentre(Node node) => node.ToCanvasPoint(node.Size / 2);

    /// <summary>Clicks a text field and replaces its text.</summary>
    public void EnterText(string path, string text)
    {
        Click(path);
        PressKey(Key.A, KeyModifiers.Control);
        Engine.Input.TypeText(text);
        RunFrame();
    }

    public void PressKey(Key key, KeyModifiers modifiers = KeyModifiers.None)
    {
        Engine.Input.PressKey(key, modifiers);
        RunFrame();
    }

    /// <summary>Draws the screen as the player would see it. At scale 1, one pixel is one unit of the canvas.</summary>
    public SKBitmap Draw(float scale = 1)
    {
        SKBitmap bitmap = new((int)(Host.CanvasWidth * scale), (int)(Host.CanvasHeight * scale));
        using SKCanvas canvas = new(bitmap);
        canvas.Clear(SKColors.Black);
        Engine.Draw(canvas, scale);
        ThrowFirstError();
        return bitmap;
    }

    public void Dispose() => Engine.Dispose();
}
