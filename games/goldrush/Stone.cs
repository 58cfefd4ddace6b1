using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.GoldRush;

/// <summary>A stone on the field: closed, lifted while the player looks at it enlarged, or open with its Gold.</summary>
internal sealed class Stone : Component
{
    public const float Size = 118;

    private Node closedSide = null!, openSide = null!, light = null!;
    private Label goldLabel = null!;
    private bool hasGold;

    public bool IsClosed { get; private set; } = true;

    public static Node MakeNode(string name, float centreX, float centreY, Action<Stone> clicked)
    {
        Stone stone = new();
        return new(name, AroundPointInParent(centreX, centreY, Size / 2), stone,
            Ui.Picture("light", AroundPointInParent(Size / 2, Size / 2, 88), "effects/glow-disc", Palette.Gold2).AssignTo(out stone.light),
            Ui.Pressable("closed", FillParent, () => clicked(stone),
                new PressableLook { HoverRise = 6, HoverScale = 1.1f, Glow = stone.light },
                new Picture("gold-rush/card-closed")).AssignTo(out stone.closedSide),
            Ui.Picture("open", FillParent, "gold-rush/card-open", null,
                Ui.Text("gold", Centre(Size / 2, 65, 82).InParent, "", new(20, FontWeight.ExtraBold, Palette.Brown))
                    .AssignTo(out stone.goldLabel))
                .WithAlpha(0.8f).Hidden().AssignTo(out stone.openSide));
    }

    public void Lift()
    {
        IsClosed = false;
        closedSide.Active = false;
        light.Active = false;
    }

    public void SetGold(int gold)
    {
        hasGold = true;
        goldLabel.Text = $"{gold:N0}";
    }

    /// <summary>Shows the stone on the field again. It is closed if the server has not sent its Gold.</summary>
    public void PutBack()
    {
        IsClosed = !hasGold;
        closedSide.Active = IsClosed;
        openSide.Active = !IsClosed;
    }
}
