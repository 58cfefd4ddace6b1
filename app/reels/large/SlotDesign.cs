namespace Korval.Reels;

/// <summary>
/// What makes a large slot a room of its own. The machine in it stands where it stands in all of them. Places count on the
/// whole canvas; lists go from back to front.
/// </summary>
public sealed record SlotDesign
{
    /// <summary>Of the screen's node.</summary>
    public required string Name { get; init; }

    /// <summary>The sky, and whoever looks on from beside the machine.</summary>
    public required Node[] Background { get; init; }

    /// <summary>Behind the symbols: the cabinet with its paper. It slides away with the machine.</summary>
    public required Node[] Cabinet { get; init; }

    /// <summary>Over the symbols at rest, under those that have won and their lines.</summary>
    public Node[] BehindWinningSymbols { get; init; } = [];

    /// <summary>Over the symbols: ornaments, lights.</summary>
    public Node[] Ornaments { get; init; } = [];

    public required ReelSettings Reels { get; init; }
    public required LineColours LineColours { get; init; }

    /// <summary>The board for the jackpot, and what hangs beside it.</summary>
    public required Node[] Pot { get; init; }

    /// <summary>Counts up what an ordinary spin has won: a label with a <see cref="CountUp"/>. It drops into the strip.</summary>
    public Node? WinTotal { get; init; }

    /// <summary>What falls in front of the reels while lines are chosen, 988 x 548.</summary>
    public Drawing Shutter { get; init; } = new Surface(Palette.Panel, 0);

    /// <summary>Lines are chosen in this window, and no shutter falls.</summary>
    public Node? LineWindow { get; init; }

    /// <summary>Lines count when the player saves them; otherwise each choice counts at once.</summary>
    public bool MustSaveLines { get; init; }

    /// <summary>Opens a choice of stakes that stands among the <see cref="Overlays"/>; without it there are plain tiles.</summary>
    public Action? OpenBetPicker { get; init; }

    /// <summary>Of the only buttons beside stake and lines, which open the choice; without them one goes up and down.</summary>
    public (string Bet, string Lines)? ChoiceIcons { get; init; }

    /// <summary>Tell of jackpots and big wins, over the machine and behind the strip.</summary>
    public Node[] Overlays { get; init; } = [];

    /// <summary>Windows with a round button each, at the upper right beside the settings.</summary>
    public required SlotPanel[] Panels { get; init; }

    /// <summary>Further round buttons, at the left of those.</summary>
    public (string Icon, Action Clicked)[] Buttons { get; init; } = [];
}
