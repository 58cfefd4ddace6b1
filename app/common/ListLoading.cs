using Korval.Look;

namespace Korval.Common;

/// <summary>How every list comes by what it shows.</summary>
public static class ListLoading
{
    /// <summary>
    /// Asks for what a list shows. A ring turns when the answer takes its time, and without one the player can ask again. Who
    /// asks for something else meanwhile gets the answer to that alone.
    /// </summary>
    /// <param name="screen">It has to be on.</param>
    /// <param name="loadingIndicator">In the place of the list.</param>
    /// <param name="request">The command with all its fields.</param>
    /// <param name="onReply">Reads the answer and shows it.</param>
    /// <param name="onFailed">Called when there is none.</param>
    /// <param name="hasContent">An earlier answer is to be seen until then: without this one nothing is missing.</param>
    /// <param name="onRetry">What "Thử lại" does where he can have chosen something else meanwhile; else it asks the same.</param>
    public static void LoadList(
        this Component screen, LoadingIndicator loadingIndicator, OutgoingRequest request, Action<IncomingMessage> onReply, Action? onFailed = null, bool hasContent = false, Action? onRetry = null)
    {
        loadingIndicator.CurrentRequest = request;
        loadingIndicator.Show(true);
        screen.SendAndWait(
            request,
            answer =>
            {
                if (IsCurrentRequest())
                {
                    loadingIndicator.Show(false); // first, as it can lead to the next question
                    onReply(answer);
                }
            },
            () =>
            {
                if (IsCurrentRequest())
                {
                    loadingIndicator.ShowRetry(hasContent ? null : onRetry ?? (() => screen.LoadList(loadingIndicator, request, onReply, onFailed)));
                    onFailed?.Invoke();
                }
            },
            isStillWanted: IsCurrentRequest);

        bool IsCurrentRequest() => loadingIndicator.CurrentRequest == request;
    }
}
