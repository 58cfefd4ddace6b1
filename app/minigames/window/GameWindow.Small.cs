using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>
/// Over a card table, a window shrinks to at most five eighths of its size. Its buttons and texts shrink less, so that they stay readable.
/// </summary>
public sealed partial class GameWindow
{
    private const float MaxScaleOverTable = 0.625f, MinTextSize = 15, TitleScaleOverTable = 0.7f, ButtonGap = 8;

    private readonly Dictionary<Label, float> originalFontSizes = [];
    private Node[] leftButtons = [], rightButtons = [];
    private Vector2 assignedPosition;
    private float scale = 1;
    private bool hasBeenDragged;

    /// <summary>
    /// Whether the window is at its assigned position. False if the player has dragged the window, or if it has moved
    /// to make room for a side panel.
    /// </summary>
    internal bool IsAtAssignedPosition =>
        !hasBeenDragged && (sidePanel == null || Vector2.Distance(Window.CanvasPosition, assignedPosition) < 1);

    private bool IsFullyOnCanvas =>
        Window.ToCanvasPoint(default) is { X: >= 0, Y: <= Host.CanvasHeight }
        && Window.ToCanvasPoint(Window.Size) is { X: <= Host.CanvasWidth, Y: >= 0 };

    /// <summary>Raised when the window moves to a new assigned position, with the duration of the movement in seconds.</summary>
    public Signal<double> AssignedPositionChanged { get; } = new();

    public bool IsSmall => scale < 1;

    /// <summary>Returns the scale for a window over a card table, given the available width.</summary>
    internal float GetScaleOverTable(float availableWidth) => Math.Min(MaxScaleOverTable, availableWidth / Window.Width);

    /// <summary>Moves the window to an assigned position and gives it a new scale.</summary>
    internal void MoveTo(Vector2 centre, float newScale, double seconds)
    {
        assignedPosition = centre;
        hasBeenDragged = false;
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
                    part.Node.Parent!.Children[part.Node.SiblingIndex + 1].DrawOffset = new(0, IsSmall ? part.NextPartOffsetY : 0);
                }
            }

            foreach (SmallWindowZoom part in Window.FindAll<SmallWindowZoom>(includeHidden: true))
            {
                part.Node.Zoom = IsSmall ? part.Factor : 1;
            }
        }

        if (sidePanel != null)
        {
            positionBeforeSidePanel = centre;
            positionNextToSidePanel = ArrangeSidePanel(sidePanel, centre, newScale);
            centre = positionNextToSidePanel;
        }

        Window.ScaleTo(scale, seconds).With(Ease.CubicOut);
        Window.MoveOnCanvasTo(centre, seconds).With(Ease.CubicOut);
        AssignedPositionChanged.Raise(seconds);
    }

    private void ArrangeButtons()
    {
        (float firstX, float step, float radius) = IsSmall ? (26 / scale, 52 / scale, 22.5f / scale) : (46, 66, ButtonRadius);
        for (int i = 0; i < leftButtons.Length; i++)
        {
            PlaceButton(leftButtons[i], firstX + i * step);
        }

        for (int i = 0; i < rightButtons.Length; i++)
        {
            PlaceButton(rightButtons[i], Window.Width - firstX - i * step);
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

        // The title stands between the buttons. In a small window, the title may have to shrink or move to fit between them.
        float minX = GetButtonsWidth(leftButtons);
        float maxX = Window.Width - GetButtonsWidth(rightButtons);
        float centreX = Window.Width / 2;
        titlePlaque.Scale = new(IsSmall ? Math.Min(TitleScaleOverTable / scale, (maxX - minX) / titlePlaque.Width) : 1);
        float halfTitleWidth = titlePlaque.Width * titlePlaque.Scale.X / 2;
        float minTitleX = minX + halfTitleWidth;
        float maxTitleX = Math.Max(minTitleX, maxX - halfTitleWidth);
        titlePlaque.DrawOffset = new(IsSmall ? Math.Clamp(centreX, minTitleX, maxTitleX) - centreX : 0, 0);

        float GetButtonsWidth(Node[] buttons) => firstX + (buttons.Length - 1) * step + radius + ButtonGap;
    }

    /// <summary>Enlarges texts that would be too small to read in a small window. Must also be called for nodes that are added later.</summary>
    internal void AdjustFontSizes(Node parent)
    {
        IEnumerable<Label> labels = parent.FindAll<Label>(includeHidden: true)
            .Where(static label => label.Node.FindUpwards<SmallWindowZoom>() == null);
        foreach (Label label in labels)
        {
            float originalSize = originalFontSizes.Remove(label, out float storedSize) ? storedSize : label.FontSize;
            float size = IsSmall ? Math.Max(originalSize, MinTextSize / scale) : originalSize;
            if (size != originalSize)
            {
                originalFontSizes[label] = originalSize;
            }

            if (label.FontSize != size)
            {
                label.FontSize = size;
            }
        }
    }
}

/// <summary>Enlarges a part of a small window that would otherwise be unreadable. There must be free space around the part.</summary>
public sealed class SmallWindowZoom : Component
{
    public required float Factor { get; init; }
}

/// <summary>Hides a part that does not fit into a small window.</summary>
public sealed class HiddenInSmallWindow : Component
{
    /// <summary>How far the next part moves up while this part is hidden.</summary>
    public float NextPartOffsetY { get; init; }
}
