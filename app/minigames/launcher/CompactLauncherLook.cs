using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>Creates the small panel with the mini games, an alternative to the large wheel. It opens next to the floating button.</summary>
internal static class CompactLauncherLook
{
    private const float Width = 476, PlateWidth = 454, Height = 506, ButtonDistance = 45, Margin = 16;

    public static Node MakeNode(out Node gameButtons) => new Node("games", InParent(0, 0, Width, Height), new InputBlocker()).With(
    [
        Ui.Group("back", FillParent,
            Ui.Picture("plate", InParent(0, 0, PlateWidth, Height), "launcher/panel"),
            new Node("point", InParent(PlateWidth - 4, 0, Width - PlateWidth + 4, 48), new DrawingView(new PanelArrow()))),
        new Node("places", FillParent).AssignTo(out gameButtons),
    ]);

    public static Node MakeGameButton(GameInfo game, int index) => Ui.Pressable(
        game.Id, GetButtonBox(index, isMirrored: false), null, new PressableLook { HoverRise = 4, Radius = 55 },
        Ui.Picture("picture", FillParent, game.Picture),
        Ui.Group("plate", InParent(-7, 114, 124, 29), new PointerListener(),
            Ui.Text("name", TextPosition.Centre(62, 21, 116).InParent, game.Name, new(18, FontWeight.ExtraBold, Palette.Cream))));

    private static Box GetButtonBox(int gameIndex, bool isMirrored)
    {
        float x = 91 + gameIndex % 3 * 136;
        return AroundPointInParent(isMirrored ? x + Width - PlateWidth : x, 82 + gameIndex / 3 * 154, 55);
    }

    /// <summary>
    /// Places the panel next to the docked button, from which it grows when it opens. At the left edge of the canvas, the panel's
    /// background is mirrored.
    /// </summary>
    public static void PlaceNextToButton(Node panel, Vector2 buttonPosition)
    {
        bool isAtLeftEdge = buttonPosition.X < Host.CanvasWidth / 2;
        panel.Find("back")!.Scale = new(isAtLeftEdge ? -1 : 1, 1);
        foreach (Node game in panel.Find("places")!.Children)
        {
            game.Box = GetButtonBox(game.SiblingIndex, isAtLeftEdge);
        }

        float x = isAtLeftEdge ? buttonPosition.X + ButtonDistance : buttonPosition.X - ButtonDistance - Width;
        float y = Host.CanvasHeight - buttonPosition.Y;
        float top = Math.Clamp(y - Height / 2, Margin, Host.CanvasHeight - Margin - Height);
        panel.Pivot = new(isAtLeftEdge ? 0 : 1, 1 - (y - top) / Height);
        panel.Box = InParent(x, top, Width, Height);
        panel.Find("point")!.Box = InParent(PlateWidth - 4, Math.Clamp(y - top, 54, Height - 54) - 24, Width - PlateWidth + 4, 48);
    }

    /// <summary>The arrow at the edge of the panel that points to the button.</summary>
    private sealed record PanelArrow : Drawing
    {
        public override float Margin => 4;

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            using SKPathBuilder arrow = new();
            arrow.MoveTo(0, 0);
            arrow.LineTo(width - 3, height / 2);
            arrow.LineTo(0, height);
            using SKPath path = arrow.Detach();
            canvas.DrawShape(path, "#222D72", 0, height);
            canvas.DrawShape(path, Palette.GoldLeafFrame, 0, height, lineWidth: 4);
        }
    }
}
