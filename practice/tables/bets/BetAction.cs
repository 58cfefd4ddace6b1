namespace Korval.Practice.Bets;

/// <summary>What a player does in their turn. A player who stays in the match without a raise checks if they need not pay, or calls.</summary>
public enum BetAction { Fold, Check, Call, Raise }
