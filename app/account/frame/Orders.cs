namespace Korval.AccountUi.Frame;

/// <summary>
/// What the player orders for his Gold, his cards and his codes. He is told what has come of it wherever he is by then, as
/// an answer can take longer than he stays on the page.
/// </summary>
internal sealed class Orders : Component
{
    /// <param name="outcome">Reads the answer into words for him.</param>
    /// <param name="pressed">Sends the order once.</param>
    /// <param name="done">Called as well when he is still on the page.</param>
    public void Send(OutgoingRequest order, Func<IncomingMessage, string> outcome, Control pressed, Action? done = null) => this.Ask(
        order,
        answer =>
        {
            string text = outcome(answer);
            if (pressed.IsOn)
            {
                done?.Invoke();
            }

            Host.Get<AppUtil>().ShowMessage(text);
        },
        pressed: pressed);
}
