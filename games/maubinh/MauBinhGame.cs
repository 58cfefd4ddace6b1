namespace Korval.Games.MauBinh;

/// <summary>Mậu Binh: thirteen cards in three rows, each compared with the same row of everybody else.</summary>
public static class MauBinhGame
{
    public static void Add(Host host) => host.Get<GameRegistry>().AddTable("maubinh", "MauBinh", MauBinhLook.Make);
}
