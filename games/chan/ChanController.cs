using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>
/// The Chắn table. The server plays all hands, and this client only shows them. Each player has three groups of cards: the hand,
/// the eaten cards, and the discards, which include cards drawn from the deck. To eat a card is to take a discard and lay it down as a
/// pair with a card from the hand.
/// </summary>
internal sealed class ChanController()
    : TableController(new(ChanGame.Info) { Deck = ChanGame.Deck, CardWidths = [54, 43, 70], IgnoresUntimedTurns = true })
{
    private const int DeckSlot = -1, HandCardGroup = 1, EatenCardGroup = 2, DiscardCardGroup = 3;
    private const double FlySeconds = 0.5;

    // Assigned by ChanLook. The arrays hold the three card groups of each player, indexed by seat.
    internal readonly HandStack[] stacks = new HandStack[ChanGame.Info.Seats];
    internal readonly CardRow[] eatenCards = new CardRow[ChanGame.Info.Seats], discards = new CardRow[ChanGame.Info.Seats];
    internal CardRow tableCards = null!; // face-up cards next to the deck
    internal WinningHandFan fan = null!;
    internal WinEffect winEffect = null!;
    internal Node deck = null!;

    // The winner, the title of the winning hand, and the text at the seats of the other players, as announced by the server.
    private (int Slot, string Title, string OtherPlayersStatusText)? announcedWin;
    private readonly Dictionary<int, List<int>> revealedHands = []; // the cards of each revealed hand, by slot

    /// <summary>Whether the match is over and its result is shown.</summary>
    internal bool IsMatchOver { get; private set; }

    /// <summary>Always false: players only watch this game, so they can leave the table at any time.</summary>
    protected override bool HasOwnCards => false;
    protected override bool HasGoldAtStake => false;
    protected override bool IsOwnTurn => false;

    protected override bool IsDealtIn => stacks[0].Count > 0;

    protected override void ListenToGameEvents()
    {
        this.Listen("MOVE", onMove);
        this.Listen("SPREAD", onSpread);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("GAMEOVER", onGameOver);
    }

    // ---- state of a match

    // Identical cards have codes that differ by a multiple of 30. Returns the same code for all of them. Codes below 0 are face-down cards.
    private static int NormalizeCardCode(int code) => code < 0 ? code : code % 30;

    private static List<int> ReadCards(IncomingMessage message) => [.. message.ReadByteList().Select(NormalizeCardCode)];

    protected override Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately)
    {
        var board = message.ReadList(static row =>
        {
            int slot = row.ReadByte();
            return (Slot: slot, CardGroups: CardGroup.ReadGroups(row, slot));
        });
        return () =>
        {
            foreach ((int slot, List<CardGroup> cardGroups) in board)
            {
                LayOutCards(slot, cardGroups);
            }

            if (!immediately)
            {
                PlaySound("card_start", SoundChannel.Interface);
                foreach (HandStack stack in stacks.Where(stack => stack.Count > 0))
                {
                    stack.ShowDealing(ChanLook.DeckPosition);
                }
            }
        };
    }

    private void LayOutCards(int slot, List<CardGroup> cardGroups)
    {
        if (slot == DeckSlot)
        {
            tableCards.PlaceCards([.. cardGroups.Take(1).SelectMany(static group => group.Cards ?? []).Select(NormalizeCardCode)]);
        }
        else if (SeatOf(slot) != null)
        {
            int seat = Seating.SeatOfSlot(slot);
            for (int groupNumber = 1; groupNumber <= cardGroups.Count; groupNumber++)
            {
                int[] cards = [.. (cardGroups[groupNumber - 1].Cards ?? []).Select(NormalizeCardCode)];
                switch (groupNumber)
                {
                    case EatenCardGroup:
                        eatenCards[seat].PlaceCards(cards);
                        break;
                    case DiscardCardGroup:
                        discards[seat].PlaceCards(cards);
                        break;
                    default:
                        stacks[seat].AddCards(cards);
                        stacks[seat].AddFaceDownCards(cardGroups[groupNumber - 1].Cards == null ? cardGroups[groupNumber - 1].Count : 0);
                        break;
                }
            }
        }
    }

    protected override void ClearMatch()
    {
        announcedWin = null;
        revealedHands.Clear();
        fan.Close();
        winEffect.Hide();
        ClearCards();
        SetMatchOver(false);
    }

    // The result covers the place of the deck, so the deck is hidden while the result is shown.
    private void SetMatchOver(bool isOver)
    {
        IsMatchOver = isOver;
        if (isOver)
        {
            deck.FadeOut(0.12);
        }
        else
        {
            deck.Active = true;
            deck.FadeTo(1, 0.12);
        }

        ShowActions();
    }

    private void ClearCards()
    {
        tableCards.Clear();
        for (int seat = 0; seat < stacks.Length; seat++)
        {
            ClearSeat(seat);
        }
    }

    private void ClearSeat(int seat)
    {
        stacks[seat].Clear();
        eatenCards[seat].Clear();
        discards[seat].Clear();
    }

    protected override void OnPlayerLeft(int slot) => ClearSeat(Seating.SeatOfSlot(slot));

    // ---- moving cards

    private void onMove(IncomingMessage message)
    {
        List<int> cards = ReadCards(message);
        int fromSlot = message.ReadByte();
        int fromCardGroup = message.ReadByte();
        int toSlot = message.ReadByte();
        int toCardGroup = message.ReadByte();
        message.ReadByte();
        PlaySound("card_drop", SoundChannel.Interface);
        if (IsMatchOver)
        {
            BeginMatch(static () => { }); // the server may start the next match without announcing it
        }

        if (SeatOf(toSlot) == null)
        {
            return;
        }

        bool isFromHand = fromCardGroup == HandCardGroup && SeatOf(fromSlot) != null;
        if (toCardGroup == DiscardCardGroup && (fromSlot == toSlot || fromSlot == DeckSlot || isFromHand))
        {
            Queue.Add(() =>
            {
                HandStack? hand = fromSlot == DeckSlot ? null : stacks[Seating.SeatOfSlot(fromSlot)];
                AddDiscards(Seating.SeatOfSlot(toSlot), cards, hand);
            });
        }
        else if (fromCardGroup == DiscardCardGroup && toCardGroup == EatenCardGroup && SeatOf(fromSlot) != null)
        {
            Queue.Add(() => EatCards(Seating.SeatOfSlot(fromSlot), Seating.SeatOfSlot(toSlot), cards));
        }
        else if (fromCardGroup == HandCardGroup && toCardGroup == EatenCardGroup && fromSlot == toSlot)
        {
            Queue.Add(() => AddToEatenCards(Seating.SeatOfSlot(toSlot), cards));
        }
    }

    // Lays cards among the discards at a seat. The cards come from a hand, or from the deck if the hand is null. The hand can belong to
    // another seat: a player who has eaten a card out of turn discards at the seat from which that card came.
    private void AddDiscards(int seat, List<int> cards, HandStack? hand)
    {
        discards[seat].Add(cards, i => hand?.TakeCard(cards[i]) ?? ChanLook.DeckPosition, turnsFaceUp: true, FlySeconds);
        Queue.Delay(FlySeconds);
    }

    // Moves the latest discard of one seat to the eaten cards of another seat. The cards that form a pair with the discard come from the
    // hand at the second seat. The server sends them in the same message or in a later one.
    private void EatCards(int fromSeat, int toSeat, List<int> cards)
    {
        if (discards[fromSeat].Count == 0)
        {
            return;
        }

        int card = discards[fromSeat].Codes[^1];
        CardPosition cardPosition = discards[fromSeat].RemoveLastCard()!.Value;
        if (eatenCards[toSeat].Count % 2 != 0)
        {
            // The partner of the previous card is still unknown, so an invisible card takes its place.
            eatenCards[toSeat].Add(Cards.FaceDownCard, cardPosition);
            eatenCards[toSeat].Cards[^1].Active = false;
        }

        eatenCards[toSeat].Add([card], _ => cardPosition, flySeconds: FlySeconds);
        List<int> partners = [.. cards.Skip(1)];
        AddToEatenCards(toSeat, partners);
        Seats[toSeat].StatusTag.Show(partners.Count > 1 ? "CHÍU" : "ĂN", TagColour.Gold, showSeconds: 1.4);
    }

    private void AddToEatenCards(int seat, List<int> handCards)
    {
        eatenCards[seat].Add(handCards, i => stacks[seat].TakeCard(handCards[i]), turnsFaceUp: true, FlySeconds);
        Queue.Delay(FlySeconds);
    }

    // ---- result

    private void onSpread(IncomingMessage message)
    {
        int slot = message.ReadByte();
        message.ReadList(static row => (row.ReadByte(), row.ReadByte()));
        announcedWin = (slot, message.ReadString(), message.ReadString());
    }

    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        revealedHands[slot] = ReadCards(message); // the cards are stored, because the server may announce the winner later
    }

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        string scoreText = message.ReadString();
        AddResults(results, () =>
        {
            SetMatchOver(true);
            if (announcedWin is { } win && TakesPartInMatch(win.Slot) && SeatOf(win.Slot) is { Player: { } winner } seat)
            {
                string avatar = Session.GetAvatar(winner.userId);
                bool hasResult = results.Exists(result => result.Slot == win.Slot);
                CelebrateWinner(seat, avatar, win.Title, scoreText, hasResult);
                EndMatch(results, WinningHandFan.SecondsUntilScoreIsShown);
                if (!results.Exists(result => result.Slot == MySlot))
                {
                    // Without this sound, a player who has no result would see the fan open in silence.
                    PlaySound("phom_win", gain: OtherPlayersVolume);
                }
            }
            else
            {
                // The winner has left or was never announced.
                banner.Announce(announcedWin?.Title ?? (results.Exists(static result => result.Money != 0) ? "Hết ván" : "Hòa"));
                banner.ShowDetail(scoreText);
                EndMatch(results);
            }
        });
    }

    private void CelebrateWinner(Seat winner, string avatar, string title, string scoreText, bool hasResult)
    {
        const int FullHandSize = 20;
        int seat = Seating.SeatOfSlot(winner.Player!.slotId);
        List<int> hand = revealedHands.GetValueOrDefault(winner.Player.slotId, []);
        // A hand of 20 cards includes the eaten cards.
        IEnumerable<Node> eatenPairs = hand.Count < FullHandSize ? eatenCards[seat].Cards.Where(static card => card.Active) : [];
        (int, CardPosition)[] cards =
        [
            .. eatenPairs.Select(static card => (card.Get<CardView>().Code, card.GetCardPosition())),
            .. hand.Select(card => (card, stacks[seat].TopCardPosition)),
        ];
        ClearCards();
        winEffect.Show();
        fan.Open(cards, avatar, title, scoreText);
        if (!hasResult)
        {
            Queue.Delay(WinningHandFan.SecondsUntilScoreIsShown);
            Queue.Add(() =>
            {
                winner.StatusTag.Show(WinText, TagColour.Gold);
                winner.ShowWinEffects();
            });
        }
    }

    private const string WinText = "Ù";

    protected override ResultLook GetResultLook(MatchResult result)
    {
        ResultLook look = base.GetResultLook(result);
        return announcedWin switch
        {
            { } win when win.Slot == result.Slot => look with { Status = WinText, Colour = TagColour.Gold },
            { } win => look with { Status = win.OtherPlayersStatusText, Colour = TagColour.Red },
            null => result.Money == 0 ? look with { Status = "" } : look,
        };
    }
}
