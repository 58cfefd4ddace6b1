/*
 * Builds the small panel of games and lays it out. Make creates the nodes, Game creates the button
 * of one game, and PutBeside turns and moves everything to suit the docked button. PutBeside looks
 * nodes up by the names given in Make, so "back", "places" and "point" must match in both.
 */
using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>The games in a small panel that opens out of the button, for who finds the wheel too large.</summary>
internal static class CompactLook
{
    private const float Width = 476, Plate = 454, Height = 506, BesideButton = 45, Margin = 16;

    public static Node Make(out Node places) => new Node("games", In(0, 0, Width, Height), new Cover()).With(
    [
        Ui.Group("back", All,
            new Node("plate", In(0, 0, Plate, Height), new Clip(), Ui.Picture("picture", In(0, 0, Width, Height), "launcher/panel")),
            new Node("point", In(Plate - 4, 0, Width - Plate + 4, 48), new Skin(new Point()))),
        new Node("places", All).As(out places),
    ]);

    public static Node Game(GameInfo game, int place) => Ui.Pressable(game.Id, PlaceOf(place, mirrored: false), null, new PressLook { Rise = 4, Radius = 55 },
        Ui.Picture("picture", All, game.Picture),
        Ui.Text("name", TextPlace.Mid(55, 135, 116).Inside, game.Name, new(18, Weight.ExtraBold, Palette.Cream)));

    /// <summary>
    /// The centres are 136 apart in a row and 154 between rows. Game 4 is in column 1 of row 1, so
    /// its centre is (227, 236); mirrored, it moves by Width - Plate to (249, 236), because the
    /// plate then leaves its gap on the left.
    /// </summary>
    private static Box PlaceOf(int game, bool mirrored)
    {
        float x = 91 + game % 3 * 136;
        return InDisc(mirrored ? x + Width - Plate : x, 82 + game / 3 * 154, 55);
    }

    /// <summary>Puts it beside the docked button, out of which it grows; at the left edge it is mirrored, its pictures are not.</summary>
    public static void PutBeside(Node panel, Vector2 button)
    {
        bool left = button.X < Host.CanvasWidth / 2;
        panel.Find("back")!.Scale = new(left ? -1 : 1, 1);
        foreach (Node game in panel.Find("places")!.Children)
        {
            game.Box = PlaceOf(game.Index, left);
        }

        float x = left ? button.X + BesideButton : button.X - BesideButton - Width, y = Host.CanvasHeight - button.Y;
        // Clamp throws if its limits cross, so the canvas must be at least 538 high.
        float top = Math.Clamp(y - Height / 2, Margin, Host.CanvasHeight - Margin - Height);
        // The pivot is level with the button even when top was clamped: with y 100 and top 16 it
        // is 1 - 84 / 506, about 0.83.
        panel.Pivot = new(left ? 0 : 1, 1 - (y - top) / Height);
        panel.Box = In(x, top, Width, Height);
        // The arrow is 48 high, so 24 is taken off to centre it on the button; the limits keep it
        // 30 from either end of the plate.
        panel.Find("point")!.Box = In(Plate - 4, Math.Clamp(y - top, 54, Height - 54) - 24, Width - Plate + 4, 48);
    }

    /// <summary>It shows the button to which the panel belongs.</summary>
    private sealed record Point : Drawing
    {
        public override float Margin => 4;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            using SKPathBuilder tip = new();
            tip.MoveTo(0, 0);
            tip.LineTo(width - 3, height / 2);
            tip.LineTo(0, height);
            using SKPath path = tip.Detach();
            canvas.Shape(path, "#222D72", 0, height);
            canvas.Shape(path, Palette.LeafFrame, 0, height, line: 4);
        }
    }
}
