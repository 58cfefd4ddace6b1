namespace Korval.MiniGames;

/// <summary>The parts of a game window that differ from game to game. Positions are relative to the top left corner of the window.</summary>
public sealed record WindowParts
{
    public required string Title { get; init; }

    /// <summary>The window's position on the canvas while no other window is open, and its size.</summary>
    public required Box Box { get; init; }
    public required string Picture { get; init; }

    /// <summary>The content of the window, from back to front.</summary>
    public required Node[] Content { get; init; }

    /// <summary>Panels such as guide and history. Each panel with an icon gets a round button at the top left.</summary>
    public GamePanel[] Panels { get; init; } = [];

    /// <summary>Additional round buttons at the top right, next to the close button.</summary>
    public (string Icon, Action Clicked)[] CornerButtons { get; init; } = [];

    /// <summary>The x coordinate of the dots that show where to drag the window. Null if the picture already contains them.</summary>
    public float? DragHandleDotsX { get; init; }

    /// <summary>
    /// The distance from the centre of the window down to the short messages that appear over it. Set a distance if the messages
    /// would otherwise cover a name or a bet.
    /// </summary>
    public float ToastOffset { get; init; }
}
