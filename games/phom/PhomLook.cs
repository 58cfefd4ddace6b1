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
        EatHint hint = new();
        FullHand fullHand = new();
        return TableLook.Make(table, new()
        {
            Seats = SeatPlace.Four,
            Cards =
            [
                FeltLight.Make().As(out fullHand.felt),
                fullHand.MakeDrum(),
                Ui.Picture("eat glow", OnDisc(0, 0, 180), "effects/glow-disc").Hidden().As(out hint.glow),
                CardDeck.Playing.Pile("deck", 813, 400, 80).Hidden().As(out table.deck),
                PlayerCards.Make(1, right).As(out table.players[1]),
                PlayerCards.Make(2, top).As(out table.players[2]),
                PlayerCards.Make(3, left).As(out table.players[3]),
            ],
            Hand =
            [
                PlayerCards.Make(0, own).As(out table.players[0]),
                new Node("eat way", All, hint.Out(out table.hint)),
                Ui.Group("own hand", All,
                    CardLight.Make("meld light", CardLight.Jade).As(out table.meldLight),
                    new Node("hand", All, new OwnHand { Places = Rows.From(425, 740, 146, 90), DealtFrom = DeckTop }.Out(out hint.hand).Out(out table.hand)),
                    MeldMarks.Make().As(out table.meldMarks)).As(out table.ownHand),
                new Node("own points", In(0, 0, 100, 48), new Tag { TextSize = 24 }, new Node("title", All, new Label("", Texts.Name))).Hidden().As(out table.ownPoints),
                fullHand.Make().As(out table.fullHand),
            ],
            Buttons =
            [
                First("eat", "Ăn", "eat", "eat").As(out table.eat),
                First("take", "Bốc bài", "take", "take").As(out table.take),
                Second("take instead", "Bốc bài", "take", "eat").As(out table.takeInstead),
                First("remove", "Đánh", "remove", "remove").As(out table.remove),
                First("drop", "Hạ phỏm", "drop", "drop", () => !table.HasLaidAll).As(out table.drop),
                Second("drop2", "Hạ bài đã chọn", "drop2", "drop", () => !table.HasLaidAll).As(out table.drop2),
                Act("send", 884, "Gửi bài", ButtonColour.Blue, "send", "drop", () => !table.HasLaidAll).As(out table.send),
                First("send now", "Gửi bài", "send", "drop", () => table.HasLaidAll).As(out table.sendNow),
                Second("send no more", "Không gửi nữa", "drop", "drop", () => table.HasLaidAll).As(out table.sendNoMore),
            ],
            Help = PhomRules.Make(),
        });

        // Two buttons can stand for one act: it looks different where another one matters more.
        Node First(string name, string text, string act, string state, Func<bool>? when = null) => Act(name, 732, text, ButtonColour.Gold, act, state, when);
        Node Second(string name, string text, string act, string state, Func<bool>? when = null) => Act(name, 808, text, ButtonColour.Blue, act, state, when);

        Node Act(string name, float top, string text, ButtonColour colour, string act, string state, Func<bool>? when = null) =>
            Ui.Button(name, On(1406, top, 270, 60), text, colour, () => table.stateBtnActions(act), size: 25).With(new ShownIn(state) { When = when }).Hidden();
    }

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
