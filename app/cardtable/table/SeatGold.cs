namespace Korval.CardTable;

/// <summary>A player's Gold on their name plate. It can change late, because it must not reveal the result of a match.</summary>
internal sealed class SeatGold : Component
{
    private CountUp countUp = null!;
    private long gold;
    private double receivedTime, updateTime;
    private bool isOwn;

    /// <summary>The player's Gold. The local player's amount leaves out Gold from other games that still hide their result.</summary>
    public long Amount => isOwn ? gold - Host.Get<MoneyManager>().GetGoldNotShownYet(receivedTime) : gold;

    public bool IsAllIn
    {
        set => Node.Get<Label>().Style = value ? SeatLook.NoMoneyStyle : TextStyles.SeatMoney;
    }

    protected override void OnCreated() => countUp = Node.Get<CountUp>();

    /// <summary>Shows the Gold of another player than before.</summary>
    public void Reset(long newGold, bool isOwnGold)
    {
        gold = newGold;
        isOwn = isOwnGold;
        receivedTime = Host.Now;
        updateTime = 0;
        countUp.Show(Amount, immediately: true);
    }

    /// <summary>Sets the player's Gold. It appears a moment later, because the result of the match may arrive after it.</summary>
    /// <param name="amountReceivedTime">When the client received the amount. Gold won after this time is not part of it.</param>
    public void Update(long newGold, double amountReceivedTime)
    {
        gold = newGold;
        receivedTime = amountReceivedTime;
        updateTime = Math.Max(updateTime, Host.Now + MoneyManager.MaxResultDelaySeconds);
    }

    /// <summary>Keeps the amount on the name plate for this time from now on, usually until coins have landed.</summary>
    public void Delay(double seconds) => updateTime = Host.Now + seconds;

    protected override void OnUpdate(double seconds)
    {
        if (countUp.Amount != Amount && Host.Now >= updateTime)
        {
            countUp.Show(Amount);
        }
    }
}
