using Korval.Engine;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Bench;

/// <summary>The surfaces on which a benchmark draws. They are in memory or belong to a window with OpenGL.</summary>
internal sealed unsafe class DrawingTarget : IDisposable
{
    private static readonly SKImageInfo size = new((int)Host.CanvasWidth, (int)Host.CanvasHeight, SKImageInfo.PlatformColorType, SKAlphaType.Opaque);
    private readonly OpenGlSurface? openGl;
    private readonly SDL_Window* window;

    private DrawingTarget(SDL_Window* window, OpenGlSurface? openGl)
    {
        this.window = window;
        this.openGl = openGl;
        IncrementalSurface = openGl?.GetSurface(size.Width, size.Height) ?? SKSurface.Create(size);
        FullSurface = openGl?.CreateSurface(size) ?? SKSurface.Create(size);
    }

    public SKSurface IncrementalSurface { get; }
    public SKSurface FullSurface { get; }

    public static DrawingTarget CreateInMemory() => new(null, null);

    public static DrawingTarget? TryCreateOpenGl()
    {
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            return null;
        }

        SDL_Window* window = SDL_CreateWindow("Bench", size.Width, size.Height, SDL_WindowFlags.SDL_WINDOW_OPENGL);
        OpenGlSurface? openGl = window == null ? null : OpenGlSurface.Create(window, allowSlowDriver: true);
        if (openGl == null)
        {
            return null;
        }

        SDL_GL_SetSwapInterval(0);
        return new(window, openGl);
    }

    /// <summary>Shows the changed areas in the window, as at the end of each frame. Does nothing if the surfaces are in memory.</summary>
    public void ShowChanges(IReadOnlyList<SKRectI> changedAreas)
    {
        if (changedAreas.Count > 0)
        {
            openGl?.Show(changedAreas);
        }
    }

    public void Dispose()
    {
        FullSurface.Dispose();
        if (openGl == null)
        {
            IncrementalSurface.Dispose();
            return;
        }

        openGl.Dispose();
        SDL_DestroyWindow(window);
        SDL_Quit();
    }
}
