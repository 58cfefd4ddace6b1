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

    public static void OpenTaiXiu(this GameRegistry games) => games.Open(TaiXiu);
    public static void OpenFeast(this GameRegistry games) => games.Open(Feast);
    public static void OpenMiniPocker(this GameRegistry games) => games.Open(MiniPoker);
    public static void OpenUpDown(this GameRegistry games) => games.Open(UpDown);
    public static void OpenLuckyWheel(this GameRegistry games) => games.Open(LuckyWheel);
    public static void OpenEggBreak(this GameRegistry games) => games.Open(EggBreak);
    public static void OpenZombieSlot(this GameRegistry games) => games.Open(ZombieSlot);
    public static void OpenSlotOneLine(this GameRegistry games) => games.Open(SlotOneLine);
    public static void OpenMiniGame3X3(this GameRegistry games) => games.Open(Game3X3);
}
