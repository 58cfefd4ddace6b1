using System.Text.Json;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// What games and screens keep, one entry for each class. A class that has grown since finds its old values; one that
/// can no longer be read starts anew and costs nobody else anything.
/// </summary>
public sealed class Keepsakes
{
    private static readonly JsonSerializerOptions strict = new() { RespectNullableAnnotations = true };
    private readonly Dictionary<string, object> open = [];

    /// <summary>As they stand in the file. Those that nobody has asked for stay as they are.</summary>
    public Dictionary<string, JsonElement> Entries { get; init; } = [];

    internal T Get<T>(Log log) where T : class, new()
    {
        string name = typeof(T).FullName!;
        if (!open.TryGetValue(name, out object? kept))
        {
            open[name] = kept = Read<T>(name, log) ?? new T();
        }

        return (T)kept;
    }

    private T? Read<T>(string name, Log log) where T : class
    {
        try
        {
            return Entries.TryGetValue(name, out JsonElement entry) ? entry.Deserialize<T>(strict) : null;
        }
        catch (JsonException fault)
        {
            log.Warning($"What was kept as {name} cannot be read; it starts anew: {fault.Message}");
            return null;
        }
    }

    /// <summary>Brings the entries up to date before they are written.</summary>
    internal void Pack(Log log)
    {
        foreach ((string name, object kept) in open)
        {
            try
            {
                Entries[name] = JsonSerializer.SerializeToElement(kept, kept.GetType());
            }
            catch (Exception fault) when (fault is JsonException or NotSupportedException or InvalidOperationException)
            {
                log.Error($"{name} cannot be kept.", fault);
            }
        }
    }
}
