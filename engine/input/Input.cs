using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// What the player does, handed to the nodes at the start of each frame. Positions are canvas units, y upward.
/// </summary>
public sealed partial class Input(Host host)
{
    /// <summary>How far a pressed pointer moves before it drags, on a screen of ordinary density.</summary>
    public const float LeastDrag = 10;

    /// <summary>How far it moves on this one: on a dense screen a finger that means to press slips farther.</summary>
    public float DragThreshold { get; set => field = Math.Max(LeastDrag, value); } = LeastDrag;

    private readonly Queue<Action> queue = [];
    private readonly Dictionary<int, Pointer> pointers = [];
    private readonly List<Component> chain = [], takers = [];

    /// <summary>What he has pressed, and what writing has taken the keys from, the latest last: Tab goes on from there.</summary>
    private readonly List<Control> trail = [];

    /// <summary>What was pressed last, its path, where the hand was, and when.</summary>
    private (Component? Taker, string Path, Vector2 Hand, double When) pressed = (null, "", default, double.NegativeInfinity);

    /// <summary>When a pointer was let go last.</summary>
    private double released = double.NegativeInfinity;

    /// <summary>When the player has last pressed or typed anything.</summary>
    public double LastDeed { get; private set; }

    /// <summary>He is in the midst of a text: whatever opens now has come by itself.</summary>
    internal bool IsTyping { get; private set; }

    /// <summary>When the last letter went into a text.</summary>
    internal double LastLetter { get; private set; } = double.NegativeInfinity;

    /// <summary>Told of whatever takes a press, a key or a letter, for those who watch over the player.</summary>
    public Action<Component>? Taken { get; set; }

    public Pointer Mouse => At(Pointer.Mouse);

    /// <summary>The control that the keyboard talks to.</summary>
    public Control? Focus { get; private set; }

    /// <summary>The focus came from the keyboard, so that it is shown.</summary>
    public bool FocusVisible { get; private set; }

    // A control that waits or is locked keeps the focus, but takes no keys.
    private Control? Typist => Focus is { IsUsable: true } ? Focus : null;

    public IClipboard Clipboard { get; set; } = new OwnClipboard();

    // ---- from the window, the tests and the random player

    public void Press(Vector2 at, int id = Pointer.Mouse) => Do(() =>
    {
        (IsTyping, hasChosen, keyed) = (false, true, double.NegativeInfinity);
        DoPress(At(id), at);
    });
    public void Move(Vector2 at, int id = Pointer.Mouse) => queue.Enqueue(() => DoMove(At(id), at));
    public void Release(Vector2 at, int id = Pointer.Mouse) => queue.Enqueue(() => DoRelease(At(id), at));
    public void Wheel(Vector2 at, float steps) => queue.Enqueue(() => DoWheel(Mouse, at, steps));
    public void Type(string text) => Do(() =>
    {
        GoBackToTalk(text);
        if (Typist is { } typist)
        {
            (IsTyping, LastLetter, keyed) = (true, host.Now, double.NegativeInfinity);
            Taken?.Invoke(typist);
            typist.OnText(text);
        }
    });

    /// <summary>Letters that are still being composed; empty when done.</summary>
    public void Compose(string text) => queue.Enqueue(() =>
    {
        GoBackToTalk(text);
        if (Typist is { } typist)
        {
            (IsTyping, LastLetter) = text.Length > 0 ? (true, host.Now) : (IsTyping, LastLetter);
            typist.OnCompose(text);
        }
    });

    /// <summary>He goes to another program.</summary>
    public void EndWord() => queue.Enqueue(() => Focus?.EndWord());

    public void PressKey(Key key, KeyModifiers with = KeyModifiers.None) => Do(() => DoKey(key, with));

    private void Do(Action deed) => queue.Enqueue(() =>
    {
        LastDeed = host.Now;
        deed();
    });

    internal void Flush()
    {
        WatchHand();
        while (queue.TryDequeue(out Action? step))
        {
            host.Guard(host.Root, step);
        }

        // What lies under a resting mouse can change by itself.
        if (pointers.TryGetValue(Pointer.Mouse, out Pointer? mouse))
        {
            Hover(mouse);
        }
    }

    private Pointer At(int id) => pointers.TryGetValue(id, out Pointer? pointer) ? pointer : pointers[id] = new(id);

    // ---- pointers

    private void DoPress(Pointer pointer, Vector2 at)
    {
        Focus?.EndWord();
        Place(pointer, at);
        MoveHand(pointer);
        pointer.PressedAt = at;
        pointer.IsDown = true;
        pointer.IsDragging = false;
        FindTakers(pointer.Over, PointerStep.Press, pointer.Pressed);
        FindTakers(pointer.Over, PointerStep.Click, pointer.Clickable);
        FindTakers(pointer.Over, PointerStep.DragBegin, pointer.Dragged);
        Component? taker = pointer.Clickable.FirstOrDefault();
        if (taker != null && IsMeantForAnother(taker))
        {
            pointer.Clickable.Clear();
            released = host.Now; // he goes on pressing, also while he holds it
        }
        else
        {
            pressed = taker == null ? pressed : (taker, taker.Node.Path, hand, host.Now);
            if (taker is Control { TakesFocus: true } control)
            {
                PutLast(trail, control);
            }

            host.Panes.Touch(pointer.Over);
            if (Focus?.Node != pointer.Over)
            {
                SetFocus(Panes.Of(pointer.Over)?.Node.All<Control>().LastOrDefault(static control => control is { KeepsKeys: true, IsUsable: true }));
            }
        }

        pointer.FoundOff = pointer.Clickable.Exists(IsOff); // by now: an unfinished word that the press has ended can have made it ready
        Send(pointer.Pressed, PointerStep.Press, pointer);
    }

    private void DoMove(Pointer pointer, Vector2 at)
    {
        Place(pointer, at);
        if (pointer.Id == Pointer.Mouse)
        {
            MoveHand(pointer);
        }

        if (!pointer.IsDown || !pointer.Dragged.Exists(static component => component.IsLive))
        {
            return;
        }

        if (!pointer.IsDragging && Vector2.Distance(at, pointer.PressedAt) >= DragThreshold)
        {
            pointer.IsDragging = true;
            pointer.Clickable.Clear();
            Send(pointer.Dragged, PointerStep.DragBegin, pointer);
        }

        if (pointer.IsDragging)
        {
            Send(pointer.Dragged, PointerStep.Drag, pointer);
        }
    }

    private void DoRelease(Pointer pointer, Vector2 at)
    {
        if (!pointer.IsDown)
        {
            return;
        }

        Place(pointer, at);
        pointer.IsDown = false;
        bool wasDragging = pointer.IsDragging;
        pointer.IsDragging = false;

        // What took the press also gets the release, even if it was hidden meanwhile.
        Send(pointer.Pressed, PointerStep.Release, pointer);
        FindTakers(pointer.Over, PointerStep.Click, takers);
        pointer.Clickable.RemoveAll(component => !takers.Contains(component));
        if (pointer.FoundOff && !pointer.Clickable.Exists(IsOff))
        {
            pointer.Clickable.Clear(); // it has come back meanwhile: he cannot have meant that
        }

        released = host.Now;
        Send(pointer.Clickable, PointerStep.Click, pointer);
        if (wasDragging)
        {
            Send(pointer.Dragged, PointerStep.DragEnd, pointer);
        }

        pointer.Pressed.Clear();
        pointer.Clickable.Clear();
        pointer.Dragged.Clear();
        if (pointer.Id != Pointer.Mouse)
        {
            pointer.Over = null;
            SetHovered(pointer, []);
            pointers.Remove(pointer.Id);
        }

        WatchHand();
    }

    private static bool IsOff(Component component) => component is ClickControl control && (control.LooksOff || !control.IsUsable);

    private void DoWheel(Pointer pointer, Vector2 at, float steps)
    {
        Place(pointer, at);
        wheeled = host.Now;
        pointer.Wheel = steps;
        FindTakers(pointer.Over, PointerStep.Wheel, takers);
        Send(takers, PointerStep.Wheel, pointer);
        pointer.Wheel = 0;
    }

    private void Place(Pointer pointer, Vector2 at)
    {
        pointer.Delta = at - pointer.Position;
        pointer.Position = at;
        Hover(pointer);
    }

    private void Hover(Pointer pointer)
    {
        pointer.Over = NodeAt(pointer.Position);
        chain.Clear();
        for (Node? node = pointer.Over; node != null; node = node.Parent)
        {
            for (int i = 0; i < node.Components.Count; i++)
            {
                if (node.Components[i] is { IsOn: true } component && component.Takes(PointerStep.Enter))
                {
                    chain.Add(component);
                }
            }
        }

        SetHovered(pointer, chain);
    }

    private void SetHovered(Pointer pointer, List<Component> now)
    {
        for (int i = pointer.Hovered.Count - 1; i >= 0; i--)
        {
            Component component = pointer.Hovered[i];
            if (!now.Contains(component))
            {
                pointer.Hovered.RemoveAt(i);
                Send(component, PointerStep.Leave, pointer);
            }
        }

        for (int i = 0; i < now.Count; i++)
        {
            if (!pointer.Hovered.Contains(now[i]))
            {
                pointer.Hovered.Add(now[i]);
                Send(now[i], PointerStep.Enter, pointer);
            }
        }
    }

    private void Send(List<Component> to, PointerStep step, Pointer pointer)
    {
        for (int i = 0; i < to.Count; i++)
        {
            // A click can hide or end the node: its other components hear no more of it.
            if (step != PointerStep.Click || to[i].IsOn)
            {
                if (step is PointerStep.Press or PointerStep.Click)
                {
                    Taken?.Invoke(to[i]);
                }

                Send(to[i], step, pointer);
            }
        }
    }

    private void Send(Component to, PointerStep step, Pointer pointer)
    {
        if (to.IsLive)
        {
            try
            {
                to.OnPointer(step, pointer);
            }
            catch (Exception fault)
            {
                host.Report(to.IsLive ? to.Node : host.Root, fault);
            }
        }
    }

    /// <summary>All on the nearest node at which anything takes the step: what lies beside a button hears of the press as well.</summary>
    private static void FindTakers(Node? from, PointerStep step, List<Component> found)
    {
        found.Clear();
        for (Node? node = from; node != null && found.Count == 0; node = node.Parent)
        {
            for (int i = 0; i < node.Components.Count; i++)
            {
                if (node.Components[i] is { IsOn: true } component && component.Takes(step))
                {
                    found.Add(component);
                }
            }
        }
    }

    // ---- keyboard

    public void SetFocus(Control? control, bool visible = false)
    {
        Control? before = Focus;
        if (before == control)
        {
            FocusVisible |= visible;
            return;
        }

        if (control != null)
        {
            host.Panes.Touch(control.Node);
        }

        Focus = control;
        if (control is TextField { KeepsKeys: true } field)
        {
            PutLast(talks, field);
        }

        FocusVisible = visible;
        if (before is { IsLive: true })
        {
            before.EndWord();
            before.OnFocus(false);
        }

        control?.OnFocus(true);
    }

    private void DoKey(Key key, KeyModifiers with)
    {
        IsTyping &= key is not (Key.Enter or Key.Escape or Key.Tab);
        hasChosen = key == Key.Tab || (hasChosen && key == Key.Enter);
        if (key is Key.Tab or Key.Escape)
        {
            keyed = double.NegativeInfinity;
        }
        else if (key >= Key.Letter && !with.HasFlag(KeyModifiers.Control) && Typist is not { TakesText: true })
        {
            (entered, keyed) = ("", host.Now);
            if (Focus is { TakesText: false } button && Talk != null)
            {
                PutLast(trail, button);
                SetFocus(null); // who writes means no button: what follows is for the chat, and Space is no press
            }
        }

        if (key == Key.Enter)
        {
            GoBackToLine();
        }

        if (Typist is { } typist && MayHear(typist, key) && typist.OnKey(key, with))
        {
            if (key == Key.Enter)
            {
                Enter(typist);
            }
            else if (typist.TakesText)
            {
                keyed = double.NegativeInfinity; // he writes there, be it with what he has copied
            }

            Taken?.Invoke(typist);
            return;
        }

        switch (key)
        {
            case Key.Tab:
                FocusNext(back: with.HasFlag(KeyModifiers.Shift));
                break;
            case Key.Enter:
                host.Panes.PressEnter();
                hasChosen = false;
                break;
            case Key.Escape:
                host.Panes.PressEscape();
                break;
        }
    }

    // Into a field that something has covered he can type on, but nothing there acts.
    private bool MayHear(Control typist, Key key) =>
        typist.TakesText && key != Key.Enter || CanReach(typist.Node) && (key != Key.Enter || !TypesOn(typist));

    private static void PutLast<T>(List<T> touched, T control) where T : Control
    {
        touched.RemoveAll(before => before == control || !before.IsLive);
        touched.Add(control);
    }

    private void FocusNext(bool back)
    {
        List<Control> stops = [.. host.Root.All<Control>().Where(control => control.TakesFocus && control.IsUsable && CanReach(control.Node)).OrderBy(static control => control.IsLastStop)];
        if (stops.Count == 0)
        {
            return;
        }

        Control? from = Focus ?? trail.FindLast(control => stops.Contains(control) && Panes.Of(control.Node) == host.Panes.Touched);
        int at = from == null ? -1 : stops.IndexOf(from);
        if (at < 0)
        {
            int first = Math.Max(0, stops.FindIndex(stop => Panes.Of(stop.Node) == host.Panes.Touched));
            at = back ? first : first - 1;
        }

        SetFocus(stops[(at + (back ? -1 : 1) + stops.Count) % stops.Count], visible: true);
    }
}
