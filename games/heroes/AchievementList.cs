using System.Globalization;
using Korval.MiniGames;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Heroes;

/// <summary>
/// The player's achievements in this game. An achievement that has been reached is stored and never lost. The progress of all
/// other achievements is calculated from the player's latest spins.
/// </summary>
internal sealed class AchievementList : Component
{
    /// <summary>The number of spins to load from the history. No achievement needs more than these spins.</summary>
    private const int MaxSpinsNeeded = 50;

    /// <param name="SymbolIndex">The symbol whose picture is shown.</param>
    /// <param name="Goal">The progress at which the achievement is reached.</param>
    private sealed record Achievement(
        int SymbolIndex, string Name, string Description, long Goal, Func<IReadOnlyList<PlayedSpin>, long> GetProgress);

    private readonly record struct PlayedSpin(long Bet, long GoldChange)
    {
        public static PlayedSpin FromHistory(GameHistoryEntry entry) => new(ParseNumber(entry.BetLevel), ParseNumber(entry.BalanceChange));

        private static long ParseNumber(string text)
        {
            const NumberStyles Styles = NumberStyles.AllowThousands | NumberStyles.AllowLeadingSign;
            return long.TryParse(text, Styles, CultureInfo.InvariantCulture, out long number) ? number : 0;
        }
    }

    private static readonly Achievement[] allAchievements =
    [
        new(0, "Chào thành phố", "Quay lượt đầu tiên", 1, static spins => spins.Count),
        new(2, "Tuần tra đêm", "Quay 50 lượt", MaxSpinsNeeded, static spins => spins.Count),
        new(4, "Bắt được đom đóm", "Thắng 10 lượt", 10, static spins => spins.Count(static spin => spin.GoldChange > 0)),
        new(3, "Đầy năng lượng", "Thắng 3 lượt liền nhau", 3, GetMaxWinStreak),
        new(5, "Gan lớn", "Cược 20,000 Gold trong một lượt", 20_000,
            static spins => spins.Select(static spin => spin.Bet).DefaultIfEmpty().Max()),
        new(8, "Sét đánh trúng", "Một lượt lãi gấp 10 lần cược", 10,
            static spins => spins.Where(static spin => spin.Bet > 0)
                .Select(static spin => spin.GoldChange / spin.Bet).DefaultIfEmpty().Max()),
    ];

    private readonly List<Node> rows = [];
    private readonly List<GameHistoryEntry> history = [];

    /// <summary>The spins since the player opened the game, the latest first.</summary>
    private readonly List<PlayedSpin> playedSpins = [];

    /// <summary>Called when the list disappears, because the player closes the window or selects the tab with the spins.</summary>
    public Action Closed { get; set; } = static () => { };

    public static Node MakeNode(Box box, out AchievementList achievements)
    {
        const float Height = 84, RowSpacing = 92;
        AchievementList list = new();
        achievements = list;
        foreach (Achievement achievement in allAchievements)
        {
            list.rows.Add(Ui.Surface("achievement", InParent(0, list.rows.Count * RowSpacing, box.Width, Height), RowSurface.ForRow(0),
                Ui.Picture("picture", AroundPointInParent(46, 42, 34), HeroSymbolDrawing.Pictures[achievement.SymbolIndex]),
                Ui.Text("name", Left(96, 36, 260).InParent, achievement.Name, TextStyles.Name),
                Ui.Text("text", Left(96, 64, 260).InParent, achievement.Description, TextStyles.Secondary.WithSize(17)),
                Ui.Group("progress", InParent(box.Width - 170, 29, 150, 26), new ProgressBar(),
                    new Node("count", FillParent, new Label("", TextStyles.Badge.WithOutline(4, Palette.Jade4))))));
        }

        return new Node("achievements", box, list).With([.. list.rows]);
    }

    protected override void OnEnable()
    {
        history.Clear();
        this.RunAfterPendingResults(() => LoadHistoryFrom(page: 1), Node.FindUpwards<MiniGame>()?.Node);
    }

    protected override void OnDisable() => Closed();

    private void LoadHistoryFrom(int page) => this.SendAndWait(GameHistoryEntry.CreateRequest(HeroesGame.Info.ServerKey, page), reply =>
    {
        GameHistoryEntry[] newEntries = [.. reply.ReadList(GameHistoryEntry.Read).Where(line => !history.Contains(line))];
        history.AddRange(newEntries);
        PlayedSpin[] spins = [.. history.Where(static line => line.Game != ChestControl.GoldMineName).Select(PlayedSpin.FromHistory)];
        Show(spins);
        if (newEntries.Length > 0 && spins.Length < MaxSpinsNeeded)
        {
            LoadHistoryFrom(page + 1);
        }
    }, hidesErrors: true); // the list of spins in the same window already reports errors

    /// <summary>Called after each spin that was not played in trial mode.</summary>
    public void AddSpin(long bet, long goldChange)
    {
        playedSpins.Insert(0, new(bet, goldChange));
        SaveAchievements(playedSpins);
    }

    /// <summary>Stores the achievements that the player has reached with these spins.</summary>
    /// <returns>All achievements that the player has ever reached, one bit for each.</returns>
    private int SaveAchievements(IReadOnlyList<PlayedSpin> spins)
    {
        string key = "heroes " + Host.Get<SessionData>().userId;
        int reachedBits = Host.Preferences.GetNumber(key);
        for (int i = 0; i < allAchievements.Length; i++)
        {
            reachedBits |= allAchievements[i].GetProgress(spins) >= allAchievements[i].Goal ? 1 << i : 0;
        }

        Host.Preferences.Set(key, reachedBits);
        return reachedBits;
    }

    private void Show(IReadOnlyList<PlayedSpin> spins)
    {
        int reachedBits = SaveAchievements(spins);
        for (int i = 0; i < allAchievements.Length; i++)
        {
            bool isReached = (reachedBits & 1 << i) != 0;
            long progress = isReached ? allAchievements[i].Goal : Math.Max(0, allAchievements[i].GetProgress(spins));
            rows[i].Get<DrawingView>().Drawing = isReached ? RowSurface.Highlighted : RowSurface.ForRow(0);
            rows[i].Find("picture")!.Alpha = isReached ? 1 : 0.4f;
            rows[i].Get<ProgressBar>("progress").Value = (float)progress / allAchievements[i].Goal;
            rows[i].Get<Label>("count").Text = isReached ? "Đã đạt" : $"{progress:N0} / {allAchievements[i].Goal:N0}";
        }
    }

    private static long GetMaxWinStreak(IReadOnlyList<PlayedSpin> spins)
    {
        int maxStreak = 0, streak = 0;
        foreach (PlayedSpin spin in spins)
        {
            streak = spin.GoldChange > 0 ? streak + 1 : 0;
            maxStreak = Math.Max(maxStreak, streak);
        }

        return maxStreak;
    }
}
