using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>
/// A field on which the player can bet, with a picture of one face of the dice. The picture rises a little while the pointer is over
/// the field, and hops when the face has won.
/// </summary>
internal sealed class BetField : ControlLook
{
    public const double LightUpSeconds = 0.18;
    private const double PopInSeconds = 0.22;

    /// <summary>Where the coins of a prize land, along the edges of the field.</summary>
    private static readonly (float X, float Y, float Radius)[] coinPositions =
        [(8, 98, 20), (30, 134, 14), (228, 62, 17), (244, 104, 21), (206, 142, 13)];

    private Node highlight = null!, facePicture = null!, ownBet = null!, shade = null!, coins = null!;
    private Button button = null!;
    private CountUp pot = null!;
    private Label ownBetLabel = null!, prize = null!;

    public static Node MakeNode(DieFace face, Box box, Action clicked)
    {
        BetField look = new();
        Node field = new(face.PictureName, box,
            new Button { Clicked = clicked, ClickSound = "" }.AssignTo(out look.button),
            new PressableLook { Light = 0.12f, Radius = 20, PressedScale = 0.985f, DisabledAlpha = 1 },
            look,
            Ui.Picture("lit", FillParent, "feast/field-lit", null,
                new Node("clip", InParent(5, 5, 240, 204), new ClipMask(18),
                    new Node("rays", AroundPointInParent(120, 79, 190), new LightRays(SKColors.White))))
                .Hidden().AssignTo(out look.highlight),
            Ui.Picture("figure", AroundPointInParent(125, 102, 61), "feast/" + face.PictureName).AssignTo(out look.facePicture),
            Ui.Text("name", TextPosition.Left(20, 37).InParent, face.Name,
                new TextStyle(22, FontWeight.ExtraBold, SKColors.White).WithOutline(5, face.DarkColour)),
            Ui.Text("pot", TextPosition.Centre(125, 191, 180).InParent, "0", new(22, FontWeight.ExtraBold, SKColors.White))
                .With(new CountUp { FormatAmount = FormatShort }.AssignTo(out look.pot)),
            look.MakeOwnBetNode(),
            Ui.Surface("shade", FillParent, new Surface(SKColor.Parse("#08030C").Fade(0.62f), 20)).Hidden().AssignTo(out look.shade),
            Ui.Group("coins", FillParent).AssignTo(out look.coins),
            Ui.Text("prize", TextPosition.Centre(125, 154, 236).InParent, "",
                new TextStyle(44, FontWeight.ExtraBold, Palette.GoldText).WithOutline(11, face.DarkColour))
                .Hidden().AssignTo(out look.prize));
        look.prize.Node.Rotation = 3;
        return field;
    }

    /// <summary>Formats an amount in short form, such as 5K or 2,500K.</summary>
    private static string FormatShort(long gold) =>
        gold is < 10_000 or >= 1_000_000_000 ? AppUtil.FormatShortMoney(gold) : AppUtil.FormatShortThousands(gold);

    /// <summary>Formats the player's own Gold. It is never rounded: 2,500 must not become 3K.</summary>
    private static string FormatUnrounded(long gold) =>
        gold % 1_000 != 0 || gold >= 1_000_000_000 ? AppUtil.FormatThousands(gold) : FormatShort(gold);

    /// <summary>Creates the display of the player's own bet. A longer number makes it grow to the left.</summary>
    private Node MakeOwnBetNode() => new Node("own")
    {
        Pivot = new(1, 0.5f),
        Box = InParent(240, 12, 0, 38),
    }.With(
        new DrawingView(new OwnBetBackground(IsConfirmed: true)), new StackLayout { AutoSize = true, Gap = 6, Padding = 7 },
        Ui.Picture("chip", InParent(0, 0, 32, 32), "chips/chip-plain"),
        new Node("gold", InParent(0, 0, 0, 0),
            new Label("", new(21, FontWeight.ExtraBold, Palette.Gold2)) { AutoSize = true, MaxWidth = 76 }.AssignTo(out ownBetLabel)))
        .Hidden().AssignTo(out ownBet);

    protected override void OnStateChanged(ControlState state, bool immediately)
    {
        if (state != ControlState.Disabled)
        {
            facePicture.AnimateDrawOffset(new(0, state == ControlState.Hover ? 4 : 0), 0.12);
        }
    }

    // ---- bets

    public bool IsBettingOpen { set => button.Usable = value; }

    /// <summary>Shows the total of all players' bets on this face; null if the total is not known yet.</summary>
    public void ShowPot(long? gold)
    {
        if (gold is { } knownGold)
        {
            pot.Show(knownGold);
        }
        else
        {
            pot.Clear();
        }
    }

    /// <param name="isConfirmed">Whether the server has accepted the whole bet.</param>
    public void ShowOwnBet(long gold, bool isConfirmed)
    {
        ownBet.Active = gold > 0;
        ownBetLabel.Text = FormatUnrounded(gold);
        ownBet.Get<DrawingView>().Drawing = new OwnBetBackground(isConfirmed);
    }

    // ---- result

    /// <summary>Lights up the field. Called once for each die that shows this face.</summary>
    public void LightUp()
    {
        highlight.Active = true;
        highlight.Transparency = 1;
        highlight.AnimateTransparency(0, LightUpSeconds);
        facePicture.ZoomTo(144f / 122, LightUpSeconds);
    }

    public void SetDarkened(bool isDarkened, double seconds)
    {
        shade.Active = isDarkened;
        shade.Transparency = 1;
        shade.AnimateTransparency(0, seconds);
    }

    public void PlayHopAnimation() => facePicture.AnimateDrawOffset(new(0, 26), PopInSeconds).With(Ease.BackOut)
        .Then(() => facePicture.AnimateDrawOffset(default, PopInSeconds).With(Ease.QuadIn));

    public void ShowPrize(long gold, Random random)
    {
        Node prizeNode = prize.Node;
        string text = "+" + FormatUnrounded(gold);
        if (prizeNode.Active && prize.Text == text)
        {
            return; // this prize is already shown: the server has just sent a prize on another face
        }

        prize.Text = text;
        prizeNode.Active = true;
        prizeNode.Zoom = 0.4f;
        prizeNode.DrawOffset = new(0, -20);
        prizeNode.ZoomTo(1, PopInSeconds).With(Ease.BackOut);
        prizeNode.AnimateDrawOffset(default, PopInSeconds).With(Ease.BackOut);
        ScatterCoins(random);
    }

    /// <summary>Lets coins jump from the centre of the field and land along its edges.</summary>
    private void ScatterCoins(Random random)
    {
        const double LeapSeconds = 0.5;
        foreach ((float x, float y, float radius) in coinPositions)
        {
            Node coin = Ui.Picture("coin", AroundPointInParent(125, 100, radius), $"effects/coin-{random.Next(1, 4)}");
            coins.Add(coin);
            coin.JumpTo(coin.Position + new Vector2(x - 125, 100 - y), 70, LeapSeconds).With(Ease.Linear);
        }
    }

    /// <summary>Removes the result of the previous round.</summary>
    public void Clear()
    {
        facePicture.StopTweens();
        facePicture.Zoom = 1;
        facePicture.DrawOffset = default;
        coins.DestroyChildren();
        highlight.Active = shade.Active = prize.Node.Active = false;
    }

    /// <summary>The background of the player's own bet. Its outline is dashed until the server has accepted the bet.</summary>
    private sealed record OwnBetBackground(bool IsConfirmed) : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            SKRect box = new(0, 0, width, height);
            canvas.FillRoundRect(box, height / 2, Palette.JackpotBackground);
            using SKPathEffect? dashes = IsConfirmed ? null : SKPathEffect.CreateDash([8, 6], 0);
            using SKPaint line = new()
            {
                IsAntialias = true,
                Style = SKPaintStyle.Stroke,
                StrokeWidth = 2.5f,
                Color = Palette.Gold2,
                PathEffect = dashes,
            };
            canvas.DrawRoundRect(box.Inset(1.25f), height / 2, height / 2, line);
        }
    }
}
