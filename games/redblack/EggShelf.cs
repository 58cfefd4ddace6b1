using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.RedBlack;

/// <summary>Four eggs in their niches. An opened egg shows its content, and is whole again when the player selects the next one.</summary>
internal sealed class EggShelf
{
    private const float EggRadius = 122, NicheShadeAlpha = 0.62f;
    private const double NicheFadeSeconds = 0.12, PopInSeconds = 0.22;
    private static readonly string[] eggColours = ["gold", "jade", "blue", "violet"];
    private static readonly TextStyle
        prizeStyle = new TextStyle(44, FontWeight.ExtraBold, Palette.GoldText) { OutlineWidth = 11, OutlineColour = Palette.Red4 },
        gameOverStyle = new TextStyle(40, FontWeight.ExtraBold, SKColors.White).WithOutline(11, "#1C1230");

    private readonly Node eggs, nicheShades, openedEgg, rays;
    private readonly Picture openedEggPicture;

    public EggShelf(Action<int> onSelected)
    {
        int[] eggIndexes = [.. Enumerable.Range(0, eggColours.Length)];
        Nodes =
        [
            Ui.Group("eggs", FillParent, [.. eggIndexes.Select(egg => MakeEgg(egg, () => onSelected(egg)))]).AssignTo(out eggs),
            Ui.Group("niches", FillParent, [.. eggIndexes.Select(static egg =>
                Ui.Picture("dark", InParent(54 + 254 * egg, 111, 230, 322), "eggs-red-black/niche-dark").WithAlpha(0))])
                .AssignTo(out nicheShades),
            Ui.Group("open", GetEggBox(0),
                new Node("rays", AroundPointInParent(EggRadius, EggRadius - 20, 190), LightRays.CreateGolden())
                    .WithAlpha(0.85f)
                    .AssignTo(out rays),
                Ui.Picture("egg", FillParent, GetPictureName(0, "red")).AssignTo(out openedEggPicture))
                .Hidden()
                .AssignTo(out openedEgg),
        ];
        PrizeText = Ui.Text("sum", Centre(550, 384, 196).InParent, "", prizeStyle).Hidden();
    }

    public Node[] Nodes { get; }

    /// <summary>The text on the opened egg. It must be in front of everything to which it flies.</summary>
    public Node PrizeText { get; }

    public int EggCount => eggs.Children.Count;

    private static Node MakeEgg(int egg, Action onSelected) => Ui.Group("egg" + egg, GetEggBox(egg),
        Ui.Picture("light", AroundPointInParent(EggRadius, EggRadius, 150), "effects/glow-disc", Palette.Gold2).AssignTo(out Node light),
        Ui.Pressable("egg", FillParent, onSelected, new PressableLook { HoverRise = 8, Glow = light },
            Ui.Picture("picture", FillParent, GetPictureName(egg, "whole"))));

    private static Box GetEggBox(int egg) => AroundPointInParent(169 + 254 * egg, 303, EggRadius);

    /// <summary>Returns the name of an egg's picture. The state is "whole", "red" or "black".</summary>
    private static string GetPictureName(int egg, string state) => $"eggs-red-black/egg-{eggColours[egg]}-{state}";

    /// <summary>Rocks an egg from side to side. The swings grow or shrink from startDegrees to endDegrees.</summary>
    public void Shake(int egg, float startDegrees, float endDegrees, double seconds)
    {
        const int SwingsPerSecond = 5;
        Node node = eggs.Children[egg].Find("egg")!;
        node.Animate("rock", 0, 1, seconds, progress =>
        {
            float swingDegrees = startDegrees + (endDegrees - startDegrees) * progress;
            node.Rotation = swingDegrees * MathF.Sin(progress * (float)seconds * SwingsPerSecond * MathF.Tau);
        }).With(Ease.Linear);
    }

    /// <summary>Darkens all niches except the one of the given egg, or none if there is no such egg.</summary>
    public void DarkenOtherNiches(int? egg)
    {
        foreach (Node shade in nicheShades.Children)
        {
            shade.FadeTo(egg == null || shade.SiblingIndex == egg ? 0 : NicheShadeAlpha, NicheFadeSeconds);
        }
    }

    public void Break(int egg, RedBlackResult result)
    {
        eggs.Children[egg].Active = false;
        openedEgg.Active = true;
        openedEgg.FadeTo(1, 0);
        openedEgg.Box = GetEggBox(egg);
        openedEggPicture.Name = GetPictureName(egg, result.IsBlack ? "black" : "red");
        rays.Active = !result.IsBlack;
        openedEgg.ZoomFrom(0.9f, PopInSeconds);

        Label text = PrizeText.Get<Label>();
        text.Text = result.IsBlack ? "Hết" : $"+{result.WinAmount:N0}";
        text.Style = result.IsBlack ? gameOverStyle : prizeStyle;
        PrizeText.Active = true;
        PrizeText.Zoom = 0.5f;
        PrizeText.CanvasPosition = openedEgg.ToCanvasPoint(new(openedEgg.Width / 2, 187));
        PrizeText.ZoomTo(1, PopInSeconds).With(Ease.BackOut);
    }

    /// <summary>Shows the whole egg again, and lets the prize fly to the given position on the canvas.</summary>
    public void Restore(int egg, Vector2 prizeDestination, Action onPrizeArrived)
    {
        const double FlySeconds = 0.25;
        openedEgg.FadeOut(PopInSeconds);
        eggs.Children[egg].Active = true;
        eggs.Children[egg].ZoomFrom(0.8f, PopInSeconds);
        DarkenOtherNiches(null);
        PrizeText.ZoomTo(0.8f, FlySeconds);
        PrizeText.MoveOnCanvasTo(prizeDestination, FlySeconds).With(Ease.QuadIn).Then(() =>
        {
            PrizeText.Active = false;
            onPrizeArrived();
        });
    }
}
