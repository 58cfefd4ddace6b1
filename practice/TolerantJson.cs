using System.Text.Json;
using System.Text.Json.Nodes;

namespace Korval.Practice;

/// <summary>Reads JSON that may be damaged. Values that cannot be read are left out, and the rest is kept.</summary>
internal static class TolerantJson
{
    // A parameter that is added to a stored record needs a default value. Otherwise entries from earlier versions count as damaged.
    private static readonly JsonSerializerOptions strictOptions = new()
    {
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
    };

    /// <param name="firstError">The error for the first value that was left out; null if everything could be read.</param>
    /// <returns>Null if nothing could be read.</returns>
    public static T? Read<T>(JsonElement element, out Exception? firstError) where T : class
    {
        firstError = null;
        try
        {
            JsonNode? node = CopyWithoutNulls(element);
            while (node != null)
            {
                try
                {
                    return node.Deserialize<T>(strictOptions);
                }
                catch (JsonException error)
                {
                    firstError ??= error;
                    node = RemoveAtPath(node, error.Path) ? node : null;
                }
            }
        }
        catch (Exception error) // data in a file must never end the server
        {
            firstError ??= error;
        }

        return null;
    }

    // Removes null values, because the deserializer would accept them in lists and dictionaries.
    private static JsonNode? CopyWithoutNulls(JsonElement element)
    {
        switch (element.ValueKind)
        {
            case JsonValueKind.Object:
                JsonObject copy = [];
                foreach (JsonProperty property in element.EnumerateObject())
                {
                    if (CopyWithoutNulls(property.Value) is { } value)
                    {
                        copy[property.Name] = value;
                    }
                }

                return copy;
            case JsonValueKind.Array:
                return new JsonArray([.. element.EnumerateArray().Select(CopyWithoutNulls).OfType<JsonNode>()]);
            default:
                return JsonValue.Create(element); // returns null for a JSON null
        }
    }

    /// <summary>Removes the value at a path. Returns false if the path is that of the whole document or does not exist.</summary>
    private static bool RemoveAtPath(JsonNode root, string? path)
    {
        JsonNode? node = root;
        while (node != null && node.GetPath() != path)
        {
            IEnumerable<JsonNode?> children = node switch
            {
                JsonObject fields => fields.Select(static property => property.Value),
                JsonArray items => items,
                _ => [],
            };
            node = children.FirstOrDefault(child => path!.StartsWith(child!.GetPath(), StringComparison.Ordinal)
                && IsPathBoundary(path.AsSpan(child.GetPath().Length)));
        }

        switch (node?.Parent)
        {
            case JsonObject parent:
                return parent.Remove(node.GetPropertyName());
            case JsonArray parent:
                return parent.Remove(node);
            default:
                return false;
        }
    }

    // Whether the text after the parent's path is empty or begins a child's path. "$.Dice" is not the parent of "$.DiceThrown".
    private static bool IsPathBoundary(ReadOnlySpan<char> remainingPath) => remainingPath.Length == 0 || remainingPath[0] is '.' or '[';
}
