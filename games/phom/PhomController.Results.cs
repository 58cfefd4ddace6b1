using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>Open hands, and the end of a match.</summary>
internal sealed partial class PhomController
{
    private const int First = 1, Full = 5;
    private const double HandsAreSeen = FullHand.Seconds;
    private readonly HashSet<int> opened = []; // by slots
    private Routine? counting, telling;
    private bool isFullBand;

    private void onSetPlayerAttr(IncomingMessage message)
    {
        message.ReadByte();
        isFullBand |= message.ReadAsciiString() == "full_band";
    }

    // The match has ended: from now on a plate would tell who has won.
    private void onShowPlayerCard(IncomingMessage message)
    {
        const double Longest = 5;
        int slot = message.ReadByte();
        List<int> cards = message.ReadByteList();
        foreach (Seat seat in opened.Count == 0 ? Seats : [])
        {
            seat.AwaitCoins(Longest);
        }

        opened.Add(slot);
        Queue.Add(() => Open(slot, cards));
    }

    private void Open(int slot, IReadOnlyList<int> cards)
    {
        deck.Active = false;
        if (IsOwn(slot))
        {
            hand.Unselect(); // his cards lie open for him already
        }
        else if (HasBegun(slot))
        {
            At(slot)!.Open(cards);
        }

        if (!isFullBand)
        {
            ShowPoints(slot, wins: false);
        }
    }

    private void ShowPoints(int slot, bool wins)
    {
        if (!HasBegun(slot))
        {
            return;
        }

        if (IsOwn(slot) && hand.Cards.Count > 0)
        {
            ShowOwnPoints(wins);
        }
        else if (IsOwn(slot) || opened.Contains(slot)) // else nobody knows
        {
            PlayerCards player = At(slot)!;
            player.ShowPoints(handPointsText(player.shown.Codes), wins);
        }
    }

    /// <summary>What the cards that are left cost; nothing is said of nine, for then no meld has come together.</summary>
    private static string handPointsText(IReadOnlyCollection<int> cards) => cards.Count == 9 ? "" : $"{cards.Sum(Melds.PointsOf)} điểm";

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        telling = UntilDestroyed.Run(AwaitFullHand(results));
    }

    // All look at the hand that wins: without its cards there is nothing to see.
    private IEnumerator<Wait> AwaitFullHand(IReadOnlyList<MatchResult> results)
    {
        const double Longest = 1;
        double latest = Host.Now + Longest;
        while (Host.Now < latest && results.Any(result => result.Grade == Full && !IsOwn(result.Slot) && HasBegun(result.Slot) && Seating.InSlot(result.Slot) != null && !opened.Contains(result.Slot)))
        {
            yield return Wait.NextFrame;
        }

        AddResults(results, () =>
        {
            hint.Hide();
            hand.CanChoose = hand.CanMove = false;
            if (results.FirstOrDefault(static result => result.Grade == Full) is { Grade: Full } winner && HasBegun(winner.Slot))
            {
                CallFullHand(winner.Slot, () => ShowHands(results));
            }
            else
            {
                ShowHands(results);
            }

            EndMatch(results, HandsAreSeen);
            if (results.Any(static result => result.Money > 0))
            {
                counting = UntilDestroyed.Run(HearGain());
            }
        });
    }

    // With all cards in melds somebody has won so clearly that what the others lose takes its time.
    protected override double ChangeRises(MatchResult result) => isFullBand && result.Money < 0 ? 1 : base.ChangeRises(result);

    // While the winner's plate counts up.
    private IEnumerator<Wait> HearGain()
    {
        const double CoinsFly = 0.5;
        yield return HandsAreSeen + CoinsFly;
        using Voice gain = PlaySound("CountDown");
        yield return Motion.CountUp;
    }

    private void ShowHands(IReadOnlyList<MatchResult> results)
    {
        foreach (MatchResult result in results.Where(result => HasBegun(result.Slot)))
        {
            PlayerCards player = At(result.Slot)!;
            bool wins = result.Grade is First or Full, isOwn = IsOwn(result.Slot);
            player.FadeDiscards();
            if (result.Grade != Full) // his hand lies with his melds
            {
                ShowPoints(result.Slot, wins);
            }

            if (wins)
            {
                player.ShowWinner(isOwn ? hand.Cards.Select(card => card.Node) : []);
            }
        }
    }

    private void ShowOwnPoints(bool wins)
    {
        const float Beside = 152, Height = 842; // from the middle of the last card
        if (handPointsText([.. hand.Cards.Select(card => card.Code)]) is { Length: > 0 } points)
        {
            ownPoints.Show(points, wins ? TagColour.Gold : TagColour.Soft);
            ownPoints.Node.CanvasPosition = new(hand.Places(hand.Cards.Count - 1, hand.Cards.Count).Middle.X + Beside, Host.CanvasHeight - Height);
        }
    }

    // All other cards step back until the results.
    private void CallFullHand(int slot, Action ended)
    {
        PlayerCards player = At(slot)!;
        int[] cards = [.. player.melds.Codes.Concat(IsOwn(slot) ? hand.Cards.Select(card => card.Code) : player.shown.Codes).Distinct()];
        int[][] melds = Melds.Best(cards);
        int[] rest = [.. cards.Except(melds.SelectMany(static meld => meld))];
        melds = rest.Length > 0 ? [.. melds, rest] : melds;

        Dictionary<int, CardPlace> places = cards.ToDictionary(card => card, card => player.melds.Take(card) ?? (IsOwn(slot) ? hand.Take([card])[0] : null) ?? player.pile.Place);
        player.shown.Clear(atOnce: true);
        FadeCards(0);
        if (Seating.Watching)
        {
            PlaySound("phom_win", gain: OfOthers); // the drum is struck to it; the players hear what they have won or lost
        }

        fullHand.Call(melds, card => places[card], turnOver: !IsOwn(slot), SeatOf(slot)!, then =>
        {
            cards = [.. melds.SelectMany(static meld => meld)];
            player.melds.Add(cards, i => then(cards[i]));
            FadeCards(1);
            player.Node.Alpha = 1;
            ended();
        });
    }

    private void FadeCards(float to)
    {
        foreach (Node cards in (Node[])[ownHand, .. players.Select(player => player.Node)])
        {
            cards.FadeTo(to, 0.2);
            cards.TakesHits = to > 0;
        }
    }

    protected override (string, TagColour) WordFor(MatchResult result) => result.Grade switch
    {
        0 => ("MÓM", TagColour.Red),
        1 => ("NHẤT", TagColour.Gold),
        2 => ("NHÌ", TagColour.Soft),
        3 => ("BA", TagColour.Soft),
        4 => ("BÉT", TagColour.Soft),
        Full => ("Ù", TagColour.Gold),
        _ => ("", TagColour.Soft),
    };
}
