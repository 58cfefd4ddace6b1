using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>Draws in memory and copies the pixels to the window. Without a graphics card this is faster than OpenGL.</summary>
internal sealed unsafe class MemorySurface : IWindowSurface
{
    private readonly SDL_Window* window;
    // Both surfaces use the same pixels: Skia draws them, and SDL copies them to the window.
    private SDL_Surface* sdlSurface;
    private SKSurface? skiaSurface;

    private MemorySurface(SDL_Window* window) => this.window = window;

    public string Name => "drawn in memory";

    public static MemorySurface? Create(SDL_Window* window)
    {
        if (!OperatingSystem.IsMacOS())
        {
            // Copies the pixels directly. On macOS they must go through the graphics card.
            SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"u8);
        }

        return SDL_GetWindowSurface(window) == null ? null : new(window);
    }

    public SKSurface GetSurface(int width, int height)
    {
        if (skiaSurface == null || sdlSurface->w != width || sdlSurface->h != height)
        {
            DisposeSurfaces();
            sdlSurface = SDL_CreateSurface(width, height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
            SKImageInfo info = new(width, height, SKColorType.Bgra8888, SKAlphaType.Opaque);
            skiaSurface = SKSurface.Create(info, sdlSurface->pixels, sdlSurface->pitch);
        }

        return skiaSurface;
    }

    public void Show(IReadOnlyList<SKRectI> changedAreas)
    {
        SDL_Surface* windowSurface = SDL_GetWindowSurface(window);
        SDL_Rect* areas = stackalloc SDL_Rect[changedAreas.Count];
        for (int i = 0; i < changedAreas.Count; i++)
        {
            SKRectI area = changedAreas[i];
            areas[i] = new() { x = area.Left, y = area.Top, w = area.Width, h = area.Height };
            SDL_Rect target = areas[i];
            SDL_BlitSurface(sdlSurface, &areas[i], windowSurface, &target);
        }

        SDL_UpdateWindowSurfaceRects(window, areas, changedAreas.Count);
    }

    public void SavePng(string file) => PictureCache.SavePng(skiaSurface!, file);

    private void DisposeSurfaces()
    {
        skiaSurface?.Dispose();
        SDL_DestroySurface(sdlSurface);
    }

    public void Dispose() => DisposeSurfaces();
}
