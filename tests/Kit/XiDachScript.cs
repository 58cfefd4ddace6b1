using Korval.Net;

namespace Korval.Kit;

/// <summary>A player's hand and bet in a scripted match.</summary>
/// <param name="Kind">The server's key for the rank of the hand, such as "point20". Empty for a face-down hand.</param>
/// <param name="Cards">52 is a face-down card. If the list is empty, the hand consists of two of these.</param>
public sealed record XiDachHand(int Slot, int Bet, string Kind = "", int Points = 0, params int[] Cards)
{
    public bool IsDone { get; init; }
}

/// <summary>Sends the server events that only Xì Dách tables have.</summary>
public static class XiDachScript
{
    private static Action<OutgoingRequest> CreateBoardWriter(XiDachHand[] hands) => message => message
        .WriteList(hands, static (row, hand) => row.WriteByte(hand.Slot).WriteByteList(hand.Cards is [] ? [52, 52] : hand.Cards).WriteAsciiString(hand.Kind).WriteAsciiString($"{hand.Points}").WriteAsciiString(hand.IsDone ? "done" : ""))
        .WriteList([.. hands.Where(static hand => hand.Bet > 0)], static (row, hand) => row.WriteByte(hand.Slot).WriteInt(hand.Bet));

    /// <summary>Sets a match that is already running when the client opens the table.</summary>
    public static void InHand(this TableScript script, params XiDachHand[] hands) => script.OwnBoard = CreateBoardWriter(hands);

    public static void Deal(this TableScript script, params XiDachHand[] hands) => script.Push("START_MATCH", message =>
    {
        message.WriteByte(0);
        CreateBoardWriter(hands)(message);
    });

    public static void Draw(this TableScript script, int slot, int card, string kind = "", int points = 0)
    {
        script.Push("TAKE_CARD", message => message.WriteByte(slot).WriteByte(card));
        if (kind.Length > 0)
        {
            script.Tell(slot, kind, $"{points}");
        }
    }

    /// <summary>Sends an attribute of a player: "bet" with an amount, "done", or the key of a hand with its points.</summary>
    public static void Tell(this TableScript script, int slot, string key, string value = "") =>
        script.Push("SET_PLAYER_ATTR", message => message.WriteByte(slot).WriteAsciiString(key).WriteAsciiString(value).WriteByte(0));

    public static void Open(this TableScript script, int slot, string kind, int points, params int[] cards) =>
        script.Push("SHOW_PLAYER_CARD", message => message.WriteByte(slot).WriteByteList(cards).WriteAsciiString(kind).WriteAsciiString($"{points}"));

    public static void DivideChips(this TableScript script, int dealerSlot, params (int Slot, int Amount)[] payments) =>
        script.Push("DIVIDE_CHIP", message => message.WriteByte(dealerSlot).WriteList(payments, static (row, payment) => row.WriteByte(payment.Slot).WriteInt(payment.Amount)));
}
