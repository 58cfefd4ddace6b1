using SkiaSharp;

namespace Korval.Look;

/// <summary>An entry in the column beside a page, gold while its page is open. Its text, and its icon if it has one, go along.</summary>
public sealed class MenuEntryLook : ControlLook
{
    private static readonly Surface selected = new(Palette.GoldFace, 14) { Line = "#BFFFFFFF #1FFFFFFF@50 #0DFFFFFF", Shadow = (4, 4, 0.42f) };
    private static readonly Surface normal = new(SKColors.White.WithAlpha(14), 14), hover = new(SKColors.White.WithAlpha(30), 14);
    private Raster? raster;
    private ControlState state;

    /// <summary>At rest nothing lies below it.</summary>
    public bool IsTransparentWhenIdle { get; init; }

    public bool IsOpen
    {
        get;
        set
        {
            field = value;
            Label text = Node.Get<Label>("text");
            text.Style = text.Style.WithFill(value ? Palette.Brown : Palette.SoftBlue) with { Weight = value ? FontWeight.ExtraBold : FontWeight.Bold };
            if (Node.Find("icon") is { } icon)
            {
                icon.Get<Picture>().Colour = value ? Palette.Brown : Palette.MutedBlue;
            }
        }
    }

    protected override void OnStateChanged(ControlState now, bool immediately)
    {
        state = now;
        Node.Find("icon")?.Transparency = now == ControlState.Waiting ? 1 : 0;
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Surface? below = IsOpen ? selected : state is ControlState.Hover or ControlState.Pressed ? hover : IsTransparentWhenIdle ? null : normal;
        if (below != null)
        {
            raster = painter.Pictures.Get(raster, below, box.Width, box.Height, painter.Scale);
            painter.Draw(raster, box, alpha);
        }

        if (state == ControlState.Waiting && Node.Find("icon") is { } icon)
        {
            ProgressRing.DrawSpinner(painter, box.Left + icon.Box.X + icon.Width / 2, box.MidY, icon.Width / 2, alpha, Node.Host.Now);
        }

        FocusRing.Draw(painter, Node.TryGet<Control>(), box, 14, alpha);
    }
}
