namespace Korval.MiniGames;

/// <summary>The sides of the dice game. Tài (big) wins with a sum of at least 11, Xỉu (small) with a lower one.</summary>
public enum DiceSide { Tai, Xiu }

internal static class DiceSideExtensions
{
    public static string GetName(this DiceSide side) => side == DiceSide.Tai ? "TÀI" : "XỈU";

    public static TextFill GetColour(this DiceSide side) =>
        side == DiceSide.Tai ? "#E8402F #A3131F #5E0A1C" : "#5C78E0 #2B3FA0 #141F66";
}
