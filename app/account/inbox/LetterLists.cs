/*
 * Shows one list of the inbox at a time: letters from players in one set of rows, or the portal's
 * news in another, with a pager. Show(kind) switches the rows and sends the request; the answer
 * goes through the generic Show, which fills the rows and keeps the reading position. AskNews
 * loads news page by page and stores the neighbouring page numbers for the next press of the
 * pager. Show must run before Refresh, because Kind starts empty and kinds has no entry for that.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Inbox;

/// <summary>The four lists of the inbox, one of which shows.</summary>
internal sealed class LetterLists : Component
{
    public const string General = "general", System = "system", Subscriptions = "subscriptions", Personal = "personal";

    private const int PageLength = 10, SystemKind = 4, LongestPreview = 100;
    /// <summary>
    /// System has no entry because its news goes through AskNews with SystemKind; Latest(System)
    /// would throw a KeyNotFoundException.
    /// </summary>
    private static readonly Dictionary<string, int> kinds = new() { [General] = 2, [Subscriptions] = 5, [Personal] = 0 };

    private RowList<Letter> letters = null!;
    private RowList<SystemLetter> news = null!;
    private Pager pager = null!;
    private Waiting waiting = null!;
    /// <summary>
    /// Page numbers read from the last news answer; a negative one means that there is no page on
    /// that side.
    /// </summary>
    private (int Previous, int Next) around;
    private bool isKnown; // what the list holds, be it nothing

    public required Action<Letter> Opened { get; init; }

    /// <summary>The list that shows.</summary>
    public string Kind { get; private set; } = "";

    /// <summary>
    /// The page that the pager passes is only compared with the current one to find the direction;
    /// the number to request comes from around.
    /// </summary>
    public static Node Make(LetterLists lists) => Ui.Group("lists", All,
        Ui.Rows("letters", On(481, 170, 1024, 664), 12, LetterRow, out lists.letters, Nothing()),
        Ui.Rows("news", On(481, 170, 1024, 626), 12, NewsRow, out lists.news, Nothing()),
        Ui.Pager("pager", 850, 718, page => lists.AskNews(page > lists.pager.Page ? lists.around.Next : lists.around.Previous)).Hidden().As(out lists.pager),
        Waiting.Make(OnDisc(993, 500, 30)).As(out lists.waiting),
        lists);

    private static Node Nothing() => Ui.Empty(1024, 664, "Chưa có tin nhắn nào.", "menu/inbox");

    private static Node LetterRow() => Ui.Pressable("letter", In(0, 0, 1024, 100), null, new PressLook { Light = 0.05f, Radius = 14, PressedScale = 0.99f },
        new Skin(),
        Ui.Face("face", InDisc(57, 50, 33)),
        Ui.Picture("house", InDisc(57, 50, 33), "title/app-icon"),
        Ui.Text("name", Left(113, 43, 600).Inside, "", new(22, Weight.ExtraBold, SKColors.White)),
        new Node("text", In(113, 54, 690, 28), new Label("", Texts.Secondary, Align.Left) { Wrap = true, MaximumLines = 1, Tags = false }),
        Ui.Text("day", Right(1000, 43).Inside, "", Texts.Label.In(Palette.Caption)),
        Ui.Text("time", Right(1000, 71).Inside, "", Texts.Label.In(Palette.Caption)));

    private static Node NewsRow() => new("news", In(0, 0, 1024, 100), new Skin(),
        Ui.Picture("house", InDisc(57, 50, 33), "title/app-icon"),
        Ui.Text("name", Left(113, 43).Inside, "Admin", new(22, Weight.ExtraBold, Palette.Gold2)),
        new Node("text", In(113, 55, 850, 28), new Label("", Texts.Secondary, Align.Left) { Wrap = true, Upright = 0 }),
        Ui.Text("when", Right(1000, 43).Inside, "", Texts.Label.In(Palette.Caption)));

    /// <summary>Asks for what a list of players' letters shows.</summary>
    public static OutgoingRequest Latest(string kind) => Letter.Latest(kinds[kind], PageLength);

    /// <summary>Loads a list anew.</summary>
    public void Show(string kind)
    {
        // A reload of the same kind skips this, so its rows and isKnown survive until the answer.
        if (kind != Kind)
        {
            letters.Clear();
            news.Clear();
            isKnown = pager.Node.Active = false;
        }

        Kind = kind;
        (letters.Node.Above<ScrollView>()!.Node.Active, news.Node.Above<ScrollView>()!.Node.Active) = (kind != System, kind == System);
        if (kind == System)
        {
            AskNews(1);
            return;
        }

        this.Load(waiting, Latest(kind), answer =>
        {
            // Counts the calls of Fill from 0, so it matches a row's position only while RowList
            // fills each row once, from the top.
            int place = 0;
            Show(letters, answer.ReadList(Letter.Read), static letter => (letter.Peer, letter.Time, letter.Text), (row, letter) => Fill(row, letter, place++));
        }, stays: isKnown);
    }

    /// <summary>Whoever has gone on to a letter that stays goes on reading there.</summary>
    private void Show<T>(RowList<T> rows, List<T> read, Func<T, object> key, Action<Node, T> fill)
    {
        isKnown = true;
        ScrollView view = rows.Node.Above<ScrollView>()!;
        // The topmost row still in view, even partly, is the anchor. With the offset at 250 and
        // that row at 224, above is 26; if newer letters push the row to 336, the offset becomes
        // 362. At offset 0 there is no anchor, so the list stays at the top.
        Node? first = view.Offset > 0 ? rows.Node.Children.FirstOrDefault(row => row.Box.Y + row.Height > view.Offset) : null;
        float above = first == null ? 0 : view.Offset - first.Box.Y;
        rows.Show(read, key, fill);
        // The rows need their new places before first.Box.Y is read again. If the anchor row was
        // destroyed, the list goes back to the top.
        rows.Node.ArrangeNow();
        view.Offset = first is { Destroyed: false } ? first.Box.Y + above : 0;
    }

    /// <summary>Loads what shows again, unless the player has gone on to older pages.</summary>
    public void Refresh()
    {
        if (Kind != System || pager.Page == 1)
        {
            Show(Kind);
        }
    }

    private void Fill(Node row, Letter letter, int place)
    {
        row.Get<Skin>().Drawing = RowSurface.Of(place, 14);
        row.Get<Button>().Clicked = () => Opened(letter);

        // The house replaces the face only in the general list. Subscriptions show neither, and
        // the personal list shows the face even for the portal.
        bool withFace = Kind != Subscriptions, fromPortal = letter.IsFromPortal && Kind == General;
        row.Find("face")!.Active = withFace && !fromPortal;
        row.Find("house")!.Active = withFace && fromPortal;
        row.Get<Picture>("face/face").Name = Avatars.Picture(letter.Avatar);

        Label name = row.Get<Label>("name"), text = row.Get<Label>("text");
        (name.Tags, name.Text, name.Colour) = (false, letter.Nick, letter.IsFromPortal ? Palette.Gold2 : SKColors.White);
        (text.Text, text.Colour) = (AppUtil.TruncateText(AppUtil.OneLine(letter.Text), LongestPreview), letter.IsRead ? Palette.Soft : Palette.Cream);
        name.Node.Box = name.Node.Box with { X = withFace ? 113 : 24 };
        text.Node.Box = text.Node.Box with { X = withFace ? 113 : 24 };
        (row.Get<Label>("day").Text, row.Get<Label>("time").Text) = LetterTime.Show(Host.Options.Clock, letter.Time);
    }

    // ---- news of the portal, in pages

    private void AskNews(int page)
    {
        if (page < 0)
        {
            pager.Stay();
            return;
        }

        this.Load(
            waiting,
            new OutgoingRequest("PM.LIST").WriteByte(SystemKind).WriteShort(page),
            answer =>
            {
                List<SystemLetter> read = answer.ReadList(SystemLetter.Read);
                // The two numbers follow the list in the answer, and the tuple reads them from
                // left to right, so the order here must match the answer.
                around = (answer.ReadShort(), answer.ReadShort());
                int place = 0;
                Show(news, read, static letter => (letter.Time, letter.Text), (row, letter) => FillNews(row, letter, place++));
                // With (-1, 2) the pager shows and more is true; with (-1, -1) there is no other
                // page and the pager is hidden.
                pager.Node.Active = around.Previous >= 0 || around.Next >= 0;
                pager.Show(page, more: around.Next >= 0);
            },
            pager.Stay,
            stays: isKnown);
    }

    private void FillNews(Node row, SystemLetter letter, int place)
    {
        row.Get<Skin>().Drawing = RowSurface.Of(place, 14);
        Label text = row.Get<Label>("text");
        text.ShowLinked(letter.Text);
        text.Colour = letter.IsRead ? Palette.Soft : Palette.Cream;
        (string day, string time) = LetterTime.Show(Host.Options.Clock, letter.Time);
        row.Get<Label>("when").Text = $"{day}  {time}";
        // PreferredHeight depends on the text set by ShowLinked above. A text 28 high gives a row
        // of 100, with 55 above the text and 17 below; the generic Show arranges the rows after
        // filling them, so the new heights count.
        text.Node.Box = In(113, 55, 850, text.PreferredHeight);
        row.Height = 72 + text.PreferredHeight;
    }
}
