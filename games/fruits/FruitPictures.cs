namespace Korval.Games.Fruits;

/// <summary>
/// Finds a picture for each fruit that the server names: the one of that name, the one that the settings give it, or one
/// that is still free.
/// </summary>
/// <param name="pictureNames">Pictures by the server's names.</param>
internal sealed class FruitPictures(IReadOnlyDictionary<string, string>? pictureNames)
{
    private readonly Dictionary<string, int> fruitIndexes = [];

    /// <summary>Its place among <see cref="FruitSymbols.Names"/>, the same each time.</summary>
    public int IndexOf(string name)
    {
        if (!fruitIndexes.TryGetValue(name, out int fruit))
        {
            fruit = Array.IndexOf(FruitSymbols.Names, pictureNames?.GetValueOrDefault(name) ?? name);
            fruitIndexes[name] = fruit = fruit >= 0 ? fruit : FindUnusedIndex();
        }

        return fruit;
    }

    // The least precious ones first: nobody knows what it is worth.
    private int FindUnusedIndex()
    {
        int free = Array.FindLastIndex(FruitSymbols.Names, name => !fruitIndexes.ContainsValue(Array.IndexOf(FruitSymbols.Names, name)));
        return free >= 0 ? free : fruitIndexes.Count % FruitSymbols.Names.Length;
    }
}
