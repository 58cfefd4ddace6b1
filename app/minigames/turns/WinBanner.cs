using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>A big win or a jackpot over the whole play field. A press ends it when its sum stands, after a second at the earliest.</summary>
public sealed class WinBanner : Component
{
    public const string JackpotTitle = "NỔ HŨ", BigWinTitle = "THẮNG LỚN";
    private const double RibbonGrowSeconds = 0.22, MinShownSeconds = 1, ReadingSeconds = 0.3;
    private static readonly string[] confettiPictures =
    [
        "effects/confetti-strip-jade", "effects/confetti-square-red", "effects/confetti-star-pink", "effects/confetti-curl-gold",
        "effects/confetti-strip-violet", "effects/confetti-square-blue", "effects/confetti-triangle-gold", "effects/confetti-curl-red",
    ];

    private Node ribbon = null!;
    private Picture coinsPicture = null!;
    private Label caption = null!;
    private CountUp amountCounter = null!;
    private ParticleEffect sparks = null!;
    private bool pressed;

    /// <summary>Its node, hidden, for a window of some size: the last of its parts. Places count from the middle.</summary>
    /// <param name="width">Of the window.</param>
    /// <param name="height">Of the window.</param>
    /// <param name="centreY">Of the play field, from the window's upper edge; without it, a little above the window's own middle.</param>
    /// <param name="coveredHeight">How far down it covers the window: what stands below can be used meanwhile. Without it all of the window is covered.</param>
    public static Node Make(float width, float height, out WinBanner banner, float? centreY = null, float? coveredHeight = null)
    {
        const float Frame = GameWindow.FrameWidth, Radius = GameWindow.InnerCornerRadius, Usual = 960;
        float size = Math.Max(1, width / Usual); // it would be lost in a wide window
        (float x, float y) = (width / 2 - Frame, (centreY ?? height / 2 - 10) - Frame);
        WinBanner made = banner = new();
        return new Node("win", InParent(Frame, Frame, width - 2 * Frame, height - 2 * Frame), banner, new ClipMask(Radius)).With(new Node("field", InParent(0, 0, width - 2 * Frame, (coveredHeight ?? height) - Frame), new ClipMask(), new ColourFill(Palette.Ink.Fade(size > 1 ? 0.8f : 0.66f)), new InputBlocker { Clicked = () => made.pressed = true },
            new Node("rays", AroundPointInParent(x, y - 30 * size, size > 1 ? width / 2 : 340), new LightRays(Palette.Gold2)),
            new Node("show", AroundPointInParent(x, y, 340),
                Ui.Picture("light", AroundPointInParent(340, 300, 200), "effects/glow-disc").Faded(0.85f),
                Ui.Picture("treasure", AroundPointInParent(340, 224, 93), "shop/coins-6").AssignTo(out made.coinsPicture),
                new Node("sparks", AroundPointInParent(340, 340, 20), new ParticleEffect { PictureNames = confettiPictures, Size = 36, StartSpeed = 520, Gravity = 420, LifeSeconds = 2 }.AssignTo(out made.sparks)),
                Ui.Picture("ribbon", InParent(60, 269, 560, 131), "effects/ribbon", null, false,
                    Ui.Text("title", TextPosition.Centre(280, 77, 340).InParent, "", new TextStyle(46, FontWeight.ExtraBold, Palette.GoldText) { OutlineWidth = 8, OutlineColour = Palette.Red4 }).AssignTo(out made.caption)).AssignTo(out made.ribbon),
                Ui.Surface("sum", InParent(140, 398, 400, 80), new Surface(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 3 },
                    Ui.Text("amount", TextPosition.Centre(200, 58, 350).InParent, "", new(50, FontWeight.ExtraBold, Palette.GoldText)).With(new CountUp().AssignTo(out made.amountCounter))))
            { Scale = new(size) })).Hidden();
    }

    public static void PlayFanfare(Component game, bool jackpot) => game.PlaySound($"big_win_{(jackpot ? 3 : game.Host.Random.Next(1, 4))}", SoundChannel.Interface);

    /// <summary>Shows a win and ends when it has gone. Run it until the window closes.</summary>
    /// <param name="title"><see cref="JackpotTitle"/> or <see cref="BigWinTitle"/>.</param>
    /// <param name="amount">Runs up from 0.</param>
    /// <param name="countSeconds">How many seconds it counts.</param>
    /// <param name="shownSeconds">Seconds in all.</param>
    /// <param name="isFanfarePlayed">Its sound has come before it.</param>
    public IEnumerator<Wait> Show(string title, long amount, double countSeconds = AnimationSeconds.JackpotCountUp, double shownSeconds = 4, bool isFanfarePlayed = false)
    {
        bool jackpot = title == JackpotTitle;
        Node? line = Node.Parent?.Find("result"); // it tells the same sum, and would peep out below this one
        pressed = false;
        Node.Active = true;
        try
        {
            (Node.Transparency, ribbon.Zoom) = (1, 0.3f);
            coinsPicture.Name = jackpot ? "shop/coins-6" : "shop/coins-4";
            caption.Text = title;
            Node.TransparencyTo(0, AnimationSeconds.Scrim);
            line?.TransparencyTo(1, AnimationSeconds.Scrim);
            ribbon.ZoomTo(1, RibbonGrowSeconds).With(Ease.BackOut);
            sparks.Burst(24);
            if (!isFanfarePlayed)
            {
                PlayFanfare(this, jackpot);
            }

            amountCounter.Seconds = countSeconds;
            amountCounter.Show(0, immediately: true);
            amountCounter.Show(amount);
            yield return this.WaitVisibleUntil(seen => seen >= shownSeconds || pressed && seen >= Math.Max(MinShownSeconds, countSeconds + ReadingSeconds));
            line?.TransparencyTo(0, AnimationSeconds.WindowCloses);
            yield return Node.TransparencyTo(1, AnimationSeconds.WindowCloses);
        }
        finally
        {
            Node.StopTweensInSubtree();
            Node.Active = false;
            if (line != null)
            {
                line.StopTweens("veil");
                line.Transparency = 0;
            }
        }
    }
}
