using Korval.Look;

namespace Korval.Common;

/// <summary>Loads the content of lists from the server.</summary>
public static class ListLoading
{
    /// <summary>
    /// Requests the content of a list, which fades in. Shows a loading ring if the reply takes long, and a retry button if there is no
    /// reply. If another request for the same list is sent in the meantime, the reply to the earlier one is ignored.
    /// </summary>
    /// <param name="screen">The component that shows the list. It must be enabled.</param>
    /// <param name="loadingIndicator">Shows the ring and the retry button in place of the list.</param>
    /// <param name="request">The command with all its fields.</param>
    /// <param name="onReply">Reads and shows the reply.</param>
    /// <param name="onFailed">Called if the request is refused or lost.</param>
    /// <param name="hasContent">Whether the list still shows an earlier reply. Such a list gets no retry button.</param>
    /// <param name="onRetry">Called when the player clicks the retry button. By default, the same request is sent again. Must be set if the
    /// player can select another list before they click the button.</param>
    /// <param name="pressedControl">The control that started the request. It is shown as busy until the reply arrives.</param>
    public static void LoadList(
        this Component screen, LoadingIndicator loadingIndicator, OutgoingRequest request, Action<IncomingMessage> onReply,
        Action? onFailed = null, bool hasContent = false, Action? onRetry = null, Control? pressedControl = null)
    {
        loadingIndicator.CurrentRequest = request;
        loadingIndicator.Show(true);
        screen.SendAndWait(
            request,
            reply =>
            {
                if (IsCurrentRequest())
                {
                    loadingIndicator.Show(false); // before onReply, which can send the next request
                    screen.Node.FadeInContent(() => onReply(reply));
                }
            },
            () =>
            {
                if (IsCurrentRequest())
                {
                    Action retry = onRetry ?? (() => screen.LoadList(loadingIndicator, request, onReply, onFailed));
                    loadingIndicator.ShowRetry(hasContent ? null : retry);
                    onFailed?.Invoke();
                }
            },
            pressedControl,
            isStillWanted: IsCurrentRequest);

        bool IsCurrentRequest() => loadingIndicator.CurrentRequest == request;
    }
}
