using Korval.Net;

namespace Korval.Kit;

/// <summary>A player's cards and bets in a scripted match.</summary>
/// <param name="Slot">The player's seat number. -1 stands for the cards on the table that all players share.</param>
/// <param name="Bet">The player's total bet in this match.</param>
/// <param name="AmountInPot">The part of the bet that is already in the pot.</param>
/// <param name="Cards">The codes of the cards. 52 is a face-down card.</param>
public sealed record BettingPlayer(int Slot, int Bet, int AmountInPot, params int[] Cards)
{
    /// <summary>The maximum that the player can lose in this match.</summary>
    public int MaxLoss { get; init; } = 1_000_000;
}

/// <summary>Sends the server events of tables with betting rounds: Xì Tố and poker.</summary>
public static class BettingScript
{
    // Only poker sends the seat numbers of the dealer and of the two players with blinds (forced bets). Its shared cards have no bets.
    private static Action<OutgoingRequest> CreateBoardWriter(int minBet, BettingPlayer[] players, int[] dealerAndBlindSlots) => message =>
    {
        message.WriteInt(minBet).WriteList(players, (row, player) =>
        {
            row.WriteByte(player.Slot).WriteByte(1).WriteByte(1).WriteByte(-1).WriteByteList(player.Cards);
            if (player.Slot >= 0 || dealerAndBlindSlots.Length == 0)
            {
                row.WriteInt(player.MaxLoss).WriteInt(player.Bet).WriteInt(player.AmountInPot);
            }
        });
        foreach (int slot in dealerAndBlindSlots)
        {
            message.WriteByte(slot);
        }
    };

    /// <summary>Prepares a running match. Must be called before the client opens the table.</summary>
    public static void PrepareRunningBettingMatch(this TableScript script, int minBet, BettingPlayer[] players, params int[] dealerAndBlindSlots) => script.BoardWriter = CreateBoardWriter(minBet, players, dealerAndBlindSlots);

    public static void StartMatch(this TableScript script, int minBet, BettingPlayer[] players, params int[] dealerAndBlindSlots) => script.SendEvent("START_MATCH", message =>
    {
        message.WriteByte(0);
        CreateBoardWriter(minBet, players, dealerAndBlindSlots)(message);
    });

    public static void SendRaise(this TableScript script, int slot, int totalBet, int amountInPot = 0, string type = "raise") =>
        script.SendEvent("RAISE", message => message.WriteByte(slot).WriteAsciiString(type).WriteInt(totalBet).WriteInt(amountInPot));

    public static void SendCall(this TableScript script, int slot, int totalBet, int amountInPot = 0) => script.SendRaise(slot, totalBet, amountInPot, "call");
    public static void SendCheck(this TableScript script, int slot) => script.SendEvent("CHECK", message => message.WriteByte(slot));
    public static void SendFold(this TableScript script, int slot) => script.SendEvent("FOLD", message => message.WriteByte(slot));

    /// <summary>Deals one more card to a player and sends the new amount of the pot.</summary>
    public static void DealCard(this TableScript script, int slot, int card, int potAmount) =>
        script.SendEvent("MOVE", message => message.WriteByteList([card]).WriteShort(0).WriteByte(slot).WriteShort(0).WriteInt(potAmount));

    /// <summary>Deals more of the cards that all players share.</summary>
    public static void DealSharedCards(this TableScript script, params int[] cards) => script.SendEvent("DEAL", message => message.WriteByteList(cards).WriteInt(0));

    /// <summary>Sends all hands of a poker showdown. BestCards are the five cards that make up the hand.</summary>
    public static void ShowHands(this TableScript script, int slotWithBestHand, string bestHandName, params (int Slot, int[] Cards, int[] BestCards, string HandName)[] hands) =>
        script.SendEvent("SHOW_PLAYER_CARD", message => message.WriteByte(slotWithBestHand).WriteString(bestHandName).WriteList(hands, static (row, hand) =>
            row.WriteByte(hand.Slot).WriteByteList(hand.Cards).WriteByteList(hand.BestCards).WriteString(hand.HandName)));

    public static void DividePot(this TableScript script, int potAmount, params (int Slot, int Bet, int AmountWon)[] shares) => script.SendEvent("DIVIDE_CHIP", message =>
        message.WriteList(shares, static (row, share) => row.WriteByte(share.Slot).WriteInt(share.Bet).WriteInt(share.AmountWon)).WriteInt(potAmount));
}
