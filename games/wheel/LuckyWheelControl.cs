using System.Numerics;
using Korval.MiniGames;

namespace Korval.Games.Wheel;

/// <summary>A turn of the wheel as the server has drawn it.</summary>
/// <param name="PrizeIndex">Its sector, from 0.</param>
/// <param name="SpinNumber">Counts all turns of the portal.</param>
internal sealed record SpinOutcome(int PrizeIndex, int WinAmount, bool IsJackpot, long SpinNumber)
{
    public static SpinOutcome Read(IncomingMessage reply)
    {
        int prize = reply.ReadByte();
        reply.ReadString(); // the prize in words; the wheel says it better
        return new(prize, reply.ReadInt(), reply.ReadBool(), reply.ReadLong());
    }
}

/// <summary>The window of the lucky wheel.</summary>
internal sealed class LuckyWheelControl : MiniGame
{
    private const int MaxNameLength = 20;

    public readonly TurnRunner<SpinOutcome> turns;

    // Its parts, filled in by the look.
    internal WheelView wheel = null!;
    internal JackpotAnimation jackpot = null!;
    internal Label player = null!, remainingSpinsLabel = null!, number = null!;
    internal Picture avatar = null!, gift = null!;
    internal readonly Node[] packageNodes = new Node[WheelLook.MaxPackages];
    internal Node balance = null!, prizeLayer = null!;
    internal Button spin = null!;

    private SessionData session = null!;
    private DateOnly luckySpinDay;
    private (int Count, int Price)[] packages = [];

    public LuckyWheelControl() => turns = new()
    {
        Request = static () => new("SPIN_LUCKY_WHEEL"),
        Read = SpinOutcome.Read,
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

    protected override void Join()
    {
        (player.UsesMarkup, player.Text) = (false, AppUtil.TruncateText(session.ShownName, MaxNameLength));
        avatar.Name = session.avatarSprite;
        remainingSpinsLabel.Text = session.luckySpins > 0 ? RemainingSpinsText : ""; // none is told by the answer alone
        luckySpinDay = SessionData.GetLuckySpinDay(Host);
        this.SendWithRetry(new("GET_REMAIN_SPIN"), OnRemainSpin);
        this.SendWithRetry(new("ROULETTE.GET_DATA"), OnRouletteData);
    }

    // Each day brings new turns.
    protected override void OnUpdate(double seconds)
    {
        if (SessionData.GetLuckySpinDay(Host) is var today && today != luckySpinDay && !turns.IsBusy)
        {
            luckySpinDay = today;
            RequestRemainingSpins();
        }
    }

    private void OnRemainSpin(IncomingMessage reply)
    {
        (int left, int pot) = (reply.ReadInt(), reply.ReadInt());
        remainSpins = left;
        Host.Get<Jackpots>().Update(Key, 0, pot);
    }

    private void OnRouletteData(IncomingMessage reply)
    {
        packages = [.. reply.ReadList(static package => (package.ReadByte() & 0xFF, package.ReadInt())).Take(WheelLook.MaxPackages)];
        for (int i = 0; i < WheelLook.MaxPackages; i++)
        {
            packageNodes[i].Active = i < packages.Length;
            if (i < packages.Length)
            {
                packageNodes[i].Get<Label>("count").Text = $"{packages[i].Count} LẦN";
                packageNodes[i].Get<Label>("gold").Text = $"{packages[i].Price:N0}";
            }
        }
    }

    public void OpenRechargePanel() => Host.Get<IAppPanels>().showRechargeScene(false);

    // ---- a turn

    public void Spin() => turns.Start();

    private void BeginTurn()
    {
        spin.Usable = false;
        SetGiftPicture("wheel/gift-open");
        wheel.WindUp();
    }

    private IEnumerator<Wait> OnSpinResult(SpinOutcome outcome)
    {
        remainSpins--;
        number.Text = $"#{outcome.SpinNumber}";
        wheel.SetPrizeText(outcome.PrizeIndex, outcome.IsJackpot ? "HŨ" : AppUtil.FormatExactMoney(outcome.WinAmount));
        yield return UntilDisabled.Run(wheel.SpinTo(outcome.PrizeIndex));
        if (outcome.IsJackpot)
        {
            turns.MarkResultShown();
            yield return UntilDisabled.Run(jackpot.Show(outcome.WinAmount, WinBanner.JackpotTitle, wheel));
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

    /// <summary>Out of the gift, larger and larger, and onto the balance.</summary>
    /// <param name="amount">Runs up from 0.</param>
    /// <param name="shouldGrow">False when the player has had his time to read it.</param>
    private IEnumerator<Wait> FlyPrize(int amount, bool shouldGrow)
    {
        const double Grows = 1, Flies = 0.5;
        Vector2 gift = new(949, 254), purse = balance.Box.Centre;
        Node prize = Ui.Text("prize", TextPosition.Centre(gift.X, gift.Y, 300).InParent, "", new TextStyle(34, FontWeight.ExtraBold, Palette.GoldText).WithOutline(8, "#2A0A1C")).With(new CountUp { Seconds = Grows / 2, Format = static gold => $"+{gold:N0}" });
        prizeLayer.Add(prize);
        try
        {
            prize.Get<CountUp>().Show(amount, immediately: !shouldGrow);
            if (shouldGrow)
            {
                PlaySound(amount >= 100_000 ? "win_3" : amount >= 10_000 ? "win_2" : "win_1");
                yield return prize.ZoomTo(2, Grows);
            }

            prize.ZoomTo(0.7f, Flies);
            yield return prize.OffsetTo(new(purse.X - gift.X, gift.Y - purse.Y), Flies).With(Ease.QuadIn);
        }
        finally
        {
            prize.Destroy();
        }
    }

    private void EndTurn(SpinOutcome? outcome)
    {
        spin.Usable = true;
        SetGiftPicture("wheel/gift");
        if (IsActive && outcome == null)
        {
            wheel.CancelSpin();
            RequestRemainingSpins();
        }
    }

    // After a request that has failed he may have more or fewer than he was told.
    private void RequestRemainingSpins()
    {
        if (IsActive && Host.Get<RequestSender>().Socket.IsConnected)
        {
            this.SendAndWait(new("GET_REMAIN_SPIN"), OnRemainSpin, hidesErrors: true);
        }
    }

    // ---- further turns

    public void BuyPackage(int number) => BuySpin(packages[number].Count);

    /// <summary>Asks first; whatever is pressed how often, it is bought once.</summary>
    private void BuySpin(int count)
    {
        bool confirmed = false;
        Host.Get<AppUtil>().ShowConfirm($"Bạn muốn mua thêm <color=red>{count}</color> lượt quay?", () =>
        {
            if (!confirmed)
            {
                confirmed = true;

                // Even if the window has been closed meanwhile: they have been paid.
                this.Send(new OutgoingRequest("BUY_ITEM").WriteAsciiString("WOODEN_WHEEL").WriteByte(count), _ => OnBought(count), onFailed: () =>
                {
                    Host.Get<AppUtil>().RecordLostOrder();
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
