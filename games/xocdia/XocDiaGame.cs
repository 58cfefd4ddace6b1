namespace Korval.Games.XocDia;

/// <summary>Xóc Đĩa: a dealer shakes four coins under a bowl, and up to six others bet on what comes.</summary>
public static class XocDiaGame
{
    public static void Add(Host host) => host.Get<GameRegistry>().AddTable("xocdia", "XocDia", XocDiaLook.Make);
}
