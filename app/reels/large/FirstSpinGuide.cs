using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>
/// Guides a new player through the first spin in five steps. In each step, everything except the next button is darkened, and a
/// click on the bright area clicks this button. The guide appears at each visit until it is completed or postponed.
/// </summary>
public sealed class FirstSpinGuide : Component
{
    private const string DonePreferenceKey = "needGuide";
    private const int DonePreferenceValue = 2;
    private const float SpotlightPadding = 8, SpotlightRadius = SpotlightPadding + 8, OneLineMessageHeight = 62, TwoLineMessageHeight = 92;

    private static readonly (Func<SlotParts, Node?> GetButton, string Message)[] steps =
    [
        (static parts => parts.ControlBar.BetButtonNode, "Đầu tiên, hãy xem các mức cược"),
        (static parts => parts.BetChoice.Tiles.Children.FirstOrDefault(),
            "Chọn mức cược cho mỗi dòng.\nMới chơi nên chọn mức nhỏ nhất"),
        (static parts => parts.ControlBar.LinesButtonNode, "Bấm vào đây để chọn số dòng"),
        (static parts => parts.LineChoice.AllLinesButton, "Chọn tất cả: dòng nào có ba hình\ngiống nhau từ trái sang phải là thắng"),
        (static parts => parts.ControlBar.SpinButtonNode, "Bấm QUAY, chúc bạn may mắn!"),
    ];

    private readonly SlotGame game;
    private readonly Action onPostponed;
    private Node scrim = null!, spotlightArea = null!, messagePanel = null!;
    private TypewriterEffect text = null!;
    private int stepIndex;

    /// <summary>
    /// Whether the player has postponed the guide. Stored in the host, because all screens are created anew after a lost
    /// connection.
    /// </summary>
    private sealed class PostponeState
    {
        public bool IsPostponed { get; set; }
    }

    private FirstSpinGuide(SlotGame game, Action onPostponed) => (this.game, this.onPostponed) = (game, onPostponed);

    /// <summary>Registers the guide. It opens over the large slot that is currently on the screen.</summary>
    public static void Add(Host host)
    {
        PostponeState postponeState = host.TryGet<PostponeState>() ?? host.Add(new PostponeState());
        host.Get<ScreenOpener>().Add(Door.FirstGuide, () =>
        {
            if (!postponeState.IsPostponed && host.Scenes.Current is { IsInScene: true } screen
                && screen.TryGet<SlotGame>() is { } game && screen.Find("first guide") == null)
            {
                // Postponing the guide in one large slot postpones it in all of them.
                screen.Add(MakeNode(game, onPostponed: () => postponeState.IsPostponed = true));
            }
        });
    }

    private static Node MakeNode(SlotGame game, Action onPostponed)
    {
        FirstSpinGuide guide = new(game, onPostponed);
        Surface messageBackground = new("#0A0E2E", 20) { Line = Palette.GoldLeaf, LineWidth = 2, Shadow = (5, 5, 0.42f) };
        guide.scrim = new Node("dark", FillParent,
            new InputBlocker { Clicked = () => guide.text.Skip() },
            new DarkOverlay(() => guide.spotlightArea.Box),
            new Spotlight(() => guide.spotlightArea.Box),
            new Node("spot", InParent(0, 0, 0, 0),
                new Button { Clicked = guide.ClickTargetButton },
                new FocusRingOverlay(SpotlightRadius)).AssignTo(out guide.spotlightArea),
            Ui.Surface("note", InParent(0, 0, 0, OneLineMessageHeight), messageBackground,
                new StackLayout { AutoSize = true, Padding = 26, Align = 0.5f },
                new Node("text", InParent(0, 0, 0, 0),
                    new Label("", TextStyles.Name) { VerticalAlign = 0 },
                    new TypewriterEffect().AssignTo(out guide.text))).AssignTo(out guide.messagePanel),
            Ui.Button("later", OnCanvas(1498, 92, 190, 56), "Để sau", ButtonColour.Blue, guide.Postpone, shortcut: Key.Escape)).Hidden();
        return new("first guide", FillParent, guide, new Pane(), guide.scrim);
    }

    /// <summary>The button that the player should click. Null while it is not visible.</summary>
    private Node? TargetButton => steps[stepIndex].GetButton(game.Parts) is { EffectiveOpacity: > 0.9f } button ? button : null;

    // The target can appear later than the guide: buttons open with their windows, and the bets arrive from the server.
    protected override void OnUpdate(double seconds)
    {
        Node.DisplayParent = Host.Panes.PanelLayer; // repeated in each frame, so that the guide stays in front of panels that open later

        if (!scrim.Active)
        {
            if (game.Stake.Bets.Count == 0)
            {
                return; // the guide must not cover the retry button, which appears if the bets could not be loaded
            }

            scrim.Active = true;
            scrim.Transparency = 1;
            scrim.AnimateTransparency(0, AnimationSeconds.FadeScrim);

            // If the bet picker is already open, the guide skips the step that opens the picker.
            stepIndex = game.Parts.BetChoice.Tiles.ActiveInTree ? 1 : 0;
        }

        Node? button = TargetButton;
        spotlightArea.Active = button != null;
        messagePanel.Active = button != null;
        if (button != null)
        {
            Highlight(button, steps[stepIndex].Message);
        }
    }

    /// <summary>Places the bright area around the button, and the message above or below the button.</summary>
    private void Highlight(Node button, string message)
    {
        Vector2 corner = button.ToCanvasPoint(default);
        Vector2 size = button.Size;
        float x = corner.X;
        float y = Host.CanvasHeight - corner.Y;
        spotlightArea.Box = InParent(
            x - SpotlightPadding, y - SpotlightPadding, size.X + 2 * SpotlightPadding, size.Y + 2 * SpotlightPadding);
        if (text.Text != message)
        {
            text.TypeText(message);
        }

        float height = message.Contains('\n') ? TwoLineMessageHeight : OneLineMessageHeight;
        float distance = 2 * SpotlightPadding + 14;
        float top = y > Host.CanvasHeight / 2 ? y - distance - height : y + size.Y + distance;

        // The message is right-aligned with the button, so that the buttons next to it stay visible.
        float left = x + size.X + SpotlightPadding - messagePanel.Width;
        left = Math.Clamp(left, 20, Host.CanvasWidth - messagePanel.Width - 20);
        messagePanel.Box = InParent(left, top, messagePanel.Width, height);
    }

    private void ClickTargetButton()
    {
        Node? button = TargetButton;
        button?.Get<Button>().Click();
        if (button == game.Parts.LineChoice.AllLinesButton)
        {
            game.Parts.LineChoice.Close();
        }

        stepIndex++;
        if (stepIndex == steps.Length)
        {
            Host.Preferences.Set(DonePreferenceKey, DonePreferenceValue);
            Node.Destroy();
        }
    }

    private void Postpone()
    {
        onPostponed();
        Node.Destroy();
    }

    private static SKRect ToRect(Box box) => SKRect.Create(box.X, box.Y, box.Width, box.Height);

    /// <summary>
    /// Darkens everything except a rectangle. All edges are straight, so that the renderer can redraw only the parts that change.
    /// </summary>
    private sealed class DarkOverlay(Func<Box> getSpotlightBox) : Component
    {
        protected override void Draw(Painter painter, SKRect box, float alpha)
        {
            SKRect spotlightRect = ToRect(getSpotlightBox());
            Paint paint = GetPaint(painter, alpha);
            Fill(new(box.Left, box.Top, box.Right, spotlightRect.Top));
            Fill(new(box.Left, spotlightRect.Top, spotlightRect.Left, spotlightRect.Bottom));
            Fill(new(spotlightRect.Right, spotlightRect.Top, box.Right, spotlightRect.Bottom));
            Fill(new(box.Left, spotlightRect.Bottom, box.Right, box.Bottom));

            // Clipping ends exactly at pixel borders, so that no seam is visible between the parts.
            void Fill(SKRect part)
            {
                int saved = painter.Canvas.Save();
                painter.Canvas.ClipRect(part);
                painter.Canvas.DrawRect(box, paint);
                painter.Canvas.RestoreToCount(saved);
            }
        }

        public static Paint GetPaint(Painter painter, float alpha) => painter.NewPaint with { Color = Palette.Ink.Fade(0.62f * alpha) };
    }

    /// <summary>Rounds the corners of the bright rectangle and draws a pulsing ring around it.</summary>
    private sealed class Spotlight(Func<Box> getSpotlightBox) : Component
    {
        private SKPath? corners;
        private SKRect cornersRect;

        protected override void Draw(Painter painter, SKRect box, float alpha)
        {
            SKRect spotlightRect = ToRect(getSpotlightBox());
            if (corners == null || cornersRect != spotlightRect)
            {
                corners?.Dispose();
                cornersRect = spotlightRect;
                using SKPathBuilder cornerBuilder = new() { FillType = SKPathFillType.EvenOdd };
                cornerBuilder.AddRect(spotlightRect.Inset(-1));
                cornerBuilder.AddRoundRect(new SKRoundRect(spotlightRect, SpotlightRadius));
                corners = cornerBuilder.Detach();
            }

            int saved = painter.Canvas.Save();
            painter.Canvas.ClipRect(spotlightRect);
            painter.Canvas.DrawPath(corners, DarkOverlay.GetPaint(painter, alpha));
            painter.Canvas.RestoreToCount(saved);

            float pulse = 3 * MathF.Abs(MathF.Sin((float)Host.Now * 3));
            float radius = SpotlightRadius + pulse;
            SKRect edge = spotlightRect.Inset(-pulse);
            Paint ring = painter.NewPaint;
            ring.Style = SKPaintStyle.Stroke;
            ring.StrokeWidth = 12;
            ring.Color = Palette.Gold2.Fade(0.35f * alpha);
            painter.Canvas.DrawRoundRect(edge, radius, radius, ring);
            ring.StrokeWidth = 4;
            ring.Color = Palette.Gold2.Fade(alpha);
            painter.Canvas.DrawRoundRect(edge, radius, radius, ring);
        }

        protected override void OnDestroyed() => corners?.Dispose();
    }
}
