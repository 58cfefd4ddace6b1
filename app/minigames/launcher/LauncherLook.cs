using System.Numerics;
using SkiaSharp;

namespace Korval.MiniGames;

internal static class LauncherLook
{
    /// <summary>
    /// The scale of the floating button: while it is docked at an edge of the screen, and while the wheel of games is open around
    /// it. In the lobby, the scale is 1.
    /// </summary>
    public const float DockedScale = 84f / 98, ScaleInWheel = 158f / 98;

    private const float DockedCentreInset = 42, PlateWidth = 60, PlateHeight = 120;
    private const float WheelRadius = 360, ButtonCircleRadius = 238;

    /// <summary>The centre of the wheel of games. The floating button moves there when the wheel opens.</summary>
    public static readonly Vector2 WheelCentre = new(853, 480);

    // ---- button positions (centre, y upwards)

    /// <summary>
    /// Returns where the floating button lies until the player drags it somewhere else. At this position, it covers no other
    /// controls.
    /// </summary>
    /// <param name="isTable">Whether the screen is a card table. On a table, the button lies above the players at the right edge.</param>
    public static Vector2 GetBasePosition(string screen, bool isTable) => screen switch
    {
        SceneNames.Lobby => new(1639, Host.CanvasHeight - 438),
        SceneNames.TableList => new(Host.CanvasWidth - DockedCentreInset, Host.CanvasHeight - 564),
        _ => new(Host.CanvasWidth - DockedCentreInset, Host.CanvasHeight - (isTable ? 190 : 752)),
    };

    /// <summary>Returns where the button docks when the player drops it at the given position: at the nearer edge, at the same height.</summary>
    public static Vector2 GetNearestDockPosition(Vector2 position) => new(
        position.X < Host.CanvasWidth / 2 ? DockedCentreInset : Host.CanvasWidth - DockedCentreInset,
        Math.Clamp(position.Y, PlateHeight / 2, Host.CanvasHeight - PlateHeight / 2));

    public static bool IsDockPosition(Vector2 position) => position == GetNearestDockPosition(position);

    /// <summary>
    /// Returns the positions of the plate behind a docked button. The hidden position is outside the canvas. At the
    /// left edge, the plate is mirrored.
    /// </summary>
    public static (Vector2 ShownPosition, Vector2 HiddenPosition, float ScaleX) GetDockPlatePositions(Vector2 buttonPosition)
    {
        (float edge, float side) = buttonPosition.X < Host.CanvasWidth / 2 ? (0, -1) : (Host.CanvasWidth, 1);
        return (new(edge - side * PlateWidth / 2, buttonPosition.Y), new(edge + side * PlateWidth, buttonPosition.Y), side);
    }

    // ---- creation

    /// <param name="compact">If true, the button opens a small panel with the games instead of the wheel of games.</param>
    public static Node MakeNode(bool compact)
    {
        MiniGameControl control = new() { IsCompact = compact };
        Node? wheelTimer = null;
        control.launcher = compact
            ? CompactLauncherLook.MakeNode(out control.gameButtons)
            : MakeWheel(out control.gameButtons, out wheelTimer);
        Node button = Ui.Pressable("button", Box.FillParent, control.show, new PressableLook { Radius = 49 },
            Ui.Picture("light", Box.AroundPointInParent(49, 49, 62), "launcher/ring").Hidden().AssignTo(out Node light),
            Ui.Picture("picture", Box.FillParent, "launcher/button").AssignTo(out control.graphics));
        DiceRoundBadge badge = new() { WheelTimer = wheelTimer, Light = light };
        button.Add(badge.MakeNodes());
        button.Add(badge.AssignTo(out control.diceRoundBadge));
        Surface shadow = new(SKColors.Transparent, 99) { Glow = (Palette.Ink.Fade(0.6f), 10) };
        Node floating = Ui.Group("floating", Box.AroundPointOnCanvas(1639, 438, 49),
            Ui.Surface("shadow", Box.AroundPointInParent(49, 61, 42), shadow).Hidden().AssignTo(out control.shadow),
            button,
            Ui.NamePlate("name", 49, 86, "Mini game").AssignTo(out control.name),
            Ui.Picture("hand", Box.AroundPointInParent(82, 84, 38), "taixiu/hand-hold").Hidden().AssignTo(out control.handIcon));
        control.floatingButton = floating;
        control.handIcon.Rotation = 34;
        button.Add(new DragHandle { OtherNodeToMove = floating, StaysFullyVisible = true }.AssignTo(out control.dragHandle));
        ColourFill scrimFill = new(compact ? Palette.Ink.Fade(0.58f) : Palette.Scrim);
        return Ui.Group("mini games", Box.FillParent,
            Ui.Group("dock", Box.OnCanvas(Host.CanvasWidth, 378, PlateWidth, PlateHeight),
                Ui.Picture("light", Box.AroundPointInParent(18, 60, 88), "effects/glow-disc").Hidden().AssignTo(out control.dockLight),
                Ui.Picture("plate", Box.FillParent, "launcher/dock"))
                .AssignTo(out control.dockPlate),
            Ui.Group("panel", Box.FillParent,
                new Node("scrim", Box.FillParent, scrimFill, new InputBlocker { Clicked = control.ClosePanel })
                    .WithAlpha(0).AssignTo(out control.scrim),
                control.launcher,
                new Pane { AutoClose = AutoClose.WhenPlayerChangesScreen, CloseRequested = control.ClosePanel })
                .Hidden().AssignTo(out control.gamesPanel),
            floating.Hidden())
            .With(control);
    }

    private static Node MakeWheel(out Node gameButtons, out Node timer) => Ui.Picture(
        "games", Box.AroundPointOnCanvas(853, 480, WheelRadius), "launcher/games", null, false,
        new Node("places", Box.FillParent).AssignTo(out gameButtons),
        DiceRoundBadge.MakeTimer("time", WheelRadius + 52, WheelRadius - 300, 29, 28).Hidden().AssignTo(out timer));

    /// <summary>Creates a game's button on the wheel.</summary>
    /// <param name="count">The number of games on the wheel.</param>
    public static Node MakeGameButton(GameInfo game, int index, int count)
    {
        (float sin, float cos) = MathF.SinCos(index * MathF.Tau / count);
        Box box = Box.AroundPointInParent(WheelRadius + ButtonCircleRadius * sin, WheelRadius - ButtonCircleRadius * cos - 8, 73);
        return Ui.Pressable(game.Id, box, null, new PressableLook { HoverRise = 4 },
            Ui.Picture("picture", Box.FillParent, game.Picture),
            Ui.Surface("plate", Box.InParent(73 - 56, 73 + 8 + 45, 112, 34),
                new Surface(SKColor.Parse("#10174A"), 17) { Line = Palette.GoldLeaf },
                new NamePlateResizer(),
                new Node("name", Box.FillParent, new Label(game.Name, new(19, FontWeight.ExtraBold, Palette.Cream)) { MaxWidth = 200 })));
    }

    /// <summary>Makes the name plate wide enough for the name.</summary>
    private sealed class NamePlateResizer : Component
    {
        protected override void OnStart() => Node.Width = Math.Max(112, Node.Get<Label>("name").PreferredWidth + 30);
    }
}
