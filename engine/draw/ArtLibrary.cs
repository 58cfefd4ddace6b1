using System.Collections.Concurrent;
using SkiaSharp;
using Svg.Skia;

namespace Korval.Engine;

/// <summary>Loads the game's pictures and stores each after the first use. A name is "folder/file" without the extension.</summary>
public sealed class ArtLibrary(string folder, Log log)
{
    private readonly ConcurrentDictionary<string, Lazy<Artwork?>> artworksByName = new();

    public sealed record Artwork(SKPicture Picture, SKRect Bounds);

    public Artwork? Load(string name) => artworksByName.GetOrAdd(name, key => new(() => ReadFile(key))).Value;

    private Artwork? ReadFile(string name)
    {
        string path = Path.Combine(folder, "pictures", name + ".svg");
        if (!File.Exists(path))
        {
            log.Error($"The picture '{name}' does not exist.");
            return null;
        }

        // The SKSvg is not disposed, because that would also dispose its picture. It is not stored either, because it takes many times
        // the memory of the picture.
        if (new SKSvg().Load(path) is not { } picture)
        {
            log.Error($"The picture '{name}' cannot be read.");
            return null;
        }

        return new(picture, picture.CullRect);
    }
}
