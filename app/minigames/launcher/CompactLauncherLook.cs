using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>The games in a small panel that opens out of the button, for who finds the wheel too large.</summary>
internal static class CompactLauncherLook
{
    private const float Width = 476, PlateWidth = 454, Height = 506, ButtonDistance = 45, Margin = 16;

    public static Node Make(out Node gameButtons) => new Node("games", InParent(0, 0, Width, Height), new InputBlocker()).With(
    [
        Ui.Group("back", FillParent,
            new Node("plate", InParent(0, 0, PlateWidth, Height), new ClipMask(), Ui.Picture("picture", InParent(0, 0, Width, Height), "launcher/panel")),
            new Node("point", InParent(PlateWidth - 4, 0, Width - PlateWidth + 4, 48), new DrawingView(new PanelArrow()))),
        new Node("places", FillParent).AssignTo(out gameButtons),
    ]);

    public static Node Game(GameInfo game, int index) => Ui.Pressable(game.Id, GetButtonBox(index, mirrored: false), null, new PressLook { HoverRise = 4, Radius = 55 },
        Ui.Picture("picture", FillParent, game.Picture),
        Ui.Text("name", TextPosition.Centre(55, 135, 116).InParent, game.Name, new(18, FontWeight.ExtraBold, Palette.Cream)));

    private static Box GetButtonBox(int game, bool mirrored)
    {
        float x = 91 + game % 3 * 136;
        return AroundPointInParent(mirrored ? x + Width - PlateWidth : x, 82 + game / 3 * 154, 55);
    }

    /// <summary>Puts it beside the docked button, out of which it grows; at the left edge it is mirrored, its pictures are not.</summary>
    public static void PlaceNextTo(Node panel, Vector2 button)
    {
        bool left = button.X < Host.CanvasWidth / 2;
        panel.Find("back")!.Scale = new(left ? -1 : 1, 1);
        foreach (Node game in panel.Find("places")!.Children)
        {
            game.Box = GetButtonBox(game.Index, left);
        }

        float x = left ? button.X + ButtonDistance : button.X - ButtonDistance - Width, y = Host.CanvasHeight - button.Y;
        float top = Math.Clamp(y - Height / 2, Margin, Host.CanvasHeight - Margin - Height);
        panel.Pivot = new(left ? 0 : 1, 1 - (y - top) / Height);
        panel.Box = InParent(x, top, Width, Height);
        panel.Find("point")!.Box = InParent(PlateWidth - 4, Math.Clamp(y - top, 54, Height - 54) - 24, Width - PlateWidth + 4, 48);
    }

    /// <summary>It shows the button to which the panel belongs.</summary>
    private sealed record PanelArrow : Drawing
    {
        public override float Margin => 4;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            using SKPathBuilder tip = new();
            tip.MoveTo(0, 0);
            tip.LineTo(width - 3, height / 2);
            tip.LineTo(0, height);
            using SKPath path = tip.Detach();
            canvas.DrawShape(path, "#222D72", 0, height);
            canvas.DrawShape(path, Palette.GoldLeafFrame, 0, height, line: 4);
        }
    }
}
