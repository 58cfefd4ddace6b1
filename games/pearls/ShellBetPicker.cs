/*
 * Offers the bets of a slot as a row of tiles, of which the hovered or the selected one is open.
 * ShellBetPicker creates one ShellBetTile per bet and gives it callbacks for clicks and hovering.
 * Hover changes, bet changes and Close all end in UpdateOpenShell, which works out the open state
 * of every tile again from the picker's fields. A tile only draws the state it is given and
 * reports the pointer. Clicking calls onSelected, and the open tile follows when the stake reports
 * the change.
 */
using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls;

/// <summary>
/// Shows each bet as a shell. The shell under the pointer is open. While the pointer is elsewhere, the shell of the selected bet is
/// open.
/// </summary>
internal sealed class ShellBetPicker(TrialSlot game, Action<int> onSelected) : Component
{
    /// <summary>
    /// Must not exceed the number of entries in ShellBetTile.colours, which are indexed by shell.
    /// The room pictures are numbered by the same index, from 1.
    /// </summary>
    private const int MaxShells = 4;
    private const float ShellSpacing = 294;

    private int? hoveredShellIndex;
    /// <summary>
    /// Overrides both hover and selection from Close until the next OnEnable.
    /// </summary>
    private bool areAllShellsClosed;

    /// <summary>Called with the index of the shell under the pointer, or null if the pointer is not over a shell.</summary>
    public Action<int?>? HoverChanged { get; init; }

    protected override void OnEnable()
    {
        areAllShellsClosed = false;
        game.Stake.Changed.Listen(UntilDisabled, _ => Show());
        Show();
    }

    private void Show()
    {
        int[] bets = [.. game.Stake.Bets.Take(MaxShells)];
        // Rebuilds only for a different list of bets. If just the selected bet changed, the tiles
        // stay and can animate between open and closed.
        if (!Node.Children.Select(static shell => shell.Get<ShellBetTile>().Bet).SequenceEqual(bets))
        {
            Node.DestroyChildren();
            // Centres a shorter row. Two bets start at (4 - 2) * 294 / 2 = 294, so the shells
            // stand at 294 and 588; four bets start at 0.
            float firstShellX = (MaxShells - bets.Length) * ShellSpacing / 2;
            Node.Add([.. bets.Select((bet, i) =>
            {
                Box box = InParent(firstShellX + i * ShellSpacing, 0, 272, 566);
                return ShellBetTile.MakeNode(box, i, bet, game.Key, () => onSelected(bet), isHovered => SetHovered(i, isHovered));
            })]);
        }

        UpdateOpenShell();
    }

    /// <summary>
    /// When the pointer moves from shell 0 to shell 1, shell 1 may report before shell 0. The late
    /// report of shell 0 then changes nothing, because the index is already 1.
    /// </summary>
    private void SetHovered(int shellIndex, bool isHovered)
    {
        if (isHovered)
        {
            hoveredShellIndex = shellIndex;
        }
        else if (hoveredShellIndex == shellIndex)
        {
            hoveredShellIndex = null;
        }

        UpdateOpenShell();
        HoverChanged?.Invoke(hoveredShellIndex);
    }

    /// <summary>Closes all shells until the picker is shown again.</summary>
    public void Close()
    {
        areAllShellsClosed = true;
        UpdateOpenShell();
    }

    private void UpdateOpenShell()
    {
        foreach (Node shell in Node.Children)
        {
            ShellBetTile tile = shell.Get<ShellBetTile>();
            // Without a hovered shell the bet decides. Otherwise the position among the children
            // does, which equals the index given at creation.
            bool isHoveredOrSelected = hoveredShellIndex == null ? tile.Bet == game.Stake.Bet : shell.SiblingIndex == hoveredShellIndex;
            tile.IsOpen = !areAllShellsClosed && isHoveredOrSelected;
        }
    }
}

/// <summary>A shell with a bet and its jackpot.</summary>
internal sealed class ShellBetTile : ControlLook
{
    /// <summary>
    /// Used for both opening and closing.
    /// </summary>
    private const double OpenSeconds = 0.22;

    private static readonly (string BodyColours, string DarkColour)[] colours =
    [
        ("#7FF0D0 #17988A #06423F", "#06423F"),
        ("#8FD0FF #2C68DC #14266E", "#14266E"),
        ("#D6B0FF #7A42DC #2A1062", "#2A1062"),
        ("#FFA88A #D8304A #560826", "#560826"),
    ];

    private readonly int shellIndex;
    private readonly Action<bool> hoverChanged;
    private readonly TextStyle betStyle;
    private Node pictureWhenClosed = null!, pictureWhenOpen = null!;
    private Label betLabel = null!;

    private ShellBetTile(int shellIndex, int bet, Action<bool> onHoverChanged)
    {
        this.shellIndex = shellIndex;
        Bet = bet;
        hoverChanged = onHoverChanged;
        betStyle = new TextStyle(74, FontWeight.ExtraBold, SKColors.White).WithOutline(13, colours[shellIndex].DarkColour);
    }

    public int Bet { get; }

    public bool IsOpen
    {
        get;
        set
        {
            // UpdateOpenShell sets this on every tile at each change, so an unchanged value must
            // not start the animations again. The initial false fits the closed look that MakeNode
            // builds.
            if (field == value)
            {
                return;
            }

            field = value;
            Node.Get<DrawingView>().Drawing = GetBackground(value);
            betLabel.Style = value ? betStyle.WithFill(Palette.GoldText) : betStyle;
            pictureWhenClosed.Active = !value;
            pictureWhenOpen.Active = value;
            pictureWhenOpen.ZoomFrom(0.86f, OpenSeconds);
            Node.AnimateDrawOffset(new(0, value ? 6 : 0), OpenSeconds);
        }
    }

    private Drawing GetBackground(bool isLit) => new TileBackground(colours[shellIndex].BodyColours, isLit);

    /// <summary>
    /// The tile object comes first, because the nodes need its background and style and fill its
    /// picture and label fields. IsOpen may be set only after this.
    /// </summary>
    public static Node MakeNode(Box box, int shellIndex, int bet, string game, Action clicked, Action<bool> onHoverChanged)
    {
        ShellBetTile shell = new(shellIndex, bet, onHoverChanged);
        Node node = new("bet " + bet, box,
            new Button { Clicked = clicked, ClickSound = "sl7_click" },
            shell,
            new DrawingView(shell.GetBackground(isLit: false)),
            new FocusRingOverlay(26),
            Ui.Picture("closed", AroundPointInParent(136, 196, 132), $"pearls/room-{shellIndex + 1}").AssignTo(out shell.pictureWhenClosed),
            Ui.Picture("open", AroundPointInParent(136, 188, 146), $"pearls/room-{shellIndex + 1}-open")
                .Hidden().AssignTo(out shell.pictureWhenOpen),
            Ui.Surface("foot", InParent(4, 322, 264, 240), new TileFooter(colours[shellIndex].DarkColour)),
            Ui.Text("label", Centre(136, 390).InParent, "Mức cược mỗi dòng", new(18, FontWeight.Bold, SKColors.White)),
            Ui.Text("bet", Centre(136, 460, 240).InParent, AppUtil.FormatExactMoney(bet), shell.betStyle).AssignTo(out shell.betLabel),
            JackpotLabel.MakeNode(InParent(18, 490, 236, 50), game, 27, out JackpotLabel jackpotLabel, countsUpWhenShown: true));
        jackpotLabel.Bet = bet;
        return node;
    }

    protected override void OnStateChanged(ControlState state, bool immediately)
    {
        Node.ZoomTo(state == ControlState.Pressed ? 0.97f : 1, immediately ? 0 : AnimationSeconds.ButtonDown);
        // A pressed shell still counts as hovered, so it does not close under the pointer during a
        // click.
        hoverChanged(state is ControlState.Hover or ControlState.Pressed);
    }
}
