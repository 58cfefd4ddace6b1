using Korval.Reels;

namespace Korval.Games.RedBlack;

/// <summary>Đỏ Đen ("red or black"), a bonus game of the slots: the player opens eggs and wins Gold until a black egg ends the game.</summary>
public static class RedBlackGame
{
    public const string Key = "redblack";

    public static void Add(Host host) => host.Get<BonusGameRegistry>().Add(Key, BlackRedMiniGame.MakeNode);
}
