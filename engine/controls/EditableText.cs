namespace Korval.Engine;

/// <summary>A text with a caret and a selection. Every key that edits the text or moves the caret leads to a new instance.</summary>
/// <param name="Text">The text.</param>
/// <param name="Caret">The index of the character after the caret.</param>
/// <param name="SelectionAnchor">The other end of the selection. If it is equal to the caret, nothing is selected.</param>
internal sealed record EditableText(string Text, int Caret, int SelectionAnchor)
{
    public EditableText(string text) : this(text, text.Length, text.Length) { }

    public int SelectionStart => Math.Min(Caret, SelectionAnchor);
    public int SelectionLength => Math.Abs(Caret - SelectionAnchor);
    public string SelectedText => Text.Substring(SelectionStart, SelectionLength);

    // ---- caret and selection

    public EditableText Select(int start, int end) =>
        this with { SelectionAnchor = Math.Clamp(start, 0, Text.Length), Caret = Math.Clamp(end, 0, Text.Length) };

    public EditableText MoveCaret(int index, bool extendSelection) => Select(extendSelection ? SelectionAnchor : index, index);

    public EditableText MoveLeft(bool byWord, bool extendSelection) =>
        MoveCaret(SelectionLength > 0 && !extendSelection ? SelectionStart : FindLeftIndex(byWord), extendSelection);

    public EditableText MoveRight(bool byWord, bool extendSelection) =>
        MoveCaret(SelectionLength > 0 && !extendSelection ? SelectionStart + SelectionLength : FindRightIndex(byWord), extendSelection);

    public EditableText SelectWordAtCaret()
    {
        int end = Text.IndexOfAny([' ', '\n'], Caret);
        return Select(Text[..Caret].LastIndexOfAny([' ', '\n']) + 1, end < 0 ? Text.Length : end);
    }

    // An emoji consists of two characters, which the arrow keys treat as one.
    private int FindLeftIndex(bool byWord)
    {
        if (!byWord)
        {
            return Math.Max(0, Caret > 1 && char.IsLowSurrogate(Text[Caret - 1]) ? Caret - 2 : Caret - 1);
        }

        string textBeforeCaret = Text[..Caret].TrimEnd(' ');
        return textBeforeCaret.LastIndexOf(' ') + 1;
    }

    private int FindRightIndex(bool byWord)
    {
        if (!byWord)
        {
            return Math.Min(Text.Length, Caret < Text.Length && char.IsHighSurrogate(Text[Caret]) ? Caret + 2 : Caret + 1);
        }

        int wordStart = Text.Length - Text[Caret..].TrimStart(' ').Length;
        int wordEnd = Text.IndexOf(' ', wordStart);
        return wordEnd < 0 ? Text.Length : wordEnd;
    }

    // ---- editing

    /// <summary>Replaces the selection. If the result would be too long, only the beginning of the new text is inserted.</summary>
    /// <param name="newText">The text to insert at the caret.</param>
    /// <param name="maxLength">The maximum length of the whole text; 0 for no limit.</param>
    public EditableText Insert(string newText, int maxLength)
    {
        int availableLength = maxLength > 0 ? maxLength - (Text.Length - SelectionLength) : int.MaxValue;
        bool fits = Accents.Compose(Text[..SelectionStart] + newText).Length - SelectionStart <= availableLength;
        return ReplaceSelection(fits ? newText : Truncate(newText, Math.Max(0, availableLength)));
    }

    /// <summary>Deletes the selection or, if nothing is selected, the character or word before the caret.</summary>
    public EditableText DeleteLeft(bool wholeWord) =>
        (SelectionLength > 0 ? this : Select(FindLeftIndex(wholeWord), Caret)).ReplaceSelection("");

    /// <summary>Deletes the selection or, if nothing is selected, the character after the caret.</summary>
    public EditableText DeleteRight() =>
        (SelectionLength > 0 ? this : Select(Caret, FindRightIndex(byWord: false))).ReplaceSelection("");

    private EditableText ReplaceSelection(string newText)
    {
        // If the inserted text begins with a combining accent, the accent and the letter before it become one character.
        string textBeforeCaret = Accents.Compose(Text[..SelectionStart] + newText);
        string textAfterCaret = Text[(SelectionStart + SelectionLength)..];
        return new(textBeforeCaret + textAfterCaret, textBeforeCaret.Length, textBeforeCaret.Length);
    }

    /// <summary>Shortens a text to a maximum length. An emoji, which consists of two characters, is never cut in half.</summary>
    public static string Truncate(string text, int maxLength)
    {
        if (text.Length <= maxLength)
        {
            return text;
        }

        bool splitsEmoji = maxLength > 0 && char.IsHighSurrogate(text[maxLength - 1]);
        return text[..(splitsEmoji ? maxLength - 1 : maxLength)];
    }
}
