using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>One half of the window: it shows the bets on its side and lets the player bet there.</summary>
internal sealed class BettingSideView : Component
{
    private static readonly TextStyle[] sideNameStyles =
    [
        new TextStyle(104, FontWeight.ExtraBold, "#FFFFFF #FFF0B8 #FFC63D #E8901A") { ShadowOffset = 5 }.WithOutline(12, Palette.Red4),
        new TextStyle(104, FontWeight.ExtraBold, "#FFFFFF #E4EBFF #A9BCF6") { ShadowOffset = 5 }.WithOutline(12, "#141F66"),
    ];

    private Node clickArea = null!, sideNameText = null!, enteredAmountBox = null!, bettingClosedSign = null!;
    private Label players = null!, enteredAmountLabel = null!;
    private CountUp ownBet = null!, pot = null!;
    private Button betButton = null!;

    /// <param name="side">Tài, the left half of the window, or Xỉu, the right half.</param>
    /// <param name="onSelected">Called when the player wants to bet on this side.</param>
    public static Node MakeNode(int side, string name, string displayedSideName, string sumRange, ButtonColour colour, Action onSelected)
    {
        const float Width = TXControl.Width;
        bool isLeft = side == TaiXiuRound.TaiSide;
        // Positions are given for the left half of the window and mirrored for the right half.
        float MirrorXIfRight(float x) => isLeft ? x : Width - x;
        Box MirrorBoxIfRight(float x, float y, float width, float height) => InParent(isLeft ? x : Width - x - width, y, width, height);
        TextPosition GetOuterTextPosition(float x, float baseline) =>
            (isLeft ? TextPosition.Left(x, baseline) : TextPosition.Right(MirrorXIfRight(x), baseline)).InParent;
        TextPosition GetInnerTextPosition(float x, float baseline) =>
            (isLeft ? TextPosition.Right(x, baseline) : TextPosition.Left(MirrorXIfRight(x), baseline)).InParent;
        // The winning side is lit so brightly that texts without an outline would be hard to read there.
        TextStyle AddOutline(TextStyle style) => style.WithOutline(4, sideNameStyles[side].OutlineColour);
        BettingSideView view = new();
        return Ui.Group(name, FillParent, view,
            // A click on the large name of the side works like the bet button.
            new Node("half", MirrorBoxIfRight(26, 64, 342, 348), new Button { Clicked = onSelected, IsSkippedByTab = true })
                .AssignTo(out view.clickArea),
            Ui.Icon("user", AroundPointInParent(MirrorXIfRight(58), 93, 12), Palette.Cream),
            Ui.Text("players", GetOuterTextPosition(76, 101), "0", AddOutline(TextStyles.Name)).AssignTo(out view.players),
            Ui.Text("range", GetInnerTextPosition(372, 101), sumRange, AddOutline(new(20, FontWeight.Bold, SKColors.White.Fade(0.8f)))),
            Ui.Text("word", TextPosition.Centre(MirrorXIfRight(202), 206).InParent, displayedSideName, sideNameStyles[side])
                .AssignTo(out view.sideNameText),
            new Node("own", InParent(MirrorXIfRight(202), 240, 0, 0), new StackLayout { Gap = 8, Align = 0.5f },
                new Node("label", InParent(0, 0, 0, 0),
                    new Label("Bạn cược", AddOutline(new(19, FontWeight.SemiBold, SKColors.White))) { AutoSize = true }),
                new Node("gold", InParent(0, 0, 0, 0),
                    new Label("0", AddOutline(new(23, FontWeight.ExtraBold, Palette.Gold2))) { AutoSize = true },
                    new CountUp().AssignTo(out view.ownBet))),
            Ui.SunkenArea("pot", MirrorBoxIfRight(62, 264, 280, 54), 99, 0.62f,
                Ui.Coin(AroundPointInParent(26, 27, 22)),
                Ui.Text("gold", TextPosition.Centre(153, 38, 200).InParent, "0", new(30, FontWeight.ExtraBold, Palette.GoldText))
                    .With(new CountUp().AssignTo(out view.pot))),
            Ui.Button("enter", MirrorBoxIfRight(62, 334, 280, 54), "ĐẶT CƯỢC", colour, onSelected, fontSize: 22)
                .AssignTo(out view.betButton),
            Ui.Surface("typing", MirrorBoxIfRight(62, 334, 280, 58),
                new Surface(SKColor.Parse("#1A0410"), 16) { Line = Palette.Gold2, LineWidth = 3 },
                Ui.Text("gold", TextPosition.Centre(140, 39, 240).InParent, "0", new(28, FontWeight.ExtraBold, SKColors.White))
                    .AssignTo(out view.enteredAmountLabel))
                .Hidden().AssignTo(out view.enteredAmountBox),
            Ui.Surface("closed", MirrorBoxIfRight(62, 334, 280, 54), new Surface(SKColor.Parse("#0A0414").Fade(0.42f), 16),
                new Node("content", FillParent, new StackLayout { Gap = 10, Align = 0.5f },
                    Ui.Icon("lock", InParent(0, 0, 24, 24), SKColors.White.Fade(0.6f)),
                    new Node("text", InParent(0, 0, 0, 0),
                        new Label("ĐẶT CƯỢC", new(22, FontWeight.ExtraBold, SKColors.White.Fade(0.6f))) { AutoSize = true })))
                .Hidden().AssignTo(out view.bettingClosedSign));
    }

    /// <param name="bettingSide">The bets on this side; null if they are not known yet.</param>
    /// <param name="immediately">Whether the amounts change without counting up.</param>
    public void ShowPot(BettingSide? bettingSide, bool immediately)
    {
        if (bettingSide == null)
        {
            players.Text = "";
            pot.Clear();
            ownBet.Clear();
            return;
        }

        players.Text = AppUtil.FormatThousands(bettingSide.PlayerCount);
        pot.Show(bettingSide.Pot, immediately);
        ownBet.Show(bettingSide.OwnBet, immediately);
        clickArea.InputLocked = betButton.Waiting = bettingSide.IsBetPending;
    }

    /// <param name="enteredAmount">The amount of the bet that the player is entering for this side; null if there is none.</param>
    /// <param name="isBettingOpen">Whether players can bet now.</param>
    /// <param name="isResultShown">Whether the dice are visible. The sign that betting is closed is hidden then.</param>
    public void ShowBetInput(long? enteredAmount, bool isBettingOpen, bool isResultShown)
    {
        betButton.Node.Active = clickArea.Active = isBettingOpen && enteredAmount == null;
        enteredAmountBox.Active = isBettingOpen && enteredAmount != null;
        enteredAmountLabel.Text = AppUtil.FormatGrouped(enteredAmount ?? 0);
        bettingClosedSign.Active = !isBettingOpen && !isResultShown;
    }

    /// <summary>Called when this side has won. Its name grows and shrinks repeatedly.</summary>
    public void StartPulse()
    {
        const double PulseSeconds = 0.125;
        sideNameText.ZoomTo(1.2f, PulseSeconds).With(loops: -1, backAndForth: true);
    }

    /// <summary>Removes the effects that mark this side as the winner or the loser.</summary>
    public void ClearResult()
    {
        Node.Transparency = 0;
        sideNameText.StopTweens("zoom");
        sideNameText.Zoom = 1;
    }
}
