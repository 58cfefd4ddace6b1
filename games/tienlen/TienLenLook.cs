/*
 * Builds the node tree of a Tiến Lên table with four seats and connects it to the controller that
 * runs the game. As the tree is built, AssignTo stores the card piles, revealed hands, effects and
 * buttons in fields of the controller and the play area, so these fields are filled only by a call
 * to MakeNode. The action buttons lead back to the same controller through stateBtnsAction, which
 * gets "pass", "unselect" or "fire".
 */
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.TienLen;

internal static class TienLenLook
{
    public static Node MakeNode() => MakeNode(new TLMNControler(), new PlayArea(), new OwnHand());

    /// <summary>
    /// The caller creates the three objects so that its extra buttons can refer to them before this
    /// call, as the sort button in BoardLook does. Use them for one tree only: a second call with
    /// the same table would overwrite the fields that point to the nodes of the first tree.
    /// </summary>
    public static Node MakeNode(TLMNControler table, PlayArea playArea, OwnHand hand, params Node[] moreButtons) =>
        TableLook.MakeNode(table, new()
        {
            Seats = SeatLayout.FourSeats,
            Cards =
            [
                WinEffect.MakeNode().AssignTo(out table.whiteWinEffect),
                new Node("flash", AroundPointOnCanvas(853, 444, 200), new Picture("effects/glow-disc"))
                    .Hidden()
                    .AssignTo(out playArea.landingGlow),
                new Node("plays", FillParent, playArea.AssignTo(out table.playArea)),
                HandPile.MakeNode(1, 1398, 330).AssignTo(out table.piles[1]),
                HandPile.MakeNode(2, 938, 113).AssignTo(out table.piles[2]),
                HandPile.MakeNode(3, 236, 330).AssignTo(out table.piles[3]),
                new Node("revealed", FillParent, new RevealedHands().AssignTo(out table.revealedHands)),
            ],
            Hand =
            [
                HandPile.MakeNode(0, 240, 742).AssignTo(out table.piles[0]), // replaces the player's own hand while they only watch
                new Node("revealed0", FillParent, new RevealedHands().AssignTo(out table.ownRevealedHand)),
                new Node("hand", FillParent, hand.AssignTo(out table.hand)),
            ],
            Buttons =
            [
                .. moreButtons,
                Ui.Button("pass", OnCanvas(1044, 578, 190, 66), "Bỏ lượt", ButtonColour.Blue,
                    () => table.stateBtnsAction("pass"), fontSize: 27)
                    .With(new VisibleInStates("turn"))
                    .Hidden()
                    .AssignTo(out table.passButton),
                Ui.Button("unselect", OnCanvas(1250, 578, 190, 66), "Bỏ chọn", ButtonColour.Blue,
                    () => table.stateBtnsAction("unselect"), fontSize: 27)
                    .With(new VisibleInStates("turn"))
                    .Hidden()
                    .AssignTo(out table.unselectButton),
                Ui.Button("fire", OnCanvas(1456, 578, 220, 66), "Đánh", clicked: () => table.stateBtnsAction("fire"), fontSize: 27)
                    .With(new VisibleInStates("turn"))
                    .Hidden()
                    .AssignTo(out table.playButton),
            ],
            HelpWindow = TienLenRules.MakeNode(),
        });
}
