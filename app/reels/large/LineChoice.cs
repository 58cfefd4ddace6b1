namespace Korval.Reels;

/// <summary>Opens and closes the window or panel in which the player selects lines.</summary>
/// <param name="AllLinesButton">The button that selects all lines.</param>
internal sealed record LineChoice(Action Open, Action Close, Node AllLinesButton);
