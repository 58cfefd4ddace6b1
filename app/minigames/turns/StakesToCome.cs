using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>In the place of stakes that are not known: a ring while the server is asked, and after a refusal the way to ask again.</summary>
public sealed class StakesToCome : Component
{
    private const float Largest = 30, Margin = 8;

    private readonly Func<bool> isMissing, isAsking;
    private Node waiting = null!, again = null!;

    private StakesToCome(Func<bool> isMissing, Func<bool> isAsking) => (this.isMissing, this.isAsking) = (isMissing, isAsking);

    /// <param name="box">Of the button.</param>
    /// <param name="isMissing">None are known.</param>
    /// <param name="isAsking">They are on their way.</param>
    /// <param name="ask">Asks for them.</param>
    public static Node Make(Box box, Func<bool> isMissing, Func<bool> isAsking, Action ask)
    {
        StakesToCome look = new(isMissing, isAsking);
        return Ui.Group("to come", box, look,
            new Node("waiting", InDisc(box.Width / 2, box.Height / 2, Math.Min(Largest, box.Height / 2 - Margin)), new Ring { Turning = true }).Hidden().As(out look.waiting),
            Ui.Button("again", In(0, 0, box.Width, box.Height), "Thử lại", ButtonColour.Blue, ask).Hidden().As(out look.again));
    }

    protected override void OnUpdate(double seconds)
    {
        bool isMissing = this.isMissing(), isAsking = this.isAsking();
        (waiting.Active, again.Active) = (isMissing && isAsking, isMissing && !isAsking);
    }
}
