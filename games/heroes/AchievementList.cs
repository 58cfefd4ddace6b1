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
    private const float RowHeight = 84, RowSpacing = 92;

    private Node[] rows = [];
    private readonly List<GameHistoryEntry> history = [];

    /// <summary>The spins since the player opened the game, the latest first.</summary>
    private readonly List<PlayedSpin> playedSpins = [];

    /// <summary>Called when the list disappears, because the player closes the window or selects the tab with the spins.</summary>
    public Action Closed { get; set; } = static () => { };

    public Node MakeNode(Box box)
    {
        rows = [.. Achievement.All.Select((achievement, i) =>
            Ui.Surface("achievement", InParent(0, i * RowSpacing, box.Width, RowHeight), RowSurface.ForRow(0),
                Ui.Picture("picture", AroundPointInParent(46, 42, 34), HeroSymbolDrawing.Pictures[achievement.SymbolIndex]),
                Ui.Text("name", Left(96, 36, 260).InParent, achievement.Name, TextStyles.Name),
                Ui.Text("text", Left(96, 64, 260).InParent, achievement.Description, TextStyles.Secondary.WithSize(17)),
                Ui.Group("progress", InParent(box.Width - 170, 29, 150, 26), new ProgressBar(),
                    new Node("count", FillParent, new Label("", TextStyles.Badge.WithOutline(4, Palette.Jade4))))))];
        return new Node("achievements", box, this).With([.. rows]);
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
        if (newEntries.Length > 0 && spins.Length < Achievement.MaxSpinsNeeded)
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
    /// <returns>The <see cref="Achievement.Bit"/> of each achievement that the player has ever reached.</returns>
    private int SaveAchievements(IReadOnlyList<PlayedSpin> spins)
    {
        string key = "heroes " + Host.Get<SessionData>().userId;
        int reachedBits = Host.Preferences.GetNumber(key);
        foreach (Achievement achievement in Achievement.All.Where(achievement => achievement.GetProgress(spins) >= achievement.Goal))
        {
            reachedBits |= 1 << achievement.Bit;
        }

        Host.Preferences.Set(key, reachedBits);
        return reachedBits;
    }

    private void Show(IReadOnlyList<PlayedSpin> spins)
    {
        int reachedBits = SaveAchievements(spins);
        foreach ((Node row, Achievement achievement) in rows.Zip(Achievement.All))
        {
            bool isReached = (reachedBits & 1 << achievement.Bit) != 0;
            long progress = isReached ? achievement.Goal : Math.Max(0, achievement.GetProgress(spins));
            row.Get<DrawingView>().Drawing = isReached ? RowSurface.Highlighted : RowSurface.ForRow(0);
            row.Find("picture")!.Alpha = isReached ? 1 : 0.4f;
            row.Get<ProgressBar>("progress").Value = (float)progress / achievement.Goal;
            row.Get<Label>("count").Text = isReached ? "Đã đạt" : $"{progress:N0} / {achievement.Goal:N0}";
        }
    }
}
