using System.Numerics;
using SkiaSharp;

namespace Korval.MiniGames;

internal static class LauncherLook
{
    /// <summary>The button is made at the size that it has in the lobby.</summary>
    public const float DockedScale = 84f / 98, OpenScale = 158f / 98;

    private const float Docked = 42, PlateWidth = 60, PlateHeight = 120;
    private const float Middle = 360, Radius = 238;

    /// <summary>Where the button lies while the wheel is open round it.</summary>
    public static readonly Vector2 Centre = new(853, 480);

    // ---- places of the button's middle, y upward

    /// <summary>Where it lies until the player moves it: in the way of nothing that is pressed there.</summary>
    /// <param name="isTable">At a card table players sit along the edge, the highest of them below this place.</param>
    public static Vector2 RestOn(string screen, bool isTable) => screen switch
    {
        SceneNames.Lobby => new(1639, Host.CanvasHeight - 438),
        SceneNames.TableList => new(Host.CanvasWidth - Docked, Host.CanvasHeight - 564),
        _ => new(Host.CanvasWidth - Docked, Host.CanvasHeight - (isTable ? 190 : 752)),
    };

    /// <summary>The place at the nearer edge, at the same height.</summary>
    public static Vector2 DockNear(Vector2 at) => new(
        at.X < Host.CanvasWidth / 2 ? Docked : Host.CanvasWidth - Docked,
        Math.Clamp(at.Y, PlateHeight / 2, Host.CanvasHeight - PlateHeight / 2));

    public static bool IsDock(Vector2 rest) => rest == DockNear(rest);

    /// <summary>The plate behind a docked button: outside the canvas while hidden, mirrored at the left edge.</summary>
    public static (Vector2 Shown, Vector2 Hidden, float Side) PlateAt(Vector2 button)
    {
        (float edge, float side) = button.X < Host.CanvasWidth / 2 ? (0, -1) : (Host.CanvasWidth, 1);
        return (new(edge - side * PlateWidth / 2, button.Y), new(edge + side * PlateWidth, button.Y), side);
    }

    // ---- the look

    /// <param name="compact">Opens a small panel beside the button, in place of the wheel.</param>
    public static Node Make(bool compact)
    {
        MiniGameControl control = new() { Compact = compact };
        Node? time = null;
        Node games = (compact ? CompactLook.Make(out control.places) : Wheel(out control.places, out time)).As(out control.games);
        Node button = Ui.Pressable("button", Box.All, control.show, new PressLook { Radius = 49 },
            Ui.Picture("light", Box.InDisc(49, 49, 62), "launcher/ring").Hidden().As(out Node light),
            Ui.Picture("picture", Box.All, "launcher/button").As(out control.graphics));
        HousePulse pulse = new() { OnWheel = time, Light = light };
        button.Add(pulse.Make());
        button.Add(pulse.Out(out control.pulse));
        Node floating = Ui.Group("floating", Box.OnDisc(1639, 438, 49),
            Ui.Surface("shadow", Box.InDisc(49, 61, 42), new Surface(SKColors.Transparent, 99) { Glow = (Palette.Ink.Fade(0.6f), 10) }).Hidden().As(out control.shadow),
            button,
            Ui.NamePlate("name", 49, 86, "Mini game").As(out control.name),
            Ui.Picture("hand", Box.InDisc(82, 84, 38), "taixiu/hand-hold").Hidden().As(out control.hand)).As(out control.floating);
        control.hand.Rotation = 34;
        button.Add(new DragHandle { Moves = floating, StaysWhole = true }.Out(out control.handle));
        return Ui.Group("mini games", Box.All,
            Ui.Group("dock", Box.On(Host.CanvasWidth, 378, PlateWidth, PlateHeight),
                Ui.Picture("light", Box.InDisc(18, 60, 88), "effects/glow-disc").Hidden().As(out control.dockLight),
                Ui.Picture("plate", Box.All, "launcher/dock")).As(out control.dock),
            Ui.Group("panel", Box.All,
                new Node("scrim", Box.All, new Shade(compact ? Palette.Ink.Fade(0.58f) : Palette.Scrim), new Cover { Clicked = control.ClosePanel }).Faded(0).As(out control.scrim),
                games,
                new Pane { Stays = Stays.WithPlayer, Closes = control.ClosePanel }).Hidden().As(out control.gamesPanel),
            floating.Hidden())
            .With(control);
    }

    private static Node Wheel(out Node places, out Node time) => Ui.Picture("games", Box.OnDisc(853, 480, Middle), "launcher/games", null, false,
        new Node("places", Box.All).As(out places),
        HousePulse.Disc("time", Middle + 52, Middle - 300, 29, 28).Hidden().As(out time));

    /// <summary>One of so many games on the wheel.</summary>
    public static Node Game(GameInfo game, int place, int places)
    {
        (float sin, float cos) = MathF.SinCos(place * MathF.Tau / places);
        return Ui.Pressable(game.Id, Box.InDisc(Middle + Radius * sin, Middle - Radius * cos - 8, 73), null, new PressLook { Rise = 4 },
            Ui.Picture("picture", Box.All, game.Picture),
            Ui.Surface("plate", Box.In(73 - 56, 73 + 8 + 45, 112, 34), new Surface(SKColor.Parse("#10174A"), 17) { Line = Palette.Leaf },
                new Plate(),
                new Node("name", Box.All, new Label(game.Name, new(19, Weight.ExtraBold, Palette.Cream)) { Maximum = 200 })));
    }

    /// <summary>A little wider than its name.</summary>
    private sealed class Plate : Component
    {
        protected override void OnStart() => Node.Width = Math.Max(112, Node.Get<Label>("name").PreferredWidth + 30);
    }
}
