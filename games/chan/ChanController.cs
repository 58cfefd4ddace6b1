using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>
/// The Chắn table: the server plays and this one shows it. The cards of each player lie in three lines: his hand, the pairs that
/// he has eaten, and the free cards that he has played or drawn.
/// </summary>
internal sealed class ChanController() : TableController(new(ChanGame.Info) { Deck = ChanGame.LongCards, CardWidths = [54, 43, 70], IgnoresUntimedTurns = true })
{
    private const int NoSlot = -1, HandLine = 1, EatenLine = 2, FreeLine = 3;
    private const double FlySeconds = 0.5;

    // Its parts, filled in by the look: the three lines of each player by seats.
    internal readonly HandStack[] stacks = new HandStack[ChanGame.Info.Seats];
    internal readonly CardRow[] eatenCards = new CardRow[ChanGame.Info.Seats], freeCards = new CardRow[ChanGame.Info.Seats];
    internal CardRow open = null!; // beside the deck
    internal WinningHandFan fan = null!;
    internal WinEffect winEffect = null!;
    internal Node deck = null!;

    private (int Slot, string Title, string OthersTitle)? winningCall;
    private readonly Dictionary<int, List<int>> shownHands = []; // hands by slots

    /// <summary>The results of a hand are shown.</summary>
    internal bool IsMatchOver { get; private set; }

    /// <summary>Nobody is bound to a hand that he only watches.</summary>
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

    // ---- all cards, at a match's start or in its middle

    // Cards are numbered on and on; below 0 one is closed.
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
        if (slot == NoSlot)
        {
            open.PlaceCards([.. lines.Take(1).SelectMany(static line => line.Cards ?? []).Select(ToCardCode)]);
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

    // What is said of the hand takes the place of the deck.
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
        open.Clear();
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

    // ---- cards that move

    private void onMove(IncomingMessage message)
    {
        List<int> cards = ReadCards(message);
        int from = message.ReadByte(), fromLine = message.ReadByte(), to = message.ReadByte(), toLine = message.ReadByte();
        message.ReadByte();
        PlaySound("card_drop", SoundChannel.Interface);
        if (IsMatchOver)
        {
            BeginMatch(static () => { }); // the next hand can begin without a word
        }

        if (SeatOf(to) == null)
        {
            return;
        }

        if (toLine == FreeLine && (from == to || from == NoSlot || (fromLine == HandLine && SeatOf(from) != null)))
        {
            Queue.Add(() => AddFreeCards(Seating.SeatOfSlot(to), cards, from == NoSlot ? null : stacks[Seating.SeatOfSlot(from)]));
        }
        else if (fromLine == FreeLine && toLine == EatenLine && SeatOf(from) != null)
        {
            Queue.Add(() => EatCards(Seating.SeatOfSlot(from), Seating.SeatOfSlot(to), cards));
        }
        else if (fromLine == HandLine && toLine == EatenLine && from == to)
        {
            Queue.Add(() => AddToEatenCards(Seating.SeatOfSlot(to), cards));
        }
    }

    // A card that he draws or plays is free for all. Who has taken one out of turn plays his to where it lay.
    private void AddFreeCards(int seat, List<int> cards, HandStack? hand)
    {
        freeCards[seat].Add(cards, i => hand?.Take(cards[i]) ?? ChanLook.DeckPosition, turnOver: true, FlySeconds);
        Queue.Delay(FlySeconds);
    }

    // The latest free card goes over to him; those that he lays down with it come from his hand, told at once or afterwards.
    private void EatCards(int fromSeat, int toSeat, List<int> cards)
    {
        if (freeCards[fromSeat].Count == 0)
        {
            return;
        }

        int card = freeCards[fromSeat].Codes[^1];
        CardPosition place = freeCards[fromSeat].TakeLast()!.Value;
        if (eatenCards[toSeat].Count % 2 != 0)
        {
            eatenCards[toSeat].Add(Cards.FaceDownCard, place); // nobody has been told what lies beside the last one
            eatenCards[toSeat].Cards[^1].Active = false;
        }

        eatenCards[toSeat].Add([card], _ => place, seconds: FlySeconds);
        List<int> own = [.. cards.Skip(1)];
        AddToEatenCards(toSeat, own);
        Seats[toSeat].StatusTag.Show(own.Count > 1 ? "CHÍU" : "ĂN", TagColour.Gold, showSeconds: 1.4);
    }

    private void AddToEatenCards(int seat, List<int> ownCards)
    {
        eatenCards[seat].Add(ownCards, i => stacks[seat].Take(ownCards[i]), turnOver: true, FlySeconds);
        Queue.Delay(FlySeconds);
    }

    // ---- the end

    private void onSpread(IncomingMessage message)
    {
        int slot = message.ReadByte();
        message.ReadList(static row => (row.ReadByte(), row.ReadByte()));
        winningCall = (slot, message.ReadString(), message.ReadString());
    }

    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        shownHands[slot] = ReadCards(message); // who has won can be told later
    }

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        string reckoning = message.ReadString();
        AddResults(results, () =>
        {
            SetMatchOver(true);
            if (winningCall is { } call && TakesPartInMatch(call.Slot) && SeatOf(call.Slot) is { Player: { } winner } seat)
            {
                Celebrate(seat, Session.GetAvatar(winner.userId), call.Title, reckoning, isPaid: results.Exists(result => result.Slot == call.Slot));
                EndMatch(results, WinningHandFan.SecondsToScore);
                if (!results.Exists(result => result.Slot == MySlot))
                {
                    PlaySound("phom_win", gain: OtherPlayersVolume); // the fan opens to it, also for one who has neither won nor lost
                }
            }
            else
            {
                banner.Announce(winningCall?.Title ?? (results.Exists(static result => result.Money != 0) ? "Hết ván" : "Hòa")); // he may have gone, or won without a call
                banner.ShowDetail(reckoning);
                EndMatch(results);
            }
        });
    }

    private void Celebrate(Seat winner, string avatar, string title, string scoreText, bool isPaid)
    {
        const int Whole = 20;
        int seat = Seating.SeatOfSlot(winner.Player!.slotId);
        List<int> hand = shownHands.GetValueOrDefault(winner.Player.slotId, []);
        IEnumerable<Node> pairs = hand.Count < Whole ? eatenCards[seat].Cards.Where(static card => card.Active) : []; // else they are told once more
        (int, CardPosition)[] cards = [.. pairs.Select(static card => (card.Get<CardView>().Code, card.GetCardPosition())), .. hand.Select(card => (card, stacks[seat].TopCardPosition))];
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
