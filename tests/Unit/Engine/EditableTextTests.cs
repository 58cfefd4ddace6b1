/*
 * Checks single edits of an EditableText. A case gives a text with its selection in brackets, one
 * edit from the table and the expected result in the same notation. The test turns the brackets
 * into offsets, applies the edit and writes the new selection back as brackets, so one string
 * comparison covers both the text and the caret.
 */
namespace Korval.Tests.Engine;

public sealed class EditableTextTests
{
    /// <summary>
    /// maxLength applies to the text without the old selection: after seven characters just the "a"
    /// of "abc" fits, while eight characters with four of them selected leave room for all three.
    /// </summary>
    private static readonly Dictionary<string, Func<EditableText, EditableText>> edits = new()
    {
        ["Backspace"] = static text => text.DeleteLeft(wholeWord: false),
        ["Ctrl+Backspace"] = static text => text.DeleteLeft(wholeWord: true),
        ["Delete"] = static text => text.DeleteRight(),
        ["Left"] = static text => text.MoveLeft(byWord: false, extendSelection: false),
        ["Ctrl+Left"] = static text => text.MoveLeft(byWord: true, extendSelection: false),
        ["Shift+Left"] = static text => text.MoveLeft(byWord: false, extendSelection: true),
        ["Right"] = static text => text.MoveRight(byWord: false, extendSelection: false),
        ["Ctrl+Right"] = static text => text.MoveRight(byWord: true, extendSelection: false),
        ["double click"] = static text => text.SelectWordAtCaret(),
        ["accent"] = static text => text.Insert("\u0301", maxLength: 8),
        ["abc"] = static text => text.Insert("abc", maxLength: 8),
    };

    // The selection is in brackets. If nothing is selected, they show the caret.
    [Theory]
    [InlineData("ab[]", "Backspace", "a[]")]
    [InlineData("[]ab", "Backspace", "[]ab")]
    [InlineData("a👍[]b", "Backspace", "a[]b")]
    [InlineData("a[bc]d", "Backspace", "a[]d")]
    [InlineData("xin chào  []bạn", "Ctrl+Backspace", "xin []bạn")]
    [InlineData("a[]👍b", "Delete", "a[]b")]
    [InlineData("ab[]", "Delete", "ab[]")]
    [InlineData("a[bc]d", "Left", "a[]bcd")]
    [InlineData("a[bc]d", "Right", "abc[]d")]
    [InlineData("a👍[]", "Shift+Left", "a[👍]")]
    [InlineData("xin chào []", "Ctrl+Left", "xin []chào ")]
    [InlineData("xin[] chào bạn", "Ctrl+Right", "xin chào[] bạn")]
    [InlineData("xin ch[]ào bạn", "double click", "xin [chào] bạn")]
    [InlineData("50,000[]", "double click", "[50,000]")]
    [InlineData("mười ha[]", "accent", "mười há[]")] // the accent needs no space of its own
    [InlineData("1234567[]", "abc", "1234567a[]")]
    [InlineData("12[3456]78", "abc", "12abc[]78")]
    public void Keys_edit_the_text_at_the_caret(string text, string edit, string expectedText)
    {
        int start = text.IndexOf('[');
        // Offsets count UTF-16 units, so the emoji takes two. Removing "[" shifts "]" by one:
        // "a[bc]d" has them at 1 and 4, which gives "abcd" with a selection from 1 to 3.
        EditableText editableText = new EditableText(text.Replace("[", "").Replace("]", "")).Select(start, text.IndexOf(']') - 1);
        EditableText result = edits[edit](editableText);
        string selection = $"[{result.SelectedText}]";
        Assert.Equal(expectedText, result.Text.Remove(result.SelectionStart, result.SelectionLength).Insert(result.SelectionStart, selection));
    }
}
