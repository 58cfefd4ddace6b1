using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>Open hands, and the end of a match.</summary>
internal sealed partial class PhomController
{
    private const int FirstPlaceGrade = 1, FullHandGrade = 5;
    private const double ShowHandsSeconds = FullHandEffect.TotalSeconds;
    private readonly HashSet<int> revealedSlots = []; // by slots
    private Routine? gainSoundRoutine, resultsRoutine;
    private bool someoneHasFullHand;

    private void onSetPlayerAttr(IncomingMessage message)
    {
        message.ReadByte();
        someoneHasFullHand |= message.ReadAsciiString() == "full_band";
    }

    // The match has ended: from now on a plate would tell who has won.
    private void onShowPlayerCard(IncomingMessage message)
    {
        const double Longest = 5;
        int slot = message.ReadByte();
        List<int> cards = message.ReadByteList();
        foreach (Seat seat in revealedSlots.Count == 0 ? Seats : [])
        {
            seat.DelayBalance(Longest);
        }

        revealedSlots.Add(slot);
        Queue.Add(() => RevealHand(slot, cards));
    }

    private void RevealHand(int slot, IReadOnlyList<int> cards)
    {
        deck.Active = false;
        if (IsOwnSlot(slot))
        {
            hand.ClearSelection(); // his cards lie open for him already
        }
        else if (TakesPartInMatch(slot))
        {
            CardsOf(slot)!.RevealHand(cards);
        }

        if (!someoneHasFullHand)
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
        else if (IsOwnSlot(slot) || revealedSlots.Contains(slot)) // else nobody knows
        {
            PlayerCards player = CardsOf(slot)!;
            player.ShowPoints(handPointsText(player.revealedHand.Codes), isWinner);
        }
    }

    /// <summary>What the cards that are left cost; nothing is said of nine, for then no meld has come together.</summary>
    private static string handPointsText(IReadOnlyCollection<int> cards) => cards.Count == 9 ? "" : $"{cards.Sum(Melds.PointsOf)} điểm";

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        resultsRoutine = UntilDestroyed.Run(QueueResults(results));
    }

    // All look at the hand that wins: without its cards there is nothing to see.
    private IEnumerator<Wait> QueueResults(IReadOnlyList<MatchResult> results)
    {
        const double Longest = 1;
        double latest = Host.Now + Longest;
        while (Host.Now < latest && results.Any(result => result.Grade == FullHandGrade && !IsOwnSlot(result.Slot) && TakesPartInMatch(result.Slot) && Seating.FindBySlot(result.Slot) != null && !revealedSlots.Contains(result.Slot)))
        {
            yield return Wait.NextFrame;
        }

        AddResults(results, () =>
        {
            eatHint.Hide();
            hand.CanSelect = hand.CanMove = false;
            if (results.FirstOrDefault(static result => result.Grade == FullHandGrade) is { Grade: FullHandGrade } winner && TakesPartInMatch(winner.Slot))
            {
                ShowFullHand(winner.Slot, () => ShowHands(results));
            }
            else
            {
                ShowHands(results);
            }

            EndMatch(results, ShowHandsSeconds);
            if (results.Any(static result => result.Money > 0))
            {
                gainSoundRoutine = UntilDestroyed.Run(PlayGainSound());
            }
        });
    }

    // With all cards in melds somebody has won so clearly that what the others lose takes its time.
    protected override double GetGoldChangeSeconds(MatchResult result) => someoneHasFullHand && result.Money < 0 ? 1 : base.GetGoldChangeSeconds(result);

    // While the winner's plate counts up.
    private IEnumerator<Wait> PlayGainSound()
    {
        const double CoinsFly = 0.5;
        yield return ShowHandsSeconds + CoinsFly;
        using Voice gain = PlaySound("CountDown");
        yield return AnimationSeconds.CountUp;
    }

    private void ShowHands(IReadOnlyList<MatchResult> results)
    {
        foreach (MatchResult result in results.Where(result => TakesPartInMatch(result.Slot)))
        {
            PlayerCards player = CardsOf(result.Slot)!;
            bool wins = result.Grade is FirstPlaceGrade or FullHandGrade, isOwn = IsOwnSlot(result.Slot);
            player.FadeDiscards();
            if (result.Grade != FullHandGrade) // his hand lies with his melds
            {
                ShowPoints(result.Slot, wins);
            }

            if (wins)
            {
                player.ShowWinner(isOwn ? hand.Cards.Select(card => card.Node) : []);
            }
        }
    }

    private void ShowOwnPoints(bool isWinner)
    {
        const float Beside = 152, Height = 842; // from the middle of the last card
        if (handPointsText([.. hand.Cards.Select(card => card.Code)]) is { Length: > 0 } points)
        {
            ownPoints.Show(points, isWinner ? TagColour.Gold : TagColour.Soft);
            ownPoints.Node.CanvasPosition = new(hand.Layout(hand.Cards.Count - 1, hand.Cards.Count).Centre.X + Beside, Host.CanvasHeight - Height);
        }
    }

    // All other cards step back until the results.
    private void ShowFullHand(int slot, Action onEnded)
    {
        PlayerCards player = CardsOf(slot)!;
        int[] cards = [.. player.melds.Codes.Concat(IsOwnSlot(slot) ? hand.Cards.Select(card => card.Code) : player.revealedHand.Codes).Distinct()];
        int[][] melds = Melds.FindBest(cards);
        int[] rest = [.. cards.Except(melds.SelectMany(static meld => meld))];
        melds = rest.Length > 0 ? [.. melds, rest] : melds;

        Dictionary<int, CardPosition> places = cards.ToDictionary(card => card, card => player.melds.Take(card) ?? (IsOwnSlot(slot) ? hand.Take([card])[0] : null) ?? player.pile.FrontCardPosition);
        player.revealedHand.Clear(immediately: true);
        FadeCards(0);
        if (Seating.IsWatching)
        {
            PlaySound("phom_win", gain: OtherPlayersVolume); // the drum is struck to it; the players hear what they have won or lost
        }

        fullHandEffect.Show(melds, card => places[card], turnOver: !IsOwnSlot(slot), SeatOf(slot)!, then =>
        {
            cards = [.. melds.SelectMany(static meld => meld)];
            player.melds.Add(cards, i => then(cards[i]));
            FadeCards(1);
            player.Node.Alpha = 1;
            onEnded();
        });
    }

    private void FadeCards(float to)
    {
        foreach (Node cards in (Node[])[ownHandGroup, .. players.Select(player => player.Node)])
        {
            cards.FadeTo(to, 0.2);
            cards.AcceptsPointer = to > 0;
        }
    }

    protected override (string, TagColour) GetResultStatus(MatchResult result) => result.Grade switch
    {
        0 => ("MÓM", TagColour.Red),
        1 => ("NHẤT", TagColour.Gold),
        2 => ("NHÌ", TagColour.Soft),
        3 => ("BA", TagColour.Soft),
        4 => ("BÉT", TagColour.Soft),
        FullHandGrade => ("Ù", TagColour.Gold),
        _ => ("", TagColour.Soft),
    };
}
