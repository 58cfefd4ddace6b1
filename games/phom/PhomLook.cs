using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

internal static class PhomLook
{
    /// <summary>Dealt and drawn cards leave from here.</summary>
    public static readonly CardPlace DeckTop = CardPlace.At(809, 394, 80);

    private static readonly PlayerPlaces own = new((240, 742), OwnMelds, Rows.From(1183, 580, 103, -65), Rows.From(425, 760, 110, 65)) { FromRight = true };
    private static readonly PlayerPlaces right = new((1396, 312), Column(1300, 376, 65), Rows.From(1206, 398, 80, -65), Open(1392)) { FromRight = true };
    private static readonly PlayerPlaces top = new((918, 100), Row(618, 266, 80, 65, 580), Rows.From(1010, 146, 80, 65), Rows.From(705, 412, 62, 30));
    private static readonly PlayerPlaces left = new((232, 312), Column(326, 376, 65), Rows.From(420, 398, 80, 65), Open(234));

    public static Node Make()
    {
        PhomController table = new();
        return TableLook.Make(table, new()
        {
            Seats = SeatPlace.Four,
            Cards =
            [
                FeltLight.Make(),
                FullHand.MakeDrum(),
                Ui.Picture("eat glow", OnDisc(0, 0, 180), "effects/glow-disc").Hidden(),
                CardDeck.Playing.Pile("deck", 813, 400, 80).Hidden(),
                PlayerCards.Make(1, right),
                PlayerCards.Make(2, top),
                PlayerCards.Make(3, left),
            ],
            Hand =
            [
                PlayerCards.Make(0, own),
                new Node("eat way", All, new EatHint()),
                Ui.Group("own hand", All,
                    CardLight.Make("meld light", CardLight.Jade),
                    new Node("hand", All, new OwnHand { Places = Rows.From(425, 740, 146, 90), DealtFrom = DeckTop }),
                    MeldMarks.Make()),
                new Node("own points", In(0, 0, 100, 48), new Tag { TextSize = 24 }, new Node("title", All, new Label("", Texts.Name))).Hidden(),
                FullHand.Make(),
            ],
            Buttons =
            [
                First("eat", "Ăn", "eat"),
                First("take", "Bốc bài", "take"),
                Second("take instead", "Bốc bài", "eat"),
                First("remove", "Đánh", "remove"),
                First("drop", "Hạ phỏm", "drop", () => !table.HasLaidAll),
                Second("drop2", "Hạ bài chọn", "drop", () => !table.HasLaidAll),
                Act("send", 884, "Gửi bài", ButtonColour.Blue, "drop", () => !table.HasLaidAll),
                First("send now", "Gửi bài", "drop", () => table.HasLaidAll),
                Second("send no more", "Không gửi nữa", "drop", () => table.HasLaidAll),
            ],
            Help = PhomRules.Make(),
        });
    }

    private static Node First(string name, string text, string state, Func<bool>? when = null) => Act(name, 732, text, ButtonColour.Gold, state, when, Key.Enter);
    private static Node Second(string name, string text, string state, Func<bool>? when = null) => Act(name, 808, text, ButtonColour.Blue, state, when);

    private static Node Act(string name, float top, string text, ButtonColour colour, string state, Func<bool>? when = null, Key? shortcut = null) =>
        Ui.Button(name, On(1406, top, 270, 60), text, colour, size: 25, shortcut: shortcut).With(new ShownIn(state) { When = when }).Hidden();

    // ---- rows that get closer when they grow long

    private static CardPlace OwnMelds(int index, int count)
    {
        const float Eaten = 90, Laid = 65; // fewer than three cards wait for their melds
        return Row(420, 566, 122, count < 3 ? Eaten : Laid, 550)(index, count);
    }

    private static CardPlaces Row(float left, float top, float width, float step, float room) => (index, count) =>
        CardPlace.At(left + index * Math.Min(step, (room - width) / Math.Max(1, count - 1)), top, width);

    // The first card at the top, so that it reads downwards.
    private static CardPlaces Column(float left, float middle, float step) => (index, count) =>
    {
        const float Room = 420;
        float apart = Math.Min(step, Room / Math.Max(1, count - 1));
        return CardPlace.At(left, middle + (count / 2 - (count - 1 - index)) * apart, 80);
    };

    private static CardPlaces Open(float left) => (index, count) =>
    {
        const float Middle = 356, Step = 42, Height = 112;
        return CardPlace.At(left, Middle - ((count - 1) * Step + Height) / 2 + index * Step, 80);
    };
}
