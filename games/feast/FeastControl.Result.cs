using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>From the end of the bets to the prizes: the bowl is shaken and uncovered, and the faces that won light up.</summary>
internal sealed partial class FeastControl
{
    private readonly Random scatter = new(5);

    public readonly Picture[] die = new Picture[3];
    public Node bowl = null!, light = null!, dice = null!, lid = null!, sparks = null!;

    // ---- the bowl

    private IEnumerator<Wait> Shake(bool atOnce)
    {
        const double Falls = 0.25, Shakes = 5, OneWay = 0.09;
        const float Reach = 12, Leans = 4;
        Lay(isOpen: false);
        if (!atOnce)
        {
            (bowl.Zoom, bowl.Veil) = (1.3f, 1);
            bowl.VeilTo(0, Falls);
            bowl.ZoomTo(1, Falls).With(Ease.QuadIn).Then(() => PlaySound("bet"));
            yield return RestoresAfter;
        }

        if (round.Bets.New().Any(static gold => gold > 0))
        {
            Say("Hết giờ. Cược chưa xác nhận không được tính."); // who has seen them vanish thinks that they were taken
        }

        ShowBets();
        double shakes = Math.Min(Shakes, round.Ends - Host.Now - 0.3);
        if (shakes <= OneWay)
        {
            yield break; // who comes now finds it standing still
        }

        Voice sound = PlaySound("taxiu_shake");
        bowl.Animate("shake", 0, (float)shakes, shakes, time =>
        {
            float strength = Math.Clamp((float)(shakes - time), 0, 1), swing = MathF.Sin(time / (float)OneWay * MathF.PI) * strength;
            (bowl.Lift, bowl.Rotation) = (new(Reach * swing, 0), -Leans * swing);
        }).With(Ease.Linear);
        for (double left = shakes; left > 1; left -= 2)
        {
            yield return Math.Min(2, left);
            sound = left > 3 ? PlaySound("taxiu_shake") : sound;
        }

        sound.Stop(0.2);
    }

    /// <summary>The bowl stands still, closed or with the lid beside it.</summary>
    private void Lay(bool isOpen)
    {
        bowl.StopTweensBelow();
        (bowl.Lift, bowl.Rotation, bowl.Zoom, bowl.Veil) = (default, 0, 1, 0);
        (lid.Lift, lid.Rotation) = isOpen ? (FeastLook.LidSlides, -FeastLook.LidTurns) : (default, 0);
        light.Veil = isOpen ? 0 : 1;
        dice.Active = isOpen;
    }

    /// <summary>The dice lie there until the next bets.</summary>
    private void ShowDice()
    {
        if (round.Dice is not { } faces)
        {
            return;
        }

        Lay(isOpen: true);
        for (int i = 0; i < die.Length; i++)
        {
            die[i].Node.Active = i < faces.Length && faces[i] >= 0;
            if (die[i].Node.Active)
            {
                die[i].Name = "feast/die-" + Face.All[faces[i]].Picture;
            }
        }
    }

    // ---- the dice are out

    private IEnumerator<Wait> Uncover(bool atOnce)
    {
        const double Slides = 0.8, NextDie = 0.2, Hops = 0.16;
        int[] faces = round.Dice ?? [];
        ShowDice();
        if (atOnce)
        {
            foreach (int face in faces.Where(static face => face >= 0))
            {
                fields[face].LightUp();
            }

            Darken(faces, 0);
            ShowPrizes();
            yield break;
        }

        (lid.Lift, lid.Rotation, light.Veil) = (default, 0, 1);
        PlaySound("open_bowl");
        lid.LiftTo(FeastLook.LidSlides, Slides).With(Ease.CubicOut);
        lid.RotateTo(-FeastLook.LidTurns, Slides).With(Ease.CubicOut);
        light.VeilTo(0, Slides);
        yield return 0.3;

        for (int i = 0; i < faces.Length; i++)
        {
            Node hopping = die[i].Node;
            hopping.LiftTo(new(0, 14), Hops / 2).Then(() => hopping.LiftTo(default, Hops / 2).With(Ease.QuadIn));
            PlaySound("bet");
            SendSpark(hopping, faces[i]);
            yield return NextDie;
        }

        strip.Show(round.Results);
        Darken(faces, Field.Lights);
        ShowPrizes();
        while (true)
        {
            foreach (int face in faces.Distinct().Where(static face => face >= 0))
            {
                fields[face].Leap();
            }

            yield return 1;
        }
    }

    private void SendSpark(Node from, int face)
    {
        if (face < 0)
        {
            return;
        }

        Node spark = Ui.Picture("spark", InDisc(0, 0, 22), "effects/sparkle");
        spark.TakesHits = false;
        sparks.Add(spark);
        spark.CanvasPosition = from.CanvasPosition;
        spark.MoveOnCanvasTo(fields[face].Node.CanvasPosition, Field.Lights).With(Ease.QuadIn).Then(() =>
        {
            spark.Destroy();
            fields[face].LightUp();
        });
    }

    private void Darken(int[] faces, double seconds)
    {
        for (int face = 0; face < fields.Length; face++)
        {
            fields[face].Darken(!faces.Contains(face), seconds);
        }

        diceAreSeen = true;
        if (hasLost)
        {
            HearOutcome(won: false); // of which the server need not tell
        }

        this.FreeGoldSoon(untold);
    }

    private void HearOutcome(bool won)
    {
        if (awaitsPrizes)
        {
            awaitsPrizes = false;
            PlaySound(won ? "win" : "lost");
        }
    }

    // ---- the prizes

    private bool diceAreSeen, awaitsPrizes, hasLost;

    // They can come before the dice have been seen, or after.
    private void ShowPrizes()
    {
        if (round.Prizes is not { } prizes || !diceAreSeen)
        {
            return;
        }

        latePrizes = 0;
        untold?.Stop();
        HearOutcome(won: prizes.Count > 0);
        foreach ((int face, long gold) in prizes)
        {
            fields[face].ShowPrize(gold, scatter);
        }
    }

    /// <summary>What a round has won him whose dice he has not seen.</summary>
    private long latePrizes;

    // The next bets can begin at once when the link has stood still.
    private void TellLatePrizes()
    {
        if (latePrizes > 0 && round.Stage == Stage.Bet)
        {
            Say($"Phiên trước: +{latePrizes:N0} Gold");
            latePrizes = 0;
        }
    }

    /// <summary>Nothing is left of the round before.</summary>
    private void ClearResult()
    {
        diceAreSeen = awaitsPrizes = false;
        sparks.DestroyChildren();
        Array.ForEach(fields, static field => field.Clear());
    }
}
