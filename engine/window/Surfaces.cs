using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>Where the window's picture is drawn.</summary>
internal interface IWindowSurface : IDisposable
{
    string Name { get; }
    SKCanvas Begin(int width, int height);

    /// <summary>For a picture beside the window's own; none where memory will do.</summary>
    SKSurface? MakeSurface(SKImageInfo size) => null;
    void Present();
    void Save(string file);
}

internal sealed unsafe class OpenGlSurface : IWindowSurface
{
    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* context;
    private readonly GRContext skia;
    private GRBackendRenderTarget? target;
    private SKSurface? surface;

    private OpenGlSurface(SDL_Window* window, SDL_GLContextState* context, GRContext skia)
    {
        this.window = window;
        this.context = context;
        this.skia = skia;
    }

    public string Name => "OpenGL";

    public static OpenGlSurface? Create(SDL_Window* window)
    {
        SDL_GLContextState* context = SDL_GL_CreateContext(window);
        if (context == null)
        {
            return null;
        }

        using GRGlInterface? functions = SDL_GL_MakeCurrent(window, context) ? GRGlInterface.Create() : null;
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

    public SKCanvas Begin(int width, int height)
    {
        if (surface == null || target!.Width != width || target.Height != height)
        {
            surface?.Dispose();
            target?.Dispose();
            target = new(width, height, 0, 8, new GRGlFramebufferInfo(0, 0x8058)); // RGBA8
            surface = SKSurface.Create(skia, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888)
                ?? throw new NoWindowException("The window's picture cannot be drawn with OpenGL; start with --Window:Software=true.");
        }

        return surface.Canvas;
    }

    public SKSurface? MakeSurface(SKImageInfo size) => SKSurface.Create(skia, budgeted: true, size);

    public void Present()
    {
        skia.Flush();
        SDL_GL_SwapWindow(window);
    }

    public void Save(string file) => Pictures.Save(surface!, file);

    public void Dispose()
    {
        surface?.Dispose();
        target?.Dispose();
        skia.Dispose();
        SDL_GL_DestroyContext(context);
    }
}

/// <summary>Draws in memory and hands the pixels over: everywhere, but slower.</summary>
internal sealed unsafe class MemorySurface : IWindowSurface
{
    private readonly SDL_Renderer* renderer;
    private SDL_Texture* texture;
    private SKSurface? surface;
    private SKImageInfo size;

    private MemorySurface(SDL_Renderer* renderer) => this.renderer = renderer;

    public string Name => "drawn in memory";

    public static MemorySurface? Create(SDL_Window* window)
    {
        SDL_Renderer* renderer = SDL_CreateRenderer(window, (byte*)null);
        if (renderer == null)
        {
            return null;
        }

        SDL_SetRenderVSync(renderer, 1);
        return new(renderer);
    }

    public SKCanvas Begin(int width, int height)
    {
        if (surface == null || size.Width != width || size.Height != height)
        {
            surface?.Dispose();
            SDL_DestroyTexture(texture);
            size = new(width, height, SKColorType.Bgra8888, SKAlphaType.Premul);
            surface = SKSurface.Create(size);
            texture = SDL_CreateTexture(renderer, SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888, SDL_TextureAccess.SDL_TEXTUREACCESS_STREAMING, width, height);
        }

        return surface.Canvas;
    }

    public void Present()
    {
        using SKPixmap pixels = surface!.PeekPixels();
        SDL_UpdateTexture(texture, null, pixels.GetPixels(), pixels.RowBytes);
        SDL_RenderClear(renderer);
        SDL_RenderTexture(renderer, texture, null, null);
        SDL_RenderPresent(renderer);
    }

    public void Save(string file) => Pictures.Save(surface!, file);

    public void Dispose()
    {
        surface?.Dispose();
        SDL_DestroyTexture(texture);
        SDL_DestroyRenderer(renderer);
    }
}
