using Korval.Net;

namespace Korval.Kit;

/// <summary>A hand and a bet in a scripted match.</summary>
/// <param name="Kind">By this the server names a hand; empty for a closed one.</param>
/// <param name="Cards">52 for a closed one; without any two of these.</param>
public sealed record Dealt(int Slot, int Bet, string Kind = "", int Points = 0, params int[] Cards)
{
    public bool IsDone { get; init; }
}

/// <summary>What only a Xì Dách table says.</summary>
public static class XiDachScript
{
    private static Action<OutgoingRequest> Board(Dealt[] hands) => message => message
        .WriteList(hands, static (row, hand) => row.WriteByte(hand.Slot).WriteByteList(hand.Cards is [] ? [52, 52] : hand.Cards).WriteAsciiString(hand.Kind).WriteAsciiString($"{hand.Points}").WriteAsciiString(hand.IsDone ? "done" : ""))
        .WriteList([.. hands.Where(static hand => hand.Bet > 0)], static (row, hand) => row.WriteByte(hand.Slot).WriteInt(hand.Bet));

    /// <summary>A match that runs when the client comes.</summary>
    public static void InHand(this TableScript script, params Dealt[] hands) => script.OwnBoard = Board(hands);

    public static void Deal(this TableScript script, params Dealt[] hands) => script.Push("START_MATCH", note =>
    {
        note.WriteByte(0);
        Board(hands)(note);
    });

    public static void Draw(this TableScript script, int slot, int card, string kind = "", int points = 0)
    {
        script.Push("TAKE_CARD", note => note.WriteByte(slot).WriteByte(card));
        if (kind.Length > 0)
        {
            script.Tell(slot, kind, $"{points}");
        }
    }

    /// <summary>"bet" with an amount, "done", or the name of a hand with its points.</summary>
    public static void Tell(this TableScript script, int slot, string key, string content = "") =>
        script.Push("SET_PLAYER_ATTR", note => note.WriteByte(slot).WriteAsciiString(key).WriteAsciiString(content).WriteByte(0));

    public static void Open(this TableScript script, int slot, string kind, int points, params int[] cards) =>
        script.Push("SHOW_PLAYER_CARD", note => note.WriteByte(slot).WriteByteList(cards).WriteAsciiString(kind).WriteAsciiString($"{points}"));

    public static void DivideChips(this TableScript script, int dealer, params (int Slot, int Amount)[] payments) =>
        script.Push("DIVIDE_CHIP", note => note.WriteByte(dealer).WriteList(payments, static (row, payment) => row.WriteByte(payment.Slot).WriteInt(payment.Amount)));
}
