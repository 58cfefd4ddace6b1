using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.RedBlack;

/// <summary>
/// The bonus game Đỏ Đen ("red or black"). The player opens one egg after another: red eggs pay, and a black egg ends the
/// game. If the player does not select the first egg in time, all eggs are opened automatically.
/// </summary>
internal sealed class BlackRedMiniGame(BonusRound round) : Component
{
    private const int AutoOpenSeconds = 15, MaxRefusals = 2;
    private const float NicheShadeAlpha = 0.62f;
    private const double NicheFadeSeconds = 0.12, PopInSeconds = 0.22, FlySeconds = 0.25, EggShakeSeconds = 0.4;

    // These times count from the start of an animation.
    private const double EggBreakDelaySeconds = 0.5, EggRestoreDelaySeconds = 1.5, NextEggDelaySeconds = 2.5;
    private const double ShowTotalDelaySeconds = 2, TotalShownSeconds = 5, MinSecondsBeforeSkip = 1;

    // Parts of the window, assigned in RedBlackLook.
    public Node eggs = null!, nicheShades = null!, openedEgg = null!, rays = null!, eggText = null!;
    public Node firstEggPanel = null!, nextEggHint = null!, inputBlocker = null!;
    public Node winAmount = null!, totalPanel = null!, totalGlow = null!, totalPlate = null!;
    public Picture openedEggPicture = null!;
    public Label secondsLabel = null!, autoOpenHint = null!;
    public CountUp winAmountCounter = null!, totalGold = null!;
    public EggResultRow eggResults = null!;

    private Routine countdownRoutine = null!;
    private bool isFirstEgg = true, isTimeUp, skipsAnimation;
    private int selectedEgg, refusalCount;

    /// <summary>How many seconds the player has seen the game: in total, and up to the start of the current animation.</summary>
    private double visibleSeconds, animationStartSeconds;

    protected override void OnEnable()
    {
        Host.Get<IBanners>().Suppress(UntilDisabled);
        countdownRoutine = UntilDisabled.Run(AutoCountdown());
        UntilDisabled.Every(3, ShakeRandomEgg);
    }

    private IEnumerator<Wait> AutoCountdown()
    {
        for (int remainingSeconds = AutoOpenSeconds; remainingSeconds > 0; remainingSeconds--)
        {
            secondsLabel.Text = $"{remainingSeconds}";
            autoOpenHint.Text = $"Hệ thống sẽ tự động mở sau {remainingSeconds} giây";
            yield return this.WaitForVisibleSeconds(1);
        }

        isTimeUp = true;
    }

    protected override void OnUpdate(double seconds)
    {
        if (!Host.Panes.IsVisible(Node))
        {
            return; // the game waits while the player cannot see it
        }

        visibleSeconds += seconds;
        if (isTimeUp)
        {
            SelectEgg((selectedEgg + 1 + Host.Random.Next(eggs.Children.Count - 1)) % eggs.Children.Count);
        }
    }

    private void ShakeRandomEgg()
    {
        if (!inputBlocker.Active)
        {
            ShakeEgg(Host.Random.Next(eggs.Children.Count), 7, 0, 0.6);
        }
    }

    /// <summary>Rocks an egg from side to side. The swings grow or shrink from startDegrees to endDegrees.</summary>
    private void ShakeEgg(int egg, float startDegrees, float endDegrees, double seconds)
    {
        const int SwingsPerSecond = 5;
        Node node = eggs.Children[egg].Find("egg")!;
        node.Animate("rock", 0, 1, seconds, progress =>
        {
            float swingDegrees = startDegrees + (endDegrees - startDegrees) * progress;
            node.Rotation = swingDegrees * MathF.Sin(progress * (float)seconds * SwingsPerSecond * MathF.Tau);
        }).With(Ease.Linear);
    }

    // ---- player actions

    public void SelectEgg(int egg)
    {
        if (!inputBlocker.Active)
        {
            countdownRoutine.Stop(); // the player has selected an egg in time, even if the reply takes long
            inputBlocker.Active = true;
            nextEggHint.Active = false;
            selectedEgg = egg;
            UntilDisabled.Run(OpenEgg(egg));
        }
    }

    public void Button_ShowUp()
    {
        if (inputBlocker.Active)
        {
            return;
        }

        inputBlocker.Active = true;
        countdownRoutine.Stop();
        this.SendAndWait(
            new OutgoingRequest("REDBLACK.SHOWUP").WriteInt(round.BonusSize).WriteInt(round.Bet).WriteBool(round.IsTrial),
            reply =>
            {
                round.WinAmount = reply.ReadInt();
                UntilDisabled.Run(ShowTotal());
            },
            onRefused: OnRefused);
    }

    // The player has already seen the error message and can try another egg. After a second refusal in a row the game closes,
    // because the player has no other way to leave it.
    private void OnRefused()
    {
        if (++refusalCount >= MaxRefusals)
        {
            Close();
            return;
        }

        HideNicheShades();
        inputBlocker.Active = false;
        nextEggHint.Active = !isFirstEgg;
        if (isFirstEgg || isTimeUp)
        {
            isTimeUp = false;
            countdownRoutine = UntilDisabled.Run(AutoCountdown());
        }
    }

    /// <summary>
    /// Called when the player clicks during an animation. Skips the rest of the animation if it has been visible for long enough.
    /// </summary>
    public void SkipAnimation() => skipsAnimation |= visibleSeconds >= animationStartSeconds + MinSecondsBeforeSkip;

    private Wait WaitUntilAnimationTime(double seconds) =>
        Wait.Until(() => skipsAnimation || visibleSeconds >= animationStartSeconds + seconds);

    // ---- an opened egg

    private IEnumerator<Wait> OpenEgg(int egg)
    {
        foreach (Node shade in nicheShades.Children)
        {
            shade.FadeTo(shade.SiblingIndex == egg ? 0 : NicheShadeAlpha, NicheFadeSeconds);
        }

        using Routine balanceDelayRoutine = this.DelayBalance();
        RedBlackResult? result = null;
        yield return this.SendAndWait(
            new OutgoingRequest("REDBLACK.START")
                .WriteInt(round.Bet).WriteString(RedBlackGame.Key).WriteInt(round.BonusSize).WriteBool(round.IsTrial).WriteBool(isFirstEgg),
            reply => result = RedBlackResult.Read(reply));
        if (result == null)
        {
            OnRefused();
            yield break;
        }

        animationStartSeconds = visibleSeconds;
        skipsAnimation = false;
        isFirstEgg = false;
        refusalCount = 0;
        round.WinAmount += result.WinAmount;
        ShakeEgg(egg, 4, 15, EggShakeSeconds);
        yield return WaitUntilAnimationTime(EggBreakDelaySeconds);
        BreakEgg(egg, result);
        balanceDelayRoutine.Stop();
        if (result.IsBlack)
        {
            yield return WaitUntilAnimationTime(ShowTotalDelaySeconds);
            yield return UntilDisabled.Run(ShowTotal());
            yield break;
        }

        yield return WaitUntilAnimationTime(EggRestoreDelaySeconds);
        RestoreEgg(egg);
        yield return WaitUntilAnimationTime(NextEggDelaySeconds);
        inputBlocker.Active = false;
        nextEggHint.Active = true;
    }

    private void BreakEgg(int egg, RedBlackResult result)
    {
        eggResults.Add(result);
        PlaySound(result.IsBlack ? "missed" : $"win_line_{Math.Min(eggResults.Count, 5)}");
        firstEggPanel.Active = false;
        eggResults.Node.Active = true;
        eggs.Children[egg].Active = false;
        openedEgg.Active = true;
        openedEgg.FadeTo(1, 0);
        openedEgg.Box = RedBlackLook.GetEggBox(egg);
        openedEggPicture.Name = RedBlackLook.GetPictureName(egg, result.IsBlack ? "black" : "red");
        rays.Active = !result.IsBlack;
        openedEgg.ZoomFrom(0.9f, PopInSeconds);

        Label text = eggText.Get<Label>();
        text.Text = result.IsBlack ? "Hết" : $"+{result.WinAmount:N0}";
        text.Style = result.IsBlack ? RedBlackLook.GameOverStyle : RedBlackLook.PrizeStyle;
        eggText.Active = true;
        eggText.Zoom = 0.5f;
        eggText.CanvasPosition = openedEgg.ToCanvasPoint(new(openedEgg.Width / 2, RedBlackLook.EggTextY));
        eggText.ZoomTo(1, PopInSeconds).With(Ease.BackOut);
    }

    private void RestoreEgg(int egg)
    {
        openedEgg.FadeOut(PopInSeconds);
        eggs.Children[egg].Active = true;
        eggs.Children[egg].ZoomFrom(0.8f, PopInSeconds);
        HideNicheShades();
        eggText.ZoomTo(0.8f, FlySeconds);
        eggText.MoveOnCanvasTo(winAmount.CanvasPosition, FlySeconds).With(Ease.QuadIn).Then(() =>
        {
            eggText.Active = false;
            PlaySound("bet");
            winAmountCounter.Show(round.WinAmount);
        });
    }

    private void HideNicheShades()
    {
        foreach (Node shade in nicheShades.Children)
        {
            shade.FadeTo(0, NicheFadeSeconds);
        }
    }

    private IEnumerator<Wait> ShowTotal()
    {
        yield return Wait.Until(() => Host.Panes.IsVisible(Node));
        animationStartSeconds = visibleSeconds;
        skipsAnimation = false;
        PlaySound(round.WinAmount > 0 ? "win_2" : "");
        firstEggPanel.Active = false;
        totalPanel.Active = true;
        eggResults.MakeRoomForTotal();
        totalGlow.AnimateTransparency(0.33f, 1).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        totalPlate.ZoomFrom(0.3f, PopInSeconds);
        totalGold.Show(round.WinAmount);
        yield return WaitUntilAnimationTime(TotalShownSeconds);
        Close();
    }

    private void Close() => Node.Get<Popup>().Close();
}
