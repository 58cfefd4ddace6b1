namespace Korval.Reels;

/// <summary>Opens the window or panel in which the player selects a bet.</summary>
/// <param name="Tiles">The node whose children are the buttons of the bets.</param>
public sealed record BetChoice(Action Open, Node Tiles);
