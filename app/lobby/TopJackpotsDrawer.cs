/*
 * Shows a sliding panel whose jackpot page is filled by a JackpotList and whose other page holds
 * the notices. Toggle opens or closes it; opening always starts on the jackpot page with the last
 * bet. Selecting a bet leads to ChangeTopSlide, which shows the known amounts, requests new ones
 * and starts the wait for the next bet, so the bets go round until Close stops the routine.
 * ShowNews is independent of this cycle and replaces the notices whether or not the panel is open.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Lobby;

/// <summary>
/// A panel with two pages. One lists the jackpots of all games at the selected bet, and changes to the next bet by itself. The other
/// lists the texts of the lobby's notice bar.
/// </summary>
internal sealed class TopJackpotsDrawer : Component
{
    private const double SlideSeconds = 1, NextBetDelaySeconds = 10;
    /// <summary>
    /// The distance between the panel's resting Y and its place when closed, used both to start the
    /// opening slide and to end the closing one.
    /// </summary>
    private const float HiddenOffset = 700;

    private Node panel = null!, scrim = null!, newsPage = null!, jackpotsPage = null!;
    private Node newsButton = null!, jackpotsButton = null!;
    private Label title = null!;
    private Tabs betTabs = null!;
    private JackpotList jackpotList = null!;
    /// <summary>
    /// Read from the panel when it opens, and the base of both slides. It is valid only because
    /// Close puts the panel back to this Y after hiding the node.
    /// </summary>
    private float shownY;
    private Routine? nextBetRoutine;
    /// <summary>
    /// isOpen turns false at the start of the closing slide, so it differs from Node.Active while
    /// the panel moves out. isHovered holds back the automatic change of bet.
    /// </summary>
    private bool isOpen, isHovered;

    public static Node MakeNode(Action<GameInfo> openGame)
    {
        // Created before its nodes because the actions below capture it. They read its fields when
        // they run, by which time the AssignTo calls have filled them.
        TopJackpotsDrawer drawer = new();
        string[] betTexts = [.. Jackpots.Bets.Select(static bet => AppUtil.FormatThousands(bet))];
        PointerListener hoverListener = new() { Entered = () => drawer.isHovered = true, Exited = () => drawer.isHovered = false };
        // This one node is used twice: it is handed to the jackpot list and also placed on the
        // jackpot page, beside the list.
        Node emptyMessage = Ui.Group("empty", FillParent,
            SoftLight.CreateOnCanvas(853, 480, 136),
            Ui.Picture("picture", AroundPointOnCanvas(853, 480, 80), "launcher/jackpot"),
            Ui.Text("text", Centre(853, 600), "Chưa có hũ nào ở mức cược này", TextStyles.Secondary));
        return new Node("drawer", OnCanvas(0, 128, 1706, 744), drawer, new Pane(),
            new Node("dim", FillParent, new ColourFill(Palette.Scrim), new InputBlocker { Clicked = drawer.Close }).AssignTo(out drawer.scrim),
            Ui.Window("panel", OnCanvas(533, 164, 640, 620), "Hũ lớn", drawer.Close,
                Ui.Group("jackpots", FillParent,
                    Ui.Tabs("bets", OnCanvas(563, 216, 580, 52), drawer.ChangeTopSlide, betTexts).AssignTo(out drawer.betTabs),
                    JackpotList.MakeNode(openGame, emptyMessage, out drawer.jackpotList),
                    emptyMessage)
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

    /// <summary>
    /// The subscription lasts as long as the component, also while the panel is closed; isOpen
    /// keeps a closed panel from updating its rows.
    /// </summary>
    protected override void OnCreated() => Host.Get<Jackpots>().Changed.Listen(UntilDestroyed, _ =>
    {
        if (isOpen)
        {
            jackpotList.UpdateAmounts();
        }
    });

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
        // Skipped when the panel is reopened during its closing slide. The node is then still
        // active, and panel.Y is no resting position that could be stored.
        if (!Node.Active)
        {
            Node.Active = true;
            shownY = panel.Y;
            panel.Y += HiddenOffset;
            scrim.Alpha = 0;
        }

        Host.TryGet<IChat>()?.closeChatPanel(); // the chat would cover half of this panel
        isOpen = true;
        // Undoes the lock that Close sets for the time of its slide.
        Node.InputLocked = false;
        ShowPage(showsNews: false);
        Slide(0, 1);
        int highestBetIndex = Jackpots.Bets.Length - 1;
        if (betTabs.SelectedIndex != highestBetIndex)
        {
            betTabs.SelectedIndex = highestBetIndex; // calls ChangeTopSlide
        }
        else
        {
            // The tab is already the right one, so no change would trigger the call. Without it,
            // reopening would neither request the jackpots nor restart the routine.
            ChangeTopSlide(highestBetIndex);
        }
    }

    public void Close()
    {
        // A second call during the closing slide does nothing, so the slide is not started twice.
        if (isOpen)
        {
            isOpen = false;
            Node.InputLocked = true;
            // The routine is bound to the life of the component. Hiding the node does not end it,
            // and it would continue to select bets.
            nextBetRoutine?.Stop();
            Slide(HiddenOffset, 0).Then(() =>
            {
                // Waits for the slide to end, so that the panel stays visible on its way out.
                // Restoring Y lets the next opening read the resting position again.
                Node.Active = false;
                panel.Y = shownY;
            });
        }
    }

    private Tween Slide(float offsetY, float scrimAlpha)
    {
        scrim.FadeTo(scrimAlpha, SlideSeconds / 2);
        // Callers get the longer animation: the move takes 1 second, the fade 0.5. Close relies on
        // this to hide the node after both.
        return panel.MoveYTo(shownY + offsetY, SlideSeconds);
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
            // Locks the button of the visible page and frees the other one.
            button.InputLocked = isShown;
        }
    }

    // ---- jackpots

    private int Bet => Jackpots.Bets[betTabs.SelectedIndex];

    /// <summary>Called when a bet is selected, either by the player or automatically.</summary>
    private void ChangeTopSlide(int betIndex)
    {
        // Stopping the old routine first leaves one countdown at a time. Otherwise a bet selected
        // by hand after 9 seconds would be replaced 1 second later.
        nextBetRoutine?.Stop();
        nextBetRoutine = UntilDestroyed.Run(ShowNextBetLater());
        GetValueTopPot();

        IEnumerator<Wait> ShowNextBetLater()
        {
            yield return NextBetDelaySeconds;
            yield return Wait.Until(() => !isHovered); // so that the rows do not change just before the player clicks
            // Nothing may follow this line, since the new selection calls ChangeTopSlide, which
            // stops this routine. After the last bet the index wraps: with 4 bets, (3 + 1) % 4 =
            // 0.
            betTabs.SelectedIndex = (betIndex + 1) % Jackpots.Bets.Length;
        }
    }

    // Shows the known jackpots immediately and updates them with the server's reply.
    private void GetValueTopPot()
    {
        // Passing false marks the amounts as provisional until the reply is read. The second call
        // uses the bet selected at that moment, which may no longer be the one of the request.
        jackpotList.Show(Bet, isComplete: false);
        this.Send(new OutgoingRequest("MINIGAME.GET_POT_ALL"), reply =>
        {
            Host.Get<Jackpots>().Read(reply);
            jackpotList.Show(Bet, isComplete: true);
        });
    }

    // ---- notices

    public void ShowNews(IReadOnlyList<string> notices)
    {
        Node content = newsPage.Get<ScrollView>().Content!;
        // The new notices replace the old ones; they are not appended.
        content.DestroyChildren();
        foreach (string notice in notices.SelectMany(NoticeItem.SplitText))
        {
            Node row = Ui.Surface("notice", InParent(0, 0, 580, 58), new Surface("#13FFFFFF", 12),
                Ui.Paragraph("text", InParent(18, 0, 544, 58), notice, TextStyles.Secondary, verticalAlign: 0.5f));
            content.Add(row);
            Node text = row.Find("text")!;
            // The height is 58 up to a text height of 38, and 20 more than the text beyond that:
            // 60 gives 80. The text box is set afterwards because it needs the final height.
            row.Height = Math.Max(58, text.Get<Label>().PreferredHeight + 20);
            text.Box = InParent(18, 0, 544, row.Height);
        }
    }
}
