namespace Korval.Reels;

/// <summary>Opens and closes the window or panel in which the player selects lines.</summary>
/// <param name="AllLinesButtonPath">The node path of the button that selects all lines.</param>
internal sealed record LineChoice(Action Open, Action Close, string AllLinesButtonPath);
