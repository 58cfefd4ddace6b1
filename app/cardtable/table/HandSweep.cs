using Korval.Engine;

namespace Korval.CardTable;

/// <summary>
/// The room round the own cards. A drag that begins on a card moves it; one that begins here chooses all that it crosses,
/// or puts them back when the first one was chosen: a straight is one stroke, not five taps.
/// </summary>
internal sealed class HandSweep(OwnHand hand) : Component, IHitTarget
{
    private const float LeastWay = 20; // a quick hand crosses whole cards between two frames
    private HandCard? last;
    private bool? chooses;

    protected override bool Takes(PointerStep step) => step == PointerStep.DragBegin;

    protected override void OnPointer(PointerStep step, Pointer pointer)
    {
        if (step == PointerStep.DragBegin)
        {
            (last, chooses) = (null, null);
        }
        else if (step == PointerStep.Drag)
        {
            int steps = 1 + (int)(pointer.Delta.Length() / LeastWay);
            for (int i = steps - 1; i >= 0; i--)
            {
                Cross(hand.CardAt(pointer.Position - pointer.Delta * i / steps));
            }
        }
    }

    private void Cross(HandCard? card)
    {
        if (card != null && card != last && (chooses ??= !card.Chosen) != card.Chosen)
        {
            hand.Toggle(card);
        }

        last = card;
    }
}
