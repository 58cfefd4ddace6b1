namespace Korval.Lobby;

/// <summary>Whether the player can turn the lucky wheel. The lobby requests this once a day; it is kept while other screens are shown.</summary>
internal sealed class LuckyWheelStatus
{
    private DateOnly? receivedDay;

    public bool IsAvailable { get; private set; }

    public bool IsKnownOn(DateOnly day) => receivedDay == day;

    public void Update(bool isAvailable, DateOnly day)
    {
        IsAvailable = isAvailable;
        receivedDay = day;
    }
}

/// <summary>Requests the status of the lucky wheel and the number of spins as soon as the player is logged in, and on each new day.</summary>
internal sealed class LuckyWheelUpdater(LuckyWheelStatus status) : Component
{
    private DateOnly Today => SessionData.GetLuckySpinDay(Host);

    protected override void OnEnable() => UntilDisabled.Run(UpdateEachDay());

    private IEnumerator<Wait> UpdateEachDay()
    {
        SessionData session = Host.Get<SessionData>();
        while (true)
        {
            yield return 0.25;
            if (session.loggedIn && !status.IsKnownOn(Today) && Host.Get<RequestSender>().Socket.IsConnected)
            {
                yield return this.SendWithRetry(new("MINIGAME.LUCKY_STATUS"), OnStatusReceived, hidesErrors: true);
            }
        }
    }

    private void OnStatusReceived(IncomingMessage reply)
    {
        bool isAvailable = reply.ReadByte() == 1;
        int spins = reply.ReadInt();
        status.Update(isAvailable, Today);
        Host.Get<SessionData>().luckySpins = spins;
    }
}
