using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.Eggs;

/// <summary>An egg in its nest: whole, cracked, or open with its prize.</summary>
internal sealed class Egg : Component
{
    // Each egg has a column of the window. Positions are relative to the top left corner of the column.
    private const float ColumnX = 40, ColumnY = 120, ColumnWidth = 244, ColumnHeight = 460;
    private const float CentreX = ColumnWidth / 2, CentreY = 210, PrizeY = 180, NestY = 284;
    public const double FadeOutSeconds = 0.12;
    private const double PopInSeconds = 0.22, CrackStageSeconds = 0.1, CountUpSeconds = 1.5;

    private string colour = "blue";
    private Node winGlow = null!, hoverGlow = null!, prize = null!, shell = null!, shellTop = null!, shards = null!, prizePlate = null!;
    private Label prizeLabel = null!;
    private CountUp wonPrizeCounter = null!;
    private Button button = null!;

    /// <summary>Breaks this egg. If opened eggs are shown, a click replaces all eggs with new ones instead.</summary>
    public Button Button => button;

    /// <summary>The centre of the whole egg, relative to the top left corner of the window.</summary>
    public Vector2 Centre => Node.Box.Centre with { Y = ColumnY + CentreY };

    public static Node MakeNode(int number, Action clicked)
    {
        Egg egg = new();
        TextStyle wonPrizeStyle = new(34, FontWeight.ExtraBold, Palette.GoldText) { OutlineWidth = 6, OutlineColour = Palette.Jade4 };
        float shellTopOffset = number < EggBreakResult.EggCount - 1 ? 122 : 110;
        return new("egg" + number, InParent(ColumnX + ColumnWidth * number, ColumnY, ColumnWidth, ColumnHeight), egg,
            new Node("light", FillParent,
                new Node("rays", AroundPointInParent(CentreX, CentreY - 36, 180), new LightRays(Palette.Gold2)),
                Ui.Picture("glow", AroundPointInParent(CentreX, CentreY - 36, 115), "effects/glow-disc"))
                .Hidden()
                .AssignTo(out egg.winGlow),
            Ui.Picture("hover", AroundPointInParent(CentreX, CentreY, 150), "effects/glow-disc")
                .WithAlpha(0)
                .AssignTo(out egg.hoverGlow),
            Ui.Picture("nest", AroundPointInParent(CentreX, NestY, 100), "egg/nest"),
            Ui.Picture("prize", AroundPointInParent(CentreX, PrizeY, 66), "shop/coins-1").Hidden().AssignTo(out egg.prize),
            Ui.Pressable("shell", AroundPointInParent(CentreX, CentreY, 110), clicked,
                new PressableLook { HoverRise = 8, DisabledAlpha = 1, Radius = 80 },
                Ui.Picture("picture", FillParent, "egg/egg-blue").AssignTo(out egg.shell)).AssignTo(out egg.button),
            Ui.Picture("front", AroundPointInParent(CentreX, NestY, 100), "egg/nest-front"),
            Ui.Picture("top", AroundPointInParent(CentreX + shellTopOffset, 336, 48), "egg/egg-blue-top")
                .Hidden()
                .AssignTo(out egg.shellTop),
            Ui.Picture("burst", AroundPointInParent(CentreX, CentreY, 130), "egg/egg-blue-shards")
                .Hidden()
                .AssignTo(out egg.shards),
            Ui.Text("sum", TextPosition.Centre(CentreX, 412, 166).InParent, "?", new(25, FontWeight.ExtraBold, Palette.Rose))
                .With(new CountUp { Seconds = CountUpSeconds })
                .AssignTo(out egg.prizeLabel),
            Ui.Picture("plate", InParent(CentreX - 128, 368, 256, 70), "egg/prize-plate", null,
                Ui.Text("own", TextPosition.Centre(128, 47, 200).InParent, "", wonPrizeStyle)
                    .With(new CountUp { Seconds = CountUpSeconds, FormatAmount = static gold => $"+{gold:N0}" }
                        .AssignTo(out egg.wonPrizeCounter)))
                .Hidden()
                .AssignTo(out egg.prizePlate));
    }

    private void SetShellPicture(string state) => shell.Get<Picture>().Name = $"egg/egg-{colour}{state}";

    public void ShowWhole(string newColour)
    {
        Node.StopTweensInSubtree();
        colour = newColour;
        SetShellPicture("");
        winGlow.Active = prize.Active = shellTop.Active = shards.Active = prizePlate.Active = false;
        prizeLabel.Node.Active = true;
        prizeLabel.Colour = Palette.Rose;
        prizeLabel.Text = "?";
        shell.DrawOffset = default;
        shell.Rotation = 0;
        Array.ForEach(FadingParts, static part => part.Transparency = 0);
    }

    /// <summary>Lets a new egg rise from below into its nest.</summary>
    public void Rise(double delay)
    {
        shell.DrawOffset = new(0, 60);
        shell.Transparency = 1;
        shell.AnimateDrawOffset(default, 0.25).With(Ease.BackOut, delay);
        shell.AnimateTransparency(0, 0.1).With(delay: delay);
    }

    /// <summary>Fades out the opened egg, before a new one takes its place.</summary>
    public void FadeOut() => Array.ForEach(FadingParts, static part => part.AnimateTransparency(1, FadeOutSeconds));

    private Node[] FadingParts => [shell, winGlow, prize, shellTop, prizePlate];

    public void SetHover(bool isHovered) => hoverGlow.Alpha = isHovered ? 0.8f : 0;

    /// <summary>Shows a blow of the hammer: the egg trembles and cracks. Stage 0 leaves no crack.</summary>
    public void ShowHammerHit(int crackStage)
    {
        PlaySound(crackStage == 0 ? "bet" : "card_drop");
        if (crackStage > 0)
        {
            SetShellPicture("-crack-" + crackStage);
        }

        shell.Animate("tremble", 0, 1, 0.3, progress => shell.Rotation = 7 * MathF.Sin(progress * 18) * (1 - progress)).With(Ease.Linear);
    }

    /// <summary>Breaks the egg open and shows its prize. The prize in the egg that the player has selected is shown larger.</summary>
    public IEnumerator<Wait> Open(Prize content, int bet, bool isSelectedEgg)
    {
        if (!isSelectedEgg)
        {
            SetShellPicture("-crack-1");
            yield return CrackStageSeconds;
            SetShellPicture("-crack-2");
            yield return CrackStageSeconds;
        }

        shards.Get<Picture>().Name = $"egg/egg-{colour}-shards";
        shards.Active = true;
        shards.Zoom = 0.6f;
        shards.Transparency = 0;
        shards.ZoomTo(1.25f, 3 * CrackStageSeconds);
        shards.AnimateTransparency(1, 3 * CrackStageSeconds).With(Ease.QuadIn);
        yield return CrackStageSeconds;
        SetShellPicture("-bottom");
        DropShell();
        ShowPrize(content, bet, isSelectedEgg);
        yield return isSelectedEgg ? CountUpSeconds : 0;
    }

    private void DropShell()
    {
        shellTop.Get<Picture>().Name = $"egg/egg-{colour}-top";
        shellTop.Active = true;
        shellTop.Rotation = 0;
        shellTop.DrawOffset = new(CentreX - shellTop.Box.Centre.X, shellTop.Box.Centre.Y - CentreY + 40);
        shellTop.AnimateDrawOffset(default, 0.25).With(Ease.QuadIn);
        shellTop.RotateTo(-24, 0.25);
    }

    private void ShowPrize(Prize content, int bet, bool isSelectedEgg)
    {
        bool isWin = isSelectedEgg && (content.IsJackpot || content.Gold >= bet); // a prize below the bet is not a win
        (float size, float centreY) = (isWin, content.IsJackpot) switch
        {
            (true, _) => (200, CentreY - 46),
            (false, true) => (128, 142),
            _ => (132, PrizeY),
        };
        prize.Box = AroundPointInParent(CentreX, centreY, size / 2);
        int coinHeapNumber = GetCoinHeapSize(content.Gold, bet) + (isWin ? 3 : 0);
        prize.Get<Picture>().Name = content.IsJackpot ? "launcher/jackpot" : $"shop/coins-{coinHeapNumber}";
        prize.Active = content.Gold > 0 || content.IsJackpot;
        prize.ZoomFrom(0.3f, PopInSeconds);
        winGlow.Active = isWin;
        prizePlate.Active = isSelectedEgg;
        prizePlate.ZoomFrom(0.6f, PopInSeconds);
        prizeLabel.Colour = content.IsJackpot ? Palette.Gold2 : Palette.Rose;
        CountUp counter = isSelectedEgg ? wonPrizeCounter : prizeLabel.Node.Get<CountUp>();
        counter.Show(0, immediately: true);
        counter.Show(content.Gold);
    }

    /// <summary>Returns the size of the coin heap to draw, from 1 to 3. It depends on the ratio of the prize to the bet.</summary>
    private static int GetCoinHeapSize(int gold, int bet)
    {
        if (gold >= 10L * bet)
        {
            return 3;
        }

        return gold >= 2L * bet ? 2 : 1;
    }
}
