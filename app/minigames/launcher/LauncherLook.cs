using System.Numerics;
using SkiaSharp;

namespace Korval.MiniGames;

/// <summary>The appearance of the wheel of games, and the positions of the floating button that opens it.</summary>
internal static class LauncherLook
{
    /// <summary>
    /// The scale of the floating button: while it is docked at an edge of the screen, and while the wheel of games is open around
    /// it. In the lobby, the scale is 1.
    /// </summary>
    public const float DockedScale = 84f / 98, ScaleInWheel = 158f / 98;

    private const float WheelRadius = 360, ButtonCircleRadius = 238;

    /// <summary>The centre of the wheel of games. The floating button moves there when the wheel opens.</summary>
    public static readonly Vector2 WheelCentre = new(853, 480);

    /// <summary>
    /// Returns where the floating button lies until the player drags it somewhere else. At this position, it covers no other
    /// controls.
    /// </summary>
    /// <param name="isTable">Whether the screen is a card table. On a table, the button lies above the players at the right edge.</param>
    public static Vector2 GetBasePosition(string screen, bool isTable) => screen switch
    {
        SceneNames.Lobby => new(1639, Host.CanvasHeight - 438),
        SceneNames.TableList => DockPlate.GetNearestDockPosition(new(Host.CanvasWidth, Host.CanvasHeight - 564)),
        _ => DockPlate.GetNearestDockPosition(new(Host.CanvasWidth, Host.CanvasHeight - (isTable ? 190 : 752))),
    };

    public static Node MakeWheel(out Node gameButtons, out DiceRoundTimer timer) => Ui.Picture(
        "games", Box.AroundPointOnCanvas(853, 480, WheelRadius), "launcher/games", null,
        new Node("places", Box.FillParent).AssignTo(out gameButtons),
        DiceRoundTimer.MakeNode("time", WheelRadius + 52, WheelRadius - 300, 29, 28, out timer));

    /// <summary>Creates a game's button on the wheel.</summary>
    /// <param name="count">The number of games on the wheel.</param>
    public static Node MakeGameButton(GameInfo game, int index, int count)
    {
        (float sin, float cos) = MathF.SinCos(index * MathF.Tau / count);
        Box box = Box.AroundPointInParent(WheelRadius + ButtonCircleRadius * sin, WheelRadius - ButtonCircleRadius * cos - 8, 73);
        return Ui.Pressable(game.Id, box, null, new PressableLook { HoverRise = 4, Radius = 73 },
            Ui.Picture("picture", Box.FillParent, game.Picture),
            Ui.Surface("plate", Box.InParent(73 - 56, 73 + 8 + 45, 112, 34),
                new Surface(SKColor.Parse("#10174A"), 17) { Line = Palette.GoldLeaf },
                new NamePlateResizer(),
                new PointerListener(),
                new Node("name", Box.FillParent, new Label(game.Name, new(19, FontWeight.ExtraBold, Palette.Cream)) { MaxWidth = 200 })));
    }

    /// <summary>Makes the name plate wide enough for the name.</summary>
    private sealed class NamePlateResizer : Component
    {
        protected override void OnStart() => Node.Width = Math.Max(112, Node.Get<Label>("name").PreferredWidth + 30);
    }
}
