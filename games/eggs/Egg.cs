using static Korval.Engine.Box;

namespace Korval.Games.Eggs;

/// <summary>An egg in its nest: whole, cracked, or open with its prize.</summary>
internal sealed class Egg : Component
{
    private const float X = 162, Step = 244, Middle = 330 - Top, Top = 120;
    public const double Leaves = 0.12;
    private const double Pops = 0.22, Stage = 0.1, Counts = 1.5;

    private string colour = "blue";
    private Node light = null!, hover = null!, prize = null!, shell = null!, top = null!, burst = null!, plate = null!;
    private Label sum = null!;
    private CountUp counting = null!;

    /// <summary>Breaks it, and while it is open brings new ones.</summary>
    internal Button button = null!;

    /// <summary>Places count from the upper edge of its own column.</summary>
    public static Node Make(int number, Action clicked)
    {
        Egg egg = new();
        return new("egg" + number, In(X + Step * number - Step / 2, Top, Step, 460), egg,
            new Node("light", All,
                new Node("rays", InDisc(Step / 2, Middle - 36, 180), new Rays(Palette.Gold2)),
                Ui.Picture("glow", InDisc(Step / 2, Middle - 36, 115), "effects/glow-disc")).Hidden().As(out egg.light),
            Ui.Picture("hover", InDisc(Step / 2, Middle, 150), "effects/glow-disc").Faded(0).As(out egg.hover),
            Ui.Picture("nest", InDisc(Step / 2, 404 - Top, 100), "egg/nest"),
            Ui.Picture("prize", InDisc(Step / 2, 300 - Top, 66), "shop/coins-1").Hidden().As(out egg.prize),
            Ui.Pressable("shell", InDisc(Step / 2, Middle, 110), clicked, new PressLook { Rise = 8, OffAlpha = 1, Radius = 80 },
                Ui.Picture("picture", All, "egg/egg-blue").As(out egg.shell)).As(out egg.button),
            Ui.Picture("front", InDisc(Step / 2, 404 - Top, 100), "egg/nest-front"),
            Ui.Picture("top", InDisc(Step / 2 + (number < Broken.Eggs - 1 ? 122 : 110), 456 - Top, 48), "egg/egg-blue-top").Hidden().As(out egg.top),
            Ui.Picture("burst", InDisc(Step / 2, Middle, 130), "egg/egg-blue-shards").Hidden().As(out egg.burst),
            Ui.Text("sum", TextPlace.Mid(Step / 2, 532 - Top, 166).Inside, "?", new(25, Weight.ExtraBold, Palette.Rose)).With(new CountUp { Seconds = Counts }).As(out egg.sum),
            Ui.Picture("plate", In(Step / 2 - 128, 488 - Top, 256, 70), "egg/prize-plate", null, false,
                Ui.Text("own", TextPlace.Mid(128, 47, 200).Inside, "", new TextStyle(34, Weight.ExtraBold, Palette.GoldText) { Outline = 6, OutlineColour = Palette.Jade4 })
                    .With(new CountUp { Seconds = Counts, Format = static gold => $"+{gold:N0}" }.Out(out egg.counting))).Hidden().As(out egg.plate));
    }

    private void Show(string state) => shell.Get<Picture>().Name = $"egg/egg-{colour}{state}";

    /// <summary>Whole, in some colour.</summary>
    public void Renew(string look, double delay = 0)
    {
        Node.StopTweensBelow();
        colour = look;
        Show("");
        light.Active = prize.Active = top.Active = burst.Active = plate.Active = false;
        sum.Node.Active = true;
        sum.Colour = Palette.Rose;
        sum.Text = "?";
        (shell.Lift, shell.Rotation) = (default, 0);
        Array.ForEach(Remains, static part => part.Veil = 0);
        if (delay > 0)
        {
            (shell.Lift, shell.Veil) = (new(0, 60), 1);
            shell.LiftTo(default, 0.25).With(Ease.BackOut, delay);
            shell.VeilTo(0, 0.1).With(delay: delay);
        }
    }

    /// <summary>What lies open goes, to make room for the next one.</summary>
    public void Leave() => Array.ForEach(Remains, static part => part.VeilTo(1, Leaves));

    private Node[] Remains => [shell, light, prize, top, plate];

    /// <summary>The player points at it.</summary>
    public void Point(bool on)
    {
        if (hover.Alpha != (on ? 0.8f : 0))
        {
            hover.Alpha = on ? 0.8f : 0;
        }
    }

    /// <summary>A stroke: it trembles, and cracks up to a stage.</summary>
    public void Hit(int stage)
    {
        PlaySound(stage == 0 ? "bet" : "card_drop");
        if (stage > 0)
        {
            Show("-crack-" + stage);
        }

        shell.Animate("tremble", 0, 1, 0.3, share => shell.Rotation = 7 * MathF.Sin(share * 18) * (1 - share)).With(Ease.Linear);
    }

    /// <summary>Breaks open. The player's own one shines.</summary>
    public IEnumerator<Wait> Open(Prize holds, int stake, bool own)
    {
        if (!own)
        {
            Show("-crack-1");
            yield return Stage;
            Show("-crack-2");
            yield return Stage;
        }

        burst.Get<Picture>().Name = $"egg/egg-{colour}-shards";
        burst.Active = true;
        (burst.Zoom, burst.Veil) = (0.6f, 0);
        burst.ZoomTo(1.25f, 3 * Stage);
        burst.VeilTo(1, 3 * Stage).With(Ease.QuadIn);
        yield return Stage;
        Show("-bottom");
        DropShell();
        ShowPrize(holds, stake, own);
        yield return own ? Counts : 0;
    }

    private void DropShell()
    {
        top.Get<Picture>().Name = $"egg/egg-{colour}-top";
        top.Active = true;
        top.Rotation = 0;
        top.Lift = new(Step / 2 - top.Box.Middle.X, top.Box.Middle.Y - Middle + 40);
        top.LiftTo(default, 0.25).With(Ease.QuadIn);
        top.RotateTo(-24, 0.25);
    }

    private void ShowPrize(Prize holds, int stake, bool own)
    {
        bool shines = own && (holds.IsJackpot || holds.Gold >= stake); // less than the stake is no win
        float size = shines ? 200 : holds.IsJackpot ? 128 : 132, middle = shines ? Middle - 46 : (holds.IsJackpot ? 262 : 300) - Top;
        prize.Box = InDisc(Step / 2, middle, size / 2);
        prize.Get<Picture>().Name = holds.IsJackpot ? "launcher/jackpot" : $"shop/coins-{Heap(holds.Gold, stake) + (shines ? 3 : 0)}";
        prize.Active = holds.Gold > 0 || holds.IsJackpot;
        prize.ZoomFrom(0.3f, Pops);
        (light.Active, plate.Active) = (shines, own);
        plate.ZoomFrom(0.6f, Pops);
        sum.Colour = holds.IsJackpot ? Palette.Gold2 : Palette.Rose;
        CountUp count = own ? counting : sum.Node.Get<CountUp>();
        count.Show(0, atOnce: true);
        count.Show(holds.Gold);
    }

    /// <summary>From 1 to 3, by what it is to the player.</summary>
    private static int Heap(int gold, int stake) => gold >= 10L * stake ? 3 : gold >= 2L * stake ? 2 : 1;
}
