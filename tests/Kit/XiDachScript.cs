using Korval.Net;

namespace Korval.Kit;

/// <summary>A player's hand and bet in a scripted match.</summary>
/// <param name="HandKind">The server's key for the kind of hand, such as "point20". Empty for a face-down hand.</param>
/// <param name="Cards">The codes of the cards; 52 is face-down. An empty list stands for two face-down cards.</param>
public sealed record XiDachHand(int Slot, int Bet, string HandKind = "", int Points = 0, params int[] Cards)
{
    public bool HasFinishedDrawing { get; init; }
}

/// <summary>Sends the server events that only Xì Dách tables have.</summary>
public static class XiDachScript
{
    private static Action<OutgoingRequest> CreateBoardWriter(XiDachHand[] hands) => message => message
        .WriteList(hands, static (row, hand) => row.WriteByte(hand.Slot).WriteByteList(hand.Cards is [] ? [52, 52] : hand.Cards).WriteAsciiString(hand.HandKind).WriteAsciiString($"{hand.Points}").WriteAsciiString(hand.HasFinishedDrawing ? "done" : ""))
        .WriteList([.. hands.Where(static hand => hand.Bet > 0)], static (row, hand) => row.WriteByte(hand.Slot).WriteInt(hand.Bet));

    /// <summary>Prepares a running match. Must be called before the client opens the table.</summary>
    public static void PrepareRunningXiDachMatch(this TableScript script, params XiDachHand[] hands) => script.BoardWriter = CreateBoardWriter(hands);

    public static void StartXiDachMatch(this TableScript script, params XiDachHand[] hands) => script.SendEvent("START_MATCH", message =>
    {
        message.WriteByte(0);
        CreateBoardWriter(hands)(message);
    });

    public static void DrawCard(this TableScript script, int slot, int card, string handKind = "", int points = 0)
    {
        script.SendEvent("TAKE_CARD", message => message.WriteByte(slot).WriteByte(card));
        if (handKind.Length > 0)
        {
            script.SetTextAttribute(slot, handKind, $"{points}");
        }
    }

    /// <summary>Sends an attribute of a player: "bet" with the amount, "done", or a kind of hand with its points.</summary>
    public static void SetTextAttribute(this TableScript script, int slot, string key, string value = "") =>
        script.SendEvent("SET_PLAYER_ATTR", message => message.WriteByte(slot).WriteAsciiString(key).WriteAsciiString(value).WriteByte(0));

    public static void ShowHand(this TableScript script, int slot, string handKind, int points, params int[] cards) =>
        script.SendEvent("SHOW_PLAYER_CARD", message => message.WriteByte(slot).WriteByteList(cards).WriteAsciiString(handKind).WriteAsciiString($"{points}"));

    public static void SendPayments(this TableScript script, int dealerSlot, params (int Slot, int Amount)[] payments) =>
        script.SendEvent("DIVIDE_CHIP", message => message.WriteByte(dealerSlot).WriteList(payments, static (row, payment) => row.WriteByte(payment.Slot).WriteInt(payment.Amount)));
}
