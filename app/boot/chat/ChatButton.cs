/*
 * Shows a round button that opens the general chat, and decides in each update whether it is
 * visible. Make puts the component on an outer group and the button inside it, hidden at first.
 */
using Korval.Common;
using Korval.Engine;
using Korval.Engine.Look;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>The round button that floats over the lobby while no chat is open.</summary>
internal sealed class ChatButton(Node button, ChatService chat) : Component
{
    private const float Radius = 42;

    public static Node Make(ChatService chat)
    {
        Node button = Ui.Pressable("button", OnDisc(1639, 592, Radius), () => chat.openChatBox(ChatChannel.General), new PressLook { Rise = 3, Radius = Radius },
            new Skin(new Surface("#7FA4FF #3450C0 #16205E", Radius) { Line = Palette.LeafFrame, LineWidth = 4.5f, Shadow = (5, 5, 0.42f) }),
            Ui.Picture("picture", InDisc(Radius, Radius, 29), "menu/chat"),
            Ui.Surface("plate", In(Radius - 26, Radius + 50 - 13, 52, 26), new Surface(SKColor.Parse("#10174A"), 13) { Line = Palette.Leaf },
                new Node("text", All, new Label("Chat", Texts.Body.Sized(16) with { Weight = Weight.Bold }))));
        return Ui.Group("chat button", All, new ChatButton(button, chat), button.Hidden());
    }

    /// <summary>
    /// Visible only after the login, in the lobby and while the chat box is closed. The component
    /// switches the inner button, so the node that carries this check stays active.
    /// </summary>
    protected override void OnUpdate(double seconds) =>
        button.Active = !chat.IsBoxOpen && Host.Get<SessionData>().loggedIn && Host.Lobby() != null;
}
