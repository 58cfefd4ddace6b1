namespace Korval.Games.Fruits;

/// <summary>
/// Finds a picture for each fruit name that the server sends: the picture from the settings, a picture with the same name, or a
/// picture that is not used yet.
/// </summary>
/// <param name="pictureNames">The settings: for a fruit name of the server, the name of its picture.</param>
internal sealed class FruitPictures(IReadOnlyDictionary<string, string>? pictureNames)
{
    private readonly Dictionary<string, int> fruitIndexesByName = [];

    /// <summary>Returns the index of a fruit in <see cref="FruitSymbols.Names"/>. A name always gets the same index.</summary>
    public int GetFruitIndex(string name)
    {
        if (!fruitIndexesByName.TryGetValue(name, out int fruit))
        {
            fruit = Array.IndexOf(FruitSymbols.Names, pictureNames?.GetValueOrDefault(name) ?? name);
            if (fruit < 0)
            {
                fruit = FindUnusedIndex();
            }

            fruitIndexesByName[name] = fruit;
        }

        return fruit;
    }

    // Begins with the least valuable fruits, because the value of an unknown fruit is not known.
    private int FindUnusedIndex()
    {
        int unusedIndex = Array.FindLastIndex(
            FruitSymbols.Names, name => !fruitIndexesByName.ContainsValue(Array.IndexOf(FruitSymbols.Names, name)));
        return unusedIndex >= 0 ? unusedIndex : fruitIndexesByName.Count % FruitSymbols.Names.Length;
    }
}
