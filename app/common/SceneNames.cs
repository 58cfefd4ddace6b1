namespace Korval.Common;

/// <summary>The screens between the games: the whole portal leads back to them.</summary>
public static class SceneNames
{
    public const string Lobby = "Lobby", TableList = "TableList";
}
