using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>A face to bet on. Its animal rises a little under the mouse, and leaps when it has won.</summary>
internal sealed class Field : ControlLook
{
    public const double Lights = 0.18;
    private const double Pops = 0.22;

    /// <summary>Where the coins of a win come to rest.</summary>
    private static readonly (float X, float Y, float Radius)[] coinPlaces = [(8, 98, 20), (30, 134, 14), (228, 62, 17), (244, 104, 21), (206, 142, 13)];

    private Node lit = null!, figure = null!, own = null!, shade = null!, coins = null!;
    private Button button = null!;
    private CountUp pot = null!;
    private Label ownGold = null!, prize = null!;

    public static Node Make(Face face, Box box, Action clicked)
    {
        Field look = new();
        return new(face.Picture, box,
            new Button { Clicked = clicked, Sound = "" }.Out(out look.button),
            new PressLook { Light = 0.12f, Radius = 20, PressedScale = 0.985f, OffAlpha = 1 },
            look,
            Ui.Picture("lit", All, "feast/field-lit", null, false,
                new Node("clip", In(5, 5, 240, 204), new Clip(18), new Node("rays", InDisc(120, 79, 190), new Rays(SKColors.White)))).Hidden().As(out look.lit),
            Ui.Picture("figure", InDisc(125, 102, 61), "feast/" + face.Picture).As(out look.figure),
            Ui.Text("name", TextPlace.Left(20, 37).Inside, face.Name, new TextStyle(22, Weight.ExtraBold, SKColors.White).Outlined(5, face.Dark)),
            Ui.Text("pot", TextPlace.Mid(125, 191, 180).Inside, "0", new(22, Weight.ExtraBold, SKColors.White)).With(new CountUp { Format = FeastControl.Short }.Out(out look.pot)),
            look.Own(),
            Ui.Surface("shade", All, new Surface(SKColor.Parse("#08030C").Fade(0.62f), 20)).Hidden().As(out look.shade),
            Ui.Group("coins", All).As(out look.coins),
            Ui.Text("prize", TextPlace.Mid(125, 154, 236).Inside, "", new TextStyle(44, Weight.ExtraBold, Palette.GoldText).Outlined(11, face.Dark)).Turned(3).Hidden().As(out look.prize));
    }

    /// <summary>The own bet grows to the left with its number.</summary>
    private Node Own() => new Node("own")
    {
        Pivot = new(1, 0.5f),
        Box = In(240, 12, 0, 38),
    }.With(
        new Skin(new OwnBet(IsSure: true)), new Row { Fit = true, Gap = 6, Padding = 7 },
        Ui.Picture("chip", In(0, 0, 32, 32), "chips/chip-plain"),
        new Node("gold", In(0, 0, 0, 0), new Label("", new(21, Weight.ExtraBold, Palette.Gold2)) { Fit = true, Maximum = 120 }.Out(out ownGold))).Hidden().As(out own);

    protected override void OnState(ControlState state, bool atOnce)
    {
        if (state != ControlState.Disabled)
        {
            figure.LiftTo(new(0, state == ControlState.Hover ? 4 : 0), 0.12);
        }
    }

    // ---- bets

    public bool IsOpen { set => button.Usable = value; }

    /// <summary>What the whole house has bet here; none while nobody knows.</summary>
    public void ShowPot(long? gold)
    {
        if (gold is { } known)
        {
            pot.Show(known);
        }
        else
        {
            pot.Blank();
        }
    }

    /// <param name="isSure">The server has taken all of it.</param>
    public void ShowOwn(long gold, bool isSure)
    {
        own.Active = gold > 0;
        ownGold.Text = FeastControl.Own(gold);
        own.Get<Skin>().Drawing = new OwnBet(isSure);
    }

    // ---- the result

    /// <summary>A die shows it; a second one lets it flash again.</summary>
    public void LightUp()
    {
        (lit.Active, lit.Veil) = (true, 1);
        lit.VeilTo(0, Lights);
        figure.ZoomTo(144f / 122, Lights);
    }

    public void Darken(bool on, double seconds)
    {
        (shade.Active, shade.Veil) = (on, 1);
        shade.VeilTo(0, seconds);
    }

    public void Leap() => figure.LiftTo(new(0, 26), Pops).With(Ease.BackOut).Then(() => figure.LiftTo(default, Pops).With(Ease.QuadIn));

    public void ShowPrize(long gold, Random scatter)
    {
        Node sum = prize.Node;
        string text = "+" + FeastControl.Own(gold);
        if (sum.Active && prize.Text == text)
        {
            return; // those of other faces have followed
        }

        prize.Text = text;
        sum.Active = true;
        (sum.Zoom, sum.Lift) = (0.4f, new(0, -20));
        sum.ZoomTo(1, Pops).With(Ease.BackOut);
        sum.LiftTo(default, Pops).With(Ease.BackOut);
        Scatter(scatter);
    }

    /// <summary>Coins leap out of the middle and come to rest at the edges.</summary>
    private void Scatter(Random scatter)
    {
        const double Leaps = 0.5;
        foreach ((float x, float y, float radius) in coinPlaces)
        {
            Node coin = Ui.Picture("coin", InDisc(125, 100, radius), $"effects/coin-{scatter.Next(1, 4)}");
            coins.Add(coin);
            coin.JumpTo(coin.Position + new Vector2(x - 125, 100 - y), 70, Leaps).With(Ease.Linear);
        }
    }

    /// <summary>Nothing is left of the round before.</summary>
    public void Clear()
    {
        figure.StopTweens();
        (figure.Zoom, figure.Lift) = (1, default);
        coins.DestroyChildren();
        lit.Active = shade.Active = prize.Node.Active = false;
    }

    /// <summary>The plate of an own bet; its line is dashed until the server has taken the bet.</summary>
    private sealed record OwnBet(bool IsSure) : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            SKRect box = new(0, 0, width, height);
            canvas.Round(box, height / 2, Palette.JackpotWell);
            using SKPathEffect? dashes = IsSure ? null : SKPathEffect.CreateDash([8, 6], 0);
            using SKPaint line = new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 2.5f, Color = Palette.Gold2, PathEffect = dashes };
            canvas.DrawRoundRect(box.Inset(1.25f), height / 2, height / 2, line);
        }
    }
}
