using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

public enum TextFieldKind
{
    Text,
    Password,
    Number,

    /// <summary>Letters and digits. Spaces and dashes are left out, because they only separate the groups of a printed code.</summary>
    Code,
}

/// <summary>A text field with selection, clipboard and support for input methods. Markup is shown as plain text.</summary>
public sealed class TextField : Control
{
    private const double BlinkSeconds = 1.06, DoubleClickSeconds = 0.4;
    private static readonly SKColor placeholderColour = SKColor.Parse("#8592CC"), caretColour = SKColor.Parse("#FFC63D");
    private static readonly SKColor selectionColour = new(0x5C, 0x78, 0xE0, 170);

    private EditableText content = new("");

    // The text that an input method is still composing at the caret. It is shown instead of the selection, which it will replace.
    private string composition = "";
    private double blinkStartTime;
    private (double Time, Vector2 Position)? lastPress;
    private ScrollingText? shownText;

    public TextFieldKind Kind { get; set; }

    /// <summary>The maximum number of characters; 0 for no limit.</summary>
    public int MaxLength { get; set; }

    /// <summary>Whether the field has several lines and Enter starts a new line.</summary>
    public bool IsMultiline { get; init; }
    public string Placeholder { get; set; } = "";
    public TextStyle Style { get; init; } = new(22, FontWeight.SemiBold, SKColors.White);

    /// <summary>The space on the left, for example for an icon.</summary>
    public float LeftPadding { get; init; } = 18;
    public float RightPadding { get; init; } = 18;

    /// <summary>Whether the characters of a password are shown instead of dots.</summary>
    public bool IsPasswordVisible { get; set; }

    private bool IsTextHidden => Kind == TextFieldKind.Password && !IsPasswordVisible;

    /// <summary>Whether an input method is composing text in this field.</summary>
    internal bool IsComposing => composition.Length > 0;

    public Action<string>? Changed { get; set; }

    /// <summary>
    /// Called with the text when the player presses Enter. If null, Enter clicks the button of the window whose shortcut is Enter.
    /// </summary>
    public Action<string>? Submitted { get; set; }

    /// <summary>Called with the text when the field loses the keyboard focus.</summary>
    public Action<string>? FocusLost { get; set; }

    public string Text
    {
        get => content.Text;
        set
        {
            string newText = Sanitise(value ?? "");
            if (newText != Text)
            {
                content = content.Select(0, Text.Length); // the new text replaces all of it
                SetContent(new(newText));
            }
        }
    }

    public (int Start, int Length) Selection => (content.SelectionStart, content.SelectionLength);

    /// <summary>Where the selection, or the caret, was before the last change of the text.</summary>
    public int SelectionStartBeforeChange { get; private set; }

    public void Select(int start, int length) => Edit(content.Select(start, start + length));

    /// <summary>Selects a hidden password to be replaced, because players cannot correct what they do not see.</summary>
    public void SelectHiddenPassword()
    {
        if (IsTextHidden)
        {
            Select(0, Text.Length);
        }
    }

    private string Sanitise(string newText)
    {
        newText = IsMultiline ? newText.ReplaceLineEndings("\n") : newText.Trim('\r', '\n', '\t').ReplaceLineEndings(" ");
        if (Kind != TextFieldKind.Password)
        {
            // Text copied from web pages contains tabs and no-break spaces.
            newText = new([.. newText.Select(static character => character != '\n' && char.IsWhiteSpace(character) ? ' ' : character)]);
        }

        string allowedText = new([.. Accents.Compose(newText).Where(IsAllowed)]);
        return MaxLength > 0 ? EditableText.Truncate(allowedText, MaxLength) : allowedText;
    }

    private bool IsAllowed(char character)
    {
        if (Kind == TextFieldKind.Number)
        {
            return char.IsAsciiDigit(character);
        }

        if (Kind == TextFieldKind.Code)
        {
            return char.IsAsciiLetterOrDigit(character);
        }

        // Text copied from chats and web pages can contain invisible formatting characters. U+200D is kept because it joins emoji.
        bool isInvisible = char.GetUnicodeCategory(character) == UnicodeCategory.Format && character != '\u200D';
        return character == '\n' ? IsMultiline : !char.IsControl(character) && !isInvisible;
    }

    private void Insert(string newText) => Edit(content.Insert(Sanitise(newText), MaxLength));

    // Called when the player edits the text or moves the caret, which then stays visible for a moment.
    private void Edit(EditableText newContent)
    {
        blinkStartTime = Host.Now;
        SetContent(newContent);
    }

    private void SetContent(EditableText newContent)
    {
        int previousSelectionStart = content.SelectionStart;
        bool hasTextChanged = newContent.Text != Text;
        content = newContent;
        if (hasTextChanged)
        {
            SelectionStartBeforeChange = previousSelectionStart;
            Changed?.Invoke(Text);
        }
    }

    // ---- keyboard

    protected internal override void OnFocusChanged(bool focused)
    {
        if (!focused)
        {
            content = content.MoveCaret(content.Caret, extendSelection: false);
            FocusLost?.Invoke(Text);
            return;
        }

        blinkStartTime = Host.Now;
        if (Host.Input.IsFocusVisible || IsTextHidden)
        {
            Select(0, Text.Length);
        }
    }

    public override bool AcceptsText => true;

    protected internal override void OnTextTyped(string text)
    {
        composition = "";
        Insert(text);
    }

    protected internal override void OnCompositionChanged(string text) => composition = text;

    protected internal override void CommitComposition()
    {
        if (IsComposing)
        {
            OnTextTyped(composition);
        }
    }

    protected internal override bool OnKey(Key key, KeyModifiers modifiers)
    {
        if (IsComposing && key != Key.Tab)
        {
            return true; // the input method handles this key
        }

        bool isShiftDown = modifiers.HasFlag(KeyModifiers.Shift);
        bool isControlDown = modifiers.HasFlag(KeyModifiers.Control);
        switch (key)
        {
            case Key.Enter when IsMultiline && !isControlDown:
                Insert("\n");
                return true;
            case Key.Enter when Submitted != null:
                Submitted(Text);
                return true;
            case Key.C or Key.X when isControlDown:
                CopySelection(isDeleted: key == Key.X);
                return true;
            case Key.V when isControlDown:
                Insert(Host.Input.Clipboard.Text);
                return true;
        }

        EditableText? newContent = key switch
        {
            Key.Backspace => content.DeleteLeft(wholeWord: isControlDown),
            Key.Delete => content.DeleteRight(),
            Key.Left => content.MoveLeft(byWord: isControlDown, extendSelection: isShiftDown),
            Key.Right => content.MoveRight(byWord: isControlDown, extendSelection: isShiftDown),
            Key.Up or Key.Down when IsMultiline =>
                content.MoveCaret(ArrangeText().GetCharIndexInNextLine(content.Caret, isAbove: key == Key.Up), isShiftDown),
            Key.Home => content.MoveCaret(0, isShiftDown),
            Key.End => content.MoveCaret(Text.Length, isShiftDown),
            Key.A when isControlDown => content.Select(0, Text.Length),
            _ => null,
        };
        if (newContent != null)
        {
            Edit(newContent);
        }

        return newContent != null;
    }

    private void CopySelection(bool isDeleted)
    {
        if (content.SelectionLength > 0 && Kind != TextFieldKind.Password)
        {
            Host.Input.Clipboard.Text = content.SelectedText;
            if (isDeleted)
            {
                Edit(content.DeleteRight());
            }
        }
    }

    // ---- pointer

    protected internal override bool Accepts(PointerEvent pointerEvent) =>
        base.Accepts(pointerEvent) || pointerEvent == PointerEvent.DragBegin;

    protected internal override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        base.OnPointer(pointerEvent, pointer);
        if (AcceptsInput && pointerEvent is PointerEvent.Press or PointerEvent.Drag)
        {
            bool isDoubleClick = false;
            if (pointerEvent == PointerEvent.Press)
            {
                Host.Input.SetFocus(this);
                isDoubleClick = lastPress is { } last
                    && Host.Now < last.Time + DoubleClickSeconds
                    && Vector2.Distance(pointer.Position, last.Position) < Host.Input.DragThreshold;
                lastPress = (Host.Now, pointer.Position);
            }

            if (IsTextHidden && content.SelectionLength == Text.Length)
            {
                return; // the password stays selected to be replaced
            }

            int index = ArrangeText().GetCharIndexAt(Node.FromCanvasPoint(pointer.Position));
            EditableText newContent = content.MoveCaret(index, extendSelection: pointerEvent == PointerEvent.Drag);
            Edit(isDoubleClick ? newContent.SelectWordAtCaret() : newContent);
        }
    }

    // ---- drawing

    private ScrollingText ArrangeText()
    {
        shownText ??= new(Node, Style, LeftPadding, IsMultiline);
        string text = IsComposing
            ? Text.Remove(content.SelectionStart, content.SelectionLength).Insert(content.SelectionStart, composition)
            : Text;
        float width = Node.Width - LeftPadding - RightPadding;
        if (text.Length == 0)
        {
            shownText.SetText(Placeholder, width);
        }
        else
        {
            shownText.SetText(IsTextHidden ? new('\u2022', text.Length) : text, IsMultiline ? width : 0);
        }

        return shownText;
    }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        ScrollingText shown = ArrangeText();
        int caret = IsComposing ? content.SelectionStart + composition.Length : content.Caret;
        shown.ScrollTo(IsFocused ? caret : 0, box.Width - LeftPadding - RightPadding);
        int saveCount = painter.Canvas.Save();
        painter.Canvas.ClipRect(new SKRect(LeftPadding - 3, 4, box.Width - RightPadding + 3, box.Height - 4));
        painter.Canvas.Translate(0, -shown.Offset.Y);
        if (IsFocused && AcceptsInput && !IsComposing)
        {
            shown.DrawBar(painter, content.SelectionStart, content.SelectionLength, -Style.Size, 1.3f * Style.Size, Fade(selectionColour));
        }

        bool isEmpty = Text.Length == 0 && !IsComposing;
        shown.DrawText(painter, Fade(isEmpty ? placeholderColour : Style.Fill.FirstColour));
        shown.DrawBar(painter, content.SelectionStart, composition.Length, top: 4, height: 2, Fade(caretColour));
        if (IsFocused && AcceptsInput && (Host.Now - blinkStartTime) % BlinkSeconds < BlinkSeconds / 2)
        {
            shown.DrawCaret(painter, caret, Fade(caretColour));
        }

        painter.Canvas.RestoreToCount(saveCount);

        SKColor Fade(SKColor colour) => colour.WithAlpha((byte)(colour.Alpha * alpha));
    }

    protected override void OnDestroyed() => shownText?.Dispose();
}
