using System.Text.Json;
using System.Text.Json.Serialization;
using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// The data that is stored for an account or for the portal, with one entry for each C# class. Entries are found by the names of their
/// classes and properties, so these names must never change. Entries without the latest properties of their class can still be read. If
/// a part of an entry is damaged, only that part is lost.
/// </summary>
public sealed class Keepsakes
{
    private readonly Dictionary<string, object> dataByType = [];

    /// <summary>The entries in the file, by the full name of the class. Entries that the server does not use stay in the file.</summary>
    [JsonRequired] public Dictionary<string, JsonElement> Entries { get; init; } = [];

    internal T Get<T>(Log log) where T : class, new()
    {
        string name = typeof(T).FullName!;
        if (!dataByType.TryGetValue(name, out object? data))
        {
            dataByType[name] = data = Read<T>(name, log) ?? new T();
        }

        return (T)data;
    }

    private T? Read<T>(string name, Log log) where T : class
    {
        Exception? fault = null;
        T? data = Entries.TryGetValue(name, out JsonElement entry) ? TolerantJson.Read<T>(entry, out fault) : null;
        if (fault != null)
        {
            log.Warning($"The stored data '{name}' is damaged and cannot be read completely: {fault.Message}");
        }

        return data;
    }

    /// <summary>Updates the entries before they are written. If an object cannot be serialized, its previous entry is kept.</summary>
    internal void UpdateEntries(Log log)
    {
        foreach ((string name, object data) in dataByType)
        {
            try
            {
                Entries[name] = JsonSerializer.SerializeToElement(data, data.GetType());
            }
            catch (Exception fault) // the stored classes contain code of the games, which can fail
            {
                log.Error($"The data '{name}' cannot be saved.", fault);
            }
        }
    }
}
