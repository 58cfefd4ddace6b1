namespace Korval.Common;

/// <summary>
/// The small games that open in a window over any screen, by the keys that the server knows them by. Each adds its window
/// with <see cref="GameRegistry.AddWindow"/>.
/// </summary>
public static class MiniGameKeys
{
    public const string
        TaiXiu = "taixiu", Feast = "baucua", MiniPoker = "minipoker", UpDown = "caothap", LuckyWheel = "vongquay",
        EggBreak = "daptrung", ZombieSlot = "hoaqua", SlotOneLine = "war", Game3X3 = "autochess";
}
