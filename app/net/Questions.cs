using Korval.Engine;

namespace Korval.Net;

/// <summary>
/// Asks for one thing after the other. An answer does not say what was asked, so that a question waits for the answer to
/// the one before it of the same command, whoever asked that.
/// </summary>
internal sealed class Questions(RequestSender sender)
{
    private sealed record Question(Component Asker, OutgoingRequest Request, Action<IncomingMessage> Answered, Action? Lost);

    private readonly Dictionary<string, Queue<Question>> waiting = [];

    public void Ask(Component asker, OutgoingRequest request, Action<IncomingMessage> answered, Action? lost)
    {
        Question question = new(asker, request, answered, lost);
        if (waiting.TryGetValue(request.Command, out Queue<Question>? line))
        {
            line.Enqueue(question);
        }
        else
        {
            waiting[request.Command] = new();
            Send(question);
        }
    }

    // An answer that cannot be read throws and comes back as a lost one.
    private void Send(Question question) => sender.Send(question.Request,
        answer =>
        {
            if (question.Asker.IsLive)
            {
                question.Answered(answer);
            }

            AskNext(question.Request.Command);
        },
        lost: () =>
        {
            try
            {
                GiveUp(question);
            }
            finally
            {
                AskNext(question.Request.Command);
            }
        });

    private static void GiveUp(Question question)
    {
        if (question.Asker.IsLive)
        {
            question.Lost?.Invoke();
        }
    }

    private void AskNext(string command)
    {
        while (waiting[command].TryDequeue(out Question? next))
        {
            if (next.Asker.IsLive && sender.Socket.IsConnected)
            {
                Send(next);
                return;
            }

            GiveUp(next);
        }

        waiting.Remove(command);
    }
}
