namespace Korval.Engine;

/// <summary>All running tweens. Tweens that are complete or cancelled are removed after each frame.</summary>
internal sealed class TweenList(Host host)
{
    private readonly List<Tween> tweens = [];
    private bool isUpdating;

    public int Count => tweens.Count(tween => !tween.Done);

    /// <summary>The number of tweens started so far.</summary>
    public long StartedCount { get; private set; }

    public IEnumerable<Tween> GetStartedSince(long startedCount) => tweens.Where(tween => tween.StartNumber > startedCount);

    public Tween Add(Tween tween)
    {
        if (Stop(tween.Owner, tween.Id) && !isUpdating)
        {
            tweens.RemoveAll(static tween => tween.Done); // keeps the list short if many tweens are replaced within one frame
        }

        tweens.Add(tween);
        tween.StartNumber = ++StartedCount;
        return tween;
    }

    /// <summary>Cancels the tweens of a node that have the given id, or all if it is null. Returns whether any was cancelled.</summary>
    public bool Stop(Node owner, string? id)
    {
        bool hasStoppedAny = false;
        for (int i = 0; i < tweens.Count; i++)
        {
            Tween tween = tweens[i];
            if (tween.Owner == owner && !tween.Done)
            {
                tween.CancelIfOverlapping(id);
                hasStoppedAny |= tween.Done;
            }
        }

        return hasStoppedAny;
    }

    public void StopAll(Node owner) => Stop(owner, null);

    /// <summary>Returns the running tweens of a node and its descendants.</summary>
    public IEnumerable<Tween> FindInSubtree(Node node) => tweens.Where(tween =>
    {
        for (Node? ancestor = tween.Owner; ancestor != null; ancestor = ancestor.Parent)
        {
            if (ancestor == node)
            {
                return !tween.Done;
            }
        }

        return false;
    });

    // Tweens run in the order in which they were started, so tweens that end together call their actions in this order.
    public void UpdateAll()
    {
        isUpdating = true;
        int count = tweens.Count;
        for (int i = 0; i < count; i++)
        {
            Tween tween = tweens[i];
            if (!tween.Done)
            {
                try
                {
                    tween.Update(host.Now);
                }
                catch (Exception fault)
                {
                    tween.Cancel();
                    host.ReportError(tween.Owner, fault);
                }
            }
        }

        isUpdating = false;
        tweens.RemoveAll(static tween => tween.Done);
    }
}
