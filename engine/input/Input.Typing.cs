namespace Korval.Engine;

/// <summary>
/// Letters are for whom he talks to, whatever he has pressed since: who writes in a chat, moves a card and writes on is read.
/// </summary>
public sealed partial class Input
{
    /// <summary>The fields that keep the keys of their window, the one in which he was last at the end.</summary>
    private readonly List<TextField> chatFields = [];

    /// <summary>What hears the letters that are typed now; none if nothing does.</summary>
    internal Control? TextReceiver => Focus == null ? ActiveChatField : Focus.AcceptsText ? Focus : null;

    // Another window can lie over half of it.
    private TextField? ActiveChatField => chatFields.FindLast(static line => line.AcceptsInput) is { } talk && (CanReach(talk.Node, new(0.05f, 0.5f)) || CanReach(talk.Node, new(0.95f, 0.5f))) ? talk : null;

    // A pad of digits has no use for letters. A digit could be meant for another window, and is never said to others in place of that.
    private void ReturnToChat(string text)
    {
        bool isFree = Focus == null, isOnPad = Focus is { CapturesTyping: true } and not TextField;
        if (text.Length > 0 && (isFree || isOnPad) && ActiveChatField is { } last
            && (char.IsLetter(text[0]) || isFree && (char.IsDigit(text[0]) ? !IsTextForOtherWindow(last) : last.Text.Length > 0))) // a space begins no line
        {
            if (isOnPad && IsTyping)
            {
                Focus!.OnText(text); // what he has typed there belongs to the same sentence
            }

            SetFocus(last);
        }
    }

    // One that he has touched since he was there, and that takes a text, or did before its pad has closed under his hands.
    private bool IsTextForOtherWindow(TextField last)
    {
        long then = PaneManager.GetPane(last.Node)?.TouchOrder ?? 0;
        return host.Panes.OpenPanes.Any(pane => pane.TouchOrder > then && pane.Node.FindAll<Control>(includeHidden: true).Any(static control => control.AcceptsText));
    }

    // A line that he has begun goes out, but not with the second half of a double press.
    private void ReturnToUnsentMessage()
    {
        bool isPressedAgain = lastEnterControlPath.Length > 0 && host.Now < lastEnterOrStrayKeyTime + TypingReactionSeconds;
        if (Focus == null && !isPressedAgain && ActiveChatField is { } line && !string.IsNullOrWhiteSpace(line.Text))
        {
            SetFocus(line);
        }
    }
}
