using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XiTo;

/// <summary>The Xì Tố table: each player has one face-down card and four face-up cards.</summary>
internal sealed partial class XiToController() : BettingTable(new(XiToGame.Info) { CardWidths = [146, 97] })
{
    internal readonly TextTag[] handNames = new TextTag[XiToGame.Info.Seats]; // indexed by seat

    protected override bool HasAnte => true;
    protected override long MaxRaise => MaxLoss - HighestBet;
    protected override (Vector2 Position, float Scale) GetWinPosition(int slot) => (XiToLook.WinPositions[Seating.SeatOfSlot(slot)], 0.7f);
    protected override CardPosition DeckPosition => XiToLook.DeckPosition;
    protected override CardLayout GetOwnHandLayout(bool isWatching) => isWatching ? XiToLook.WatchedHandLayout : XiToLook.OwnHandLayout;

    private TextTag HandNameOf(int slot) => handNames[Seating.SeatOfSlot(slot)];

    protected override void ListenToGameEvents()
    {
        base.ListenToGameEvents();
        this.Listen("MOVE", onMove);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
    }

    private void onMove(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        message.ReadShort(); // where the cards come from: always the deck
        int slot = message.ReadByte();
        message.ReadShort(); // position in the player's row
        int potTotal = message.ReadInt();
        HideTagsExceptFolded();
        updatePot(potTotal < 0 ? null : potTotal);
        foreach (int card in SeatOf(slot) == null ? [] : cards)
        {
            Queue.Add(() => Deal(slot, card, "card_drop"));
        }
    }

    // Names the player's hand from the first card on, and marks the card that only they can see.
    protected override void OnCardsAdded(int slot)
    {
        if (slot != MySlot)
        {
            return;
        }

        CardRow hand = RowOf(slot);
        if (hand.Cards[0].Find("closed mark") == null)
        {
            Node mark = XiToLook.MakeHiddenCardMark().Faded(0);
            hand.Cards[0].Add(mark);
            mark.FadeTo(1, 0.2).With(delay: 0.3);
        }

        string name = getChiByIds(hand.Codes);
        if (handNames[0].Text != name)
        {
            handNames[0].Show(name, TagColour.Cream);
        }
    }

    protected override void Fold(int slot)
    {
        RowOf(slot).Node.Find("closed mark")?.Destroy();
        HandNameOf(slot).Hide();
        base.Fold(slot);
    }

    protected override void ClearMatch()
    {
        base.ClearMatch();
        revealRoutine?.Stop();
        receivedHands.Clear();
        unrevealedHandCount = 0;
        foreach (TextTag tag in handNames)
        {
            tag.Hide();
        }
    }
}
