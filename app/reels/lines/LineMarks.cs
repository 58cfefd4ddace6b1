using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>A line is played or not, or it has won.</summary>
public enum LineMarkState { Off, On, Won }

/// <summary>How a line's mark looks in one state.</summary>
/// <param name="Face">Without the number.</param>
/// <param name="NumberStyle">Of the line.</param>
/// <param name="Zoom">How many times its size.</param>
/// <param name="Alpha">How much of it is seen.</param>
public sealed record LineMarkStyle(Drawing Face, TextStyle NumberStyle, float Zoom = 1, float Alpha = 1);

/// <summary>The numbers of the lines beside the reels: bright where a bet lies, and shining when their line has won.</summary>
public sealed class LineMarks : Component
{
    private readonly Stake stake;
    private readonly Func<int, LineMarkState, LineMarkStyle> getStyle;
    private readonly Node[] marks;

    /// <param name="stake">Says which lines are played.</param>
    /// <param name="positions">Of their middles, line by line.</param>
    /// <param name="radius">Of a mark.</param>
    /// <param name="getStyle">Of a line in a state.</param>
    /// <param name="pressed">Gets the line; without it they cannot be pressed.</param>
    public LineMarks(Stake stake, IReadOnlyList<Vector2> positions, float radius, Func<int, LineMarkState, LineMarkStyle> getStyle, Action<int>? pressed = null)
    {
        (this.stake, this.getStyle) = (stake, getStyle);
        marks = [.. positions.Select((place, line) => new Node($"mark {line + 1}", AroundPointInParent(place.X, place.Y, radius), new DrawingView(), new Node("number", FillParent, new Label($"{line + 1}", getStyle(line, LineMarkState.On).NumberStyle))))];
        for (int i = 0; i < marks.Length && pressed != null; i++)
        {
            int line = i;
            marks[i].Add(new Button { Clicked = () => pressed(line), IsSkippedByTab = true, ClickSound = "sl7_click" }, new PressLook { PressedScale = 0.92f });
        }
    }

    /// <summary>These have won, until others have or none.</summary>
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
        IReadOnlyList<int> played = stake.FreeSpins?.Lines ?? stake.Lines;
        for (int line = 0; line < marks.Length; line++)
        {
            LineMarkStyle now = getStyle(line, WinningLines.Contains(line) ? LineMarkState.Won : played.Contains(line) ? LineMarkState.On : LineMarkState.Off);
            marks[line].Get<DrawingView>().Drawing = now.Face;
            marks[line].Get<Label>("number").Style = now.NumberStyle;
            marks[line].Scale = new(now.Zoom);
            marks[line].Alpha = now.Alpha;
        }
    }
}
