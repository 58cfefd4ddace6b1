using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>In the place of stakes that are not known yet: a ring while the server is asked, and after a refusal the way to ask again.</summary>
public sealed class StakesToCome : Component
{
    private readonly SlotGame game;
    private Node waiting = null!, again = null!;

    private StakesToCome(SlotGame game) => this.game = game;

    public static Node Make(SlotGame game, Vector2 middle)
    {
        StakesToCome look = new(game);
        return Ui.Group("to come", InDisc(middle.X, middle.Y, 90), look,
            new Node("waiting", InDisc(90, 90, 30), new Ring { Turning = true }).Hidden().As(out look.waiting),
            Ui.Button("again", In(0, 60, 180, 60), "Thử lại", ButtonColour.Blue, game.AskBets).Hidden().As(out look.again));
    }

    protected override void OnUpdate(double seconds)
    {
        bool unknown = game.Stake.Bets.Count == 0;
        (waiting.Active, again.Active) = (unknown && game.IsAsking, unknown && !game.IsAsking);
    }
}
