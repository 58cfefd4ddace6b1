using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>Draws in memory and hands the pixels over: everywhere, and quicker than a graphics card that is only a program.</summary>
internal sealed unsafe class MemorySurface : IWindowSurface
{
    private readonly SDL_Window* window;
    private SDL_Surface* pixelSurface;
    private SKSurface? drawingSurface;

    private MemorySurface(SDL_Window* window) => this.window = window;

    public string Name => "drawn in memory";

    public static MemorySurface? Create(SDL_Window* window)
    {
        if (!OperatingSystem.IsMacOS())
        {
            SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"u8); // or the pixels take the way round by the graphics card, the only one on macOS
        }

        return SDL_GetWindowSurface(window) == null ? null : new(window);
    }

    public SKSurface GetSurface(int width, int height)
    {
        if (drawingSurface == null || pixelSurface->w != width || pixelSurface->h != height)
        {
            DisposeSurfaces();
            pixelSurface = SDL_CreateSurface(width, height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
            drawingSurface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Bgra8888, SKAlphaType.Opaque), pixelSurface->pixels, pixelSurface->pitch);
        }

        return drawingSurface;
    }

    public void Show(IReadOnlyList<SKRectI> changed)
    {
        SDL_Surface* shown = SDL_GetWindowSurface(window);
        SDL_Rect* areas = stackalloc SDL_Rect[changed.Count];
        for (int i = 0; i < changed.Count; i++)
        {
            SKRectI area = changed[i];
            areas[i] = new() { x = area.Left, y = area.Top, w = area.Width, h = area.Height };
            SDL_Rect to = areas[i];
            SDL_BlitSurface(pixelSurface, &areas[i], shown, &to);
        }

        SDL_UpdateWindowSurfaceRects(window, areas, changed.Count);
    }

    public void Save(string file) => PictureCache.Save(drawingSurface!, file);

    private void DisposeSurfaces()
    {
        drawingSurface?.Dispose();
        SDL_DestroySurface(pixelSurface);
    }

    public void Dispose() => DisposeSurfaces();
}
