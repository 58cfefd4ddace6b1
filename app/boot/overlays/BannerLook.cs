using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Overlays;

internal static class BannerLook
{
    /// <summary>How far above its place the board waits, and how far to the right the text.</summary>
    public const float HiddenOffset = 300, TextStartX = 670;

    private static readonly TextStyle textStyle = new(24, FontWeight.SemiBold, Palette.Cream) { BoldWeight = FontWeight.ExtraBold };

    public static Node Make(bool inLobby)
    {
        // Elsewhere it is lower: at some tables the dealer sits there, and his crown stays free; at the slots the jackpot's digits.
        (float height, float spark, float seal, float upper, float lower) = inLobby ? (116, 65, 59, 48, 84) : (76, 43, 37, 27, 56);

        // Nothing of it shows through the strip behind which it hangs.
        Node banner = Ui.Group("banner", On(253, inLobby ? 128 : 0, 1200, 240), new ClipMask(), Ui.Group("board", FillParent, Ui.Group("content", InParent(100, 0, 1000, height),
            Ui.Picture("left firework", AroundPointInParent(-4, spark + 5, spark), "effects/firework-jade").With(new FireworkAnimation(0)),
            Ui.Picture("right firework", AroundPointInParent(1004, spark + 5, spark), "effects/firework-gold").With(new FireworkAnimation(0.75)),
            Ui.Surface("shape", FillParent, new TitleBoard()),
            Ui.Picture("seal", AroundPointInParent(92, seal + 1, seal), "launcher/jackpot"),
            Ui.Picture("gold", AroundPointInParent(908, seal - 3, seal - 3), "shop/coins-4"),
            Ui.Group("window", InParent(165, 0, 670, height - 6), new ClipMask(), Ui.Group("text", FillParent,
                Ui.Text("who", Centre(335, upper, 670).InParent, "", textStyle),
                Ui.Text("what", Centre(335, lower, 670).InParent, "", textStyle))))));
        banner.Find("board")!.Y = HiddenOffset;
        banner.AcceptsPointer = false;
        return banner;
    }

    public static void SetTexts(Node banner, string player, string game, string bet, string prize)
    {
        banner.Get<Label>("who").Text = $"Chúc mừng người chơi {Highlight(player)} nổ hũ game {Highlight(game)}";
        banner.Get<Label>("what").Text = $"mức cược {Highlight(bet)} nhận được {Highlight(prize)} Gold";
    }

    // Names are shown as their players typed them.
    private static string Highlight(string text) => $"<b><color=yellow>{Markup.Escape(text)}</color></b>";

    /// <summary>Bursts and fades, again and again.</summary>
    private sealed class FireworkAnimation(double delaySeconds) : Component
    {
        private const double RepeatSeconds = 1.5;

        protected override void OnUpdate(double seconds)
        {
            float share = (float)((Host.Now + delaySeconds) / RepeatSeconds % 1);
            Node.Scale = new(0.4f + 0.6f * Easing.Evaluate(Ease.CubicOut, share));
            Node.Alpha = 1 - share * share;
        }
    }
}
