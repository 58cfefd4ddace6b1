using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>
/// A panel with two pages. One lists the jackpots of all games at the selected bet, from highest to lowest. The other lists the
/// texts of the lobby's notice bar.
/// </summary>
internal sealed class TopJackpotsDrawer : Component
{
    private const double SlideSeconds = 1, NextBetDelaySeconds = 10;
    private const float HiddenOffset = 700;
    private readonly RowList<GameInfo> list;
    private readonly Action<GameInfo> open;
    private Jackpots jackpots = null!;
    private float baseY;
    private Node panel = null!, scrim = null!, newsPage = null!, jackpotsPage = null!, emptyMessage = null!;
    private Node newsButton = null!, jackpotsButton = null!;
    private Label title = null!;
    private Tabs betTabs = null!;
    private Routine? nextBetRoutine;
    private bool isOpen, isHovered;

    private TopJackpotsDrawer(RowList<GameInfo> list, Action<GameInfo> open) => (this.list, this.open) = (list, open);

    public static Node MakeNode(Action<GameInfo> open)
    {
        Node rows = Ui.Rows("rows", OnCanvas(563, 282, 580, 476), 10, MakeRow, out RowList<GameInfo> list);
        TopJackpotsDrawer drawer = new(list, open);
        string[] betTexts = [.. Jackpots.Bets.Select(bet => AppUtil.FormatThousands(bet))];
        PointerListener hoverListener = new() { Entered = () => drawer.isHovered = true, Exited = () => drawer.isHovered = false };
        return new Node("drawer", OnCanvas(0, 128, 1706, 744), drawer, new Pane(),
            new Node("dim", FillParent, new ColourFill(Palette.Scrim), new InputBlocker { Clicked = drawer.Close }).AssignTo(out drawer.scrim),
            Ui.Window("panel", OnCanvas(533, 164, 640, 620), "Hũ lớn", drawer.Close,
                Ui.Group("jackpots", FillParent,
                    Ui.Tabs("bets", OnCanvas(563, 216, 580, 52), drawer.ChangeTopSlide, betTexts).AssignTo(out drawer.betTabs),
                    rows,
                    Ui.Group("empty", FillParent,
                        SoftLight.CreateOnCanvas(853, 480, 136),
                        Ui.Picture("picture", AroundPointOnCanvas(853, 480, 80), "launcher/jackpot"),
                        Ui.Text("text", Centre(853, 600), "Chưa có hũ nào ở mức cược này", TextStyles.Secondary))
                        .AssignTo(out drawer.emptyMessage))
                    .AssignTo(out drawer.jackpotsPage),
                Ui.ScrollArea("news", OnCanvas(563, 216, 580, 534), 10).Hidden().AssignTo(out drawer.newsPage),
                Ui.RoundButton("show news", AroundPointOnCanvas(551, 182, 27), "speaker", clicked: () => drawer.ShowPage(showsNews: true))
                    .AssignTo(out drawer.newsButton),
                Ui.RoundButton("show jackpots", AroundPointOnCanvas(615, 182, 27), "trophy", ButtonColour.Gold,
                    clicked: () => drawer.ShowPage(showsNews: false))
                    .AssignTo(out drawer.jackpotsButton),
                hoverListener)
                .AssignTitleTo(out drawer.title).AssignTo(out drawer.panel)).Hidden();
    }

    private static Node MakeRow() => Ui.Pressable(
        "row", InParent(0, 0, 580, 58), null, new PressableLook { Light = 0.07f, PressedScale = 0.985f },
        new DrawingView(new Surface(SKColors.White, 12)),
        new Node("picture", AroundPointInParent(40, 29, 25), new DrawingView()),
        Ui.Text("name", Left(82, 37, 250).InParent, "", TextStyles.Name),
        GameTile.MakeJackpotCapsule(InParent(342, 9, 220, 40), 23));

    protected override void OnCreated()
    {
        jackpots = Host.Get<Jackpots>();
        jackpots.Changed.Listen(UntilDestroyed, _ => UpdateAmounts());
    }

    protected override void OnEnable() => Host.Get<IBanners>().Suppress(UntilDisabled); // a banner would cover the title and the tabs

    // ---- opening and closing

    public void Toggle()
    {
        if (isOpen)
        {
            Close();
        }
        else
        {
            OpenTopSlide();
        }
    }

    private void OpenTopSlide()
    {
        if (!Node.Active)
        {
            Node.Active = true;
            baseY = panel.Y;
            panel.Y += HiddenOffset;
            scrim.Alpha = 0;
        }

        Host.TryGet<IChat>()?.closeChatPanel(); // the chat would cover half of this panel
        isOpen = true;
        Node.InputLocked = false;
        ShowPage(showsNews: false);
        Slide(0, 1);
        int highestBetIndex = Jackpots.Bets.Length - 1;
        if (betTabs.SelectedIndex != highestBetIndex)
        {
            betTabs.SelectedIndex = highestBetIndex;
        }
        else
        {
            ChangeTopSlide(highestBetIndex); // selecting the same tab again would not call this method
        }
    }

    public void Close()
    {
        if (isOpen)
        {
            isOpen = false;
            Node.InputLocked = true;
            nextBetRoutine?.Stop();
            Slide(HiddenOffset, 0).Then(() =>
            {
                Node.Active = false;
                panel.Y = baseY;
            });
        }
    }

    private Tween Slide(float offsetY, float scrimAlpha)
    {
        scrim.FadeTo(scrimAlpha, SlideSeconds / 2);
        return panel.MoveYTo(baseY + offsetY, SlideSeconds);
    }

    private void ShowPage(bool showsNews)
    {
        newsPage.Active = showsNews;
        jackpotsPage.Active = !showsNews;
        title.Text = showsNews ? "Tin mới" : "Hũ lớn";
        HighlightButton(newsButton, showsNews);
        HighlightButton(jackpotsButton, !showsNews);

        static void HighlightButton(Node button, bool isShown)
        {
            Ui.SetButtonColour(button, isShown ? ButtonColour.Gold : ButtonColour.Blue);
            button.InputLocked = isShown;
        }
    }

    // ---- jackpots

    private int Bet => Jackpots.Bets[betTabs.SelectedIndex];

    /// <summary>Called when a bet is selected, either by the player or automatically.</summary>
    private void ChangeTopSlide(int betIndex)
    {
        nextBetRoutine?.Stop();
        nextBetRoutine = UntilDestroyed.Run(ShowNextBetLater());
        GetValueTopPot();

        IEnumerator<Wait> ShowNextBetLater()
        {
            yield return NextBetDelaySeconds;
            yield return Wait.Until(() => !isHovered); // so that the rows do not change just before the player clicks
            betTabs.SelectedIndex = (betIndex + 1) % Jackpots.Bets.Length;
        }
    }

    // Shows the known jackpots immediately and updates them with the server's reply.
    private void GetValueTopPot()
    {
        ShowJackpots(hasServerReply: false);
        this.Send(new OutgoingRequest("MINIGAME.GET_POT_ALL"), reply =>
        {
            jackpots.Read(reply);
            ShowJackpots(hasServerReply: true);
        });
    }

    private void ShowJackpots(bool hasServerReply)
    {
        GameInfo[] games = [.. Host.Get<GameRegistry>().Games
            .Where(game => game.GuestJackpot > 0 && jackpots.GetAmount(game.ServerKey, Bet) > 1)
            .OrderByDescending(game => jackpots.GetAmount(game.ServerKey, Bet))];
        emptyMessage.Active = hasServerReply && games.Length == 0;
        int rowIndex = 0;
        list.Show(games, static game => game.ServerKey, (row, game) =>
        {
            row.Get<DrawingView>().Drawing = new Surface(SKColors.White.WithAlpha((byte)(rowIndex % 2 == 0 ? 19 : 8)), 12);
            rowIndex++;
            row.Get<Button>().Clicked = () => open(game);
            row.Get<Label>("name").Text = game.LongName;
            row.Get<DrawingView>("picture").Drawing = new GamePicture(game);
            row.Get<JackpotText>("jackpot/amount").ShowImmediately(jackpots.GetAmount(game.ServerKey, Bet));
        });
    }

    private void UpdateAmounts()
    {
        if (isOpen)
        {
            foreach ((object key, Node row) in list.Rows)
            {
                row.Get<JackpotText>("jackpot/amount").Show(jackpots.GetAmount((string)key, Bet));
            }
        }
    }

    // ---- notices

    public void ShowNews(IEnumerable<string> notices)
    {
        const StringSplitOptions SplitOptions = StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries;
        Node content = newsPage.Get<ScrollView>().Content!;
        content.DestroyChildren();
        foreach (string notice in notices.SelectMany(static text => text.Split('\t', SplitOptions)))
        {
            Node row = Ui.Surface("notice", InParent(0, 0, 580, 58), new Surface("#13FFFFFF", 12),
                Ui.Paragraph("text", InParent(18, 0, 544, 58), notice, TextStyles.Secondary, verticalAlign: 0.5f));
            content.Add(row);
            Node text = row.Find("text")!;
            row.Height = Math.Max(58, text.Get<Label>().PreferredHeight + 20);
            text.Box = InParent(18, 0, 544, row.Height);
        }
    }
}
