namespace Korval.AccountUi.Frame;

/// <summary>
/// What the player orders for his Gold, his cards and his codes. He is told what has come of it wherever he is by then, as
/// an answer can take longer than he stays on the page.
/// </summary>
internal sealed class Orders : Component
{
    /// <summary>Within so many seconds after another one a refusal can be meant for either.</summary>
    private const double Unclear = 10;

    private const string StillOpen = "Yêu cầu trước của bạn chưa có kết quả. Vui lòng đợi kết quả rồi thử lại.";
    private const string Granted = "Yêu cầu của bạn đã được ghi nhận.";
    private const string CutShort = "Mất kết nối khi yêu cầu của bạn chưa có kết quả. Hãy kiểm tra trước khi gửi lại.";

    private double begun = double.NegativeInfinity;

    protected override void OnCreated() => Host.Get<ILogin>().LoggedIn.Listen(UntilDestroyed, player =>
    {
        string lost = AppUtil.LostOrderOf(player);
        if (Host.Preferences.Number(lost) != 0)
        {
            Host.Get<IAppPanels>().showError(CutShort, hasToBeRead: true, read: () => Host.Preferences.Remove(lost)); // the link can be cut again before
        }
    });

    /// <summary>
    /// One order of a kind at a time: who orders again because he has heard nothing would pay twice if the second went out
    /// behind the answer to the first.
    /// </summary>
    /// <param name="order">The command with all its fields.</param>
    /// <param name="outcome">Reads the answer into words for him.</param>
    /// <param name="pressed">Sends the order once.</param>
    /// <param name="done">Called as well when he is still on the page.</param>
    public void Send(OutgoingRequest order, Func<IncomingMessage, string> outcome, Control pressed, Action? done = null)
    {
        if (Host.Get<RequestSender>().Awaits(order.Command))
        {
            Host.Get<AppUtil>().ShowMessage(StillOpen);
            return;
        }

        this.Ask(
            order,
            answer =>
            {
                string text = outcome(answer);
                if (pressed.IsOn)
                {
                    done?.Invoke();
                }

                Host.Get<AppUtil>().ShowMessage(string.IsNullOrWhiteSpace(AppUtil.StripRichText(text)) ? Granted : text);
            },
            refused: Host.Get<AppUtil>().NoteLostOrder,
            pressed: pressed);
    }

    /// <summary>
    /// An order that takes its time: he reads at once that it is under way, and later in a letter what has come of it. The
    /// server owes it no answer, so the next one does not wait for that.
    /// </summary>
    /// <param name="told">These are the words.</param>
    /// <param name="refused">Called when the server says no to this one for certain. He reads that in any case.</param>
    public void Begin(OutgoingRequest order, string told, Action refused)
    {
        Host.Get<AppUtil>().ShowMessage(told);
        (double sent, double before) = (Host.Now, begun);
        begun = sent;
        this.Send(order, static _ => { }, waitMode: 0, lost: () =>
        {
            if (Host.Now - sent < GameSocket.LongestAnswer) // later it will have arrived
            {
                Host.Get<AppUtil>().NoteLostOrder();
            }

            if (sent - before > Unclear)
            {
                refused();
            }
        });
    }
}
