using SkiaSharp;

namespace Korval.Look;

/// <summary>The look of a menu entry that opens a page next to the menu. The entry of the open page is gold.</summary>
public sealed class MenuEntryLook : ControlLook
{
    private static readonly Surface selectedBackground = new(Palette.GoldFace, 14)
    {
        Line = "#BFFFFFFF #1FFFFFFF@50 #0DFFFFFF",
        Shadow = (4, 4, 0.42f),
    };

    private static readonly Surface normalBackground = new(SKColors.White.WithAlpha(14), 14);
    private static readonly Surface hoverBackground = new(SKColors.White.WithAlpha(30), 14);
    private Raster? raster;
    private ControlState state;

    /// <summary>If true, the entry has a background only while the mouse is over the entry or while the entry's page is open.</summary>
    public bool IsTransparentWhenIdle { get; init; }

    public bool IsPageOpen
    {
        get;
        set
        {
            field = value;
            Label text = Node.Get<Label>("text");
            FontWeight weight = value ? FontWeight.ExtraBold : FontWeight.Bold;
            text.Style = text.Style.WithFill(value ? Palette.Brown : Palette.SoftBlue) with { Weight = weight };
            if (Node.Find("icon") is { } icon)
            {
                icon.Get<Picture>().Colour = value ? Palette.Brown : Palette.MutedBlue;
            }
        }
    }

    protected override void OnStateChanged(ControlState newState, bool immediately)
    {
        state = newState;
        Node.Find("icon")?.Transparency = newState == ControlState.Waiting ? 1 : 0;
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Surface? background = IsTransparentWhenIdle ? null : normalBackground;
        if (IsPageOpen)
        {
            background = selectedBackground;
        }
        else if (state is ControlState.Hover or ControlState.Pressed)
        {
            background = hoverBackground;
        }

        if (background != null)
        {
            raster = painter.Pictures.Get(raster, background, box.Width, box.Height, painter.Scale);
            painter.Draw(raster, box, alpha);
        }

        if (state == ControlState.Waiting && Node.Find("icon") is { } icon)
        {
            Spinner.DrawAt(painter, box.Left + icon.Box.X + icon.Width / 2, box.MidY, icon.Width / 2, alpha, Node.Host.Now);
        }

        FocusRing.Draw(painter, Node.TryGet<Control>(), box, 14, alpha);
    }
}
