using System.Numerics;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.GoldRush;

/// <summary>The enlarged picture of a stone that has been lifted from the field and is turned over.</summary>
internal sealed class LargeStone : Component
{
    public const double TurnOverSeconds = 0.6;
    private const double FlySeconds = 0.4, ReturnSeconds = 0.18;
    private const float Size = 295, ScaleOnField = Stone.Size / Size, LastStoneScale = 270 / Size;

    /// <summary>Where a stone is turned over, and where the stone that ends the game is shown, in canvas coordinates.</summary>
    private static readonly Vector2 revealPosition = new(853, 508), lastStonePosition = new(365, 582);

    private Node rays = null!;
    private Picture picture = null!;
    private Label multiplierLabel = null!, goldLabel = null!;
    private int goldStoneCount;

    /// <summary>The stone that is shown enlarged; null if there is none.</summary>
    public Stone? LiftedStone { get; private set; }

    public static Node MakeNode(Action clicked, out LargeStone stone) => Ui.Group("find", AroundPointInParent(750, 392, Size / 2),
        new LargeStone().AssignTo(out stone),
        new InputBlocker { Clicked = clicked },
        new Node("rays", AroundPointInParent(Size / 2, Size / 2, 270), LightRays.CreateGolden()).WithAlpha(0.7f).AssignTo(out stone.rays),
        Ui.Picture("face", FillParent, "gold-rush/card-closed", null,
            Ui.Text("times", Centre(Size / 2, 108).InParent, "", new(34, FontWeight.ExtraBold, Palette.Red3))
                .AssignTo(out stone.multiplierLabel),
            Ui.Text("gold", Centre(Size / 2, 164, 204).InParent, "", new(46, FontWeight.ExtraBold, Palette.Brown))
                .AssignTo(out stone.goldLabel))
            .AssignTo(out stone.picture))
        .Hidden();

    /// <summary>Lifts a stone immediately, before the server has sent the amount of Gold in the stone.</summary>
    public void Lift(Stone stone)
    {
        LiftedStone = stone;
        stone.Lift();
        PlaySound("card_start");

        picture.Name = "gold-rush/card-closed";
        multiplierLabel.Text = "";
        goldLabel.Text = "";
        Node.Active = true;
        Node.CanvasPosition = stone.Node.CanvasPosition;
        Node.Scale = new(ScaleOnField);
        Node.Rotation = 0;
        rays.Active = false;
        picture.Node.FlipAngle = 0;
        Node.MoveOnCanvasTo(revealPosition, FlySeconds).With(Ease.CubicOut);
        Node.ScaleTo(1, TurnOverSeconds).With(Ease.BackOut);
    }

    /// <param name="multiplier">The size of the bonus, shown above the Gold.</param>
    /// <param name="endsGame">Whether the stone holds too little Gold to continue.</param>
    public IEnumerator<Wait> TurnOver(int gold, int multiplier, bool endsGame)
    {
        if (endsGame)
        {
            Node.MoveOnCanvasTo(lastStonePosition, FlySeconds).With(Ease.CubicOut);
            Node.ScaleTo(LastStoneScale, TurnOverSeconds).With(Ease.BackOut);
            Node.RotateTo(5, TurnOverSeconds);
        }

        yield return picture.Node.FlipTo(90, TurnOverSeconds / 2).With(Ease.QuadIn);

        if (endsGame)
        {
            PlaySound("missed");
            picture.Name = "gold-rush/card-end";
        }
        else
        {
            goldStoneCount++;
            PlaySound($"win_line_{Math.Min(goldStoneCount, 5)}"); // the melody rises with each stone
            picture.Name = "gold-rush/card-open";
            multiplierLabel.Text = $"x {multiplier}";
            goldLabel.Text = $"{gold:N0}";
            rays.Active = true;
            rays.Transparency = 1;
            rays.AnimateTransparency(0, TurnOverSeconds / 2);
        }

        picture.Node.FlipAngle = -90;
        yield return picture.Node.FlipTo(0, TurnOverSeconds / 2).With(Ease.QuadOut);
    }

    /// <summary>Moves the stone back to its position on the field, if one is lifted.</summary>
    public void PutBack()
    {
        if (LiftedStone is { } stone)
        {
            LiftedStone = null;
            stone.PutBack();
            rays.Active = false;
            Node.ScaleTo(ScaleOnField, ReturnSeconds);
            Node.MoveOnCanvasTo(stone.Node.CanvasPosition, ReturnSeconds).Then(() => Node.Active = false);
        }
    }
}
