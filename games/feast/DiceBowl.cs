using System.Numerics;
using Korval.MiniGames;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>The bowl with the dice. It is shaken while it is closed. Then its lid slides away, over the edge of the window.</summary>
internal sealed class DiceBowl : Component
{
    private const float OpenLidDegrees = 24;

    /// <summary>The distance from the closed bowl to the lid when the bowl is open. Positive y is up.</summary>
    private static readonly Vector2 openLidOffset = new(112, -150);

    private static readonly (float X, float Y, float Degrees)[] diePositions = [(145, 107, -5), (111, 203, 9), (215, 149, -13)];

    private readonly Picture[] diePictures = new Picture[diePositions.Length];
    private Node light = null!, dice = null!, lid = null!;

    public static Node MakeNode()
    {
        DiceBowl bowl = new();
        Node node = Ui.Group("bowl", AroundPointInParent(986, 226, 169), bowl,
            Ui.Picture("light", AroundPointInParent(169, 169, 214), "effects/glow-disc").AssignTo(out bowl.light),
            Ui.Picture("picture", FillParent, "feast/bowl"),
            Ui.Group("dice", FillParent).AssignTo(out bowl.dice),
            Ui.Picture("lid", AroundPointInParent(169, 169, 145), "feast/lid").AssignTo(out bowl.lid));
        for (int i = 0; i < diePositions.Length; i++)
        {
            (float x, float y, float degrees) = diePositions[i];
            Node die = Ui.Picture("die" + i, AroundPointInParent(x, y, 58), "feast/die-gourd").AssignTo(out bowl.diePictures[i]);
            die.Rotation = degrees;
            bowl.dice.Add(die);
        }

        return node.Hidden();
    }

    // The open lid extends beyond the window. An open panel does not cover it there, and next to a small window lie the cards of a table. In
    // both cases, the lid fades while it slides away.
    protected override void OnUpdate(double seconds)
    {
        GameWindow window = Node.FindUpwards<GameWindow>()!;
        lid.Transparency = window.IsPanelOpen || window.IsSmall ? lid.DrawOffset.Length() / openLidOffset.Length() : 0;
    }

    /// <summary>Stops all movement of the bowl and shows it closed, or open with the lid next to it.</summary>
    private void Reset(bool isOpen)
    {
        Node.StopTweensInSubtree();
        Node.DrawOffset = default;
        Node.Rotation = 0;
        Node.Zoom = 1;
        Node.Transparency = 0;
        lid.DrawOffset = isOpen ? openLidOffset : default;
        lid.Rotation = isOpen ? -OpenLidDegrees : 0;
        light.Transparency = isOpen ? 0 : 1;
        dice.Active = isOpen;
    }

    /// <summary>Lets the closed bowl fall on the table and shakes it until shortly before the end of the phase.</summary>
    /// <param name="endTime">When the phase ends, on the host's clock.</param>
    /// <param name="immediately">Whether the bowl already lies on the table, because the player has just opened the window.</param>
    /// <param name="onFallen">Called when the bowl has nearly reached the table.</param>
    public IEnumerator<Wait> Shake(double endTime, bool immediately, Action onFallen)
    {
        const double FallSeconds = 0.25, ShakeSeconds = 5, SwingSeconds = 0.09;
        const float SwingDistance = 12, SwingDegrees = 4;
        Reset(isOpen: false);
        if (!immediately)
        {
            Node.Zoom = 1.3f;
            Node.Transparency = 1;
            Node.AnimateTransparency(0, FallSeconds);
            Node.ZoomTo(1, FallSeconds).With(Ease.QuadIn).Then(() => PlaySound("bet"));
            yield return 0.2;
        }

        onFallen();
        double remainingShakeSeconds = Math.Min(ShakeSeconds, endTime - Host.Now - 0.3);
        if (remainingShakeSeconds <= SwingSeconds)
        {
            yield break; // too little time is left to shake the bowl, for example because the window has just opened
        }

        Voice sound = PlaySound("taxiu_shake");
        Node.Animate("shake", 0, (float)remainingShakeSeconds, remainingShakeSeconds, time =>
        {
            float strength = Math.Clamp((float)(remainingShakeSeconds - time), 0, 1);
            float swing = MathF.Sin(time / (float)SwingSeconds * MathF.PI) * strength;
            Node.DrawOffset = new(SwingDistance * swing, 0);
            Node.Rotation = -SwingDegrees * swing;
        }).With(Ease.Linear);
        for (double remainingSeconds = remainingShakeSeconds; remainingSeconds > 1; remainingSeconds -= 2)
        {
            yield return Math.Min(2, remainingSeconds);
            sound = remainingSeconds > 3 ? PlaySound("taxiu_shake") : sound;
        }

        sound.Stop(0.2);
    }

    /// <summary>Shows the open bowl with the dice. A face below 0 is unknown, and its die is hidden.</summary>
    public void ShowDice(int[] faces)
    {
        Reset(isOpen: true);
        for (int i = 0; i < diePictures.Length; i++)
        {
            diePictures[i].Node.Active = i < faces.Length && faces[i] >= 0;
            if (diePictures[i].Node.Active)
            {
                diePictures[i].Name = "feast/die-" + DieFace.All[faces[i]].PictureName;
            }
        }
    }

    /// <summary>Lets the lid slide away from the dice.</summary>
    public void Open()
    {
        const double LidSlideSeconds = 0.8;
        lid.DrawOffset = default;
        lid.Rotation = 0;
        light.Transparency = 1;
        PlaySound("open_bowl");
        lid.AnimateDrawOffset(openLidOffset, LidSlideSeconds).With(Ease.CubicOut);
        lid.RotateTo(-OpenLidDegrees, LidSlideSeconds).With(Ease.CubicOut);
        light.AnimateTransparency(0, LidSlideSeconds);
    }

    /// <summary>Lets a die hop, and returns its position on the canvas.</summary>
    public Vector2 HopDie(int index)
    {
        const double HopSeconds = 0.16;
        Node die = diePictures[index].Node;
        die.AnimateDrawOffset(new(0, 14), HopSeconds / 2).Then(() => die.AnimateDrawOffset(default, HopSeconds / 2).With(Ease.QuadIn));
        PlaySound("bet");
        return die.CanvasPosition;
    }
}
