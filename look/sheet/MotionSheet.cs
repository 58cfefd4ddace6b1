/*
 * Builds a screen of four windows, each of which shows one kind of animation with controls to try
 * it. The builders keep the animated components in local variables, and the callbacks of the
 * buttons and sliders capture these and change them directly. PageCallbacks, attached to three of
 * the windows, adds the rest: Started sets values once, and FrameUpdated copies the current state
 * into labels in each frame. The animations therefore need not report their changes to the page.
 */
using System.Globalization;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Look.Sheet;

/// <summary>The second page of the component sheet. Shows animated components, with controls to try them.</summary>
public static class MotionSheet
{
    public const string Scene = "MotionSheet";

    private const string Proverb = "Chậm mà chắc, thắng là ở ván cuối cùng.";
    private const long Jackpot = 1_234_567_890;

    public static Node MakeNode() => new(Scene, FillParent,
        new Node("sky", FillParent, new Picture("places/river-night")),
        new Node("dim", FillParent, new ColourFill(Palette.Dusk)),
        MakeTypingWindow(),
        MakeCountUpWindow(),
        MakeNewsTickerWindow(),
        MakeSpinAndTabsWindow());

    private static Node MakeTypingWindow()
    {
        // Created before the window, because the button and slider callbacks inside the window
        // expression capture it. The text box has its middle at 98 + 16 = 114, which is also the
        // middle of the well, 66 + 48.
        TypewriterEffect text = new();
        Node window = Ui.Window("typing", OnCanvas(34, 60, 800, 380), "Chữ tự gõ", null,
            Ui.SunkenArea("well", InParent(34, 66, 732, 96)),
            new Node("text", InParent(64, 98, 0, 32), new Label("", TextStyles.Body.WithSize(28)), text) { Pivot = new(0, 0.5f) },
            Ui.Button("play", InParent(34, 196, 230, 60), "Dừng", ButtonColour.Blue, fontSize: 24).AssignTo(out Button play),
            Ui.Button("again", InParent(284, 196, 230, 60), "Gõ lại", ButtonColour.Blue, () => text.Restart(), fontSize: 24),
            Ui.Text("l1", Left(34, 322).InParent, "Thời gian", TextStyles.Label),
            Ui.Slider("time", InParent(144, 298, 500, 36), 0.1f, 10, 2, changed: value => text.TotalSeconds = value)
                .AssignTo(out Slider time),
            Ui.Text("seconds", Right(766, 324).InParent, "", TextStyles.Name).AssignTo(out Label seconds));
        // Switches the effect only. The caption follows in FrameUpdated, so it is also right when
        // something other than this button changes On.
        play.Clicked = () => text.On = !text.On;
        return window.With(new PageCallbacks
        {
            Started = () =>
            {
                // Takes over the slider's opening value of 2 before the typing begins, so that the
                // first run matches what the slider shows. Later changes arrive through the
                // slider's callback.
                text.TotalSeconds = time.Value;
                text.TypeText(Proverb);
            },
            FrameUpdated = () =>
            {
                play.Node.Get<Label>("label").Text = text.On ? "Dừng" : "Gõ";
                // The invariant culture keeps the decimal point: 2 is shown as "2.0 giây", where a
                // Vietnamese culture would write a comma.
                seconds.Text = string.Create(CultureInfo.InvariantCulture, $"{time.Value:0.0} giây");
            },
        });
    }

    private static Node MakeCountUpWindow()
    {
        Node window = Ui.Window("counting", OnCanvas(872, 60, 800, 380), "Tiền đếm lên", null,
            Ui.Balance("money", InParent(100, 92, 600, 70), coinRadius: 40, style: TextStyles.Balance.WithSize(40))
                .AssignTo(out CountUp money),
            Ui.Button("count", InParent(160, 232, 230, 66), "Đếm", fontSize: 26, clicked: () =>
            {
                // Goes back to 0 without counting. Without this step, a second click would find
                // the amount already at the jackpot and have nothing to count.
                money.Show(0, immediately: true);
                money.Show(Jackpot);
            }),
            Ui.Button("stop", InParent(410, 232, 230, 66), "Dừng", ButtonColour.Red, () => money.Stop(), fontSize: 26));
        // Set after the window is built, since money comes out of that expression. It applies to
        // the counts that the button starts later.
        money.Seconds = 4;
        return window;
    }

    private static Node MakeNewsTickerWindow()
    {
        // Used for both the drift and the slider, so that they agree at the start. It is positive,
        // as the slider shows it; the drift gets the negative value, because the news moves left.
        // A slider value of 200 gives -200, and 0 stops the movement.
        const float Speed = 80;
        DriftAnimation drift = new(new(-Speed, 0));
        return Ui.Window("band", OnCanvas(34, 510, 800, 380), "Dải tin", null,
            Ui.SunkenArea("well", InParent(34, 80, 732, 96), parts: new ClipMask()).With(
                Ui.Text("news", Left(0, 58).InParent, "Gió Mùa vừa trúng hũ 55,900,000 Gold", TextStyles.Body.WithSize(28))
                    .With(drift, new WrapAroundAnimation())),
            Ui.Text("l1", Left(34, 276).InParent, "Tốc độ", TextStyles.Label),
            Ui.Slider("speed", InParent(144, 252, 500, 36), 0, 400, Speed, changed: value => drift.Speed = new(-value, 0))
                .AssignTo(out Slider speed),
            Ui.Text("units", Right(766, 278).InParent, "", TextStyles.Name).AssignTo(out Label units))
            .With(new PageCallbacks { FrameUpdated = () => units.Text = $"{speed.Value:0} / giây" });
    }

    /// <summary>
    /// The tabs are captured from the window expression and get their two font sizes when the page
    /// starts.
    /// </summary>
    private static Node MakeSpinAndTabsWindow() => Ui.Window("pieces", OnCanvas(872, 510, 800, 380), "Xoay và chọn", null,
        new Node("coin", AroundPointInParent(110, 130, 56), new Picture("effects/coin-1"), new SpinAnimation()),
        Ui.Text("l1", Left(210, 138).InParent, "Đồng xu quay mãi không nghỉ.", TextStyles.Secondary),
        Ui.Tabs("tabs", InParent(34, 240, 732, 58), null, "Đổi thẻ", "Quy định", "Cửa hàng").AssignTo(out Tabs tabs))
        .With(new PageCallbacks { Started = () => tabs.FontSizes = (21, 27) });

    /// <summary>Moves the node to the right edge of its parent when the node has left the parent on the left side.</summary>
    private sealed class WrapAroundAnimation : Component
    {
        protected override void OnUpdate(double _)
        {
            // Waits until the whole node is past the left edge. A text 500 wide inside the 732
            // wide well goes on to below -500 and then jumps to 732, just outside on the right, so
            // it slides in again.
            if (Node.X < -Node.Width)
            {
                // The node must have a parent, since its width decides where the text comes back.
                Node.X = Node.Parent!.Width;
            }
        }
    }

    /// <summary>Calls actions of the page when it starts and in each frame.</summary>
    private sealed class PageCallbacks : Component
    {
        /// <summary>
        /// Both actions are optional, so a window sets just the one it needs.
        /// </summary>
        public Action? Started { get; init; }
        public Action? FrameUpdated { get; init; }

        protected override void OnStart() => Started?.Invoke();
        protected override void OnUpdate(double _) => FrameUpdated?.Invoke();
    }
}
