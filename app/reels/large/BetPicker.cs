using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Reels;

/// <summary>The stakes as tiles, each with its jackpot.</summary>
internal sealed class BetPicker : Component
{
    private const float Step = 284, Width = 260, Height = 404, Room = 1156;
    private static readonly string[] pictures = ["shop/coins-1", "shop/coins-2", "shop/coins-3", "shop/coins-6"];

    private readonly SlotGame game;
    private Popup popup = null!;
    private Node tiles = null!;

    private BetPicker(SlotGame game) => this.game = game;

    public static Node Make(SlotGame game)
    {
        BetPicker picker = new(game);
        game.OpenBets = () => picker.popup.Open();
        Node row = new("tiles") { Pivot = new(0, 1), Box = In(0, 0, 0, Height) };
        return Ui.Dialog("bets", Ui.Window("window", On(263, 146, 1180, 614), "Chọn mức cược", null,
            new Node("shelf", In(12, 40, Room, 456), new Clip(), new ScrollView { Sideways = true, WheelStep = Step, Bar = Ui.ScrollBar, BarInset = 4 }, row.As(out picker.tiles)),
            game.StakesToCome(590, 250),
            Ui.Button("trial", In(420, 506, 340, 60), "Chơi thử miễn phí", ButtonColour.Blue, picker.ChooseTrial)), pressBeside: true)
            .As(out picker.popup)
            .With(picker);
    }

    protected override void OnEnable()
    {
        game.Stake.Changed.Listen(UntilDisabled, _ => Show());
        Show();
    }

    private void Show()
    {
        IReadOnlyList<int> bets = game.Stake.Bets;
        if (!tiles.Children.Select(static tile => tile.Get<BetTile>().Bet).SequenceEqual(bets))
        {
            tiles.DestroyChildren();
            tiles.Width = Math.Max(Room, bets.Count * Step + 20);
            float first = (tiles.Width - bets.Count * Step + Step - Width) / 2;
            tiles.Add([.. bets.Select((bet, i) => Tile(bet, In(first + i * Step, 20, Width, Height), pictures[Math.Min(i, pictures.Length - 1)]))]);
        }

        foreach ((Node tile, int bet) in tiles.Children.Zip(bets))
        {
            tile.Get<BetTile>().Present = bet == game.Stake.Bet && !game.Stake.Trial;
        }
    }

    private Node Tile(int bet, Box box, string picture)
    {
        Node tile = new("bet " + bet, box, new Button { Clicked = () => Choose(bet) }, new BetTile(bet), new Skin(), new PressLook { Rise = 4, Radius = 26 },
            Ui.Picture("picture", InDisc(Width / 2, 122, 90), picture),
            Ui.Text("bet", Mid(Width / 2, 272, Width - 24).Inside, $"{bet:N0}", new TextStyle(54, Weight.ExtraBold, SKColors.White).Outlined(9, "#141A4A")),
            Ui.Text("each", Mid(Width / 2, 306).Inside, "mỗi dòng", Texts.Secondary.In(Palette.Cream)),
            PotLabel.Make(In(16, 334, 228, 46), game.Key, 24, out PotLabel pot, runsIn: true));
        pot.Bet = bet;
        return tile.Sounding("sl7_click");
    }

    private void Choose(int bet)
    {
        game.Stake.Bet = bet;
        game.Stake.Trial = false;
        popup.Close();
    }

    private void ChooseTrial()
    {
        if (game.Stake.Bets.Count > 0)
        {
            game.Try();
            popup.Close();
        }
    }

    /// <summary>The present stake shines; so does the one under the mouse.</summary>
    private sealed class BetTile(int bet) : ControlLook
    {
        private static readonly TileBody resting = new("#5C78E0 #2F45AC #172272", false), lit = new("#FFB35A #D8472E #6A1238", true);
        private bool over;

        public int Bet => bet;

        public bool Present
        {
            get;
            set
            {
                field = value;
                Show();
            }
        }

        protected override void OnState(ControlState state, bool atOnce)
        {
            over = state is ControlState.Hover or ControlState.Pressed;
            Show();
        }

        private void Show()
        {
            bool shines = Present || over;
            Node.Get<Skin>().Drawing = shines ? lit : resting;
            Label bet = Node.Get<Label>("bet");
            bet.Style = bet.Style.Outlined(9, shines ? "#6A1238" : "#141A4A");
        }
    }
}
