using static Korval.Engine.Box;

namespace Korval.Lobby;

/// <summary>The round buttons at the right edge, each with its name on a plate. Among them is room for that of the small games.</summary>
internal static class FloatingButtons
{
    public static Node Make(LobbyParts parts, LobbyControl lobby) => Ui.Group("floating", All,
        Round("wheel", 236, 50, "QUAY : 0", () => lobby.Enter(Door.LuckyWheel), Ui.Picture("picture", All, "launcher/game-wheel")).As(out parts.Spins).As(out parts.Wheel),
        Round("chat", 592, 42, "Chat", () => lobby.Enter(Door.Chat),
            Ui.Surface("disc", All, new Surface("#7FA4FF #3450C0 #16205E", 42) { Line = Palette.LeafFrame, LineWidth = 4.5f, Shadow = (4, 4, 0.45f) }),
            Ui.Picture("picture", InDisc(42, 42, 29), "menu/chat")).As(out parts.Chat),
        new Node("jackpots", OnDisc(1639, 750, 62),
            new Button { Clicked = () => parts.Drawer.Get<TopJackpots>().Toggle() },
            new PressLook(),
            new DragHandle { StaysWhole = true },
            Ui.Picture("picture", All, "launcher/jackpot")).As(out parts.JackpotButton));

    private static Node Round(string name, float middle, float radius, string text, Action clicked, params ReadOnlySpan<Part> parts)
    {
        Node button = Ui.Pressable(name, OnDisc(1639, middle, radius), clicked, new PressLook { Rise = 3 }, parts);
        return button.With(Ui.NamePlate("plate", radius, radius + 37, text));
    }
}
