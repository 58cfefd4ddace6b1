using SkiaSharp;

namespace Korval.Engine;

/// <summary>How its letters, the chosen ones and the caret are drawn.</summary>
public sealed partial class TextField
{
    private string DisplayedText
    {
        get
        {
            string all = composition.Length > 0 ? text.Insert(caret, composition) : text;
            return Kind == TextFieldKind.Password && !IsPasswordVisible ? new('\u2022', all.Length) : all;
        }
    }

    private TextLayout Layout
    {
        get
        {
            if (layout == null)
            {
                float room = IsMultiline ? Node.Width - LeftPadding - RightPadding : 0; // a single line scrolls
                layout = TextLayout.Make(Host.Pictures.Fonts, DisplayedText, usesMarkup: false, Style, room, IsMultiline);
                float step = Style.Size * TextLayout.LineHeightFactor;
                float top = IsMultiline ? MultilineTopMargin : (Node.Height - step) / 2;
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
        TextLayout textLayout = Layout;
        int shownCaret = caret + composition.Length;
        (float caretX, int caretLine) = textLayout.GetPosition(shownCaret);
        float room = box.Width - LeftPadding - RightPadding;
        scrollX = IsMultiline || !focused ? 0 : Math.Clamp(scrollX, caretX - room + 2, Math.Max(0, caretX));
        scrollX = Math.Clamp(scrollX, 0, Math.Max(0, textLayout.Width - room + 2));
        scrollY = IsMultiline && focused ? ScrollYFor(caretLine, textLayout.Lines.Count, box.Height) : 0;

        int saved = canvas.Save();
        canvas.ClipRect(new SKRect(LeftPadding - 3, 4, box.Width - RightPadding + 3, box.Height - 4));
        canvas.Translate(0, -scrollY);
        if (textLayout.Text.Length == 0)
        {
            if (Placeholder.Length > 0)
            {
                DrawPlaceholder(painter, textLayout, alpha);
            }
        }
        else
        {
            DrawText(painter, textLayout, alpha, focused);
        }

        if (focused && AcceptsInput && (Host.Now - blinkStartTime) % 1.06 < 0.53)
        {
            Paint paint = painter.Paint;
            paint.Color = CaretColour.WithAlpha((byte)(255 * alpha));
            float baseline = textLayout.Lines[caretLine].Baseline;
            canvas.DrawRect(LeftPadding - scrollX + caretX + (caretX > 0 ? 2 : -3), baseline - Style.Size * 0.95f, 2.5f, Style.Size * 1.2f, paint);
        }

        canvas.RestoreToCount(saved);
    }

    // The lines go up until the one with the caret is seen.
    private float ScrollYFor(int line, int lines, float height)
    {
        float step = Style.Size * TextLayout.LineHeightFactor, room = Math.Max(step, height - 2 * MultilineTopMargin);
        float seen = Math.Clamp(scrollY, (line + 1) * step - room, line * step);
        return Math.Clamp(seen, 0, Math.Max(0, lines * step - room));
    }

    private TextLayout? placeholderLayout;
    private (string, float) placeholderLayoutKey;

    private void DrawPlaceholder(Painter painter, TextLayout textLayout, float alpha)
    {
        if (placeholderLayout == null || placeholderLayoutKey != (Placeholder, Node.Width))
        {
            placeholderLayout?.Dispose();
            placeholderLayoutKey = (Placeholder, Node.Width);
            placeholderLayout = TextLayout.Make(painter.Pictures.Fonts, Placeholder, usesMarkup: false, Style, Node.Width - LeftPadding - RightPadding, wrap: false);
        }

        Paint paint = painter.Paint;
        paint.Color = PlaceholderColour.WithAlpha((byte)(255 * alpha));
        foreach (TextLayout.GlyphRun run in placeholderLayout.Lines[0].Runs)
        {
            painter.Canvas.DrawText(run.Blob!, LeftPadding + run.X, textLayout.Lines[0].Baseline, paint);
        }
    }

    private void DrawText(Painter painter, TextLayout textLayout, float alpha, bool focused)
    {
        Canvas canvas = painter.Canvas;
        (int start, int length) = Selection;
        for (int i = 0; i < textLayout.Lines.Count; i++)
        {
            TextLayout.Line line = textLayout.Lines[i];
            if (focused && length > 0)
            {
                int from = Math.Max(start, line.Start), to = Math.Min(start + length, line.Start + line.Length);
                if (from < to)
                {
                    Paint mark = painter.Paint;
                    mark.Color = new SKColor(0x5C, 0x78, 0xE0, (byte)(170 * alpha));
                    float x = textLayout.GetPosition(from).X;
                    canvas.DrawRect(LeftPadding - scrollX + x, line.Baseline - Style.Size, textLayout.GetPosition(to).X - x, Style.Size * 1.3f, mark);
                }
            }

            Paint paint = painter.Paint;
            SKColor colour = Style.Fill.FirstColour;
            paint.Color = colour.WithAlpha((byte)(colour.Alpha * alpha));
            foreach (TextLayout.GlyphRun run in line.Runs)
            {
                if (run.Blob != null)
                {
                    canvas.DrawText(run.Blob, LeftPadding - scrollX + run.X, line.Baseline, paint);
                }
            }
        }

        if (composition.Length > 0)
        {
            float x = textLayout.GetPosition(caret).X;
            Paint under = painter.Paint;
            under.Color = CaretColour.WithAlpha((byte)(255 * alpha));
            canvas.DrawRect(LeftPadding - scrollX + x, textLayout.Lines[0].Baseline + 4, textLayout.GetPosition(caret + composition.Length).X - x, 2, under);
        }
    }
}
