using SkiaSharp;

namespace Korval.Lobby;

/// <summary>A game's picture as a disc, for lists. Those of the large games are cut out of their tiles.</summary>
/// <param name="Colours">Behind it.</param>
/// <param name="Width">How wide the whole picture is; 1 is the disc's radius. 0: it is a disc already.</param>
/// <param name="OffsetY">How far its middle lies below that of the disc.</param>
internal sealed record GamePicture(string Picture, string Colours = "", float Width = 0, float OffsetY = 0) : Drawing
{
    public GamePicture(GameInfo game) : this(game.Picture, game.Colours, game.RoundPictureLayout.Width, game.RoundPictureLayout.OffsetDown) { }

    public override float Margin => 12;
    public override bool IsSlow => true;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        float radius = width / 2;
        if (Width == 0)
        {
            DrawCentred(canvas, Picture, radius, 2.16f * radius, 0, tools);
            return;
        }

        int saved = canvas.Save();
        using (SKRoundRect disc = new(SKRect.Create(0.06f * radius, 0.06f * radius, 1.88f * radius, 1.88f * radius), radius))
        {
            canvas.ClipRoundRect(disc, antialias: true);
        }

        canvas.FillRoundRect(new(0, 0, width, height), radius, Colours);
        DrawCentred(canvas, Picture, radius, Width * radius, OffsetY * radius, tools);
        canvas.RestoreToCount(saved);
        DrawCentred(canvas, "avatars/frame-seat", radius, 2.1f * radius, 0, tools);
    }

    private static void DrawCentred(SKCanvas canvas, string picture, float centre, float pictureWidth, float offsetY, DrawingTools tools)
    {
        int saved = canvas.Save();
        SKRect bounds = tools.Art.Load(picture)?.Bounds ?? new(0, 0, 1, 1);
        float pictureHeight = pictureWidth * bounds.Height / bounds.Width;
        canvas.Translate(centre - pictureWidth / 2, centre + offsetY - pictureHeight / 2);
        new ArtDrawing(picture).Paint(canvas, pictureWidth, pictureHeight, tools);
        canvas.RestoreToCount(saved);
    }
}
