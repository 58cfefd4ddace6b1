using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>
/// The Chắn table. The server plays all hands, and this client only shows them. Each player has three lines of cards: the hand,
/// the eaten pairs, and the free cards, which the player has drawn or discarded. To eat a card is to take a free card and
/// lay it down with a partner from the hand.
/// </summary>
internal sealed class ChanController() : TableController(new(ChanGame.Info) { Deck = ChanGame.LongCards, CardWidths = [54, 43, 70], IgnoresUntimedTurns = true })
{
    private const int DeckSlot = -1, HandLine = 1, EatenLine = 2, FreeLine = 3;
    private const double FlySeconds = 0.5;

    // Assigned by ChanLook. The arrays hold the three lines of each player, indexed by seat.
    internal readonly HandStack[] stacks = new HandStack[ChanGame.Info.Seats];
    internal readonly CardRow[] eatenCards = new CardRow[ChanGame.Info.Seats], freeCards = new CardRow[ChanGame.Info.Seats];
    internal CardRow tableCards = null!; // face up next to the deck
    internal WinningHandFan fan = null!;
    internal WinEffect winEffect = null!;
    internal Node deck = null!;

    private (int Slot, string Title, string OthersTitle)? winningCall;
    private readonly Dictionary<int, List<int>> shownHands = []; // cards by slot

    /// <summary>Whether the match is over and its result is shown.</summary>
    internal bool IsMatchOver { get; private set; }

    /// <summary>Always false: players only watch this game, so no match keeps them at the table.</summary>
    protected override bool HoldsCards => false;
    protected override bool CanWinOrLose => false;
    protected override bool IsOnTurn => false;

    protected override bool IsDealtIn => stacks[0].Count > 0;

    protected override void ListenToGameEvents()
    {
        this.Listen("MOVE", onMove);
        this.Listen("SPREAD", onSpread);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("GAMEOVER", onGameOver);
    }

    // ---- state of a match

    // Codes repeat after 30: cards that look the same differ by a multiple of 30. Codes below 0 are face-down cards.
    private static int ToCardCode(int code) => code < 0 ? code : code % 30;

    private static List<int> ReadCards(IncomingMessage message) => [.. message.ReadByteList().Select(ToCardCode)];

    protected override Action ReadBoard(IncomingMessage message, bool playing, bool immediately)
    {
        var board = message.ReadList(static row =>
        {
            int slot = row.ReadByte();
            return (Slot: slot, Lines: CardGroup.ReadGroups(row, slot));
        });
        return () =>
        {
            foreach ((int slot, List<CardGroup> lines) in board)
            {
                LayOutCards(slot, lines);
            }

            if (!immediately)
            {
                PlaySound("card_start", SoundChannel.Interface);
                foreach (HandStack stack in stacks.Where(stack => stack.Count > 0))
                {
                    stack.DealFrom(ChanLook.DeckPosition);
                }
            }
        };
    }

    private void LayOutCards(int slot, List<CardGroup> lines)
    {
        if (slot == DeckSlot)
        {
            tableCards.PlaceCards([.. lines.Take(1).SelectMany(static line => line.Cards ?? []).Select(ToCardCode)]);
        }
        else if (SeatOf(slot) != null)
        {
            int seat = Seating.SeatOfSlot(slot);
            for (int line = 1; line <= lines.Count; line++)
            {
                int[] cards = [.. (lines[line - 1].Cards ?? []).Select(ToCardCode)];
                switch (line)
                {
                    case EatenLine:
                        eatenCards[seat].PlaceCards(cards);
                        break;
                    case FreeLine:
                        freeCards[seat].PlaceCards(cards);
                        break;
                    default:
                        stacks[seat].AddCards(cards);
                        stacks[seat].AddFaceDownCards(lines[line - 1].Cards == null ? lines[line - 1].Count : 0);
                        break;
                }
            }
        }
    }

    protected override void ClearMatch()
    {
        winningCall = null;
        shownHands.Clear();
        fan.Close();
        winEffect.Hide();
        ClearCards();
        SetMatchOver(false);
    }

    // The result is shown where the deck lies, so the deck is hidden meanwhile.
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
        freeCards[seat].Clear();
    }

    protected override void OnPlayerLeft(int slot) => ClearSeat(Seating.SeatOfSlot(slot));

    // ---- moving cards

    private void onMove(IncomingMessage message)
    {
        List<int> cards = ReadCards(message);
        int fromSlot = message.ReadByte(), fromLine = message.ReadByte(), toSlot = message.ReadByte(), toLine = message.ReadByte();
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

        if (toLine == FreeLine && (fromSlot == toSlot || fromSlot == DeckSlot || (fromLine == HandLine && SeatOf(fromSlot) != null)))
        {
            Queue.Add(() => AddFreeCards(Seating.SeatOfSlot(toSlot), cards, fromSlot == DeckSlot ? null : stacks[Seating.SeatOfSlot(fromSlot)]));
        }
        else if (fromLine == FreeLine && toLine == EatenLine && SeatOf(fromSlot) != null)
        {
            Queue.Add(() => EatCards(Seating.SeatOfSlot(fromSlot), Seating.SeatOfSlot(toSlot), cards));
        }
        else if (fromLine == HandLine && toLine == EatenLine && fromSlot == toSlot)
        {
            Queue.Add(() => AddToEatenCards(Seating.SeatOfSlot(toSlot), cards));
        }
    }

    // The cards come from a hand, or from the deck if the hand is null. A player who takes a card out of turn discards to the
    // place of that card, so the hand can belong to another seat.
    private void AddFreeCards(int seat, List<int> cards, HandStack? hand)
    {
        freeCards[seat].Add(cards, i => hand?.Take(cards[i]) ?? ChanLook.DeckPosition, turnOver: true, FlySeconds);
        Queue.Delay(FlySeconds);
    }

    // Moves the latest free card of one seat to the eaten cards of another. Its partners come from that player's hand, and the
    // server sends them in the same message or in a later one.
    private void EatCards(int fromSeat, int toSeat, List<int> cards)
    {
        if (freeCards[fromSeat].Count == 0)
        {
            return;
        }

        int card = freeCards[fromSeat].Codes[^1];
        CardPosition cardPosition = freeCards[fromSeat].TakeLast()!.Value;
        if (eatenCards[toSeat].Count % 2 != 0)
        {
            eatenCards[toSeat].Add(Cards.FaceDownCard, cardPosition); // the partner of the previous card is unknown: an invisible card fills its place
            eatenCards[toSeat].Cards[^1].Active = false;
        }

        eatenCards[toSeat].Add([card], _ => cardPosition, seconds: FlySeconds);
        List<int> partners = [.. cards.Skip(1)];
        AddToEatenCards(toSeat, partners);
        Seats[toSeat].StatusTag.Show(partners.Count > 1 ? "CHÍU" : "ĂN", TagColour.Gold, showSeconds: 1.4);
    }

    private void AddToEatenCards(int seat, List<int> handCards)
    {
        eatenCards[seat].Add(handCards, i => stacks[seat].Take(handCards[i]), turnOver: true, FlySeconds);
        Queue.Delay(FlySeconds);
    }

    // ---- result

    private void onSpread(IncomingMessage message)
    {
        int slot = message.ReadByte();
        message.ReadList(static row => (row.ReadByte(), row.ReadByte()));
        winningCall = (slot, message.ReadString(), message.ReadString());
    }

    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        shownHands[slot] = ReadCards(message); // the server may announce the winner later
    }

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        string scoreText = message.ReadString();
        AddResults(results, () =>
        {
            SetMatchOver(true);
            if (winningCall is { } call && TakesPartInMatch(call.Slot) && SeatOf(call.Slot) is { Player: { } winner } seat)
            {
                CelebrateWinner(seat, Session.GetAvatar(winner.userId), call.Title, scoreText, isPaid: results.Exists(result => result.Slot == call.Slot));
                EndMatch(results, WinningHandFan.SecondsToScore);
                if (!results.Exists(result => result.Slot == MySlot))
                {
                    PlaySound("phom_win", gain: OtherPlayersVolume); // the player has no result sound of their own, and the fan should not open in silence
                }
            }
            else
            {
                banner.Announce(winningCall?.Title ?? (results.Exists(static result => result.Money != 0) ? "Hết ván" : "Hòa")); // the winner may have left, or won without a call
                banner.ShowDetail(scoreText);
                EndMatch(results);
            }
        });
    }

    private void CelebrateWinner(Seat winner, string avatar, string title, string scoreText, bool isPaid)
    {
        const int FullHandSize = 20;
        int seat = Seating.SeatOfSlot(winner.Player!.slotId);
        List<int> hand = shownHands.GetValueOrDefault(winner.Player.slotId, []);
        IEnumerable<Node> eatenPairs = hand.Count < FullHandSize ? eatenCards[seat].Cards.Where(static card => card.Active) : []; // a full hand includes the eaten cards
        (int, CardPosition)[] cards = [.. eatenPairs.Select(static card => (card.Get<CardView>().Code, card.GetCardPosition())), .. hand.Select(card => (card, stacks[seat].TopCardPosition))];
        ClearCards();
        winEffect.Show();
        fan.Open(cards, avatar, title, scoreText);
        if (!isPaid)
        {
            Queue.Delay(WinningHandFan.SecondsToScore);
            Queue.Add(() =>
            {
                winner.StatusTag.Show(WinLabel, TagColour.Gold);
                winner.Celebrate();
            });
        }
    }

    private const string WinLabel = "Ù";

    protected override (string, TagColour) GetResultStatus(MatchResult result) => winningCall switch
    {
        { } call => call.Slot == result.Slot ? (WinLabel, TagColour.Gold) : (call.OthersTitle, TagColour.Red),
        null => result.Money == 0 ? ("", TagColour.Soft) : base.GetResultStatus(result),
    };
}
