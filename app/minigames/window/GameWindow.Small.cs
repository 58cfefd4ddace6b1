using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>Over a card table a window has five eighths of its size; buttons and texts in it keep theirs as far as they can.</summary>
public sealed partial class GameWindow
{
    private const float SmallScale = 0.625f, LeastText = 24;

    private readonly Dictionary<Label, float> enlarged = [];
    private Node[] left = [], right = [];
    private Vector2 given;

    /// <summary>The player has not dragged it, and nothing beside it has moved it.</summary>
    internal bool IsWherePut => Vector2.Distance(Window.CanvasPosition, given) < 1;

    public bool IsSmall { get; private set; }

    /// <summary>Moves it to a place of its own, in the size that the screen leaves it.</summary>
    internal void Put(Vector2 middle, bool small, double seconds)
    {
        given = middle;
        if (IsSmall != small)
        {
            IsSmall = small;
            Window.Find("plaque")!.Scale = new(small ? 36f / 32 : 1);
            PutButtons();
            FitTexts(Window);
            foreach (WideOnly part in Window.All<WideOnly>(hiddenToo: true))
            {
                part.Node.Veil = small ? 1 : 0;
            }
        }

        Window.ScaleTo(small ? SmallScale : 1, seconds).With(Ease.CubicOut);
        Window.MoveOnCanvasTo(middle, seconds).With(Ease.CubicOut);
    }

    internal Vector2 SizeAt(bool small) => Window.Size * (small ? SmallScale : 1);

    private void PutButtons()
    {
        (float first, float step, float radius) = IsSmall ? (42, 84, 36) : (46, 66, ButtonRadius);
        for (int i = 0; i < left.Length; i++)
        {
            PutButton(left[i], first + i * step);
        }

        for (int i = 0; i < right.Length; i++)
        {
            PutButton(right[i], Window.Width - first - i * step);
        }

        void PutButton(Node button, float x)
        {
            button.Box = InDisc(x, 2, ButtonRadius);
            button.Scale = new(radius / ButtonRadius);
        }
    }

    /// <summary>What is added while the window is small gets texts that can be read.</summary>
    internal void FitTexts(Node added)
    {
        foreach (Label label in added.All<Label>(hiddenToo: true))
        {
            if (IsSmall && label.FontSize < LeastText)
            {
                enlarged[label] = label.FontSize;
                label.FontSize = LeastText;
            }
            else if (!IsSmall && enlarged.Remove(label, out float size))
            {
                label.FontSize = size;
            }
        }
    }
}

/// <summary>For what a small window has no room for.</summary>
public sealed class WideOnly : Component;
