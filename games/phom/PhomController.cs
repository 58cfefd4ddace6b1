using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>The Phỏm table. The server decides everything: this one shows it, and sends what the player wants.</summary>
internal sealed partial class PhomController() : TableController(new(PhomGame.Info) { CardWidths = [146, 122, 80], TurnsNeedTime = true }), ICardTable
{
    private const int InHand = 1, InMelds = 2, InDiscards = 4, WholeHand = 9;

    // Its parts, filled in by the look: players by seats.
    internal readonly PlayerCards[] players = new PlayerCards[PhomGame.Info.Seats];
    internal OwnHand hand = null!;
    internal EatHint hint = null!;
    internal FullHand fullHand = null!;
    internal MeldMarks meldMarks = null!;
    internal CardLight meldLight = null!;
    internal Tag ownPoints = null!;
    internal Node deck = null!, ownHand = null!;
    internal Button eat = null!, take = null!, takeInstead = null!, remove = null!, drop = null!, drop2 = null!, send = null!, sendNow = null!, sendNoMore = null!;

    // The own ones that lie open and wait for their melds. Others that lie there can fit them too: so it has to be remembered.
    private readonly HashSet<int> eaten = [];

    protected override bool HoldsCards => hand.Cards.Count > 0;

    float ICardTable.HintTop => 509; // between the discards and the own melds

    /// <summary>What is left in the hand can only be sent to others, or thrown away.</summary>
    internal bool HasLaidAll => players[0].melds.Count >= 3 && MeldsInHand().Length == 0;

    protected override void ListenToGame()
    {
        this.Listen("MOVE", onMove);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("SET_CARDS", onSetCards);
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("GAMEOVER", onGameOver);
        hand.Changed = ShowChoice;
    }

    private bool IsOwn(int slot) => slot == MySlot && !Seating.Watching;

    private PlayerCards? At(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat ? players[seat] : null;

    // ---- the cards of all, at a match's start or in its middle

    protected override Action ReadBoard(IncomingMessage message, bool playing, bool atOnce)
    {
        IReadOnlyList<CardGroup> board = playing ? CardGroup.ReadBoard(message) : [];
        return () => LayOut(WithAllHands(board, WholeHand), atOnce);
    }

    private void LayOut(IReadOnlyList<CardGroup> board, bool atOnce)
    {
        deck.Active = isPlaying;
        if (!atOnce)
        {
            PlaySound("card_start", SoundChannel.Interface);
        }

        foreach (CardGroup group in board)
        {
            if (At(group.Slot) is not { } player)
            {
                continue;
            }

            switch (group.Kind)
            {
                case InHand when IsOwn(group.Slot):
                    hand.Deal(group.Cards ?? [], atOnce);
                    break;
                case InHand when atOnce:
                    player.pile.Count = group.Count;
                    break;
                case InHand:
                    player.pile.Deal(group.Count);
                    break;
                case InMelds:
                    player.melds.Lay(group.Cards ?? []);
                    if (IsOwn(group.Slot))
                    {
                        eaten.UnionWith(player.melds.Codes.Except(Melds.Best(player.melds.Codes).SelectMany(static meld => meld)));
                    }

                    break;
                case InDiscards:
                    player.discards.Lay(group.Cards ?? []);
                    break;
            }
        }

        Queue.Add(TidyHand);
    }

    protected override void ClearMatch()
    {
        drawing?.Stop();
        counting?.Stop();
        telling?.Stop();
        isFullBand = false;
        opened.Clear();
        eaten.Clear();
        hint.Hide();
        fullHand.Clear();
        hand.Clear();
        hand.CanChoose = hand.CanMove = true;
        deck.Active = false;
        ownPoints.Hide();
        foreach (PlayerCards player in players)
        {
            player.Clear();
        }

        FadeCards(1);
    }

    protected override void SeatLeft(int slot) => At(slot)!.pile.Count = 0;

    // ---- the own melds

    private int[][] MeldsInHand() => Melds.Best([.. hand.Cards.Select(card => card.Code), .. eaten], eaten);

    private void ShowMelds() => meldMarks.Show(hand, meldLight, MeldsInHand());

    /// <summary>Cards that make a meld come together. The player's own order of the others stays.</summary>
    private void TidyHand()
    {
        int[][] melds = MeldsInHand();
        if (!hand.IsDragging)
        {
            int[] codes = [.. hand.Cards.Select(card => card.Code)];
            int[] tidy = [.. codes.SelectMany(card => melds.FirstOrDefault(meld => meld.Contains(card)) ?? [card]).Where(codes.Contains).Distinct()];
            if (!tidy.SequenceEqual(codes))
            {
                hand.Sort(tidy);
            }
        }

        ShowMelds();
    }
}
