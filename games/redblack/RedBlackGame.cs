using Korval.Reels;

namespace Korval.Games.RedBlack;

/// <summary>Red or black: a bonus of the slots. The player opens eggs, and each pays, until one is full of smoke.</summary>
public static class RedBlackGame
{
    public const string Key = "redblack";

    public static void Add(Host host) => host.Get<BonusGameRegistry>().Add(Key, RedBlackLook.Make);
}
