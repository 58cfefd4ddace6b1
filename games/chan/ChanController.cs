using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>
/// The Chắn table: the server plays and this one shows it. The cards of each player lie in three lines: his hand, the pairs that
/// he has eaten, and the free cards that he has played or drawn.
/// </summary>
internal sealed class ChanController() : TableController(new(ChanGame.Info) { Deck = ChanGame.LongCards, CardWidths = [54, 43, 70], TurnsNeedTime = true })
{
    private const int Nobody = -1, HandLine = 1, EatenLine = 2, FreeLine = 3;
    private const double Flies = 0.5;

    // Its parts, filled in by the look: the three lines of each player by seats.
    internal readonly HandStack[] stacks = new HandStack[ChanGame.Info.Seats];
    internal readonly CardRow[] eaten = new CardRow[ChanGame.Info.Seats], free = new CardRow[ChanGame.Info.Seats];
    internal CardRow open = null!; // beside the deck
    internal WinningFan fan = null!;
    internal FeltLight felt = null!;
    internal Node deck = null!;

    private (int Slot, string Title, string OthersTitle)? won;
    private readonly Dictionary<int, List<int>> shown = []; // hands by slots

    /// <summary>The results of a hand are shown.</summary>
    internal bool IsOver { get; private set; }

    /// <summary>Nobody is bound to a hand that he only watches.</summary>
    protected override bool HoldsCards => false;
    protected override bool IsAtStake => false;
    protected override bool IsOnTurn => false;

    protected override bool IsDealtIn => stacks[0].Count > 0;

    protected override void ListenToGame()
    {
        this.Listen("MOVE", onMove);
        this.Listen("SPREAD", onSpread);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("GAMEOVER", onGameOver);
    }

    // ---- all cards, at a match's start or in its middle

    // Cards are numbered on and on; below 0 one is closed.
    private static int FaceOf(int code) => code < 0 ? code : code % 30;

    private static List<int> ReadCards(IncomingMessage message) => [.. message.ReadByteList().Select(FaceOf)];

    protected override Action ReadBoard(IncomingMessage message, bool playing, bool atOnce)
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
                LayOut(slot, lines);
            }

            if (!atOnce)
            {
                PlaySound("card_start", SoundChannel.Interface);
                foreach (HandStack stack in stacks.Where(stack => stack.Count > 0))
                {
                    stack.DealFrom(ChanLook.Deck);
                }
            }
        };
    }

    private void LayOut(int slot, List<CardGroup> lines)
    {
        if (slot == Nobody)
        {
            open.Lay([.. lines.Take(1).SelectMany(static line => line.Cards ?? []).Select(FaceOf)]);
        }
        else if (SeatOf(slot) != null)
        {
            int seat = Seating.SeatOfSlot(slot);
            for (int line = 1; line <= lines.Count; line++)
            {
                int[] cards = [.. (lines[line - 1].Cards ?? []).Select(FaceOf)];
                switch (line)
                {
                    case EatenLine:
                        eaten[seat].Lay(cards);
                        break;
                    case FreeLine:
                        free[seat].Lay(cards);
                        break;
                    default:
                        stacks[seat].Lay(cards);
                        stacks[seat].LayClosed(lines[line - 1].Cards == null ? lines[line - 1].Count : 0);
                        break;
                }
            }
        }
    }

    protected override void ClearMatch()
    {
        won = null;
        shown.Clear();
        fan.Close();
        felt.Hide();
        ClearCards();
        ShowOver(false);
    }

    // What is said of the hand takes the place of the deck.
    private void ShowOver(bool over)
    {
        IsOver = over;
        if (over)
        {
            deck.FadeAway(0.12);
        }
        else
        {
            deck.Active = true;
            deck.FadeTo(1, 0.12);
        }

        ShowActs();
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
        eaten[seat].Clear();
        free[seat].Clear();
    }

    protected override void SeatLeft(int slot) => ClearSeat(Seating.SeatOfSlot(slot));

    // ---- cards that move

    private void onMove(IncomingMessage message)
    {
        List<int> cards = ReadCards(message);
        int from = message.ReadByte(), fromLine = message.ReadByte(), to = message.ReadByte(), toLine = message.ReadByte();
        message.ReadByte();
        PlaySound("card_drop", SoundChannel.Interface);
        if (IsOver)
        {
            BeginMatch(static () => { }); // the next hand can begin without a word
        }

        if (SeatOf(to) == null)
        {
            return;
        }

        if (toLine == FreeLine && (from == to || from == Nobody || (fromLine == HandLine && SeatOf(from) != null)))
        {
            Queue.Add(() => Offer(Seating.SeatOfSlot(to), cards, from == Nobody ? null : stacks[Seating.SeatOfSlot(from)]));
        }
        else if (fromLine == FreeLine && toLine == EatenLine && SeatOf(from) != null)
        {
            Queue.Add(() => Eat(Seating.SeatOfSlot(from), Seating.SeatOfSlot(to), cards));
        }
        else if (fromLine == HandLine && toLine == EatenLine && from == to)
        {
            Queue.Add(() => LayBeside(Seating.SeatOfSlot(to), cards));
        }
    }

    // A card that he draws or plays is free for all. Who has taken one out of turn plays his to where it lay.
    private void Offer(int seat, List<int> cards, HandStack? hand)
    {
        free[seat].Add(cards, i => hand?.Take(cards[i]) ?? ChanLook.Deck, turnOver: true, Flies);
        Queue.Hold(Flies);
    }

    // The latest free card goes over to him; those that he lays down with it come from his hand, told at once or afterwards.
    private void Eat(int giver, int taker, List<int> cards)
    {
        if (free[giver].Count == 0)
        {
            return;
        }

        int card = free[giver].Codes[^1];
        CardPlace place = free[giver].TakeLast()!.Value;
        if (eaten[taker].Count % 2 != 0)
        {
            eaten[taker].Add(Cards.Hidden, place); // nobody has been told what lies beside the last one
            eaten[taker].Cards[^1].Active = false;
        }

        eaten[taker].Add([card], _ => place, seconds: Flies);
        List<int> own = [.. cards.Skip(1)];
        LayBeside(taker, own);
        Seats[taker].Word.Show(own.Count > 1 ? "CHÍU" : "ĂN", TagColour.Gold, stays: 1.4);
    }

    private void LayBeside(int seat, List<int> own)
    {
        eaten[seat].Add(own, i => stacks[seat].Take(own[i]), turnOver: true, Flies);
        Queue.Hold(Flies);
    }

    // ---- the end

    private void onSpread(IncomingMessage message)
    {
        int slot = message.ReadByte();
        message.ReadList(static row => (row.ReadByte(), row.ReadByte()));
        won = (slot, message.ReadString(), message.ReadString());
    }

    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        shown[slot] = ReadCards(message); // who has won can be told later
    }

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        string reckoning = message.ReadString();
        AddResults(results, () =>
        {
            ShowOver(true);
            if (won is { } call && HasBegun(call.Slot) && SeatOf(call.Slot) is { Player: { } winner } seat)
            {
                Celebrate(seat, Session.FaceOf(winner.userId), call.Title, reckoning, isPaid: results.Exists(result => result.Slot == call.Slot));
                EndMatch(results, WinningFan.IsRead);
                if (!results.Exists(result => result.Slot == MySlot))
                {
                    PlaySound("phom_win", gain: OfOthers); // the fan opens to it, also for one who has neither won nor lost
                }
            }
            else
            {
                banner.Call(won?.Title ?? (results.Exists(static result => result.Money != 0) ? "Hết ván" : "Hòa")); // he may have gone, or won without a call
                banner.Explain(reckoning);
                EndMatch(results);
            }
        });
    }

    private void Celebrate(Seat winner, string face, string title, string reckoning, bool isPaid)
    {
        const int Whole = 20;
        int seat = Seating.SeatOfSlot(winner.Player!.slotId);
        List<int> hand = shown.GetValueOrDefault(winner.Player.slotId, []);
        IEnumerable<Node> pairs = hand.Count < Whole ? eaten[seat].Cards.Where(static card => card.Active) : []; // else they are told once more
        (int, CardPlace)[] cards = [.. pairs.Select(static card => (card.Get<CardView>().Code, card.Place())), .. hand.Select(card => (card, stacks[seat].Place))];
        ClearCards();
        felt.Show();
        fan.Open(cards, face, title, reckoning);
        if (!isPaid)
        {
            Queue.Hold(WinningFan.IsRead);
            Queue.Add(() =>
            {
                winner.Word.Show(Won, TagColour.Gold);
                winner.Celebrate();
            });
        }
    }

    private const string Won = "Ù";

    protected override (string, TagColour) WordFor(MatchResult result) => won switch
    {
        { } call => call.Slot == result.Slot ? (Won, TagColour.Gold) : (call.OthersTitle, TagColour.Red),
        null => result.Money == 0 ? ("", TagColour.Soft) : base.WordFor(result),
    };
}
