using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>The plate that slides out of the edge of the screen, behind the docked floating button.</summary>
internal sealed class DockPlate
{
    private const float Width = 60, Height = 120, ButtonInset = 42;
    private const double SlideSeconds = 0.12;

    private readonly Node light;

    public DockPlate() => Node = Ui.Group("dock", OnCanvas(Host.CanvasWidth, 378, Width, Height),
        Ui.Picture("light", AroundPointInParent(18, 60, 88), "effects/glow-disc").Hidden().AssignTo(out light),
        Ui.Picture("plate", FillParent, "launcher/dock"));

    public Node Node { get; }

    /// <summary>Whether the plate glows, because the player is dragging the button.</summary>
    public bool IsLit { set => light.Active = value; }

    /// <summary>Returns where the button docks when the player drops it at the given position: at the nearer edge, at the same height.</summary>
    public static Vector2 GetNearestDockPosition(Vector2 position) => new(
        position.X < Host.CanvasWidth / 2 ? ButtonInset : Host.CanvasWidth - ButtonInset,
        Math.Clamp(position.Y, Height / 2, Host.CanvasHeight - Height / 2));

    public static bool IsDockPosition(Vector2 position) => position == GetNearestDockPosition(position);

    /// <summary>Slides the plate into view behind a docked button. At the left edge, the plate is mirrored.</summary>
    public void Show(Vector2 buttonPosition, double seconds = SlideSeconds)
    {
        (float edge, float side) = GetNearestEdge(buttonPosition);
        if (Node.Scale.X != side || MathF.Abs(Node.CanvasPosition.Y - buttonPosition.Y) > 1)
        {
            Node.Scale = new(side, 1);
            Node.CanvasPosition = new(edge + side * Width, buttonPosition.Y);
        }

        Node.MoveOnCanvasTo(new(edge - side * Width / 2, buttonPosition.Y), seconds);
    }

    /// <summary>Slides the plate out of the canvas.</summary>
    public void Hide()
    {
        (float edge, float side) = GetNearestEdge(Node.CanvasPosition);
        Node.MoveOnCanvasTo(new(edge + side * Width, Node.CanvasPosition.Y), SlideSeconds);
    }

    // The side is -1 at the left edge and 1 at the right edge.
    private static (float Edge, float Side) GetNearestEdge(Vector2 position) =>
        position.X < Host.CanvasWidth / 2 ? (0, -1) : (Host.CanvasWidth, 1);
}
