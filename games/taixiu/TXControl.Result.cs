using System.Numerics;

namespace Korval.Games.TaiXiu;

/// <summary>The result of a round: the bowl is shaken and lifted, and the winning side lights up.</summary>
internal sealed partial class TXControl
{
    private const double RevealDelaySeconds = 1.333333;

    public readonly Picture[] diePictures = new Picture[3];
    public Node plate = null!, bowlGlow = null!, bowlGlowPicture = null!, dice = null!, speed = null!;
    public Node statusSign = null!, smallClock = null!, winnerPicture = null!;
    public ProgressRing resultClockRing = null!;
    public Label statusSignNumber = null!, statusSignText = null!, waitSeconds = null!;
    public BowlDragControl bowl = null!;
    public Toggle manualRevealToggle = null!;
    public CoinStream coinStream = null!, balanceCoinStream = null!;

    /// <summary>Whether the result must be kept hidden from the player.</summary>
    private bool resultCovered = true;

    /// <summary>Whether the server has sent the dice but the player has not seen them yet.</summary>
    private bool IsResultHidden => round is { Phase: RoundPhase.ShowResult, Dice: not null } && resultCovered;

    /// <summary>Whether the dice of the given round are still hidden from the player. The number can be written as "#128405".</summary>
    public bool IsResultHiddenInRound(string roundNumber) => IsResultHidden && roundNumber.Trim('#') == $"{round.Number}";

    /// <summary>Called when the player chooses whether to lift the bowl by hand.</summary>
    public void Molding(bool isOn) => round.IsManualReveal = isOn;

    private void HideResult()
    {
        resultCovered = true;
        canShowBalanceChange = false;
        Node[] resultParts = [resultClockRing.Node, plate, bowlGlow, dice, smallClock, speed, statusSign, bowl.Node, winnerPicture];
        foreach (Node part in resultParts)
        {
            part.Active = false;
        }

        coinStream.Clear();
        sideLighting.Light = 0;
        sideLighting.RayStrength = 0;
        sideLighting.Darkness[0] = 0;
        sideLighting.Darkness[1] = 0;
        Array.ForEach(sideViews, static side => side.Reset());
    }

    private void ShowStatusSign(string pictureSuffix, string number, string text)
    {
        statusSign.Active = true;
        statusSign.Get<Picture>().Name = "taixiu/result-plate" + pictureSuffix;
        statusSignNumber.Text = number;
        statusSignText.Text = text;
    }

    // ---- betting closed

    private void OnSellGate(bool immediately)
    {
        lowestBalanceSinceBetsClosed = BalanceWithoutRecentIncrease;
        DelayBalanceUntilResultIsShown(startDelaySeconds: 0);
        HideResult();
        UpdateBetControls(false);
        ShowStatusSign("", $"{round.RemainingSeconds}", "CÂN CỬA");
        phaseRoutine = UntilDisabled.Run(ShakeBowl(skipsAnimation: immediately && round.RemainingSeconds < 2));
    }

    private void DelayBalanceUntilResultIsShown(double startDelaySeconds)
    {
        earlyBalanceDelayRoutine?.Stop();
        earlyBalanceDelayRoutine = round.HasConfirmedOrPendingBets
            ? this.DelayBalanceUntil(() => !round.AreDicePending && balanceDelayRoutine is null or { Done: true }, startDelaySeconds)
            : null;
    }

    private IEnumerator<Wait> ShakeBowl(bool skipsAnimation)
    {
        const double BowlDelaySeconds = 0.15, ShakeDelaySeconds = 0.85;
        if (!skipsAnimation)
        {
            Voice countdownSound = PlaySound("CountDown");
            yield return BowlDelaySeconds;
            CoverDice();
            bowl.LowerBowlAndPlate(plate);
            yield return ShakeDelaySeconds / 2;
            countdownSound.Stop(0.03);
            yield return ShakeDelaySeconds / 2;
            speed.Active = true;
            bowl.Shake(strength => speed.Alpha = strength);
            yield return BowlDragControl.ShakeSeconds;
            speed.Active = false;
        }

        CoverDice();
    }

    private void CoverDice()
    {
        clock.FadeOut(0.12);
        plate.Active = bowl.Node.Active = true;
        plate.Zoom = 352f / 318;
    }

    // ---- hidden dice

    private void OnShowResult(bool immediately)
    {
        UpdateBetControls(false);
        phaseRoutine = UntilDisabled.Run(RevealDice(immediately));
    }

    private IEnumerator<Wait> RevealDice(bool immediately)
    {
        const double PlateShrinkSeconds = 0.2;
        CoverDice();
        yield return immediately ? 0 : RevealDelaySeconds;
        Host.Log.Debug($"The dice in Tài Xỉu show {string.Join(", ", round.Dice ?? [])}.");
        for (int i = 0; i < 3; i++)
        {
            string pictureSuffix = i switch { 0 => "", 1 => "-left", _ => "-right" };
            diePictures[i].Name = $"taixiu/die-{round.Dice![i]}{pictureSuffix}";
        }

        dice.Active = smallClock.Active = resultClockRing.Node.Active = true;
        resultClockRing.Start(round.PhaseEndTime - Host.Now, round.PhaseSeconds);
        plate.ZoomTo(1, PlateShrinkSeconds);
        ShowStatusSign("", "?", "điểm");
        if (round.IsManualReveal)
        {
            bowl.AllowLifting();
            bowlGlow.Active = true;
            notice.Show("Kéo bát ra để xem điểm", "taixiu/hand-open");

            // If the player does not lift the bowl, it opens by itself when a third of the time is left.
            int autoOpenSeconds = round.PhaseSeconds / 3;
            resultClockRing.Start(round.PhaseEndTime - autoOpenSeconds - Host.Now, round.PhaseSeconds - autoOpenSeconds);
            yield return Wait.Until(() => round.RemainingSeconds <= autoOpenSeconds);
        }

        if (bowl.Node.Active && resultCovered)
        {
            bowl.FlyUp();
        }
    }

    // The light from the bowl pulses once a second. The more the bowl is open, the stronger the rays and the darker the sides.
    private void UpdateLights()
    {
        if (!bowl.Node.Active)
        {
            return;
        }

        float openFraction = bowl.OpenFraction;
        float fadeIn = dice.Active ? 1 : 1 - bowl.Node.Transparency;
        float pulse = fadeIn * (0.5f + 0.1f * MathF.Cos((float)(Host.Now % 1) * MathF.Tau));
        sideLighting.Darkness[0] = sideLighting.Darkness[1] = fadeIn * (0.42f + 0.13f * openFraction);
        sideLighting.Light = pulse;
        sideLighting.RayStrength = 0.5f * openFraction;
        if (bowlGlow.Active)
        {
            Vector2 glowCentre = bowl.Centre - new Vector2(bowlGlow.Box.X + 40, bowlGlow.Box.Y);
            bowlGlowPicture.Box = Box.AroundPointInParent(glowCentre.X, glowCentre.Y, 190);
            bowlGlow.Alpha = openFraction;
        }
    }

    // ---- revealed dice

    /// <summary>Called when the bowl ("bát") has been opened: shows the dice and the winning side.</summary>
    public void OpenBat()
    {
        if (resultCovered && round.Dice != null)
        {
            resultCovered = false;
            notice.Hide();
            UpdateBetInputs();
            phaseRoutine?.Stop();
            phaseRoutine = UntilDisabled.Run(ShowWinningSide(round.Dice, round.WinningSide));
        }
    }

    private IEnumerator<Wait> ShowWinningSide(int[] dice, int winningSide)
    {
        const double DieIntervalSeconds = 0.12, HopSeconds = 0.16, LightSeconds = 0.18;
        bowlGlow.Active = bowl.Node.Active = false;
        resultClockRing.Start(round.PhaseEndTime - Host.Now, round.PhaseSeconds);
        string finalSignSuffix = winningSide == TaiXiuRound.TaiSide ? "-big" : "-small";
        int diceSum = 0;
        for (int i = 0; i < dice.Length; i++)
        {
            diceSum += dice[i];
            ShowStatusSign(i < 2 ? "" : finalSignSuffix, $"{diceSum}", "điểm");
            PlaySound("bet");
            Node die = diePictures[i].Node;
            die.AnimateDrawOffset(new(0, 12), HopSeconds / 2).Then(() => die.AnimateDrawOffset(default, HopSeconds / 2).With(Ease.QuadIn));
            yield return DieIntervalSeconds;
        }

        yield return 0.09;
        winnerPicture.Get<Picture>().Name = winningSide == TaiXiuRound.TaiSide ? "taixiu/big-wins" : "taixiu/small-wins";
        ShowResults();
        winnerPicture.Active = true;
        winnerPicture.Transparency = 1;
        winnerPicture.AnimateTransparency(0, LightSeconds);
        float light = sideLighting.Light;
        float rays = sideLighting.RayStrength;
        float shade = sideLighting.Darkness[winningSide];
        Node.Animate("winner", 0, 1, LightSeconds, fraction =>
        {
            sideLighting.Light = light * (1 - fraction);
            sideLighting.RayStrength = rays * (1 - fraction);
            sideLighting.Darkness[winningSide] = shade * (1 - fraction);
            sideLighting.Darkness[1 - winningSide] = shade + (0.56f - shade) * fraction;
            sideViews[1 - winningSide].Node.Transparency = 0.5f * fraction;
        });
        sideViews[winningSide].StartPulse();
        if (round.OwnBetTotal > 0)
        {
            PlaySound((round.NetWin ?? round.Sides[winningSide].OwnBet - round.Sides[1 - winningSide].OwnBet) > 0 ? "win" : "lost");
        }

        yield return 0.15;
        PlaySound("raise");
        coinStream.StreamCoinsToWinner(winningSide);
        yield return 0.3;
        canShowBalanceChange = true;
        this.EndBalanceDelaySoon(balanceDelayRoutine);
        ShowBalanceChange();
    }

    private bool canShowBalanceChange;

    // The win or loss can arrive before the dice are revealed, or later. If the client has no dice of this round, because the
    // window was opened too late, the win or loss is shown immediately.
    private void ShowBalanceChange()
    {
        const double ShownSeconds = 3;
        bool hasDice = round.Dice != null || round.Phase == RoundPhase.BetsClosed;
        if (round.NetWin is not { } change)
        {
            return;
        }

        lateBalanceChange = hasDice && resultCovered ? change : null;
        if (hasDice && (resultCovered || !canShowBalanceChange))
        {
            return;
        }

        balanceDelayRoutine?.Stop();
        if (change <= 0)
        {
            notice.Show($"<size=30><color=#B9C4F2>- {AppUtil.FormatGrouped(-change)}</color></size>", "", ShownSeconds);
            return;
        }

        notice.ShowWin(change, ShownSeconds);
    }

    /// <summary>The win or loss in a round whose dice the player has not seen.</summary>
    private long? lateBalanceChange;

    // If the connection was interrupted, the next round can begin before the last result has been shown.
    private void ShowLateBalanceChange()
    {
        if (lateBalanceChange is { } change && round.Phase is RoundPhase.Preparation or RoundPhase.Bet)
        {
            lateBalanceChange = null;
            ShowToast($"Phiên trước: {change:+#,0;-#,0;0} Gold");
        }
    }

    // ---- end of the round

    private void OnGameOver()
    {
        if (IsResultHidden && !dice.Active)
        {
            return; // the event has arrived early and must not reveal the result before the dice do
        }

        ShowResults();
        balanceDelayRoutine?.Stop();
        if (round.Phase == RoundPhase.ShowResult)
        {
            OpenBat(); // the bowl opens even if the player is still dragging it
        }
    }

    /// <summary>
    /// Called when the balance on screen begins to increase. Lets coins fly to it if the player has won in this round.
    /// </summary>
    private void OnBalanceIncreaseStarted(long gold)
    {
        // A payment for the win includes the bet, so it is larger than the net win.
        if (!resultCovered && round.NetWin is > 0 and var winAmount && gold > winAmount)
        {
            balanceCoinStream.FlyCoins(8, new(550, 553), new(745, 37));
            Voice countUpSound = PlaySound("CountDown");
            UntilDisabled.After(MoneyManager.CountUpSeconds, () => countUpSound.Stop(0.03));
        }
    }
}
