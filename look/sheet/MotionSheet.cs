using System.Globalization;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Look.Sheet;

/// <summary>The second page of the component sheet: what moves by itself, with the switches to try it.</summary>
public static class MotionSheet
{
    public const string Scene = "MotionSheet";

    private const string Proverb = "Chậm mà chắc, thắng là ở ván cuối cùng.";
    private const long Jackpot = 1_234_567_890;

    public static Node Make() => new(Scene, All,
        new Node("sky", All, new Picture("places/river-night")),
        new Node("dim", All, new Shade(Palette.Dusk)),
        Typing(),
        Counting(),
        Band(),
        Pieces());

    private static Node Typing()
    {
        Node window = Ui.Window("typing", On(34, 60, 800, 380), "Chữ tự gõ", null,
            Ui.Well("well", In(34, 66, 732, 96)),
            new Node("text", In(64, 98, 0, 32), new Label("", Texts.Body.Sized(28)), new TypeOut().Out(out TypeOut text)) { Pivot = new(0, 0.5f) },
            Ui.Button("play", In(34, 196, 230, 60), "Dừng", ButtonColour.Blue, size: 24).As(out Button play),
            Ui.Button("again", In(284, 196, 230, 60), "Gõ lại", ButtonColour.Blue, () => text.Again(), size: 24),
            Ui.Text("l1", Left(34, 322).Inside, "Thời gian", Texts.Label),
            Ui.Slider("time", In(144, 298, 500, 36), 0.1f, 10, 2, changed: value => text.Seconds = value).As(out Slider time),
            Ui.Text("seconds", Right(766, 324).Inside, "", Texts.Name).As(out Label seconds));
        play.Clicked = () => text.On = !text.On;
        return window.With(new Each
        {
            First = () =>
            {
                text.Seconds = time.Value;
                text.Type(Proverb);
            },
            Frame = () =>
            {
                play.Node.Get<Label>("label").Text = text.On ? "Dừng" : "Gõ";
                seconds.Text = string.Create(CultureInfo.InvariantCulture, $"{time.Value:0.0} giây");
            },
        });
    }

    private static Node Counting()
    {
        Node window = Ui.Window("counting", On(872, 60, 800, 380), "Tiền đếm lên", null,
            Ui.Balance("money", In(100, 92, 600, 70), coinRadius: 40, style: Texts.Balance.Sized(40)).As(out CountUp money),
            Ui.Button("count", In(160, 232, 230, 66), "Đếm", size: 26, clicked: () =>
            {
                money.Show(0, atOnce: true);
                money.Show(Jackpot);
            }),
            Ui.Button("stop", In(410, 232, 230, 66), "Dừng", ButtonColour.Red, () => money.Stop(), size: 26));
        money.Seconds = 4;
        return window;
    }

    private static Node Band()
    {
        const float Speed = 80;
        Drift drift = new(new(-Speed, 0));
        return Ui.Window("band", On(34, 510, 800, 380), "Dải tin", null,
            Ui.Well("well", In(34, 80, 732, 96), parts: new Clip()).With(
                Ui.Text("news", Left(0, 58).Inside, "Gió Mùa vừa trúng hũ 55,900,000 Gold", Texts.Body.Sized(28)).With(drift, new Round())),
            Ui.Text("l1", Left(34, 276).Inside, "Tốc độ", Texts.Label),
            Ui.Slider("speed", In(144, 252, 500, 36), 0, 400, Speed, changed: value => drift.Speed = new(-value, 0)).As(out Slider speed),
            Ui.Text("units", Right(766, 278).Inside, "", Texts.Name).As(out Label units))
            .With(new Each { Frame = () => units.Text = $"{speed.Value:0} / giây" });
    }

    private static Node Pieces() => Ui.Window("pieces", On(872, 510, 800, 380), "Xoay và chọn", null,
        new Node("coin", InDisc(110, 130, 56), new Picture("effects/coin-1"), new Spinning()),
        Ui.Text("l1", Left(210, 138).Inside, "Đồng xu quay mãi không nghỉ.", Texts.Secondary),
        Ui.Tabs("tabs", In(34, 240, 732, 58), null, "Đổi thẻ", "Quy định", "Cửa hàng").As(out Tabs tabs))
        .With(new Each { First = () => tabs.Sizes = (21, 27) });

    /// <summary>Comes back behind the right edge.</summary>
    private sealed class Round : Component
    {
        protected override void OnUpdate(double _)
        {
            if (Node.X < -Node.Width)
            {
                Node.X = Node.Parent!.Width;
            }
        }
    }

    /// <summary>What the page does with its pieces, at first and in each frame.</summary>
    private sealed class Each : Component
    {
        public Action? First { get; init; }
        public Action? Frame { get; init; }

        protected override void OnStart() => First?.Invoke();
        protected override void OnUpdate(double _) => Frame?.Invoke();
    }
}
