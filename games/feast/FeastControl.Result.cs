using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>From the end of the bets to the prizes: the bowl is shaken and uncovered, and the faces that won light up.</summary>
internal sealed partial class FeastControl
{
    private const double Lights = 0.18, Pops = 0.22;
    private readonly Random scatter = new(5);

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
            bowl.ZoomTo(1, Falls).With(Ease.QuadIn).Then(() => Host.Sounds.Play("bet"));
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

        Voice sound = Host.Sounds.Play("taxiu_shake");
        bowl.Animate("shake", 0, (float)shakes, shakes, time =>
        {
            float strength = Math.Clamp((float)(shakes - time), 0, 1), swing = MathF.Sin(time / (float)OneWay * MathF.PI) * strength;
            (bowl.Lift, bowl.Rotation) = (new(Reach * swing, 0), -Leans * swing);
        }).With(Ease.Linear);
        for (double left = shakes; left > 1; left -= 2)
        {
            yield return Math.Min(2, left);
            sound = left > 3 ? Host.Sounds.Play("taxiu_shake") : sound;
        }

        sound.Stop(0.2);
    }

    /// <summary>The bowl stands still, closed or with the lid beside it.</summary>
    private void Lay(bool isOpen)
    {
        bowl.StopTweensBelow();
        Node lid = bowl.Find("lid")!;
        (bowl.Lift, bowl.Rotation, bowl.Zoom, bowl.Veil) = (default, 0, 1, 0);
        (lid.Lift, lid.Rotation) = isOpen ? (FeastLook.LidSlides, -FeastLook.LidTurns) : (default, 0);
        bowl.Find("light")!.Veil = isOpen ? 0 : 1;
        bowl.Find("dice")!.Active = isOpen;
    }

    /// <summary>The dice lie there until the next bets.</summary>
    private void ShowDice()
    {
        if (round.Dice is not { } dice)
        {
            return;
        }

        Lay(isOpen: true);
        for (int i = 0; i < 3; i++)
        {
            Node die = bowl.Find("die" + i)!;
            die.Active = i < dice.Length && dice[i] >= 0;
            if (die.Active)
            {
                die.Get<Picture>().Name = "feast/die-" + Face.All[dice[i]].Picture;
            }
        }
    }

    // ---- the dice are out

    private IEnumerator<Wait> Uncover(bool atOnce)
    {
        const double Slides = 0.8, NextDie = 0.2, Hops = 0.16;
        int[] dice = round.Dice ?? [];
        ShowDice();
        if (atOnce)
        {
            Array.ForEach(dice, LightUp);
            Darken(dice, 0);
            ShowPrizes();
            yield break;
        }

        (Node lid, Node light) = (bowl.Find("lid")!, bowl.Find("light")!);
        (lid.Lift, lid.Rotation, light.Veil) = (default, 0, 1);
        Host.Sounds.Play("open_bowl");
        lid.LiftTo(FeastLook.LidSlides, Slides).With(Ease.CubicOut);
        lid.RotateTo(-FeastLook.LidTurns, Slides).With(Ease.CubicOut);
        light.VeilTo(0, Slides);
        yield return 0.3;

        for (int i = 0; i < dice.Length; i++)
        {
            Node die = bowl.Find("die" + i)!;
            die.LiftTo(new(0, 14), Hops / 2).Then(() => die.LiftTo(default, Hops / 2).With(Ease.QuadIn));
            Host.Sounds.Play("bet");
            SendSpark(die, dice[i]);
            yield return NextDie;
        }

        strip.Show(round.Results);
        Darken(dice, Lights);
        ShowPrizes();
        while (true)
        {
            foreach (int face in dice.Distinct().Where(static face => face >= 0))
            {
                Node figure = fields[face].Find("figure")!;
                figure.LiftTo(new(0, 26), Pops).With(Ease.BackOut).Then(() => figure.LiftTo(default, Pops).With(Ease.QuadIn));
            }

            yield return 1;
        }
    }

    private void SendSpark(Node die, int face)
    {
        if (face < 0)
        {
            return;
        }

        Node spark = Ui.Picture("spark", InDisc(0, 0, 22), "effects/sparkle");
        spark.TakesHits = false;
        Node.Find("sparks")!.Add(spark);
        spark.CanvasPosition = die.CanvasPosition;
        spark.MoveOnCanvasTo(fields[face].CanvasPosition, Lights).With(Ease.QuadIn).Then(() =>
        {
            spark.Destroy();
            LightUp(face);
        });
    }

    /// <summary>A second die with the same face lets it flash again.</summary>
    private void LightUp(int face)
    {
        if (face >= 0)
        {
            Node lit = fields[face].Find("lit")!;
            (lit.Active, lit.Veil) = (true, 1);
            lit.VeilTo(0, Lights);
            fields[face].Find("figure")!.ZoomTo(144f / 122, Lights);
        }
    }

    private void Darken(int[] dice, double seconds)
    {
        for (int face = 0; face < fields.Length; face++)
        {
            Node shade = fields[face].Find("shade")!;
            (shade.Active, shade.Veil) = (!dice.Contains(face), 1);
            shade.VeilTo(0, seconds);
        }

        diceAreSeen = true;
    }

    // ---- the prizes

    private bool diceAreSeen;

    // They can come before the dice have been seen, or after.
    private void ShowPrizes()
    {
        if (round.Prizes is not { } prizes || !diceAreSeen)
        {
            return;
        }

        diceAreSeen = false; // once
        untold?.Stop();
        if (round.Bets.HasConfirmed)
        {
            Host.Sounds.Play(prizes.Count > 0 ? "win" : "lost");
        }

        foreach ((int face, long gold) in prizes)
        {
            Node prize = fields[face].Find("prize")!;
            prize.Get<Label>().Text = "+" + Own(gold);
            prize.Active = true;
            (prize.Zoom, prize.Lift) = (0.4f, new(0, -20));
            prize.ZoomTo(1, Pops).With(Ease.BackOut);
            prize.LiftTo(default, Pops).With(Ease.BackOut);
            Scatter(fields[face].Find("coins")!);
        }
    }

    /// <summary>Coins leap out of the middle of a field and come to rest at its edges.</summary>
    private void Scatter(Node coins)
    {
        const double Leaps = 0.5;
        foreach ((float x, float y, float radius) in FeastLook.CoinPlaces)
        {
            Node coin = Ui.Picture("coin", InDisc(125, 100, radius), $"effects/coin-{scatter.Next(1, 4)}");
            coins.Add(coin);
            coin.JumpTo(coin.Position + new Vector2(x - 125, 100 - y), 70, Leaps).With(Ease.Linear);
        }
    }

    /// <summary>Nothing is left of the round before.</summary>
    private void ClearResult()
    {
        diceAreSeen = false;
        Node.Find("sparks")!.DestroyChildren();
        foreach (Node field in fields)
        {
            Node figure = field.Find("figure")!;
            figure.StopTweens();
            (figure.Zoom, figure.Lift) = (1, default);
            field.Find("coins")!.DestroyChildren();
            field.Find("lit")!.Active = field.Find("shade")!.Active = field.Find("prize")!.Active = false;
        }
    }
}
