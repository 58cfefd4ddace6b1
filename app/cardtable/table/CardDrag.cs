using System.Numerics;

namespace Korval.CardTable;

/// <summary>A card that the player is dragging, and the card with which it would be swapped.</summary>
internal sealed class CardDrag(HandCard card, Pointer pointer)
{
    private Vector2 dragOffset = card.Node.Position - pointer.Position; // from the pointer to the centre of the card

    public HandCard Card => card;
    public Vector2 PointerPosition => pointer.Position;
    public bool IsPointerDown => pointer.IsDown;

    /// <summary>The card that changes places with the dragged card when it is dropped. It is highlighted.</summary>
    public HandCard? SwapTarget { get; private set; }

    /// <summary>Lifts the card out of the hand.</summary>
    /// <param name="finalOffset">The offset from the pointer to which the card moves.</param>
    /// <param name="scale">The scale of the card in the hand. A dragged card is a little larger.</param>
    public void Begin(Vector2 finalOffset, float scale)
    {
        card.IsDragged = true;
        card.Node.StopTweens("position");
        card.Node.BringToFront();
        card.Node.Animate("grip", 0, 1, 0.12, t => dragOffset = Vector2.Lerp(dragOffset, finalOffset, t));
        card.Node.ScaleTo(scale * 1.06f, 0.12);
    }

    /// <summary>Moves the card to the pointer. It tilts against the direction of its movement.</summary>
    public void FollowPointer(double seconds)
    {
        Vector2 target = pointer.Position + dragOffset;
        float speedX = (target.X - card.Node.X) / (float)Math.Max(seconds, 0.001);
        float tilt = Math.Clamp(speedX * -0.0058f, -9, 9);
        card.Node.Rotation += (tilt - card.Node.Rotation) * Math.Min(1, (float)seconds * 14);
        card.Node.Position = target;
    }

    public void SetSwapTarget(HandCard? target)
    {
        if (target != SwapTarget)
        {
            if (SwapTarget is { IsInScene: true })
            {
                SwapTarget.IsHighlighted = false;
            }

            SwapTarget = target;
            target?.IsHighlighted = true;
        }
    }

    public void End()
    {
        SetSwapTarget(null);
        card.IsDragged = false;
    }
}
