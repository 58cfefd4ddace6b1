using Korval.Engine;

namespace Korval.Practice;

/// <summary>
/// Runs the server's work in steps: a request, a timer call or the end of a connection. Messages to clients are sent only after the step has
/// finished and its results have been saved. So players never see a result that a crash of the server could undo.
/// </summary>
/// <param name="saveIfRequired">Saves the results of a step if they must not get lost.</param>
internal sealed class StepRunner(Log log, Action saveIfRequired)
{
    /// <summary>What to send after the current step; null while no step is running.</summary>
    private List<Action>? pendingSends;

    /// <summary>What to do if the current request fails, newest first; null outside of requests.</summary>
    private Stack<Action>? undoActions;

    /// <summary>Runs an action as a step, or as a part of the current step. Errors are logged.</summary>
    public void Run(Action action)
    {
        if (pendingSends != null)
        {
            RunAndLogErrors(action);
            return;
        }

        pendingSends = [];
        RunAndLogErrors(action);
        RunAndLogErrors(saveIfRequired); // also after an error in the action
        List<Action> sends = pendingSends;
        pendingSends = null;
        sends.ForEach(RunAndLogErrors);
    }

    private void RunAndLogErrors(Action action)
    {
        try
        {
            action();
        }
        catch (Exception fault)
        {
            log.Error("An error has occurred in the practice server.", fault);
        }
    }

    /// <summary>Sends a message at the end of the current step, or immediately if no step is running.</summary>
    public void SendAfterCurrentStep(Action send)
    {
        if (pendingSends == null)
        {
            send();
        }
        else
        {
            pendingSends.Add(send);
        }
    }

    /// <summary>Handles a request. If that throws an exception, the actions of <see cref="UndoOnFailure"/> run first.</summary>
    public void RunRequest(Action handle)
    {
        Stack<Action> changes = [];
        undoActions = changes;
        try
        {
            handle();
        }
        catch
        {
            undoActions = null; // undoing a change is a change, too, but must not be undone
            foreach (Action undo in changes)
            {
                undo();
            }

            throw;
        }
        finally
        {
            undoActions = null;
        }
    }

    /// <summary>Registers an action that undoes a change if the current request fails.</summary>
    public void UndoOnFailure(Action undo) => undoActions?.Push(undo);
}
