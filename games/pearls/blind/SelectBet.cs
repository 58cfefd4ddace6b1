using Korval.Reels;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls.Blind;

/// <summary>
/// The selection of a room. Each bet has a room, shown as a shell. When the player selects a room, the shells sink into the lake
/// and the machine rises in their place.
/// </summary>
internal sealed class SelectBet : Component
{
    private const float HiddenOffset = -780;
    private const double SinkSeconds = 0.35, SinkIntervalSeconds = 0.06, RiseSeconds = 0.4, FadeSeconds = 0.15;

    private readonly BirdGamePlay game;
    private readonly ShellBetPicker shellPicker;
    private readonly Node shells;
    private Node footer = null!, sign = null!;
    private Node[] machineParts = [], topParts = [];

    public SelectBet(BirdGamePlay game)
    {
        this.game = game;
        shellPicker = new(game, bet => EnterRoom(() => game.Stake.SelectBet(bet)))
        {
            HoverChanged = shellIndex => game.Dragon.TurnHead(shellIndex is { } index ? 1 - index / 1.5f : 0),
        };
        shells = new("tiles", OnCanvas(276, 166, 1154, 566), shellPicker);
    }

    public BetChoice BetChoice => new(Open, shells);

    public Node MakeNode()
    {
        string title = string.Join('\u200A', "NGỌC RỒNG".ToCharArray());
        TextStyle titleStyle = new TextStyle(50, FontWeight.ExtraBold, Palette.GoldText).WithOutline(9, "#08305A");
        return new Node("bets", FillParent, this,
            Ui.Picture("sign", OnCanvas(520, 0, 666, 146), "pearls/sign", null,
                Ui.Text("name", Centre(333, 58).InParent, title, titleStyle),
                Ui.Text("what", Centre(333, 98).InParent, "Chọn phòng cược", new(22, FontWeight.Bold, Palette.Cream)))
                .AssignTo(out sign),
            Ui.Group("window", FillParent, shells, game.Offer.MakeLoadingIndicator(853, 449)),
            Ui.Group("foot", FillParent,
                Ui.Button("trial", OnCanvas(703, 800, 300, 66), "Chơi thử", ButtonColour.Blue, () => EnterRoom(game.StartTrialMode)),
                Ui.Text("free", Centre(853, 904), "Cược thử 10,000, không mất Gold", TextStyles.Secondary)).AssignTo(out footer));
    }

    /// <summary>Sets the parts of the screen that are hidden while the player selects a room.</summary>
    /// <param name="risingParts">The parts that rise out of the lake when a room has been selected.</param>
    /// <param name="fadingParts">The parts that fade in afterwards.</param>
    public void SetHiddenParts(Node[] risingParts, Node[] fadingParts)
    {
        machineParts = risingParts;
        topParts = fadingParts;
    }

    private void Open()
    {
        Node.Active = false; // ends the animation of the previous selection, which may still be running
        shells.DestroyChildren();
        Show(true);
        game.LeaveRoom();
        game.Offer.RequestBets();
    }

    private void Show(bool showsRooms)
    {
        Node.Active = showsRooms;
        foreach (Node part in (ReadOnlySpan<Node>)[.. machineParts, .. topParts])
        {
            part.Active = !showsRooms;
        }
    }

    protected override void OnEnable()
    {
        footer.Active = true;
        sign.StopTweens("veil"); // the sign may still be fading out
        sign.Transparency = 0;
        Node.InputLocked = false;
    }

    /// <param name="selectBet">Selects the bet of the room, or trial mode.</param>
    private void EnterRoom(Action selectBet)
    {
        selectBet();
        game.EnterRoom();
        Node.InputLocked = true;
        UntilDisabled.Run(SwitchToMachine());
    }

    private IEnumerator<Wait> SwitchToMachine()
    {
        footer.Active = false;
        shellPicker.Close();
        foreach (Node shell in shells.Children)
        {
            shell.AnimateDrawOffset(new(0, HiddenOffset), SinkSeconds).With(Ease.QuadIn, delay: shell.SiblingIndex * SinkIntervalSeconds);
        }

        yield return 2 * SinkIntervalSeconds;
        foreach (Node part in machineParts)
        {
            part.Active = true;
            part.DrawOffset = new(0, HiddenOffset);
            part.AnimateDrawOffset(default, RiseSeconds).With(Ease.CubicOut);
        }

        yield return RiseSeconds;
        foreach (Node part in topParts)
        {
            part.Active = true;
            part.Transparency = 1;
            part.AnimateTransparency(0, FadeSeconds);
        }

        yield return sign.AnimateTransparency(1, FadeSeconds);
        Show(false);
    }
}
