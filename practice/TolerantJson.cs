using System.Text.Json;
using System.Text.Json.Nodes;

namespace Korval.Practice;

/// <summary>Reads what a disk may have damaged: of a value that makes no sense no more is lost than has to be.</summary>
internal static class TolerantJson
{
    // A record that has grown since needs a usual value for what is new: without one its older entries count as damaged.
    private static readonly JsonSerializerOptions strictOptions = new() { RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true };

    /// <param name="firstError">The first thing that had to be left out.</param>
    /// <returns>None when nothing is left.</returns>
    public static T? Read<T>(JsonElement from, out Exception? firstError) where T : class
    {
        firstError = null;
        try
        {
            JsonNode? whole = CopyWithoutNulls(from);
            while (whole != null)
            {
                try
                {
                    return whole.Deserialize<T>(strictOptions);
                }
                catch (JsonException damage)
                {
                    firstError ??= damage;
                    whole = RemoveAtPath(whole, damage.Path) ? whole : null;
                }
            }
        }
        catch (Exception unknown) // whatever it is, it must not end the server
        {
            firstError ??= unknown;
        }

        return null;
    }

    // Lists and dictionaries would take them.
    private static JsonNode? CopyWithoutNulls(JsonElement element)
    {
        switch (element.ValueKind)
        {
            case JsonValueKind.Object:
                JsonObject made = [];
                foreach (JsonProperty property in element.EnumerateObject())
                {
                    if (CopyWithoutNulls(property.Value) is { } value)
                    {
                        made[property.Name] = value;
                    }
                }

                return made;
            case JsonValueKind.Array:
                return new JsonArray([.. element.EnumerateArray().Select(CopyWithoutNulls).OfType<JsonNode>()]);
            default:
                return JsonValue.Create(element); // none for a null
        }
    }

    /// <summary>Removes the value at a path. False when that is all there is.</summary>
    private static bool RemoveAtPath(JsonNode from, string? path)
    {
        JsonNode? part = from;
        while (part != null && part.GetPath() != path)
        {
            IEnumerable<JsonNode?> parts = part switch { JsonObject all => all.Select(static property => property.Value), JsonArray all => all, _ => [] };
            part = parts.FirstOrDefault(inner => path!.StartsWith(inner!.GetPath(), StringComparison.Ordinal) && IsPathBoundary(path.AsSpan(inner.GetPath().Length)));
        }

        switch (part?.Parent)
        {
            case JsonObject around:
                return around.Remove(part.GetPropertyName());
            case JsonArray around:
                return around.Remove(part);
            default:
                return false;
        }
    }

    // "$.Dice" is no part of "$.DiceThrown".
    private static bool IsPathBoundary(ReadOnlySpan<char> rest) => rest.Length == 0 || rest[0] is '.' or '[';
}
