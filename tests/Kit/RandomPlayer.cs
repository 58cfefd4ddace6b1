using System.Numerics;
using Korval.Engine;

namespace Korval.Kit;

/// <summary>Presses, drags and types at random, mostly where something can be pressed; remembers what it did.</summary>
public sealed class RandomPlayer(TestHost host, int seed)
{
    private static readonly string[] words = ["mây trắng", "12345", "", "<b>đậm</b>", "Ổi Ễnh Ỷ", "9999999999999", "a b c", "\uD83C\uDF4B", "x'; --", "maytrang"];
    private static readonly Key[] keys = [Key.Tab, Key.Enter, Key.Escape, Key.Backspace, Key.Left, Key.Right, Key.Space, Key.Home];
    private readonly Random random = new(seed);
    private readonly Queue<string> steps = new();
    private double lastChoice = host.Now;

    /// <summary>The latest steps, oldest first.</summary>
    public IEnumerable<string> Steps => steps;

    /// <summary>Controls it must not touch, such as the way out of the program.</summary>
    public Func<Control, bool> Avoids { get; init; } = static _ => false;

    /// <summary>How many game seconds without anything to press count as stuck.</summary>
    public double Patience { get; init; } = 60;

    /// <summary>He also presses twice at once, and hits Enter many times.</summary>
    public bool Hasty { get; init; }

    // Whatever fades or slides has arrived after a second.
    private void ComplainOfUnseen()
    {
        if (Unseen() is { } node)
        {
            host.Advance(1);
            if (Unseen() == node)
            {
                throw new InvalidOperationException($"'{node.Path}' takes presses and cannot be seen.");
            }
        }
    }

    private Node? Unseen() => host.Root.FindAll<IHitTarget>().Select(static target => ((Component)target).Node)
        .FirstOrDefault(node => (node.Visibility < 0.02f || IsSeenElsewhere(node)) && host.Engine.Input.CanReach(node));

    private static bool IsSeenElsewhere(Node? node) => node != null && (node.DrawOffset.Length() > 100 || IsSeenElsewhere(node.Parent));

    /// <summary>One action and the time that a quick player takes for it.</summary>
    public void Act()
    {
        ComplainOfUnseen();
        Control? choice = Choose();
        if (choice != null)
        {
            lastChoice = host.Now;
        }
        else if (host.Now - lastChoice > Patience)
        {
            throw new InvalidOperationException($"Stuck: for {Patience} s there has been nothing to press.");
        }

        int dice = random.Next(100);
        if (dice < 70 && choice != null)
        {
            Press(choice);
        }
        else if (dice < 80)
        {
            Vector2 from = Anywhere(), to = Anywhere();
            Note($"drag {from:0} to {to:0}");
            host.Drag(from, to, steps: random.Next(1, 8));
        }
        else if (dice < 88)
        {
            Key key = keys[random.Next(keys.Length)];
            Note($"key {key}");
            host.PressKey(key);
        }
        else if (dice < 92)
        {
            Vector2 at = Anywhere();
            Note($"wheel {at:0}");
            host.Engine.Input.Wheel(at, random.Next(-3, 4));
        }

        host.Advance(random.NextDouble() * (random.Next(10) == 0 ? 5 : 0.6));
    }

    // Any of those that he can reach. To look whether he can reach all of them would take longer than his whole evening.
    private Control? Choose()
    {
        Control[] usable = [.. host.Root.FindAll<Control>().Where(control => control.AcceptsInput && !Avoids(control))];
        random.Shuffle(usable);
        return Array.Find(usable, control => host.Engine.Input.CanReach(control.Node));
    }

    private void Press(Control control)
    {
        Note($"press {control.Node.Path}");
        Vector2 at = TestHost.MiddleOf(control.Node);
        int haste = Hasty ? random.Next(16) : 0;
        if (haste == 1)
        {
            Note("at once twice");
            host.Engine.Input.Press(at);
            host.Engine.Input.Release(at);
        }

        host.ClickAt(at);
        if (haste == 2)
        {
            Note("Enter many times");
            for (int i = 0; i < 12; i++)
            {
                host.PressKey(i % 4 == 3 ? Key.Space : Key.Enter);
            }
        }

        if (control is TextField && control.IsFocused)
        {
            string word = words[random.Next(words.Length)];
            Note($"type {word}");
            host.Engine.Input.Type(word);
        }
    }

    private Vector2 Anywhere() => new((float)random.NextDouble() * Host.CanvasWidth, (float)random.NextDouble() * Host.CanvasHeight);

    private void Note(string step)
    {
        steps.Enqueue($"{host.Now,9:0.00}  {step}");
        if (steps.Count > 60)
        {
            steps.Dequeue();
        }
    }
}
