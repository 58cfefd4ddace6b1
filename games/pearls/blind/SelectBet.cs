using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls.Blind;

/// <summary>
/// A room for each stake, where the machine will stand. The shells sink into the lake when the player has chosen, and the
/// machine comes up.
/// </summary>
internal sealed class SelectBet(BirdGamePlay game) : Component
{
    private const float HiddenOffset = -780;
    private const double SinkSeconds = 0.35, SinkIntervalSeconds = 0.06, RiseSeconds = 0.4, FadeSeconds = 0.15;

    private Node shells = null!, footer = null!, sign = null!;
    private Node[] machineParts = [], topParts = [];

    public bool IsOpen { get; private set; } = true;

    public static Node Make(BirdGamePlay game)
    {
        SelectBet rooms = game.roomPicker = new(game);
        ShellBetPicker row = new(game, bet => rooms.SelectRoom(() => (game.Stake.Bet, game.Stake.IsTrial) = (bet, false)))
        {
            HoverChanged = room => game.dragon.LookAt(room < 0 ? 0 : 1 - room / 1.5f),
        };
        return new Node("bets", FillParent, rooms,
            Ui.Picture("sign", On(520, 0, 666, 146), "pearls/sign", null, false,
                Ui.Text("name", Centre(333, 58).InParent, string.Join('\u200A', "NGỌC RỒNG".ToCharArray()), new TextStyle(50, FontWeight.ExtraBold, Palette.GoldText).WithOutline(9, "#08305A")),
                Ui.Text("what", Centre(333, 98).InParent, "Chọn phòng cược", new(22, FontWeight.Bold, Palette.Cream))).AssignTo(out rooms.sign),
            Ui.Group("window", FillParent, new Node("tiles", On(276, 166, 1154, 566), row).AssignTo(out rooms.shells), game.MakeLoadingIndicator(853, 449)),
            Ui.Group("foot", FillParent,
                Ui.Button("trial", On(703, 800, 300, 66), "Chơi thử", ButtonColour.Blue, () => rooms.SelectRoom(game.StartTrial)),
                Ui.Text("free", Centre(853, 904), "Cược thử 10,000, không mất Gold", TextStyles.Secondary)).AssignTo(out rooms.footer));
    }

    /// <summary>What belongs to the game and is away meanwhile.</summary>
    /// <param name="parts">They come up out of the lake.</param>
    /// <param name="others">They are there at once.</param>
    public void SetHiddenParts(Node[] parts, Node[] others) => (machineParts, topParts) = (parts, others);

    public void Open()
    {
        IsOpen = true;
        Node.Active = false; // he may still be on his way in
        shells.DestroyChildren();
        Show(true);
        game.LeaveRoom();
        game.RequestBets();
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
        sign.StopTweens("veil"); // it may still be on its way out
        sign.Transparency = 0;
        Node.InputLocked = false;
    }

    private void SelectRoom(Action choice)
    {
        IsOpen = false;
        choice();
        game.EnterRoom();
        Node.InputLocked = true;
        UntilDisabled.Run(SwitchToMachine());
    }

    private IEnumerator<Wait> SwitchToMachine()
    {
        footer.Active = false;
        shells.Get<ShellBetPicker>().Close();
        foreach (Node shell in shells.Children)
        {
            shell.OffsetTo(new(0, HiddenOffset), SinkSeconds).With(Ease.QuadIn, delay: shell.Index * SinkIntervalSeconds);
        }

        yield return 2 * SinkIntervalSeconds;
        foreach (Node part in machineParts)
        {
            part.Active = true;
            part.DrawOffset = new(0, HiddenOffset);
            part.OffsetTo(default, RiseSeconds).With(Ease.CubicOut);
        }

        yield return RiseSeconds;
        foreach (Node part in topParts)
        {
            part.Active = true;
            part.Transparency = 1;
            part.TransparencyTo(0, FadeSeconds);
        }

        yield return sign.TransparencyTo(1, FadeSeconds);
        Show(false);
    }
}
