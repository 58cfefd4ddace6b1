/*
 * Slides a panel in and out that ranks the games by their jackpot at one bet, or lists the
 * notices. Opening selects the last bet, and each selected bet runs ChangeTopSlide, which fills
 * the list from the known amounts, asks the server, fills it again from the reply, and starts a
 * timer that selects the next bet. Between two fills, Climb updates the amounts in the rows that
 * are there. The node is active from the start of the opening until the closing slide has ended,
 * while isOpen turns false as soon as closing begins.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Lobby;

/// <summary>A drawer with the largest jackpots at one bet, and with the notices on its second page.</summary>
internal sealed class TopJackpots : Component
{
    private const double SlideSeconds = 1, TurnSeconds = 10;
    /// <summary>
    /// Added to the panel's resting Y to get the place where it is out of use.
    /// </summary>
    private const float Above = 700;
    private readonly RowList<GameInfo> list;
    private readonly Action<GameInfo> open;
    private Jackpots jackpots = null!;
    /// <summary>
    /// The resting Y of the panel, read at opening. Slide counts from it, so it must be set before
    /// the first slide.
    /// </summary>
    private float home;
    private Node panel = null!, dim = null!, news = null!, page = null!, empty = null!;
    private Node newsButton = null!, jackpotsButton = null!;
    private Label title = null!;
    private Tabs bets = null!;
    private Routine? turning;
    private bool isOpen, isPointedAt;

    private TopJackpots(RowList<GameInfo> list, Action<GameInfo> open) => (this.list, this.open) = (list, open);

    public static Node Make(Action<GameInfo> open)
    {
        // The list comes first because the constructor needs it. The other parts are stored in the
        // drawer's fields while the tree is built, and the click actions read those fields only
        // when they run.
        Node rows = Ui.Rows("rows", On(563, 282, 580, 476), 10, Row, out RowList<GameInfo> list);
        TopJackpots drawer = new(list, open);
        return new Node("drawer", On(0, 128, 1706, 744), drawer, new Pane(),
            new Node("dim", All, new Shade(Palette.Scrim), new Cover { Clicked = drawer.Close }).As(out drawer.dim),
            Ui.Window("panel", On(533, 164, 640, 620), "Hũ lớn", drawer.Close,
                Ui.Group("jackpots", All,
                    Ui.Tabs("bets", On(563, 216, 580, 52), drawer.ChangeTopSlide, [.. Jackpots.Bets.Select(bet => AppUtil.FormatThousands(bet))]).As(out drawer.bets),
                    rows,
                    Ui.Group("empty", All,
                        SoftLight.On(853, 480, 136),
                        Ui.Picture("picture", OnDisc(853, 480, 80), "launcher/jackpot"),
                        Ui.Text("text", Mid(853, 600), "Chưa có hũ nào ở mức cược này", Texts.Secondary)).As(out drawer.empty)).As(out drawer.page),
                Ui.Scroll("news", On(563, 216, 580, 534), 10).Hidden().As(out drawer.news),
                Ui.RoundButton("show news", OnDisc(551, 182, 27), "speaker", clicked: () => drawer.Turn(toNews: true)).As(out drawer.newsButton),
                Ui.RoundButton("show jackpots", OnDisc(615, 182, 27), "trophy", ButtonColour.Gold, () => drawer.Turn(toNews: false)).As(out drawer.jackpotsButton),
                new Touch { Entered = () => drawer.isPointedAt = true, Left = () => drawer.isPointedAt = false }).TitleAs(out drawer.title).As(out drawer.panel)).Hidden();
    }

    /// <summary>
    /// An empty row without a click action; Fill supplies the drawings, texts and action. Fill and
    /// Climb find the parts by the names "picture", "name" and "jackpot/amount", so a renamed node
    /// must be renamed there too.
    /// </summary>
    private static Node Row() => Ui.Pressable("row", In(0, 0, 580, 58), null, new PressLook { Light = 0.07f, PressedScale = 0.985f },
        new Skin(new Surface(SKColors.White, 12)),
        new Node("picture", InDisc(40, 29, 25), new Skin()),
        Ui.Text("name", Left(82, 37, 250).Inside, "", Texts.Name),
        Tile.Capsule(In(342, 9, 220, 40), 23));

    protected override void OnCreated()
    {
        jackpots = Host.Get<Jackpots>();
        // Listens even while the drawer is hidden, which is why Climb checks isOpen.
        jackpots.Changed.Listen(UntilDestroyed, _ => Climb());
    }

    protected override void OnEnable() => Host.Get<IBanners>().KeepAway(UntilDisabled); // its title and tabs stand where one would hang

    // ---- in and out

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
        // The node stays active while the panel slides out. Opening it again at that time must
        // skip this block, or a Y from the middle of the slide would be taken as the resting
        // place.
        if (!Node.Active)
        {
            Node.Active = true;
            home = panel.Y;
            panel.Y += Above;
            dim.Alpha = 0;
        }

        Host.TryGet<IChat>()?.closeChatPanel(); // it would lie over half of this one
        (isOpen, Node.Locked) = (true, false);
        Turn(toNews: false);
        Slide(0, 1);
        int highest = Jackpots.Bets.Length - 1;
        // Both branches lead to ChangeTopSlide, so each opening asks the server again and starts
        // the full waiting time.
        if (bets.Chosen != highest)
        {
            bets.Chosen = highest;
        }
        else
        {
            ChangeTopSlide(highest); // the tabs tell only of a change
        }
    }

    public void Close()
    {
        if (isOpen)
        {
            (isOpen, Node.Locked) = (false, true);
            // The routine runs until the drawer is destroyed, not until it is hidden. If it went
            // on, it would select bets and send requests behind a closed drawer.
            turning?.Stop();
            Slide(Above, 0).Then(() =>
            {
                // Only after the slide, or the panel would vanish at once. Y goes back to the
                // resting place because the next opening reads it from there.
                Node.Active = false;
                panel.Y = home;
            });
        }
    }

    /// <summary>
    /// The shade fades in half the time of the move, 0.5 of 1 second. The tween returned is that of
    /// the move, so what Close appends waits for the longer of the two.
    /// </summary>
    private Tween Slide(float above, float dimmed)
    {
        dim.FadeTo(dimmed, SlideSeconds / 2);
        return panel.MoveYTo(home + above, SlideSeconds);
    }

    private void Turn(bool toNews)
    {
        (news.Active, page.Active) = (toNews, !toNews);
        title.Text = toNews ? "Tin mới" : "Hũ lớn";
        Mark(newsButton, toNews);
        Mark(jackpotsButton, !toNews);

        static void Mark(Node button, bool isShown)
        {
            Ui.Recolour(button, isShown ? ButtonColour.Gold : ButtonColour.Blue);
            // The button of the page on show is locked, so only the other page can be chosen.
            button.Locked = isShown;
        }
    }

    // ---- the jackpots of one bet

    private int Bet => Jackpots.Bets[bets.Chosen];

    private void ChangeTopSlide(int level)
    {
        // A bet chosen by hand also gets the full 10 seconds, since the timer of the previous bet
        // ends here.
        turning?.Stop();
        turning = UntilDestroyed.Run(TurnLater());
        GetValueTopPot();

        IEnumerator<Wait> TurnLater()
        {
            yield return TurnSeconds;
            yield return Wait.Until(() => !isPointedAt); // no row changes under a press
            // Must stay the last step: the change calls ChangeTopSlide, which stops this routine
            // and starts its successor. The remainder leads from the last bet to the first: with 3
            // bets, level 2 gives 3 % 3 = 0.
            bets.Chosen = (level + 1) % Jackpots.Bets.Length;
        }
    }

    // What is known already shows at once, under the right bet; the answer brings the rest.
    private void GetValueTopPot()
    {
        Fill(complete: false);
        this.Send(new OutgoingRequest("MINIGAME.GET_POT_ALL"), reply =>
        {
            jackpots.Read(reply);
            // Bet is read again here, so a reply that comes after a change of tab fills the list
            // for the bet now chosen.
            Fill(complete: true);
        });
    }

    private void Fill(bool complete)
    {
        // An amount of 1 is left out just like 0. Games with equal amounts keep the order of the
        // registry, because the sort is stable.
        GameInfo[] rich = [.. Host.Get<GameRegistry>().Games
            .Where(game => game.GuestJackpot > 0 && jackpots.Of(game.Key, Bet) > 1)
            .OrderByDescending(game => jackpots.Of(game.Key, Bet))];
        // Before the reply an empty list may only mean that nothing is known yet, so the message
        // waits for the complete fill.
        empty.Active = complete && rich.Length == 0;
        int place = 0;
        list.Show(rich, static game => game.Key, (row, game) =>
        {
            // Shades the rows by turns: place 0 gets alpha 19, place 1 gets 8, place 2 gets 19.
            // The count follows the calls of this action, not the game.
            row.Get<Skin>().Drawing = new Surface(SKColors.White.WithAlpha((byte)(place++ % 2 == 0 ? 19 : 8)), 12);
            row.Get<Button>().Clicked = () => open(game);
            row.Get<Label>("name").Text = game.LongName;
            row.Get<Skin>("picture").Drawing = new GamePicture(game);
            row.Get<JackpotText>("jackpot/amount").Set(jackpots.Of(game.Key, Bet));
        });
    }

    private void Climb()
    {
        if (isOpen)
        {
            // Changes amounts only. A game that overtakes another keeps its row until the next
            // Fill sorts again. The cast to string holds because Fill uses game.Key as the key.
            foreach ((object key, Node row) in list.Rows)
            {
                row.Get<JackpotText>("jackpot/amount").Show(jackpots.Of((string)key, Bet));
            }
        }
    }

    // ---- the notices

    public void ShowNews(IEnumerable<string> notices)
    {
        Node content = news.Get<ScrollView>().Content!;
        content.DestroyChildren();
        // One notice can give several rows: "a\t\t b " becomes "a" and "b", without the blank part
        // and the outer spaces.
        foreach (string notice in notices.SelectMany(static text => text.Split('\t', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)))
        {
            Node row = Ui.Surface("notice", In(0, 0, 580, 58), new Surface("#13FFFFFF", 12),
                Ui.Paragraph("text", In(18, 0, 544, 58), notice, Texts.Secondary, upright: 0.5f));
            content.Add(row);
            Node text = row.Find("text")!;
            // A text 30 high keeps the row at 58; one 70 high makes it 90. The text box then takes
            // the same height, so that the text stays in the middle of the row.
            row.Height = Math.Max(58, text.Get<Label>().PreferredHeight + 20);
            text.Box = In(18, 0, 544, row.Height);
        }
    }
}
