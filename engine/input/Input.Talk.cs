namespace Korval.Engine;

/// <summary>
/// Letters are for whom he talks to, whatever he has pressed since: who writes in a chat, moves a card and writes on is read.
/// </summary>
public sealed partial class Input
{
    /// <summary>The fields that keep the keys of their window, the one in which he was last at the end.</summary>
    private readonly List<TextField> talks = [];

    /// <summary>What hears the letters that are typed now; none if nothing does.</summary>
    internal Control? Listener => Focus == null ? Talk : Focus.TakesText ? Focus : null;

    // Another window can lie over half of it.
    private TextField? Talk => talks.FindLast(static line => line.IsUsable) is { } talk && (CanReach(talk.Node, new(0.05f, 0.5f)) || CanReach(talk.Node, new(0.95f, 0.5f))) ? talk : null;

    // A pad of digits has no use for letters. A digit could be meant for another window, and is never said to others in place of that.
    private void GoBackToTalk(string text)
    {
        bool isFree = Focus == null, isOnPad = Focus is { KeepsKeys: true } and not TextField;
        if (text.Length > 0 && (isFree || isOnPad) && Talk is { } last
            && (char.IsLetter(text[0]) || isFree && (char.IsDigit(text[0]) ? !IsForWindow(last) : last.Text.Length > 0))) // a space begins no line
        {
            if (isOnPad && IsTyping)
            {
                Focus!.OnText(text); // what he has typed there belongs to the same sentence
            }

            SetFocus(last);
        }
    }

    // One that he has touched since he was there, and that takes a text, or did before its pad has closed under his hands.
    private bool IsForWindow(TextField last)
    {
        long then = Panes.Of(last.Node)?.Touched ?? 0;
        return host.Panes.All.Any(pane => pane.Touched > then && pane.Node.All<Control>(hiddenToo: true).Any(static control => control.TakesText));
    }

    // A line that he has begun goes out, but not with the second half of a double press.
    private void GoBackToLine()
    {
        bool isPressedAgain = entered.Length > 0 && host.Now < keyed + LooksUp;
        if (Focus == null && !isPressedAgain && Talk is { } line && !string.IsNullOrWhiteSpace(line.Text))
        {
            SetFocus(line);
        }
    }
}
