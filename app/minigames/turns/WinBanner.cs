using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>
/// Shows a big win or a jackpot over the whole game. The player can close it with a click as soon as the amount has stopped counting.
/// </summary>
public sealed class WinBanner : Component
{
    public const string JackpotTitle = "NỔ HŨ", BigWinTitle = "THẮNG LỚN";
    private const double RibbonGrowSeconds = 0.22, MinShownSeconds = 1, ReadingSeconds = 0.3;

    /// <summary>The pictures of the confetti that falls after a big win.</summary>
    public static readonly string[] ConfettiPictures =
    [
        "effects/confetti-strip-jade", "effects/confetti-square-red", "effects/confetti-star-pink", "effects/confetti-curl-gold",
        "effects/confetti-strip-violet", "effects/confetti-square-blue", "effects/confetti-triangle-gold", "effects/confetti-curl-red",
    ];

    private Node ribbon = null!;
    private Picture coinsPicture = null!;
    private Label caption = null!;
    private readonly ParticleEffect confetti = new()
    {
        PictureNames = ConfettiPictures,
        Size = 36,
        StartSpeed = 520,
        Gravity = 420,
        LifeSeconds = 2,
    };
    private readonly CountUp amountCounter = new();
    private readonly TurnResultLabel? resultLabel;
    private bool isPressed;

    private WinBanner(TurnResultLabel? resultLabel) => this.resultLabel = resultLabel;

    /// <summary>
    /// Creates the hidden banner for a game window. It covers the parts of the window before it. Controls that stay usable come after it.
    /// </summary>
    /// <param name="width">The width of the window.</param>
    /// <param name="height">The height of the window.</param>
    /// <param name="centreY">The vertical centre of the banner, measured from the top of the window. By default
    /// slightly above the centre of the window.</param>
    /// <param name="resultLabel">Hidden while the banner is visible, because it shows the same amount behind the banner.</param>
    public static Node MakeNode(
        float width, float height, out WinBanner banner, float? centreY = null, TurnResultLabel? resultLabel = null)
    {
        const float Frame = GameWindow.FrameWidth;
        const float NormalWindowWidth = 960;
        float scale = Math.Max(1, width / NormalWindowWidth); // larger in wide windows
        float x = width / 2 - Frame;
        float y = (centreY ?? height / 2 - 10) - Frame;
        WinBanner winBanner = new(resultLabel);
        banner = winBanner;
        Node coveredArea = new("field", FillParent,
            new ColourFill(Palette.Ink.Fade(scale > 1 ? 0.8f : 0.66f)),
            new InputBlocker { Clicked = () => winBanner.isPressed = true },
            new Node("rays", AroundPointInParent(x, y - 30 * scale, scale > 1 ? width / 2 : 340), new LightRays(Palette.Gold2)),
            winBanner.MakePrize(x, y, scale));
        return new Node("win", InParent(Frame, Frame, width - 2 * Frame, height - 2 * Frame),
            winBanner,
            new ClipMask(GameWindow.InnerCornerRadius),
            coveredArea).Hidden();
    }

    /// <summary>Creates the coins, the ribbon with the title, and the amount.</summary>
    private Node MakePrize(float centreX, float centreY, float scale)
    {
        TextStyle captionStyle = new(46, FontWeight.ExtraBold, Palette.GoldText) { OutlineWidth = 8, OutlineColour = Palette.Red4 };
        TextStyle amountStyle = new(50, FontWeight.ExtraBold, Palette.GoldText);
        Surface amountBackground = new(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 3 };
        return new("show", AroundPointInParent(centreX, centreY, 340),
            Ui.Picture("light", AroundPointInParent(340, 300, 200), "effects/glow-disc").WithAlpha(0.85f),
            Ui.Picture("treasure", AroundPointInParent(340, 224, 93), "shop/coins-6").AssignTo(out coinsPicture),
            new Node("sparks", AroundPointInParent(340, 340, 20), confetti),
            Ui.Picture("ribbon", InParent(60, 269, 560, 131), "effects/ribbon", null,
                Ui.Text("title", TextPosition.Centre(280, 77, 340).InParent, "", captionStyle).AssignTo(out caption))
                .AssignTo(out ribbon),
            Ui.Surface("sum", InParent(140, 398, 400, 80), amountBackground,
                Ui.Text("amount", TextPosition.Centre(200, 58, 350).InParent, "", amountStyle).With(amountCounter)))
        {
            Scale = new(scale),
        };
    }

    public static void PlayFanfare(Component game, bool isJackpot)
    {
        int number = isJackpot ? 3 : game.Host.Random.Next(1, 4);
        game.PlaySound($"big_win_{number}", SoundChannel.Interface);
    }

    /// <summary>Shows a win and finishes when the banner has disappeared. The caller must stop this routine when the window closes.</summary>
    /// <param name="isJackpot">True for a jackpot, false for a big win.</param>
    /// <param name="amount">The win amount. The banner counts up to it from 0.</param>
    /// <param name="countSeconds">How long the amount counts up.</param>
    /// <param name="shownSeconds">How long the banner stays, including the count.</param>
    /// <param name="isFanfarePlayed">True if the game has already played the fanfare.</param>
    public IEnumerator<Wait> Show(
        bool isJackpot, long amount, double countSeconds = AnimationSeconds.LongCountUp, double shownSeconds = 4,
        bool isFanfarePlayed = false)
    {
        Node? resultLine = resultLabel?.Node;
        isPressed = false;
        Node.Active = true;
        try
        {
            Node.Transparency = 1;
            ribbon.Zoom = 0.3f;
            coinsPicture.Name = isJackpot ? "shop/coins-6" : "shop/coins-4";
            caption.Text = isJackpot ? JackpotTitle : BigWinTitle;
            Node.AnimateTransparency(0, AnimationSeconds.FadeScrim);
            resultLine?.AnimateTransparency(1, AnimationSeconds.FadeScrim);
            ribbon.ZoomTo(1, RibbonGrowSeconds).With(Ease.BackOut);
            confetti.EmitParticles(24);
            if (!isFanfarePlayed)
            {
                PlayFanfare(this, isJackpot);
            }

            amountCounter.Seconds = countSeconds;
            amountCounter.Show(0, immediately: true);
            amountCounter.Show(amount);
            yield return this.WaitForVisibleTime(visibleSeconds => visibleSeconds >= shownSeconds
                || isPressed && visibleSeconds >= Math.Max(MinShownSeconds, countSeconds + ReadingSeconds));
            resultLine?.AnimateTransparency(0, AnimationSeconds.CloseWindow);
            yield return Node.AnimateTransparency(1, AnimationSeconds.CloseWindow);
        }
        finally
        {
            Node.StopTweensInSubtree();
            Node.Active = false;
            if (resultLine != null)
            {
                resultLine.StopTweens("veil");
                resultLine.Transparency = 0;
            }
        }
    }
}
