namespace Korval.Reels;

/// <summary>
/// The appearance of a large slot. The machine has the same position in all large slots. Positions are canvas coordinates, and
/// lists of nodes are ordered from back to front.
/// </summary>
public sealed record SlotDesign
{
    /// <summary>The name of the screen's node.</summary>
    public required string Name { get; init; }

    /// <summary>The scenery and the figures next to the machine.</summary>
    public required Node[] Background { get; init; }

    /// <summary>The cabinet behind the symbols. It belongs to the machine and slides away with it.</summary>
    public required Node[] Cabinet { get; init; }

    /// <summary>Nodes in front of ordinary symbols, but behind winning symbols and lines.</summary>
    public Node[] NodesBehindWinningSymbols { get; init; } = [];

    /// <summary>Nodes in front of all symbols, such as ornaments and lights.</summary>
    public Node[] Ornaments { get; init; } = [];

    public required ReelSettings Reels { get; init; }
    public required LineColours LineColours { get; init; }

    public string WinSound { get; init; } = "win_3";

    /// <summary>How long all winning lines are shown together.</summary>
    public double AllLinesShownSeconds { get; init; } = 2;

    /// <summary>How long each winning line is shown when the lines appear one by one.</summary>
    public double SingleLineShownSeconds { get; init; } = 1.2;

    /// <summary>The board behind the jackpot, and decorations next to it.</summary>
    public required Node[] JackpotBoard { get; init; }

    /// <summary>
    /// The node that counts up the win amount of an ordinary spin and then moves into the control bar. It needs a label with a
    /// <see cref="CountUp"/>. If null, a standard label is used.
    /// </summary>
    public Node? WinTotal { get; init; }

    /// <summary>The background of the panel that covers the reels while the player selects lines, 988 x 548 units.</summary>
    public Drawing LineSelectionBackground { get; init; } = new Surface(Palette.Panel, 0);

    /// <summary>The window in which the player selects lines. If null, a panel in front of the reels is used.</summary>
    public Node? LineSelectionWindow { get; init; }

    /// <summary>Whether the player has to save the selected lines. Otherwise each change applies immediately.</summary>
    public bool MustPlayerSaveLines { get; init; }

    /// <summary>
    /// The game's own bet picker, which is one of the <see cref="Overlays"/>. If null, the standard bet picker is used.
    /// </summary>
    public BetChoice? BetChoice { get; init; }

    /// <summary>
    /// The icons of the buttons that open the selection of the bet and of the lines. If null, the player changes both with plus and
    /// minus buttons.
    /// </summary>
    public (string Bet, string Lines)? SelectionButtonIcons { get; init; }

    /// <summary>Nodes in front of the machine and behind the control bar, such as the boards for jackpots and big wins.</summary>
    public Node[] Overlays { get; init; } = [];

    /// <summary>The windows of the game. Each is opened by a round button at the upper right, next to the settings button.</summary>
    public required SlotPanel[] Panels { get; init; }

    /// <summary>More round buttons, to the left of those that open the <see cref="Panels"/>.</summary>
    public (string Icon, Action Clicked)[] Buttons { get; init; } = [];
}
