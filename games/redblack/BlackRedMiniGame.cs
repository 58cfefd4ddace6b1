using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.RedBlack;

/// <summary>
/// The player opens one egg after the other. Fire pays and lets him go on, smoke ends the game. Who does not choose in
/// time has all his eggs opened for him.
/// </summary>
internal sealed class BlackRedMiniGame(BonusRound round) : Component
{
    private const int AutoOpenSeconds = 15, MaxRefusals = 2;
    private const float DimAlpha = 0.62f;
    private const double DimSeconds = 0.12, ShakeSeconds = 0.4, SecondsToBreak = 0.5, MinShownSeconds = 1, SecondsToRestore = 1.5, SecondsToNextEgg = 2.5, SecondsToTotal = 2, TotalStaySeconds = 5, PopSeconds = 0.22, FlySeconds = 0.25;

    // Its parts, filled in by the look.
    public Node eggs = null!, niches = null!, open = null!, rays = null!, eggText = null!, first = null!, winAmount = null!, totalPanel = null!, totalGlow = null!, totalPlate = null!, inputBlocker = null!, nextHint = null!;
    public Picture brokenEgg = null!;
    public Label seconds = null!, autoOpenHint = null!;
    public CountUp winAmountCounter = null!, totalGold = null!;
    public EggResultRow eggResults = null!;

    private Routine countdown = null!;
    private bool isFirst = true, isTimeUp, skipsAnimation;
    private int choice, refusalCount;

    /// <summary>How long he has had the game before him, and how long he had when the latest answer came.</summary>
    private double visibleSeconds, animationStartSeconds;

    protected override void OnEnable()
    {
        Host.Get<IBanners>().Suppress(UntilDisabled);
        countdown = UntilDisabled.Run(AutoCountdown());
        UntilDisabled.Every(3, RockRandomEgg);
    }

    private IEnumerator<Wait> AutoCountdown()
    {
        for (int left = AutoOpenSeconds; left > 0; left--)
        {
            seconds.Text = $"{left}";
            autoOpenHint.Text = $"Hệ thống sẽ tự động mở sau {left} giây";
            yield return this.WaitVisibleSeconds(1);
        }

        isTimeUp = true;
    }

    protected override void OnUpdate(double seconds)
    {
        if (!Host.Panes.IsVisible(Node))
        {
            return; // it waits for him
        }

        visibleSeconds += seconds;
        if (isTimeUp)
        {
            SelectEgg((choice + 1 + Host.Random.Next(eggs.Children.Count - 1)) % eggs.Children.Count);
        }
    }

    private void RockRandomEgg()
    {
        if (!inputBlocker.Active)
        {
            RockEgg(Host.Random.Next(eggs.Children.Count), 7, 0, 0.6);
        }
    }

    /// <summary>Something in an egg moves, by so many degrees at first and in the end.</summary>
    private void RockEgg(int egg, float first, float last, double seconds)
    {
        const int TimesASecond = 5;
        Node node = eggs.Children[egg].Find("egg")!;
        node.Animate("rock", 0, 1, seconds, t => node.Rotation = (first + (last - first) * t) * MathF.Sin(t * (float)seconds * TimesASecond * MathF.Tau)).With(Ease.Linear);
    }

    // ---- what the player does

    public void SelectEgg(int egg)
    {
        if (!inputBlocker.Active)
        {
            countdown.Stop(); // he has chosen in time, however late the answer comes
            (inputBlocker.Active, nextHint.Active) = (true, false);
            choice = egg;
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
        countdown.Stop();
        this.SendAndWait(
            new OutgoingRequest("REDBLACK.SHOWUP").WriteInt(round.BonusCount).WriteInt(round.Bet).WriteBool(round.IsTrial),
            reply =>
            {
                round.WinAmount = reply.ReadInt();
                UntilDisabled.Run(ShowTotal());
            },
            onRefused: OnRefused);
    }

    // He has been told why, and can try another egg. Who is refused again is let go: he has no other way out.
    private void OnRefused()
    {
        if (++refusalCount >= MaxRefusals)
        {
            Close();
            return;
        }

        BrightenNiches();
        (inputBlocker.Active, nextHint.Active) = (false, !isFirst);
        if (isFirst || isTimeUp)
        {
            isTimeUp = false;
            countdown = UntilDisabled.Run(AutoCountdown());
        }
    }

    /// <summary>A press ends a show that he has seen long enough.</summary>
    public void SkipAnimation() => skipsAnimation |= visibleSeconds >= animationStartSeconds + MinShownSeconds;

    private Wait WaitFromAnimationStart(double time) => Wait.Until(() => skipsAnimation || visibleSeconds >= animationStartSeconds + time);

    // ---- what comes of it

    private IEnumerator<Wait> OpenEgg(int egg)
    {
        foreach (Node niche in niches.Children)
        {
            niche.FadeTo(niche.Index == egg ? 0 : DimAlpha, DimSeconds);
        }

        using Routine untold = this.DelayBalance();
        RedBlackResult? result = null;
        yield return this.SendAndWait(
            new OutgoingRequest("REDBLACK.START").WriteInt(round.Bet).WriteString(RedBlackGame.Key).WriteInt(round.BonusCount).WriteBool(round.IsTrial).WriteBool(isFirst),
            reply => result = RedBlackResult.Read(reply));
        if (result == null)
        {
            OnRefused();
            yield break;
        }

        (animationStartSeconds, skipsAnimation, isFirst, refusalCount) = (visibleSeconds, false, false, 0);
        round.WinAmount += result.GoldBonus;
        RockEgg(egg, 4, 15, ShakeSeconds);
        yield return WaitFromAnimationStart(SecondsToBreak);
        BreakEgg(egg, result);
        untold.Stop();
        if (result.IsBlack)
        {
            yield return WaitFromAnimationStart(SecondsToTotal);
            yield return UntilDisabled.Run(ShowTotal());
            yield break;
        }

        yield return WaitFromAnimationStart(SecondsToRestore);
        RestoreEgg(egg);
        yield return WaitFromAnimationStart(SecondsToNextEgg);
        (inputBlocker.Active, nextHint.Active) = (false, true);
    }

    private void BreakEgg(int egg, RedBlackResult result)
    {
        eggResults.Add(result);
        PlaySound(result.IsBlack ? "missed" : $"win_line_{Math.Min(eggResults.Count, 5)}");
        (first.Active, eggResults.Node.Active, eggs.Children[egg].Active, open.Active) = (false, true, false, true);
        open.FadeTo(1, 0);
        open.Box = RedBlackLook.GetEggBox(egg);
        brokenEgg.Name = RedBlackLook.GetPictureName(egg, result.IsBlack ? "black" : "red");
        rays.Active = !result.IsBlack;
        open.ZoomFrom(0.9f, PopSeconds);

        Label text = eggText.Get<Label>();
        (text.Text, text.Style) = result.IsBlack ? ("Hết", RedBlackLook.GameOverStyle) : ($"+{result.GoldBonus:N0}", RedBlackLook.PrizeStyle);
        (eggText.Active, eggText.Zoom) = (true, 0.5f);
        eggText.CanvasPosition = open.ToCanvasPoint(new(open.Width / 2, RedBlackLook.EggTextY));
        eggText.ZoomTo(1, PopSeconds).With(Ease.BackOut);
    }

    private void RestoreEgg(int egg)
    {
        open.FadeOut(PopSeconds);
        eggs.Children[egg].Active = true;
        eggs.Children[egg].ZoomFrom(0.8f, PopSeconds);
        BrightenNiches();
        eggText.ZoomTo(0.8f, FlySeconds);
        eggText.MoveOnCanvasTo(winAmount.CanvasPosition, FlySeconds).With(Ease.QuadIn).Then(() =>
        {
            eggText.Active = false;
            PlaySound("bet");
            winAmountCounter.Show(round.WinAmount);
        });
    }

    private void BrightenNiches()
    {
        foreach (Node niche in niches.Children)
        {
            niche.FadeTo(0, DimSeconds);
        }
    }

    private IEnumerator<Wait> ShowTotal()
    {
        yield return Wait.Until(() => Host.Panes.IsVisible(Node));
        (animationStartSeconds, skipsAnimation) = (visibleSeconds, false);
        PlaySound(round.WinAmount > 0 ? "win_2" : "");
        (first.Active, totalPanel.Active) = (false, true);
        eggResults.MakeRoomForTotal();
        totalGlow.TransparencyTo(0.33f, 1).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        totalPlate.ZoomFrom(0.3f, PopSeconds);
        totalGold.Show(round.WinAmount);
        yield return WaitFromAnimationStart(TotalStaySeconds);
        Close();
    }

    private void Close() => Node.Get<Popup>().Close();
}
