/*
 * Builds the node tree of one seat together with the Seat component that controls it. MakeNode
 * creates the Seat first, and the helpers then store the nodes and components they make in its
 * fields, so later code changes the seat through these fields without searching the tree.
 * Positions inside the tree derive from the avatar's radius r, with the avatar's centre at (r, r).
 * Most parts start hidden or transparent, and only the sign for a free seat is visible on the
 * avatar. GetGoldChangeStyle can also be called later, whenever an amount is to be shown.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>Builds a seat: the avatar, the name plate and everything else that can appear there.</summary>
public static class SeatLook
{
    /// <summary>
    /// The colour has its alpha first: E6 is 230 of 255, so the plate is about 90% opaque and the
    /// table shows through slightly.
    /// </summary>
    internal static readonly Surface NamePlate = new(SKColor.Parse("#E60A0E2E"), 16)
    {
        Line = SKColor.Parse("#8C7F93E0"),
        Shadow = (4, 4, 0.45f),
    };
    /// <summary>
    /// Static fields are initialised in the order of the text, so this copy and the next must stay
    /// below NamePlate. They differ from it only in the line, and take over any change to its fill
    /// or shadow.
    /// </summary>
    internal static readonly Surface NamePlateDuringTurn = NamePlate with { Line = Palette.Gold2 };
    internal static readonly Surface NamePlateAllIn = NamePlate with { Line = Palette.Red1 };

    /// <summary>The pictures of the confetti around a winner.</summary>
    public static readonly string[] ConfettiPictures =
    [
        "effects/confetti-curl-gold", "effects/confetti-curl-red", "effects/confetti-square-blue", "effects/confetti-star-pink",
        "effects/confetti-strip-jade", "effects/confetti-strip-violet", "effects/confetti-triangle-gold",
    ];

    private static readonly TextStyle nameText = new(19, FontWeight.Bold, Palette.Cream);
    /// <summary>
    /// The label in the bubble uses this style with markup switched off, so that chat text appears
    /// literally.
    /// </summary>
    private static readonly TextStyle chatStyle = new(20, FontWeight.SemiBold, Palette.Outline);

    private static readonly SKColor shadowColour = Palette.Ink.Fade(0.62f);
    /// <summary>
    /// Only the fill differs from the normal money text, so switching between the two does not
    /// change the size of the amount.
    /// </summary>
    internal static readonly TextStyle NoMoneyStyle = TextStyles.SeatMoney.WithFill("#FF9C86");

    /// <summary>How far the name plate extends behind the avatar.</summary>
    private const float NamePlateOverlap = 4;

    /// <summary>
    /// The index only gives the node its name; position and sizes come from the layout.
    /// </summary>
    public static Node MakeNode(int index, SeatLayout layout)
    {
        float r = layout.Radius, raysRadius = layout.RaysRadius;
        // The tag is made before the seat because both Seat and ChatBubble need it, but it joins
        // the tree only after the shade.
        Node statusTag = MakeStatusTag(layout).AssignTo(out TextTag tag);
        Seat seat = new() { Layout = layout, StatusTag = tag };
        // Later children are drawn over earlier ones, so their order matters: the shade covers the
        // plate and avatar, while the Gold change, tag, emoticon, badge and bubble stay bright
        // above it. The glow, ring and shade are transparent instead of hidden, so raising their
        // alpha is enough to show them. The Gold change gets its style for the amount 1 only while
        // its text is empty.
        return new Node("seat" + index, AroundPointOnCanvas(layout.X, layout.Y, r), seat,
            new Node("rays", AroundPointInParent(r, r, raysRadius),
                LightRays.CreateGolden(),
                Ui.Picture("halo", AroundPointInParent(raysRadius, raysRadius, 0.85f * raysRadius), "effects/glow-disc").WithAlpha(0.6f))
                .Hidden().AssignTo(out seat.rays),

            // The confetti is behind the name plate, so that it covers neither the name nor the amounts.
            new Node("confetti", AroundPointInParent(r, r, r),
                new ParticleEffect { PictureNames = ConfettiPictures, Size = 30, StartSpeed = 760, AirResistance = 4, Gravity = 160 })
                .AssignTo(out seat.confetti),
            MakeNamePlate(seat),
            Ui.Surface("glow", AroundPointInParent(r, r, r + 14),
                new Surface(SKColors.Transparent, 999) { Glow = (Palette.Gold2.Fade(0.42f), 9) })
                .WithAlpha(0).AssignTo(out seat.glow),
            new Node("ring", AroundPointInParent(r, r, r + 12.5f), new ProgressRing { DotRadius = 7 }.AssignTo(out seat.ring))
                .WithAlpha(0),
            MakeAvatar(seat),
            MakeShade(layout).AssignTo(out seat.shade),
            Ui.Text("change", TextPosition.Centre(r, r + 0.36f * layout.GoldChangeTextSize, layout.GoldChangeWidth).InParent, "",
                GetGoldChangeStyle(layout, 1))
                .Hidden().AssignTo(out seat.goldChange),
            statusTag,
            new Node("emoticon", AroundPointInParent(r, r, layout.EmoticonSize / 2), new Picture().AssignTo(out seat.emoticon)).Hidden(),
            Ui.Picture("owner", AroundPointInParent(0.26f * r, 0.26f * r, 20), "badges/owner").Hidden().AssignTo(out seat.ownerBadge),
            new Node("bubble", InParent(0, 0, 46, 46),
                new DrawingView(),
                new ChatBubble { Layout = layout, StatusTag = tag }.AssignTo(out seat.chatBubble),
                new Node("text", FillParent, new Label("", chatStyle) { UsesMarkup = false }))
                .Hidden());
    }

    private static Node MakeNamePlate(Seat seat)
    {
        const float NormalHeight = 62; // the height for which the positions of the texts are given
        SeatLayout layout = seat.Layout;
        float width = layout.NamePlateWidth;
        // A lower plate moves both texts up, the money faster than the name. With a height of 52
        // the reduction is 10, so the centre of the name moves from 27 to 22 and the top of the
        // money row from 30 to 23.
        float heightReduction = NormalHeight - layout.NamePlateHeight;
        Box box = InParent(layout.Radius - width / 2, 2 * layout.Radius - NamePlateOverlap, width, layout.NamePlateHeight);
        // The amount may be at most width - 44 wide. On a plate of 156 that is 112, and with the
        // coin (22) and the gap (5) the row takes up to 139, so it stays within the plate.
        return Ui.Surface("plate", box, NamePlate,
            Ui.Text("name", TextPosition.Centre(width / 2, 27 - heightReduction / 2, width - 24).InParent, "", nameText)
                .AssignTo(out seat.name),
            new Node("money", InParent(0, 30 - 0.7f * heightReduction, width, 28), new StackLayout { Gap = 5, Align = 0.5f },
                Ui.Coin(InParent(0, 0, 22, 22)),
                new Node("amount", InParent(0, 0, 0, 0),
                    new Label("", TextStyles.SeatMoney) { AutoSize = true, MaxWidth = width - 44 },
                    new CountUp(),
                    new SeatGold().AssignTo(out seat.seatGold))))
            .Hidden().AssignTo(out seat.namePlate);
    }

    private static Node MakeAvatar(Seat seat)
    {
        float r = seat.Layout.Radius;
        // The free sign, face and frame share one box, so an arriving player's picture takes
        // exactly the place of the sign. AvatarHoverEffect finds the light by its node name, so
        // renaming that node would silently end the effect.
        return new("avatar", AroundPointInParent(r, r, r),
            new Button { ClickSound = "", IsLastTabStop = true }.AssignTo(out seat.avatar),
            new PressableLook { PressedScale = 0.95f, Radius = r },
            new AvatarHoverEffect(),
            new Node("free", GetPictureBox(r), new Picture("avatars/empty-seat")).AssignTo(out seat.freeSign),
            new Node("face", GetPictureBox(r), new Picture("", isRound: true).AssignTo(out seat.avatarPicture)).Hidden(),
            new Node("frame", GetPictureBox(r), new Picture("avatars/frame-seat").AssignTo(out seat.avatarFrame)).Hidden(),
            new Node("light", AroundPointInParent(r, r, r), new DrawingView(new Surface(SKColors.White.Fade(0.08f), 999)))
                .WithAlpha(0));
    }

    // The shade darkens the avatar and the part of the name plate that the avatar does not cover.
    private static Node MakeShade(SeatLayout layout)
    {
        float r = layout.Radius, width = layout.NamePlateWidth;
        // Starts 1 below the avatar's circle and ends with the plate: 2r + 1 + height - 5 equals
        // the plate's lower edge, 2r - 4 + height.
        Box plateBox = InParent(r - width / 2, 2 * r + 1, width, layout.NamePlateHeight - NamePlateOverlap - 1);
        return new Node("shadow", FillParent,
            new Node("over plate", plateBox, new DrawingView(new Surface(shadowColour, 16))),
            new Node("over avatar", GetPictureBox(r), new DrawingView(new Surface(shadowColour, 999))))
            .WithAlpha(0);
    }

    /// <summary>
    /// The pictures are 4.5% larger than the avatar's circle, for example 54.34 for a radius of 52.
    /// The shade uses the same box, so no bright edge remains around them.
    /// </summary>
    private static Box GetPictureBox(float avatarRadius) => AroundPointInParent(avatarRadius, avatarRadius, 1.045f * avatarRadius);

    /// <summary>Returns the style for the Gold won or lost. The text becomes smaller if the amount has many digits.</summary>
    public static TextStyle GetGoldChangeStyle(SeatLayout layout, long amount)
    {
        const float CharacterWidthFraction = 0.37f; // as a fraction of the text size
        float maxCharacters = layout.GoldChangeWidth / (CharacterWidthFraction * layout.GoldChangeTextSize);
        // Allows for one character more than the formatted number has.
        float characters = AppUtil.FormatThousands(amount).Length + 1;
        // Shrinks the text only when needed. With a width of 148 and a size of 40, 10 characters
        // fit; 12 characters give 40 * 10 / 12, about 33.3. Short amounts keep the full size
        // because the factor is at most 1.
        TextStyle text = new(layout.GoldChangeTextSize * Math.Min(1, maxCharacters / characters), FontWeight.ExtraBold, SKColors.White);
        return amount switch
        {
            > 0 => text.WithFill("#FFFFFF #FFC63D").WithOutline(8, Palette.Brown),
            < 0 => text.WithFill("#FFFFFF #FF7A5C").WithOutline(8, Palette.Red4),
            _ => text.WithFill("#FFFFFF #B9C4F2").WithOutline(8, "#0A0E2E"),
        };
    }

    // The tag shows short texts, such as "NHẤT" for the winner. It is above the avatar, or beside it if there is no room above.
    private static Node MakeStatusTag(SeatLayout layout)
    {
        float r = layout.Radius, height = layout.TagHeight;
        // At the side, the tag's right edge is the pivot and lies SideGap to the left of the seat.
        // Otherwise the tag is centred over the avatar, TagOffsetY above its middle.
        Node statusTag = layout.HasTagAtSide
            ? new("word") { Pivot = new(1, 0.5f), Box = InParent(-SeatLayout.SideGap - 100, r - height / 2, 100, height) }
            : new("word") { Box = InParent(r - 50, r - layout.TagOffsetY - height / 2, 100, height) };
        return statusTag.With(
            new TextTag { TextSize = layout.TagTextSize },
            new Node("title", FillParent, new Label("", TextStyles.Name))).Hidden();
    }
}

/// <summary>Makes an avatar a little lighter under the pointer.</summary>
internal sealed class AvatarHoverEffect : ControlLook
{
    protected override void OnStateChanged(ControlState state, bool immediately)
    {
        // Does nothing if the light is missing or not in the scene.
        if (Node.Find("light") is { IsInScene: true } light)
        {
            // Pressing keeps the light on, so it does not flicker during a click.
            light.FadeTo(state is ControlState.Hover or ControlState.Pressed ? 1 : 0, 0.1);
        }
    }
}
