namespace Korval.MiniGames;

/// <summary>The small games, which are played in windows over any screen.</summary>
public static class MiniGameScreens
{
    public static void Add(Host host) => host.Get<Layers>()[Layer.Floating].Add(LauncherLook.Make());
}
