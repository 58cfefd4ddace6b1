using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Pearls.Blind;

/// <summary>
/// A room for each stake, where the machine will stand. The shells sink into the lake when the player has chosen, and the
/// machine comes up.
/// </summary>
internal sealed class SelectBet(BirdGamePlay game) : Component
{
    private const float Deep = -780;
    private const double Sinks = 0.35, Next = 0.06, ComesUp = 0.4, Turns = 0.15;

    private Node shells = null!, foot = null!, sign = null!;
    private Node[] machine = [], top = [];

    public bool IsOpen { get; private set; } = true;

    public static Node Make(BirdGamePlay game)
    {
        SelectBet rooms = game.rooms = new(game);
        Shells row = new(game, bet => rooms.Choose(() => (game.Stake.Bet, game.Stake.Trial) = (bet, false)))
        {
            Over = room => game.dragon.LookAt(room < 0 ? 0 : 1 - room / 1.5f),
        };
        return new Node("bets", All, rooms,
            Ui.Picture("sign", On(520, 0, 666, 146), "pearls/sign", null, false,
                Ui.Text("name", Mid(333, 58).Inside, string.Join('\u200A', "NGỌC RỒNG".ToCharArray()), new TextStyle(50, Weight.ExtraBold, Palette.GoldText).Outlined(9, "#08305A")),
                Ui.Text("what", Mid(333, 98).Inside, "Chọn phòng cược", new(22, Weight.Bold, Palette.Cream))).As(out rooms.sign),
            Ui.Group("window", All, new Node("tiles", On(276, 166, 1154, 566), row).As(out rooms.shells), game.StakesToCome(853, 449)),
            Ui.Group("foot", All,
                Ui.Button("trial", On(703, 800, 300, 66), "Chơi thử", ButtonColour.Blue, () => rooms.Choose(game.Try)),
                Ui.Text("free", Mid(853, 904), "Cược thử 10,000, không mất Gold", Texts.Secondary)).As(out rooms.foot));
    }

    /// <summary>What belongs to the game and is away meanwhile.</summary>
    /// <param name="parts">They come up out of the lake.</param>
    /// <param name="others">They are there at once.</param>
    public void Hides(Node[] parts, Node[] others) => (machine, top) = (parts, others);

    public void Open()
    {
        IsOpen = true;
        Node.Active = false; // he may still be on his way in
        shells.DestroyChildren();
        Show(true);
        game.StandUp();
        game.AskBets();
    }

    private void Show(bool rooms)
    {
        Node.Active = rooms;
        foreach (Node part in (ReadOnlySpan<Node>)[.. machine, .. top])
        {
            part.Active = !rooms;
        }
    }

    protected override void OnEnable()
    {
        foot.Active = true;
        sign.StopTweens("veil"); // it may still be on its way out
        sign.Veil = 0;
        Node.Locked = false;
    }

    private void Choose(Action choice)
    {
        IsOpen = false;
        choice();
        game.Enter();
        Node.Locked = true;
        UntilDisabled.Run(Leave());
    }

    private IEnumerator<Wait> Leave()
    {
        foot.Active = false;
        shells.Get<Shells>().Close();
        foreach (Node shell in shells.Children)
        {
            shell.LiftTo(new(0, Deep), Sinks).With(Ease.QuadIn, delay: shell.Index * Next);
        }

        yield return 2 * Next;
        foreach (Node part in machine)
        {
            part.Active = true;
            part.Lift = new(0, Deep);
            part.LiftTo(default, ComesUp).With(Ease.CubicOut);
        }

        yield return ComesUp;
        foreach (Node part in top)
        {
            part.Active = true;
            part.Veil = 1;
            part.VeilTo(0, Turns);
        }

        yield return sign.VeilTo(1, Turns);
        Show(false);
    }
}
