using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

internal static class MauBinhLook
{
    private static readonly HandPlace[] places = [HandPlace.Own(1.5f), new(1130, 376, 50), new(685, 376, 50), new(240, 376, 50)];
    private static readonly (float X, float Y, float Scale)[] heaps = [(853, 740, 1.25f), (1254, 400, 0.85f), (853, 430, 1), (452, 400, 0.85f)];

    public static Node Make()
    {
        MauBinhController table = new();
        return TableLook.Make(table, new()
        {
            Seats = SeatPlace.Four,
            ShadeTop = 640,
            Watching = TextPlace.Mid(1400, 836),
            Cards =
            [
                table.collapse.MakeGround(),
                FeltLight.Make().As(out FeltLight felt),
                Hand(1), Hand(2), Hand(3),
                HandTags.Make(1, 1298).As(out table.tags[1]),
                HandTags.Make(2, 853).As(out table.tags[2]),
                HandTags.Make(3, 408).As(out table.tags[3]),
            ],
            Hand =
            [
                Hand(0),
                new Node("hand", All, new OwnHand
                {
                    CanChoose = false,
                    DealtFrom = SeatHand.DealtFrom,
                    Grip = new(18, -54), // its lower left corner is 50 left of the finger and 150 below it
                }.Out(out table.hand)),
                RowName.Make("band2", 534, 590).As(out table.names[2]),
                RowName.Make("band1", 534, 698).As(out table.names[1]),
                RowName.Make("band0", 534, 806).As(out table.names[0]),
                FoulMark.Make().As(out table.foul),
                HandTags.MakeOwn().As(out table.tags[0]),
                SpecialHand.Make(felt).As(out table.special),
                table.collapse.Make(),
                new Node("round", On(718, 540, 270, 63), new Picture("effects/ribbon"),
                    Ui.Text("title", TextPlace.Mid(135, 37, 190).Inside, "", Texts.WindowTitle.Sized(26)).As(out table.roundName)).Hidden().As(out table.round),
            ],
            Buttons =
            [
                Ui.Button("again", On(1250, 578, 190, 66), "Xếp lại", ButtonColour.Blue, () => table.sortDone(true), size: 27).With(new ShownIn { When = () => table.Step == ArrangeStep.Arranged }).Hidden(),
                Ui.Button("send", On(1456, 578, 220, 66), "Gửi bài", clicked: table.subMidCard, size: 27).With(new ShownIn { When = () => table.Step is ArrangeStep.Arranging or ArrangeStep.Arranged }).Hidden().As(out table.send),
            ],
            Help = MauBinhRules.Make(),
        });

        Node Hand(int seat) => new("hand" + seat, All, new CardLight { Picture = CardLight.Gold }, new SeatHand { Place = places[seat], Heap = heaps[seat] }.Out(out table.hands[seat]));
    }
}
