using System.Numerics;
using Korval.MiniGames;

namespace Korval.Games.Wheel;

/// <summary>The result of a spin, as the server sends it.</summary>
/// <param name="PrizeIndex">The index of the sector with the prize. The first sector is 0.</param>
/// <param name="SpinNumber">The number of this spin. The server counts the spins of all players.</param>
internal sealed record SpinOutcome(int PrizeIndex, int WinAmount, bool IsJackpot, long SpinNumber)
{
    public static SpinOutcome Read(IncomingMessage reply)
    {
        int prize = reply.ReadByte();
        reply.ReadString(); // the prize as text, which the wheel already shows
        return new(prize, reply.ReadInt(), reply.ReadBool(), reply.ReadLong());
    }
}

/// <summary>The window of the lucky wheel.</summary>
internal sealed class LuckyWheelControl : MiniGame
{
    private const int MaxNameLength = 20;

    public readonly TurnRunner<SpinOutcome> turns;

    // Parts of the window, assigned in WheelLook.
    internal WheelView wheel = null!;
    internal JackpotAnimation jackpotAnimation = null!;
    internal Label playerNameLabel = null!, remainingSpinsLabel = null!, spinNumberLabel = null!;
    internal Picture avatar = null!, gift = null!;
    internal readonly Node[] spinPackageNodes = new Node[WheelLook.MaxSpinPackages];
    internal Node balance = null!, prizeLayer = null!;
    internal Button spinButton = null!;

    private SessionData session = null!;
    private DateOnly remainingSpinsRequestDay;
    private (int Count, int Price)[] spinPackages = [];

    public LuckyWheelControl() => turns = new()
    {
        CreateRequest = static () => new("SPIN_LUCKY_WHEEL"),
        ReadResult = SpinOutcome.Read,
        BeginTurn = BeginTurn,
        Show = OnSpinResult,
        EndTurn = EndTurn,
    };

    public override string Key => WheelGame.Info.ServerKey;
    public override string CannotLeaveReason => turns.IsBusy ? "Vui lòng chờ vòng quay dừng lại." : "";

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

    protected override void OnCreated() => session = Host.Get<SessionData>();

    protected override void JoinGame()
    {
        playerNameLabel.UsesMarkup = false;
        playerNameLabel.Text = AppUtil.TruncateText(session.ShownName, MaxNameLength);
        avatar.Name = session.avatarSprite;
        remainingSpinsLabel.Text = session.luckySpins > 0 ? RemainingSpinsText : ""; // 0 can also mean that the number is not known yet
        remainingSpinsRequestDay = SessionData.GetLuckySpinDay(Host);
        this.SendWithRetry(new("GET_REMAIN_SPIN"), OnRemainSpin);
        this.SendWithRetry(new("ROULETTE.GET_DATA"), OnRouletteData);
    }

    // On a new day, requests the number of remaining spins, because players get new free spins every day.
    protected override void OnUpdate(double seconds)
    {
        DateOnly today = SessionData.GetLuckySpinDay(Host);
        if (today != remainingSpinsRequestDay && !turns.IsBusy)
        {
            remainingSpinsRequestDay = today;
            RequestRemainingSpins();
        }
    }

    private void OnRemainSpin(IncomingMessage reply)
    {
        int remaining = reply.ReadInt();
        int jackpot = reply.ReadInt();
        remainSpins = remaining;
        Host.Get<Jackpots>().Update(Key, 0, jackpot);
    }

    private void OnRouletteData(IncomingMessage reply)
    {
        List<(int Count, int Price)> packages = reply.ReadList(static package => (package.ReadByte() & 0xFF, package.ReadInt()));
        spinPackages = [.. packages.Take(WheelLook.MaxSpinPackages)];
        for (int i = 0; i < WheelLook.MaxSpinPackages; i++)
        {
            spinPackageNodes[i].Active = i < spinPackages.Length;
            if (i < spinPackages.Length)
            {
                spinPackageNodes[i].Get<Label>("count").Text = $"{spinPackages[i].Count} LẦN";
                spinPackageNodes[i].Get<Label>("gold").Text = $"{spinPackages[i].Price:N0}";
            }
        }
    }

    public void OpenRechargePanel() => Host.Get<IAppPanels>().showRechargeScene(false);

    // ---- a spin

    public void Spin() => turns.Start();

    private void BeginTurn()
    {
        spinButton.Usable = false;
        SetGiftPicture("wheel/gift-open");
        wheel.SwingBack();
    }

    private IEnumerator<Wait> OnSpinResult(SpinOutcome outcome)
    {
        remainSpins--;
        spinNumberLabel.Text = $"#{outcome.SpinNumber}";
        wheel.SetPrizeText(outcome.PrizeIndex, outcome.IsJackpot ? "HŨ" : AppUtil.FormatExactMoney(outcome.WinAmount));
        yield return UntilDisabled.Run(wheel.SpinTo(outcome.PrizeIndex));
        if (outcome.IsJackpot)
        {
            turns.MarkResultShown();
            yield return UntilDisabled.Run(jackpotAnimation.Show(outcome.WinAmount, WinBanner.JackpotTitle, wheel));
        }

        yield return UntilDisabled.Run(FlyPrize(outcome.WinAmount, shouldGrow: !outcome.IsJackpot));
    }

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
        Vector2 giftCentre = new(949, 254);
        Vector2 balanceCentre = balance.Box.Centre;
        TextStyle style = new TextStyle(34, FontWeight.ExtraBold, Palette.GoldText).WithOutline(8, "#2A0A1C");
        Node prize = Ui.Text("prize", TextPosition.Centre(giftCentre.X, giftCentre.Y, 300).InParent, "", style)
            .With(new CountUp { Seconds = GrowSeconds / 2, FormatAmount = static gold => $"+{gold:N0}" });
        prizeLayer.Add(prize);
        try
        {
            prize.Get<CountUp>().Show(amount, immediately: !shouldGrow);
            if (shouldGrow)
            {
                PlaySound(amount switch
                {
                    >= 100_000 => "win_3",
                    >= 10_000 => "win_2",
                    _ => "win_1",
                });
                yield return prize.ZoomTo(2, GrowSeconds);
            }

            prize.ZoomTo(0.7f, FlySeconds);
            Vector2 distance = new(balanceCentre.X - giftCentre.X, giftCentre.Y - balanceCentre.Y);
            yield return prize.AnimateDrawOffset(distance, FlySeconds).With(Ease.QuadIn);
        }
        finally
        {
            prize.Destroy();
        }
    }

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
        if (IsActive && Host.Get<RequestSender>().Socket.IsConnected)
        {
            this.SendAndWait(new("GET_REMAIN_SPIN"), OnRemainSpin, hidesErrors: true);
        }
    }

    // ---- buying spins

    public void BuySpinPackage(int packageIndex) => BuySpin(spinPackages[packageIndex].Count);

    /// <summary>Buys spins after the player has confirmed. Confirming twice, as with a double click, buys them once.</summary>
    private void BuySpin(int count)
    {
        bool wasConfirmed = false;
        Host.Get<AppUtil>().ShowConfirm($"Bạn muốn mua thêm <color=red>{count}</color> lượt quay?", () =>
        {
            if (!wasConfirmed)
            {
                wasConfirmed = true;

                // The reply is handled even if the window has been closed, because the player has paid for the spins.
                this.Send(
                    new OutgoingRequest("BUY_ITEM").WriteAsciiString("WOODEN_WHEEL").WriteByte(count),
                    _ => OnBought(count),
                    onFailed: () =>
                    {
                        Host.Get<AppUtil>().RecordUnconfirmedOrder();
                        RequestRemainingSpins();
                    });
            }
        });
    }

    private void OnBought(int count)
    {
        remainSpins += count;
        Host.Get<AppUtil>().ShowSuccess($"Giao dịch thành công, bạn có thêm {count} lượt quay may mắn");
    }
}
