using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XiTo;

/// <summary>The Xì Tố table: each player has one closed card, and four that all can see.</summary>
internal sealed partial class XiToController() : BettingTable(new(XiToGame.Info) { CardWidths = [146, 97] })
{
    internal readonly TextTag[] handNames = new TextTag[XiToGame.Info.Seats]; // by seats

    protected override bool HasAnte => true;
    protected override long MaxRaise => MaxLoss - HighestBet;
    protected override (Vector2 Position, float Scale) GetWinPosition(int slot) => (XiToLook.WinPositions[Seating.SeatOfSlot(slot)], 0.7f);
    protected override CardPosition DeckPosition => XiToLook.DeckPosition;
    protected override CardLayout GetOwnHandLayout(bool isWatching) => isWatching ? XiToLook.WatchedCards : XiToLook.OwnCards;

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
        message.ReadShort(); // the deck's place
        int slot = message.ReadByte();
        message.ReadShort(); // the place in the row
        int whole = message.ReadInt();
        HideTagsExceptFolded();
        updatePot(whole < 0 ? null : whole);
        foreach (int card in SeatOf(slot) == null ? [] : cards)
        {
            Queue.Add(() => Deal(slot, card, "card_drop"));
        }
    }

    // The player's own cards have a name from the first on, and a mark on the one that nobody else can see.
    protected override void OnCardsAdded(int slot)
    {
        if (slot != MySlot)
        {
            return;
        }

        CardRow hand = RowOf(slot);
        if (hand.Cards[0].Find("closed mark") == null)
        {
            Node mark = XiToLook.HiddenCardMark().Faded(0);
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
        foreach (TextTag name in handNames)
        {
            name.Hide();
        }
    }
}
