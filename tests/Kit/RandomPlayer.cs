using System.Numerics;
using Korval.Engine;

namespace Korval.Kit;

/// <summary>Clicks, drags and types at random, mostly on usable controls, and records the latest steps.</summary>
public sealed class RandomPlayer(TestHost host, int seed)
{
    private static readonly string[] sampleTexts = ["mây trắng", "12345", "", "<b>đậm</b>", "Ổi Ễnh Ỷ", "9999999999999", "a b c", "\uD83C\uDF4B", "x'; --", "maytrang"];
    private static readonly Key[] testedKeys = [Key.Tab, Key.Enter, Key.Escape, Key.Backspace, Key.Left, Key.Right, Key.Space, Key.Home];
    private readonly Random random = new(seed);
    private readonly Queue<string> steps = new();
    private double lastControlFoundTime = host.Now;

    /// <summary>The latest steps, oldest first.</summary>
    public IEnumerable<string> Steps => steps;

    /// <summary>Returns true for controls that the player must not click, such as the button that closes the program.</summary>
    public Func<Control, bool> ShouldAvoid { get; init; } = static _ => false;

    /// <summary>The test fails if the player finds no usable control for this number of simulated seconds.</summary>
    public double MaxIdleSeconds { get; init; } = 60;

    /// <summary>Whether the player sometimes clicks twice in the same frame, or presses Enter many times in a row.</summary>
    public bool PressesRepeatedly { get; init; }

    // An invisible node is reported only if it is still invisible after a second, because it can be fading in or moving.
    private void CheckForInvisibleClickTargets()
    {
        if (FindInvisibleClickTarget() is { } node)
        {
            host.Advance(1);
            if (FindInvisibleClickTarget() == node)
            {
                throw new InvalidOperationException($"'{node.Path}' is invisible but can be clicked.");
            }
        }
    }

    private Node? FindInvisibleClickTarget() => host.Root.FindAll<IHitTarget>().Select(static target => ((Component)target).Node)
        .FirstOrDefault(node => (node.EffectiveOpacity < 0.02f || IsDrawnFarAway(node)) && host.Engine.Input.IsReachable(node));

    private static bool IsDrawnFarAway(Node? node) => node != null && (node.DrawOffset.Length() > 100 || IsDrawnFarAway(node.Parent));

    /// <summary>Performs one random action, then advances the clock by up to five seconds.</summary>
    public void TakeStep()
    {
        CheckForInvisibleClickTargets();
        Control? control = ChooseControl();
        if (control != null)
        {
            lastControlFoundTime = host.Now;
        }
        else if (host.Now - lastControlFoundTime > MaxIdleSeconds)
        {
            throw new InvalidOperationException($"The player has found no usable control for {MaxIdleSeconds} s.");
        }

        int actionRoll = random.Next(100);
        if (actionRoll < 70 && control != null)
        {
            Press(control);
        }
        else if (actionRoll < 80)
        {
            Vector2 from = GetRandomPoint(), to = GetRandomPoint();
            RecordStep($"drag from {from:0} to {to:0}");
            host.Drag(from, to, steps: random.Next(1, 8));
        }
        else if (actionRoll < 88)
        {
            Key key = testedKeys[random.Next(testedKeys.Length)];
            RecordStep($"press {key}");
            host.PressKey(key);
        }
        else if (actionRoll < 92)
        {
            Vector2 point = GetRandomPoint();
            RecordStep($"turn the mouse wheel at {point:0}");
            host.Engine.Input.TurnWheel(point, random.Next(-3, 4));
        }
        else if (host.Engine.Panes.OpenPanes.Any())
        {
            RecordStep("press Escape to close a pane"); // otherwise open panes would accumulate
            host.PressKey(Key.Escape);
        }

        host.Advance(random.NextDouble() * (random.Next(10) == 0 ? 5 : 0.6));
    }

    // Returns a random control that a click can reach. Controls whose paths differ only in numbers, such as all seats of a table, count as
    // one, because they would otherwise get most of the clicks. IsReachable is slow, so it is not called for all controls.
    private Control? ChooseControl()
    {
        Control[] usableControls = [.. host.Root.FindAll<Control>().Where(control => control.AcceptsInput && !ShouldAvoid(control))];
        random.Shuffle(usableControls);
        return usableControls.GroupBy(static control => string.Concat(control.Node.Path.Where(static character => !char.IsDigit(character))))
            .OrderBy(_ => random.Next())
            .SelectMany(static similarControls => similarControls)
            .FirstOrDefault(control => host.Engine.Input.IsReachable(control.Node));
    }

    private void Press(Control control)
    {
        RecordStep($"click {control.Node.Path}");
        Vector2 point = TestHost.GetCentre(control.Node);
        int repetitionRoll = PressesRepeatedly ? random.Next(16) : 0;
        if (repetitionRoll == 1)
        {
            RecordStep("click twice in the same frame");
            host.Engine.Input.Press(point);
            host.Engine.Input.Release(point);
        }

        host.ClickAt(point);
        if (repetitionRoll == 2)
        {
            RecordStep("press Enter and Space many times");
            for (int i = 0; i < 12; i++)
            {
                host.PressKey(i % 4 == 3 ? Key.Space : Key.Enter);
            }
        }

        if (control is TextField && control.IsFocused)
        {
            string text = sampleTexts[random.Next(sampleTexts.Length)];
            RecordStep($"type {text}");
            host.Engine.Input.TypeText(text);
        }
    }

    private Vector2 GetRandomPoint() => new((float)random.NextDouble() * Host.CanvasWidth, (float)random.NextDouble() * Host.CanvasHeight);

    private void RecordStep(string step)
    {
        steps.Enqueue($"{host.Now,9:0.00}  {step}");
        if (steps.Count > 60)
        {
            steps.Dequeue();
        }
    }
}
