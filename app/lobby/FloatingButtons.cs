using static Korval.Engine.Box;

namespace Korval.Lobby;

/// <summary>Creates the round buttons at the right edge of the lobby. They leave a gap for the floating button of the mini games.</summary>
internal static class FloatingButtons
{
    public static Node MakeNode(LobbyParts parts, LobbyControl lobby)
    {
        Surface chatDisc = new("#7FA4FF #3450C0 #16205E", 42) { Line = Palette.GoldLeafFrame, LineWidth = 4.5f, Shadow = (4, 4, 0.45f) };
        return Ui.Group("floating", FillParent,
            MakeRoundButton("wheel", 236, 50, "QUAY : 0", () => lobby.OpenScreen(Door.LuckyWheel),
                Ui.Picture("picture", FillParent, "launcher/game-wheel"))
                .AssignTo(out parts.SpinCount).AssignTo(out parts.WheelButton),
            MakeRoundButton("chat", 592, 42, "Chat", () => lobby.OpenScreen(Door.Chat),
                Ui.Surface("disc", FillParent, chatDisc),
                Ui.Picture("picture", AroundPointInParent(42, 42, 29), "menu/chat"))
                .AssignTo(out parts.ChatButton),
            new Node("jackpots", AroundPointOnCanvas(1639, 750, 62),
                new Button { Clicked = () => parts.JackpotDrawer.Get<TopJackpotsDrawer>().Toggle() },
                new PressableLook(),
                new DragHandle { StaysFullyVisible = true },
                Ui.Picture("picture", FillParent, "launcher/jackpot"))
                .AssignTo(out parts.JackpotButton));
    }

    private static Node MakeRoundButton(
        string name, float centreY, float radius, string text, Action clicked, params ReadOnlySpan<NodeOrComponent> parts)
    {
        Node button = Ui.Pressable(name, AroundPointOnCanvas(1639, centreY, radius), clicked, new PressableLook { HoverRise = 3 }, parts);
        return button.With(Ui.NamePlate("plate", radius, radius + 37, text));
    }
}
