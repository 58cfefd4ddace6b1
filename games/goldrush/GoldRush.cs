using System.Numerics;
using Korval.MiniGames;
using Korval.Reels;

namespace Korval.Games.GoldRush;

/// <summary>
/// The player turns over stones, and each pays. He goes on as long as a stone holds more than his stake times what the
/// spin has won. Who does not choose in time has them turned for him, one after the other.
/// </summary>
internal sealed class GoldRush(BonusRound round) : Component
{
    private const int SecondsToAutoPick = 15, SecondsToClose = 7, MaxRefusals = 2;
    private const double SecondsToCountdown = 3, SecondsToNextPick = 6, AutoPickShownSeconds = 2, MinTotalShownSeconds = 2;
    private const double FlySeconds = 0.4, TurnOverSeconds = 0.6, ReturnSeconds = 0.18;

    // Its parts, filled in by the look: the stones, the one that is turned over, and the end.
    internal Node stones = null!, glint = null!;
    internal CountdownClock clock = null!;
    internal Miner miner = null!;
    internal CountUp winAmountCounter = null!;
    internal Button revealAllButton = null!;
    internal Node largeStone = null!, rays = null!;
    internal Picture stonePicture = null!;
    internal Label multiplierLabel = null!, amount = null!;
    internal Node end = null!, last = null!, cart = null!, totalBoard = null!;
    internal CountdownClock endClock = null!;
    internal Label lastGoldLabel = null!;
    internal CountUp totalCounter = null!;

    private Routine autoPickRoutine = null!;
    private Node? pickedStone;
    private bool isPicking;
    private int refusalCount, findCount;
    private double totalAppearTime;

    protected override void OnEnable()
    {
        Host.Get<IBanners>().Suppress(UntilDisabled);
        this.SendAndWait(new("XBOX.GET_INFO"));
        autoPickRoutine = UntilDisabled.Run(PickCountdown());
        UntilDisabled.Every(0.9, ShowGlint);
    }

    private Node? RandomClosedStone
    {
        get
        {
            Node[] closed = [.. stones.Children.Where(static stone => stone.Find("closed")!.Active)];
            return closed.Length > 0 ? closed[Host.Random.Next(closed.Length)] : null;
        }
    }

    private void ShowGlint()
    {
        if (RandomClosedStone is not { } stone)
        {
            return;
        }

        glint.CanvasPosition = stone.CanvasPosition + new Vector2(-30, 30);
        glint.Animate("glint", 0, 1, 0.6, t => (glint.Alpha, glint.Zoom) = (MathF.Sin(t * MathF.PI), 0.4f + t)).With(Ease.Linear);
    }

    // ---- choosing for who does not

    private IEnumerator<Wait> PickCountdown()
    {
        yield return SecondsToCountdown;
        clock.Node.Active = true;
        clock.Node.Zoom = 0;
        clock.Node.ZoomTo(1, 0.3).With(Ease.BackOut);
        for (int left = SecondsToAutoPick; left > 0; left--)
        {
            clock.ShowCountdown($"Hệ thống tự động chọn thẻ bài ngẫu nhiên : {left} s", left, SecondsToAutoPick);
            yield return this.WaitVisibleSeconds(1);
        }

        while (true)
        {
            PickStone(RandomClosedStone, byPlayer: false);
            for (int left = (int)SecondsToNextPick; left > 0; left--)
            {
                clock.ShowCountdown("Đang tự động chọn bài ....", left, SecondsToNextPick);
                yield return this.WaitVisibleSeconds(1);
            }
        }
    }

    private void StopAutoPick()
    {
        autoPickRoutine.Stop();
        clock.Node.Active = false;
    }

    // ---- what the player does

    public void OnCardTapped(Node stone)
    {
        if (!isPicking)
        {
            StopAutoPick(); // from now on he chooses himself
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
            new OutgoingRequest("XBOX.SHOWUP").WriteInt(round.BonusCount).WriteInt(round.Bet).WriteBool(round.IsTrial),
            answer =>
            {
                round.WinAmount = answer.ReadInt();
                FinishGame();
            },
            onRefused: () =>
            {
                autoPickRoutine = UntilDisabled.Run(PickCountdown());
                OnRefused();
            },
            pressed: revealAllButton);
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

    // Another stone can be tried; but who is refused again has no way on and none out.
    private void OnRefused()
    {
        isPicking = false;
        if (++refusalCount >= MaxRefusals)
        {
            Close();
        }
    }

    // ---- what he finds

    private IEnumerator<Wait> OpenStone(Node stone, bool byPlayer)
    {
        using Routine untold = this.DelayBalance();
        int? answered = null;
        LiftStone(stone);
        yield return this.SendAndWait(
            new OutgoingRequest("XBOX.START").WriteInt(round.Bet).WriteString(GoldRushGame.Key).WriteInt(round.BonusCount).WriteBool(round.IsTrial),
            answer => answered = answer.ReadInt());
        if (answered is not { } gold)
        {
            PutStoneBack(stone, "closed");
            OnRefused();
            yield break;
        }

        refusalCount = 0;
        round.WinAmount += gold;
        bool isOver = gold <= (long)round.Bet * round.BonusCount;
        if (isOver)
        {
            StopAutoPick();
            UntilDisabled.Run(CloseCountdown());
        }

        stone.Get<Label>("open/gold").Text = $"{gold:N0}";
        yield return UntilDisabled.Run(FlipStone(gold, isOver));
        untold.Stop();
        if (isOver)
        {
            ShowTotal(gold);
            yield break;
        }

        winAmountCounter.Show(round.WinAmount);
        miner.AddNugget();
        isPicking = false;
        if (byPlayer && RandomClosedStone != null)
        {
            clock.ShowText("Mời bạn chọn tiếp"); // he has all the time he wants
            clock.Node.Active = true;
            clock.Node.ZoomTo(1, 0.2); // he may have been quicker than it
        }

        if (!byPlayer || RandomClosedStone == null)
        {
            yield return AutoPickShownSeconds - TurnOverSeconds;
            if (pickedStone == stone)
            {
                CloseReveal();
            }
        }

        if (RandomClosedStone == null)
        {
            FinishGame();
        }
    }

    /// <summary>It is in his hand before anybody knows what it holds.</summary>
    private void LiftStone(Node stone)
    {
        pickedStone = stone;
        stone.Find("closed")!.Active = stone.Find("light")!.Active = false;
        PlaySound("card_start");

        stonePicture.Name = "gold-rush/card-closed";
        (multiplierLabel.Text, amount.Text) = ("", "");
        (largeStone.Active, largeStone.CanvasPosition, largeStone.Scale, largeStone.Rotation, rays.Active, stonePicture.Node.FlipAngle) = (true, stone.CanvasPosition, new(GoldRushLook.SmallStoneScale), 0, false, 0);
        largeStone.MoveOnCanvasTo(GoldRushLook.RevealPosition, FlySeconds).With(Ease.CubicOut);
        largeStone.ScaleTo(1, TurnOverSeconds).With(Ease.BackOut);
    }

    private IEnumerator<Wait> FlipStone(int gold, bool isOver)
    {
        if (isOver)
        {
            largeStone.MoveOnCanvasTo(GoldRushLook.LastStonePosition, FlySeconds).With(Ease.CubicOut);
            largeStone.ScaleTo(GoldRushLook.LastStoneScale, TurnOverSeconds).With(Ease.BackOut);
            largeStone.RotateTo(5, TurnOverSeconds);
        }

        yield return stonePicture.Node.FlipTo(90, TurnOverSeconds / 2).With(Ease.QuadIn);

        PlaySound(isOver ? "missed" : $"win_line_{Math.Min(++findCount, 5)}");
        stonePicture.Name = isOver ? "gold-rush/card-end" : "gold-rush/card-open";
        if (!isOver)
        {
            (multiplierLabel.Text, amount.Text) = ($"x {round.BonusCount}", $"{gold:N0}");
            (rays.Active, rays.Transparency) = (true, 1);
            rays.TransparencyTo(0, TurnOverSeconds / 2);
        }

        stonePicture.Node.FlipAngle = -90;
        yield return stonePicture.Node.FlipTo(0, TurnOverSeconds / 2).With(Ease.QuadOut);
    }

    /// <summary>The stone that he has looked at goes back to its place.</summary>
    public void CloseReveal()
    {
        if (!isPicking && pickedStone is { } stone)
        {
            PutStoneBack(stone, "open");
        }
    }

    private void PutStoneBack(Node stone, string side)
    {
        pickedStone = null;
        stone.Find(side)!.Active = true;
        rays.Active = false;
        largeStone.ScaleTo(GoldRushLook.SmallStoneScale, ReturnSeconds);
        largeStone.MoveOnCanvasTo(stone.CanvasPosition, ReturnSeconds).Then(() => largeStone.Active = false);
    }

    // ---- the end

    // Nothing more can be found: all stones are open, or he has had them opened.
    private void FinishGame()
    {
        isPicking = true;
        StopAutoPick();
        UntilDisabled.Run(CloseCountdown());
        ShowTotal(null);
    }

    private IEnumerator<Wait> CloseCountdown()
    {
        for (int left = SecondsToClose; left > 0; left--)
        {
            endClock.ShowCountdown($"Kết thúc chọn bài Sau : {left} s", left, SecondsToClose);
            yield return this.WaitVisibleSeconds(1);
        }

        Close();
    }

    private void ShowTotal(int? lastStoneGold)
    {
        const double Drops = 0.5, Rolls = 0.7;
        totalAppearTime = Host.Now;
        (end.Active, end.Transparency, last.Active) = (true, 1, lastStoneGold != null);
        end.TransparencyTo(0, AnimationSeconds.Scrim);
        lastGoldLabel.Text = $"+{lastStoneGold:N0}";
        (totalBoard.DrawOffset, cart.DrawOffset) = (new(0, 600), new(-900, 0));
        totalBoard.OffsetTo(default, Drops).With(Ease.BackOut);
        cart.OffsetTo(default, Rolls).With(Ease.CubicOut);
        totalCounter.Show(round.WinAmount, delay: Drops);
        PlaySound(round.WinAmount > 0 ? "win_3" : "");
    }

    /// <summary>Who has seen what he has won need not wait.</summary>
    public void TryClose()
    {
        if (Host.Now >= totalAppearTime + MinTotalShownSeconds)
        {
            Close();
        }
    }

    private void Close() => Node.Get<Popup>().Close();
}
