/*
 * Turns a TestPlayer into a random opponent for card games. SendRandomCommand finds the player's
 * seat, GetCommands lists what fits the game and the state of that seat, and Write appends random
 * arguments to the chosen command. The choices come from the Random that the creator passes in, so
 * a seeded one makes a run repeatable, and an additional draw changes whatever follows it.
 */
using Korval.Net;
using Korval.Practice;
using Korval.Practice.Phom;

namespace Korval.Tests.Practice;

/// <summary>A player who selects their actions at random from those that the client offers, sensible or not.</summary>
internal sealed class RandomCardPlayer(TestPlayer client, Random random)
{
    /// <summary>If the player can act, sends a random command or, rarely, nothing.</summary>
    public void SendRandomCommand()
    {
        client.ClearReceived();
        // One call in 20 does nothing. The same happens if the player has no table, is not playing
        // or has no command in this state.
        if (random.Next(20) > 0 && client.Session.Server.TableManager.TableOf(client.Session) is { } table
            && table.SeatOf(client.Account) is { IsPlaying: true } seat && GetCommands(table.Settings.Game.Code, seat.State) is { Length: > 0 } commands)
        {
            string command = PickRandom(commands);
            client.TryRequest(command, request => Write(request, command, table));
        }
    }

    /// <summary>
    /// Repeated entries are weights: in state "eat" of game "0", EAT is chosen two times out of
    /// three. An unlisted pair gives an empty array, so that nothing is sent.
    /// </summary>
    internal static string[] GetCommands(string game, string state) => (game, state) switch
    {
        ("0", "take") => ["TAKE"],
        ("0", "eat") => ["TAKE", "EAT", "EAT"],
        ("0", "remove") => ["REMOVE"],
        ("0", "drop") => ["DROP_AVAILABLE_BAND", "DROP_BAND", "DROP_BAND", "SEND_CARD", "SEND_CARD", "SEND_CARD"],
        ("1", "turn") => ["PASS_TURN", "FIRE_CARD", "FIRE_CARD"],
        ("maubinh", "arrange") => ["SUBMIT"],
        ("poker" or "xito", "checkTurn" or "callTurn" or "lastTurn" or "limitedTurn") => ["FOLD", "CHECK", "CALL", "CALL", "OPEN", "RAISE", "RAISE"],
        ("blackjack", "bet") => ["BET"],
        ("blackjack", "prepare") => ["HIT", "HIT", "STAY"],
        ("xocdia", "bet") => ["BET", "UNBET", "SIDE_BET", "SIDE_BET", "SIDE_BET", "SIDE_BET"],
        ("xocdia", "sellGate") => ["SELL_GATE"],
        ("xocdia", "buyGate") => ["BUY_GATE"],
        _ => [],
    };

    private void Write(OutgoingRequest request, string command, Korval.Practice.CardTable table)
    {
        Card[] hand = table.HandOf(client.Session);
        long bet = table.Settings.Bet, gold = client.Account.Gold;
        // The switch is used only for its side effect of writing to the request, and the order of
        // the writes is the order of the fields in the message. Commands without arguments fall
        // through to the last arm. DROP_BAND also offers the first card alone, so there is a
        // choice even when the hand has no meld.
        _ = command switch
        {
            // Keeps melds if possible. A player who discarded their cards at random would never have a meld.
            "REMOVE" => request.WriteByte(PickRandom(Melds.FindBestSplit(hand, [])!.UnmeldedCards is { Length: > 0 } unmeldedCards ? unmeldedCards : hand).Code),
            "DROP_BAND" => request.WriteByteList(GetCodes(PickRandom([.. Melds.FindBestSplit(hand, [])!.Melds, hand[..1]]))),
            "SEND_CARD" => request.WriteByteList(GetCodes(PickRandom(Melds.FindBestSplit(hand, [])!.UnmeldedCards, [PickRandom(hand)]))),
            "FIRE_CARD" => request.WriteByteList(GetCodes(PickRandom([.. Korval.Practice.TienLen.ComboFinder.FindAll(hand)]).Cards)),
            "SUBMIT" => WriteRows(request, Korval.Practice.MauBinh.Hand.CreateValidHand(hand, random).Cards),
            "RAISE" => request.WriteInt((int)PickRandom(bet, 5 * bet, gold / 2, gold)),
            "BET" => request.WriteShort(PickRandom(1, 2, 10, 20, 100)).WriteByte(random.Next(6)),
            "SIDE_BET" => request.WriteByte(PickRandom(1, 1, 2)).WriteByte(random.Next(7)).WriteShort(PickRandom(1, 20)).WriteByte(random.Next(2)),
            "SELL_GATE" or "BUY_GATE" => request.WriteByte(random.Next(-1, 2)),
            _ => request,
        };
    }

    /// <summary>
    /// Writes the number of rows, then the rows: 5 cards, 5 cards and the rest, which is 3 for a
    /// hand of 13.
    /// </summary>
    private static OutgoingRequest WriteRows(OutgoingRequest request, Card[] cards) =>
        request.WriteByte(3).WriteByteList(GetCodes(cards[..5])).WriteByteList(GetCodes(cards[5..10])).WriteByteList(GetCodes(cards[10..]));

    /// <summary>
    /// Needs at least one choice, because an empty array makes the index fail.
    /// </summary>
    private T PickRandom<T>(params T[] choices) => choices[random.Next(choices.Length)];

    private static int[] GetCodes(IEnumerable<Card> cards) => [.. cards.Select(static card => card.Code)];
}
