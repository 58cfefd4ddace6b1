using Korval.Reels;

namespace Korval.Games.GoldRush;

/// <summary>The gold rush, a bonus game of the slots: the player digs for Gold until a stone holds too little.</summary>
public static class GoldRushGame
{
    public const string Key = "xbox";

    public static void Add(Host host) => host.Get<BonusGameRegistry>().Add(Key, GoldRush.MakeNode);
}
