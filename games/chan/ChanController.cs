using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>The Chắn table. The server plays all hands, and this client only shows them.</summary>
/// <param name="playerCards">The cards of each player, indexed by seat.</param>
internal sealed class ChanController(PlayerCards[] playerCards)
    : TableController(new(ChanGame.Info) { Deck = ChanGame.Deck, CardWidths = [54, 43, 70], IgnoresUntimedTurns = true })
{
    private const int DeckSlot = -1, HandCardGroup = 1, EatenCardGroup = 2, DiscardCardGroup = 3;
    private const string WinText = "Ù";

    // Assigned by ChanLook.
    internal CardRow tableCards = null!; // face-up cards next to the deck
    internal WinningHandFan fan = null!;
    internal WinEffect winEffect = null!;
    internal Node deck = null!;

    // The winner, the title of the winning hand, and the text at the seats of the other players, as announced by the server.
    private (int Slot, string Title, string OtherPlayersStatusText)? announcedWin;
    private readonly Dictionary<int, int[]> revealedHands = []; // the cards of each revealed hand, by slot

    /// <summary>Whether the match is over and its result is shown.</summary>
    internal bool IsMatchOver { get; private set; }

    /// <summary>Always false: players only watch this game, so they can leave the table at any time.</summary>
    protected override bool HasOwnCards => false;
    public override bool IsInMatch => false;
    protected override bool IsOwnTurn => false;

    protected override bool IsDealtIn => playerCards[0].HasHand;

    /// <summary>Returns the cards of the player with this seat number. Throws an exception if the table has no such seat.</summary>
    private PlayerCards CardsOf(int slot) => playerCards[Seating.SeatOfSlot(slot)];

    protected override void ListenToGameEvents()
    {
        this.Listen("MOVE", onMove);
        this.Listen("SPREAD", onSpread);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("GAMEOVER", onGameOver);
    }

    // ---- state of a match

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
                if (slot == DeckSlot)
                {
                    tableCards.PlaceCards(ChanGame.NormalizeCardCodes(cardGroups.FirstOrDefault()?.Cards ?? []));
                }
                else if (SeatOf(slot) != null)
                {
                    CardsOf(slot).Place(cardGroups);
                }
            }

            if (!immediately)
            {
                PlaySound("card_start", SoundChannel.Interface);
                foreach (PlayerCards player in playerCards.Where(static player => player.HasHand))
                {
                    player.ShowDealing();
                }
            }
        };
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
            if (!countdown.IsRunning) // otherwise the deck appears when the countdown ends
            {
                deck.FadeTo(1, 0.12);
            }
        }

        ShowActions();
    }

    private void ClearCards()
    {
        tableCards.Clear();
        Array.ForEach(playerCards, static player => player.Clear());
    }

    protected override void OnPlayerLeft(int slot) => CardsOf(slot).Clear();

    // ---- moving cards

    private void onMove(IncomingMessage message)
    {
        int[] cards = ChanGame.NormalizeCardCodes(message.ReadByteList());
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
                CardsOf(toSlot).AddDiscards(cards, owner: fromSlot == DeckSlot ? null : CardsOf(fromSlot));
                Queue.Delay(PlayerCards.FlySeconds);
            });
        }
        else if (fromCardGroup == DiscardCardGroup && toCardGroup == EatenCardGroup && SeatOf(fromSlot) != null)
        {
            Queue.Add(() => EatCards(fromSlot, toSlot, cards));
        }
        else if (fromCardGroup == HandCardGroup && toCardGroup == EatenCardGroup && fromSlot == toSlot)
        {
            Queue.Add(() => AddPartners(toSlot, cards));
        }
    }

    // The first card is the discard that the player eats. Its partners follow in the same message or in a later one.
    private void EatCards(int fromSlot, int toSlot, int[] cards)
    {
        if (CardsOf(toSlot).TryEatDiscardOf(CardsOf(fromSlot)))
        {
            int[] partners = [.. cards.Skip(1)];
            AddPartners(toSlot, partners);
            SeatOf(toSlot)!.StatusTag.Show(partners.Length > 1 ? "CHÍU" : "ĂN", TagColour.Gold, showSeconds: 1.4);
        }
    }

    private void AddPartners(int slot, int[] cards)
    {
        CardsOf(slot).AddPartners(cards);
        Queue.Delay(PlayerCards.FlySeconds);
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
        revealedHands[slot] = ChanGame.NormalizeCardCodes(message.ReadByteList()); // the server may announce the winner later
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
        int slot = winner.Player!.slotId;
        var cards = CardsOf(slot).GetWinningCards(revealedHands.GetValueOrDefault(slot, []));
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
