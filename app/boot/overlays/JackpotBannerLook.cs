using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Overlays;

internal static class JackpotBannerLook
{
    /// <summary>The banner slides down by this distance, and its text slides in from this X position.</summary>
    public const float HiddenOffset = 300, TextStartX = 670;

    private static readonly TextStyle textStyle = new(24, FontWeight.SemiBold, Palette.Cream) { BoldWeight = FontWeight.ExtraBold };

    public static Node MakeNode(bool isInLobby)
    {
        // Outside the lobby the banner is not as tall, so that it covers neither the players at a card table nor the jackpot of a slot
        // machine.
        (float height, float sparkRadius, float sealRadius, float firstLineY, float secondLineY) =
            isInLobby ? (116, 65, 59, 48, 84) : (76, 43, 37, 27, 56);

        Node content = Ui.Group("content", InParent(100, 0, 1000, height),
            Ui.Picture("left firework", AroundPointInParent(-4, sparkRadius + 5, sparkRadius), "effects/firework-jade")
                .With(new FireworkAnimation(0)),
            Ui.Picture("right firework", AroundPointInParent(1004, sparkRadius + 5, sparkRadius), "effects/firework-gold")
                .With(new FireworkAnimation(0.75)),
            Ui.Surface("shape", FillParent, new TitleBoard()),
            Ui.Picture("seal", AroundPointInParent(92, sealRadius + 1, sealRadius), "launcher/jackpot"),
            Ui.Picture("gold", AroundPointInParent(908, sealRadius - 3, sealRadius - 3), "shop/coins-4"),
            Ui.Group("window", InParent(165, 0, 670, height - 6),
                new ClipMask(),
                Ui.Group("text", FillParent,
                    Ui.Text("who", Centre(335, firstLineY, 670).InParent, "", textStyle),
                    Ui.Text("what", Centre(335, secondLineY, 670).InParent, "", textStyle))));

        // The mask hides the board until it slides down. Otherwise, the board would show through the translucent top bar of the lobby.
        Node banner = Ui.Group("banner", OnCanvas(253, isInLobby ? 128 : 0, 1200, 240),
            new ClipMask(),
            Ui.Group("board", FillParent, content));
        banner.Find("board")!.Y = HiddenOffset;
        banner.AcceptsPointer = false;
        return banner;
    }

    /// <param name="bet">The bet to which the jackpot belongs; empty if there is none.</param>
    public static void SetTexts(Node banner, string player, string game, string bet, string prize)
    {
        banner.Get<Label>("who").Text = $"Chúc mừng người chơi {Highlight(player)} nổ hũ game {Highlight(game)}";
        string betText = bet.Length > 0 ? $"mức cược {Highlight(bet)} " : "";
        banner.Get<Label>("what").Text = $"{betText}nhận được {Highlight(prize)} Gold";
    }

    // Tags in the text are escaped, because players can use them in their names.
    private static string Highlight(string text) => $"<b><color=yellow>{Markup.Escape(text)}</color></b>";

    /// <summary>Lets a firework grow and fade, repeatedly.</summary>
    private sealed class FireworkAnimation(double delaySeconds) : Component
    {
        private const double RepeatSeconds = 1.5;

        protected override void OnUpdate(double seconds)
        {
            float progress = (float)((Host.Now + delaySeconds) / RepeatSeconds % 1);
            Node.Scale = new(0.4f + 0.6f * Easing.Evaluate(Ease.CubicOut, progress));
            Node.Alpha = 1 - progress * progress;
        }
    }
}
