using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

public enum TextFieldKind { Text, Password, Number }

/// <summary>
/// A text that the player types: selection, clipboard, composed letters. Texts stand as typed; tags mean nothing here.
/// </summary>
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

    /// <summary>The most letters; 0 is no limit.</summary>
    public int MaxLength { get; set; }

    /// <summary>Enter starts a new line; the box shows several.</summary>
    public bool IsMultiline { get; set; }
    public string Placeholder { get; set; } = "";
    public TextStyle Style { get; set; } = new(22, FontWeight.SemiBold, SKColors.White);
    public SKColor PlaceholderColour { get; set; } = SKColor.Parse("#8592CC");
    public SKColor CaretColour { get; set; } = SKColor.Parse("#FFC63D");

    /// <summary>Room at the left, for an icon, and at the right.</summary>
    public float LeftPadding { get; set; } = 18;
    public float RightPadding { get; set; } = 18;

    /// <summary>A password's letters are shown while this is on.</summary>
    public bool IsPasswordVisible
    {
        get;
        set
        {
            field = value;
            InvalidateLayout();
        }
    }

    /// <summary>A word is being put together in it.</summary>
    internal bool IsComposing => composition.Length > 0;

    public Action<string>? Changed { get; set; }

    /// <summary>Enter was pressed. Without a listener the window's own button for Enter is.</summary>
    public Action<string>? Submitted { get; set; }

    /// <summary>The player has left the field.</summary>
    public Action<string>? FocusLost { get; set; }

    public string Text
    {
        get => text;
        set
        {
            string next = SanitiseText(value ?? "");
            if (next != text)
            {
                text = next;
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
        typedText = new([.. Accents.Compose(typedText).Where(letter => letter == '\n' ? IsMultiline : !char.IsControl(letter) && !IsInvisible(letter))]);
        if (Kind == TextFieldKind.Number)
        {
            typedText = new([.. typedText.Where(char.IsAsciiDigit)]);
        }

        if (MaxLength > 0 && typedText.Length > MaxLength)
        {
            int end = char.IsHighSurrogate(typedText[MaxLength - 1]) ? MaxLength - 1 : MaxLength;
            typedText = typedText[..end];
        }

        return typedText;
    }

    // Chats and web pages put such marks into what is copied there. One of them joins emoji.
    private static bool IsInvisible(char character) => char.GetUnicodeCategory(character) == UnicodeCategory.Format && character != '\u200D';

    private void Insert(string typedText)
    {
        (int start, int length) = Selection;
        string cleaned = SanitiseText(typedText);
        int room = MaxLength > 0 ? MaxLength - (text.Length - length) : int.MaxValue;
        if (Accents.Compose(text[..start] + cleaned).Length - start > room)
        {
            cleaned = cleaned[..Math.Max(0, room)];
        }

        Replace(start, length, cleaned);
    }

    private void Replace(int start, int length, string replacement)
    {
        // A mark that is typed after its letter becomes one with it.
        string before = Accents.Compose(text[..start] + replacement);
        string next = before + text[(start + length)..];
        caret = selectionAnchor = before.Length;
        blinkStartTime = Host.Now;
        if (next != text)
        {
            text = next;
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
            if (Host.Input.FocusVisible)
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

    protected internal override void OnText(string typedText)
    {
        composition = "";
        InvalidateLayout();
        Insert(typedText);
    }

    protected internal override void OnCompose(string typedText)
    {
        composition = typedText;
        InvalidateLayout();
    }

    protected internal override void CommitComposition()
    {
        if (composition.Length > 0)
        {
            OnText(composition);
        }
    }

    protected internal override bool OnKey(Key key, KeyModifiers modifiers)
    {
        if (composition.Length > 0 && key is not Key.Tab)
        {
            return true; // the composer has it
        }

        bool select = modifiers.HasFlag(KeyModifiers.Shift), word = modifiers.HasFlag(KeyModifiers.Control);
        (int start, int length) = Selection;
        switch (key)
        {
            case Key.Enter when IsMultiline && !word:
                Insert("\n");
                return true;
            case Key.Enter when Submitted != null:
                Submitted(text);
                return true;
            case Key.Backspace:
                if (length == 0 && caret > 0)
                {
                    start = word ? FindWordStart() : Back(caret);
                    length = caret - start;
                }

                Replace(start, length, "");
                return true;
            case Key.Delete:
                Replace(start, length == 0 && caret < text.Length ? GetNextCharacterIndex(caret) - caret : length, "");
                return true;
            case Key.Left:
                MoveCaret(!select && length > 0 ? start : word ? FindWordStart() : Back(caret), select);
                return true;
            case Key.Right:
                MoveCaret(!select && length > 0 ? start + length : word ? FindWordEnd() : GetNextCharacterIndex(caret), select);
                return true;
            case Key.Up or Key.Down when IsMultiline:
                (float x, int line) = Layout.GetPosition(caret);
                float step = Style.Size * TextLayout.LineHeightFactor;
                MoveCaret(Layout.GetCharIndexAt(x, Layout.Lines[line].Baseline + (key == Key.Up ? -step : step) - Style.Size / 2), select);
                return true;
            case Key.Home:
                MoveCaret(0, select);
                return true;
            case Key.End:
                MoveCaret(text.Length, select);
                return true;
            case Key.A when word:
                Select(0, text.Length);
                return true;
            case Key.C or Key.X when word:
                if (length > 0 && Kind != TextFieldKind.Password)
                {
                    Host.Input.Clipboard.Text = text.Substring(start, length);
                    if (key == Key.X)
                    {
                        Replace(start, length, "");
                    }
                }

                return true;
            case Key.V when word:
                Insert(Host.Input.Clipboard.Text);
                return true;
            default:
                return false;
        }
    }

    private void MoveCaret(int to, bool extendSelection)
    {
        caret = Math.Clamp(to, 0, text.Length);
        selectionAnchor = extendSelection ? selectionAnchor : caret;
        blinkStartTime = Host.Now;
    }

    private int Back(int from) => from <= 0 ? 0 : from > 1 && char.IsLowSurrogate(text[from - 1]) ? from - 2 : from - 1;
    private int GetNextCharacterIndex(int from) => from >= text.Length ? text.Length : from + (char.IsHighSurrogate(text[from]) && from + 1 < text.Length ? 2 : 1);

    private int FindWordStart()
    {
        int at = caret;
        while (at > 0 && text[at - 1] == ' ')
        {
            at--;
        }

        while (at > 0 && text[at - 1] != ' ')
        {
            at--;
        }

        return at;
    }

    private int FindWordEnd()
    {
        int at = caret;
        while (at < text.Length && text[at] == ' ')
        {
            at++;
        }

        while (at < text.Length && text[at] != ' ')
        {
            at++;
        }

        return at;
    }

    // ---- pointer

    protected internal override bool Accepts(PointerEvent step) => base.Accepts(step) || step == PointerEvent.DragBegin;

    protected internal override void OnPointer(PointerEvent step, Pointer pointer)
    {
        base.OnPointer(step, pointer);
        if (!AcceptsInput)
        {
            return;
        }

        if (step == PointerEvent.Press)
        {
            Host.Input.SetFocus(this);
            MoveCaret(CaretIndexAt(pointer), extendSelection: false);
        }
        else if (step == PointerEvent.Drag)
        {
            MoveCaret(CaretIndexAt(pointer), extendSelection: true);
        }
    }

    private int CaretIndexAt(Pointer pointer)
    {
        Vector2 at = Node.FromCanvasPoint(pointer.Position);
        return Math.Min(text.Length, Layout.GetCharIndexAt(at.X - LeftPadding + scrollX, at.Y + scrollY));
    }

    protected override void OnDestroyed()
    {
        InvalidateLayout();
        placeholderLayout?.Dispose();
    }
}
