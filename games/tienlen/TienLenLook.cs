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
            FeltLight.Make().As(out table.felt),
            new Node("flash", OnDisc(853, 444, 200), new Picture("effects/glow-disc")).Hidden().As(out plays.flash),
            new Node("plays", All, plays.Out(out table.plays)),
            HandPile.Make(1, 1398, 330).As(out table.piles[1]),
            HandPile.Make(2, 938, 113).As(out table.piles[2]),
            HandPile.Make(3, 236, 330).As(out table.piles[3]),
            new Node("revealed", All, new RevealedHands().Out(out table.revealed)),
        ],
        Hand =
        [
            HandPile.Make(0, 240, 742).As(out table.piles[0]), // in place of the own hand while the player only watches
            new Node("revealed0", All, new RevealedHands().Out(out table.ownRevealed)),
            new Node("hand", All, hand.Out(out table.hand)),
        ],
        Buttons =
        [
            .. moreButtons,
            Ui.Button("pass", On(1044, 578, 190, 66), "Bỏ lượt", ButtonColour.Blue, () => table.stateBtnsAction("pass"), size: 27).With(new ShownIn("turn")).Hidden().As(out table.pass),
            Ui.Button("unselect", On(1250, 578, 190, 66), "Bỏ chọn", ButtonColour.Blue, () => table.stateBtnsAction("unselect"), size: 27).With(new ShownIn("turn")).Hidden().As(out table.unselect),
            Ui.Button("fire", On(1456, 578, 220, 66), "Đánh", clicked: () => table.stateBtnsAction("fire"), size: 27).With(new ShownIn("turn")).Hidden().As(out table.fire),
        ],
        Help = TienLenRules.Make(),
    });
}
