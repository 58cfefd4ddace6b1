namespace Korval.Games.Fruits;

/// <summary>
/// Finds a picture for each fruit that the server names: the one of that name, the one that the settings give it, or one
/// that is still free.
/// </summary>
/// <param name="set">Pictures by the server's names.</param>
internal sealed class FruitPictures(IReadOnlyDictionary<string, string>? set)
{
    private readonly Dictionary<string, int> found = [];

    /// <summary>Its place among <see cref="Fruit.Names"/>, the same each time.</summary>
    public int Of(string name)
    {
        if (!found.TryGetValue(name, out int fruit))
        {
            fruit = Array.IndexOf(Fruit.Names, set?.GetValueOrDefault(name) ?? name);
            found[name] = fruit = fruit >= 0 ? fruit : FindFree();
        }

        return fruit;
    }

    // The least precious ones first: nobody knows what it is worth.
    private int FindFree()
    {
        int free = Array.FindLastIndex(Fruit.Names, name => !found.ContainsValue(Array.IndexOf(Fruit.Names, name)));
        return free >= 0 ? free : found.Count % Fruit.Names.Length;
    }
}
