using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

public sealed record WindowOptions
{
    public const int MinWidth = 640, MinHeight = 360, MaxSideLength = 16384;

    public string Title { get; init; } = "Korval";
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;
    public bool FullScreen { get; init; }

    /// <summary>True draws in memory, false uses OpenGL even if its driver is slow, and null selects the faster one.</summary>
    public bool? Software { get; init; }
    public bool Sound { get; init; } = true;
    public string? Icon { get; init; }

    /// <summary>The maximum number of frames per second; 0 uses the refresh rate of the display.</summary>
    public int FrameRate { get; init; }

    /// <summary>Saves a picture of the window to this file after <see cref="PictureAfter"/> seconds, and then closes the window.</summary>
    public string? PictureFile { get; init; }
    public double PictureAfter { get; init; } = 3;
}

/// <summary>Thrown if no window can be opened. The message tells the player why.</summary>
public sealed class NoWindowException(string message) : Exception(message);

/// <summary>A native window that shows the scene of a host and passes the player's input to it.</summary>
public sealed unsafe class Window : IDisposable
{
    private readonly Host host;
    private readonly WindowOptions options;
    private readonly SDL_Window* window;
    private readonly IWindowSurface surface;
    private readonly Dictionary<long, int> pointerIdsByFinger = [];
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
        SDL_SetHint(SDL_HINT_APP_NAME, "Korval"u8);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0"u8); // SDL already reports a pen as a mouse: reporting it as a finger too would click twice
        SDL_SetHint("SDL_VIDEO_X11_XINPUT2"u8, "0"u8); // with XInput2, some window managers report a short click twice
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8); // SDL would report a signal such as Ctrl+C as if the player had closed the window
        SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0"u8); // otherwise SDL reports the closing of the window twice
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8); // otherwise the display would never turn off while the game is open
        KeyboardTextInput.ConfigureInputMethod();
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            throw new NoWindowException($"Korval needs a display and found none ({SDL_GetError()}).");
        }

        bool prefersMemorySurface = options.Software ?? !OpenGlSurface.MayHaveGpu;
        bool allowSlowDriver = options.Software == false;
        if ((prefersMemorySurface || !TryOpen(options, openGl: true, allowSlowDriver, out window, out IWindowSurface? openedSurface))
            && !TryOpen(options, openGl: false, allowSlowDriver: false, out window, out openedSurface)
            && !TryOpen(options, openGl: true, allowSlowDriver: true, out window, out openedSurface))
        {
            throw new NoWindowException($"Korval cannot open a window ({SDL_GetError()}).");
        }

        surface = openedSurface;
        textInput = new(host, window);
        if (!options.FullScreen)
        {
            FitToDisplay();
        }

        if (options.Icon is { } icon)
        {
            // Loaded on another thread, so that the icon does not delay the first frame.
            _ = Task.Run(() =>
            {
                ArtLibrary.Artwork? art = host.Pictures.Art.Load(icon);
                host.Post(() => SetIcon(art));
            });
        }

        selfHandle = GCHandle.Alloc(this);
        SDL_AddEventWatch(&OnEvent, GCHandle.ToIntPtr(selfHandle));
        host.Input.Clipboard = new WindowClipboard();
        host.Add<Browser>(new SystemBrowser(host.Log));
        soundDevice = options.Sound ? SoundDevice.Open(host) : null;
        host.Log.Info($"Window opened: {surface.Name}{(soundDevice == null ? ", no sound device" : "")}.");
    }

    /// <summary>Shows an error in a message box, since a player usually starts the program without a console.</summary>
    public static void ShowError(string text) => SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, "Korval", text, null);

    private static bool TryOpen(
        WindowOptions options, bool openGl, bool allowSlowDriver, out SDL_Window* window, [NotNullWhen(true)] out IWindowSurface? surface)
    {
        SDL_WindowFlags flags = SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY
            | (openGl ? SDL_WindowFlags.SDL_WINDOW_OPENGL : 0) | (options.FullScreen ? SDL_WindowFlags.SDL_WINDOW_FULLSCREEN : 0);
        if (openGl)
        {
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DOUBLEBUFFER, 1);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        }

        surface = null;
        window = SDL_CreateWindow(options.Title, options.Width, options.Height, flags);
        if (window == null)
        {
            return false;
        }

        surface = openGl ? OpenGlSurface.Create(window, allowSlowDriver) : MemorySurface.Create(window);
        if (surface == null)
        {
            SDL_DestroyWindow(window);
            window = null;
        }

        return surface != null;
    }

    // On systems that measure windows in display pixels, enlarges the window on a high-resolution display. The title bar must stay
    // visible, because the player needs it to move and close the window.
    private void FitToDisplay()
    {
        hasFittedToDisplay = true;
        SDL_DisplayID display = SDL_GetDisplayForWindow(window);
        SDL_Rect usable;
        if (SDL_GetWindowPixelDensity(window) != 1 || !SDL_GetDisplayUsableBounds(display, &usable))
        {
            SDL_SetWindowMinimumSize(window, WindowOptions.MinWidth, WindowOptions.MinHeight);
            return;
        }

        int top, left, bottom, right;
        SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
        int maxWidth = usable.w - left - right;
        int maxHeight = usable.h - top - bottom;
        float maxScale = Math.Min((float)maxWidth / options.Width, (float)maxHeight / options.Height);
        float scale = Math.Min(SDL_GetDisplayContentScale(display), maxScale);
        int width = (int)(options.Width * scale);
        int height = (int)(options.Height * scale);
        int minWidth = Math.Min(width, (int)(WindowOptions.MinWidth * scale));
        int minHeight = Math.Min(height, (int)(WindowOptions.MinHeight * scale));
        SDL_SetWindowMinimumSize(window, minWidth, minHeight);
        SDL_SetWindowSize(window, width, height);

        // Keeps the centre of the window where the system has put it, as far as the display has room.
        int x, y;
        SDL_GetWindowPosition(window, &x, &y);
        int newX = ClampPosition(x + (options.Width - width) / 2, usable.x + left, maxWidth - width);
        int newY = ClampPosition(y + (options.Height - height) / 2, usable.y + top, maxHeight - height);
        if ((newX, newY) != (x, y))
        {
            SDL_SetWindowPosition(window, newX, newY);
        }

        static int ClampPosition(int position, int min, int freeSpace) => Math.Clamp(position, min, min + Math.Max(0, freeSpace));
    }

    private void SetIcon(ArtLibrary.Artwork? art)
    {
        if (art == null)
        {
            return;
        }

        const int Size = 128;
        using SKBitmap bitmap = new(new SKImageInfo(Size, Size, SKColorType.Rgba8888, SKAlphaType.Premul));
        using SKCanvas canvas = new(bitmap);
        canvas.Clear();
        canvas.Scale(Size / art.Bounds.Width);
        canvas.Translate(-art.Bounds.Left, -art.Bounds.Top);
        canvas.DrawPicture(art.Picture);
        nint pixels = bitmap.GetPixels();
        SDL_Surface* icon = SDL_CreateSurfaceFrom(Size, Size, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888, pixels, bitmap.RowBytes);
        SDL_SetWindowIcon(window, icon);
        SDL_DestroySurface(icon);
    }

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
        host.Panes.IsWindowMinimised = SDL_GetWindowFlags(window).HasFlag(SDL_WindowFlags.SDL_WINDOW_MINIMIZED);
        host.Input.DragThreshold = Input.DefaultDragThreshold * SDL_GetWindowDisplayScale(window);
        lastFrameTime = Stopwatch.GetTimestamp();
        host.RunFrame();
        textInput.HandleFocusChange(); // before more events are read: the next character can already belong to another field
        if (!host.Panes.IsWindowMinimised)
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

        // A minimised window can have no size.
        width = Math.Max(1, width);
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

    // Converts a point of the window (from the top left, y down) to a point of the canvas (from the bottom left, y up).
    private Vector2 ToCanvasPoint(float x, float y)
    {
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        (float scale, SKPoint corner) = FitCanvas(width, height);
        return new((x - corner.X) / scale, Host.CanvasHeight - (y - corner.Y) / scale);
    }

    private void ReadEvents()
    {
        SDL_Event e;
        while (PollEvent(&e))
        {
            Input input = host.Input;
            switch ((SDL_EventType)e.type)
            {
                case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                    CloseRequested(Close);
                    if (!isClosing && host.Panes.IsWindowMinimised)
                    {
                        SDL_RestoreWindow(window); // CloseRequested may have opened a dialog that the player must see
                    }

                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                    needsFullUpdate = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                    textInput.OnWindowFocusLost();
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN when !hasFittedToDisplay:
                    FitToDisplay(); // the window was opened in full screen and has never had a size
                    break;
                case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED when options.Sound && !e.adevice.recording:
                    soundDevice ??= SoundDevice.Open(host); // for example, the first headphones of a computer without loudspeakers
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                    input.Move(ToCanvasPoint(e.motion.x, e.motion.y));
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE when !input.Mouse.IsDown:
                    input.Move(new(-1000)); // the mouse has left the window, so no component is under it
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when e.button.button == 1:
                    input.Press(ToCanvasPoint(e.button.x, e.button.y));
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when e.button.button == 1:
                    input.Release(ToCanvasPoint(e.button.x, e.button.y));
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                    input.TurnWheel(ToCanvasPoint(e.wheel.mouse_x, e.wheel.mouse_y), e.wheel.y != 0 ? e.wheel.y : -e.wheel.x);
                    break;
                case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                case SDL_EventType.SDL_EVENT_FINGER_UP:
                case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                    HandleTouch((SDL_EventType)e.type, e.tfinger);
                    break;
                case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                    textInput.TypeText(e.text.GetText() ?? "");
                    break;
                case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                    textInput.SetComposition(Marshal.PtrToStringUTF8((nint)e.edit.text) ?? "");
                    break;
                case SDL_EventType.SDL_EVENT_KEY_DOWN when IsFullScreenKey(e.key):
                    SDL_SetWindowFullscreen(window, !IsFullScreen);
                    break;
                case SDL_EventType.SDL_EVENT_KEY_DOWN:
                    (Key key, KeyModifiers modifiers) = KeyMapper.FromSdl(e.key.key, e.key.mod, OperatingSystem.IsMacOS());

                    // A key that is held down would close one window after another.
                    bool isIgnoredRepeat = e.key.repeat && key is Key.Enter or Key.Escape or Key.Space;
                    if (!isIgnoredRepeat)
                    {
                        textInput.PressKey(key, modifiers);
                    }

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

    private void HandleTouch(SDL_EventType type, SDL_TouchFingerEvent finger)
    {
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        Vector2 position = ToCanvasPoint(finger.x * width, finger.y * height);
        long key = (long)finger.fingerID;
        if (!pointerIdsByFinger.TryGetValue(key, out int id))
        {
            id = 1;
            while (pointerIdsByFinger.ContainsValue(id))
            {
                id++;
            }

            pointerIdsByFinger[key] = id;
        }

        switch (type)
        {
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                host.Input.Press(position, id);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                host.Input.Move(position, id);
                break;
            default:
                // A touch that the system cancels, such as that of a palm, clicks nothing.
                Vector2 releasePosition = type == SDL_EventType.SDL_EVENT_FINGER_CANCELED ? new(-1000) : position;
                host.Input.Release(releasePosition, id);
                pointerIdsByFinger.Remove(key);
                break;
        }
    }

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
