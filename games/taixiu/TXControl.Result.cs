using System.Numerics;

namespace Korval.Games.TaiXiu;

/// <summary>From the end of the bets to the win: the bowl is shaken, lifted, and the side that has won lights up.</summary>
internal sealed partial class TXControl
{
    private const double Stillness = 1.333333;
    private BowlDragControl bowl = null!;
    private CoinStream coins = null!, purse = null!;

    /// <summary>The player wants to lift the bowl himself.</summary>
    private bool isMolding;

    /// <summary>Nothing may tell the result yet.</summary>
    private bool resultCovered = true;

    public void Molding(bool on) => isMolding = on;

    private void PrepareResult()
    {
        bowl = Node.Get<BowlDragControl>("bowl");
        (coins, purse) = (Node.Get<CoinStream>("coins"), Node.Get<CoinStream>("purse"));
        bowl.Pulled = HideNotice;
        bowl.Opened = OpenBat;
    }

    private void HideResult()
    {
        resultCovered = true;
        foreach (string part in (ReadOnlySpan<string>)["ring", "plate", "gleam", "dice", "wait", "speed", "sign", "bowl"])
        {
            middle.Find(part)!.Active = false;
        }

        Node.Find("wins")!.Active = false;
        coins.Clear();
        (halves.Light, halves.Rays, halves.Shade[0], halves.Shade[1]) = (0, 0, 0, 0);
        foreach (Node side in sides)
        {
            side.Veil = 0;
            side.Find("word")!.StopTweens("zoom");
            side.Find("word")!.Zoom = 1;
        }
    }

    private void ShowSign(string picture, string number, string text)
    {
        Node sign = middle.Find("sign")!;
        sign.Active = true;
        sign.Get<Picture>().Name = "taixiu/result-plate" + picture;
        (sign.Get<Label>("number").Text, sign.Get<Label>("text").Text) = (number, text);
    }

    // ---- bets are closed

    private void OnSellGate(bool atOnce)
    {
        atGate = session.chipBalance;
        HideResult();
        ShowStakes(false, atOnce);
        ShowSign("", $"{round.SecondsLeft}", "CÂN CỬA");
        scene = UntilDisabled.Run(Shake(still: atOnce && round.SecondsLeft < 2));
    }

    private IEnumerator<Wait> Shake(bool still)
    {
        const double Comes = 0.15, Rests = 0.85;
        Node speed = middle.Find("speed")!;
        if (!still)
        {
            Voice counting = Host.Sounds.Play("CountDown");
            yield return Comes;
            Cover();
            bowl.ComeDown(middle.Find("plate")!);
            yield return Rests / 2;
            counting.Stop(0.03);
            yield return Rests / 2;
            speed.Active = true;
            bowl.Shake(strength => speed.Alpha = strength);
            yield return BowlDragControl.Shakes;
            speed.Active = false;
        }

        Cover();
    }

    private void Cover()
    {
        clock.Active = false;
        middle.Find("plate")!.Active = bowl.Node.Active = true;
        middle.Find("plate")!.Zoom = 352f / 318;
    }

    // ---- the result is there, and nobody sees it

    private void OnShowResult(bool atOnce)
    {
        ShowStakes(false);
        scene = UntilDisabled.Run(RevealDice(atOnce));
    }

    private IEnumerator<Wait> RevealDice(bool atOnce)
    {
        const double PlateShrinks = 0.2;
        Cover();
        yield return atOnce ? 0 : Stillness;
        for (int i = 0; i < 3; i++)
        {
            middle.Get<Picture>("die" + i).Name = $"taixiu/die-{round.Dice![i]}{(i == 0 ? "" : i == 1 ? "-left" : "-right")}";
        }

        middle.Find("dice")!.Active = middle.Find("wait")!.Active = middle.Find("ring")!.Active = true;
        middle.Get<Ring>("ring").Start(round.Ends - Host.Now, round.Length);
        middle.Find("plate")!.ZoomTo(1, PlateShrinks);
        ShowSign("", "?", "điểm");
        if (isMolding)
        {
            bowl.Offer();
            middle.Find("gleam")!.Active = true;
            ShowNotice("Kéo bát ra để xem điểm", "taixiu/hand-open");

            // Who cannot make up his mind sees it when a third of the time is left.
            int third = round.Length / 3;
            middle.Get<Ring>("ring").Start(round.Ends - third - Host.Now, round.Length - third);
            yield return Wait.Until(() => round.SecondsLeft <= third);
        }

        if (bowl.Node.Active && resultCovered)
        {
            bowl.FlyUp();
        }
    }

    // The light follows the gap; in the stillness before, it breathes once a second.
    private void LightUp()
    {
        if (!bowl.Node.Active)
        {
            return;
        }

        float gap = bowl.Gap, breath = 0.5f + 0.1f * MathF.Cos((float)(Host.Now % 1) * MathF.Tau);
        halves.Shade[0] = halves.Shade[1] = 0.42f + 0.13f * gap;
        (halves.Light, halves.Rays) = (breath, 0.5f * gap);
        if (middle.Find("gleam") is { Active: true } gleam)
        {
            Vector2 at = bowl.Middle - new Vector2(gleam.Box.X + 40, gleam.Box.Y);
            gleam.Find("light")!.Box = Box.InDisc(at.X, at.Y, 190);
            gleam.Alpha = gap;
        }
    }

    // ---- the dice are out

    public void OpenBat()
    {
        if (resultCovered && round.Dice != null)
        {
            resultCovered = false;
            HideNotice();
            ShowEntries();
            scene?.Stop();
            scene = UntilDisabled.Run(ShowWinner(round.Dice, round.Winner));
        }
    }

    private IEnumerator<Wait> ShowWinner(int[] dice, int winner)
    {
        const double NextDie = 0.12, Hops = 0.16, Lights = 0.18, OneBeat = 0.125;
        middle.Find("gleam")!.Active = bowl.Node.Active = false;
        middle.Get<Ring>("ring").Start(round.Ends - Host.Now, round.Length);
        int sum = 0;
        for (int i = 0; i < dice.Length; i++)
        {
            sum += dice[i];
            ShowSign(i < 2 ? "" : winner == Round.Tai ? "-big" : "-small", $"{sum}", "điểm");
            Host.Sounds.Play("bet");
            Node die = middle.Find("die" + i)!;
            die.LiftTo(new(0, 12), Hops / 2).Then(() => die.LiftTo(default, Hops / 2).With(Ease.QuadIn));
            yield return NextDie;
        }

        yield return 0.09;
        Node wins = Node.Find("wins")!;
        wins.Get<Picture>().Name = winner == Round.Tai ? "taixiu/big-wins" : "taixiu/small-wins";
        (wins.Active, wins.Veil) = (true, 1);
        wins.VeilTo(0, Lights);
        (float light, float rays, float shade) = (halves.Light, halves.Rays, halves.Shade[winner]);
        Node.Animate("winner", 0, 1, Lights, share =>
        {
            (halves.Light, halves.Rays) = (light * (1 - share), rays * (1 - share));
            (halves.Shade[winner], halves.Shade[1 - winner]) = (shade * (1 - share), shade + (0.56f - shade) * share);
            sides[1 - winner].Veil = 0.5f * share;
        });
        sides[winner].Find("word")!.ZoomTo(1.2f, OneBeat).With(loops: -1, backAndForth: true);
        if (round.OwnTotal > 0)
        {
            Host.Sounds.Play((round.Change ?? round.Gates[winner].Own - round.Gates[1 - winner].Own) > 0 ? "win" : "lost");
        }

        yield return 0.15;
        Host.Sounds.Play("raise");
        coins.Run(winner);
        yield return 0.3;
        showsChange = true;
        ShowChange();
    }

    private bool showsChange;

    // It can come before the dice are out, or after.
    private void ShowChange()
    {
        const double Stays = 3;
        if (round.Change is not { } change || resultCovered || !showsChange)
        {
            return;
        }

        showsChange = false;
        untold?.Stop();
        if (change <= 0)
        {
            ShowNotice($"<size=30><color=#B9C4F2>- {AppUtil.FormatGrouped(-change)}</color></size>", "", Stays);
            return;
        }

        HideNotice();
        Node won = Node.Find("told/won")!;
        (won.Active, won.Zoom) = (true, 0.6f);
        won.ZoomTo(1, 0.22).With(Ease.BackOut);
        CountUp gold = won.Get<CountUp>("gold");
        gold.Show(0, atOnce: true);
        gold.Show(change);
        noticeTimer = UntilDisabled.After(Stays, HideNotice);
    }

    // ---- the round is over

    private void OnGameOver()
    {
        ShowResults();
        untold?.Stop();
        if (round.Phase == Phase.ShowResult)
        {
            OpenBat(); // whoever still holds the bowl
        }
    }

    /// <summary>What the dice have brought flies to his purse, whenever the server pays it.</summary>
    private void OnGoldRises(long gold)
    {
        if (!resultCovered && round.Change is > 0 and var won && gold > won) // with his stake
        {
            purse.Fly(8, new(550, 553), new(745, 37));
            Voice counting = Host.Sounds.Play("CountDown");
            UntilDisabled.After(MoneyManager.CountSeconds, () => counting.Stop(0.03));
        }
    }
}
