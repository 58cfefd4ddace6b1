using SkiaSharp;

namespace Korval.Engine;

/// <summary>Drawing the text, the selection and the caret.</summary>
public sealed partial class TextField
{
    private string DisplayedText
    {
        get
        {
            string fullText = composition.Length > 0 ? text.Insert(caret, composition) : text;
            return Kind == TextFieldKind.Password && !IsPasswordVisible ? new('\u2022', fullText.Length) : fullText;
        }
    }

    private TextLayout Layout
    {
        get
        {
            if (layout == null)
            {
                // A width of 0 is no limit: a single line scrolls instead of wrapping.
                float wrapWidth = IsMultiline ? Node.Width - LeftPadding - RightPadding : 0;
                layout = TextLayout.Create(Host.Pictures.Fonts, DisplayedText, usesMarkup: false, Style, wrapWidth, IsMultiline);
                float lineHeight = Style.Size * TextLayout.LineHeightFactor;
                float top = IsMultiline ? MultilineTopMargin : (Node.Height - lineHeight) / 2;
                for (int i = 0; i < layout.Lines.Count; i++)
                {
                    layout.Lines[i].Baseline = top + (i + 0.5f) * lineHeight + 0.36f * Style.Size;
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
        float availableWidth = box.Width - LeftPadding - RightPadding;
        scrollX = IsMultiline || !focused ? 0 : Math.Clamp(scrollX, caretX - availableWidth + 2, Math.Max(0, caretX));
        scrollX = Math.Clamp(scrollX, 0, Math.Max(0, textLayout.Width - availableWidth + 2));
        scrollY = IsMultiline && focused ? GetScrollY(caretLine, textLayout.Lines.Count, box.Height) : 0;

        int saveCount = canvas.Save();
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
            Paint paint = painter.NewPaint;
            paint.Color = CaretColour.WithAlpha((byte)(255 * alpha));
            float baseline = textLayout.Lines[caretLine].Baseline;
            float distanceFromText = caretX > 0 ? 2 : -3;
            float x = LeftPadding - scrollX + caretX + distanceFromText;
            canvas.DrawRect(x, baseline - Style.Size * 0.95f, 2.5f, Style.Size * 1.2f, paint);
        }

        canvas.RestoreToCount(saveCount);
    }

    // Returns how far the text must be scrolled vertically to show the line with the caret.
    private float GetScrollY(int line, int lineCount, float height)
    {
        float lineHeight = Style.Size * TextLayout.LineHeightFactor;
        float visibleHeight = Math.Max(lineHeight, height - 2 * MultilineTopMargin);
        float newScrollY = Math.Clamp(scrollY, (line + 1) * lineHeight - visibleHeight, line * lineHeight);
        return Math.Clamp(newScrollY, 0, Math.Max(0, lineCount * lineHeight - visibleHeight));
    }

    private TextLayout? placeholderLayout;
    private (string, float) placeholderLayoutKey;

    private void DrawPlaceholder(Painter painter, TextLayout textLayout, float alpha)
    {
        if (placeholderLayout == null || placeholderLayoutKey != (Placeholder, Node.Width))
        {
            placeholderLayout?.Dispose();
            placeholderLayoutKey = (Placeholder, Node.Width);
            float availableWidth = Node.Width - LeftPadding - RightPadding;
            placeholderLayout = TextLayout.Create(
                painter.Pictures.Fonts, Placeholder, usesMarkup: false, Style, availableWidth, wrap: false);
        }

        Paint paint = painter.NewPaint;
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
                int from = Math.Max(start, line.Start);
                int to = Math.Min(start + length, line.Start + line.Length);
                if (from < to)
                {
                    Paint selectionPaint = painter.NewPaint;
                    selectionPaint.Color = new SKColor(0x5C, 0x78, 0xE0, (byte)(170 * alpha));
                    float x = textLayout.GetPosition(from).X;
                    float width = textLayout.GetPosition(to).X - x;
                    canvas.DrawRect(LeftPadding - scrollX + x, line.Baseline - Style.Size, width, Style.Size * 1.3f, selectionPaint);
                }
            }

            Paint paint = painter.NewPaint;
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
            (float x, int line) = textLayout.GetPosition(caret);
            float width = textLayout.GetPosition(caret + composition.Length).X - x;
            Paint underlinePaint = painter.NewPaint;
            underlinePaint.Color = CaretColour.WithAlpha((byte)(255 * alpha));
            canvas.DrawRect(LeftPadding - scrollX + x, textLayout.Lines[line].Baseline + 4, width, 2, underlinePaint);
        }
    }
}
