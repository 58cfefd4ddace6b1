namespace Korval.Practice;

/// <summary>Red or black: eggs with fire pay, one with smoke ends it.</summary>
public sealed class RedBlackBonus : BonusGame
{
    public RedBlackBonus(PracticeServer server) : base(server, new("redblack", "Đỏ Đen") { AwardingSlotCode = PearlsSlot.Code },
        [new(34, 0, EndsGame: true), new(26, 5), new(22, 8), new(12, 12), new(6, 20)])
    {
        On("REDBLACK.START", (player, request) =>
        {
            int bet = request.ReadInt();
            request.ReadString();
            int times = request.ReadInt();
            bool trial = request.ReadBool();
            (int gold, bool ends) = OpenPrize(player, bet, times, trial);
            player.Reply("REDBLACK.START", reply => reply.WriteInt(gold).WriteString(ends ? "BLACK" : "RED").WriteBool(trial));
        });
        On("REDBLACK.SHOWUP", (player, request) =>
        {
            (int times, int bet) = (request.ReadInt(), request.ReadInt());
            int gold = OpenAllPrizes(player, bet, times, request.ReadBool());
            player.Reply("REDBLACK.SHOWUP", reply => reply.WriteInt(gold));
        });
    }
}
