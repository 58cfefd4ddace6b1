using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>
/// Moves notices from right to left through the bar below the top bar. When an item has left the bar, it is placed behind the last
/// item and shows another notice.
/// </summary>
internal sealed class LoopText : Component
{
    private const float StarSize = 14, Gap = 43; // from one notice to the next: StarSize + 2 * Gap = 100
    private readonly List<Node> items = [];
    private IReadOnlyList<string> noticeTexts = [];
    private readonly Dictionary<Node, string> textsByItem = [];

    /// <summary>Replaces the notices.</summary>
    public void OnLoginSuccess(IReadOnlyList<string> notices)
    {
        bool showedGreetings = noticeTexts.Count == 0;
        noticeTexts = notices;
        if (notices.Count > 0)
        {
            // New notices replace the greetings for guests, duplicates, and items that are not visible yet.
            Node[] replaceableItems = [.. items.Where((item, i) =>
                showedGreetings || item.X > Node.Width || items.Take(i).Any(other => GetText(other) == GetText(item)))];
            Queue<string> newTexts = new(CandidateTexts.Except(items.Except(replaceableItems).Select(GetText)));
            foreach (Node item in replaceableItems)
            {
                SetItemText(item, newTexts.TryDequeue(out string? text) ? text : PickText(items[..items.IndexOf(item)]));
            }
        }

        ArrangeItems(items.Count > 0 ? items[0].X : 0);
    }

    protected override void OnEnable()
    {
        if (items.Count == 0)
        {
            items.AddRange(Node.Children.OrderBy(static item => item.X));
            ArrangeItems(-StarSize - Gap); // moves the first star out of the bar, so that the bar begins with a text
        }
    }

    private void ArrangeItems(float startX)
    {
        foreach (Node item in items)
        {
            item.ArrangeChildrenNow();
            item.X = startX;
            startX += item.Width + Gap;
        }
    }

    protected override void OnUpdate(double _)
    {
        if (items.Count > 0 && items[0] is var first && first.X + first.Width < 0)
        {
            changeTextContent(first);
            Node last = items[^1];
            first.X = Math.Max(last.X + last.Width + Gap, Node.Width); // not inside the visible part of the bar
            items.RemoveAt(0);
            items.Add(first);
        }
    }

    // Without notices, an item keeps its text.
    private void changeTextContent(Node item)
    {
        if (noticeTexts.Count > 0)
        {
            SetItemText(item, PickText(items));
        }
    }

    // The last notice is the oldest. It is no longer used, unless it is the only one.
    private IEnumerable<string> CandidateTexts => noticeTexts.Take(Math.Max(1, noticeTexts.Count - 1));

    // Returns a random notice. If the same notice has to appear twice, the two are as far apart as possible.
    private string PickText(List<Node> precedingItems)
    {
        string[] candidates = [.. CandidateTexts];
        for (int distance = precedingItems.Count; ; distance--)
        {
            string[] distinctTexts = [.. candidates.Except(precedingItems.TakeLast(distance).Select(GetText))];
            if (distinctTexts.Length > 0)
            {
                return distinctTexts[Host.Random.Next(distinctTexts.Length)];
            }
        }
    }

    private string GetText(Node item) => textsByItem.GetValueOrDefault(item, "");

    /// <summary>
    /// Creates an item from one or more notices, which are separated by tab characters in the text. Each notice has a star in front
    /// of it.
    /// </summary>
    public static Node MakeItem(string text)
    {
        StackLayout layout = new() { AutoSize = true, Gap = Gap };
        Node item = new("item", Box.InParent(0, 0, 0, 40), layout, new DriftAnimation(new(-80, 0))) { Pivot = new(0, 0.5f) };
        FillItem(item, text);
        return item;
    }

    private void SetItemText(Node item, string text)
    {
        textsByItem[item] = text;
        FillItem(item, text);
    }

    private static void FillItem(Node item, string text)
    {
        item.DestroyChildren();
        foreach (string notice in text.Split('\t', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            item.Add(
                new Node("star", Box.InParent(0, 0, StarSize, StarSize), new DrawingView(new NoticeStar())),
                Ui.Text("text", Left(0, 0).InParent, AppUtil.RemoveLineBreaks(notice), TextStyles.Secondary));
        }

        if (item.IsInScene)
        {
            item.ArrangeChildrenNow();
        }
    }

    private sealed record NoticeStar : Drawing
    {
        public override void Paint(SkiaSharp.SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            using SkiaSharp.SKPath star = CanvasExtensions.CreateStarPath(width / 2, height / 2, width / 2);
            canvas.DrawShape(star, "#FFF0B8 #FFC63D", 0, height);
        }
    }
}
