using System.Globalization;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Profile;

/// <summary>What the history is asked for: a game, and the first and the last day as the server reads them.</summary>
internal readonly record struct HistoryQuestion(string Game, string From, string To);

/// <summary>The player's finished matches, page by page.</summary>
internal sealed class HistoryTable : Component
{
    public const string Day = "dd-MM-yyyy";

    private Node heads = null!;
    private RowList<HistoryLineData> rows = null!;
    private ScrollView scroll = null!;
    private Pager pager = null!;
    private Waiting waiting = null!;

    /// <summary>What the player has searched for last, and what the rows that show were asked for.</summary>
    private HistoryQuestion asked, answered;

    /// <summary>What the player wants to see now. A new question begins with its first page.</summary>
    public required Func<HistoryQuestion> Question { get; init; }

    /// <summary>Told of the games in each answer.</summary>
    public Action<IReadOnlyList<GameFilter>>? GamesRead { get; init; }

    /// <summary>What stands there when no match of any game has been found.</summary>
    public string Nothing { get; init; } = "Chưa có ván nào trong ngày này.";

    /// <summary>1024 wide from this place on, with all its rows 564 high.</summary>
    public static Node Make(float x, float y, HistoryTable table) => Ui.Group("history table", On(x, y, 1024, 564),
        Ui.Group("heads", All,
            Head("Phiên", Left(28, 22)), Head("Thời gian", Left(186, 22)), Head("Trò chơi", Left(408, 22)),
            Head("Thay đổi", Right(776, 22)), Head("Số dư", Right(996, 22))).Hidden().As(out table.heads),
        Ui.Rows("rows", In(0, 36, 1024, 456), 8, Row, out table.rows, Ui.Empty(1024, 430, "", "menu/history")).As(out table.scroll),
        Waiting.Make(InDisc(512, 264, 30)).As(out table.waiting),
        Ui.Pager("pager", 512, 542, table.Turn).Hidden().As(out table.pager))
        .With(table);

    private static Node Head(string text, TextPlace at) => Ui.Text("head", at.Inside, text, new(18, Weight.Bold, Palette.Caption));

    private static Node Row()
    {
        TextStyle plain = Texts.Name.Sized(20), money = new(20, Weight.ExtraBold, Palette.Gold2);
        return new("row", In(0, 0, 1024, 50), new Skin(),
            Ui.Text("round", Left(28, 32, 150).Inside, "", plain.In(Palette.Soft)),
            Ui.Text("time", Left(186, 32, 210).Inside, "", plain),
            Ui.Text("game", Left(408, 32, 200).Inside, "", plain),
            Ui.Text("change", Right(776, 32, 150).Inside, "", money),
            Ui.Text("balance", Right(996, 32, 200).Inside, "", money));
    }

    protected override void OnEnable() => Search();

    /// <summary>Starts with the first page of a new question.</summary>
    public void Search() => Ask(asked = Question(), 1);

    // With a refused search the rows before it stay, and go on.
    private void Turn(int page)
    {
        HistoryQuestion now = Question();
        asked = now == answered ? now : asked; // he has gone back to what he sees
        if (now == asked)
        {
            Ask(answered, page);
        }
        else
        {
            Search();
        }
    }

    private void Ask(HistoryQuestion question, int page)
    {
        rows.Empty!.Active = false; // that was said of another day
        pager.Node.Locked = true;
        this.Load(
            waiting,
            HistoryLineData.Question(question.Game, page, question.From, question.To),
            answer =>
            {
                List<HistoryLineData> matches = answer.ReadList(HistoryLineData.Read);
                List<GameFilter> games = answer.Left > 0 ? GameFilter.ReadList(answer) : [];
                answered = question;
                Show(matches, page);
                GamesRead?.Invoke(games);
            },
            pager.Stay,
            stays: rows.Rows.Count > 0,
            again: Search);
    }

    private void Show(List<HistoryLineData> matches, int page)
    {
        if (matches.Count == 0 && page > 1)
        {
            pager.Show(pager.Page, more: false); // the page before was the last one, and stays
            return;
        }

        heads.Active = pager.Node.Active = matches.Count > 0;
        rows.Empty!.SetText(answered.Game == GameFilter.All.Code ? Nothing : "Không tìm thấy ván nào.");
        int place = 0;
        rows.Show(matches, match => (match.TurnId, place), (row, match) => Fill(row, match, place++));
        scroll.Offset = 0;
        pager.Show(page, more: matches.Count > 0);
    }

    private static void Fill(Node row, HistoryLineData match, int place)
    {
        row.Get<Skin>().Drawing = RowSurface.Of(place);
        (row.Get<Label>("round").Text, row.Get<Label>("time").Text) = (match.TurnId, match.TimeStamp);
        row.Get<Label>("game").Text = match.Game;
        Label change = row.Get<Label>("change");
        bool isNumber = TryRead(match.AmountChange, out long amount);
        change.Text = isNumber ? amount.ToString("+#,0;-#,0;0", CultureInfo.InvariantCulture) : match.AmountChange;
        change.Colour = amount < 0 || !isNumber && match.AmountChange.StartsWith('-') ? Palette.Red1 : Palette.Jade1;
        row.Get<Label>("balance").Text = TryRead(match.Balance, out long balance) ? balance.ToString("N0", CultureInfo.InvariantCulture) : match.Balance;
    }

    private static bool TryRead(string text, out long amount) => long.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out amount);
}
