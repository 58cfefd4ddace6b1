namespace Korval.Common;

/// <summary>The names of the screens that do not belong to a game.</summary>
public static class SceneNames
{
    public const string Lobby = "Lobby", TableList = "TableList";
}
