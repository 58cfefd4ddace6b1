using System.Collections.Concurrent;
using SkiaSharp;
using Svg.Skia;

namespace Korval.Engine;

/// <summary>The game's pictures, read from their files once. Names are "folder/file" without the ending.</summary>
public sealed class ArtLibrary(string folder, Log log)
{
    private readonly ConcurrentDictionary<string, Lazy<Entry?>> entries = new();

    public sealed record Entry(SKPicture Picture, SKRect Bounds);

    public Entry? Load(string name) => entries.GetOrAdd(name, key => new(() => Read(key))).Value;

    public bool Has(string name) => File.Exists(PathOf(name));

    private string PathOf(string name) => Path.Combine(folder, "pictures", name + ".svg");

    private Entry? Read(string name)
    {
        string path = PathOf(name);
        if (!File.Exists(path))
        {
            log.Error($"No picture '{name}'.");
            return null;
        }

        // Not disposed, for its picture would end with it; what else it holds is many times as large and not kept.
        if (new SKSvg().Load(path) is not { } picture)
        {
            log.Error($"The picture '{name}' cannot be read.");
            return null;
        }

        return new(picture, picture.CullRect);
    }
}
