namespace Korval.Games.Feast;

/// <summary>What a die can show, in the order in which the server counts them.</summary>
/// <param name="Name">As players and the server call it.</param>
/// <param name="PictureName">Its pictures have this in their names.</param>
/// <param name="DarkColour">The darkest colour of its field.</param>
internal sealed record DieFace(string Name, string PictureName, string DarkColour)
{
    public static readonly DieFace[] All =
    [
        new("Bầu", "gourd", "#2C1260"), new("Tôm", "shrimp", "#102C70"), new("Cua", "crab", "#7A2E14"),
        new("Cá", "fish", "#561040"), new("Gà", "rooster", "#07403F"), new("Hươu", "deer", "#16205E"),
    ];

    public static int Count => All.Length;

    /// <summary>The place of a face by its name; below 0 for what is none.</summary>
    public static int FindIndexByName(string name) => Array.FindIndex(All, face => face.Name == name);

    /// <summary>The same by its number, which counts from 1.</summary>
    public static int FindIndexByNumber(string number) => int.TryParse(number, out int face) && face >= 1 && face <= Count ? face - 1 : -1;
}
