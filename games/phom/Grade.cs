namespace Korval.Games.Phom;

/// <summary>A player's result. The values are those of the messages.</summary>
internal enum Grade { NoMeld, First, Second, Third, Fourth, FullHand }
