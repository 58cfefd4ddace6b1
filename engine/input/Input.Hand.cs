using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// What comes under a hand that rests. Nobody reacts within a quarter of a second: a press then is meant for what was
/// there before, and does nothing. Who has moved onto something means it, unless it has opened by itself.
/// </summary>
public sealed partial class Input
{
    private const double Reaction = 0.25;

    /// <summary>
    /// Who has pressed something and waits so long for its answer presses once more: he needs longer to see what that has brought
    /// there. Sooner comes what the press itself opens, later what belongs to another turn.
    /// </summary>
    private const double SlowAnswer = 0.3, LatestAnswer = 2.5, SeesAnswer = 0.5;

    /// <summary>Who presses on sooner, where he has pressed something else, has not looked yet.</summary>
    private const double Pause = 0.4;

    /// <summary>After so long he means it all the same.</summary>
    private const double LongestSeries = 1;

    /// <summary>Who types on, or presses Enter once more, does not look at the screen for so long.</summary>
    private const double LooksUp = 0.7;

    /// <summary>How long after a turn of the wheel he himself has moved what comes: it glides to its place.</summary>
    private const double WheelMoves = 0.3;

    /// <summary>The place of the mouse, or where a finger has pressed last.</summary>
    private Vector2 hand = new(-1000);

    /// <summary>What takes a press there, where the hand was when it came, and when that was.</summary>
    private (Component? Taker, Vector2 Hand, double Came) under = (null, default, double.NegativeInfinity);

    /// <summary>What has come by itself, when, and how long it takes to see it.</summary>
    private readonly List<(Node Node, double Came, double Seconds, bool Pale)> strange = [];

    private double wheeled = double.NegativeInfinity;

    /// <summary>The last deed was to choose something, with a press or with Tab: Enter is for that, however new it is.</summary>
    private bool hasChosen;

    /// <summary>The path of the button that Enter has pressed last.</summary>
    private string entered = "";

    /// <summary>When Enter was for something, or a letter for nothing.</summary>
    private double keyed = double.NegativeInfinity;

    /// <summary>
    /// Something has come by itself, where a hand may be on its way to what was there: until it can have been seen, no press
    /// counts for anything in it, and no key that presses a button there. A control of the node itself is pale as long.
    /// </summary>
    /// <param name="pale">Not for a switch, which shows at once what the press before has made of it.</param>
    public void HoldOff(Node node, double seconds = Reaction, bool pale = true)
    {
        strange.Add((node, host.Now, seconds, pale));
        ShowHeldOff();
    }

    private void ShowHeldOff()
    {
        foreach ((Node node, _, _, _) in strange)
        {
            foreach (Component component in node.Components)
            {
                (component as Control)?.HeldOff = strange.Exists(entry => entry.Pale && entry.Node == node && IsUnseen(entry.Came, entry.Seconds));
            }
        }

        strange.RemoveAll(entry => !IsUnseen(entry.Came, entry.Seconds)); // for good: who presses on by then has seen it
    }

    /// <summary>He has pressed this last, and his hand is still there; or his keys are on it.</summary>
    public bool RestsOn(Control control) => control == pressed.Taker && IsWherePressed || control.IsFocused;

    internal bool IsStrange(Component taker) => strange.Exists(entry => IsUnseen(entry.Came, entry.Seconds) && taker.Node.IsIn(entry.Node));

    private double TimeToSee => under.Came - pressed.When is >= SlowAnswer and <= LatestAnswer && IsWherePressed && !GoesOnBack ? SeesAnswer : Reaction;

    private bool GoesOnBack => (pressed.Taker, under.Taker) is (Control { LeadsBack: true }, Control { LeadsBack: true });

    private bool IsUnseen(double came, double seconds = Reaction) => host.Now < came + (GoesOnPressing ? LongestSeries : seconds);

    private bool GoesOnPressing => host.Now < released + Pause && IsWherePressed;

    private bool IsWherePressed => Vector2.Distance(hand, pressed.Hand) < DragThreshold;

    // In each frame, and after each click: what lies there can change by itself.
    private void WatchHand()
    {
        if (strange.Count > 0)
        {
            ShowHeldOff();
        }

        Component? taker = TakerOf(NodeAt(hand));
        if (taker != under.Taker)
        {
            under = (taker, hand, host.Now < wheeled + WheelMoves ? double.NegativeInfinity : host.Now);
        }
    }

    private void MoveHand(Pointer pointer)
    {
        bool isMouse = pointer.Id == Pointer.Mouse;
        if (!isMouse && Vector2.Distance(pointer.Position, hand) < DragThreshold)
        {
            return; // it presses the same place again
        }

        hand = pointer.Position;
        Component? taker = TakerOf(pointer.Over);
        if (taker != under.Taker || Vector2.Distance(hand, under.Hand) >= DragThreshold)
        {
            under = (taker, hand, double.NegativeInfinity);
        }
    }

    private Component? TakerOf(Node? node)
    {
        FindTakers(node, PointerStep.Click, takers);
        return takers is [var first, ..] && first is not Control { IsUsable: false } ? first : null;
    }

    private bool IsMeantForAnother(Component taker) => IsStrange(taker) || (taker == under.Taker && IsUnseen(under.Came, TimeToSee) && !IsPressedAgain(taker));

    // Who presses the same thing once more means it, also where it has been made anew.
    private bool IsPressedAgain(Component taker) =>
        taker == pressed.Taker || pressed.Taker is not { IsLive: true } && taker.Node.Path == pressed.Path;

    /// <summary>
    /// Enter is held back from a button that has only just come, unless it was pressed last, or he has just chosen something or
    /// typed what makes it ready.
    /// </summary>
    internal bool MayEnter(Button button)
    {
        if (TypesOn(button) || !hasChosen && button.Node.Path != entered && button.ReadySince > LastLetter && host.Now < button.ReadySince + Reaction)
        {
            return false;
        }

        Enter(button);
        return true;
    }

    // A box that only tells something can be sent away unread.
    private bool TypesOn(Control control) =>
        host.Now < keyed + LooksUp && control.Node.Path != entered && Panes.Of(control.Node) is not { IsOnlyWay: true };

    private void Enter(Control control) => (entered, keyed) = (control.Node.Path, host.Now);
}
