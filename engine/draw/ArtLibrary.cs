using System.Collections.Concurrent;
using SkiaSharp;
using Svg.Skia;

namespace Korval.Engine;

/// <summary>Loads the game's pictures and stores each after the first use. A name is "folder/file" without the extension.</summary>
public sealed class ArtLibrary(string folder, Log log)
{
    private readonly ConcurrentDictionary<string, Lazy<Entry?>> entries = new();

    public sealed record Entry(SKPicture Picture, SKRect Bounds);

    public Entry? Load(string name) => entries.GetOrAdd(name, key => new(() => Read(key))).Value;

    public bool Has(string name) => File.Exists(GetPath(name));

    private string GetPath(string name) => Path.Combine(folder, "pictures", name + ".svg");

    private Entry? Read(string name)
    {
        string path = GetPath(name);
        if (!File.Exists(path))
        {
            log.Error($"No picture '{name}'.");
            return null;
        }

        // The SKSvg is not disposed, because that would also dispose its picture. It is not stored either, since the rest of it
        // takes many times the picture's memory.
        if (new SKSvg().Load(path) is not { } picture)
        {
            log.Error($"The picture '{name}' cannot be read.");
            return null;
        }

        return new(picture, picture.CullRect);
    }
}
