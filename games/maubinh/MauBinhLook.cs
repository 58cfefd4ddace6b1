/*
 * Builds the node tree of the four-seat table. MakeNode creates the label nodes first, because
 * each SeatHand needs its HandTags, then gives the hands and an OwnHand to a MauBinhController and
 * places all of them with the nodes that the controller's own parts supply. Index 0 is the
 * player's own seat in the layout arrays, the tags and the hands, so these must keep the same
 * order.
 */
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

internal static class MauBinhLook
{
    /// <summary>
    /// At scale 1 a hand is 4 × 65 + 76 = 336 wide, so the left edge 1130 puts its centre at 1298,
    /// the centreX given to the tags of seat 1. Move both together.
    /// </summary>
    private static readonly HandLayout[] handLayouts =
        [HandLayout.ForOwnHand(1.5f), new(1130, 376, 50), new(685, 376, 50), new(240, 376, 50)];

    private static readonly (float X, float Y, float Scale)[] heapLayouts =
        [(853, 740, 1.25f), (1254, 400, 0.85f), (853, 430, 1), (452, 400, 0.85f)];

    public static Node MakeNode()
    {
        Node[] tags = [OwnHandTags.MakeNode(), OtherHandTags.MakeNode(1, 1298), OtherHandTags.MakeNode(2, 853), OtherHandTags.MakeNode(3, 408)];
        Node[] hands = [.. tags.Select(static (tagsNode, seat) => MakeHandNode(seat, tagsNode.Get<HandTags>()))];
        OwnHand ownHand = new()
        {
            CanSelect = false,
            DeckPosition = SeatHand.DeckPosition,
            DragOffset = new(18, -54),
        };
        MauBinhController table = new([.. hands.Select(static hand => hand.Get<SeatHand>())], ownHand);
        return TableLook.MakeNode(table, new()
        {
            Seats = SeatLayout.FourSeats,
            ShadeTop = 640,
            WatchingTextPosition = TextPosition.Centre(1400, 836),
            Cards =
            [
                table.Comparison.MakeTableCracks(),
                table.SpecialHandEffect.MakeLight(),
                .. hands[1..],
                .. tags[1..],
            ],
            Hand =
            [
                hands[0],
                .. table.Arranging.MakeNodes(),
                tags[0],
                table.SpecialHandEffect.MakeNode(),
                .. table.Comparison.MakeNodes(),
            ],
            Buttons = table.Arranging.MakeButtons(rearrange: () => table.sortDone(true), send: table.subMidCard),
            HelpWindow = MauBinhRules.MakeNode(),
        });
    }

    /// <summary>
    /// The glow sits on the same node as the hand because SeatHand.HasGlow looks it up there.
    /// </summary>
    private static Node MakeHandNode(int seat, HandTags tags) => new("hand" + seat, FillParent,
        new CardGlow { Picture = CardGlow.GoldPicture },
        new SeatHand { Layout = handLayouts[seat], HeapLayout = heapLayouts[seat], Tags = tags });
}
