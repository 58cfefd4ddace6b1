namespace Korval.Games.Feast;

/// <summary>One of the six faces of a die.</summary>
/// <param name="Name">The name that players see and that the server sends.</param>
/// <param name="PictureName">
/// The part that the names of all pictures of this face have in common, such as "gourd" in "feast/die-gourd".
/// </param>
/// <param name="DarkColour">The darkest colour of the face's betting field.</param>
internal sealed record DieFace(string Name, string PictureName, string DarkColour)
{
    /// <summary>All faces, in the server's order.</summary>
    public static readonly DieFace[] All =
    [
        new("Bầu", "gourd", "#2C1260"), new("Tôm", "shrimp", "#102C70"), new("Cua", "crab", "#7A2E14"),
        new("Cá", "fish", "#561040"), new("Gà", "rooster", "#07403F"), new("Hươu", "deer", "#16205E"),
    ];

    public static int Count => All.Length;

    /// <summary>Returns the index of the face with this name, or -1.</summary>
    public static int FindIndexByName(string name) => Array.FindIndex(All, face => face.Name == name);

    /// <summary>Returns the index of the face with this number, or -1. The server counts faces from 1.</summary>
    public static int FindIndexByNumber(string number) => int.TryParse(number, out int face) && face >= 1 && face <= Count ? face - 1 : -1;
}
