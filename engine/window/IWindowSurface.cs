using SkiaSharp;

namespace Korval.Engine;

/// <summary>Keeps the window's picture from frame to frame and shows what has changed of it.</summary>
internal interface IWindowSurface : IDisposable
{
    string Name { get; }

    /// <summary>Another one when the size has changed.</summary>
    SKSurface GetSurface(int width, int height);

    void Show(IReadOnlyList<SKRectI> changed);
    void Save(string file);
}
