using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The plate that replaces the clock when betting has closed. A bowl is shaken on it, and then lifted from the dice.</summary>
internal sealed class DiceArea(RoundClock clock, NoticeBar notice) : Component
{
    private const double RevealDelaySeconds = 1.333333;

    /// <summary>What the player has seen of the result. It counts as shown when the winning side has been announced.</summary>
    private enum Stage { NoDice, DiceUnderBowl, DiceVisible, ResultShown }

    private readonly Picture[] diePictures = new Picture[3];
    private Node plate = null!, bowlGlow = null!, bowlGlowPicture = null!, dice = null!, speedLines = null!;
    private Node sign = null!, smallClock = null!;
    private ProgressRing ring = null!;
    private Label signNumber = null!, signText = null!, waitSeconds = null!;
    private BowlDragControl bowl = null!;
    private CoinStream coinStream = null!;
    private TaiXiuRound round = null!;
    private Stage stage;

    /// <summary>Whether the dice of this round lie on the plate, under the bowl or visibly.</summary>
    public bool HasDice => stage != Stage.NoDice;

    /// <summary>Whether the bowl no longer covers the dice.</summary>
    public bool AreDiceVisible => stage is Stage.DiceVisible or Stage.ResultShown;

    /// <summary>Whether the player has seen who has won. This is the case shortly after the dice have become visible.</summary>
    public bool IsResultShown => stage == Stage.ResultShown;

    /// <param name="onBowlOpened">Called when the bowl has left the plate, whether the player has lifted it or not.</param>
    public static Node MakeNode(RoundClock clock, NoticeBar notice, Action onBowlOpened)
    {
        DiceArea area = new(clock, notice);
        TextStyle signStyle = new TextStyle(30, FontWeight.ExtraBold, SKColors.White).WithOutline(5, "#1E0818");
        Node node = Ui.Group("middle", FillParent, area,
            new Node("ring", AroundPointInParent(550, 238, 160),
                new ProgressRing { RingWidth = 16, ArcWidth = 14 }.AssignTo(out area.ring)).Hidden(),
            new Node("coins", FillParent, new CoinStream().AssignTo(out area.coinStream)),
            Ui.Picture("plate", AroundPointInParent(550, 238, 159), "taixiu/plate").Hidden().AssignTo(out area.plate),
            new Node("gleam", AroundPointInParent(550, 238, 136), new ClipMask(136),
                Ui.Picture("light", AroundPointInParent(136, 136, 190), "effects/glow-disc").AssignTo(out area.bowlGlowPicture))
                .Hidden().AssignTo(out area.bowlGlow),
            Ui.Group("dice", FillParent,
                Ui.Picture("die0", AroundPointInParent(551, 198, 53), "taixiu/die-1").AssignTo(out area.diePictures[0]),
                Ui.Picture("die1", AroundPointInParent(502, 276, 53), "taixiu/die-1-left").AssignTo(out area.diePictures[1]),
                Ui.Picture("die2", AroundPointInParent(597, 279, 53), "taixiu/die-1-right").AssignTo(out area.diePictures[2]))
                .Hidden().AssignTo(out area.dice),
            new Node("speed", FillParent, new SpeedLines()).Hidden().AssignTo(out area.speedLines),
            Ui.Picture("sign", InParent(419, 352, 262, 80), "taixiu/result-plate", null,
                Ui.Text("number", TextPosition.Centre(40, 51).InParent, "", signStyle).AssignTo(out area.signNumber),
                Ui.Text("text", TextPosition.Centre(162, 48, 170).InParent, "", signStyle.WithSize(23)).AssignTo(out area.signText))
                .Hidden().AssignTo(out area.sign),
            BowlDragControl.MakeNode().AssignTo(out area.bowl),
            Ui.Surface("wait", AroundPointInParent(550, 88, 44),
                new Surface(Palette.ClockBackground, 44) { Line = Palette.GoldLeafFrame, LineWidth = 4.5f },
                Ui.Text("seconds", TextPosition.Centre(44, 60).InParent, "",
                    new TextStyle(46, FontWeight.ExtraBold, SKColors.White).WithOutline(5, Palette.Jade4))
                    .AssignTo(out area.waitSeconds))
                .Hidden().AssignTo(out area.smallClock));
        area.bowl.FirstDragStarted = notice.Hide;
        area.bowl.Opened = onBowlOpened;
        return node;
    }

    protected override void OnCreated() => round = Host.Get<TaiXiuRound>();

    public void Clear()
    {
        stage = Stage.NoDice;
        foreach (Node part in (Node[])[ring.Node, plate, bowlGlow, dice, smallClock, speedLines, sign, bowl.Node])
        {
            part.Active = false;
        }

        coinStream.Clear();
    }

    public void ShowSeconds(int remainingSeconds)
    {
        waitSeconds.Text = $"{remainingSeconds}";
        if (round.Phase == RoundPhase.BetsClosed)
        {
            signNumber.Text = $"{remainingSeconds}";
        }
    }

    private void ShowSign(string number, string text, string pictureSuffix = "")
    {
        sign.Active = true;
        sign.Get<Picture>().Name = "taixiu/result-plate" + pictureSuffix;
        signNumber.Text = number;
        signText.Text = text;
    }

    // ---- covered dice

    /// <summary>Replaces the clock with the bowl and shakes it, or only shows it if the phase is about to end.</summary>
    /// <param name="immediately">Whether the player has just opened the window.</param>
    public IEnumerator<Wait> ShakeBowl(bool immediately)
    {
        const double BowlDelaySeconds = 0.15, ShakeDelaySeconds = 0.85;
        ShowSign($"{round.RemainingSeconds}", "CÂN CỬA");
        if (!immediately || round.RemainingSeconds >= 2)
        {
            Voice countdownSound = PlaySound("CountDown");
            yield return BowlDelaySeconds;
            ReplaceClock();
            bowl.LowerBowlAndPlate(plate);
            yield return ShakeDelaySeconds / 2;
            countdownSound.Stop(0.03);
            yield return ShakeDelaySeconds / 2;
            speedLines.Active = true;
            bowl.Shake(strength => speedLines.Alpha = strength);
            yield return BowlDragControl.ShakeSeconds;
            speedLines.Active = false;
        }

        ReplaceClock();
    }

    private void ReplaceClock()
    {
        clock.Hide();
        plate.Active = bowl.Node.Active = true;
        plate.Zoom = 352f / 318;
    }

    /// <summary>Puts the dice under the bowl. Then the player lifts it, or it flies away by itself.</summary>
    public IEnumerator<Wait> RevealDice(bool immediately)
    {
        const double PlateShrinkSeconds = 0.2;
        ReplaceClock();
        yield return immediately ? 0 : RevealDelaySeconds;
        Host.Log.Debug($"The dice in Tài Xỉu show {string.Join(", ", round.Dice ?? [])}.");
        for (int i = 0; i < diePictures.Length; i++)
        {
            string pictureSuffix = i switch { 0 => "", 1 => "-left", _ => "-right" };
            diePictures[i].Name = $"taixiu/die-{round.Dice![i]}{pictureSuffix}";
        }

        stage = Stage.DiceUnderBowl;
        dice.Active = smallClock.Active = ring.Node.Active = true;
        ring.Start(round.PhaseEndTime - Host.Now, round.PhaseSeconds);
        plate.ZoomTo(1, PlateShrinkSeconds);
        ShowSign("?", "điểm");
        if (round.IsManualReveal)
        {
            bowl.AllowLifting();
            bowlGlow.Active = true;
            notice.Show("Kéo bát ra để xem điểm", "taixiu/hand-open");

            // If the player does not lift the bowl, it opens by itself when a third of the time is left.
            int autoOpenSeconds = round.PhaseSeconds / 3;
            ring.Start(round.PhaseEndTime - autoOpenSeconds - Host.Now, round.PhaseSeconds - autoOpenSeconds);
            yield return Wait.Until(() => round.RemainingSeconds <= autoOpenSeconds);
        }

        bowl.FlyUp();
    }

    /// <summary>The strength of the light from the bowl, and how far the bowl is open, both from 0 to 1; null if there is no bowl.</summary>
    public (float Strength, float OpenFraction)? BowlLight =>
        bowl.Node.Active ? (dice.Active ? 1 : 1 - bowl.Node.Transparency, bowl.OpenFraction) : null;

    // The light on the plate follows the bowl.
    protected override void OnUpdate(double seconds)
    {
        if (bowlGlow.Active)
        {
            Vector2 glowCentre = bowl.Centre - new Vector2(bowlGlow.Box.X + 40, bowlGlow.Box.Y);
            bowlGlowPicture.Box = AroundPointInParent(glowCentre.X, glowCentre.Y, 190);
            bowlGlow.Alpha = bowl.OpenFraction;
        }
    }

    // ---- visible dice

    /// <summary>Takes the bowl away, even if the player is still dragging it.</summary>
    public void RemoveBowl()
    {
        stage = Stage.DiceVisible;
        bowlGlow.Active = bowl.Node.Active = false;
        ring.Start(round.PhaseEndTime - Host.Now, round.PhaseSeconds);
    }

    /// <summary>Lets a die hop and adds it to the sum on the sign.</summary>
    /// <param name="winningSide">The side that has won. The sign shows it with the last die.</param>
    public void CountDie(int index, int sum, int winningSide)
    {
        const double HopSeconds = 0.16;
        string finalSignSuffix = winningSide == TaiXiuRound.TaiSide ? "-big" : "-small";
        ShowSign($"{sum}", "điểm", index == diePictures.Length - 1 ? finalSignSuffix : "");
        PlaySound("bet");
        Node die = diePictures[index].Node;
        die.AnimateDrawOffset(new(0, 12), HopSeconds / 2).Then(() => die.AnimateDrawOffset(default, HopSeconds / 2).With(Ease.QuadIn));
    }

    public void StreamCoinsToWinner(int winningSide)
    {
        PlaySound("raise");
        coinStream.StreamCoinsToWinner(winningSide);
    }

    /// <summary>Called when the player has seen the dice and the winning side.</summary>
    public void FinishReveal() => stage = Stage.ResultShown;
}
