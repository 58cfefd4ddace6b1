using System.Text.Json;
using System.Text.Json.Serialization;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// What games and screens keep, one entry for each class. A class that has grown since finds its old values; what can no
/// longer be read is left out and costs nobody else anything.
/// </summary>
public sealed class Keepsakes
{
    private readonly Dictionary<string, object> open = [];

    /// <summary>As they stand in the file. Those that nobody has asked for stay as they are.</summary>
    [JsonRequired] public Dictionary<string, JsonElement> Entries { get; init; } = [];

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
        Exception? fault = null;
        T? kept = Entries.TryGetValue(name, out JsonElement entry) ? TolerantJson.Read<T>(entry, out fault) : null;
        if (fault != null)
        {
            log.Warning($"What was kept as {name} is damaged; that much is lost: {fault.Message}");
        }

        return kept;
    }

    /// <summary>Brings the entries up to date before they are written. What cannot be packed stays as it was written last.</summary>
    internal void UpdateEntries(Log log)
    {
        foreach ((string name, object kept) in open)
        {
            try
            {
                Entries[name] = JsonSerializer.SerializeToElement(kept, kept.GetType());
            }
            catch (Exception fault) // a game's own code may stumble over what it keeps
            {
                log.Error($"{name} cannot be kept.", fault);
            }
        }
    }
}
