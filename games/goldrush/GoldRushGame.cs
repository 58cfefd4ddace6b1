using Korval.Reels;

namespace Korval.Games.GoldRush;

/// <summary>The gold rush: a bonus of the slots. The player digs as long as he finds enough.</summary>
public static class GoldRushGame
{
    public const string Key = "xbox";

    public static void Add(Host host) => host.Get<BonusGameRegistry>().Add(Key, GoldRushLook.Make);
}
