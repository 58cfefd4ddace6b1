/*
 * Offers two surfaces of the canvas size to draw frames on, either in plain memory or backed by an
 * OpenGL window. A caller creates it with InMemory or WithOpenGl, draws, passes the changed areas
 * to Show, and finally disposes it.
 */
using Korval.Engine;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Korval.Bench;

/// <summary>What a frame is drawn on: memory, or a window with OpenGL where there is a display.</summary>
internal sealed unsafe class Display : IDisposable
{
    private static readonly SKImageInfo size = new((int)Host.CanvasWidth, (int)Host.CanvasHeight, SKImageInfo.PlatformColorType, SKAlphaType.Opaque);
    private readonly OpenGlSurface? card;
    private readonly SDL_Window* window;

    private Display(SDL_Window* window, OpenGlSurface? card)
    {
        this.window = window;
        this.card = card;
        // With a card, Kept is the card's own surface; without one, it is a memory surface that
        // Dispose has to release.
        Kept = card?.GetSurface(size.Width, size.Height) ?? SKSurface.Create(size);
        Whole = card?.MakeSurface(size) ?? SKSurface.Create(size);
    }

    public SKSurface Kept { get; }
    public SKSurface Whole { get; }

    public static Display InMemory() => new(null, null);

    /// <summary>
    /// Returns null if video, the window or the OpenGL surface is unavailable, so callers must
    /// check the result.
    /// </summary>
    public static Display? WithOpenGl()
    {
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            return null;
        }

        SDL_Window* window = SDL_CreateWindow("Bench", size.Width, size.Height, SDL_WindowFlags.SDL_WINDOW_OPENGL);
        OpenGlSurface? card = window == null ? null : OpenGlSurface.Create(window, allowSlowDriver: true);
        if (card == null)
        {
            return null;
        }

        // Turns off waiting for the screen's refresh, which would otherwise limit the frame rate.
        SDL_GL_SetSwapInterval(0);
        return new(window, card);
    }

    /// <summary>Ends the frame as a window does: without a change there is nothing to show.</summary>
    public void Show(IReadOnlyList<SKRectI> changed)
    {
        if (changed.Count > 0)
        {
            card?.Show(changed);
        }
    }

    public void Dispose()
    {
        // Released before the card that made it; the window and SDL follow last.
        Whole.Dispose();
        if (card == null)
        {
            Kept.Dispose();
            return;
        }

        card.Dispose();
        SDL_DestroyWindow(window);
        SDL_Quit();
    }
}
