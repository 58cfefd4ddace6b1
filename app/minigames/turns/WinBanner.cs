using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>A big win or a jackpot over the whole play field. A press ends it when its sum stands, after a second at the earliest.</summary>
public sealed class WinBanner : Component
{
    public const string Jackpot = "NỔ HŨ", BigWin = "THẮNG LỚN";
    private const double Drops = 0.22, PressCounts = 1, IsRead = 0.3;
    private static readonly string[] confetti =
    [
        "effects/confetti-strip-jade", "effects/confetti-square-red", "effects/confetti-star-pink", "effects/confetti-curl-gold",
        "effects/confetti-strip-violet", "effects/confetti-square-blue", "effects/confetti-triangle-gold", "effects/confetti-curl-red",
    ];

    private Node ribbon = null!;
    private Picture treasure = null!;
    private Label caption = null!;
    private CountUp sum = null!;
    private Sparks sparks = null!;
    private bool pressed;

    /// <summary>Its node, hidden, for a window of some size: the last of its parts. Places count from the middle.</summary>
    /// <param name="width">Of the window.</param>
    /// <param name="height">Of the window.</param>
    /// <param name="middle">Of the play field, from the window's upper edge; without it, a little above the window's own middle.</param>
    /// <param name="reaches">How far down it covers the window: what stands below can be used meanwhile. Without it all of the window is covered.</param>
    public static Node Make(float width, float height, out WinBanner banner, float? middle = null, float? reaches = null)
    {
        const float Frame = GameWindow.Frame, Radius = GameWindow.InnerRadius, Usual = 960;
        float size = Math.Max(1, width / Usual); // it would be lost in a wide window
        (float x, float y) = (width / 2 - Frame, (middle ?? height / 2 - 10) - Frame);
        WinBanner made = banner = new();
        return new Node("win", In(Frame, Frame, width - 2 * Frame, height - 2 * Frame), banner, new Clip(Radius)).With(new Node("field", In(0, 0, width - 2 * Frame, (reaches ?? height) - Frame), new Clip(), new Shade(Palette.Ink.Fade(size > 1 ? 0.8f : 0.66f)), new Cover { Clicked = () => made.pressed = true },
            new Node("rays", InDisc(x, y - 30 * size, size > 1 ? width / 2 : 340), new Rays(Palette.Gold2)),
            new Node("show", InDisc(x, y, 340),
                Ui.Picture("light", InDisc(340, 300, 200), "effects/glow-disc").Faded(0.85f),
                Ui.Picture("treasure", InDisc(340, 224, 93), "shop/coins-6").As(out made.treasure),
                new Node("sparks", InDisc(340, 340, 20), new Sparks { Pictures = confetti, Size = 36, Speed = 520, Gravity = 420, Life = 2 }.Out(out made.sparks)),
                Ui.Picture("ribbon", In(60, 269, 560, 131), "effects/ribbon", null, false,
                    Ui.Text("title", TextPlace.Mid(280, 77, 340).Inside, "", new TextStyle(46, Weight.ExtraBold, Palette.GoldText) { Outline = 8, OutlineColour = Palette.Red4 }).As(out made.caption)).As(out made.ribbon),
                Ui.Surface("sum", In(140, 398, 400, 80), new Surface(Palette.JackpotWell, 99) { Line = Palette.LeafFrame, LineWidth = 3 },
                    Ui.Text("amount", TextPlace.Mid(200, 58, 350).Inside, "", new(50, Weight.ExtraBold, Palette.GoldText)).With(new CountUp().Out(out made.sum))))
            { Scale = new(size) })).Hidden();
    }

    public static void PlayFanfare(Component game, bool jackpot) => game.PlaySound($"big_win_{(jackpot ? 3 : game.Host.Random.Next(1, 4))}", SoundChannel.Interface);

    /// <summary>Shows a win and ends when it has gone. Run it until the window closes.</summary>
    /// <param name="title"><see cref="Jackpot"/> or <see cref="BigWin"/>.</param>
    /// <param name="amount">Runs up from 0.</param>
    /// <param name="counts">How many seconds it counts.</param>
    /// <param name="stays">Seconds in all.</param>
    /// <param name="heard">Its sound has come before it.</param>
    public IEnumerator<Wait> Show(string title, long amount, double counts = Motion.JackpotCountUp, double stays = 4, bool heard = false)
    {
        bool jackpot = title == Jackpot;
        Node? line = Node.Parent?.Find("result"); // it tells the same sum, and would peep out below this one
        pressed = false;
        Node.Active = true;
        try
        {
            (Node.Veil, ribbon.Zoom) = (1, 0.3f);
            treasure.Name = jackpot ? "shop/coins-6" : "shop/coins-4";
            caption.Text = title;
            Node.VeilTo(0, Motion.Scrim);
            line?.VeilTo(1, Motion.Scrim);
            ribbon.ZoomTo(1, Drops).With(Ease.BackOut);
            sparks.Burst(24);
            if (!heard)
            {
                PlayFanfare(this, jackpot);
            }

            sum.Seconds = counts;
            sum.Show(0, atOnce: true);
            sum.Show(amount);
            yield return this.UntilSeen(seen => seen >= stays || pressed && seen >= Math.Max(PressCounts, counts + IsRead));
            line?.VeilTo(0, Motion.WindowCloses);
            yield return Node.VeilTo(1, Motion.WindowCloses);
        }
        finally
        {
            Node.StopTweensBelow();
            Node.Active = false;
            if (line != null)
            {
                line.StopTweens("veil");
                line.Veil = 0;
            }
        }
    }
}
