using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

public enum TextFieldKind { Text, Password, Number }

/// <summary>A text field with selection, clipboard and support for input methods. Markup is shown as plain text.</summary>
public sealed partial class TextField : Control
{
    private const float MultilineTopMargin = 14;
    private string text = "";
    private string composition = "";
    private int caret, selectionAnchor;
    private TextLayout? layout;
    private float scrollX, scrollY;
    private double blinkStartTime;

    public TextFieldKind Kind
    {
        get;
        set
        {
            field = value;
            InvalidateLayout();
        }
    }

    /// <summary>The maximum number of characters; 0 for no limit.</summary>
    public int MaxLength { get; set; }

    /// <summary>Whether the field has several lines and Enter starts a new line.</summary>
    public bool IsMultiline { get; set; }
    public string Placeholder { get; set; } = "";
    public TextStyle Style { get; set; } = new(22, FontWeight.SemiBold, SKColors.White);
    public SKColor PlaceholderColour { get; set; } = SKColor.Parse("#8592CC");
    public SKColor CaretColour { get; set; } = SKColor.Parse("#FFC63D");

    /// <summary>The space on the left, for example for an icon.</summary>
    public float LeftPadding { get; set; } = 18;
    public float RightPadding { get; set; } = 18;

    /// <summary>Whether the characters of a password are shown instead of dots.</summary>
    public bool IsPasswordVisible
    {
        get;
        set
        {
            field = value;
            InvalidateLayout();
        }
    }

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
        get => text;
        set
        {
            string newText = SanitiseText(value ?? "");
            if (newText != text)
            {
                text = newText;
                caret = selectionAnchor = text.Length;
                InvalidateLayout();
                Changed?.Invoke(text);
            }
        }
    }

    public (int Start, int Length) Selection => (Math.Min(caret, selectionAnchor), Math.Abs(caret - selectionAnchor));

    public void Select(int start, int length)
    {
        selectionAnchor = Math.Clamp(start, 0, text.Length);
        caret = Math.Clamp(start + length, 0, text.Length);
        blinkStartTime = Host.Now;
    }

    private string SanitiseText(string typedText)
    {
        typedText = new([.. Accents.Compose(typedText).Where(character =>
            character == '\n' ? IsMultiline : !char.IsControl(character) && !IsInvisible(character))]);
        if (Kind == TextFieldKind.Number)
        {
            typedText = new([.. typedText.Where(char.IsAsciiDigit)]);
        }

        return MaxLength > 0 && typedText.Length > MaxLength ? Truncate(typedText, MaxLength) : typedText;
    }

    // An emoji consists of two characters. If the limit lies between them, both are left out.
    private static string Truncate(string text, int length)
    {
        bool splitsEmoji = length > 0 && char.IsHighSurrogate(text[length - 1]);
        return text[..(splitsEmoji ? length - 1 : length)];
    }

    // Text copied from chats and web pages can contain invisible formatting characters. U+200D is kept because it joins emoji.
    private static bool IsInvisible(char character) =>
        char.GetUnicodeCategory(character) == UnicodeCategory.Format && character != '\u200D';

    private void Insert(string typedText)
    {
        (int start, int length) = Selection;
        string insertedText = SanitiseText(typedText);
        int availableLength = MaxLength > 0 ? MaxLength - (text.Length - length) : int.MaxValue;
        if (Accents.Compose(text[..start] + insertedText).Length - start > availableLength)
        {
            insertedText = Truncate(insertedText, Math.Max(0, availableLength));
        }

        Replace(start, length, insertedText);
    }

    private void Replace(int start, int length, string replacement)
    {
        // If the inserted text begins with a combining accent, the accent and the letter before it become one character.
        string textBeforeCaret = Accents.Compose(text[..start] + replacement);
        string newText = textBeforeCaret + text[(start + length)..];
        caret = selectionAnchor = textBeforeCaret.Length;
        blinkStartTime = Host.Now;
        if (newText != text)
        {
            text = newText;
            InvalidateLayout();
            Changed?.Invoke(text);
        }
    }

    private void InvalidateLayout()
    {
        layout?.Dispose();
        layout = null;
    }

    // ---- keyboard

    protected internal override void OnFocusChanged(bool focused)
    {
        if (focused)
        {
            blinkStartTime = Host.Now;
            if (Host.Input.IsFocusVisible)
            {
                Select(0, text.Length);
            }
        }
        else
        {
            selectionAnchor = caret;
            FocusLost?.Invoke(text);
        }
    }

    public override bool AcceptsText => true;

    protected internal override void OnTextTyped(string typedText)
    {
        composition = "";
        InvalidateLayout();
        Insert(typedText);
    }

    protected internal override void OnCompositionChanged(string typedText)
    {
        composition = typedText;
        InvalidateLayout();
    }

    protected internal override void CommitComposition()
    {
        if (composition.Length > 0)
        {
            OnTextTyped(composition);
        }
    }

    protected internal override bool OnKey(Key key, KeyModifiers modifiers)
    {
        if (composition.Length > 0 && key is not Key.Tab)
        {
            return true; // the input method handles this key
        }

        bool isShiftDown = modifiers.HasFlag(KeyModifiers.Shift);
        bool isControlDown = modifiers.HasFlag(KeyModifiers.Control);
        (int start, int length) = Selection;
        switch (key)
        {
            case Key.Enter when IsMultiline && !isControlDown:
                Insert("\n");
                return true;
            case Key.Enter when Submitted != null:
                Submitted(text);
                return true;
            case Key.Backspace:
                if (length == 0 && caret > 0)
                {
                    start = isControlDown ? FindWordStart() : GetPreviousCharacterIndex(caret);
                    length = caret - start;
                }

                Replace(start, length, "");
                return true;
            case Key.Delete:
                Replace(start, length == 0 && caret < text.Length ? GetNextCharacterIndex(caret) - caret : length, "");
                return true;
            case Key.Left when length > 0 && !isShiftDown:
                MoveCaret(start, extendSelection: false);
                return true;
            case Key.Left:
                MoveCaret(isControlDown ? FindWordStart() : GetPreviousCharacterIndex(caret), isShiftDown);
                return true;
            case Key.Right when length > 0 && !isShiftDown:
                MoveCaret(start + length, extendSelection: false);
                return true;
            case Key.Right:
                MoveCaret(isControlDown ? FindWordEnd() : GetNextCharacterIndex(caret), isShiftDown);
                return true;
            case Key.Up or Key.Down when IsMultiline:
                (float x, int line) = Layout.GetPosition(caret);
                float lineHeight = Style.Size * TextLayout.LineHeightFactor;
                float y = Layout.Lines[line].Baseline + (key == Key.Up ? -lineHeight : lineHeight) - Style.Size / 2;
                MoveCaret(Layout.GetCharIndexAt(x, y), isShiftDown);
                return true;
            case Key.Home:
                MoveCaret(0, isShiftDown);
                return true;
            case Key.End:
                MoveCaret(text.Length, isShiftDown);
                return true;
            case Key.A when isControlDown:
                Select(0, text.Length);
                return true;
            case Key.C or Key.X when isControlDown:
                if (length > 0 && Kind != TextFieldKind.Password)
                {
                    Host.Input.Clipboard.Text = text.Substring(start, length);
                    if (key == Key.X)
                    {
                        Replace(start, length, "");
                    }
                }

                return true;
            case Key.V when isControlDown:
                Insert(Host.Input.Clipboard.Text);
                return true;
            default:
                return false;
        }
    }

    private void MoveCaret(int index, bool extendSelection)
    {
        caret = Math.Clamp(index, 0, text.Length);
        selectionAnchor = extendSelection ? selectionAnchor : caret;
        blinkStartTime = Host.Now;
    }

    private int GetPreviousCharacterIndex(int index)
    {
        if (index <= 0)
        {
            return 0;
        }

        bool isSurrogatePair = index > 1 && char.IsLowSurrogate(text[index - 1]);
        return isSurrogatePair ? index - 2 : index - 1;
    }

    private int GetNextCharacterIndex(int index)
    {
        if (index >= text.Length)
        {
            return text.Length;
        }

        bool isSurrogatePair = char.IsHighSurrogate(text[index]) && index + 1 < text.Length;
        return isSurrogatePair ? index + 2 : index + 1;
    }

    private int FindWordStart()
    {
        int index = caret;
        while (index > 0 && text[index - 1] == ' ')
        {
            index--;
        }

        while (index > 0 && text[index - 1] != ' ')
        {
            index--;
        }

        return index;
    }

    private int FindWordEnd()
    {
        int index = caret;
        while (index < text.Length && text[index] == ' ')
        {
            index++;
        }

        while (index < text.Length && text[index] != ' ')
        {
            index++;
        }

        return index;
    }

    // ---- pointer

    protected internal override bool Accepts(PointerEvent pointerEvent) =>
        base.Accepts(pointerEvent) || pointerEvent == PointerEvent.DragBegin;

    protected internal override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        base.OnPointer(pointerEvent, pointer);
        if (!AcceptsInput)
        {
            return;
        }

        if (pointerEvent == PointerEvent.Press)
        {
            Host.Input.SetFocus(this);
            MoveCaret(GetCaretIndexAt(pointer), extendSelection: false);
        }
        else if (pointerEvent == PointerEvent.Drag)
        {
            MoveCaret(GetCaretIndexAt(pointer), extendSelection: true);
        }
    }

    private int GetCaretIndexAt(Pointer pointer)
    {
        Vector2 point = Node.FromCanvasPoint(pointer.Position);
        return Math.Min(text.Length, Layout.GetCharIndexAt(point.X - LeftPadding + scrollX, point.Y + scrollY));
    }

    protected override void OnDestroyed()
    {
        InvalidateLayout();
        placeholderLayout?.Dispose();
    }
}
