using Korval.Look;

namespace Korval.Common;

/// <summary>How every list comes by what it shows.</summary>
public static class Loading
{
    /// <summary>
    /// Asks for what a list shows. A ring turns when the answer takes its time, and without one the player can ask again. Who
    /// asks for something else meanwhile gets the answer to that alone.
    /// </summary>
    /// <param name="screen">It has to be on.</param>
    /// <param name="waiting">In the place of the list.</param>
    /// <param name="request">The command with all its fields.</param>
    /// <param name="read">Reads the answer and shows it.</param>
    /// <param name="lost">Called when there is none.</param>
    /// <param name="stays">An earlier answer is to be seen until then: without this one nothing is missing.</param>
    /// <param name="again">What "Thử lại" does where he can have chosen something else meanwhile; else it asks the same.</param>
    public static void Load(
        this Component screen, Waiting waiting, OutgoingRequest request, Action<IncomingMessage> read, Action? lost = null, bool stays = false, Action? again = null)
    {
        waiting.Question = request;
        waiting.Show(true);
        screen.Ask(
            request,
            answer =>
            {
                if (IsWanted())
                {
                    waiting.Show(false); // first, as it can lead to the next question
                    read(answer);
                }
            },
            () =>
            {
                if (IsWanted())
                {
                    waiting.Offer(stays ? null : again ?? (() => screen.Load(waiting, request, read, lost)));
                    lost?.Invoke();
                }
            },
            wanted: IsWanted);

        bool IsWanted() => waiting.Question == request;
    }
}
