using System.Numerics;

namespace Korval.Games.TaiXiu;

/// <summary>From the end of the bets to the win: the bowl is shaken, lifted, and the side that has won lights up.</summary>
internal sealed partial class TXControl
{
    private const double Stillness = 1.333333;

    public readonly Picture[] die = new Picture[3];
    public Node plate = null!, gleam = null!, gleamLight = null!, dice = null!, speed = null!, sign = null!, wait = null!, wins = null!;
    public Ring ring = null!;
    public Label signNumber = null!, signText = null!, waitSeconds = null!;
    public BowlDragControl bowl = null!;
    public Toggle molding = null!;
    public CoinStream coins = null!, purse = null!;

    /// <summary>Nothing may tell the result yet.</summary>
    private bool resultCovered = true;

    /// <summary>The server has told the dice, and the player has yet to see them.</summary>
    private bool IsSecret => round is { Phase: Phase.ShowResult, Dice: not null } && resultCovered;

    /// <summary>The same of a round as the lists name it.</summary>
    public bool IsSecretIn(string session) => IsSecret && session.Trim('#') == $"{round.Session}";

    public void Molding(bool on) => round.IsMolding = on;

    private void HideResult()
    {
        (resultCovered, showsChange) = (true, false);
        foreach (Node part in (ReadOnlySpan<Node>)[ring.Node, plate, gleam, dice, wait, speed, sign, bowl.Node, wins])
        {
            part.Active = false;
        }

        coins.Clear();
        (halves.Light, halves.Rays, halves.Shade[0], halves.Shade[1]) = (0, 0, 0, 0);
        Array.ForEach(sides, static side => side.Rest());
    }

    private void ShowSign(string picture, string number, string text)
    {
        sign.Active = true;
        sign.Get<Picture>().Name = "taixiu/result-plate" + picture;
        (signNumber.Text, signText.Text) = (number, text);
    }

    // ---- bets are closed

    private void OnSellGate(bool atOnce)
    {
        atGate = GoldBefore;
        HoldWins(after: 0);
        HideResult();
        OpenStakes(false);
        ShowSign("", $"{round.SecondsLeft}", "CÂN CỬA");
        scene = UntilDisabled.Run(Shake(still: atOnce && round.SecondsLeft < 2));
    }

    private void HoldWins(double after)
    {
        early?.Stop();
        early = round.CanWin ? this.HoldEarlyGold(() => !round.AwaitsDice && untold is null or { Done: true }, after) : null;
    }

    private IEnumerator<Wait> Shake(bool still)
    {
        const double Comes = 0.15, Rests = 0.85;
        if (!still)
        {
            Voice counting = PlaySound("CountDown");
            yield return Comes;
            Cover();
            bowl.ComeDown(plate);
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
        clock.FadeAway(0.12);
        plate.Active = bowl.Node.Active = true;
        plate.Zoom = 352f / 318;
    }

    // ---- the result is there, and nobody sees it

    private void OnShowResult(bool atOnce)
    {
        OpenStakes(false);
        scene = UntilDisabled.Run(RevealDice(atOnce));
    }

    private IEnumerator<Wait> RevealDice(bool atOnce)
    {
        const double PlateShrinks = 0.2;
        Cover();
        yield return atOnce ? 0 : Stillness;
        Host.Log.Debug($"Tài Xỉu: {string.Join(", ", round.Dice ?? [])}.");
        for (int i = 0; i < 3; i++)
        {
            die[i].Name = $"taixiu/die-{round.Dice![i]}{(i == 0 ? "" : i == 1 ? "-left" : "-right")}";
        }

        dice.Active = wait.Active = ring.Node.Active = true;
        ring.Start(round.Ends - Host.Now, round.Length);
        plate.ZoomTo(1, PlateShrinks);
        ShowSign("", "?", "điểm");
        if (round.IsMolding)
        {
            bowl.Offer();
            gleam.Active = true;
            notice.Show("Kéo bát ra để xem điểm", "taixiu/hand-open");

            // Who cannot make up his mind sees it when a third of the time is left.
            int third = round.Length / 3;
            ring.Start(round.Ends - third - Host.Now, round.Length - third);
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

        float gap = bowl.Gap, falls = dice.Active ? 1 : 1 - bowl.Node.Veil, breath = falls * (0.5f + 0.1f * MathF.Cos((float)(Host.Now % 1) * MathF.Tau));
        halves.Shade[0] = halves.Shade[1] = falls * (0.42f + 0.13f * gap);
        (halves.Light, halves.Rays) = (breath, 0.5f * gap);
        if (gleam.Active)
        {
            Vector2 at = bowl.Middle - new Vector2(gleam.Box.X + 40, gleam.Box.Y);
            gleamLight.Box = Box.InDisc(at.X, at.Y, 190);
            gleam.Alpha = gap;
        }
    }

    // ---- the dice are out

    public void OpenBat()
    {
        if (resultCovered && round.Dice != null)
        {
            resultCovered = false;
            notice.Hide();
            ShowEntries();
            scene?.Stop();
            scene = UntilDisabled.Run(ShowWinner(round.Dice, round.Winner));
        }
    }

    private IEnumerator<Wait> ShowWinner(int[] dice, int winner)
    {
        const double NextDie = 0.12, Hops = 0.16, Lights = 0.18;
        gleam.Active = bowl.Node.Active = false;
        ring.Start(round.Ends - Host.Now, round.Length);
        int sum = 0;
        for (int i = 0; i < dice.Length; i++)
        {
            sum += dice[i];
            ShowSign(i < 2 ? "" : winner == Round.Tai ? "-big" : "-small", $"{sum}", "điểm");
            PlaySound("bet");
            Node hopping = die[i].Node;
            hopping.LiftTo(new(0, 12), Hops / 2).Then(() => hopping.LiftTo(default, Hops / 2).With(Ease.QuadIn));
            yield return NextDie;
        }

        yield return 0.09;
        wins.Get<Picture>().Name = winner == Round.Tai ? "taixiu/big-wins" : "taixiu/small-wins";
        ShowResults();
        (wins.Active, wins.Veil) = (true, 1);
        wins.VeilTo(0, Lights);
        (float light, float rays, float shade) = (halves.Light, halves.Rays, halves.Shade[winner]);
        Node.Animate("winner", 0, 1, Lights, share =>
        {
            (halves.Light, halves.Rays) = (light * (1 - share), rays * (1 - share));
            (halves.Shade[winner], halves.Shade[1 - winner]) = (shade * (1 - share), shade + (0.56f - shade) * share);
            sides[1 - winner].Node.Veil = 0.5f * share;
        });
        sides[winner].Beat();
        if (round.OwnTotal > 0)
        {
            PlaySound((round.Change ?? round.Gates[winner].Own - round.Gates[1 - winner].Own) > 0 ? "win" : "lost");
        }

        yield return 0.15;
        PlaySound("raise");
        coins.Run(winner);
        yield return 0.3;
        showsChange = true;
        this.FreeGoldSoon(untold);
        ShowChange();
    }

    private bool showsChange;

    // It can come before the dice are out, or after. Who has come too late for them sees none.
    private void ShowChange()
    {
        const double Stays = 3;
        bool hasDice = round.Dice != null || round.Phase == Phase.SellGate;
        if (round.Change is not { } change)
        {
            return;
        }

        lateChange = hasDice && resultCovered ? change : null;
        if (hasDice && (resultCovered || !showsChange))
        {
            return;
        }

        untold?.Stop();
        if (change <= 0)
        {
            notice.Show($"<size=30><color=#B9C4F2>- {AppUtil.FormatGrouped(-change)}</color></size>", "", Stays);
            return;
        }

        notice.ShowWin(change, Stays);
    }

    /// <summary>What he has yet to read of a round whose dice he has not seen.</summary>
    private long? lateChange;

    // The next round can begin at once when the link has stood still.
    private void TellLateChange()
    {
        if (lateChange is { } change && round.Phase is Phase.Prepare or Phase.Bet)
        {
            lateChange = null;
            Say($"Phiên trước: {change:+#,0;-#,0;0} Gold");
        }
    }

    // ---- the round is over

    private void OnGameOver()
    {
        if (IsSecret && !dice.Active)
        {
            return; // it has come early: nothing tells the result before the dice
        }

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
            Voice counting = PlaySound("CountDown");
            UntilDisabled.After(MoneyManager.CountSeconds, () => counting.Stop(0.03));
        }
    }
}
