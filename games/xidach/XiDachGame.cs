namespace Korval.Games.XiDach;

/// <summary>Xì Dách: up to five players bet against a dealer, and whoever comes nearer to 21 without going over it wins.</summary>
public static class XiDachGame
{
    public static void Add(Host host) => host.Get<GameRegistry>().AddTable("xidach", "XiDach", XiDachLook.Make);
}
