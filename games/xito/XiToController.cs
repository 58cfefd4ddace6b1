using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XiTo;

/// <summary>The Xì Tố table: each player has one face-down card and four face-up cards.</summary>
internal sealed partial class XiToController() : BettingTable(new(XiToGame.Info) { CardWidths = [146, 97] })
{
    internal readonly TextTag[] handNameTags = new TextTag[XiToGame.Info.Seats]; // indexed by seat

    protected override bool HasAnte => true;
    protected override long MaxRaise => MaxLoss - HighestBet;

    protected override (Vector2 Position, float Scale) GetPrizePosition(int slot) =>
        (XiToLook.WonGoldPositions[Seating.SeatOfSlot(slot)], 0.7f);

    protected override CardPosition DeckPosition => XiToLook.DeckPosition;

    protected override CardLayout GetOwnHandLayout(bool isWatching) =>
        isWatching ? XiToLook.BottomHandLayoutForSpectators : XiToLook.OwnHandLayout;

    private TextTag HandNameTagOf(int slot) => handNameTags[Seating.SeatOfSlot(slot)];

    protected override void ListenToGameEvents()
    {
        base.ListenToGameEvents();
        this.Listen("MOVE", onMove);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
    }

    private void onMove(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        message.ReadShort(); // unused: the source of the cards, which is always the deck
        int slot = message.ReadByte();
        message.ReadShort(); // unused: the index of the card in the player's hand
        int potTotal = message.ReadInt();
        HideStatusTagsExceptFolded();
        updatePot(potTotal < 0 ? null : potTotal);
        foreach (int card in SeatOf(slot) == null ? [] : cards)
        {
            Queue.Add(() => DealCard(slot, card, "card_drop"));
        }
    }

    // Updates the name of the local player's hand, and marks the card that the other players cannot see.
    protected override void OnCardsAdded(int slot)
    {
        if (slot != MySlot)
        {
            return;
        }

        CardRow hand = RowOf(slot);
        if (hand.Cards[0].Find("closed mark") == null)
        {
            Node mark = XiToLook.MakeHiddenCardMark().WithAlpha(0);
            hand.Cards[0].Add(mark);
            mark.FadeTo(1, 0.2).With(delay: 0.3);
        }

        string name = getChiByIds(hand.Codes);
        if (handNameTags[0].Text != name)
        {
            handNameTags[0].Show(name, TagColour.Cream);
        }
    }

    protected override void Fold(int slot)
    {
        RowOf(slot).Node.Find("closed mark")?.Destroy();
        HandNameTagOf(slot).Hide();
        base.Fold(slot);
    }

    protected override void ClearMatch()
    {
        base.ClearMatch();
        revealRoutine?.Stop();
        receivedHands.Clear();
        unrevealedHandCount = 0;
        foreach (TextTag tag in handNameTags)
        {
            tag.Hide();
        }
    }
}
