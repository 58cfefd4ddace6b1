/*
 * Makes the second table design by passing its own controller, play area and hand to TienLenLook,
 * then adding a sort button and an invite panel with the button that opens it.
 */
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.TienLen.Board;

internal static class BoardLook
{
    public static Node MakeNode()
    {
        BoardManager table = new();
        OwnHand hand = new() { InsertsDraggedCard = true };
        // The sort button needs the table and the hand, so both exist before this call. Its
        // condition hides it for hands of fewer than two cards.
        return TienLenLook.MakeNode(table, new UntidyPlayArea(), hand,
            Ui.Button("sort", OnCanvas(1528, 804, 164, 66), "Xếp bài", ButtonColour.Blue, table.sortCard, fontSize: 27)
                .With(new VisibleInStates { Condition = () => hand.Cards.Count > 1 })
                .Hidden()
                .AssignTo(out table.sortButton))
            .With(
                InvitePanel.MakeNode(out Popup invites),
                Ui.RoundButton("invite", AroundPointOnCanvas(1442, 46, 30), "user", clicked: invites.Open));
    }
}
