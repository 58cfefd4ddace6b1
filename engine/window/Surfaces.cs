/*
 * Keeps the window's picture between frames, either on the graphics card through OpenGL or in
 * ordinary memory. Picture returns the Skia surface to draw on and replaces it when the size
 * changes, after which the content must be drawn again in full. Show brings that surface to the
 * window, and Save passes it on to be written to a file. Picture must be called before both,
 * because they use the surface that it creates. Create returns null when its way of drawing is not
 * available, so that the caller can try the other.
 */
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>Keeps the window's picture from frame to frame and shows what has changed of it.</summary>
internal interface IWindowSurface : IDisposable
{
    string Name { get; }

    /// <summary>Another one when the size has changed.</summary>
    SKSurface Picture(int width, int height);

    void Show(IReadOnlyList<SKRectI> changed);
    void Save(string file);
}

internal sealed unsafe class OpenGlSurface : IWindowSurface
{
    private static readonly string[] slowDrivers = ["llvmpipe", "softpipe", "software", "SwiftShader", "GDI Generic", "Microsoft Basic"];
    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* context;
    private readonly GRContext skia;
    private GRBackendRenderTarget? target;

    // What is shown does not survive in the window.
    private SKSurface? picture, shown;

    private OpenGlSurface(SDL_Window* window, SDL_GLContextState* context, GRContext skia)
    {
        this.window = window;
        this.context = context;
        this.skia = skia;
    }

    public string Name => "OpenGL";

    /// <summary>None without OpenGL; none either where a program only plays the graphics card, unless nothing else is left.</summary>
    public static OpenGlSurface? Create(SDL_Window* window, bool evenSlow)
    {
        SDL_GLContextState* context = SDL_GL_CreateContext(window);
        if (context == null)
        {
            return null;
        }

        using GRGlInterface? functions = SDL_GL_MakeCurrent(window, context) && (evenSlow || !IsSlow()) ? GRGlInterface.Create() : null;
        GRContext? skia = functions == null ? null : GRContext.CreateGl(functions);
        // Covers several failures at once: the context cannot be made current, the driver is
        // refused as slow, or Skia finds no usable OpenGL functions.
        if (skia == null)
        {
            SDL_GL_DestroyContext(context);
            return null;
        }

        // The limit is in bytes: 384 shifted left by 20 bits is 384 MiB.
        skia.SetResourceCacheLimit(384L << 20);
        // Makes the swap in Show wait for the screen's refresh.
        SDL_GL_SetSwapInterval(1);
        return new(window, context, skia);
    }

    /// <summary>
    /// Needs a current context, so Create calls it only after SDL_GL_MakeCurrent has succeeded. If
    /// the driver's name cannot be read, it is empty, matches no entry and counts as not slow.
    /// </summary>
    private static bool IsSlow()
    {
        const uint Renderer = 0x1F01;
        var read = (delegate* unmanaged<uint, nint>)SDL_GL_GetProcAddress("glGetString"u8);
        string name = read == null ? "" : Marshal.PtrToStringUTF8(read(Renderer)) ?? "";
        return slowDrivers.Any(driver => name.Contains(driver, StringComparison.OrdinalIgnoreCase));
    }

    public SKSurface Picture(int width, int height)
    {
        if (picture == null || target!.Width != width || target.Height != height)
        {
            Drop();
            target = new(width, height, 0, 8, new GRGlFramebufferInfo(0, 0x8058)); // RGBA8
            // OpenGL counts the window's rows from the bottom. With another origin, the picture
            // would appear upside down.
            shown = SKSurface.Create(skia, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
            picture = MakeSurface(new(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
            if (shown == null || picture == null)
            {
                throw new NoWindowException("The window's picture cannot be drawn with OpenGL; start with --Window:Software=true.");
            }
        }

        return picture;
    }

    /// <summary>
    /// Budgeted surfaces count towards the cache limit set in Create. The result is null if Skia
    /// cannot make the surface.
    /// </summary>
    public SKSurface? MakeSurface(SKImageInfo size) => SKSurface.Create(skia, budgeted: true, size);

    public void Show(IReadOnlyList<SKRectI> changed)
    {
        // Draws the whole picture and ignores the list of changes, because the window's buffer
        // cannot be relied on to hold the previous frame after a swap.
        shown!.Canvas.DrawSurface(picture!, 0, 0);
        skia.Flush();
        SDL_GL_SwapWindow(window);
    }

    public void Save(string file) => Pictures.Save(picture!, file);

    private void Drop()
    {
        picture?.Dispose();
        shown?.Dispose();
        target?.Dispose();
    }

    public void Dispose()
    {
        // The order matters: the surfaces belong to the Skia context, which in turn needs the
        // OpenGL context to release its resources.
        Drop();
        skia.Dispose();
        SDL_GL_DestroyContext(context);
    }
}

/// <summary>Draws in memory and hands the pixels over: everywhere, and quicker than a graphics card that is only a program.</summary>
internal sealed unsafe class MemorySurface : IWindowSurface
{
    private readonly SDL_Window* window;
    private SDL_Surface* pixels;
    private SKSurface? picture;

    private MemorySurface(SDL_Window* window) => this.window = window;

    public string Name => "drawn in memory";

    public static MemorySurface? Create(SDL_Window* window)
    {
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"u8); // or the pixels take the way round by OpenGL
        return SDL_GetWindowSurface(window) == null ? null : new(window);
    }

    public SKSurface Picture(int width, int height)
    {
        if (picture == null || pixels->w != width || pixels->h != height)
        {
            Drop();
            pixels = SDL_CreateSurface(width, height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
            // Skia draws straight into the memory of the SDL surface, without a copy. Both formats
            // put blue first in memory on little-endian machines, and the fourth byte is unused,
            // hence opaque.
            picture = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Bgra8888, SKAlphaType.Opaque), pixels->pixels, pixels->pitch);
        }

        return picture;
    }

    public void Show(IReadOnlyList<SKRectI> changed)
    {
        // Fetched anew for each call, because SDL invalidates the window's surface when the window
        // is resized.
        SDL_Surface* shown = SDL_GetWindowSurface(window);
        SDL_Rect* areas = stackalloc SDL_Rect[changed.Count];
        for (int i = 0; i < changed.Count; i++)
        {
            SKRectI area = changed[i];
            areas[i] = new() { x = area.Left, y = area.Top, w = area.Width, h = area.Height };
            // Source and target are the same rectangle, since the picture and the window share
            // their coordinates.
            SDL_Rect to = areas[i];
            SDL_BlitSurface(pixels, &areas[i], shown, &to);
        }

        SDL_UpdateWindowSurfaceRects(window, areas, changed.Count);
    }

    public void Save(string file) => Pictures.Save(picture!, file);

    private void Drop()
    {
        // The Skia surface goes first because it points into the pixels freed next. Before the
        // first picture both are null, which SDL accepts too.
        picture?.Dispose();
        SDL_DestroySurface(pixels);
    }

    public void Dispose() => Drop();
}
