using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>The result of a round: the bowl is shaken and opened, and the faces that won light up and show the prizes.</summary>
internal sealed partial class FeastControl
{
    private readonly Random random = new(5);

    public readonly Picture[] diePictures = new Picture[3];
    public Node bowl = null!, bowlLight = null!, dice = null!, lid = null!, sparks = null!;

    // ---- bowl

    private IEnumerator<Wait> ShakeBowl(bool immediately)
    {
        const double FallSeconds = 0.25, ShakeSeconds = 5, SwingSeconds = 0.09;
        const float SwingDistance = 12, SwingDegrees = 4;
        ResetBowl(isOpen: false);
        if (!immediately)
        {
            bowl.Zoom = 1.3f;
            bowl.Transparency = 1;
            bowl.AnimateTransparency(0, FallSeconds);
            bowl.ZoomTo(1, FallSeconds).With(Ease.QuadIn).Then(() => PlaySound("bet"));
            yield return BetRemovalDelaySeconds;
        }

        if (round.Bets.GetUnsentBets().Any(static gold => gold > 0))
        {
            // Without this message, the player could think that the vanishing chips were accepted.
            ShowToast("Hết giờ. Cược chưa xác nhận không được tính.");
        }

        ShowBets();
        double remainingShakeSeconds = Math.Min(ShakeSeconds, round.PhaseEndTime - Host.Now - 0.3);
        if (remainingShakeSeconds <= SwingSeconds)
        {
            yield break; // too little time is left to shake the bowl, for example because the window has just opened
        }

        Voice sound = PlaySound("taxiu_shake");
        bowl.Animate("shake", 0, (float)remainingShakeSeconds, remainingShakeSeconds, time =>
        {
            float strength = Math.Clamp((float)(remainingShakeSeconds - time), 0, 1);
            float swing = MathF.Sin(time / (float)SwingSeconds * MathF.PI) * strength;
            bowl.DrawOffset = new(SwingDistance * swing, 0);
            bowl.Rotation = -SwingDegrees * swing;
        }).With(Ease.Linear);
        for (double remainingSeconds = remainingShakeSeconds; remainingSeconds > 1; remainingSeconds -= 2)
        {
            yield return Math.Min(2, remainingSeconds);
            sound = remainingSeconds > 3 ? PlaySound("taxiu_shake") : sound;
        }

        sound.Stop(0.2);
    }

    /// <summary>Stops all movement of the bowl and shows it closed, or open with the lid next to it.</summary>
    private void ResetBowl(bool isOpen)
    {
        bowl.StopTweensInSubtree();
        bowl.DrawOffset = default;
        bowl.Rotation = 0;
        bowl.Zoom = 1;
        bowl.Transparency = 0;
        (lid.DrawOffset, lid.Rotation) = isOpen ? (FeastLook.OpenLidOffset, -FeastLook.OpenLidDegrees) : (default, 0);
        bowlLight.Transparency = isOpen ? 0 : 1;
        dice.Active = isOpen;
    }

    /// <summary>Shows the dice in the open bowl. They stay there until betting opens again.</summary>
    private void ShowDice()
    {
        if (round.Dice is not { } faces)
        {
            return;
        }

        ResetBowl(isOpen: true);
        for (int i = 0; i < diePictures.Length; i++)
        {
            diePictures[i].Node.Active = i < faces.Length && faces[i] >= 0;
            if (diePictures[i].Node.Active)
            {
                diePictures[i].Name = "feast/die-" + DieFace.All[faces[i]].PictureName;
            }
        }
    }

    // ---- dice

    private IEnumerator<Wait> UncoverDice(bool immediately)
    {
        const double LidSlideSeconds = 0.8, DieIntervalSeconds = 0.2, HopSeconds = 0.16;
        int[] faces = round.Dice ?? [];
        ShowDice();
        if (immediately)
        {
            foreach (int face in faces.Where(static face => face >= 0))
            {
                betFields[face].LightUp();
            }

            OnDiceShown(faces, 0);
            ShowPrizes();
            yield break;
        }

        lid.DrawOffset = default;
        lid.Rotation = 0;
        bowlLight.Transparency = 1;
        PlaySound("open_bowl");
        lid.AnimateDrawOffset(FeastLook.OpenLidOffset, LidSlideSeconds).With(Ease.CubicOut);
        lid.RotateTo(-FeastLook.OpenLidDegrees, LidSlideSeconds).With(Ease.CubicOut);
        bowlLight.AnimateTransparency(0, LidSlideSeconds);
        yield return 0.3;

        for (int i = 0; i < faces.Length; i++)
        {
            Node die = diePictures[i].Node;
            die.AnimateDrawOffset(new(0, 14), HopSeconds / 2).Then(() => die.AnimateDrawOffset(default, HopSeconds / 2).With(Ease.QuadIn));
            PlaySound("bet");
            FlySparkToBetField(die, faces[i]);
            yield return DieIntervalSeconds;
        }

        resultStrip.Show(round.Results);
        OnDiceShown(faces, BetField.LightUpSeconds);
        ShowPrizes();
        while (true)
        {
            foreach (int face in faces.Distinct().Where(static face => face >= 0))
            {
                betFields[face].PlayHopAnimation();
            }

            yield return 1;
        }
    }

    private void FlySparkToBetField(Node die, int face)
    {
        if (face < 0)
        {
            return;
        }

        Node spark = Ui.Picture("spark", AroundPointInParent(0, 0, 22), "effects/sparkle");
        spark.AcceptsPointer = false;
        sparks.Add(spark);
        spark.CanvasPosition = die.CanvasPosition;
        spark.MoveOnCanvasTo(betFields[face].Node.CanvasPosition, BetField.LightUpSeconds).With(Ease.QuadIn).Then(() =>
        {
            spark.Destroy();
            betFields[face].LightUp();
        });
    }

    private void OnDiceShown(int[] faces, double fadeSeconds)
    {
        for (int face = 0; face < betFields.Length; face++)
        {
            betFields[face].SetDarkened(!faces.Contains(face), fadeSeconds);
        }

        isResultShown = true;
        if (hasLost)
        {
            PlayOutcomeSound(hasWon: false); // the sound plays now, because the server may send nothing after a loss
        }

        this.EndBalanceDelaySoon(balanceDelayRoutine);
    }

    private void PlayOutcomeSound(bool hasWon)
    {
        if (isOutcomeSoundPending)
        {
            isOutcomeSoundPending = false;
            PlaySound(hasWon ? "win" : "lost");
        }
    }

    // ---- prizes

    private bool isResultShown, isOutcomeSoundPending, hasLost;

    // Called when the prizes arrive, and again when the dice have been shown, because either can happen first.
    private void ShowPrizes()
    {
        if (round.Prizes is not { } prizes || !isResultShown)
        {
            return;
        }

        unshownPrizeTotal = 0;
        balanceDelayRoutine?.Stop();
        PlayOutcomeSound(hasWon: prizes.Count > 0);
        foreach ((int face, long gold) in prizes)
        {
            betFields[face].ShowPrize(gold, random);
        }
    }

    /// <summary>The Gold won in a round whose dice the player has not seen.</summary>
    private long unshownPrizeTotal;

    // If the connection was interrupted, betting in the next round can open before the last result has been shown.
    private void ShowLatePrizes()
    {
        if (unshownPrizeTotal > 0 && round.Phase == RoundPhase.Bet)
        {
            ShowToast($"Phiên trước: +{unshownPrizeTotal:N0} Gold");
            unshownPrizeTotal = 0;
        }
    }

    /// <summary>Removes the result of the previous round.</summary>
    private void ClearResult()
    {
        isResultShown = isOutcomeSoundPending = false;
        sparks.DestroyChildren();
        Array.ForEach(betFields, static field => field.Clear());
    }
}
