using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.TienLen;

internal static class TienLenLook
{
    public static Node Make() => Make(new TLMNControler(), new PlayArea(), new OwnHand());

    public static Node Make(TLMNControler table, PlayArea plays, OwnHand hand, params Node[] moreButtons) => TableLook.Make(table, new()
    {
        Seats = SeatPlace.Four,
        Cards =
        [
            FeltLight.Make(),
            new Node("flash", OnDisc(853, 444, 200), new Picture("effects/glow-disc")).Hidden(),
            new Node("plays", All, plays),
            HandPile.Make(1, 1398, 330),
            HandPile.Make(2, 938, 113),
            HandPile.Make(3, 236, 330),
            new Node("revealed", All, new RevealedHands()),
        ],
        Hand =
        [
            HandPile.Make(0, 240, 742), // in place of the own hand while the player only watches
            new Node("revealed0", All, new RevealedHands()),
            new Node("hand", All, hand),
        ],
        Buttons =
        [
            .. moreButtons,
            Ui.Button("pass", On(1044, 578, 190, 66), "Bỏ lượt", ButtonColour.Blue, size: 27).With(new ShownIn("turn")).Hidden(),
            Ui.Button("unselect", On(1250, 578, 190, 66), "Bỏ chọn", ButtonColour.Blue, size: 27).With(new ShownIn("turn")).Hidden(),
            Ui.Button("fire", On(1456, 578, 220, 66), "Đánh", size: 27, shortcut: Key.Enter).With(new ShownIn("turn")).Hidden(),
        ],
        Help = TienLenRules.Make(),
    });
}
