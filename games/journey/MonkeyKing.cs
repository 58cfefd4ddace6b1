/*
 * Shows the monkey king in one of two poses; Look and Cheer both go through Stand, and Cheer then
 * adds the hops.
 */
namespace Korval.Games.Journey;

/// <summary>Stands on his cloud and looks on; when something is won he hops.</summary>
internal sealed class MonkeyKing : Component
{
    private const string Looks = "journey/king-looks", Cheers = "journey/king-cheers";
    private const double Hop = 0.32;

    public static Node Make(Box box, out MonkeyKing king) => Ui.Picture("king", box, Looks).With((king = new()));

    public void Look() => Stand(Looks);

    public void Cheer()
    {
        Stand(Cheers);
        Node.LiftTo(new(0, 14), Hop / 2).With(Ease.QuadOut, loops: 4, backAndForth: true);
    }

    private void Stand(string pose)
    {
        // Stopped before the reset, since a running hop would move him again afterwards.
        Node.StopTweens("lift");
        Node.Lift = default;
        Node.Get<Picture>().Name = pose;
    }
}
