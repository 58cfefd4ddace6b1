namespace Korval.AccountUi.Frame;

/// <summary>
/// Sends orders, for example transfers, gift codes and new passwords. The player is informed of the result even if they have left the
/// page before the reply arrives.
/// </summary>
internal sealed class OrderSender : Component
{
    /// <summary>
    /// The server refuses an order within this time. If the next order follows sooner, a refusal can belong to either of them.
    /// </summary>
    private const double MaxRefusalDelaySeconds = 10;

    private const string PreviousOrderPendingMessage = "Yêu cầu trước của bạn chưa có kết quả. Vui lòng đợi kết quả rồi thử lại.";
    private const string OrderRecordedMessage = "Yêu cầu của bạn đã được ghi nhận.";
    private const string ConnectionLostMessage = "Mất kết nối khi yêu cầu của bạn chưa có kết quả. Hãy kiểm tra trước khi gửi lại.";

    private double? lastUnawaitedOrderTime;

    protected override void OnCreated() => Host.Get<ILogin>().LoggedIn.Listen(UntilDestroyed, player =>
    {
        string lostOrderKey = AppUtil.GetUnconfirmedOrderKey(player);
        if (Host.Preferences.GetNumber(lostOrderKey) != 0)
        {
            // If the connection is lost again before the player has read the message, the message has to appear again.
            Host.Get<IAppPanels>().showError(ConnectionLostMessage, hasToBeRead: true, onClosed: () => Host.Preferences.Remove(lostOrderKey));
        }
    });

    /// <summary>
    /// Sends an order, unless another one with the same command is pending.
    /// This prevents a player who gets no reply from ordering and paying twice.
    /// </summary>
    /// <param name="order">The command with all its fields.</param>
    /// <param name="readResult">Reads the reply and returns the message for the player.</param>
    /// <param name="pressedControl">The button that was clicked. It is disabled until the reply arrives.</param>
    /// <param name="onDone">Called after a successful order if the player is still on the page.</param>
    public void Send(OutgoingRequest order, Func<IncomingMessage, string> readResult, Control pressedControl, Action? onDone = null)
    {
        if (Host.Get<RequestSender>().IsAwaitingReply(order.Command))
        {
            Host.Get<AppUtil>().ShowMessage(PreviousOrderPendingMessage);
            return;
        }

        this.SendAndWait(
            order,
            reply =>
            {
                string text = readResult(reply);
                if (pressedControl.IsActive)
                {
                    onDone?.Invoke();
                }

                Host.Get<AppUtil>().ShowMessage(string.IsNullOrWhiteSpace(AppUtil.StripRichText(text)) ? OrderRecordedMessage : text);
            },
            onRefused: Host.Get<AppUtil>().RecordUnconfirmedOrder,
            pressedControl: pressedControl);
    }

    /// <summary>
    /// Sends an order that the server processes slowly. The player immediately sees that the order is being processed, and later
    /// receives the result in their inbox. The next order can be sent immediately, because the server does not always reply.
    /// </summary>
    /// <param name="pendingMessage">Shown to the player immediately.</param>
    /// <param name="onRefused">
    /// Called if this order has been refused or lost. Not called if the refusal may belong to the previous order, which was sent shortly
    /// before. The player sees an error message in both cases.
    /// </param>
    public void SendWithoutWaiting(OutgoingRequest order, string pendingMessage, Action onRefused)
    {
        Host.Get<AppUtil>().ShowMessage(pendingMessage);
        double sendTime = Host.Now;
        bool followsShortly = sendTime - lastUnawaitedOrderTime <= MaxRefusalDelaySeconds;
        lastUnawaitedOrderTime = sendTime;
        this.Send(order, static _ => { }, waitMode: 0, onFailed: () =>
        {
            // If the timeout has passed, the server has probably received the order and only sent no reply.
            if (Host.Now - sendTime < GameSocket.ReplyTimeoutSeconds)
            {
                Host.Get<AppUtil>().RecordUnconfirmedOrder();
            }

            if (!followsShortly)
            {
                onRefused();
            }
        });
    }
}
