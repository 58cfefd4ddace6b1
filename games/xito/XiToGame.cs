namespace Korval.Games.XiTo;

/// <summary>Xì Tố: up to five players with one closed and four open cards, and a round of bets after each.</summary>
public static class XiToGame
{
    public static void Add(Host host) => host.Get<GameRegistry>().AddTable("xito", "XiTo", XiToLook.Make);
}
