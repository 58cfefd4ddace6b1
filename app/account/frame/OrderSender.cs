namespace Korval.AccountUi.Frame;

/// <summary>
/// What the player orders for his Gold, his cards and his codes. He is told what has come of it wherever he is by then, as
/// an answer can take longer than he stays on the page.
/// </summary>
internal sealed class OrderSender : Component
{
    /// <summary>Within so many seconds after another one a refusal can be meant for either.</summary>
    private const double AmbiguousRefusalSeconds = 10;

    private const string PreviousPending = "Yêu cầu trước của bạn chưa có kết quả. Vui lòng đợi kết quả rồi thử lại.";
    private const string RequestRecorded = "Yêu cầu của bạn đã được ghi nhận.";
    private const string ConnectionLost = "Mất kết nối khi yêu cầu của bạn chưa có kết quả. Hãy kiểm tra trước khi gửi lại.";

    private double lastUnawaitedSendTime = double.NegativeInfinity;

    protected override void OnCreated() => Host.Get<ILogin>().LoggedIn.Listen(UntilDestroyed, player =>
    {
        string lost = AppUtil.GetLostOrderKey(player);
        if (Host.Preferences.GetNumber(lost) != 0)
        {
            Host.Get<IAppPanels>().showError(ConnectionLost, hasToBeRead: true, onClosed: () => Host.Preferences.Remove(lost)); // the link can be cut again before
        }
    });

    /// <summary>
    /// One order of a kind at a time: who orders again because he has heard nothing would pay twice if the second went out
    /// behind the answer to the first.
    /// </summary>
    /// <param name="order">The command with all its fields.</param>
    /// <param name="readResult">Reads the answer into words for him.</param>
    /// <param name="pressed">Sends the order once.</param>
    /// <param name="onDone">Called as well when he is still on the page.</param>
    public void Send(OutgoingRequest order, Func<IncomingMessage, string> readResult, Control pressed, Action? onDone = null)
    {
        if (Host.Get<RequestSender>().IsAwaitingReply(order.Command))
        {
            Host.Get<AppUtil>().ShowMessage(PreviousPending);
            return;
        }

        this.SendAndWait(
            order,
            answer =>
            {
                string text = readResult(answer);
                if (pressed.IsActive)
                {
                    onDone?.Invoke();
                }

                Host.Get<AppUtil>().ShowMessage(string.IsNullOrWhiteSpace(AppUtil.StripRichText(text)) ? RequestRecorded : text);
            },
            onRefused: Host.Get<AppUtil>().RecordLostOrder,
            pressed: pressed);
    }

    /// <summary>
    /// An order that takes its time: he reads at once that it is under way, and later in a letter what has come of it. The
    /// server owes it no answer, so the next one does not wait for that.
    /// </summary>
    /// <param name="pendingMessage">These are the words.</param>
    /// <param name="onRefused">Called when the server says no to this one for certain. He reads that in any case.</param>
    public void SendWithoutWaiting(OutgoingRequest order, string pendingMessage, Action onRefused)
    {
        Host.Get<AppUtil>().ShowMessage(pendingMessage);
        (double sent, double before) = (Host.Now, lastUnawaitedSendTime);
        lastUnawaitedSendTime = sent;
        this.Send(order, static _ => { }, waitMode: 0, onFailed: () =>
        {
            if (Host.Now - sent < GameSocket.ReplyTimeoutSeconds) // later it will have arrived
            {
                Host.Get<AppUtil>().RecordLostOrder();
            }

            if (sent - before > AmbiguousRefusalSeconds)
            {
                onRefused();
            }
        });
    }
}
