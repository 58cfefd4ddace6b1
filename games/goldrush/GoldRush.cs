using System.Numerics;
using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.GoldRush;

/// <summary>
/// A bonus game in which the player turns over stones, each of which pays Gold. The game ends with the first stone that holds no
/// more than the bet times <see cref="BonusRound.BonusSize"/>. If the player does not pick a stone in time, the stones are
/// picked automatically, one after the other.
/// </summary>
internal sealed class GoldRush(BonusRound round) : Component
{
    private const int SecondsToAutoPick = 15, SecondsToClose = 7, MaxRefusals = 2;
    private const double CountdownDelaySeconds = 3, AutoPickIntervalSeconds = 6, AutoPickShownSeconds = 2, MinTotalShownSeconds = 2;
    private const double FlySeconds = 0.4, TurnOverSeconds = 0.6, ReturnSeconds = 0.18;

    // The parts of the game, set when its nodes are created: the stones, the enlarged stone that is turned over, and the final panel.
    internal Node stones = null!, glint = null!;
    internal CountdownClock clock = null!;
    internal Miner miner = null!;
    internal CountUp winAmountCounter = null!;
    internal Button revealAllButton = null!;
    internal Node largeStone = null!, rays = null!;
    internal Picture stonePicture = null!;
    internal Label multiplierLabel = null!, amountLabel = null!;
    internal Node endPanel = null!, lastStoneGoldPanel = null!, cart = null!, totalBoard = null!;
    internal CountdownClock endClock = null!;
    internal Label lastStoneGoldLabel = null!;
    internal CountUp totalCounter = null!;

    private Routine autoPickRoutine = null!;
    private Node? pickedStone;
    private bool isPicking;
    private int refusalCount, goldStoneCount;
    private double totalAppearTime;

    protected override void OnEnable()
    {
        Host.Get<IBanners>().Suppress(UntilDisabled);
        this.SendAndWait(new("XBOX.GET_INFO"));
        autoPickRoutine = UntilDisabled.Run(PickCountdown());
        UntilDisabled.Every(0.9, ShowGlint);
    }

    private Node? RandomUnopenedStone
    {
        get
        {
            Node[] closed = [.. stones.Children.Where(static stone => stone.Find("closed")!.Active)];
            return closed.Length > 0 ? closed[Host.Random.Next(closed.Length)] : null;
        }
    }

    private void ShowGlint()
    {
        if (RandomUnopenedStone is not { } stone)
        {
            return;
        }

        glint.CanvasPosition = stone.CanvasPosition + new Vector2(-30, 30);
        glint.Animate("glint", 0, 1, 0.6, progress =>
        {
            glint.Alpha = MathF.Sin(progress * MathF.PI);
            glint.Zoom = 0.4f + progress;
        }).With(Ease.Linear);
    }

    // ---- automatic picks

    private IEnumerator<Wait> PickCountdown()
    {
        yield return CountdownDelaySeconds;
        clock.Node.Active = true;
        clock.Node.Zoom = 0;
        clock.Node.ZoomTo(1, 0.3).With(Ease.BackOut);
        for (int remainingSeconds = SecondsToAutoPick; remainingSeconds > 0; remainingSeconds--)
        {
            clock.ShowCountdown($"Hệ thống tự động chọn thẻ bài ngẫu nhiên : {remainingSeconds} s", remainingSeconds, SecondsToAutoPick);
            yield return this.WaitForVisibleSeconds(1);
        }

        while (true)
        {
            PickStone(RandomUnopenedStone, byPlayer: false);
            for (int remainingSeconds = (int)AutoPickIntervalSeconds; remainingSeconds > 0; remainingSeconds--)
            {
                clock.ShowCountdown("Đang tự động chọn bài ....", remainingSeconds, AutoPickIntervalSeconds);
                yield return this.WaitForVisibleSeconds(1);
            }
        }
    }

    private void StopAutoPick()
    {
        autoPickRoutine.Stop();
        clock.Node.Active = false;
    }

    // ---- player actions

    public void OnCardTapped(Node stone)
    {
        if (!isPicking)
        {
            StopAutoPick(); // there is no time limit after the player's first pick
            PickStone(stone, byPlayer: true);
        }
    }

    public void Button_ShowUp()
    {
        if (isPicking)
        {
            return;
        }

        isPicking = true;
        StopAutoPick();
        this.SendAndWait(
            new OutgoingRequest("XBOX.SHOWUP").WriteInt(round.BonusSize).WriteInt(round.Bet).WriteBool(round.IsTrial),
            reply =>
            {
                round.WinAmount = reply.ReadInt();
                FinishGame();
            },
            onRefused: () =>
            {
                autoPickRoutine = UntilDisabled.Run(PickCountdown());
                OnRefused();
            },
            pressedControl: revealAllButton);
    }

    private void PickStone(Node? stone, bool byPlayer)
    {
        if (!isPicking && stone != null)
        {
            CloseReveal();
            isPicking = true;
            revealAllButton.Usable = false;
            UntilDisabled.Run(OpenStone(stone, byPlayer));
        }
    }

    // After one refusal the player can try another stone. After two refusals in a row the game closes, so that the player is not stuck.
    private void OnRefused()
    {
        isPicking = false;
        refusalCount++;
        if (refusalCount >= MaxRefusals)
        {
            Close();
        }
    }

    // ---- stones

    private IEnumerator<Wait> OpenStone(Node stone, bool byPlayer)
    {
        using Routine balanceDelay = this.DelayBalance();
        int? replyGold = null;
        LiftStone(stone);
        OutgoingRequest request = new OutgoingRequest("XBOX.START")
            .WriteInt(round.Bet).WriteString(GoldRushGame.Key).WriteInt(round.BonusSize).WriteBool(round.IsTrial);
        yield return this.SendAndWait(request, reply => replyGold = reply.ReadInt());
        if (replyGold is not { } gold)
        {
            PutStoneBack(stone, "closed");
            OnRefused();
            yield break;
        }

        refusalCount = 0;
        round.WinAmount += gold;
        bool endsGame = gold <= (long)round.Bet * round.BonusSize;
        if (endsGame)
        {
            StopAutoPick();
            UntilDisabled.Run(CloseCountdown());
        }

        stone.Get<Label>("open/gold").Text = $"{gold:N0}";
        yield return UntilDisabled.Run(FlipStone(gold, endsGame));
        balanceDelay.Stop();
        if (endsGame)
        {
            ShowTotal(gold);
            yield break;
        }

        winAmountCounter.Show(round.WinAmount);
        miner.AddNugget();
        isPicking = false;
        if (byPlayer && RandomUnopenedStone != null)
        {
            clock.ShowText("Mời bạn chọn tiếp"); // no countdown, because there is no time limit after the player's first pick
            clock.Node.Active = true;
            clock.Node.ZoomTo(1, 0.2); // the player may have picked a stone before the clock had reached its full size
        }

        if (!byPlayer || RandomUnopenedStone == null)
        {
            yield return AutoPickShownSeconds - TurnOverSeconds;
            if (pickedStone == stone)
            {
                CloseReveal();
            }
        }

        if (RandomUnopenedStone == null)
        {
            FinishGame();
        }
    }

    /// <summary>Lifts the stone immediately, before the server has sent the amount of Gold in the stone.</summary>
    private void LiftStone(Node stone)
    {
        pickedStone = stone;
        stone.Find("closed")!.Active = stone.Find("light")!.Active = false;
        PlaySound("card_start");

        stonePicture.Name = "gold-rush/card-closed";
        multiplierLabel.Text = "";
        amountLabel.Text = "";
        largeStone.Active = true;
        largeStone.CanvasPosition = stone.CanvasPosition;
        largeStone.Scale = new(GoldRushLook.SmallStoneScale);
        largeStone.Rotation = 0;
        rays.Active = false;
        stonePicture.Node.FlipAngle = 0;
        largeStone.MoveOnCanvasTo(GoldRushLook.RevealPosition, FlySeconds).With(Ease.CubicOut);
        largeStone.ScaleTo(1, TurnOverSeconds).With(Ease.BackOut);
    }

    private IEnumerator<Wait> FlipStone(int gold, bool endsGame)
    {
        if (endsGame)
        {
            largeStone.MoveOnCanvasTo(GoldRushLook.LastStonePosition, FlySeconds).With(Ease.CubicOut);
            largeStone.ScaleTo(GoldRushLook.LastStoneScale, TurnOverSeconds).With(Ease.BackOut);
            largeStone.RotateTo(5, TurnOverSeconds);
        }

        yield return stonePicture.Node.FlipTo(90, TurnOverSeconds / 2).With(Ease.QuadIn);

        if (endsGame)
        {
            PlaySound("missed");
            stonePicture.Name = "gold-rush/card-end";
        }
        else
        {
            goldStoneCount++;
            PlaySound($"win_line_{Math.Min(goldStoneCount, 5)}");
            stonePicture.Name = "gold-rush/card-open";
            multiplierLabel.Text = $"x {round.BonusSize}";
            amountLabel.Text = $"{gold:N0}";
            rays.Active = true;
            rays.Transparency = 1;
            rays.AnimateTransparency(0, TurnOverSeconds / 2);
        }

        stonePicture.Node.FlipAngle = -90;
        yield return stonePicture.Node.FlipTo(0, TurnOverSeconds / 2).With(Ease.QuadOut);
    }

    /// <summary>Moves the enlarged stone back to its position among the other stones.</summary>
    public void CloseReveal()
    {
        if (!isPicking && pickedStone is { } stone)
        {
            PutStoneBack(stone, "open");
        }
    }

    private void PutStoneBack(Node stone, string sideToShow)
    {
        pickedStone = null;
        stone.Find(sideToShow)!.Active = true;
        rays.Active = false;
        largeStone.ScaleTo(GoldRushLook.SmallStoneScale, ReturnSeconds);
        largeStone.MoveOnCanvasTo(stone.CanvasPosition, ReturnSeconds).Then(() => largeStone.Active = false);
    }

    // ---- end of the game

    // Called when all stones are open, whether the player has opened them one by one or all at once.
    private void FinishGame()
    {
        isPicking = true;
        StopAutoPick();
        UntilDisabled.Run(CloseCountdown());
        ShowTotal(null);
    }

    private IEnumerator<Wait> CloseCountdown()
    {
        for (int remainingSeconds = SecondsToClose; remainingSeconds > 0; remainingSeconds--)
        {
            endClock.ShowCountdown($"Kết thúc chọn bài Sau : {remainingSeconds} s", remainingSeconds, SecondsToClose);
            yield return this.WaitForVisibleSeconds(1);
        }

        Close();
    }

    private void ShowTotal(int? lastStoneGold)
    {
        const double DropSeconds = 0.5, RollSeconds = 0.7;
        totalAppearTime = Host.Now;
        endPanel.Active = true;
        endPanel.Transparency = 1;
        lastStoneGoldPanel.Active = lastStoneGold != null;
        endPanel.AnimateTransparency(0, AnimationSeconds.FadeScrim);
        lastStoneGoldLabel.Text = $"+{lastStoneGold:N0}";
        totalBoard.DrawOffset = new(0, 600);
        cart.DrawOffset = new(-900, 0);
        totalBoard.AnimateDrawOffset(default, DropSeconds).With(Ease.BackOut);
        cart.AnimateDrawOffset(default, RollSeconds).With(Ease.CubicOut);
        totalCounter.Show(round.WinAmount, delay: DropSeconds);
        PlaySound(round.WinAmount > 0 ? "win_3" : "");
    }

    /// <summary>
    /// Called when the player clicks the final panel. Closes the game early, but only after the player has had time to read the total.
    /// </summary>
    public void TryClose()
    {
        if (Host.Now >= totalAppearTime + MinTotalShownSeconds)
        {
            Close();
        }
    }

    private void Close() => Node.Get<Popup>().Close();
}
