namespace Korval.Lobby;

/// <summary>
/// Moves notices from right to left through the notice bar. When an item has left the bar, it is placed behind the last item and shows
/// another notice.
/// </summary>
internal sealed class LoopText : Component
{
    // From left to right.
    private readonly List<NoticeItem> items = [];

    // Empty while the greetings for guests are shown.
    private IReadOnlyList<string> noticeTexts = [];

    /// <summary>Replaces the notices.</summary>
    public void OnLoginSuccess(IReadOnlyList<string> notices)
    {
        bool showedGreetings = noticeTexts.Count == 0;
        noticeTexts = notices;

        // New notices replace the greetings, duplicates, and items that are not visible yet.
        NoticeItem[] replaceableItems = [.. items.Where((item, i) =>
            showedGreetings || item.Node.X > Node.Width || items.Take(i).Any(other => other.Text == item.Text))];
        Queue<string> newTexts = new(CandidateTexts.Except(items.Except(replaceableItems).Select(static item => item.Text)));
        foreach (NoticeItem item in replaceableItems)
        {
            item.Show(newTexts.TryDequeue(out string? text) ? text : PickText(items[..items.IndexOf(item)]));
        }

        ArrangeItems(items.Count > 0 ? items[0].Node.X : 0);
    }

    protected override void OnEnable()
    {
        if (items.Count == 0)
        {
            items.AddRange(Node.Children.Select(static item => item.Get<NoticeItem>()));
            ArrangeItems(-NoticeItem.StarSize - NoticeItem.Gap); // moves the first star out of the bar, so that the bar begins with a text
        }
    }

    private void ArrangeItems(float startX)
    {
        foreach (NoticeItem item in items)
        {
            item.Node.ArrangeChildrenNow();
            item.Node.X = startX;
            startX += item.Node.Width + NoticeItem.Gap;
        }
    }

    protected override void OnUpdate(double _)
    {
        NoticeItem first = items[0];
        if (first.Node.X + first.Node.Width < 0)
        {
            changeTextContent(first);
            Node last = items[^1].Node;
            first.Node.X = Math.Max(last.X + last.Width + NoticeItem.Gap, Node.Width); // not inside the visible part of the bar
            items.RemoveAt(0);
            items.Add(first);
        }
    }

    // A greeting is not replaced.
    private void changeTextContent(NoticeItem item)
    {
        if (noticeTexts.Count > 0)
        {
            item.Show(PickText(items));
        }
    }

    // The last notice is the oldest. It is no longer used, unless it is the only one.
    private IEnumerable<string> CandidateTexts => noticeTexts.Take(Math.Max(1, noticeTexts.Count - 1));

    // Returns a random notice. If the same notice has to appear twice, the two are as far apart as possible.
    private string PickText(List<NoticeItem> precedingItems)
    {
        string[] candidates = [.. CandidateTexts];
        for (int distance = precedingItems.Count; ; distance--)
        {
            string[] distinctTexts = [.. candidates.Except(precedingItems.TakeLast(distance).Select(static item => item.Text))];
            if (distinctTexts.Length > 0)
            {
                return distinctTexts[Host.Random.Next(distinctTexts.Length)];
            }
        }
    }
}
