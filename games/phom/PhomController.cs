using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>The Phỏm table. It sends the player's actions and shows what the server reports; only the server knows the rules.</summary>
internal sealed partial class PhomController()
    : TableController(new(PhomGame.Info) { CardWidths = [146, 122, 80], IgnoresUntimedTurns = true }), ICardTable
{
    private const int HandCardGroup = 1, MeldsCardGroup = 2, DiscardsCardGroup = 4, HandSize = 9;

    // Assigned by PhomLook. Players are indexed by seat.
    internal readonly PlayerCards[] players = new PlayerCards[PhomGame.Info.Seats];
    internal OwnHand hand = null!;
    internal EatHint eatHint = null!;
    internal FullHandEffect fullHandEffect = null!;
    internal MeldLabels meldLabels = null!;
    internal CardGlow meldGlow = null!;
    internal TextTag ownPointsTag = null!;
    internal Node deck = null!, ownHandArea = null!;
    internal Button eat = null!, take = null!, drawInsteadOfEatingButton = null!, remove = null!;
    internal Button layMeldsButton = null!, laySelectedCardsButton = null!;
    internal Button send = null!, addToOthersMeldsButton = null!, stopAddingToMeldsButton = null!;

    // Discards of other players that the player has taken ("eaten") and whose melds are still in the hand. They are stored separately,
    // because an eaten card can also fit a meld that is already on the table.
    private readonly HashSet<int> eatenCards = [];

    protected override bool HasOwnCards => hand.Cards.Count > 0;

    float ICardTable.ToastTop => 509; // between the discards and the player's own melds

    /// <summary>
    /// Whether the player has laid all melds. The remaining cards can only be added to other players' melds or discarded.
    /// </summary>
    internal bool HasLaidAllMelds => players[0].melds.Count >= 3 && FindMeldsInHand().Length == 0;

    protected override void ListenToGameEvents()
    {
        this.Listen("MOVE", onMove);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("SET_CARDS", onSetCards);
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("GAMEOVER", onGameOver);
        hand.Changed = OnHandChanged;
    }

    private bool IsOwnSlot(int slot) => slot == MySlot && !Seating.IsWatching;

    private PlayerCards? CardsOf(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat ? players[seat] : null;

    // ---- cards on the table

    protected override Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately)
    {
        IReadOnlyList<CardGroup> board = isMatchRunning ? CardGroup.ReadBoard(message) : [];
        return () => LayOutBoard(isMatchRunning ? CardGroup.AddHiddenHands(board, Seating, HandSize) : board, immediately);
    }

    private void LayOutBoard(IReadOnlyList<CardGroup> board, bool immediately)
    {
        deck.Active = isPlaying;
        if (!immediately)
        {
            PlaySound("card_start", SoundChannel.Interface);
        }

        foreach (CardGroup group in board)
        {
            if (CardsOf(group.Slot) is not { } player)
            {
                continue;
            }

            switch (group.Kind)
            {
                case HandCardGroup when IsOwnSlot(group.Slot):
                    hand.Deal(group.Cards ?? [], immediately);
                    break;
                case HandCardGroup when immediately:
                    player.pile.Count = group.Count;
                    break;
                case HandCardGroup:
                    player.pile.Deal(group.Count);
                    break;
                case MeldsCardGroup:
                    player.melds.PlaceCards(group.Cards ?? []);
                    if (IsOwnSlot(group.Slot))
                    {
                        eatenCards.UnionWith(player.melds.Codes.Except(Melds.FindBest(player.melds.Codes).SelectMany(static meld => meld)));
                    }

                    break;
                case DiscardsCardGroup:
                    player.discards.PlaceCards(group.Cards ?? []);
                    break;
            }
        }

        Queue.Add(GroupMeldsInHand);
    }

    protected override void ClearMatch()
    {
        autoDrawRoutine?.Stop();
        countUpSoundRoutine?.Stop();
        resultsRoutine?.Stop();
        hasFullHandWinner = false;
        slotsWithRevealedHand.Clear();
        eatenCards.Clear();
        eatHint.Hide();
        fullHandEffect.Clear();
        hand.Clear();
        hand.CanSelect = hand.CanRearrange = true;
        deck.Active = false;
        ownPointsTag.Hide();
        foreach (PlayerCards player in players)
        {
            player.Clear();
        }

        FadeAllCardsTo(1);
    }

    protected override void OnPlayerLeft(int slot) => CardsOf(slot)!.pile.Count = 0;

    // ---- melds in the player's hand

    private int[][] FindMeldsInHand() => Melds.FindBest([.. hand.Cards.Select(card => card.Code), .. eatenCards], eatenCards);

    private void ShowMelds() => meldLabels.Show(hand, meldGlow, FindMeldsInHand());

    /// <summary>Moves the cards of each meld next to each other. The other cards stay in the player's own order.</summary>
    private void GroupMeldsInHand()
    {
        int[][] melds = FindMeldsInHand();
        if (!hand.IsDragging)
        {
            int[] codes = [.. hand.Cards.Select(card => card.Code)];
            int[] groupedCodes =
            [
                .. codes.SelectMany(card => melds.FirstOrDefault(meld => meld.Contains(card)) ?? [card])
                    .Where(codes.Contains)
                    .Distinct(),
            ];
            if (!groupedCodes.SequenceEqual(codes))
            {
                hand.SetOrder(groupedCodes);
            }
        }

        ShowMelds();
    }
}
