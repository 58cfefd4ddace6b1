using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

internal sealed unsafe class OpenGlSurface : IWindowSurface
{
    private static readonly string[] slowDrivers = ["llvmpipe", "softpipe", "software", "SwiftShader", "GDI Generic", "Microsoft Basic"];
    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* glContext;
    private readonly GRContext skiaContext;
    private GRBackendRenderTarget? target;

    // The window loses its content after each frame, so everything is drawn on drawingSurface and then copied to the window.
    private SKSurface? drawingSurface, windowSurface;

    private OpenGlSurface(SDL_Window* window, SDL_GLContextState* context, GRContext skia)
    {
        this.window = window;
        this.glContext = context;
        this.skiaContext = skia;
    }

    public string Name => "OpenGL";

    /// <summary>
    /// Whether the computer may have a graphics card. On Linux, this only checks for certain device files, because loading an OpenGL
    /// driver takes a third of a second and memory that is never freed.
    /// </summary>
    public static bool MayHaveGpu => !OperatingSystem.IsLinux() || Array.Exists(["/dev/dri", "/dev/nvidiactl", "/dev/dxg"], Path.Exists);

    /// <summary>Returns null without OpenGL, or if the driver only emulates a graphics card and slow drivers are not allowed.</summary>
    public static OpenGlSurface? Create(SDL_Window* window, bool allowSlowDriver)
    {
        SDL_GLContextState* context = SDL_GL_CreateContext(window);
        if (context == null)
        {
            return null;
        }

        bool isUsable = SDL_GL_MakeCurrent(window, context) && (allowSlowDriver || !IsSlowDriver());
        using GRGlInterface? functions = isUsable ? LoadGlFunctions() : null;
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

    // Skia finds the OpenGL functions by itself, except on Wayland. On X11, looking them up through SDL crashes the program.
    private static GRGlInterface? LoadGlFunctions() => SDL_GetCurrentVideoDriver() == "wayland"
        ? GRGlInterface.Create(static name => SDL_GL_GetProcAddress(name))
        : GRGlInterface.Create();

    private static bool IsSlowDriver()
    {
        const uint RendererName = 0x1F01;
        var getString = (delegate* unmanaged<uint, nint>)SDL_GL_GetProcAddress("glGetString"u8);
        string name = getString == null ? "" : Marshal.PtrToStringUTF8(getString(RendererName)) ?? "";
        return slowDrivers.Any(driver => name.Contains(driver, StringComparison.OrdinalIgnoreCase));
    }

    public SKSurface GetSurface(int width, int height)
    {
        if (drawingSurface == null || target!.Width != width || target.Height != height)
        {
            DisposeSurfaces();
            target = new(width, height, 0, 8, new GRGlFramebufferInfo(0, 0x8058)); // RGBA8
            windowSurface = SKSurface.Create(skiaContext, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
            drawingSurface = CreateSurface(new(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
            if (windowSurface == null || drawingSurface == null)
            {
                throw new NoWindowException("The window's picture cannot be drawn with OpenGL; start with --Window:Software=true.");
            }
        }

        return drawingSurface;
    }

    public SKSurface? CreateSurface(SKImageInfo imageInfo) => SKSurface.Create(skiaContext, budgeted: true, imageInfo);

    public void Show(IReadOnlyList<SKRectI> changedAreas)
    {
        windowSurface!.Canvas.DrawSurface(drawingSurface!, 0, 0);
        skiaContext.Flush();
        SDL_GL_SwapWindow(window);
    }

    public void SavePng(string file) => PictureCache.SavePng(drawingSurface!, file);

    private void DisposeSurfaces()
    {
        drawingSurface?.Dispose();
        windowSurface?.Dispose();
        target?.Dispose();
    }

    public void Dispose()
    {
        DisposeSurfaces();
        skiaContext.Dispose();
        SDL_GL_DestroyContext(glContext);
    }
}
