using static Korval.Engine.Box;
using static Korval.Engine.Look.TextPlace;

namespace Korval.Lobby;

/// <summary>The round buttons at the right edge, each with its name on a plate.</summary>
internal static class FloatingButtons
{
    public static Node Make(LobbyParts parts, LobbyControl lobby) => Ui.Group("floating", All,
        Round("wheel", 236, 50, "QUAY : 0", lobby.OpenLuckyWheel, Ui.Picture("picture", All, "launcher/game-wheel")).As(out parts.Wheel),
        Round("mini games", 438, 49, "Mini game", () => lobby.Enter(Door.MiniGames), Ui.Picture("picture", All, "launcher/button")),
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
        return button.With(new Node("plate", In(radius, radius + 37, 0, 26),
            new Skin(new Surface(SkiaSharp.SKColor.Parse("#10174A"), 13) { Line = Palette.Leaf }),
            new Row { Fit = true, Padding = 9 },
            Ui.Text("text", Left(0, 0).Inside, text, new(16, Weight.Bold, Palette.Cream))));
    }
}
