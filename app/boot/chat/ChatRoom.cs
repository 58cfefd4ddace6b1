namespace Korval.Boot.Chat;

/// <summary>What has been said in one place, oldest first, as far as it has been loaded.</summary>
internal sealed class ChatRoom
{
    public const int MaxLines = 100;

    private readonly List<ChatLine> lines = [];

    public IReadOnlyList<ChatLine> Lines => lines;

    /// <summary>Lines have been asked for.</summary>
    public bool IsLoading { get; private set; }

    /// <summary>Asks once more for lines that did not come.</summary>
    public Action? Retry { get; private set; }

    /// <summary>The server has told what has been said here, be it nothing.</summary>
    public bool IsLoaded { get; private set; }

    public Signal<ChatRoom> Changed { get; } = new();

    /// <summary>Lines are on their way.</summary>
    public void MarkLoading() => SetLoading(true);

    /// <summary>They were refused or lost.</summary>
    public void MarkLoadingFailed(Action retry) => SetLoading(false, retry);

    private void SetLoading(bool isLoading, Action? retry = null)
    {
        (IsLoading, Retry) = (isLoading, retry);
        Changed.Raise(this);
    }

    /// <summary>What has been said here is to be told anew.</summary>
    public void Clear()
    {
        lines.Clear();
        IsLoaded = false;
    }

    /// <summary>Somebody has just spoken. In a full room the oldest line makes way.</summary>
    public void Add(ChatLine line)
    {
        lines.Add(line);
        if (lines.Count > MaxLines)
        {
            lines.RemoveAt(0);
        }

        Changed.Raise(this);
    }

    /// <summary>The newest page takes the place of all that is there.</summary>
    /// <param name="page">The newest first, as the server sends it.</param>
    public void Replace(IEnumerable<ChatLine> page)
    {
        lines.Clear();
        lines.AddRange(page.Take(MaxLines).Reverse());
        IsLoaded = true;
        SetLoading(false);
    }

    /// <summary>An older page comes before what is there, as far as there is room. Its newest line can be known already.</summary>
    public void AddOlder(IReadOnlyList<ChatLine> page) => AddOlder(page, FindOverlaps(page).FirstOrDefault());

    /// <summary>The newest page comes before what has been said since it was asked for, and can hold all of that.</summary>
    public void AddNewest(IReadOnlyList<ChatLine> page) => AddOlder(page, FindOverlaps(page).LastOrDefault());

    // How many of its newest lines can be the oldest that are there.
    private IEnumerable<int> FindOverlaps(IReadOnlyList<ChatLine> page) => Enumerable.Range(1, Math.Min(page.Count, lines.Count))
        .Where(count => page.Take(count).Reverse().Zip(lines).All(static pair => pair.First.HasSameContent(pair.Second)));

    /// <param name="page">The newest first.</param>
    /// <param name="knownCount">How many of them are there already.</param>
    public void AddOlder(IReadOnlyList<ChatLine> page, int knownCount)
    {
        lines.InsertRange(0, page.Skip(knownCount).Take(MaxLines - lines.Count).Reverse());
        IsLoaded = true;
        SetLoading(false);
    }
}
