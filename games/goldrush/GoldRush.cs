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
    private const int AutoPickDelay = 15, ClosesAfter = 7, MostRefusals = 2;
    private const double CountsAfter = 3, NextPick = 6, AutoStays = 2, TotalSeen = 2;
    private const double Flies = 0.4, Turns = 0.6, Returns = 0.18;

    // Its parts, filled in by the look: the stones, the one that is turned over, and the end.
    internal Node stones = null!, glint = null!;
    internal Clock clock = null!;
    internal Miner miner = null!;
    internal CountUp won = null!;
    internal Button showUp = null!;
    internal Node find = null!, rays = null!;
    internal Picture face = null!;
    internal Label factor = null!, worth = null!;
    internal Node end = null!, last = null!, cart = null!, board = null!;
    internal Clock endClock = null!;
    internal Label lastGold = null!;
    internal CountUp total = null!;

    private Routine picking = null!;
    private Node? found;
    private bool isPicking;
    private int refusals, finds;
    private double totalShown;

    protected override void OnEnable()
    {
        Host.Get<IBanners>().KeepAway(UntilDisabled);
        this.Ask(new("XBOX.GET_INFO"));
        picking = UntilDisabled.Run(PickCountdown());
        UntilDisabled.Every(0.9, Glint);
    }

    private Node? AnyClosed
    {
        get
        {
            Node[] closed = [.. stones.Children.Where(static stone => stone.Find("closed")!.Active)];
            return closed.Length > 0 ? closed[Host.Random.Next(closed.Length)] : null;
        }
    }

    private void Glint()
    {
        if (AnyClosed is not { } stone)
        {
            return;
        }

        glint.CanvasPosition = stone.CanvasPosition + new Vector2(-30, 30);
        glint.Animate("glint", 0, 1, 0.6, t => (glint.Alpha, glint.Zoom) = (MathF.Sin(t * MathF.PI), 0.4f + t)).With(Ease.Linear);
    }

    // ---- choosing for who does not

    private IEnumerator<Wait> PickCountdown()
    {
        yield return CountsAfter;
        clock.Node.Active = true;
        clock.Node.Zoom = 0;
        clock.Node.ZoomTo(1, 0.3).With(Ease.BackOut);
        for (int left = AutoPickDelay; left > 0; left--)
        {
            clock.Tell($"Hệ thống tự động chọn thẻ bài ngẫu nhiên : {left} s", left, AutoPickDelay);
            yield return this.SecondsOf(1);
        }

        while (true)
        {
            Pick(AnyClosed, byHand: false);
            for (int left = (int)NextPick; left > 0; left--)
            {
                clock.Tell("Đang tự động chọn bài ....", left, NextPick);
                yield return this.SecondsOf(1);
            }
        }
    }

    private void StopPicking()
    {
        picking.Stop();
        clock.Node.Active = false;
    }

    // ---- what the player does

    public void OnCardTapped(Node stone)
    {
        if (!isPicking)
        {
            StopPicking(); // from now on he chooses himself
            Pick(stone, byHand: true);
        }
    }

    public void Button_ShowUp()
    {
        if (isPicking)
        {
            return;
        }

        isPicking = true;
        StopPicking();
        this.Ask(
            new OutgoingRequest("XBOX.SHOWUP").WriteInt(round.Times).WriteInt(round.Bet).WriteBool(round.Trial),
            answer =>
            {
                round.Won = answer.ReadInt();
                Finish();
            },
            refused: () =>
            {
                picking = UntilDisabled.Run(PickCountdown());
                Refused();
            },
            pressed: showUp);
    }

    private void Pick(Node? stone, bool byHand)
    {
        if (!isPicking && stone != null)
        {
            CloseReveal();
            isPicking = true;
            showUp.Usable = false;
            UntilDisabled.Run(Open(stone, byHand));
        }
    }

    // Another stone can be tried; but who is refused again has no way on and none out.
    private void Refused()
    {
        isPicking = false;
        if (++refusals >= MostRefusals)
        {
            Close();
        }
    }

    // ---- what he finds

    private IEnumerator<Wait> Open(Node stone, bool byHand)
    {
        using Routine untold = this.HoldGold();
        int? answered = null;
        LiftOff(stone);
        yield return this.Ask(
            new OutgoingRequest("XBOX.START").WriteInt(round.Bet).WriteString(GoldRushGame.Key).WriteInt(round.Times).WriteBool(round.Trial),
            answer => answered = answer.ReadInt());
        if (answered is not { } gold)
        {
            PutBack(stone, "closed");
            Refused();
            yield break;
        }

        refusals = 0;
        round.Won += gold;
        bool isOver = gold <= (long)round.Bet * round.Times;
        if (isOver)
        {
            StopPicking();
            UntilDisabled.Run(CloseCountdown());
        }

        stone.Get<Label>("open/gold").Text = $"{gold:N0}";
        yield return UntilDisabled.Run(TurnOver(gold, isOver));
        untold.Stop();
        if (isOver)
        {
            ShowTotal(gold);
            yield break;
        }

        won.Show(round.Won);
        miner.Load();
        isPicking = false;
        if (byHand && AnyClosed != null)
        {
            clock.Tell("Mời bạn chọn tiếp"); // he has all the time he wants
            clock.Node.Active = true;
            clock.Node.ZoomTo(1, 0.2); // he may have been quicker than it
        }

        if (!byHand || AnyClosed == null)
        {
            yield return AutoStays - Turns;
            if (found == stone)
            {
                CloseReveal();
            }
        }

        if (AnyClosed == null)
        {
            Finish();
        }
    }

    /// <summary>It is in his hand before anybody knows what it holds.</summary>
    private void LiftOff(Node stone)
    {
        found = stone;
        stone.Find("closed")!.Active = stone.Find("light")!.Active = false;
        PlaySound("card_start");

        face.Name = "gold-rush/card-closed";
        (factor.Text, worth.Text) = ("", "");
        (find.Active, find.CanvasPosition, find.Scale, find.Rotation, rays.Active, face.Node.Turn) = (true, stone.CanvasPosition, new(GoldRushLook.Small), 0, false, 0);
        find.MoveOnCanvasTo(GoldRushLook.FindPlace, Flies).With(Ease.CubicOut);
        find.ScaleTo(1, Turns).With(Ease.BackOut);
    }

    private IEnumerator<Wait> TurnOver(int gold, bool isOver)
    {
        if (isOver)
        {
            find.MoveOnCanvasTo(GoldRushLook.LastPlace, Flies).With(Ease.CubicOut);
            find.ScaleTo(GoldRushLook.Last, Turns).With(Ease.BackOut);
            find.RotateTo(5, Turns);
        }

        yield return face.Node.TurnTo(90, Turns / 2).With(Ease.QuadIn);

        PlaySound(isOver ? "missed" : $"win_line_{Math.Min(++finds, 5)}");
        face.Name = isOver ? "gold-rush/card-end" : "gold-rush/card-open";
        if (!isOver)
        {
            (factor.Text, worth.Text) = ($"x {round.Times}", $"{gold:N0}");
            (rays.Active, rays.Veil) = (true, 1);
            rays.VeilTo(0, Turns / 2);
        }

        face.Node.Turn = -90;
        yield return face.Node.TurnTo(0, Turns / 2).With(Ease.QuadOut);
    }

    /// <summary>The stone that he has looked at goes back to its place.</summary>
    public void CloseReveal()
    {
        if (!isPicking && found is { } stone)
        {
            PutBack(stone, "open");
        }
    }

    private void PutBack(Node stone, string side)
    {
        found = null;
        stone.Find(side)!.Active = true;
        rays.Active = false;
        find.ScaleTo(GoldRushLook.Small, Returns);
        find.MoveOnCanvasTo(stone.CanvasPosition, Returns).Then(() => find.Active = false);
    }

    // ---- the end

    // Nothing more can be found: all stones are open, or he has had them opened.
    private void Finish()
    {
        isPicking = true;
        StopPicking();
        UntilDisabled.Run(CloseCountdown());
        ShowTotal(null);
    }

    private IEnumerator<Wait> CloseCountdown()
    {
        for (int left = ClosesAfter; left > 0; left--)
        {
            endClock.Tell($"Kết thúc chọn bài Sau : {left} s", left, ClosesAfter);
            yield return this.SecondsOf(1);
        }

        Close();
    }

    private void ShowTotal(int? latest)
    {
        const double Drops = 0.5, Rolls = 0.7;
        totalShown = Host.Now;
        (end.Active, end.Veil, last.Active) = (true, 1, latest != null);
        end.VeilTo(0, Motion.Scrim);
        lastGold.Text = $"+{latest:N0}";
        (board.Lift, cart.Lift) = (new(0, 600), new(-900, 0));
        board.LiftTo(default, Drops).With(Ease.BackOut);
        cart.LiftTo(default, Rolls).With(Ease.CubicOut);
        total.Show(round.Won, delay: Drops);
        PlaySound(round.Won > 0 ? "win_3" : "");
    }

    /// <summary>Who has seen what he has won need not wait.</summary>
    public void Leave()
    {
        if (Host.Now >= totalShown + TotalSeen)
        {
            Close();
        }
    }

    private void Close() => Node.Get<Popup>().Close();
}
