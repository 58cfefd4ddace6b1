using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>Over a card table a window has five eighths of its size or less; buttons and texts in it keep theirs as far as they can.</summary>
public sealed partial class GameWindow
{
    private const float MaxSmallScale = 0.625f, MinTextSize = 15, SmallTitleScale = 0.7f, ButtonGap = 8;

    private readonly Dictionary<Label, float> originalFontSizes = [];
    private Node[] leftButtons = [], rightButtons = [];
    private Vector2 assignedPosition;
    private float scale = 1;
    private bool isDragged;

    /// <summary>The player has not dragged it, and no keypad or the like holds it where it is.</summary>
    internal bool IsAtAssignedPosition => !isDragged && (sidePanel == null || Vector2.Distance(Window.CanvasPosition, assignedPosition) < 1);

    private bool IsFullyOnCanvas => Window.ToCanvasPoint(default) is { X: >= 0, Y: <= Host.CanvasHeight } && Window.ToCanvasPoint(Window.Size) is { X: <= Host.CanvasWidth, Y: >= 0 };

    /// <summary>It has got another place, and is there in so many seconds: for what stands at its side.</summary>
    public Signal<double> AssignedPositionChanged { get; } = new();

    public bool IsSmall => scale < 1;

    /// <summary>Over a card table, where it may be so wide.</summary>
    internal float GetSmallScale(float room) => Math.Min(MaxSmallScale, room / Window.Width);

    /// <summary>Moves it to a place of its own, in the size that the screen leaves it.</summary>
    internal void MoveTo(Vector2 centre, float newScale, double seconds)
    {
        (assignedPosition, isDragged) = (centre, false);
        if (scale != newScale)
        {
            scale = newScale;
            ArrangeButtons();
            AdjustFontSizes(Window);
            foreach (HiddenInSmallWindow part in Window.FindAll<HiddenInSmallWindow>(includeHidden: true))
            {
                part.Node.Transparency = IsSmall ? 1 : 0;
                if (part.NextPartOffsetY > 0)
                {
                    part.Node.Parent!.Children[part.Node.Index + 1].DrawOffset = new(0, IsSmall ? part.NextPartOffsetY : 0);
                }
            }

            foreach (SmallWindowZoom part in Window.FindAll<SmallWindowZoom>(includeHidden: true))
            {
                part.Node.Zoom = IsSmall ? part.Factor : 1;
            }
        }

        if (sidePanel != null)
        {
            previousPosition = centre;
            centre = shiftedPosition = ArrangeSidePanel(sidePanel, centre, newScale);
        }

        Window.ScaleTo(scale, seconds).With(Ease.CubicOut);
        Window.MoveOnCanvasTo(centre, seconds).With(Ease.CubicOut);
        AssignedPositionChanged.Raise(seconds);
    }

    private void ArrangeButtons()
    {
        (float first, float step, float radius) = IsSmall ? (26 / scale, 52 / scale, 22.5f / scale) : (46, 66, ButtonRadius);
        for (int i = 0; i < leftButtons.Length; i++)
        {
            PlaceButton(leftButtons[i], first + i * step);
        }

        for (int i = 0; i < rightButtons.Length; i++)
        {
            PlaceButton(rightButtons[i], Window.Width - first - i * step);
        }

        foreach (Popup panel in panels)
        {
            panel.Node.Find("close")!.Scale = new(radius / ButtonRadius);
        }

        void PlaceButton(Node button, float x)
        {
            button.Box = AroundPointInParent(x, 2, ButtonRadius);
            button.Scale = new(radius / ButtonRadius);
        }

        // The title stands between them, which leaves it less room in a small window.
        float from = GetButtonsWidth(leftButtons), to = Window.Width - GetButtonsWidth(rightButtons), middle = Window.Width / 2;
        titlePlaque.Scale = new(IsSmall ? Math.Min(SmallTitleScale / scale, (to - from) / titlePlaque.Width) : 1);
        float half = titlePlaque.Width * titlePlaque.Scale.X / 2;
        titlePlaque.DrawOffset = new(IsSmall ? Math.Clamp(middle, from + half, Math.Max(from + half, to - half)) - middle : 0, 0);

        float GetButtonsWidth(Node[] buttons) => first + (buttons.Length - 1) * step + radius + ButtonGap;
    }

    /// <summary>What is added while the window is small gets texts that can be read.</summary>
    internal void AdjustFontSizes(Node parent)
    {
        foreach (Label label in parent.FindAll<Label>(includeHidden: true).Where(static label => label.Node.FindUpwards<SmallWindowZoom>() == null))
        {
            float own = originalFontSizes.Remove(label, out float before) ? before : label.FontSize, size = IsSmall ? Math.Max(own, MinTextSize / scale) : own;
            if (size != own)
            {
                originalFontSizes[label] = own;
            }

            if (label.FontSize != size)
            {
                label.FontSize = size;
            }
        }
    }
}

/// <summary>For what has room round it, and could not be read in a small window.</summary>
public sealed class SmallWindowZoom : Component
{
    public required float Factor { get; init; }
}

/// <summary>For what a small window has no room for.</summary>
public sealed class HiddenInSmallWindow : Component
{
    /// <summary>What follows it moves up by so much, into the middle of the place that both had.</summary>
    public float NextPartOffsetY { get; init; }
}
