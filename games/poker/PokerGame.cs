namespace Korval.Games.Poker;

/// <summary>Poker: up to nine players with two cards each, and five cards that belong to all.</summary>
public static class PokerGame
{
    public static void Add(Host host) => host.Get<GameRegistry>().AddTable("poker", "Poker", PokerLook.Make);
}
