using SkiaSharp;

namespace Korval.Engine;

public enum Align { Left, Centre, Right }

/// <summary>A text in the node's box, in one line that shrinks to fit, or in several lines.</summary>
public sealed class Label : Component, IHitTarget
{
    private static readonly SKColor shadowColour = new(0x6604061A);
    private string text;
    private TextStyle style;
    private TextLayout? layout;
    private (float Width, float Height) layoutNodeSize;
    private SKShader[]? shaders;
    private bool usesMarkup = true;
    private bool wrap;
    private Align align;
    private float maxWidth;

    public Label(string text, TextStyle style, Align align = Align.Centre)
    {
        this.text = text;
        this.style = style;
        this.align = align;
    }

    public string Text
    {
        get => text;
        set
        {
            if (text != value)
            {
                text = value ?? "";
                ResetLayout();
            }
        }
    }

    /// <summary>The text without markup tags.</summary>
    public string PlainText => usesMarkup ? Markup.RemoveTags(text) : text;

    public TextStyle Style
    {
        get => style;
        set
        {
            if (style != value)
            {
                style = value;
                ResetLayout();
            }
        }
    }

    public SKColor Colour
    {
        get => style.Fill.FirstColour;
        set => Style = style with { Fill = value };
    }

    public float FontSize
    {
        get => style.Size;
        set => Style = style with { Size = value };
    }

    /// <summary>Whether markup tags change the look of the text. If false, they are shown as typed.</summary>
    public bool UsesMarkup
    {
        get => usesMarkup;
        set => SetLayoutValue(ref usesMarkup, value);
    }

    public bool Wrap
    {
        get => wrap;
        set => SetLayoutValue(ref wrap, value);
    }

    public Align Align
    {
        get => align;
        set => SetLayoutValue(ref align, value);
    }

    /// <summary>The vertical position of the text in its box: 0 is the top, 0.5 the centre, 1 the bottom.</summary>
    public float VerticalAlign { get; set => SetLayoutValue(ref field, value); } = 0.5f;

    /// <summary>The maximum width of a line. 0 uses the node's width; if that is 0 or follows the text, the width is unlimited.</summary>
    public float MaxWidth
    {
        get => maxWidth;
        set => SetLayoutValue(ref maxWidth, value);
    }

    /// <summary>The maximum number of lines; a longer text ends in dots. 0 is unlimited.</summary>
    public int MaxLines { get; set => SetLayoutValue(ref field, value); }

    /// <summary>Whether the node takes the size of the text. Its pivot stays where it is.</summary>
    public bool AutoSize { get; set => SetLayoutValue(ref field, value); }

    /// <summary>While this is set, the text is drawn in this colour only, without an outline or a shadow.</summary>
    public SKColor? DisabledColour { get; set; }

    /// <summary>Called with the target of a link in the text when the player presses it.</summary>
    public Action<string>? LinkPressed { get; set; }

    private void SetLayoutValue<T>(ref T field, T value)
    {
        if (!Equals(field, value))
        {
            field = value;
            ResetLayout();
        }
    }

    private void ResetLayout()
    {
        layout?.Dispose();
        layout = null;
        if (AutoSize && IsInScene)
        {
            ResizeNode();
        }
    }

    // If lines break at the node's width, AutoSize only changes the node's height.
    private bool AutoSizesWidth => AutoSize && (!wrap || maxWidth > 0);

    private void ResizeNode() => Node.Size = new(AutoSizesWidth ? PreferredWidth : Node.Width, PreferredHeight);

    protected override void OnCreated()
    {
        if (AutoSize)
        {
            ResizeNode();
        }
    }

    /// <summary>The width of the text. It is up to date immediately after a change.</summary>
    public float PreferredWidth => Layout.Width;
    public float PreferredHeight => Layout.Height;

    /// <summary>Returns the width of the text without line breaks. Also works before the label is part of a scene.</summary>
    public float GetSingleLineWidth(Fonts fonts)
    {
        using TextLayout line = TextLayout.Create(fonts, text, usesMarkup, style, maxWidth, wrap: false);
        return line.Width;
    }

    public int LineCount => Layout.Lines.Count;

    private TextLayout Layout
    {
        get
        {
            float width = AutoSizesWidth ? 0 : Node.Width;
            float height = AutoSize ? 0 : Node.Height;
            if (layout != null && layoutNodeSize == (width, height))
            {
                return layout;
            }

            layout?.Dispose();
            layoutNodeSize = (width, height);
            float availableWidth = maxWidth > 0 ? maxWidth : width;
            layout = TextLayout.Create(Host.Pictures.Fonts, text, usesMarkup, style, availableWidth, wrap, MaxLines, breakAtSentences: true);
            PositionLines(layout, Node.Width);
            return layout;
        }
    }

    private void PositionLines(TextLayout textLayout, float width)
    {
        float height = AutoSize ? textLayout.Height : Node.Height;
        float size = textLayout.FontSize;
        float lineHeight = size * TextLayout.LineHeightFactor;
        float top = (height - textLayout.Height) * VerticalAlign;
        if (AutoSizesWidth)
        {
            width = textLayout.Width;
        }

        DisposeShaders();
        shaders = style.Fill.IsSingleColour ? null : new SKShader[textLayout.Lines.Count];
        for (int i = 0; i < textLayout.Lines.Count; i++)
        {
            TextLayout.Line line = textLayout.Lines[i];
            line.X = align switch { Align.Left => 0, Align.Right => width - line.Width, _ => (width - line.Width) / 2 };
            line.Baseline = top + (i + 0.5f) * lineHeight + 0.36f * size;
            if (shaders != null)
            {
                shaders[i] = style.Fill.CreateShader(line.Baseline - 0.78f * size, line.Baseline + 0.02f * size)!;
            }
        }
    }

    private void DisposeShaders()
    {
        foreach (SKShader shader in shaders ?? [])
        {
            shader.Dispose();
        }

        shaders = null;
    }

    protected internal override void Draw(Painter painter, SKRect box, float alpha)
    {
        if (text.Length == 0)
        {
            return;
        }

        TextLayout textLayout = Layout;
        Canvas canvas = painter.Canvas;
        if (style.ShadowOffset > 0 && DisabledColour == null)
        {
            Paint shadowPaint = painter.NewPaint;
            shadowPaint.Color = shadowColour.WithAlpha((byte)(shadowColour.Alpha * alpha));
            if (style.OutlineWidth > 0)
            {
                shadowPaint.Style = SKPaintStyle.StrokeAndFill;
                shadowPaint.StrokeWidth = style.OutlineWidth;
            }

            DrawRuns(canvas, textLayout, shadowPaint, style.ShadowOffset, alpha, useRunColours: false);
        }

        if (style.OutlineWidth > 0 && DisabledColour == null)
        {
            Paint outlinePaint = painter.NewPaint;
            outlinePaint.Style = SKPaintStyle.Stroke;
            outlinePaint.StrokeWidth = style.OutlineWidth;
            outlinePaint.StrokeJoin = SKStrokeJoin.Round;
            outlinePaint.Color = style.OutlineColour.WithAlpha((byte)(style.OutlineColour.Alpha * alpha));
            DrawRuns(canvas, textLayout, outlinePaint, 0, alpha, useRunColours: false);
        }

        DrawRuns(canvas, textLayout, painter.NewPaint, 0, alpha, useRunColours: true);
    }

    private void DrawRuns(Canvas canvas, TextLayout textLayout, Paint paint, float offsetY, float alpha, bool useRunColours)
    {
        for (int i = 0; i < textLayout.Lines.Count; i++)
        {
            TextLayout.Line line = textLayout.Lines[i];
            for (int r = 0; r < line.Runs.Count; r++)
            {
                TextLayout.GlyphRun run = line.Runs[r];
                if (useRunColours)
                {
                    bool hasOwnColour = run.Format.Colour != null || DisabledColour != null;
                    SKColor colour = DisabledColour ?? run.Format.Colour ?? (shaders != null ? SKColors.Black : style.Fill.FirstColour);
                    paint.Shader = hasOwnColour ? null : shaders?[i];
                    paint.Color = colour.WithAlpha((byte)(colour.Alpha * alpha));
                }

                if (run.Blob != null && (useRunColours || !run.HasOwnColours))
                {
                    canvas.DrawText(run.Blob, line.X + run.X, line.Baseline + offsetY, paint);
                }

                if (run.Format.Underlined && offsetY == 0 && useRunColours)
                {
                    float y = line.Baseline + textLayout.FontSize * 0.12f;
                    canvas.DrawRect(line.X + run.X, y, run.Width, Math.Max(1.5f, textLayout.FontSize * 0.06f), paint);
                }
            }
        }
    }

    /// <summary>Returns the link at a point of the node (measured from the top left corner, y down), or null.</summary>
    private string? GetLinkAt(System.Numerics.Vector2 point) => Layout.GetLinkAt(point.X, point.Y);

    bool IHitTarget.IsHit(System.Numerics.Vector2 point) => LinkPressed != null && GetLinkAt(point) != null;

    protected internal override bool Accepts(PointerEvent pointerEvent) => pointerEvent == PointerEvent.Click && LinkPressed != null;

    protected internal override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        if (GetLinkAt(Node.FromCanvasPoint(pointer.Position)) is { } link)
        {
            LinkPressed?.Invoke(link);
        }
    }

    protected override void OnDestroyed()
    {
        layout?.Dispose();
        layout = null;
        DisposeShaders();
    }
}
