using System.Numerics;
using Korval.MiniGames;

namespace Korval.Games.Wheel;

/// <summary>A turn of the wheel as the server has drawn it.</summary>
/// <param name="Prize">Its sector, from 0.</param>
/// <param name="Number">Counts all turns of the portal.</param>
internal sealed record SpinOutcome(int Prize, int Value, bool Jackpot, long Number)
{
    public static SpinOutcome Read(IncomingMessage answer)
    {
        int prize = answer.ReadByte();
        answer.ReadString(); // the prize in words; the wheel says it better
        return new(prize, answer.ReadInt(), answer.ReadBool(), answer.ReadLong());
    }
}

/// <summary>The window of the lucky wheel.</summary>
internal sealed class LuckyWheelControl : MiniGame
{
    private const int LongestName = 20;

    public readonly Turns<SpinOutcome> turns;

    // Its parts, filled in by the look.
    internal WheelTurn wheel = null!;
    internal JackpotMoment jackpot = null!;
    internal Label player = null!, left = null!, number = null!;
    internal Picture face = null!, gift = null!;
    internal readonly Node[] offers = new Node[WheelLook.MostPackages];
    internal Node balance = null!, prizes = null!;
    internal Button spin = null!;

    private SessionData session = null!;
    private DateOnly day;
    private (int Count, int Price)[] packages = [];

    public LuckyWheelControl() => turns = new()
    {
        Request = static () => new("SPIN_LUCKY_WHEEL"),
        Read = SpinOutcome.Read,
        Begin = Begin,
        Show = OnSpinResult,
        End = End,
    };

    public override string Key => WheelGame.Info.Key;
    public override string StaysFor => turns.Busy ? "Vui lòng chờ vòng quay dừng lại." : "";

    private int remainSpins
    {
        get => session.luckySpins;
        set
        {
            session.luckySpins = Math.Max(0, value);
            left.Text = Left;
        }
    }

    private string Left => $"LƯỢT QUAY: {remainSpins}";

    protected override void OnCreated() => session = Host.Get<SessionData>();

    protected override void Join()
    {
        (player.Tags, player.Text) = (false, AppUtil.TruncateText(session.ShownName, LongestName));
        face.Name = session.avatarSprite;
        left.Text = session.luckySpins > 0 ? Left : ""; // none is told by the answer alone
        day = SessionData.DayOfSpins(Host);
        this.AskUntilTold(new("GET_REMAIN_SPIN"), OnRemainSpin);
        this.AskUntilTold(new("ROULETTE.GET_DATA"), OnRouletteData);
    }

    // Each day brings new turns.
    protected override void OnUpdate(double seconds)
    {
        if (SessionData.DayOfSpins(Host) is var today && today != day && !turns.Busy)
        {
            day = today;
            CountTurns();
        }
    }

    private void OnRemainSpin(IncomingMessage answer)
    {
        (int left, int pot) = (answer.ReadInt(), answer.ReadInt());
        remainSpins = left;
        Host.Get<Jackpots>().Tell(Key, 0, pot);
    }

    private void OnRouletteData(IncomingMessage answer)
    {
        packages = [.. answer.ReadList(static package => (package.ReadByte() & 0xFF, package.ReadInt())).Take(WheelLook.MostPackages)];
        for (int i = 0; i < WheelLook.MostPackages; i++)
        {
            offers[i].Active = i < packages.Length;
            if (i < packages.Length)
            {
                offers[i].Get<Label>("count").Text = $"{packages[i].Count} LẦN";
                offers[i].Get<Label>("gold").Text = $"{packages[i].Price:N0}";
            }
        }
    }

    public void OpenRechargePanel() => Host.Get<IAppPanels>().showRechargeScene(false);

    // ---- a turn

    public void Spin() => turns.Start();

    private void Begin()
    {
        spin.Usable = false;
        TurnGift("wheel/gift-open");
        wheel.WindUp();
    }

    private IEnumerator<Wait> OnSpinResult(SpinOutcome outcome)
    {
        remainSpins--;
        number.Text = $"#{outcome.Number}";
        wheel.Tell(outcome.Prize, outcome.Jackpot ? "HŨ" : AppUtil.FormatExactMoney(outcome.Value));
        yield return UntilDisabled.Run(wheel.Turn(outcome.Prize));
        if (outcome.Jackpot)
        {
            turns.Told();
            yield return UntilDisabled.Run(jackpot.Show(outcome.Value, WinBanner.Jackpot, wheel));
        }

        yield return UntilDisabled.Run(FlyPrize(outcome.Value, grows: !outcome.Jackpot));
    }

    private void TurnGift(string into)
    {
        if (gift.Name != into)
        {
            gift.Name = into;
            gift.Node.ZoomFrom(0.85f, 0.25);
        }
    }

    /// <summary>Out of the gift, larger and larger, and onto the balance.</summary>
    /// <param name="amount">Runs up from 0.</param>
    /// <param name="grows">False when the player has had his time to read it.</param>
    private IEnumerator<Wait> FlyPrize(int amount, bool grows)
    {
        const double Grows = 1, Flies = 0.5;
        Vector2 gift = new(949, 254), purse = balance.Box.Middle;
        Node prize = Ui.Text("prize", TextPlace.Mid(gift.X, gift.Y, 300).Inside, "", new TextStyle(34, Weight.ExtraBold, Palette.GoldText).Outlined(8, "#2A0A1C")).With(new CountUp { Seconds = Grows / 2, Format = static gold => $"+{gold:N0}" });
        prizes.Add(prize);
        try
        {
            prize.Get<CountUp>().Show(amount, atOnce: !grows);
            if (grows)
            {
                PlaySound(amount >= 100_000 ? "win_3" : amount >= 10_000 ? "win_2" : "win_1");
                yield return prize.ZoomTo(2, Grows);
            }

            prize.ZoomTo(0.7f, Flies);
            yield return prize.LiftTo(new(purse.X - gift.X, gift.Y - purse.Y), Flies).With(Ease.QuadIn);
        }
        finally
        {
            prize.Destroy();
        }
    }

    private void End(SpinOutcome? outcome)
    {
        spin.Usable = true;
        TurnGift("wheel/gift");
        if (IsOn && outcome == null)
        {
            wheel.Release();
            CountTurns();
        }
    }

    // After a request that has failed he may have more or fewer than he was told.
    private void CountTurns()
    {
        if (IsOn && Host.Get<RequestSender>().Socket.IsConnected)
        {
            this.Ask(new("GET_REMAIN_SPIN"), OnRemainSpin, quiet: true);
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
                this.Send(new OutgoingRequest("BUY_ITEM").WriteAsciiString("WOODEN_WHEEL").WriteByte(count), _ => OnBought(count), lost: () =>
                {
                    Host.Get<AppUtil>().NoteLostOrder();
                    CountTurns();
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
