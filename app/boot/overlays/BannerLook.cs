using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Boot.Overlays;

internal static class BannerLook
{
    /// <summary>How far above its place the board waits, and how far to the right the text.</summary>
    public const float Above = 300, TextEnters = 670;

    private static readonly TextStyle words = new(24, Weight.SemiBold, Palette.Cream) { Strong = Weight.ExtraBold };

    public static Node Make(bool inLobby)
    {
        // Elsewhere it is lower: at some tables the dealer sits there, and his crown stays free; at the slots the jackpot's digits.
        (float height, float spark, float seal, float upper, float lower) = inLobby ? (116, 65, 59, 48, 84) : (76, 43, 37, 27, 56);

        // Nothing of it shows through the strip behind which it hangs.
        Node banner = Ui.Group("banner", On(253, inLobby ? 128 : 0, 1200, 240), new Clip(), Ui.Group("board", All, Ui.Group("content", In(100, 0, 1000, height),
            Ui.Picture("left firework", InDisc(-4, spark + 5, spark), "effects/firework-jade").With(new FireWork(0)),
            Ui.Picture("right firework", InDisc(1004, spark + 5, spark), "effects/firework-gold").With(new FireWork(0.75)),
            Ui.Surface("shape", All, new TitleBoard()),
            Ui.Picture("seal", InDisc(92, seal + 1, seal), "launcher/jackpot"),
            Ui.Picture("gold", InDisc(908, seal - 3, seal - 3), "shop/coins-4"),
            Ui.Group("window", In(165, 0, 670, height - 6), new Clip(), Ui.Group("text", All,
                Ui.Text("who", Mid(335, upper, 670).Inside, "", words),
                Ui.Text("what", Mid(335, lower, 670).Inside, "", words))))));
        banner.Find("board")!.Y = Above;
        banner.TakesHits = false;
        return banner;
    }

    public static void Write(Node banner, string player, string game, string bet, string prize)
    {
        banner.Get<Label>("who").Text = $"Chúc mừng người chơi {Gold(player)} nổ hũ game {Gold(game)}";
        banner.Get<Label>("what").Text = $"mức cược {Gold(bet)} nhận được {Gold(prize)} Gold";
    }

    // Names are shown as their players typed them.
    private static string Gold(string text) => $"<b><color=yellow>{Markup.Literal(text)}</color></b>";

    /// <summary>Bursts and fades, again and again.</summary>
    private sealed class FireWork(double later) : Component
    {
        private const double Again = 1.5;

        protected override void OnUpdate(double seconds)
        {
            float share = (float)((Host.Now + later) / Again % 1);
            Node.Scale = new(0.4f + 0.6f * Easing.At(Ease.CubicOut, share));
            Node.Alpha = 1 - share * share;
        }
    }
}
