namespace Korval.Games.Journey;

/// <summary>The monkey king on a cloud, who watches the game and hops when the player wins.</summary>
internal sealed class MonkeyKingFigure : Component
{
    private const string CalmPicture = "journey/king-looks", CheeringPicture = "journey/king-cheers";
    private const double HopSeconds = 0.32;

    /// <param name="firstPicture">The picture until the pose first changes.</param>
    public Node MakeNode(Box box, string firstPicture = CalmPicture) => Ui.Picture("king", box, firstPicture).With(this);

    public void StopCheering() => ShowPose(CalmPicture);

    public void StartCheering()
    {
        ShowPose(CheeringPicture);
        Node.AnimateDrawOffset(new(0, 14), HopSeconds / 2).With(Ease.QuadOut, loops: 4, backAndForth: true);
    }

    private void ShowPose(string pictureName)
    {
        Node.StopTweens("lift");
        Node.DrawOffset = default;
        Node.Get<Picture>().Name = pictureName;
    }
}
