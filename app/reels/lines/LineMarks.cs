using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>The state of a line's mark: the player does not bet on the line, bets on the line, or has won on the line.</summary>
public enum LineMarkState { Unselected, Selected, Won }

/// <summary>The appearance of a line's mark in one state.</summary>
/// <param name="Background">The background of the number.</param>
/// <param name="Zoom">The size of the mark compared to its normal size.</param>
public sealed record LineMarkStyle(Drawing Background, TextStyle NumberStyle, float Zoom = 1, float Alpha = 1);

/// <summary>
/// The line numbers next to the reels, called marks. Marks are bright if the player bets on their line, and glow if the line has
/// won.
/// </summary>
public sealed class LineMarks : Component
{
    private readonly Stake stake;
    private readonly Func<int, LineMarkState, LineMarkStyle> getStyle;
    private readonly Node[] marks;

    /// <param name="stake">Contains the lines on which the player bets.</param>
    /// <param name="positions">The centre of each line's mark.</param>
    /// <param name="radius">The radius of a mark.</param>
    /// <param name="getStyle">Returns the style of a line's mark in a state.</param>
    /// <param name="pressed">Called with the line whose mark is clicked. If null, the marks are not buttons.</param>
    public LineMarks(
        Stake stake, IReadOnlyList<Vector2> positions, float radius, Func<int, LineMarkState, LineMarkStyle> getStyle,
        Action<int>? pressed = null)
    {
        this.stake = stake;
        this.getStyle = getStyle;
        marks = [.. positions.Select((centre, line) => new Node($"mark {line + 1}", AroundPointInParent(centre.X, centre.Y, radius),
            new DrawingView(),
            new Node("number", FillParent, new Label($"{line + 1}", getStyle(line, LineMarkState.Selected).NumberStyle))))];
        for (int i = 0; i < marks.Length && pressed != null; i++)
        {
            int line = i;
            Button button = new() { Clicked = () => pressed(line), IsSkippedByTab = true, ClickSound = "sl7_click" };
            marks[i].Add(button, new PressableLook { HoverScale = 1.1f, PressedScale = 0.92f });
        }
    }

    /// <summary>The lines whose marks are shown as winning.</summary>
    public IReadOnlyCollection<int> WinningLines
    {
        get;
        set
        {
            field = value;
            Show();
        }
    }
    = [];

    protected override void OnCreated()
    {
        Node.Add(marks);
        stake.Changed.Listen(UntilDestroyed, _ => Show());
        Show();
    }

    private void Show()
    {
        IReadOnlyList<int> playedLines = stake.FreeSpins?.Lines ?? stake.Lines;
        for (int line = 0; line < marks.Length; line++)
        {
            LineMarkState state = LineMarkState.Unselected;
            if (WinningLines.Contains(line))
            {
                state = LineMarkState.Won;
            }
            else if (playedLines.Contains(line))
            {
                state = LineMarkState.Selected;
            }

            LineMarkStyle style = getStyle(line, state);
            marks[line].Get<DrawingView>().Drawing = style.Background;
            marks[line].Get<Label>("number").Style = style.NumberStyle;
            marks[line].Scale = new(style.Zoom);
            marks[line].Alpha = style.Alpha;
        }
    }
}
