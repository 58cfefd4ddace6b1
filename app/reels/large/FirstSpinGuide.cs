using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>
/// Leads a newcomer through his first spin, in five steps: all but the next button is dark. Each step presses the real
/// button. Who has not gone to the end finds it again the next time.
/// </summary>
public sealed class FirstSpinGuide : Component
{
    private const string DonePreferenceKey = "needGuide";
    private const float SpotPadding = 8, OneLineNoteHeight = 62, TwoLineNoteHeight = 92;

    private const string AllLinesButton = "";

    private static readonly (string ButtonPath, string Text)[] steps =
    [
        ("strip/bet/open", "Đầu tiên, hãy xem các mức cược"),
        ("bets/window/tiles", "Chọn mức cược cho mỗi dòng.\nMới chơi nên chọn mức nhỏ nhất"),
        ("strip/lines/open", "Bấm vào đây để chọn số dòng"),
        (AllLinesButton, "Chọn tất cả: dòng nào có ba hình\ngiống nhau từ trái sang phải là thắng"),
        ("strip/spin", "Bấm QUAY, chúc bạn may mắn!"),
    ];

    private readonly SlotGame game;
    private readonly Action onPostponed;
    private Node scrim = null!, spot = null!, messagePanel = null!;
    private TypewriterEffect text = null!;
    private int step;

    /// <summary>Whether he has put it off. It outlives a lost link, after which everything begins anew.</summary>
    private sealed class PostponeState
    {
        public bool IsPostponed { get; set; }
    }

    private FirstSpinGuide(SlotGame game, Action postponed) => (this.game, this.onPostponed) = (game, postponed);

    /// <summary>It belongs to whichever large slot is on the screen.</summary>
    public static void Add(Host host)
    {
        PostponeState delay = host.TryGet<PostponeState>() ?? host.Add(new PostponeState());
        host.Get<ScreenOpener>().Add(Door.FirstGuide, () =>
        {
            if (!delay.IsPostponed && host.Scenes.Current is { IsLive: true } screen && screen.TryGet<SlotGame>() is { } game && screen.Find("first guide") == null)
            {
                screen.Add(Make(game, onPostponed: () => delay.IsPostponed = true)); // in all of them
            }
        });
    }

    private static Node Make(SlotGame game, Action onPostponed)
    {
        FirstSpinGuide guide = new(game, onPostponed);
        return new("first guide", FillParent, guide, new Pane(), new Node("dark", FillParent, new InputBlocker { Clicked = () => guide.text.Skip() }, new DarkOverlay(() => guide.spot.Box), new Spotlight(() => guide.spot.Box),
            new Node("spot", InParent(0, 0, 0, 0), new Button { Clicked = guide.PressTarget }, new FocusRingOverlay(SpotPadding + 8)).AssignTo(out guide.spot),
            Ui.Surface("note", InParent(0, 0, 0, OneLineNoteHeight), new Surface("#0A0E2E", 20) { Line = Palette.GoldLeaf, LineWidth = 2, Shadow = (5, 5, 0.42f) }, new StackLayout { AutoSize = true, Padding = 26, Align = 0.5f },
                new Node("text", InParent(0, 0, 0, 0), new Label("", TextStyles.Name) { VerticalAlign = 0 }, new TypewriterEffect().AssignTo(out guide.text))).AssignTo(out guide.messagePanel),
            Ui.Button("later", On(1498, 92, 190, 56), "Để sau", ButtonColour.Blue, guide.Postpone, shortcut: Key.Escape)).Hidden().AssignTo(out guide.scrim));
    }

    private string ButtonPath => steps[step].ButtonPath is { Length: > 0 } path ? path : game.LineChoice.AllLinesButtonPath;

    private Node? Target => game.Node.Find(ButtonPath) is { Visibility: > 0.9f } found
        ? ButtonPath.EndsWith("tiles", StringComparison.Ordinal) ? found.Children.FirstOrDefault() : found
        : null;

    // Buttons come with their windows, and the stakes with the server's answer.
    protected override void OnUpdate(double seconds)
    {
        Node.DisplayParent = Host.Panes.PanelLayer; // the last to be put there lies over the others

        if (!scrim.Active)
        {
            if (game.Stake.Bets.Count == 0)
            {
                return; // he may have to ask for them again
            }

            (scrim.Active, scrim.Transparency) = (true, 1);
            scrim.TransparencyTo(0, AnimationSeconds.Scrim);
            step = game.Node.Find("bets") is { Active: true } ? 1 : 0; // the stakes are open from the beginning
        }

        Node? target = Target;
        spot.Active = messagePanel.Active = target != null;
        if (target == null)
        {
            return;
        }

        Vector2 corner = target.ToCanvasPoint(default), size = target.Size;
        (float x, float y) = (corner.X, Host.CanvasHeight - corner.Y);
        spot.Box = InParent(x - SpotPadding, y - SpotPadding, size.X + 2 * SpotPadding, size.Y + 2 * SpotPadding);
        if (text.Text != steps[step].Text)
        {
            text.Type(steps[step].Text);
        }

        float height = text.Text.Contains('\n') ? TwoLineNoteHeight : OneLineNoteHeight, away = 2 * SpotPadding + 14;
        float left = Math.Clamp(x + size.X + SpotPadding - messagePanel.Width, 20, Host.CanvasWidth - messagePanel.Width - 20); // beside it there are other ways on
        messagePanel.Box = InParent(left, y > Host.CanvasHeight / 2 ? y - away - height : y + size.Y + away, messagePanel.Width, height);
    }

    private void PressTarget()
    {
        Target?.Get<Button>().Click();
        if (ButtonPath == game.LineChoice.AllLinesButtonPath)
        {
            game.LineChoice.Close();
        }

        if (++step == steps.Length)
        {
            Host.Preferences.Set(DonePreferenceKey, 2);
            Node.Destroy();
        }
    }

    private void Postpone()
    {
        onPostponed();
        Node.Destroy();
    }

    private static SKRect ToRect(Box box) => SKRect.Create(box.X, box.Y, box.Width, box.Height);

    /// <summary>Dark all over but for one place. It has no curves, so that what moves under it is drawn alone.</summary>
    private sealed class DarkOverlay(Func<Box> getSpotBox) : Component
    {
        protected override void Draw(Painter painter, SKRect box, float alpha)
        {
            SKRect lit = ToRect(getSpotBox());
            Paint paint = GetPaint(painter, alpha);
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

        public static Paint GetPaint(Painter painter, float alpha) => painter.Paint with { Color = Palette.Ink.Fade(0.62f * alpha) };
    }

    /// <summary>Rounds the corners of that place and lets a ring beat round it.</summary>
    private sealed class Spotlight(Func<Box> getSpotBox) : Component
    {
        private SKPath? corners;
        private SKRect cornersRect;

        protected override void Draw(Painter painter, SKRect box, float alpha)
        {
            SKRect lit = ToRect(getSpotBox());
            if (corners == null || cornersRect != lit)
            {
                OnDestroyed();
                cornersRect = lit;
                using SKPathBuilder shape = new() { FillType = SKPathFillType.EvenOdd };
                shape.AddRect(lit.Inset(-1));
                shape.AddRoundRect(new SKRoundRect(lit, SpotPadding + 8));
                corners = shape.Detach();
            }

            int saved = painter.Canvas.Save();
            painter.Canvas.ClipRect(lit);
            painter.Canvas.DrawPath(corners, DarkOverlay.GetPaint(painter, alpha));
            painter.Canvas.RestoreToCount(saved);

            float beat = 3 * MathF.Abs(MathF.Sin((float)Host.Now * 3)), radius = SpotPadding + 8 + beat;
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
