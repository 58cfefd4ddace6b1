namespace Korval.Reels;

/// <summary>Where lines are chosen.</summary>
/// <param name="AllLinesButtonPath">The path of the button that takes all of them.</param>
internal sealed record LineChoice(Action Open, Action Close, string AllLinesButtonPath);
