/*
 * Builds the node tree of the player card and adapts it to the player shown. Make creates the
 * PlayerCard first and stores the parts in its fields while the tree is built, so that the card
 * can fill them later. PlayerCard.showPlayerInfo calls Arrange before it opens the popup; Arrange
 * sets the height and the buttons anew each time, since the same card serves one player after
 * another.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Boot.Overlays;

internal static class PlayerCardLook
{
    private const float Left = 601, Width = 504, Height = 338, OwnHeight = 250;

    public static Node Make()
    {
        PlayerCard card = new();
        Node window = Ui.Window("window", On(Left, 311, Width, Height), " ", null,
            Ui.Face("face", In(38, 70, 124, 124)).As(out card.face),
            new Node("status", In(184, 49, 286, 60), new Label("", Texts.Secondary, Align.Left) { Wrap = true, MaximumLines = 2 }.Out(out card.status)),
            Amount("gold", In(184, 118, 286, 44), "effects/coin-1", 49, Texts.Balance.Sized(25)).As(out card.gold),
            Amount("man", In(184, 172, 286, 44), "chips/chip-plain", 48, Texts.Balance.Sized(23).In(Palette.Cream)).As(out card.man),
            Ui.Button("report", In(34, 238, 210, 60), "Tố cáo", ButtonColour.Blue, icon: "flag").As(out card.report),
            Ui.Button("kick", In(260, 238, 210, 60), "Mời ra", ButtonColour.Red, icon: "x").As(out card.kick)).TitleAs(out card.name);
        // Tags in a player's name are shown as they are and do not format the title.
        card.name.Tags = false;
        return Ui.Dialog("player card", window, close: true, pressBeside: true).As(out card.popup).With(card);
    }

    private static Node Amount(string name, Box box, string token, float size, TextStyle style) => Ui.Well(name, box, 22, 0.62f,
        Ui.Picture("token", InDisc(24, 22, size / 2), token),
        Ui.Text("amount", Right(266, 22 + 0.36f * style.Size, 206).Inside, "", style));

    /// <summary>The own card has no buttons and is lower; without a second button the first takes the whole width.</summary>
    public static void Arrange(PlayerCard card, bool own, bool canKick)
    {
        float height = own ? OwnHeight : Height;
        // The shorter card stays centred: 88 less height puts its top 44 lower.
        card.popup.Window.Box = On(Left, (Host.CanvasHeight - height) / 2, Width, height);
        card.report.Node.Active = !own;
        // A width of 436 reaches from 34 to 470, the right edge of the kick button (260 + 210).
        card.report.Node.Box = In(34, 238, canKick ? 210 : 436, 60);
        card.kick.Node.Active = canKick;
    }
}
