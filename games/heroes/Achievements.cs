/*
 * Lists the achievements of this game with a progress bar for each, and remembers for each user
 * which ones have been reached. When the list is enabled, Read fetches the history page by page,
 * and Show redraws the rows after each page. Add records a turn just played without redrawing.
 * Both ways lead through Keep, which adds newly reached achievements to the bits stored in the
 * preferences.
 */
using System.Globalization;
using Korval.MiniGames;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Heroes;

/// <summary>What the player has reached in this game, once and for all. How far he is with the rest his latest turns tell.</summary>
internal sealed class Achievements : Component
{
    /// <summary>No achievement needs more turns.</summary>
    private const int Enough = 50;

    /// <param name="Symbol">Its picture, by its number among the reels' symbols.</param>
    /// <param name="Goal">Reached with so much of what is counted.</param>
    private sealed record Achievement(int Symbol, string Name, string Text, long Goal, Func<IReadOnlyList<Turn>, long> Count);

    private readonly record struct Turn(long Bet, long Change)
    {
        public static Turn Of(HistoryLineData line) => new(Number(line.BetLevel), Number(line.AmountChange));

        /// <summary>
        /// Reads "20,000" or "-1,500" the same way in every device culture. Text that cannot be
        /// parsed, such as "1.5", counts as 0.
        /// </summary>
        private static long Number(string text) => long.TryParse(text, NumberStyles.AllowThousands | NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out long number) ? number : 0;
    }

    /// <summary>
    /// The position in this array is the bit under which an achievement is stored, so new ones
    /// belong at the end; reordering would hand saved bits to others. DefaultIfEmpty makes Max
    /// return 0 without turns instead of throwing. The ratio is an integer division: a gain of 95
    /// on a bet of 10 counts as 9.
    /// </summary>
    private static readonly Achievement[] all =
    [
        new(0, "Chào thành phố", "Quay lượt đầu tiên", 1, static turns => turns.Count),
        new(2, "Tuần tra đêm", "Quay 50 lượt", Enough, static turns => turns.Count),
        new(4, "Bắt được đom đóm", "Thắng 10 lượt", 10, static turns => turns.Count(static turn => turn.Change > 0)),
        new(3, "Đầy năng lượng", "Thắng 3 lượt liền nhau", 3, LongestRow),
        new(5, "Gan lớn", "Cược 20,000 Gold trong một lượt", 20_000, static turns => turns.Select(static turn => turn.Bet).DefaultIfEmpty().Max()),
        new(8, "Sét đánh trúng", "Một lượt lãi gấp 10 lần cược", 10, static turns => turns.Where(static turn => turn.Bet > 0).Select(static turn => turn.Change / turn.Bet).DefaultIfEmpty().Max()),
    ];

    /// <summary>
    /// In the same order as the achievements, since Show uses one index for both.
    /// </summary>
    private readonly List<Node> rows = [];
    private readonly List<HistoryLineData> history = [];

    /// <summary>On this visit, the latest first.</summary>
    private readonly List<Turn> played = [];

    /// <summary>They have gone, or another page has taken their place.</summary>
    public Action Gone { get; set; } = static () => { };

    public static Node Make(Box box, out Achievements made)
    {
        const float Height = 84, Step = 92;
        Achievements list = made = new();
        foreach (Achievement achievement in all)
        {
            // The count is read before the row is added, so the first row is at 0 and the next at
            // 92. Show finds the parts by these names.
            list.rows.Add(Ui.Surface("achievement", In(0, list.rows.Count * Step, box.Width, Height), RowSurface.Of(0),
                Ui.Picture("picture", InDisc(46, 42, 34), Symbol.Pictures[achievement.Symbol]),
                Ui.Text("name", Left(96, 36, 260).Inside, achievement.Name, Texts.Name),
                Ui.Text("text", Left(96, 64, 260).Inside, achievement.Text, Texts.Secondary.Sized(17)),
                Ui.Group("progress", In(box.Width - 170, 29, 150, 26), new ProgressBar(), new Node("count", All, new Label("", Texts.Badge.Outlined(4, Palette.Jade4))))));
        }

        return new Node("achievements", box, list).With([.. list.rows]);
    }

    protected override void OnEnable()
    {
        // Old lines would make page 1 look already known, and reading would stop there.
        history.Clear();
        this.AfterResults(() => Read(page: 1), Node.Above<MiniGame>()?.Node);
    }

    protected override void OnDisable() => Gone();

    private void Read(int page) => this.Ask(HistoryLineData.Question(HeroesGame.Info.Key, page), answer =>
    {
        // Lines already read are dropped, so overlapping pages do not count a turn twice.
        HistoryLineData[] older = [.. answer.ReadList(HistoryLineData.Read).Where(line => !history.Contains(line))];
        history.AddRange(older);
        Turn[] turns = [.. history.Where(static line => line.Game != ChestControl.GoldMine).Select(Turn.Of)];
        Show(turns);
        // Gold mine lines count as new but not as turns, so a page full of them does not end the
        // reading. It ends at 50 turns or at a page with nothing new.
        if (older.Length > 0 && turns.Length < Enough)
        {
            Read(page + 1);
        }
    }, quiet: true); // the list beside it has told why

    /// <summary>He has played a turn.</summary>
    public void Add(long bet, long change)
    {
        played.Insert(0, new(bet, change));
        Keep(played);
    }

    /// <summary>Remembers what the player has reached with these turns.</summary>
    /// <returns>All that he has ever reached, a bit for each.</returns>
    private int Keep(IReadOnlyList<Turn> turns)
    {
        string key = "heroes " + Host.Get<SessionData>().userId;
        // Starting from the stored bits means that an achievement stays reached when the latest
        // turns no longer show it.
        int reached = Host.Preferences.Number(key);
        for (int i = 0; i < all.Length; i++)
        {
            // With the first and third reached, the bits are 1 | 4 = 5.
            reached |= all[i].Count(turns) >= all[i].Goal ? 1 << i : 0;
        }

        Host.Preferences.Set(key, reached);
        return reached;
    }

    private void Show(IReadOnlyList<Turn> turns)
    {
        int reached = Keep(turns);
        for (int i = 0; i < all.Length; i++)
        {
            bool isReached = (reached & 1 << i) != 0;
            // A reached achievement shows its full goal, whatever the latest turns say. The lower
            // limit hides a negative ratio when each turn lost.
            long count = isReached ? all[i].Goal : Math.Max(0, all[i].Count(turns));
            rows[i].Get<Skin>().Drawing = isReached ? RowSurface.Own : RowSurface.Of(0);
            rows[i].Find("picture")!.Alpha = isReached ? 1 : 0.4f;
            // Without the cast, 7 of 10 would be 0.
            rows[i].Get<ProgressBar>("progress").Value = (float)count / all[i].Goal;
            rows[i].Get<Label>("count").Text = isReached ? "Đã đạt" : $"{count:N0} / {all[i].Goal:N0}";
        }
    }

    /// <summary>
    /// Changes of +, +, -, +, +, + give rows of 1, 2, 0, 1, 2, 3 and the result 3. A change of zero
    /// also breaks a row.
    /// </summary>
    private static long LongestRow(IReadOnlyList<Turn> turns)
    {
        int longest = 0, row = 0;
        foreach (Turn turn in turns)
        {
            row = turn.Change > 0 ? row + 1 : 0;
            longest = Math.Max(longest, row);
        }

        return longest;
    }
}
