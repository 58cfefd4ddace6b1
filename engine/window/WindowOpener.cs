using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>Opens a native window with a surface to draw on, and sets its size and icon.</summary>
internal static unsafe class WindowOpener
{
    public static IWindowSurface Open(WindowOptions options, out SDL_Window* window)
    {
        SDL_SetHint(SDL_HINT_APP_NAME, "Korval"u8);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0"u8); // SDL already reports a pen as a mouse: a finger as well would click twice
        SDL_SetHint("SDL_VIDEO_X11_XINPUT2"u8, "0"u8); // with XInput2, some window managers report a short click twice
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8); // SDL would report a signal such as Ctrl+C as if the player had closed the window
        SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0"u8); // otherwise SDL reports the closing of the window twice
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8); // otherwise the display would never turn off while the game is open
        KeyboardTextInput.ConfigureInputMethod();
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            throw new NoWindowException($"Korval needs a display and found none ({SDL_GetError()}).");
        }

        bool prefersOpenGl = options.Software == false || options.Software == null && OpenGlSurface.MayHaveGpu;
        window = null;
        IWindowSurface? surface = prefersOpenGl
            ? TryOpen(options, openGl: true, allowSlowDriver: options.Software == false, out window)
            : null;
        surface ??= TryOpen(options, openGl: false, allowSlowDriver: false, out window);
        surface ??= TryOpen(options, openGl: true, allowSlowDriver: true, out window);
        return surface ?? throw new NoWindowException($"Korval cannot open a window ({SDL_GetError()}).");
    }

    private static IWindowSurface? TryOpen(WindowOptions options, bool openGl, bool allowSlowDriver, out SDL_Window* window)
    {
        SDL_WindowFlags flags = SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY
            | (openGl ? SDL_WindowFlags.SDL_WINDOW_OPENGL : 0) | (options.FullScreen ? SDL_WindowFlags.SDL_WINDOW_FULLSCREEN : 0);
        if (openGl)
        {
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DOUBLEBUFFER, 1);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        }

        window = SDL_CreateWindow(options.Title, options.Width, options.Height, flags);
        if (window == null)
        {
            return null;
        }

        IWindowSurface? surface = openGl ? OpenGlSurface.Create(window, allowSlowDriver) : MemorySurface.Create(window);
        if (surface == null)
        {
            SDL_DestroyWindow(window);
            window = null;
        }

        return surface;
    }

    /// <summary>
    /// On systems that measure windows in display pixels, enlarges the window on a high-resolution display. The title bar must stay
    /// visible, because the player needs it to move and close the window.
    /// </summary>
    public static void FitToDisplay(SDL_Window* window, WindowOptions options)
    {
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

    public static void SetIcon(SDL_Window* window, ArtLibrary.Artwork? art)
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
}
