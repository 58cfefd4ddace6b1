using SkiaSharp;

namespace Korval.Engine;

public enum Align { Left, Middle, Right }

/// <summary>A text in the node's box: one line that shrinks when it must, or several.</summary>
public sealed class Label : Component, IHitTarget
{
    private static readonly TextStyle plain = new(22, Weight.SemiBold, SKColors.White);
    private string text = "";
    private TextStyle style = plain;
    private TextLayout? layout;
    private (float Width, float Height) laidOutFor;
    private SKShader[]? shaders;
    private bool tags = true;
    private bool wrap;
    private Align align;
    private float maximum;

    public Label() { }

    public Label(string text, TextStyle style, Align align = Align.Middle)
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
                Changed();
            }
        }
    }

    /// <summary>The text without its tags.</summary>
    public string PlainText => tags ? Markup.Strip(text) : text;

    public TextStyle Style
    {
        get => style;
        set
        {
            if (style != value)
            {
                style = value;
                Changed();
            }
        }
    }

    public SKColor Colour
    {
        get => style.Fill.First;
        set => Style = style with { Fill = value };
    }

    public float FontSize
    {
        get => style.Size;
        set => Style = style with { Size = value };
    }

    /// <summary>False shows tags as they stand.</summary>
    public bool Tags
    {
        get => tags;
        set => Set(ref tags, value);
    }

    public bool Wrap
    {
        get => wrap;
        set => Set(ref wrap, value);
    }

    public Align Align
    {
        get => align;
        set => Set(ref align, value);
    }

    /// <summary>Where the lines stand in a higher box: 0 top, 0.5 middle, 1 bottom.</summary>
    public float Upright { get; set => Set(ref field, value); } = 0.5f;

    /// <summary>The widest that the text may get; 0 is the node's width. Without either it has all the room it needs.</summary>
    public float Maximum
    {
        get => maximum;
        set => Set(ref maximum, value);
    }

    public int MaximumLines { get; set => Set(ref field, value); }

    /// <summary>The node takes the text's size and keeps its pivot.</summary>
    public bool Fit { get; set => Set(ref field, value); }

    /// <summary>One plain colour without outline takes the place of the style's own while it is set.</summary>
    public SKColor? Muted { get; set; }

    /// <summary>Told which link was pressed.</summary>
    public Action<string>? LinkPressed { get; set; }

    private void Set<T>(ref T field, T value)
    {
        if (!Equals(field, value))
        {
            field = value;
            Changed();
        }
    }

    private void Changed()
    {
        layout?.Dispose();
        layout = null;
        if (Fit && IsLive)
        {
            FitNode();
        }
    }

    // Lines that break at the node's own edge leave it where it is.
    private bool TakesWidth => Fit && (!wrap || maximum > 0);

    private void FitNode() => Node.Size = new(TakesWidth ? PreferredWidth : Node.Width, PreferredHeight);

    protected override void OnCreated()
    {
        if (Fit)
        {
            FitNode();
        }
    }

    /// <summary>What the text needs, right after a change.</summary>
    public float PreferredWidth => Layout.Width;
    public float PreferredHeight => Layout.Height;

    /// <summary>Its width if nothing broke it into lines, whatever room there is; known before it is on a screen.</summary>
    public float OneLineWidth(Fonts fonts)
    {
        using TextLayout line = TextLayout.Make(fonts, text, tags, style, maximum, wrap: false);
        return line.Width;
    }

    public int LineCount => Layout.Lines.Count;

    private TextLayout Layout
    {
        get
        {
            float width = TakesWidth ? 0 : Node.Width, height = Fit ? 0 : Node.Height;
            if (layout != null && laidOutFor == (width, height))
            {
                return layout;
            }

            layout?.Dispose();
            laidOutFor = (width, height);
            float room = maximum > 0 ? maximum : width;
            layout = TextLayout.Make(Host.Pictures.Fonts, text, tags, style, room, wrap, MaximumLines, sentences: true);
            Place(layout, Node.Width);
            return layout;
        }
    }

    private void Place(TextLayout made, float width)
    {
        float height = Fit ? made.Height : Node.Height;
        float size = made.Size, step = size * TextLayout.LineStep;
        float top = (height - made.Height) * Upright;
        if (TakesWidth)
        {
            width = made.Width;
        }

        DropShaders();
        shaders = style.Fill.IsPlain ? null : new SKShader[made.Lines.Count];
        for (int i = 0; i < made.Lines.Count; i++)
        {
            TextLayout.Line line = made.Lines[i];
            line.X = align switch { Align.Left => 0, Align.Right => width - line.Width, _ => (width - line.Width) / 2 };
            line.Baseline = top + (i + 0.5f) * step + 0.36f * size;
            if (shaders != null)
            {
                shaders[i] = style.Fill.Shader(line.Baseline - 0.78f * size, line.Baseline + 0.02f * size)!;
            }
        }
    }

    private void DropShaders()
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

        TextLayout made = Layout;
        Canvas canvas = painter.Canvas;
        if (style.Shadow > 0 && Muted == null)
        {
            Paint shadow = painter.Paint;
            shadow.Color = style.ShadowColour.WithAlpha((byte)(style.ShadowColour.Alpha * alpha));
            if (style.Outline > 0)
            {
                shadow.Style = SKPaintStyle.StrokeAndFill;
                shadow.StrokeWidth = style.Outline;
            }

            DrawRuns(canvas, made, shadow, style.Shadow, alpha, coloured: false);
        }

        if (style.Outline > 0 && Muted == null)
        {
            Paint edge = painter.Paint;
            edge.Style = SKPaintStyle.Stroke;
            edge.StrokeWidth = style.Outline;
            edge.StrokeJoin = SKStrokeJoin.Round;
            edge.Color = style.OutlineColour.WithAlpha((byte)(style.OutlineColour.Alpha * alpha));
            DrawRuns(canvas, made, edge, 0, alpha, coloured: false);
        }

        DrawRuns(canvas, made, painter.Paint, 0, alpha, coloured: true);
    }

    private void DrawRuns(Canvas canvas, TextLayout made, Paint paint, float down, float alpha, bool coloured)
    {
        for (int i = 0; i < made.Lines.Count; i++)
        {
            TextLayout.Line line = made.Lines[i];
            for (int r = 0; r < line.Runs.Count; r++)
            {
                TextLayout.Run run = line.Runs[r];
                if (coloured)
                {
                    bool own = run.Format.Colour != null || Muted != null;
                    SKColor colour = Muted ?? run.Format.Colour ?? (shaders != null ? SKColors.Black : style.Fill.First);
                    paint.Shader = own ? null : shaders?[i];
                    paint.Color = colour.WithAlpha((byte)(colour.Alpha * alpha));
                }

                if (run.Blob != null && (coloured || !run.IsPicture))
                {
                    canvas.DrawText(run.Blob, line.X + run.X, line.Baseline + down, paint);
                }

                if (run.Format.Underlined && down == 0 && coloured)
                {
                    float y = line.Baseline + made.Size * 0.12f;
                    canvas.DrawRect(line.X + run.X, y, run.Width, Math.Max(1.5f, made.Size * 0.06f), paint);
                }
            }
        }
    }

    /// <summary>The link at a point of the node (top left corner, y down).</summary>
    public string? LinkAt(System.Numerics.Vector2 at) => Layout.LinkAt(at.X, at.Y);

    bool IHitTarget.IsHit(System.Numerics.Vector2 at) => LinkPressed != null && LinkAt(at) != null;

    protected internal override bool Takes(PointerStep step) => step == PointerStep.Click && LinkPressed != null;

    protected internal override void OnPointer(PointerStep step, Pointer pointer)
    {
        if (LinkAt(Node.FromCanvasPoint(pointer.Position)) is { } link)
        {
            LinkPressed?.Invoke(link);
        }
    }

    protected override void OnDestroyed()
    {
        layout?.Dispose();
        layout = null;
        DropShaders();
    }
}
