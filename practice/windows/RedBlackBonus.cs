namespace Korval.Practice;

/// <summary>Đỏ Đen, the bonus game of the slot Ngọc rồng: the player opens eggs. Red ones contain a prize, a black one ends the game.</summary>
public sealed class RedBlackBonus : BonusGame
{
    public RedBlackBonus(PracticeServer server) : base(server, new("redblack", "Đỏ Đen") { AwardingSlotCode = PearlsSlot.Code },
        [new(34, 0, EndsGame: true), new(26, 5), new(22, 8), new(12, 12), new(6, 20)])
    {
        On("REDBLACK.START", (session, request) =>
        {
            int bet = request.ReadInt();
            request.ReadString();
            int multiplier = request.ReadInt();
            bool isTrial = request.ReadBool();
            (int gold, bool isOver) = OpenPrize(session, bet, multiplier, isTrial);
            session.Reply("REDBLACK.START", reply => reply.WriteInt(gold).WriteString(isOver ? "BLACK" : "RED").WriteBool(isTrial));
        });
        On("REDBLACK.SHOWUP", (session, request) =>
        {
            int multiplier = request.ReadInt();
            int bet = request.ReadInt();
            int gold = OpenAllPrizes(session, bet, multiplier, request.ReadBool());
            session.Reply("REDBLACK.SHOWUP", reply => reply.WriteInt(gold));
        });
    }
}
