using SkiaSharp;

namespace Korval.Lobby;

/// <summary>A game's picture as a disc, for lists. Those of the large games are cut out of their tiles.</summary>
/// <param name="Colours">Behind it.</param>
/// <param name="Width">How wide the whole picture is; 1 is the disc's radius. 0: it is a disc already.</param>
/// <param name="Lower">How far its middle lies below that of the disc.</param>
internal sealed record GamePicture(string Picture, string Colours = "", float Width = 0, float Lower = 0) : Drawing
{
    public GamePicture(GameInfo game) : this(game.Picture, game.Colours, game.Round.Width, game.Round.Lower) { }

    public override float Margin => 12;
    public override bool IsSlow => true;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        float r = width / 2;
        if (Width == 0)
        {
            Place(canvas, Picture, r, 2.16f * r, 0, tools);
            return;
        }

        int saved = canvas.Save();
        using (SKRoundRect disc = new(SKRect.Create(0.06f * r, 0.06f * r, 1.88f * r, 1.88f * r), r))
        {
            canvas.ClipRoundRect(disc, antialias: true);
        }

        canvas.Round(new(0, 0, width, height), r, Colours);
        Place(canvas, Picture, r, Width * r, Lower * r, tools);
        canvas.RestoreToCount(saved);
        Place(canvas, "avatars/frame-seat", r, 2.1f * r, 0, tools);
    }

    private static void Place(SKCanvas canvas, string picture, float middle, float wide, float lower, DrawingTools tools)
    {
        int saved = canvas.Save();
        SKRect bounds = tools.Art.Load(picture)?.Bounds ?? new(0, 0, 1, 1);
        float high = wide * bounds.Height / bounds.Width;
        canvas.Translate(middle - wide / 2, middle + lower - high / 2);
        new ArtDrawing(picture).Paint(canvas, wide, high, tools);
        canvas.RestoreToCount(saved);
    }
}
