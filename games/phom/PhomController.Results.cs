using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>Reveals the hands and shows the results of a match.</summary>
internal sealed partial class PhomController
{
    private const int FirstPlaceGrade = 1, FullHandGrade = 5;
    // How long the hands are shown before the Gold moves.
    private const double HandsVisibleSeconds = FullHandEffect.TotalSeconds;
    private readonly HashSet<int> slotsWithRevealedHand = [];
    private Routine? countUpSoundRoutine, resultsRoutine;
    private bool hasFullHandWinner;

    private void onSetPlayerAttr(IncomingMessage message)
    {
        message.ReadByte();
        hasFullHandWinner |= message.ReadAsciiString() == "full_band";
    }

    // Called when the match is over. The seats show their new balances later, because the balances would reveal the winner.
    private void onShowPlayerCard(IncomingMessage message)
    {
        const double MaxDelaySeconds = 5;
        int slot = message.ReadByte();
        List<int> cards = message.ReadByteList();
        foreach (Seat seat in slotsWithRevealedHand.Count == 0 ? Seats : [])
        {
            seat.DelayBalance(MaxDelaySeconds);
        }

        slotsWithRevealedHand.Add(slot);
        Queue.Add(() => RevealHand(slot, cards));
    }

    private void RevealHand(int slot, IReadOnlyList<int> cards)
    {
        deck.Active = false;
        if (IsOwnSlot(slot))
        {
            hand.ClearSelection(); // the player's own cards are visible already
        }
        else if (TakesPartInMatch(slot))
        {
            CardsOf(slot)!.RevealHand(cards);
        }

        if (!hasFullHandWinner)
        {
            ShowPoints(slot, isWinner: false);
        }
    }

    private void ShowPoints(int slot, bool isWinner)
    {
        if (!TakesPartInMatch(slot))
        {
            return;
        }

        if (IsOwnSlot(slot) && hand.Cards.Count > 0)
        {
            ShowOwnPoints(isWinner);
        }
        else if (IsOwnSlot(slot) || slotsWithRevealedHand.Contains(slot)) // other players' cards are unknown until they are revealed
        {
            PlayerCards player = CardsOf(slot)!;
            player.ShowPoints(handPointsText(player.revealedHand.Codes), isWinner);
        }
    }

    /// <summary>
    /// Returns the points of the remaining cards. Empty for nine cards: the player has no meld, and the points do not count.
    /// </summary>
    private static string handPointsText(IReadOnlyCollection<int> cards) => cards.Count == 9 ? "" : $"{cards.Sum(Melds.PointsOf)} điểm";

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        resultsRoutine = UntilDestroyed.Run(QueueResults(results));
    }

    // A winning full hand is shown first. Its cards can arrive after the results, so this routine waits up to a second for them.
    private IEnumerator<Wait> QueueResults(IReadOnlyList<MatchResult> results)
    {
        const double MaxWaitSeconds = 1;
        double endTime = Host.Now + MaxWaitSeconds;
        while (Host.Now < endTime && results.Any(IsFullHandMissing))
        {
            yield return Wait.NextFrame;
        }

        AddResults(results, () =>
        {
            eatHint.Hide();
            hand.CanSelect = hand.CanRearrange = false;
            MatchResult winner = results.FirstOrDefault(static result => result.Grade == FullHandGrade);
            if (winner.Grade == FullHandGrade && TakesPartInMatch(winner.Slot))
            {
                ShowFullHand(winner.Slot, () => ShowHands(results));
            }
            else
            {
                ShowHands(results);
            }

            EndMatch(results, HandsVisibleSeconds);
            if (results.Any(static result => result.Money > 0))
            {
                countUpSoundRoutine = UntilDestroyed.Run(PlayCountUpSound());
            }
        });

        // Whether the cards of another player's full hand have not arrived yet.
        bool IsFullHandMissing(MatchResult result)
        {
            bool isOtherPlayer = !IsOwnSlot(result.Slot) && TakesPartInMatch(result.Slot) && Seating.FindBySlot(result.Slot) != null;
            return isOtherPlayer && result.Grade == FullHandGrade && !slotsWithRevealedHand.Contains(result.Slot);
        }
    }

    // Plays a sound while the winner's balance counts up.
    private IEnumerator<Wait> PlayCountUpSound()
    {
        const double CoinFlySeconds = 0.5;
        yield return HandsVisibleSeconds + CoinFlySeconds;
        using Voice sound = PlaySound("CountDown");
        yield return AnimationSeconds.CountUp;
    }

    private void ShowHands(IReadOnlyList<MatchResult> results)
    {
        foreach (MatchResult result in results.Where(result => TakesPartInMatch(result.Slot)))
        {
            PlayerCards player = CardsOf(result.Slot)!;
            bool isWinner = result.Grade is FirstPlaceGrade or FullHandGrade;
            bool isOwn = IsOwnSlot(result.Slot);
            player.GreyOutDiscards();
            if (result.Grade != FullHandGrade) // the points of a full hand do not count
            {
                ShowPoints(result.Slot, isWinner);
            }

            if (isWinner)
            {
                player.HighlightCards(isOwn ? hand.Cards.Select(card => card.Node) : []);
            }
        }
    }

    private void ShowOwnPoints(bool isWinner)
    {
        const float OffsetX = 152, CentreY = 842; // OffsetX is measured from the centre of the last card
        if (handPointsText([.. hand.Cards.Select(card => card.Code)]) is { Length: > 0 } points)
        {
            ownPointsTag.Show(points, isWinner ? TagColour.Gold : TagColour.Soft);
            CardPosition lastCardPosition = hand.Layout(hand.Cards.Count - 1, hand.Cards.Count);
            ownPointsTag.Node.CanvasPosition = new(lastCardPosition.Centre.X + OffsetX, Host.CanvasHeight - CentreY);
        }
    }

    // Shows the effect for a full hand and hides all other cards meanwhile.
    private void ShowFullHand(int slot, Action onEnded)
    {
        PlayerCards player = CardsOf(slot)!;
        IEnumerable<int> handCards = IsOwnSlot(slot) ? hand.Cards.Select(card => card.Code) : player.revealedHand.Codes;
        int[] cards = [.. player.melds.Codes.Concat(handCards).Distinct()];
        int[][] melds = Melds.FindBest(cards);
        int[] unmeldedCards = [.. cards.Except(melds.SelectMany(static meld => meld))];
        melds = unmeldedCards.Length > 0 ? [.. melds, unmeldedCards] : melds;

        Dictionary<int, CardPosition> startPositions = cards.ToDictionary(card => card, card =>
            player.melds.RemoveCard(card)
                ?? (IsOwnSlot(slot) ? hand.RemoveCards([card])[0] : null)
                ?? player.pile.FrontCardPosition);
        player.revealedHand.Clear(immediately: true);
        FadeAllCardsTo(0);
        if (Seating.IsWatching)
        {
            // Spectators hear this sound when the drum is struck. Players hear the sound of their own result instead.
            PlaySound("phom_win", gain: OtherPlayersVolume);
        }

        fullHandEffect.Show(melds, card => startPositions[card], turnsFaceUp: !IsOwnSlot(slot), SeatOf(slot)!, getEndPosition =>
        {
            cards = [.. melds.SelectMany(static meld => meld)];
            player.melds.Add(cards, i => getEndPosition(cards[i]));
            FadeAllCardsTo(1);
            player.Node.Alpha = 1;
            onEnded();
        });
    }

    private void FadeAllCardsTo(float alpha)
    {
        foreach (Node cards in (Node[])[ownHandArea, .. players.Select(player => player.Node)])
        {
            cards.FadeTo(alpha, 0.2);
            cards.AcceptsPointer = alpha > 0;
        }
    }

    protected override ResultLook GetResultLook(MatchResult result)
    {
        (string status, TagColour colour) = result.Grade switch
        {
            0 => ("MÓM", TagColour.Red),
            1 => ("NHẤT", TagColour.Gold),
            2 => ("NHÌ", TagColour.Soft),
            3 => ("BA", TagColour.Soft),
            4 => ("BÉT", TagColour.Soft),
            FullHandGrade => ("Ù", TagColour.Gold),
            _ => ("", TagColour.Soft),
        };
        ResultLook look = base.GetResultLook(result) with { Status = status, Colour = colour };

        // After a win with a full hand (all cards in melds), the amounts that the losers pay move more slowly.
        return hasFullHandWinner && result.Money < 0 ? look with { RiseSeconds = 1 } : look;
    }
}
