using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>A seat: avatar and plate, and all that can happen to a player there.</summary>
public static class SeatLook
{
    internal static readonly Surface Plate = new(SKColor.Parse("#E60A0E2E"), 16) { Line = SKColor.Parse("#8C7F93E0"), Shadow = (4, 4, 0.45f) };
    internal static readonly Surface PlateOnTurn = Plate with { Line = Palette.Gold2 }, PlateAllIn = Plate with { Line = Palette.Red1 };

    /// <summary>What flies round a winner.</summary>
    public static readonly string[] Confetti =
    [
        "effects/confetti-curl-gold", "effects/confetti-curl-red", "effects/confetti-square-blue", "effects/confetti-star-pink",
        "effects/confetti-strip-jade", "effects/confetti-strip-violet", "effects/confetti-triangle-gold",
    ];

    private static readonly TextStyle nameText = new(19, Weight.Bold, Palette.Cream), talk = new(20, Weight.SemiBold, Palette.Outline);

    private static readonly SKColor shadow = Palette.Ink.Fade(0.62f);
    internal static readonly TextStyle NoMoney = Texts.SeatMoney.In("#FF9C86");

    /// <summary>How far the plate reaches behind the avatar.</summary>
    private const float PlateRise = 4;

    public static Node Make(int seat, SeatPlace place)
    {
        float r = place.Radius, w = place.PlateWidth, h = place.PlateHeight, tight = 62 - h;
        Node word = Word(place).As(out Tag tag);
        Seat player = new() { Place = place, Word = tag };
        return new Node("seat" + seat, OnDisc(place.X, place.Y, r), player,
            new Node("rays", InDisc(r, r, place.Rays), Rays.Bright(), Ui.Picture("halo", InDisc(place.Rays, place.Rays, 0.85f * place.Rays), "effects/glow-disc").Faded(0.6f)).Hidden().As(out player.rays),
            new Node("confetti", InDisc(r, r, r), new Sparks { Pictures = Confetti, Size = 30, Speed = 760, Drag = 4, Gravity = 160 }.Out(out player.confetti)), // from behind: no scrap hides name, word or sum
            Ui.Surface("plate", In(r - w / 2, 2 * r - PlateRise, w, h), Plate,
                Ui.Text("name", TextPlace.Mid(w / 2, 27 - tight / 2, w - 24).Inside, "", nameText).As(out player.name),
                new Node("money", In(0, 30 - 0.7f * tight, w, 28), new Row { Gap = 5, Align = 0.5f },
                    Ui.Coin(In(0, 0, 22, 22)),
                    new Node("amount", In(0, 0, 0, 0), new Label("", Texts.SeatMoney) { Fit = true, Maximum = w - 44 }.Out(out player.amount), new CountUp().Out(out player.money)))).As(out player.plate),
            Ui.Surface("glow", InDisc(r, r, r + 14), new Surface(SKColors.Transparent, 999) { Glow = (Palette.Gold2.Fade(0.42f), 9) }).Faded(0).As(out player.glow),
            new Node("ring", InDisc(r, r, r + 12.5f), new Ring { DotRadius = 7 }.Out(out player.ring)).Faded(0),
            new Node("avatar", InDisc(r, r, r), new Button { Sound = "", IsLastStop = true }.Out(out player.avatar), new PressLook { PressedScale = 0.95f, Radius = r }, new SeatLight(),
                new Node("face", InDisc(r, r, 1.045f * r), new Picture("avatars/empty-seat", round: true).Out(out player.face)),
                new Node("frame", InDisc(r, r, 1.045f * r), new Picture("avatars/frame-seat").Out(out player.frame)).Hidden(),
                new Node("light", InDisc(r, r, r), new Skin(new Surface(SKColors.White.Fade(0.08f), 999))).Faded(0)),
            new Node("shadow", All,
                new Node("over plate", In(r - w / 2, 2 * r + 1, w, h - PlateRise - 1), new Skin(new Surface(shadow, 16))),
                new Node("over avatar", InDisc(r, r, 1.045f * r), new Skin(new Surface(shadow, 999)))).Faded(0).As(out player.shadow),
            Ui.Text("change", TextPlace.Mid(r, r + 0.36f * place.ChangeText, place.ChangeWidth).Inside, "", Change(place, 1)).Hidden().As(out player.change),
            word,
            new Node("emoticon", InDisc(r, r, place.Emoticon / 2), new Picture().Out(out player.emoticon)).Hidden(),
            Ui.Picture("owner", InDisc(0.26f * r, 0.26f * r, 20), "badges/owner").Hidden().As(out player.owner),
            new Node("bubble", In(0, 0, 46, 46), new Skin(), new ChatBubble { Place = place, Word = tag }.Out(out player.bubble),
                new Node("text", All, new Label("", talk) { Tags = false })).Hidden());
    }

    /// <summary>Money that a match has brought or cost, whole however long it is.</summary>
    public static TextStyle Change(SeatPlace place, long amount)
    {
        const float Narrowest = 0.37f; // letters, as a share of their height
        float room = place.ChangeWidth / (Narrowest * place.ChangeText), letters = AppUtil.FormatThousands(amount).Length + 1;
        TextStyle text = new(place.ChangeText * Math.Min(1, room / letters), Weight.ExtraBold, SKColors.White);
        return amount switch
        {
            > 0 => text.In("#FFFFFF #FFC63D").Outlined(8, Palette.Brown),
            < 0 => text.In("#FFFFFF #FF7A5C").Outlined(8, Palette.Red4),
            _ => text.In("#FFFFFF #B9C4F2").Outlined(8, "#0A0E2E"),
        };
    }

    // "NHẤT", "CÓNG", "XONG": over the avatar, or beside it where there is no room above.
    private static Node Word(SeatPlace place)
    {
        float r = place.Radius, high = place.TagHeight;
        Node word = place.WordsBeside
            ? new("word") { Pivot = new(1, 0.5f), Box = In(-31 - 100, r - high / 2, 100, high) }
            : new("word") { Box = In(r - 50, r - place.TagRise - high / 2, 100, high) };
        return word.With(new Tag { TextSize = place.TagText }, new Node("title", All, new Label("", Texts.Name))).Hidden();
    }
}

/// <summary>An avatar that can be pressed is a little lighter under the mouse.</summary>
internal sealed class SeatLight : ControlLook
{
    protected override void OnState(ControlState state, bool atOnce)
    {
        if (Node.Find("light") is { IsLive: true } light)
        {
            light.FadeTo(state is ControlState.Hover or ControlState.Pressed ? 1 : 0, 0.1);
        }
    }
}
