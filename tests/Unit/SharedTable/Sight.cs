using System.Collections.Concurrent;
using System.Numerics;
using System.Reflection;

namespace Korval.Tests.SharedTable;

/// <summary>All that is seen of a screen and has come to rest: where each node stands, and what its components say of themselves.</summary>
internal sealed class Sight
{
    private const double Rests = 0.1;
    private static readonly ConcurrentDictionary<Type, PropertyInfo[]> known = new();
    private readonly Dictionary<Part, object?>[] looks;

    public Sight(TestHost host)
    {
        looks = [Look(host), LookLater(), LookLater()];

        Dictionary<Part, object?> LookLater()
        {
            host.Advance(Rests);
            return Look(host);
        }
    }

    /// <param name="Path">Of a node, from the screen on.</param>
    /// <param name="Says">A property of a component there; none stands for the node's place.</param>
    private sealed record Part(string Path, PropertyInfo? Says)
    {
        public override string ToString() => Says == null ? Path : $"{Path} {Says.DeclaringType!.Name}.{Says.Name}";
    }

    /// <summary>What rests here and is another thing there, or is not there at all; and the other way round.</summary>
    public IEnumerable<string> DifferencesFrom(Sight other) => looks[0].Keys.Union(other.looks[0].Keys)
        .Where(part => Lacks(other, part) || other.Lacks(this, part))
        .Select(part => $"{part}: {looks[0].GetValueOrDefault(part, "none")}, not {other.looks[0].GetValueOrDefault(part, "none")}");

    // A frame more or less does not count.
    private bool Lacks(Sight other, Part part)
    {
        object? value = looks[0].GetValueOrDefault(part);
        return Array.TrueForAll(looks, look => Equals(look.GetValueOrDefault(part), value))
            && !Array.Exists(other.looks, look => Equals(look.GetValueOrDefault(part), value));
    }

    private static Dictionary<Part, object?> Look(TestHost host)
    {
        Dictionary<Part, object?> seen = [];
        Add(host.Engine.Scenes.Current!, "");
        return seen;

        void Add(Node node, string path)
        {
            if (!node.Active || node.Alpha < 0.01f)
            {
                return;
            }

            seen[new(path, null)] = (Round(node.Position), Round(node.Scale * 20), MathF.Round(node.Rotation), MathF.Round(node.Alpha * 10));
            foreach (Component component in node.Components)
            {
                foreach (PropertyInfo property in known.GetOrAdd(component.GetType(), WordsOf))
                {
                    seen[new(path, property)] = property.GetValue(component);
                }
            }

            Dictionary<string, int> brothers = [];
            foreach (Node child in node.Children)
            {
                int number = brothers[child.Name] = brothers.GetValueOrDefault(child.Name) + 1;
                Add(child, $"{path}/{child.Name}{(number > 1 ? number : "")}");
            }
        }
    }

    private static Vector2 Round(Vector2 value) => new(MathF.Round(value.X), MathF.Round(value.Y));

    private static PropertyInfo[] WordsOf(Type component) => [.. component.GetProperties().Where(static property =>
        property.DeclaringType != typeof(Component) && property.GetMethod is { IsPublic: true, IsStatic: false } read && read.GetParameters().Length == 0
        && (Type.GetTypeCode(property.PropertyType) is TypeCode.Boolean or TypeCode.Int32 or TypeCode.Int64 or TypeCode.String // of these an enum is one, too
            || property.PropertyType.IsAssignableTo(typeof(Drawing)) || property.PropertyType == typeof(TextStyle)))];
}
