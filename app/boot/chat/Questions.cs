namespace Korval.Boot.Chat;

/// <summary>
/// Asks the server one thing after the other. Its answers do not say what was asked, so that a question must wait for the
/// answer to the one before it.
/// </summary>
internal sealed class Questions(Component owner)
{
    private readonly Queue<(OutgoingRequest Request, Action<IncomingMessage> Answered, Action? Lost)> waiting = [];
    private bool asking;

    /// <param name="request">What is asked.</param>
    /// <param name="answered">Reads the answer.</param>
    /// <param name="lost">Called instead when the question is refused or lost.</param>
    public void Ask(OutgoingRequest request, Action<IncomingMessage> answered, Action? lost = null)
    {
        waiting.Enqueue((request, answered, lost));
        AskNext();
    }

    private void AskNext()
    {
        if (asking || !waiting.TryDequeue(out (OutgoingRequest Request, Action<IncomingMessage> Answered, Action? Lost) question))
        {
            return;
        }

        asking = true;
        owner.Send(question.Request, answer => Settle(() => question.Answered(answer)), lost: () => Settle(question.Lost));
    }

    private void Settle(Action? end)
    {
        asking = false;
        end?.Invoke();
        if (owner.Host.Get<RequestSender>().Socket.IsConnected)
        {
            AskNext();
            return;
        }

        while (waiting.TryDequeue(out (OutgoingRequest Request, Action<IncomingMessage> Answered, Action? Lost) question))
        {
            question.Lost?.Invoke();
        }
    }
}
