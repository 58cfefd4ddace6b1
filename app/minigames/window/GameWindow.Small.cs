using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>Over a card table a window has five eighths of its size or less; buttons and texts in it keep theirs as far as they can.</summary>
public sealed partial class GameWindow
{
    private const float LargestSmall = 0.625f, LeastText = 15, TitleSize = 0.7f, ButtonGap = 8;

    private readonly Dictionary<Label, float> enlarged = [];
    private Node[] left = [], right = [];
    private Vector2 given;
    private float scale = 1;
    private bool isDragged;

    /// <summary>The player has not dragged it, and no keypad or the like holds it where it is.</summary>
    internal bool IsWherePut => !isDragged && (beside == null || Vector2.Distance(Window.CanvasPosition, given) < 1);

    private bool IsWhole => Window.ToCanvasPoint(default) is { X: >= 0, Y: <= Host.CanvasHeight } && Window.ToCanvasPoint(Window.Size) is { X: <= Host.CanvasWidth, Y: >= 0 };

    /// <summary>It has got another place, and is there in so many seconds: for what stands at its side.</summary>
    public Signal<double> Moves { get; } = new();

    public bool IsSmall => scale < 1;

    /// <summary>Over a card table, where it may be so wide.</summary>
    internal float ScaleIn(float room) => Math.Min(LargestSmall, room / Window.Width);

    /// <summary>Moves it to a place of its own, in the size that the screen leaves it.</summary>
    internal void Put(Vector2 middle, float size, double seconds)
    {
        (given, isDragged) = (middle, false);
        if (scale != size)
        {
            scale = size;
            PutButtons();
            FitTexts(Window);
            foreach (WideOnly part in Window.All<WideOnly>(hiddenToo: true))
            {
                part.Node.Veil = IsSmall ? 1 : 0;
                if (part.Frees > 0)
                {
                    part.Node.Parent!.Children[part.Node.Index + 1].Lift = new(0, IsSmall ? part.Frees : 0);
                }
            }

            foreach (LargerInSmall part in Window.All<LargerInSmall>(hiddenToo: true))
            {
                part.Node.Zoom = IsSmall ? part.By : 1;
            }
        }

        if (beside != null)
        {
            before = middle;
            middle = madeRoom = RoomFor(beside, middle, size);
        }

        Window.ScaleTo(scale, seconds).With(Ease.CubicOut);
        Window.MoveOnCanvasTo(middle, seconds).With(Ease.CubicOut);
        Moves.Raise(seconds);
    }

    private void PutButtons()
    {
        (float first, float step, float radius) = IsSmall ? (26 / scale, 52 / scale, 22.5f / scale) : (46, 66, ButtonRadius);
        for (int i = 0; i < left.Length; i++)
        {
            PutButton(left[i], first + i * step);
        }

        for (int i = 0; i < right.Length; i++)
        {
            PutButton(right[i], Window.Width - first - i * step);
        }

        foreach (Popup panel in panels)
        {
            panel.Node.Find("close")!.Scale = new(radius / ButtonRadius);
        }

        void PutButton(Node button, float x)
        {
            button.Box = InDisc(x, 2, ButtonRadius);
            button.Scale = new(radius / ButtonRadius);
        }

        // The title stands between them, which leaves it less room in a small window.
        float from = End(left), to = Window.Width - End(right), middle = Window.Width / 2;
        plaque.Scale = new(IsSmall ? Math.Min(TitleSize / scale, (to - from) / plaque.Width) : 1);
        float half = plaque.Width * plaque.Scale.X / 2;
        plaque.Lift = new(IsSmall ? Math.Clamp(middle, from + half, Math.Max(from + half, to - half)) - middle : 0, 0);

        float End(Node[] buttons) => first + (buttons.Length - 1) * step + radius + ButtonGap;
    }

    /// <summary>What is added while the window is small gets texts that can be read.</summary>
    internal void FitTexts(Node added)
    {
        foreach (Label label in added.All<Label>(hiddenToo: true).Where(static label => label.Node.Above<LargerInSmall>() == null))
        {
            float own = enlarged.Remove(label, out float before) ? before : label.FontSize, size = IsSmall ? Math.Max(own, LeastText / scale) : own;
            if (size != own)
            {
                enlarged[label] = own;
            }

            if (label.FontSize != size)
            {
                label.FontSize = size;
            }
        }
    }
}

/// <summary>For what has room round it, and could not be read in a small window.</summary>
public sealed class LargerInSmall : Component
{
    public required float By { get; init; }
}

/// <summary>For what a small window has no room for.</summary>
public sealed class WideOnly : Component
{
    /// <summary>What follows it moves up by so much, into the middle of the place that both had.</summary>
    public float Frees { get; init; }
}
