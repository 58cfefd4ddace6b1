using Korval.Net;

namespace Korval.Kit;

/// <summary>Somebody's cards and money in a scripted match.</summary>
/// <param name="Slot">Below 0 these are the table's cards, without money where players are marked.</param>
/// <param name="Bet">All that he has put in.</param>
/// <param name="Gathered">The part of it that lies in the pot.</param>
/// <param name="Cards">52 for a closed one.</param>
public sealed record Staked(int Slot, int Bet, int Gathered, params int[] Cards)
{
    public int Available { get; init; } = 1_000_000;
}

/// <summary>What the server says at tables with rounds of bets.</summary>
public static class BettingScript
{
    private static Action<OutgoingRequest> Board(int least, Staked[] players, int[] marks) => message =>
    {
        message.WriteInt(least).WriteList(players, (row, player) =>
        {
            row.WriteByte(player.Slot).WriteByte(1).WriteByte(1).WriteByte(-1).WriteByteList(player.Cards);
            if (player.Slot >= 0 || marks.Length == 0)
            {
                row.WriteInt(player.Available).WriteInt(player.Bet).WriteInt(player.Gathered);
            }
        });
        foreach (int slot in marks)
        {
            message.WriteByte(slot);
        }
    };

    /// <summary>A match that runs when the client comes.</summary>
    public static void InMatch(this TableScript script, int least, Staked[] players, params int[] marks) => script.OwnBoard = Board(least, players, marks);

    public static void Start(this TableScript script, int least, Staked[] players, params int[] marks) => script.Push("START_MATCH", note =>
    {
        note.WriteByte(0);
        Board(least, players, marks)(note);
    });

    public static void Raise(this TableScript script, int slot, int total, int gathered = 0, string type = "raise") =>
        script.Push("RAISE", note => note.WriteByte(slot).WriteAsciiString(type).WriteInt(total).WriteInt(gathered));

    public static void Call(this TableScript script, int slot, int total, int gathered = 0) => script.Raise(slot, total, gathered, "call");
    public static void Check(this TableScript script, int slot) => script.Push("CHECK", note => note.WriteByte(slot));
    public static void Fold(this TableScript script, int slot) => script.Push("FOLD", note => note.WriteByte(slot));

    /// <summary>One more card for a player, with what the pot holds then.</summary>
    public static void DealOne(this TableScript script, int slot, int card, int pot) =>
        script.Push("MOVE", note => note.WriteByteList([card]).WriteShort(0).WriteByte(slot).WriteShort(0).WriteInt(pot));

    /// <summary>Further cards that belong to all.</summary>
    public static void DealBoard(this TableScript script, params int[] cards) => script.Push("DEAL", note => note.WriteByteList(cards).WriteInt(0));

    /// <summary>Poker's showdown: all hands at once, with the five cards that make each.</summary>
    public static void ShowHands(this TableScript script, int best, string name, params (int Slot, int[] Cards, int[] Best, string Name)[] hands) =>
        script.Push("SHOW_PLAYER_CARD", note => note.WriteByte(best).WriteString(name).WriteList(hands, static (row, hand) =>
            row.WriteByte(hand.Slot).WriteByteList(hand.Cards).WriteByteList(hand.Best).WriteString(hand.Name)));

    public static void Divide(this TableScript script, int pot, params (int Slot, int Bet, int Taken)[] shares) => script.Push("DIVIDE_CHIP", note =>
        note.WriteList(shares, static (row, share) => row.WriteByte(share.Slot).WriteInt(share.Bet).WriteInt(share.Taken)).WriteInt(pot));
}
