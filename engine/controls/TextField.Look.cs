using SkiaSharp;

namespace Korval.Engine;

/// <summary>How its letters, the chosen ones and the caret are drawn.</summary>
public sealed partial class TextField
{
    private string Shown
    {
        get
        {
            string all = composing.Length > 0 ? text.Insert(caret, composing) : text;
            return Kind == TextFieldKind.Password && !Reveal ? new('\u2022', all.Length) : all;
        }
    }

    private TextLayout Layout
    {
        get
        {
            if (layout == null)
            {
                float room = ManyLines ? Node.Width - Left - Right : 0; // a single line scrolls
                layout = TextLayout.Make(Host.Pictures.Fonts, Shown, tags: false, Style, room, ManyLines);
                float step = Style.Size * TextLayout.LineStep;
                float top = ManyLines ? ManyLinesTop : (Node.Height - step) / 2;
                for (int i = 0; i < layout.Lines.Count; i++)
                {
                    layout.Lines[i].Baseline = top + (i + 0.5f) * step + 0.36f * Style.Size;
                }
            }

            return layout;
        }
    }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        Canvas canvas = painter.Canvas;
        bool focused = IsFocused;
        TextLayout made = Layout;
        int shownCaret = caret + composing.Length;
        (float caretX, int caretLine) = made.PlaceOf(shownCaret);
        float room = box.Width - Left - Right;
        shift = ManyLines || !focused ? 0 : Math.Clamp(shift, caretX - room + 2, Math.Max(0, caretX));
        shift = Math.Clamp(shift, 0, Math.Max(0, made.Width - room + 2));
        rise = ManyLines && focused ? RiseFor(caretLine, made.Lines.Count, box.Height) : 0;

        int saved = canvas.Save();
        canvas.ClipRect(new SKRect(Left - 3, 4, box.Width - Right + 3, box.Height - 4));
        canvas.Translate(0, -rise);
        if (made.Letters.Length == 0)
        {
            if (Placeholder.Length > 0)
            {
                DrawPlaceholder(painter, made, alpha);
            }
        }
        else
        {
            DrawLetters(painter, made, alpha, focused);
        }

        if (focused && IsUsable && (Host.Now - touched) % 1.06 < 0.53)
        {
            Paint paint = painter.Paint;
            paint.Color = CaretColour.WithAlpha((byte)(255 * alpha));
            float baseline = made.Lines[caretLine].Baseline;
            canvas.DrawRect(Left - shift + caretX + (caretX > 0 ? 2 : -3), baseline - Style.Size * 0.95f, 2.5f, Style.Size * 1.2f, paint);
        }

        canvas.RestoreToCount(saved);
    }

    // The lines go up until the one with the caret is seen.
    private float RiseFor(int line, int lines, float height)
    {
        float step = Style.Size * TextLayout.LineStep, room = Math.Max(step, height - 2 * ManyLinesTop);
        float seen = Math.Clamp(rise, (line + 1) * step - room, line * step);
        return Math.Clamp(seen, 0, Math.Max(0, lines * step - room));
    }

    private TextLayout? hint;
    private (string, float) hintFor;

    private void DrawPlaceholder(Painter painter, TextLayout made, float alpha)
    {
        if (hint == null || hintFor != (Placeholder, Node.Width))
        {
            hint?.Dispose();
            hintFor = (Placeholder, Node.Width);
            hint = TextLayout.Make(painter.Pictures.Fonts, Placeholder, tags: false, Style, Node.Width - Left - Right, wrap: false);
        }

        Paint paint = painter.Paint;
        paint.Color = PlaceholderColour.WithAlpha((byte)(255 * alpha));
        foreach (TextLayout.Run run in hint.Lines[0].Runs)
        {
            painter.Canvas.DrawText(run.Blob!, Left + run.X, made.Lines[0].Baseline, paint);
        }
    }

    private void DrawLetters(Painter painter, TextLayout made, float alpha, bool focused)
    {
        Canvas canvas = painter.Canvas;
        (int start, int length) = Selection;
        for (int i = 0; i < made.Lines.Count; i++)
        {
            TextLayout.Line line = made.Lines[i];
            if (focused && length > 0)
            {
                int from = Math.Max(start, line.Start), to = Math.Min(start + length, line.Start + line.Length);
                if (from < to)
                {
                    Paint mark = painter.Paint;
                    mark.Color = new SKColor(0x5C, 0x78, 0xE0, (byte)(170 * alpha));
                    float x = made.PlaceOf(from).X;
                    canvas.DrawRect(Left - shift + x, line.Baseline - Style.Size, made.PlaceOf(to).X - x, Style.Size * 1.3f, mark);
                }
            }

            Paint paint = painter.Paint;
            SKColor colour = Style.Fill.First;
            paint.Color = colour.WithAlpha((byte)(colour.Alpha * alpha));
            foreach (TextLayout.Run run in line.Runs)
            {
                if (run.Blob != null)
                {
                    canvas.DrawText(run.Blob, Left - shift + run.X, line.Baseline, paint);
                }
            }
        }

        if (composing.Length > 0)
        {
            float x = made.PlaceOf(caret).X;
            Paint under = painter.Paint;
            under.Color = CaretColour.WithAlpha((byte)(255 * alpha));
            canvas.DrawRect(Left - shift + x, made.Lines[0].Baseline + 4, made.PlaceOf(caret + composing.Length).X - x, 2, under);
        }
    }
}
