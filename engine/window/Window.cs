using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>A native window that shows the scene of a host and passes the player's input to it.</summary>
public sealed unsafe class Window : IDisposable
{
    private readonly Host host;
    private readonly WindowOptions options;
    private readonly SDL_Window* window;
    private readonly IWindowSurface surface;
    private readonly WindowPointers pointers;
    private readonly KeyboardTextInput textInput;
    private SoundDevice? soundDevice;
    private bool isClosing, hasFittedToDisplay;

    // True if the system may have discarded the window's content, so that the whole content must be shown again.
    private bool needsFullUpdate;

    private readonly GCHandle selfHandle;
    private long lastFrameTime;

    // When SDL began to poll for events; 0 when it is not polling.
    private long pollStartTime;

    public Window(Host host, WindowOptions options)
    {
        this.host = host;
        this.options = options;
        surface = WindowOpener.Open(options, out window);
        pointers = new(host.Input, window);
        textInput = new(host.Input, window);
        hasFittedToDisplay = !options.FullScreen;
        if (hasFittedToDisplay)
        {
            WindowOpener.FitToDisplay(window, options);
        }

        if (options.Icon is { } icon)
        {
            // Loaded on another thread, so that the icon does not delay the first frame.
            _ = Task.Run(() =>
            {
                ArtLibrary.Artwork? art = host.Pictures.Art.Load(icon);
                host.Post(() => WindowOpener.SetIcon(window, art));
            });
        }

        selfHandle = GCHandle.Alloc(this);
        SDL_AddEventWatch(&OnEvent, GCHandle.ToIntPtr(selfHandle));
        host.Input.Clipboard = new WindowClipboard();
        host.Add<Browser>(new SystemBrowser(host.Log));
        soundDevice = options.Sound ? SoundDevice.Open(host) : null;
        string missingSound = options.Sound ? $"no sound: {SDL_GetError()}" : "sound switched off";
        host.Log.Info($"Window opened: {surface.Name}{(soundDevice == null ? ", " + missingSound : "")}.");
    }

    /// <summary>Shows an error in a message box, since a player usually starts the program without a console.</summary>
    public static void ShowError(string text) => SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, "Korval", text, null);

    /// <summary>Runs the game until the window is closed.</summary>
    public void Run()
    {
        long startTime = Stopwatch.GetTimestamp();
        lastFrameTime = startTime;
        while (!isClosing)
        {
            ReadEvents();
            RunFrame();
            double secondsSinceStart = Stopwatch.GetElapsedTime(startTime).TotalSeconds;
            if (options.PictureFile != null && secondsSinceStart >= options.PictureAfter && host.Pictures.PendingCount == 0)
            {
                surface.SavePng(options.PictureFile);
                isClosing = true;
            }

            WaitForNextFrame(lastFrameTime);
        }
    }

    private void RunFrame()
    {
        host.IsWindowMinimised = SDL_GetWindowFlags(window).HasFlag(SDL_WindowFlags.SDL_WINDOW_MINIMIZED);
        host.Input.DragThreshold = Input.DefaultDragThreshold * SDL_GetWindowDisplayScale(window);
        lastFrameTime = Stopwatch.GetTimestamp();
        host.RunFrame();
        textInput.HandleFocusChange(); // before more events are read: the next character can already belong to another field
        if (!host.IsWindowMinimised)
        {
            DrawFrame();
        }
    }

    private bool PollEvent(SDL_Event* e)
    {
        pollStartTime = Stopwatch.GetTimestamp();
        bool hasEvent = SDL_PollEvent(e);
        pollStartTime = 0;
        return hasEvent;
    }

    // While the player drags the window's frame, SDL_PollEvent does not return on Windows and macOS. The system only requests
    // redraws, and this handler uses them to run frames, so that the game continues.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool OnEvent(nint data, SDL_Event* e)
    {
        const double MinBlockedSeconds = 0.01;
        if ((SDL_EventType)e->type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED
            && GCHandle.FromIntPtr(data).Target is Window { pollStartTime: > 0 } window
            && Stopwatch.GetElapsedTime(window.pollStartTime).TotalSeconds >= MinBlockedSeconds)
        {
            window.pollStartTime = 0;
            window.needsFullUpdate = true;
            window.RunFrame();
            window.pollStartTime = Stopwatch.GetTimestamp();
        }

        return true;
    }

    /// <summary>Closes the window without asking the player. Used when the system or the terminal ends the program.</summary>
    public void Close() => isClosing = true;

    /// <summary>Called when the player closes the window. The argument is the action that really closes it.</summary>
    public Action<Action> CloseRequested { get; set; } = static close => close();

    // Limits the frame rate. The display does not do this on a virtual screen, or when a frame had nothing to draw.
    private void WaitForNextFrame(long frameStart)
    {
        SDL_DisplayMode* mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window));
        double rate = 60;
        if (options.FrameRate > 0)
        {
            rate = options.FrameRate;
        }
        else if (mode != null && mode->refresh_rate >= 24)
        {
            rate = Math.Min(mode->refresh_rate, 360);
        }

        double remainingSeconds = 1 / rate - Stopwatch.GetElapsedTime(frameStart).TotalSeconds;
        if (remainingSeconds > 0.001)
        {
            SDL_DelayNS((ulong)((remainingSeconds - 0.0005) * 1e9));
        }
    }

    private void DrawFrame()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(window, &width, &height);
        width = Math.Max(1, width); // a surface needs at least one pixel
        height = Math.Max(1, height);
        (float scale, SKPoint corner) = FitCanvas(width, height);
        IReadOnlyList<SKRectI> changedAreas = host.DrawChanges(surface.GetSurface(width, height), scale, corner);
        if (needsFullUpdate)
        {
            needsFullUpdate = false;
            changedAreas = [new(0, 0, width, height)];
        }

        if (changedAreas.Count > 0)
        {
            surface.Show(changedAreas);
        }
    }

    /// <summary>Returns the scale and position at which the whole canvas fits into a window, centred.</summary>
    public static (float Scale, SKPoint TopLeft) FitCanvas(float width, float height)
    {
        float scale = Math.Max(0.01f, Math.Min(width / Host.CanvasWidth, height / Host.CanvasHeight));
        return (scale, new((width - Host.CanvasWidth * scale) / 2, (height - Host.CanvasHeight * scale) / 2));
    }

    private void ReadEvents()
    {
        SDL_Event e;
        while (PollEvent(&e))
        {
            switch ((SDL_EventType)e.type)
            {
                case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                    CloseRequested(Close);
                    if (!isClosing && host.IsWindowMinimised)
                    {
                        SDL_RestoreWindow(window); // CloseRequested may have opened a dialog that the player must see
                    }

                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                    needsFullUpdate = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN when !hasFittedToDisplay:
                    hasFittedToDisplay = true; // the window was opened in full screen and has never had a size
                    WindowOpener.FitToDisplay(window, options);
                    break;
                case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED when options.Sound && !e.adevice.recording:
                    soundDevice ??= SoundDevice.Open(host); // for example, the first headphones of a computer without loudspeakers
                    break;
                case SDL_EventType.SDL_EVENT_KEY_DOWN when IsFullScreenKey(e.key):
                    SDL_SetWindowFullscreen(window, !IsFullScreen);
                    break;
                default:
                    pointers.HandleEvent(e);
                    textInput.HandleEvent(e);
                    break;
            }
        }

        textInput.PressDelayedKeys();
    }

    private bool IsFullScreen => SDL_GetWindowFlags(window).HasFlag(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN);

    // Escape leaves full screen before it leaves a game, but only after all windows in the game are closed.
    private bool IsFullScreenKey(SDL_KeyboardEvent e) => !e.repeat && e.key switch
    {
        SDL_Keycode.SDLK_F11 => true,
        SDL_Keycode.SDLK_RETURN => e.mod.HasFlag(SDL_Keymod.SDL_KMOD_LALT),
        SDL_Keycode.SDLK_ESCAPE => IsFullScreen && host.Panes.LatestClosablePane == null,
        _ => false,
    };

    public void Dispose()
    {
        SDL_RemoveEventWatch(&OnEvent, GCHandle.ToIntPtr(selfHandle));
        selfHandle.Free();
        soundDevice?.Dispose();
        surface.Dispose();
        SDL_DestroyWindow(window);
        SDL_Quit();
    }
}
