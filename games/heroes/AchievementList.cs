using System.Globalization;
using Korval.MiniGames;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Heroes;

/// <summary>What the player has reached in this game, once and for all. How far he is with the rest his latest turns tell.</summary>
internal sealed class AchievementList : Component
{
    /// <summary>No achievement needs more turns.</summary>
    private const int MaxTurnsNeeded = 50;

    /// <param name="SymbolIndex">Its picture, by its number among the reels' symbols.</param>
    /// <param name="Goal">Reached with so much of what is counted.</param>
    private sealed record Achievement(int SymbolIndex, string Name, string Description, long Goal, Func<IReadOnlyList<PlayedTurn>, long> GetProgress);

    private readonly record struct PlayedTurn(long Bet, long GoldChange)
    {
        public static PlayedTurn FromHistory(HistoryLineData line) => new(ParseNumber(line.BetLevel), ParseNumber(line.AmountChange));

        private static long ParseNumber(string text) => long.TryParse(text, NumberStyles.AllowThousands | NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out long number) ? number : 0;
    }

    private static readonly Achievement[] all =
    [
        new(0, "Chào thành phố", "Quay lượt đầu tiên", 1, static turns => turns.Count),
        new(2, "Tuần tra đêm", "Quay 50 lượt", MaxTurnsNeeded, static turns => turns.Count),
        new(4, "Bắt được đom đóm", "Thắng 10 lượt", 10, static turns => turns.Count(static turn => turn.GoldChange > 0)),
        new(3, "Đầy năng lượng", "Thắng 3 lượt liền nhau", 3, GetMaxWinStreak),
        new(5, "Gan lớn", "Cược 20,000 Gold trong một lượt", 20_000, static turns => turns.Select(static turn => turn.Bet).DefaultIfEmpty().Max()),
        new(8, "Sét đánh trúng", "Một lượt lãi gấp 10 lần cược", 10, static turns => turns.Where(static turn => turn.Bet > 0).Select(static turn => turn.GoldChange / turn.Bet).DefaultIfEmpty().Max()),
    ];

    private readonly List<Node> rows = [];
    private readonly List<HistoryLineData> history = [];

    /// <summary>On this visit, the latest first.</summary>
    private readonly List<PlayedTurn> playedTurns = [];

    /// <summary>They have gone, or another page has taken their place.</summary>
    public Action Closed { get; set; } = static () => { };

    public static Node Make(Box box, out AchievementList achievements)
    {
        const float Height = 84, Step = 92;
        AchievementList list = achievements = new();
        foreach (Achievement achievement in all)
        {
            list.rows.Add(Ui.Surface("achievement", InParent(0, list.rows.Count * Step, box.Width, Height), RowSurface.ForRow(0),
                Ui.Picture("picture", AroundPointInParent(46, 42, 34), HeroSymbolDrawing.Pictures[achievement.SymbolIndex]),
                Ui.Text("name", Left(96, 36, 260).InParent, achievement.Name, TextStyles.Name),
                Ui.Text("text", Left(96, 64, 260).InParent, achievement.Description, TextStyles.Secondary.WithSize(17)),
                Ui.Group("progress", InParent(box.Width - 170, 29, 150, 26), new ProgressBar(), new Node("count", FillParent, new Label("", TextStyles.Badge.WithOutline(4, Palette.Jade4))))));
        }

        return new Node("achievements", box, list).With([.. list.rows]);
    }

    protected override void OnEnable()
    {
        history.Clear();
        this.RunAfterResults(() => LoadHistoryFrom(page: 1), Node.FindUpwards<MiniGame>()?.Node);
    }

    protected override void OnDisable() => Closed();

    private void LoadHistoryFrom(int page) => this.SendAndWait(HistoryLineData.CreateRequest(HeroesGame.Info.ServerKey, page), answer =>
    {
        HistoryLineData[] older = [.. answer.ReadList(HistoryLineData.Read).Where(line => !history.Contains(line))];
        history.AddRange(older);
        PlayedTurn[] turns = [.. history.Where(static line => line.Game != ChestControl.GoldMineName).Select(PlayedTurn.FromHistory)];
        Show(turns);
        if (older.Length > 0 && turns.Length < MaxTurnsNeeded)
        {
            LoadHistoryFrom(page + 1);
        }
    }, hidesErrors: true); // the list beside it has told why

    /// <summary>He has played a turn.</summary>
    public void AddTurn(long bet, long change)
    {
        playedTurns.Insert(0, new(bet, change));
        SaveAchievements(playedTurns);
    }

    /// <summary>Remembers what the player has reached with these turns.</summary>
    /// <returns>All that he has ever reached, a bit for each.</returns>
    private int SaveAchievements(IReadOnlyList<PlayedTurn> turns)
    {
        string key = "heroes " + Host.Get<SessionData>().userId;
        int reached = Host.Preferences.GetNumber(key);
        for (int i = 0; i < all.Length; i++)
        {
            reached |= all[i].GetProgress(turns) >= all[i].Goal ? 1 << i : 0;
        }

        Host.Preferences.Set(key, reached);
        return reached;
    }

    private void Show(IReadOnlyList<PlayedTurn> turns)
    {
        int reached = SaveAchievements(turns);
        for (int i = 0; i < all.Length; i++)
        {
            bool isReached = (reached & 1 << i) != 0;
            long count = isReached ? all[i].Goal : Math.Max(0, all[i].GetProgress(turns));
            rows[i].Get<DrawingView>().Drawing = isReached ? RowSurface.Highlighted : RowSurface.ForRow(0);
            rows[i].Find("picture")!.Alpha = isReached ? 1 : 0.4f;
            rows[i].Get<ProgressBar>("progress").Value = (float)count / all[i].Goal;
            rows[i].Get<Label>("count").Text = isReached ? "Đã đạt" : $"{count:N0} / {all[i].Goal:N0}";
        }
    }

    private static long GetMaxWinStreak(IReadOnlyList<PlayedTurn> turns)
    {
        int longest = 0, row = 0;
        foreach (PlayedTurn turn in turns)
        {
            row = turn.GoldChange > 0 ? row + 1 : 0;
            longest = Math.Max(longest, row);
        }

        return longest;
    }
}
