using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>
/// Leads a newcomer through his first spin, in five steps: all but the next button is dark. Each step presses the real
/// button. Who has not gone to the end finds it again the next time.
/// </summary>
public sealed class FirstGuide : Component
{
    private const string Done = "needGuide";
    private const float Round = 8, OneLine = 62, TwoLines = 92;

    private const string AllLines = "";

    private static readonly (string Button, string Text)[] steps =
    [
        ("strip/bet/open", "Đầu tiên, hãy xem các mức cược"),
        ("bets/window/tiles", "Chọn mức cược cho mỗi dòng.\nMới chơi nên chọn mức nhỏ nhất"),
        ("strip/lines/open", "Bấm vào đây để chọn số dòng"),
        (AllLines, "Chọn tất cả: dòng nào có ba hình\ngiống nhau từ trái sang phải là thắng"),
        ("strip/spin", "Bấm QUAY, chúc bạn may mắn!"),
    ];

    private readonly SlotGame game;
    private readonly Action later;
    private Node dark = null!, spot = null!, note = null!;
    private TypeOut text = null!;
    private int step;

    /// <summary>Whether he has put it off. It outlives a lost link, after which everything begins anew.</summary>
    private sealed class Delay
    {
        public bool IsWanted { get; set; }
    }

    private FirstGuide(SlotGame game, Action later) => (this.game, this.later) = (game, later);

    /// <summary>It belongs to whichever large slot is on the screen.</summary>
    public static void Add(Host host)
    {
        Delay delay = host.TryGet<Delay>() ?? host.Add(new Delay());
        host.Get<Doors>().Add(Door.FirstGuide, () =>
        {
            if (!delay.IsWanted && host.Scenes.Current is { IsLive: true } screen && screen.TryGet<SlotGame>() is { } game && screen.Find("first guide") == null)
            {
                screen.Add(Make(game, later: () => delay.IsWanted = true)); // in all of them
            }
        });
    }

    private static Node Make(SlotGame game, Action later)
    {
        FirstGuide guide = new(game, later);
        return new("first guide", All, guide, new Pane(), new Node("dark", All, new Cover { Clicked = () => guide.text.Skip() }, new Dark(() => guide.spot.Box), new Spotlight(() => guide.spot.Box),
            new Node("spot", In(0, 0, 0, 0), new Button { Clicked = guide.Press }, new FocusMark(Round + 8)).As(out guide.spot),
            Ui.Surface("note", In(0, 0, 0, OneLine), new Surface("#0A0E2E", 20) { Line = Palette.Leaf, LineWidth = 2, Shadow = (5, 5, 0.42f) }, new Row { Fit = true, Padding = 26, Align = 0.5f },
                new Node("text", In(0, 0, 0, 0), new Label("", Texts.Name) { Upright = 0 }, new TypeOut().Out(out guide.text))).As(out guide.note),
            Ui.Button("later", On(1498, 92, 190, 56), "Để sau", ButtonColour.Blue, guide.PutOff, shortcut: Key.Escape)).Hidden().As(out guide.dark));
    }

    private string Button => steps[step].Button is { Length: > 0 } path ? path : game.Lines.All;

    private Node? Target => game.Node.Find(Button) is { Visibility: > 0.9f } found
        ? Button.EndsWith("tiles", StringComparison.Ordinal) ? found.Children.FirstOrDefault() : found
        : null;

    // Buttons come with their windows, and the stakes with the server's answer.
    protected override void OnUpdate(double seconds)
    {
        Node.ShownOver = Host.Panes.Front; // the last to be put there lies over the others

        if (!dark.Active)
        {
            if (game.Stake.Bets.Count == 0)
            {
                return; // he may have to ask for them again
            }

            (dark.Active, dark.Veil) = (true, 1);
            dark.VeilTo(0, Motion.Scrim);
            step = game.Node.Find("bets") is { Active: true } ? 1 : 0; // the stakes are open from the beginning
        }

        Node? target = Target;
        spot.Active = note.Active = target != null;
        if (target == null)
        {
            return;
        }

        Vector2 corner = target.ToCanvasPoint(default), size = target.Size;
        (float x, float y) = (corner.X, Host.CanvasHeight - corner.Y);
        spot.Box = In(x - Round, y - Round, size.X + 2 * Round, size.Y + 2 * Round);
        if (text.Text != steps[step].Text)
        {
            text.Type(steps[step].Text);
        }

        float height = text.Text.Contains('\n') ? TwoLines : OneLine, away = 2 * Round + 14;
        float left = Math.Clamp(x + size.X + Round - note.Width, 20, Host.CanvasWidth - note.Width - 20); // beside it there are other ways on
        note.Box = In(left, y > Host.CanvasHeight / 2 ? y - away - height : y + size.Y + away, note.Width, height);
    }

    private void Press()
    {
        Target?.Get<Button>().Click();
        if (Button == game.Lines.All)
        {
            game.Lines.Close();
        }

        if (++step == steps.Length)
        {
            Host.Preferences.Set(Done, 2);
            Node.Destroy();
        }
    }

    private void PutOff()
    {
        later();
        Node.Destroy();
    }

    private static SKRect Rect(Box box) => SKRect.Create(box.X, box.Y, box.Width, box.Height);

    /// <summary>Dark all over but for one place. It has no curves, so that what moves under it is drawn alone.</summary>
    private sealed class Dark(Func<Box> place) : Component
    {
        protected override void Draw(Painter painter, SKRect box, float alpha)
        {
            SKRect lit = Rect(place());
            Paint paint = Shade(painter, alpha);
            Fill(new(box.Left, box.Top, box.Right, lit.Top));
            Fill(new(box.Left, lit.Top, lit.Left, lit.Bottom));
            Fill(new(lit.Right, lit.Top, box.Right, lit.Bottom));
            Fill(new(box.Left, lit.Bottom, box.Right, box.Bottom));

            // A clip ends between two pixels: the parts meet without a seam.
            void Fill(SKRect part)
            {
                int saved = painter.Canvas.Save();
                painter.Canvas.ClipRect(part);
                painter.Canvas.DrawRect(box, paint);
                painter.Canvas.RestoreToCount(saved);
            }
        }

        public static Paint Shade(Painter painter, float alpha) => painter.Paint with { Color = Palette.Ink.Fade(0.62f * alpha) };
    }

    /// <summary>Rounds the corners of that place and lets a ring beat round it.</summary>
    private sealed class Spotlight(Func<Box> place) : Component
    {
        private SKPath? corners;
        private SKRect drawn;

        protected override void Draw(Painter painter, SKRect box, float alpha)
        {
            SKRect lit = Rect(place());
            if (corners == null || drawn != lit)
            {
                OnDestroyed();
                drawn = lit;
                using SKPathBuilder shape = new() { FillType = SKPathFillType.EvenOdd };
                shape.AddRect(lit.Inset(-1));
                shape.AddRoundRect(new SKRoundRect(lit, Round + 8));
                corners = shape.Detach();
            }

            int saved = painter.Canvas.Save();
            painter.Canvas.ClipRect(lit);
            painter.Canvas.DrawPath(corners, Dark.Shade(painter, alpha));
            painter.Canvas.RestoreToCount(saved);

            float beat = 3 * MathF.Abs(MathF.Sin((float)Host.Now * 3)), radius = Round + 8 + beat;
            Paint ring = painter.Paint;
            (ring.Style, ring.StrokeWidth, ring.Color) = (SKPaintStyle.Stroke, 12, Palette.Gold2.Fade(0.35f * alpha));
            SKRect edge = lit.Inset(-beat);
            painter.Canvas.DrawRoundRect(edge, radius, radius, ring);
            (ring.StrokeWidth, ring.Color) = (4, Palette.Gold2.Fade(alpha));
            painter.Canvas.DrawRoundRect(edge, radius, radius, ring);
        }

        protected override void OnDestroyed() => corners?.Dispose();
    }
}
