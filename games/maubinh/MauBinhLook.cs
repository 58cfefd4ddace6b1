using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

internal static class MauBinhLook
{
    private static readonly HandLayout[] handLayouts =
        [HandLayout.ForOwnHand(1.5f), new(1130, 376, 50), new(685, 376, 50), new(240, 376, 50)];

    private static readonly (float X, float Y, float Scale)[] heapLayouts =
        [(853, 740, 1.25f), (1254, 400, 0.85f), (853, 430, 1), (452, 400, 0.85f)];

    public static Node MakeNode()
    {
        MauBinhController table = new();
        return TableLook.MakeNode(table, new()
        {
            Seats = SeatLayout.FourSeats,
            ShadeTop = 640,
            WatchingTextPosition = TextPosition.Centre(1400, 836),
            Cards =
            [
                table.sweepEffect.MakeTableCracks(),
                WinEffect.MakeNode().AssignTo(out WinEffect winEffect),
                MakeHandNode(1), MakeHandNode(2), MakeHandNode(3),
                HandTags.MakeNode(1, 1298).AssignTo(out table.tags[1]),
                HandTags.MakeNode(2, 853).AssignTo(out table.tags[2]),
                HandTags.MakeNode(3, 408).AssignTo(out table.tags[3]),
            ],
            Hand =
            [
                MakeHandNode(0),
                new Node("hand", FillParent, new OwnHand
                {
                    CanSelect = false,
                    DeckPosition = SeatHand.DeckPosition,
                    DragOffset = new(18, -54), // the lower left corner of a dragged card is 50 units left of the pointer and 150 below it
                }.AssignTo(out table.hand)),
                RowLabel.MakeNode("band2", 534, 590).AssignTo(out table.rowLabels[2]),
                RowLabel.MakeNode("band1", 534, 698).AssignTo(out table.rowLabels[1]),
                RowLabel.MakeNode("band0", 534, 806).AssignTo(out table.rowLabels[0]),
                InvalidHandMark.MakeNode().AssignTo(out table.invalidHandMark),
                HandTags.MakeOwnNode().AssignTo(out table.tags[0]),
                SpecialHandEffect.MakeNode(winEffect).AssignTo(out table.specialHandEffect),
                table.sweepEffect.MakeNode(),
                new Node("round", OnCanvas(718, 540, 270, 63),
                    new Picture("effects/ribbon"),
                    Ui.Text("title", TextPosition.Centre(135, 37, 190).InParent, "", TextStyles.WindowTitle.WithSize(26))
                        .AssignTo(out table.comparisonTitle))
                    .Hidden()
                    .AssignTo(out table.titleRibbon),
            ],
            Buttons =
            [
                Ui.Button("again", OnCanvas(1250, 578, 190, 66), "Xếp lại", ButtonColour.Blue, () => table.sortDone(true), fontSize: 27)
                    .With(new VisibleInStates { Condition = () => table.Step == ArrangeStep.Arranged })
                    .Hidden(),
                Ui.Button("send", OnCanvas(1456, 578, 220, 66), "Gửi bài", clicked: table.subMidCard, fontSize: 27)
                    .With(new VisibleInStates { Condition = () => table.Step is ArrangeStep.Arranging or ArrangeStep.Arranged })
                    .Hidden()
                    .AssignTo(out table.send),
            ],
            HelpWindow = MauBinhRules.MakeNode(),
        });

        Node MakeHandNode(int seat) => new("hand" + seat, FillParent,
            new CardGlow { Picture = CardGlow.GoldPicture },
            new SeatHand { Layout = handLayouts[seat], HeapLayout = heapLayouts[seat] }.AssignTo(out table.hands[seat]));
    }
}
