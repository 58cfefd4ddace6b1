using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>A line is played or not, or it has won.</summary>
public enum MarkState { Off, On, Won }

/// <summary>How a line's mark looks in one state.</summary>
/// <param name="Face">Without the number.</param>
/// <param name="Number">Of the line.</param>
/// <param name="Zoom">How many times its size.</param>
/// <param name="Alpha">How much of it is seen.</param>
public sealed record MarkLook(Drawing Face, TextStyle Number, float Zoom = 1, float Alpha = 1);

/// <summary>The numbers of the lines beside the reels: bright where a bet lies, and shining when their line has won.</summary>
public sealed class LineMarks : Component
{
    private readonly Stake stake;
    private readonly Func<int, MarkState, MarkLook> look;
    private readonly Node[] marks;

    /// <param name="stake">Says which lines are played.</param>
    /// <param name="places">Of their middles, line by line.</param>
    /// <param name="radius">Of a mark.</param>
    /// <param name="look">Of a line in a state.</param>
    /// <param name="pressed">Gets the line; without it they cannot be pressed.</param>
    public LineMarks(Stake stake, IReadOnlyList<Vector2> places, float radius, Func<int, MarkState, MarkLook> look, Action<int>? pressed = null)
    {
        (this.stake, this.look) = (stake, look);
        marks = [.. places.Select((place, line) => new Node($"mark {line + 1}", InDisc(place.X, place.Y, radius), new Skin(), new Node("number", All, new Label($"{line + 1}", look(line, MarkState.On).Number))))];
        for (int i = 0; i < marks.Length && pressed != null; i++)
        {
            int line = i;
            marks[i].Add(new Button { Clicked = () => pressed(line), SkipsTab = true, Sound = "sl7_click" }, new PressLook { PressedScale = 0.92f });
        }
    }

    /// <summary>These have won, until others have or none.</summary>
    public IReadOnlyCollection<int> Won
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
        IReadOnlyList<int> played = stake.Free?.Lines ?? stake.Lines;
        for (int line = 0; line < marks.Length; line++)
        {
            MarkLook now = look(line, Won.Contains(line) ? MarkState.Won : played.Contains(line) ? MarkState.On : MarkState.Off);
            marks[line].Get<Skin>().Drawing = now.Face;
            marks[line].Get<Label>("number").Style = now.Number;
            marks[line].Scale = new(now.Zoom);
            marks[line].Alpha = now.Alpha;
        }
    }
}
