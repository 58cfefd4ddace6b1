using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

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

    /// <summary>Linux says at once when there is none. To hear it from a driver takes a third of a second, and memory that it never gives back.</summary>
    public static bool MayHaveCard => !OperatingSystem.IsLinux() || Array.Exists(["/dev/dri", "/dev/nvidiactl", "/dev/dxg"], Path.Exists);

    /// <summary>None without OpenGL; none either where a program only plays the graphics card, unless nothing else is left.</summary>
    public static OpenGlSurface? Create(SDL_Window* window, bool evenSlow)
    {
        SDL_GLContextState* context = SDL_GL_CreateContext(window);
        if (context == null)
        {
            return null;
        }

        using GRGlInterface? functions = SDL_GL_MakeCurrent(window, context) && (evenSlow || !IsSlow()) ? FindFunctions() : null;
        GRContext? skia = functions == null ? null : GRContext.CreateGl(functions);
        if (skia == null)
        {
            SDL_GL_DestroyContext(context);
            return null;
        }

        skia.SetResourceCacheLimit(384L << 20);
        SDL_GL_SetSwapInterval(1);
        return new(window, context, skia);
    }

    // Skia finds them by itself, but not on Wayland; on X11 the way over SDL ends the program.
    private static GRGlInterface? FindFunctions() =>
        SDL_GetCurrentVideoDriver() == "wayland" ? GRGlInterface.Create(static name => SDL_GL_GetProcAddress(name)) : GRGlInterface.Create();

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
            shown = SKSurface.Create(skia, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
            picture = MakeSurface(new(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
            if (shown == null || picture == null)
            {
                throw new NoWindowException("The window's picture cannot be drawn with OpenGL; start with --Window:Software=true.");
            }
        }

        return picture;
    }

    public SKSurface? MakeSurface(SKImageInfo size) => SKSurface.Create(skia, budgeted: true, size);

    public void Show(IReadOnlyList<SKRectI> changed)
    {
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
        Drop();
        skia.Dispose();
        SDL_GL_DestroyContext(context);
    }
}
