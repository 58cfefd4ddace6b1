namespace Korval.Practice;

/// <summary>The gold rush: whoever finds more than his stake times what he has won digs on.</summary>
public sealed class GoldRushBonus : BonusGame
{
    public GoldRushBonus(PracticeServer server) : base(server, new("xbox", "Đào vàng") { AwardingSlotCode = HeroesSlot.Code },
        [new(10, 4, EndsGame: true), new(10, 8, EndsGame: true), new(30, 15), new(20, 18), new(16, 37), new(10, 64), new(4, 114)])
    {
        On("XBOX.GET_INFO", static (player, _) => player.Reply("XBOX.GET_INFO"));
        On("XBOX.START", (player, request) =>
        {
            int bet = request.ReadInt();
            request.ReadString();
            int times = request.ReadInt();
            (int gold, _) = OpenPrize(player, bet, times, request.ReadBool());
            player.Reply("XBOX.START", reply => reply.WriteInt(gold));
        });
        On("XBOX.SHOWUP", (player, request) =>
        {
            (int times, int bet) = (request.ReadInt(), request.ReadInt());
            int gold = OpenAllPrizes(player, bet, times, request.ReadBool());
            player.Reply("XBOX.SHOWUP", reply => reply.WriteInt(gold));
        });
    }

    protected override int MaxOpenedPrizes => 30; // stones
}
