using SkiaSharp;

namespace Korval.Engine;

/// <summary>The surface on which the window's content is drawn. It keeps its pixels, so only changed areas are drawn again.</summary>
internal interface IWindowSurface : IDisposable
{
    string Name { get; }

    /// <summary>Returns the surface to draw on. If the size has changed, this is a new, empty surface.</summary>
    SKSurface GetSurface(int width, int height);

    /// <summary>Copies the changed areas to the window.</summary>
    void Show(IReadOnlyList<SKRectI> changedAreas);
    void SavePng(string file);
}
