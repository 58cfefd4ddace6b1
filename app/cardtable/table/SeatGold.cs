namespace Korval.CardTable;

/// <summary>
/// A player's Gold on their name plate. It may change a little later than the balance, because it must not reveal a result that has not been
/// shown yet.
/// </summary>
internal sealed class SeatGold : Component
{
    private CountUp countUp = null!;
    private long gold;
    private double receivedTime, updateTime;
    private bool isOwn;

    /// <summary>
    /// The player's Gold, even if it is not shown yet. The local player's amount leaves out Gold won in other games that have not shown their
    /// result yet.
    /// </summary>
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

    /// <summary>
    /// Sets the player's Gold. The name plate changes a moment later, because the server may send the result of the match after the
    /// new amount.
    /// </summary>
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
