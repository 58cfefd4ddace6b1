using System.Collections.Concurrent;
using System.Numerics;
using System.Reflection;

namespace Korval.Tests.SharedTable;

/// <summary>
/// The visible state of a screen: the position of each node and the properties of its components. Values that are still changing
/// are ignored in comparisons.
/// </summary>
internal sealed class ScreenSnapshot
{
    private const double SampleIntervalSeconds = 0.1;
    private static readonly ConcurrentDictionary<Type, PropertyInfo[]> propertiesByType = new();
    private readonly Dictionary<ValueKey, object?>[] samples;

    public ScreenSnapshot(TestHost host)
    {
        samples = [TakeSample(host), TakeSampleLater(), TakeSampleLater()];

        Dictionary<ValueKey, object?> TakeSampleLater()
        {
            host.Advance(SampleIntervalSeconds);
            return TakeSample(host);
        }
    }

    /// <param name="Path">The path of a node below the screen.</param>
    /// <param name="Property">A property of one of the node's components; null for the node's position.</param>
    private sealed record ValueKey(string Path, PropertyInfo? Property)
    {
        public override string ToString() => Property == null ? Path : $"{Path} {Property.DeclaringType!.Name}.{Property.Name}";
    }

    /// <summary>Describes all values that are stable in one snapshot and different or missing in the other.</summary>
    public IEnumerable<string> DifferencesFrom(ScreenSnapshot other) => samples[0].Keys.Union(other.samples[0].Keys)
        .Where(key => HasValueMissingIn(other, key) || other.HasValueMissingIn(this, key))
        .Select(key => $"{key}: {samples[0].GetValueOrDefault(key, "none")}, not {other.samples[0].GetValueOrDefault(key, "none")}");

    // Whether a value is stable here and never occurs in the other snapshot. Three samples allow for a difference of some frames.
    private bool HasValueMissingIn(ScreenSnapshot other, ValueKey key)
    {
        object? value = samples[0].GetValueOrDefault(key);
        return Array.TrueForAll(samples, sample => Equals(sample.GetValueOrDefault(key), value))
            && !Array.Exists(other.samples, sample => Equals(sample.GetValueOrDefault(key), value));
    }

    private static Dictionary<ValueKey, object?> TakeSample(TestHost host)
    {
        Dictionary<ValueKey, object?> sample = [];
        Add(host.Engine.Scenes.Current!, "");
        return sample;

        void Add(Node node, string path)
        {
            if (!node.Active || node.Alpha < 0.01f)
            {
                return;
            }

            sample[new(path, null)] = (Round(node.Position), Round(node.Scale * 20), MathF.Round(node.Rotation), MathF.Round(node.Alpha * 10));
            foreach (Component component in node.Components)
            {
                foreach (PropertyInfo property in propertiesByType.GetOrAdd(component.GetType(), GetComparedProperties))
                {
                    sample[new(path, property)] = property.GetValue(component);
                }
            }

            Dictionary<string, int> countsByName = [];
            foreach (Node child in node.Children)
            {
                int number = countsByName[child.Name] = countsByName.GetValueOrDefault(child.Name) + 1;
                Add(child, $"{path}/{child.Name}{(number > 1 ? number : "")}");
            }
        }
    }

    private static Vector2 Round(Vector2 value) => new(MathF.Round(value.X), MathF.Round(value.Y));

    private static PropertyInfo[] GetComparedProperties(Type component) => [.. component.GetProperties().Where(static property =>
        property.DeclaringType != typeof(Component) && property.GetMethod is { IsPublic: true, IsStatic: false } getter && getter.GetParameters().Length == 0
        && (Type.GetTypeCode(property.PropertyType) is TypeCode.Boolean or TypeCode.Int32 or TypeCode.Int64 or TypeCode.String // this includes enums
            || property.PropertyType.IsAssignableTo(typeof(Drawing)) || property.PropertyType == typeof(TextStyle)))];
}
