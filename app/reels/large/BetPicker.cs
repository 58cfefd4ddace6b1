/*
 * Builds the bet dialog and keeps its tiles in step with the stake of the game. MakeNode assembles
 * the window and hands out a BetChoice, through which other code opens the dialog and reaches the
 * tiles. While enabled, the picker runs Show on each stake change, which rebuilds the row only for
 * a different list of bets and then marks the selected tile. A press goes the other way: it sets
 * the stake or starts trial mode, then closes the popup.
 */
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Reels;

/// <summary>The dialog in which the player selects a bet. Each bet is a tile that also shows its jackpot.</summary>
internal sealed class BetPicker : Component
{
    private const float TileSpacing = 284, TileWidth = 260, TileHeight = 404, VisibleWidth = 1156;
    /// <summary>
    /// Indexed by the position of the bet, not its amount; from the fourth bet on, the last picture
    /// repeats.
    /// </summary>
    private static readonly string[] coinPictures = ["shop/coins-1", "shop/coins-2", "shop/coins-3", "shop/coins-6"];

    private readonly SlotGame game;
    private Popup popup = null!;
    private Node tiles = null!;

    private BetPicker(SlotGame game) => this.game = game;

    public static Node MakeNode(SlotGame game, out BetChoice betChoice)
    {
        BetPicker picker = new(game);
        // The width stays 0 until Show knows how many bets there are.
        Node row = new("tiles") { Pivot = new(0, 1), Box = InParent(0, 0, 0, TileHeight) };
        ScrollView scrollView = new() { IsHorizontal = true, WheelStep = TileSpacing, Bar = Ui.ScrollBar, BarOverhang = 4 };
        Node window = Ui.Window("window", OnCanvas(263, 146, 1180, 614), "Chọn mức cược", null,
            new Node("shelf", InParent(12, 40, VisibleWidth, 456), new ClipMask(), scrollView, row.AssignTo(out picker.tiles)),
            game.Offer.MakeLoadingIndicator(590, 250),
            Ui.Button("trial", InParent(420, 506, 340, 60), "Chơi thử miễn phí", ButtonColour.Blue, picker.SelectTrialMode));
        Node dialog = Ui.Dialog("bets", window, closesOnOutsidePress: true).AssignTo(out picker.popup);
        // This must come after the dialog is built, because building it fills in both popup and
        // tiles.
        betChoice = new(picker.popup.Open, picker.tiles);
        return dialog.With(picker);
    }

    protected override void OnEnable()
    {
        game.Stake.Changed.Listen(UntilDisabled, _ => Show());
        // The listener hears nothing while the dialog is disabled, so the tiles are brought up to
        // date here.
        Show();
    }

    private void Show()
    {
        IReadOnlyList<int> bets = game.Stake.Bets;
        // If only the selection has changed, the existing tiles stay and just their highlight is
        // updated.
        if (!tiles.Children.Select(static tile => tile.Get<BetTile>().Bet).SequenceEqual(bets))
        {
            tiles.DestroyChildren();
            tiles.Width = Math.Max(VisibleWidth, bets.Count * TileSpacing + 20);
            // Centres the row without the gap after the last tile: three bets start at (1156 - 852
            // + 24) / 2 = 164 and leave 164 on the right. Five widen the row to 1440, start at 22
            // and scroll.
            float firstTileX = (tiles.Width - bets.Count * TileSpacing + TileSpacing - TileWidth) / 2;
            tiles.Add([.. bets.Select((bet, i) =>
            {
                Box box = InParent(firstTileX + i * TileSpacing, 20, TileWidth, TileHeight);
                return MakeTile(bet, box, coinPictures[Math.Min(i, coinPictures.Length - 1)]);
            })]);
        }

        foreach ((Node tile, int bet) in tiles.Children.Zip(bets))
        {
            // In trial mode no tile is selected, even if its bet equals the current one.
            tile.Get<BetTile>().IsSelected = bet == game.Stake.Bet && !game.Stake.IsTrial;
        }
    }

    private Node MakeTile(int bet, Box box, string picture)
    {
        Node tile = new("bet " + bet, box,
            new Button { Clicked = () => SelectBet(bet) },
            new BetTile(bet),
            new DrawingView(),
            new PressableLook { HoverRise = 4, Radius = 26 },
            Ui.Picture("picture", AroundPointInParent(TileWidth / 2, 122, 90), picture),
            Ui.Text("bet", Centre(TileWidth / 2, 272, TileWidth - 24).InParent, $"{bet:N0}",
                new TextStyle(54, FontWeight.ExtraBold, SKColors.White).WithOutline(9, "#141A4A")),
            Ui.Text("each", Centre(TileWidth / 2, 306).InParent, "mỗi dòng", TextStyles.Secondary.WithFill(Palette.Cream)),
            JackpotLabel.MakeNode(InParent(16, 334, 228, 46), game.Key, 24, out JackpotLabel jackpotLabel, countsUpWhenShown: true));
        jackpotLabel.Bet = bet;
        return tile.WithClickSound("sl7_click");
    }

    private void SelectBet(int bet)
    {
        game.Stake.SelectBet(bet);
        popup.Close();
    }

    private void SelectTrialMode()
    {
        // Until there are bets, the button does nothing and the dialog stays open.
        if (game.Stake.Bets.Count > 0)
        {
            game.StartTrialMode();
            popup.Close();
        }
    }

    /// <summary>Highlights a tile if its bet is selected or the pointer is over it.</summary>
    private sealed class BetTile(int bet) : ControlLook
    {
        private static readonly TileBackground normalBackground = new("#5C78E0 #2F45AC #172272", false);
        private static readonly TileBackground highlightedBackground = new("#FFB35A #D8472E #6A1238", true);
        private bool isHovered;

        public int Bet => bet;

        public bool IsSelected
        {
            // Setting this redraws the tile through its node, so the tile must already be built
            // with its drawing and bet label.
            get;
            set
            {
                field = value;
                Show();
            }
        }

        protected override void OnStateChanged(ControlState state, bool immediately)
        {
            // A pressed tile counts as hovered, so the highlight doesn't drop during a click.
            isHovered = state is ControlState.Hover or ControlState.Pressed;
            Show();
        }

        private void Show()
        {
            bool isHighlighted = IsSelected || isHovered;
            Node.Get<DrawingView>().Drawing = isHighlighted ? highlightedBackground : normalBackground;
            Label betLabel = Node.Get<Label>("bet");
            // Only the outline changes; the rest of the label's style is carried over.
            betLabel.Style = betLabel.Style.WithOutline(9, isHighlighted ? "#6A1238" : "#141A4A");
        }
    }
}
