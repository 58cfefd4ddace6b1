namespace Korval.Engine;

/// <summary>
/// Passes text and keys to the input in the right order while an input method composes words. The systems report the end of a word in
/// different orders, and a key such as Enter must not take effect before the word that it ends.
/// </summary>
internal sealed class TextComposition(Input input, bool isLinux, bool isMac)
{
    private enum State
    {
        None,

        /// <summary>The text field shows a word that is not complete.</summary>
        Composing,

        /// <summary>On macOS, the word has ended and its text will follow. The key that ended the word arrives in between.</summary>
        Ended,

        /// <summary>The text field has accepted the word as it was. If the input method still sends it, it is ignored.</summary>
        Accepted,
    }

    private readonly List<(Key Key, KeyModifiers Modifiers)> delayedKeys = [];
    private State state;
    private string word = "";

    public bool IsComposing => state == State.Composing;

    /// <summary>Shows the word that the input method is still composing. An empty text ends the word.</summary>
    public void SetWord(string text)
    {
        if (text.Length > 0)
        {
            state = State.Composing;
            word = text;
        }
        else if (state != State.Accepted)
        {
            state = IsComposing && isMac ? State.Ended : State.None;
        }

        input.SetComposition(text);
    }

    public void TypeText(string text)
    {
        bool isAlreadyTyped = state == State.Accepted && text == word;
        ForgetAcceptedWord();
        if (text.Length > 0 && !isAlreadyTyped)
        {
            input.TypeText(text);
        }
    }

    public void PressKey(Key key, KeyModifiers modifiers)
    {
        ForgetAcceptedWord(); // its text would have arrived before this key, so the same text after the key is new input
        if (state == State.Ended && key == Key.Backspace)
        {
            return; // this key has already deleted the only character of the word
        }

        if (delayedKeys.Count > 0 || state == State.Ended || IsComposing && isLinux)
        {
            delayedKeys.Add((key, modifiers));
        }
        else
        {
            input.PressKey(key, modifiers);
        }
    }

    /// <summary>Must be called when all waiting events have been read.</summary>
    public void PressDelayedKeys()
    {
        delayedKeys.ForEach(pressed => input.PressKey(pressed.Key, pressed.Modifiers));
        delayedKeys.Clear();
        state = state == State.Ended ? State.None : state;
    }

    /// <summary>Must be called when the text field has accepted the incomplete word.</summary>
    public void AcceptWord() => state = State.Accepted;

    private void ForgetAcceptedWord() => state = state == State.Accepted ? State.None : state;
}
