namespace Korval.Practice;

/// <summary>The bonus game of the slot Siêu anh hùng: the player breaks stones in a gold mine. A small find ends the game.</summary>
public sealed class GoldRushBonus : BonusGame
{
    public GoldRushBonus(PracticeServer server) : base(server, new("xbox", "Đào vàng") { AwardingSlotCode = HeroesSlot.Code },
        [new(10, 4, EndsGame: true), new(10, 8, EndsGame: true), new(30, 15), new(20, 18), new(16, 37), new(10, 64), new(4, 114)])
    {
        On("XBOX.GET_INFO", static (session, _) => session.Reply("XBOX.GET_INFO"));
        On("XBOX.START", (session, request) =>
        {
            int bet = request.ReadInt();
            request.ReadString();
            int multiplier = request.ReadInt();
            (int gold, _) = OpenPrize(session, bet, multiplier, request.ReadBool());
            session.Reply("XBOX.START", reply => reply.WriteInt(gold));
        });
        On("XBOX.SHOWUP", (session, request) =>
        {
            int multiplier = request.ReadInt();
            int bet = request.ReadInt();
            int gold = OpenAllPrizes(session, bet, multiplier, request.ReadBool());
            session.Reply("XBOX.SHOWUP", reply => reply.WriteInt(gold));
        });
    }

    protected override int MaxOpenedPrizes => 30; // the number of stones in the mine
}
