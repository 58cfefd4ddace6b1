/*
 * Runs the lucky wheel window: it asks the server for a spin, shows the prize and sells more
 * spins. MakeNode builds the node tree and fills the control's fields, OnCreated fetches the
 * shared SessionData, and JoinGame requests the spin count and the packages. The hub button starts
 * the TurnRunner, which gets its steps from the constructor: BeginTurn, SpinOutcome.Read,
 * OnSpinResult and EndTurn. The remaining spins are kept in SessionData and changed here through
 * remainSpins, so the number and its label agree. If a turn ends without a result in an active
 * window, the count is requested again.
 */
using System.Numerics;
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Wheel;

/// <summary>The result of a spin, as the server sends it.</summary>
/// <param name="PrizeIndex">The index of the sector with the prize. The first sector is 0.</param>
/// <param name="SpinNumber">The number of this spin. The server counts the spins of all players.</param>
internal sealed record SpinOutcome(int PrizeIndex, int WinAmount, bool IsJackpot, long SpinNumber)
{
    /// <summary>
    /// The reply is read in sequence as byte, string, int, bool and long, so the order of these
    /// calls is the message format. Leaving out the unused string would make ReadInt start inside
    /// the text.
    /// </summary>
    public static SpinOutcome Read(IncomingMessage reply)
    {
        int prize = reply.ReadByte();
        reply.ReadString(); // the prize as text, which the wheel already shows
        // C# evaluates arguments from left to right, so the order of the record's parameters is
        // also the order of reading. Reordering the parameters would misread the reply.
        return new(prize, reply.ReadInt(), reply.ReadBool(), reply.ReadLong());
    }
}

/// <summary>The window of the lucky wheel.</summary>
internal sealed class LuckyWheelControl : MiniGame
{
    private const int MaxNameLength = 20;
    private static readonly SKColor violet = SKColor.Parse("#D9C8FF");

    /// <summary>
    /// MakeNode attaches this runner to the window's node. IsBusy also blocks leaving the window
    /// and delays the request for a new day.
    /// </summary>
    private readonly TurnRunner<SpinOutcome> turns;

    // Parts of the window, assigned in MakeNode.
    private readonly SpinPackageView[] spinPackages = new SpinPackageView[3];
    private Node balance = null!, prizeLayer = null!;
    private Label playerNameLabel = null!, remainingSpinsLabel = null!, spinNumberLabel = null!;
    private Picture avatar = null!, gift = null!;
    private Button spinButton = null!;
    private WheelView wheel = null!;
    private JackpotAnimation jackpotAnimation = null!;

    /// <summary>
    /// Set in OnCreated. remainSpins reads and writes it, so that property can't be used earlier.
    /// </summary>
    private SessionData session = null!;
    /// <summary>
    /// The day for which the spin count was last requested. OnUpdate compares it with the current
    /// day.
    /// </summary>
    private DateOnly remainingSpinsRequestDay;

    /// <summary>
    /// The callbacks are only stored here and use the window's controls when a turn runs, so the
    /// runner can be created before MakeNode assigns those controls.
    /// </summary>
    private LuckyWheelControl() => turns = new()
    {
        CreateRequest = static () => new("SPIN_LUCKY_WHEEL"),
        ReadResult = SpinOutcome.Read,
        BeginTurn = BeginTurn,
        Show = OnSpinResult,
        EndTurn = EndTurn,
    };

    public override string Key => WheelGame.Info.ServerKey;
    public override string CannotLeaveReason => turns.IsBusy ? "Vui lòng chờ vòng quay dừng lại." : "";

    /// <summary>
    /// The setter stores the count in the session first, because RemainingSpinsText reads it back
    /// from there. The label therefore shows the clamped value: with 0 spins left, remainSpins--
    /// stores 0 and not -1.
    /// </summary>
    private int remainSpins
    {
        get => session.luckySpins;
        set
        {
            session.luckySpins = Math.Max(0, value);
            remainingSpinsLabel.Text = RemainingSpinsText;
        }
    }

    private string RemainingSpinsText => $"LƯỢT QUAY: {remainSpins}";

    // ---- creation

    public static Node MakeNode()
    {
        LuckyWheelControl game = new();
        // The AssignTo calls fill the game's fields while this tree is built. A control that is
        // left out here stays null in spite of its null! initialiser. The Select over spinPackages
        // uses only the index of each empty slot and puts the new view into the same slot.
        return GameWindow.MakeNode(game, new()
        {
            Title = "Vòng quay may mắn",
            Box = OnCanvas(253, 90, 1200, 780),
            Picture = "wheel/window",
            Panels = [Guide(), GamePanels.History(WheelGame.Info.ServerKey, hasBets: false)],
            Content =
            [
                Ui.Text("number", TextPosition.Left(34, 62).InParent, "", new(17, FontWeight.SemiBold, violet))
                    .With(new HiddenInSmallWindow())
                    .AssignTo(out game.spinNumberLabel),
                WheelView.MakeNode().AssignTo(out game.wheel),
                HubButton.MakeNode(AroundPointInParent(WheelView.Centre.X, WheelView.Centre.Y, 86), game.Spin, out game.spinButton),
                Ui.Picture("gift", InParent(859, 164, 180, 180), "wheel/gift").AssignTo(out game.gift),
                game.MakePlayerInfo(),
                JackpotLabel.MakeNode(InParent(766, 394, 366, 58), WheelGame.Info.ServerKey, 35, out _),
                Ui.Text("turns", TextPosition.Centre(949, 497, 340).InParent, "", new(21, FontWeight.Bold, Palette.Cream))
                    .AssignTo(out game.remainingSpinsLabel),
                Ui.Text("label", TextPosition.Left(736, 556).InParent, "Mua thêm lượt", new(17, FontWeight.SemiBold, violet)),
                .. game.spinPackages.Select((_, i) => SpinPackageView.MakeNode(i, game.BuySpin).AssignTo(out game.spinPackages[i])),
                new Node("prizes", FillParent).AssignTo(out game.prizeLayer),
                JackpotAnimation.MakeNode().AssignTo(out game.jackpotAnimation),
            ],
        }).With(game.turns);
    }

    /// <summary>
    /// An instance method, because it assigns avatar, playerNameLabel and balance. FlyPrize uses
    /// the balance node as the target of its flight.
    /// </summary>
    private Node MakePlayerInfo() => Ui.Group("player", FillParent,
        Ui.Avatar("avatar", AroundPointInParent(780, 136, 26)).AssignTo(out avatar),
        Ui.Text("name", TextPosition.Left(816, 131, 270).InParent, "", new(19, FontWeight.Bold, Palette.Cream))
            .With(new HiddenInSmallWindow())
            .AssignTo(out playerNameLabel),
        Ui.Coin(AroundPointInParent(827, 149, 11)),
        Ui.Text("balance", TextPosition.Left(844, 157, 240).InParent, "", new(21, FontWeight.ExtraBold, Palette.Gold2))
            .With(new OwnBalanceText())
            .AssignTo(out balance),
        Ui.RoundButton("more gold", AroundPointInParent(1122, 136, 24), "plus", ButtonColour.Jade, OpenRechargePanel));

    /// <summary>
    /// The word HŨ in this text is also what the first sector shows and what OnSpinResult writes
    /// for a jackpot. Change them together, or the guide names a sector that players can't find.
    /// </summary>
    private static GamePanel Guide() => GamePanels.Guide(
        "# Cách chơi",
        "Mỗi ngày bạn có lượt quay miễn phí, dùng được đến hết ngày.",
        "Số lượt quay còn lại của bạn hiện dưới hũ. Bấm QUAY và chờ kim chỉ vào phần thưởng của bạn.",
        "# Phần thưởng",
        "Bạn nhận thưởng ngay khi vòng quay dừng lại. Kim chỉ vào ô HŨ: bạn nhận trọn hũ.",
        "# Mua thêm lượt",
        "Hết lượt quay, bạn có thể mua thêm bằng Gold.");

    // ---- start

    protected override void OnCreated() => session = Host.Get<SessionData>();

    /// <summary>
    /// A spin count already held in the session is shown at once, and OnRemainSpin replaces it when
    /// the reply arrives. The packages stay hidden until OnRouletteData shows them.
    /// </summary>
    protected override void JoinGame()
    {
        // Must be off before the name is set, so that a name with markup in it, such as a colour
        // tag, appears as plain text.
        playerNameLabel.UsesMarkup = false;
        playerNameLabel.Text = AppUtil.TruncateText(session.ShownName, MaxNameLength);
        avatar.Name = session.avatarSprite;
        remainingSpinsLabel.Text = session.luckySpins > 0 ? RemainingSpinsText : ""; // 0 can also mean that the number is not known yet
        // Stored along with the first request, so OnUpdate doesn't request the count again until
        // the day changes.
        remainingSpinsRequestDay = SessionData.GetLuckySpinDay(Host);
        this.SendWithRetry(new("GET_REMAIN_SPIN"), OnRemainSpin);
        this.SendWithRetry(new("ROULETTE.GET_DATA"), OnRouletteData);
    }

    // On a new day, requests the number of remaining spins, because players get new free spins every day.
    protected override void OnUpdate(double seconds)
    {
        DateOnly today = SessionData.GetLuckySpinDay(Host);
        // If the day changes during a spin, the stored day stays old, so the condition becomes
        // true on the first update after the spin. This keeps a new count from arriving between
        // the draw and remainSpins--.
        if (today != remainingSpinsRequestDay && !turns.IsBusy)
        {
            // Set before the request, because OnUpdate runs again before the reply arrives and
            // would otherwise send another request each time.
            remainingSpinsRequestDay = today;
            RequestRemainingSpins();
        }
    }

    /// <summary>
    /// Handles the reply to GET_REMAIN_SPIN when the window opens, on a new day and after a
    /// failure. The count comes before the jackpot in the message.
    /// </summary>
    private void OnRemainSpin(IncomingMessage reply)
    {
        int remaining = reply.ReadInt();
        int jackpot = reply.ReadInt();
        remainSpins = remaining;
        Host.Get<Jackpots>().Update(Key, 0, jackpot);
    }

    private void OnRouletteData(IncomingMessage reply)
    {
        // The mask keeps the count between 0 and 255: a byte that is read as -56 becomes 200.
        List<(int Count, int Price)> packages = reply.ReadList(static package => (package.ReadByte() & 0xFF, package.ReadInt()));
        // Goes through the slots and not the packages, so packages beyond the third are ignored.
        // With two packages, slots 0 and 1 are filled and slot 2 is hidden, which also clears a
        // slot shown earlier.
        for (int i = 0; i < spinPackages.Length; i++)
        {
            if (i < packages.Count)
            {
                spinPackages[i].Show(packages[i].Count, packages[i].Price);
            }
            else
            {
                spinPackages[i].Node.Active = false;
            }
        }
    }

    public void OpenRechargePanel() => Host.Get<IAppPanels>().showRechargeScene(false);

    // ---- a spin

    public void Spin() => turns.Start();

    /// <summary>
    /// The wheel swings back 9 degrees from where it stands, at first from 105 to 114, and waits
    /// there. SpinTo or CancelSpin moves it on.
    /// </summary>
    private void BeginTurn()
    {
        spinButton.Usable = false;
        SetGiftPicture("wheel/gift-open");
        wheel.SwingBack();
    }

    /// <summary>
    /// Runs in steps, each waiting for the one before: the wheel stops, a jackpot gets its
    /// animation, and then the prize flies to the balance.
    /// </summary>
    private IEnumerator<Wait> OnSpinResult(SpinOutcome outcome)
    {
        // Counted down here and not in BeginTurn, so a turn without a result takes no spin off the
        // screen.
        remainSpins--;
        spinNumberLabel.Text = $"#{outcome.SpinNumber}";
        // Set before the wheel turns, so the sector already shows the amount won when it reaches
        // the pointer. An index without a sector changes no text.
        wheel.SetPrizeText(outcome.PrizeIndex, outcome.IsJackpot ? "HŨ" : AppUtil.FormatExactMoney(outcome.WinAmount));
        yield return UntilDisabled.Run(wheel.SpinTo(outcome.PrizeIndex));
        if (outcome.IsJackpot)
        {
            turns.MarkResultShown();
            yield return UntilDisabled.Run(jackpotAnimation.Show(outcome.WinAmount, WinBanner.JackpotTitle, wheel));
        }

        yield return UntilDisabled.Run(FlyPrize(outcome.WinAmount, shouldGrow: !outcome.IsJackpot));
    }

    /// <summary>
    /// Does nothing if the picture is already shown, so the small zoom plays only on a real change.
    /// </summary>
    private void SetGiftPicture(string pictureName)
    {
        if (gift.Name != pictureName)
        {
            gift.Name = pictureName;
            gift.Node.ZoomFrom(0.85f, 0.25);
        }
    }

    /// <summary>Shows the prize at the gift and lets it fly to the player's balance.</summary>
    /// <param name="amount">The Gold won.</param>
    /// <param name="shouldGrow">
    /// True if the amount first counts up and grows. False after the jackpot animation, which has already shown it.
    /// </param>
    private IEnumerator<Wait> FlyPrize(int amount, bool shouldGrow)
    {
        const double GrowSeconds = 1, FlySeconds = 0.5;
        // The two centres can be subtracted because the gift, the player group and the prize layer
        // are all placed in the same parent, and the last two fill it.
        Vector2 giftCentre = gift.Node.Box.Centre;
        Vector2 balanceCentre = balance.Box.Centre;
        TextStyle style = new TextStyle(34, FontWeight.ExtraBold, Palette.GoldText).WithOutline(8, "#2A0A1C");
        Node prize = Ui.Text("prize", TextPosition.Centre(giftCentre.X, giftCentre.Y, 300).InParent, "", style)
            .With(new CountUp { Seconds = GrowSeconds / 2, FormatAmount = static gold => $"+{gold:N0}" });
        prizeLayer.Add(prize);
        try
        {
            // After a jackpot the full amount appears at once. Otherwise it counts up in half a
            // second, while the prize keeps growing for a full second.
            prize.Get<CountUp>().Show(amount, immediately: !shouldGrow);
            if (shouldGrow)
            {
                // The first matching case wins, so the limits must go from high to low: 100,000
                // plays win_3, 99,999 plays win_2 and 9,999 plays win_1.
                PlaySound(amount switch
                {
                    >= 100_000 => "win_3",
                    >= 10_000 => "win_2",
                    _ => "win_1",
                });
                yield return prize.ZoomTo(2, GrowSeconds);
            }

            // Not awaited, so the prize shrinks during the flight, which takes the same time.
            prize.ZoomTo(0.7f, FlySeconds);
            // Box coordinates grow downwards, but the offset counts upwards, so Y is subtracted
            // the other way round. A balance 97 units above the gift gives +97.
            Vector2 distance = new(balanceCentre.X - giftCentre.X, giftCentre.Y - balanceCentre.Y);
            yield return prize.AnimateDrawOffset(distance, FlySeconds).With(Ease.QuadIn);
        }
        finally
        {
            // In a finally block, so the prize is also removed when the iterator is disposed in
            // the middle of the flight.
            prize.Destroy();
        }
    }

    /// <summary>
    /// A null outcome means that the turn brought no result. The wheel is turned back only in an
    /// active window, because WheelView.OnDisable has already put a closed one at its stop angle.
    /// </summary>
    private void EndTurn(SpinOutcome? outcome)
    {
        spinButton.Usable = true;
        SetGiftPicture("wheel/gift");
        if (IsActive && outcome == null)
        {
            wheel.CancelSpin();
            RequestRemainingSpins();
        }
    }

    // Called on a new day and after a failed request, because the number of remaining spins on screen may be wrong.
    private void RequestRemainingSpins()
    {
        // The check for IsActive matters for BuySpin, whose failure callback can run after the
        // window has closed.
        if (IsActive && Host.Get<RequestSender>().Socket.IsConnected)
        {
            this.SendAndWait(new("GET_REMAIN_SPIN"), OnRemainSpin, hidesErrors: true);
        }
    }

    // ---- buying spins

    /// <summary>Buys spins after the player has confirmed. Confirming twice, as with a double click, buys them once.</summary>
    private void BuySpin(int count)
    {
        // Each call has its own flag, captured by the dialog's callback, so a later purchase from
        // a new dialog is not blocked.
        bool wasConfirmed = false;
        Host.Get<AppUtil>().ShowConfirm($"Bạn muốn mua thêm <color=red>{count}</color> lượt quay?", () =>
        {
            if (!wasConfirmed)
            {
                // Set before sending, so a second confirmation is ignored even while the first
                // request is still waiting for its reply.
                wasConfirmed = true;

                // The reply is handled even if the window has been closed, because the player has paid for the spins.
                this.Send(
                    new OutgoingRequest("BUY_ITEM").WriteAsciiString("WOODEN_WHEEL").WriteByte(count),
                    _ => OnBought(count),
                    onFailed: () =>
                    {
                        // A failed request doesn't tell whether the server carried out the order.
                        // The order is therefore recorded as unconfirmed, and the count is
                        // requested instead of being changed here.
                        Host.Get<AppUtil>().RecordUnconfirmedOrder();
                        RequestRemainingSpins();
                    });
            }
        });
    }

    private void OnBought(int count)
    {
        // Adds the spins to the session's current count, which may have changed since the request
        // was sent: 2 left and 5 bought give 7.
        remainSpins += count;
        Host.Get<AppUtil>().ShowSuccess($"Giao dịch thành công, bạn có thêm {count} lượt quay may mắn");
    }
}
