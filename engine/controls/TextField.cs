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
    private const float ManyLinesTop = 14;
    private string text = "";
    private string composing = "";
    private int caret, anchor;
    private TextLayout? layout;
    private float shift, rise;
    private double touched;

    public TextFieldKind Kind
    {
        get;
        set
        {
            field = value;
            Relayout();
        }
    }

    /// <summary>The most letters; 0 is no limit.</summary>
    public int Limit { get; set; }

    /// <summary>Enter starts a new line; the box shows several.</summary>
    public bool ManyLines { get; set; }
    public string Placeholder { get; set; } = "";
    public TextStyle Style { get; set; } = new(22, Weight.SemiBold, SKColors.White);
    public SKColor PlaceholderColour { get; set; } = SKColor.Parse("#8592CC");
    public SKColor CaretColour { get; set; } = SKColor.Parse("#FFC63D");

    /// <summary>Room at the left, for an icon, and at the right.</summary>
    public float Left { get; set; } = 18;
    public float Right { get; set; } = 18;

    /// <summary>A password's letters are shown while this is on.</summary>
    public bool Reveal
    {
        get;
        set
        {
            field = value;
            Relayout();
        }
    }

    /// <summary>A word is being put together in it.</summary>
    internal bool IsComposing => composing.Length > 0;

    public Action<string>? Changed { get; set; }

    /// <summary>Enter was pressed. Without a listener the window's own button for Enter is.</summary>
    public Action<string>? Submitted { get; set; }

    /// <summary>The player has left the field.</summary>
    public Action<string>? Closed { get; set; }

    public string Text
    {
        get => text;
        set
        {
            string next = Clean(value ?? "");
            if (next != text)
            {
                text = next;
                caret = anchor = text.Length;
                Relayout();
                Changed?.Invoke(text);
            }
        }
    }

    public (int Start, int Length) Selection => (Math.Min(caret, anchor), Math.Abs(caret - anchor));

    public void Select(int start, int length)
    {
        anchor = Math.Clamp(start, 0, text.Length);
        caret = Math.Clamp(start + length, 0, text.Length);
        touched = Host.Now;
    }

    private string Clean(string typed)
    {
        typed = new([.. Accents.Compose(typed).Where(letter => letter == '\n' ? ManyLines : !char.IsControl(letter) && !IsUnseen(letter))]);
        if (Kind == TextFieldKind.Number)
        {
            typed = new([.. typed.Where(char.IsAsciiDigit)]);
        }

        if (Limit > 0 && typed.Length > Limit)
        {
            int end = char.IsHighSurrogate(typed[Limit - 1]) ? Limit - 1 : Limit;
            typed = typed[..end];
        }

        return typed;
    }

    // Chats and web pages put such marks into what is copied there. One of them joins emoji.
    private static bool IsUnseen(char letter) => char.GetUnicodeCategory(letter) == UnicodeCategory.Format && letter != '\u200D';

    private void Insert(string typed)
    {
        (int start, int length) = Selection;
        string cleaned = Clean(typed);
        int room = Limit > 0 ? Limit - (text.Length - length) : int.MaxValue;
        if (Accents.Compose(text[..start] + cleaned).Length - start > room)
        {
            cleaned = cleaned[..Math.Max(0, room)];
        }

        Replace(start, length, cleaned);
    }

    private void Replace(int start, int length, string with)
    {
        // A mark that is typed after its letter becomes one with it.
        string before = Accents.Compose(text[..start] + with);
        string next = before + text[(start + length)..];
        caret = anchor = before.Length;
        touched = Host.Now;
        if (next != text)
        {
            text = next;
            Relayout();
            Changed?.Invoke(text);
        }
    }

    private void Relayout()
    {
        layout?.Dispose();
        layout = null;
    }

    // ---- keyboard

    protected internal override void OnFocus(bool focused)
    {
        if (focused)
        {
            touched = Host.Now;
            if (Host.Input.FocusVisible)
            {
                Select(0, text.Length);
            }
        }
        else
        {
            anchor = caret;
            Closed?.Invoke(text);
        }
    }

    public override bool TakesText => true;

    protected internal override void OnText(string typed)
    {
        composing = "";
        Relayout();
        Insert(typed);
    }

    protected internal override void OnCompose(string typed)
    {
        composing = typed;
        Relayout();
    }

    protected internal override void EndWord()
    {
        if (composing.Length > 0)
        {
            OnText(composing);
        }
    }

    protected internal override bool OnKey(Key key, KeyModifiers with)
    {
        if (composing.Length > 0 && key is not Key.Tab)
        {
            return true; // the composer has it
        }

        bool select = with.HasFlag(KeyModifiers.Shift), word = with.HasFlag(KeyModifiers.Control);
        (int start, int length) = Selection;
        switch (key)
        {
            case Key.Enter when ManyLines && !word:
                Insert("\n");
                return true;
            case Key.Enter when Submitted != null:
                Submitted(text);
                return true;
            case Key.Backspace:
                if (length == 0 && caret > 0)
                {
                    start = word ? WordStart() : Back(caret);
                    length = caret - start;
                }

                Replace(start, length, "");
                return true;
            case Key.Delete:
                Replace(start, length == 0 && caret < text.Length ? Forward(caret) - caret : length, "");
                return true;
            case Key.Left:
                MoveCaret(!select && length > 0 ? start : word ? WordStart() : Back(caret), select);
                return true;
            case Key.Right:
                MoveCaret(!select && length > 0 ? start + length : word ? WordEnd() : Forward(caret), select);
                return true;
            case Key.Up or Key.Down when ManyLines:
                (float x, int line) = Layout.PlaceOf(caret);
                float step = Style.Size * TextLayout.LineStep;
                MoveCaret(Layout.LetterAt(x, Layout.Lines[line].Baseline + (key == Key.Up ? -step : step) - Style.Size / 2), select);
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

    private void MoveCaret(int to, bool select)
    {
        caret = Math.Clamp(to, 0, text.Length);
        anchor = select ? anchor : caret;
        touched = Host.Now;
    }

    private int Back(int from) => from <= 0 ? 0 : from > 1 && char.IsLowSurrogate(text[from - 1]) ? from - 2 : from - 1;
    private int Forward(int from) => from >= text.Length ? text.Length : from + (char.IsHighSurrogate(text[from]) && from + 1 < text.Length ? 2 : 1);

    private int WordStart()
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

    private int WordEnd()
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

    protected internal override bool Takes(PointerStep step) => base.Takes(step) || step == PointerStep.DragBegin;

    protected internal override void OnPointer(PointerStep step, Pointer pointer)
    {
        base.OnPointer(step, pointer);
        if (!IsUsable)
        {
            return;
        }

        if (step == PointerStep.Press)
        {
            Host.Input.SetFocus(this);
            MoveCaret(LetterAt(pointer), select: false);
        }
        else if (step == PointerStep.Drag)
        {
            MoveCaret(LetterAt(pointer), select: true);
        }
    }

    private int LetterAt(Pointer pointer)
    {
        Vector2 at = Node.FromCanvasPoint(pointer.Position);
        return Math.Min(text.Length, Layout.LetterAt(at.X - Left + shift, at.Y + rise));
    }

    protected override void OnDestroyed()
    {
        Relayout();
        hint?.Dispose();
    }
}
