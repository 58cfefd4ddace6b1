using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.RedBlack;

/// <summary>
/// The bonus game Đỏ Đen ("red or black"). The player opens one egg after another: red eggs pay, and a black egg ends the
/// game. If the player does not select the first egg in time, all eggs are opened automatically.
/// </summary>
internal sealed class BlackRedMiniGame : Component
{
    private const float Width = 1100, Height = 620;
    private const int AutoOpenSeconds = 15, MaxRefusals = 2;

    private readonly BonusRound round;
    private readonly EggShelf eggs;
    private readonly AnimationTime animationTime = new();

    // Parts of the window, assigned in MakeNode.
    private Button openAllButton = null!;
    private Node firstEggPanel = null!, nextEggHint = null!, winAmount = null!, inputBlocker = null!;
    private Label secondsLabel = null!, autoOpenHint = null!;
    private CountUp winAmountCounter = null!;
    private EggResultRow eggResults = null!;
    private TotalPanel totalPanel = null!;

    private Routine countdownRoutine = null!;
    private bool isFirstEgg = true;

    /// <summary>Whether the player has not selected the first egg in time.</summary>
    private bool isTimeUp;
    private int selectedEgg, refusalCount;

    private BlackRedMiniGame(BonusRound round)
    {
        this.round = round;
        eggs = new(SelectEgg);
    }

    /// <summary>Whether an egg is being opened or the total is shown. Meanwhile the player can only skip the animation.</summary>
    private bool IsBusy
    {
        get;
        set
        {
            field = value;
            inputBlocker.Active = value;
            nextEggHint.Active = !value && !isFirstEgg;
        }
    }

    // ---- creation

    public static Node MakeNode(BonusRound round)
    {
        BlackRedMiniGame game = new(round);
        Node window = new("window", OnCanvas(303, 176, Width, Height),
        [
            new DrawingView(new Surface(Palette.Night, 34) { Shadow = (20, 22, 0.7f) }),
            new Picture("eggs-red-black/panel"),
            new InputBlocker(),
            MakeLegendEntry("red", 34, pivotX: 0, "Lửa đỏ: có thưởng, mở tiếp"),
            MakeLegendEntry("black", Width - 34, pivotX: 1, "Khói đen: hết lượt mở"),
            .. game.eggs.Nodes,
            game.MakeFirstEggPanel(),
            Ui.Text("next", Centre(573, 76, 330).InParent, "Chọn tiếp một quả trứng", new(24, FontWeight.ExtraBold, Palette.GoldText))
                .Hidden()
                .AssignTo(out game.nextEggHint),
            EggResultRow.MakeNode(out game.eggResults),
            Ui.Surface("line", InParent(737, 480, 2, 88), new Surface(Palette.GoldLeaf.Fade(0.5f), 1)),
            Ui.Text("stake", Centre(898, 494).InParent, $"Cược {round.Bet:N0} x {round.BonusSize}",
                new(18, FontWeight.SemiBold, Palette.Rose)),
            new Node("won", InParent(748, 507, 300, 60), new StackLayout { Gap = 10, Align = 0.5f },
                Ui.Coin(InParent(0, 0, 52, 52)),
                new Node("gold", InParent(0, 0, 0, 0),
                    new Label("0", new(46, FontWeight.ExtraBold, Palette.GoldText)) { AutoSize = true, MaxWidth = 230 },
                    new CountUp { Seconds = 0.5 }.AssignTo(out game.winAmountCounter))).AssignTo(out game.winAmount),
            TotalPanel.MakeNode(round.IsTrial).AssignTo(out game.totalPanel),
            game.eggs.PrizeText,
            Ui.TitlePlaque("Đỏ Đen", Width, 32, -36),
        ]);
        InputBlocker blocker = new() { Clicked = game.animationTime.TrySkip };
        return Ui.Dialog(RedBlackGame.Key, window)
            .With(new Node("curtain", FillParent, blocker).Hidden().AssignTo(out game.inputBlocker), game);
    }

    /// <summary>Creates an entry of the legend. It is as wide as its text and starts at the left or right edge of the window.</summary>
    private static Node MakeLegendEntry(string colour, float x, float pivotX, string text)
    {
        Node entry = new(colour) { Pivot = new(pivotX, 1), Box = InParent(x, 44, 0, 46) };
        return entry.With(
            new DrawingView(new Surface(Palette.SunkenArea, 23) { IsSunken = true }),
            new StackLayout { AutoSize = true, Gap = 6 },
            Ui.Picture("mark", InParent(0, 0, 54, 54), "eggs-red-black/mark-" + colour),
            new Node("text", InParent(0, 0, 0, 0), new Label(text, new(21, FontWeight.Bold, Palette.Cream)) { AutoSize = true }),
            new Node("end", InParent(0, 0, 16, 0)));
    }

    /// <summary>Creates the instructions that are visible until the first egg is opened, with a button that opens all eggs at once.</summary>
    private Node MakeFirstEggPanel()
    {
        TextStyle secondsStyle = new(42, FontWeight.ExtraBold, SKColors.White) { OutlineWidth = 6, OutlineColour = Palette.Jade4 };
        return Ui.Group("first", FillParent,
            Ui.Picture("clock", AroundPointInParent(98, 523, 56), "eggs-red-black/badge-countdown", null,
                Ui.Text("seconds", Centre(56, 74).InParent, "", secondsStyle).AssignTo(out secondsLabel)),
            Ui.Text("choose", Left(172, 517).InParent, "Chọn một quả trứng", new(26, FontWeight.ExtraBold, Palette.GoldText)),
            Ui.Text("itself", Left(172, 551).InParent, "", new(18, FontWeight.SemiBold, Palette.Rose)).AssignTo(out autoOpenHint),
            Ui.Button("all", InParent(520, 494, 196, 62), "Nhận ngay", ButtonColour.Blue, Button_ShowUp).AssignTo(out openAllButton))
            .AssignTo(out firstEggPanel);
    }

    protected override void OnEnable()
    {
        Host.Get<IBanners>().Suppress(UntilDisabled);
        countdownRoutine = UntilDisabled.Run(AutoCountdown());
        UntilDisabled.Every(3, ShakeRandomEgg);
    }

    private IEnumerator<Wait> AutoCountdown()
    {
        for (int remainingSeconds = AutoOpenSeconds; remainingSeconds > 0; remainingSeconds--)
        {
            secondsLabel.Text = $"{remainingSeconds}";
            autoOpenHint.Text = $"Hệ thống sẽ tự động mở sau {remainingSeconds} giây";
            yield return this.WaitForVisibleSeconds(1);
        }

        isTimeUp = true;
    }

    protected override void OnUpdate(double seconds)
    {
        if (!Host.Panes.IsVisible(Node))
        {
            return; // the game waits while the player cannot see it
        }

        animationTime.Advance(seconds);
        if (isTimeUp)
        {
            int otherEgg = (selectedEgg + 1 + Host.Random.Next(eggs.EggCount - 1)) % eggs.EggCount;
            SelectEgg(otherEgg);
        }
    }

    private void ShakeRandomEgg()
    {
        if (!IsBusy)
        {
            eggs.Shake(Host.Random.Next(eggs.EggCount), 7, 0, 0.6);
        }
    }

    // ---- player actions

    private void SelectEgg(int egg)
    {
        if (!IsBusy)
        {
            countdownRoutine.Stop(); // the player has selected an egg in time, even if the reply takes long
            IsBusy = true;
            selectedEgg = egg;
            UntilDisabled.Run(OpenEgg(egg));
        }
    }

    public void Button_ShowUp()
    {
        if (IsBusy)
        {
            return;
        }

        IsBusy = true;
        countdownRoutine.Stop();
        this.SendAndWait(
            new OutgoingRequest("REDBLACK.SHOWUP").WriteInt(round.BonusSize).WriteInt(round.Bet).WriteBool(round.IsTrial),
            reply =>
            {
                round.WinAmount = reply.ReadInt();
                UntilDisabled.Run(ShowTotal());
            },
            OnRefused,
            openAllButton);
    }

    // The player has already seen the error message and can try another egg. After a second refusal in a row the game closes,
    // because the player has no other way to leave it.
    private void OnRefused()
    {
        refusalCount++;
        if (refusalCount >= MaxRefusals)
        {
            Close();
            return;
        }

        eggs.DarkenOtherNiches(null);
        IsBusy = false;
        if (isFirstEgg || isTimeUp)
        {
            isTimeUp = false;
            countdownRoutine = UntilDisabled.Run(AutoCountdown());
        }
    }

    // ---- an opened egg

    private IEnumerator<Wait> OpenEgg(int egg)
    {
        // These times count from the start of the animation.
        const double BreakDelaySeconds = 0.5, ShowTotalDelaySeconds = 2, RestoreDelaySeconds = 1.5, NextEggDelaySeconds = 2.5;
        eggs.DarkenOtherNiches(egg);
        using Routine balanceDelayRoutine = this.DelayBalance();
        RedBlackResult? result = null;
        yield return this.SendAndWait(
            new OutgoingRequest("REDBLACK.START")
                .WriteInt(round.Bet).WriteString(RedBlackGame.Key).WriteInt(round.BonusSize).WriteBool(round.IsTrial).WriteBool(isFirstEgg),
            reply => result = RedBlackResult.Read(reply));
        if (result == null)
        {
            OnRefused();
            yield break;
        }

        animationTime.Begin();
        isFirstEgg = false;
        refusalCount = 0;
        round.WinAmount += result.WinAmount;
        eggs.Shake(egg, 4, 15, 0.4);
        yield return animationTime.WaitUntil(BreakDelaySeconds);

        eggResults.Add(result);
        PlaySound(result.IsBlack ? "missed" : $"win_line_{Math.Min(eggResults.Count, 5)}");
        firstEggPanel.Active = false;
        eggResults.Node.Active = true;
        eggs.Break(egg, result);
        balanceDelayRoutine.Stop();
        if (result.IsBlack)
        {
            yield return animationTime.WaitUntil(ShowTotalDelaySeconds);
            yield return UntilDisabled.Run(ShowTotal());
            yield break;
        }

        yield return animationTime.WaitUntil(RestoreDelaySeconds);
        eggs.Restore(egg, winAmount.CanvasPosition, onPrizeArrived: () =>
        {
            PlaySound("bet");
            winAmountCounter.Show(round.WinAmount);
        });
        yield return animationTime.WaitUntil(NextEggDelaySeconds);
        IsBusy = false;
    }

    private IEnumerator<Wait> ShowTotal()
    {
        const double TotalShownSeconds = 5;
        yield return Wait.Until(() => Host.Panes.IsVisible(Node));
        animationTime.Begin();
        PlaySound(round.WinAmount > 0 ? "win_2" : "");
        firstEggPanel.Active = false;
        totalPanel.Show(round.WinAmount);
        eggResults.MakeRoomForTotal();
        yield return animationTime.WaitUntil(TotalShownSeconds);
        Close();
    }

    private void Close() => Node.Get<Popup>().Close();
}
