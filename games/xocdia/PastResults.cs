using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>The latest results as coins, red as far as coins were red, and last the match that runs.</summary>
internal sealed class PastResults : Component
{
    private const int Most = 20, ARow = 10;
    private static readonly TextStyle caption = new(19, Weight.SemiBold, Palette.Soft) { Strong = Weight.ExtraBold };
    private readonly List<int> results = [];
    private Label even = null!, odd = null!;
    private Node coins = null!;

    public static Node Make()
    {
        PastResults past = new();
        return Ui.Surface("history", On(228, 252, 462, 148), new Surface(SKColor.Parse("#B80A0E2E"), 18) { Line = Palette.Quiet.Fade(0.45f) }, past,
            Ui.Text("even", TextPlace.Left(22, 33).Inside, "", caption).As(out past.even),
            Ui.Text("odd", TextPlace.Right(440, 33).Inside, "", caption).As(out past.odd),
            Ui.Group("coins", All).As(out past.coins));
    }

    /// <param name="reds">How many coins were red, oldest first.</param>
    public void Show(IEnumerable<int> reds)
    {
        results.Clear();
        results.AddRange(reds);
        Draw(running: true);
    }

    /// <summary>The match that runs has its result.</summary>
    public void Add(int reds)
    {
        results.Add(reds);
        Node coin = Draw(running: false);
        coin.Scale = new(1.6f);
        coin.ScaleTo(1, 0.35).With(Ease.BackOut);
    }

    // Twenty have room, and what is counted is what is seen; the running match takes the place of the oldest.
    private Node Draw(bool running)
    {
        int[] shown = [.. results.TakeLast(running ? Most - 1 : Most)];
        int odds = shown.Count(static reds => reds % 2 != 0);
        even.Text = Counted("Chẵn", shown.Length - odds, "#FF9C86");
        odd.Text = Counted("Lẻ", odds, "#9FB4F4");
        coins.DestroyChildren();
        foreach (int reds in shown)
        {
            Put(Ui.Picture("coin", default, "xocdia/coin-white").With(new RedPart(reds)), 22);
        }

        if (running)
        {
            Put(Ui.Surface("running", default, new Surface(SKColor.Parse("#0A0E2E"), 99) { Line = Palette.Gold2, LineWidth = 2.5f },
                new Node("question", All, new Label("?", new(18, Weight.ExtraBold, Palette.Gold2)))), 18);
        }

        return coins.Children[^1];

        void Put(Node coin, float radius)
        {
            int place = coins.Children.Count;
            coin.Box = InDisc(37 + place % ARow * 43, 67 + place / ARow * 46, radius);
            coins.Add(coin);
        }
    }

    private static string Counted(string side, int count, string colour) => $"{side} <size=21><color={colour}><b>{count}</b></color></size>";

    /// <summary>A quarter of the coin for each red one, from the upper left on clockwise.</summary>
    private sealed class RedPart(int reds) : Skin(new ArtDrawing("xocdia/coin-red"))
    {
        private SKPath? part;
        private SKRect partOf;

        protected override void DrawRaster(Painter painter, Raster raster, SKRect box, float alpha, SKColorFilter? filter)
        {
            if (reds <= 0)
            {
                return;
            }

            int saved = painter.Canvas.Save();
            if (reds < 4)
            {
                if (part == null || partOf != box)
                {
                    part?.Dispose();
                    (part, partOf) = (Part(box), box);
                }

                painter.Canvas.ClipPath(part, antialias: true);
            }

            base.DrawRaster(painter, raster, box, alpha, filter);
            painter.Canvas.RestoreToCount(saved);
        }

        private SKPath Part(SKRect box)
        {
            // The faces meet a little above the middle: the coin is seen from the side.
            float reach = 0.75f * box.Width, middle = box.Top + 0.46f * box.Height;
            using SKPathBuilder builder = new();
            builder.MoveTo(box.MidX, middle);
            builder.ArcTo(new SKRect(box.MidX - reach, middle - reach, box.MidX + reach, middle + reach), 180, 90 * reds, false);
            builder.Close();
            return builder.Detach();
        }

        protected override void OnDestroyed()
        {
            base.OnDestroyed();
            part?.Dispose();
        }
    }
}
