using SkiaSharp;

namespace Korval.Lobby;

/// <summary>Draws a game's picture as a disc, for lists. The pictures of full-screen games are cropped.</summary>
/// <param name="Colours">The gradient behind the picture.</param>
/// <param name="Width">The width of the whole picture as a multiple of the disc's radius. 0 if the picture is already round.</param>
/// <param name="OffsetY">How far the centre of the picture lies below the disc's centre, as a multiple of the radius.</param>
internal sealed record GamePicture(string Picture, string Colours, float Width, float OffsetY) : Drawing
{
    public GamePicture(GameInfo game) : this(game.Picture, game.TileColours, game.RoundPictureLayout.Width, game.RoundPictureLayout.OffsetY) { }

    public override float Margin => 12;
    public override bool IsSlow => true;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        float radius = width / 2;
        if (Width == 0)
        {
            DrawCentred(canvas, Picture, radius, 2.16f * radius, 0, pictures);
            return;
        }

        int saved = canvas.Save();
        using (SKRoundRect disc = new(SKRect.Create(0.06f * radius, 0.06f * radius, 1.88f * radius, 1.88f * radius), radius))
        {
            canvas.ClipRoundRect(disc, antialias: true);
        }

        canvas.FillRoundRect(new(0, 0, width, height), radius, Colours);
        DrawCentred(canvas, Picture, radius, Width * radius, OffsetY * radius, pictures);
        canvas.RestoreToCount(saved);
        DrawCentred(canvas, "avatars/frame-seat", radius, 2.1f * radius, 0, pictures);
    }

    private static void DrawCentred(SKCanvas canvas, string picture, float centre, float pictureWidth, float offsetY, ArtLibrary pictures)
    {
        int saved = canvas.Save();
        SKRect bounds = pictures.Load(picture)?.Bounds ?? new(0, 0, 1, 1);
        float pictureHeight = pictureWidth * bounds.Height / bounds.Width;
        canvas.Translate(centre - pictureWidth / 2, centre + offsetY - pictureHeight / 2);
        new ArtDrawing(picture).Paint(canvas, pictureWidth, pictureHeight, pictures);
        canvas.RestoreToCount(saved);
    }
}
