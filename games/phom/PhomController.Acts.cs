using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>What the player can do on his turn.</summary>
internal sealed partial class PhomController
{
    private Routine? drawing;
    private bool hasToTake;

    /// <summary>
    /// "take" draws, "eat" takes the last discard, "remove" throws a card away, "drop" lays down all melds and "drop2" the
    /// chosen cards, "send" gives the chosen cards to the melds of others.
    /// </summary>
    public void stateBtnActions(string action)
    {
        switch (action)
        {
            case "take":
                hasToTake = false;
                Ask(new("TAKE"), null, take, takeInstead);
                break;
            case "eat":
                hasToTake = false;
                Ask(new("EAT"), null, eat);
                break;
            case "drop":
                Ask(new("DROP_AVAILABLE_BAND"), null, drop, sendNoMore);
                break;
            case "remove" or "drop2" or "send" when hand.Chosen.Count == 0:
                Host.Get<AppUtil>().ShowMessage("Bạn chưa chọn bài");
                break;
            case "remove" when hand.Chosen.Count > 1:
                Host.Get<AppUtil>().ShowMessage("Bạn không được chọn quá 2 quân bài");
                break;
            case "remove":
                AskWithCards(new("REMOVE"), remove);
                break;
            case "drop2":
                AskWithCards(new("DROP_BAND"), drop2);
                break;
            case "send":
                AskWithCards(new("SEND_CARD"), send, sendNow);
                break;
        }
    }

    private void AskWithCards(OutgoingRequest request, params Button[] pressed) =>
        Ask(CurrentState?.flag == 1 ? request.WriteByte(hand.Chosen[0]) : request.WriteByteList(hand.Chosen), hand.Refuse, pressed);

    // Pressed twice, sent once.
    private void Ask(OutgoingRequest request, Action? refused, params Button[] pressed)
    {
        if (!pressed[0].Waiting)
        {
            Act(request, refused, pressed);
        }
    }

    private void ShowChoice()
    {
        remove.LooksOff = drop2.LooksOff = send.LooksOff = sendNow.LooksOff = hand.Chosen.Count == 0;
        Queue.Add(ShowMelds);
    }

    // Who lets his time run out draws in the last second.
    protected override void ShowTurn(Turn next)
    {
        const double InTime = 1;
        bool begins = IsOwn(next.Slot) && SlotOnTurn != MySlot;
        base.ShowTurn(next);
        drawing?.Stop();
        if (IsOwn(next.Slot))
        {
            drawing = UntilDestroyed.After(next.Seconds - next.Elapsed - InTime, () =>
            {
                if (CurrentState?.name == "take")
                {
                    stateBtnActions("take");
                    hasToTake = true; // it was not he himself
                }
            });
        }

        if (begins)
        {
            CallOwnTurn();
        }
    }

    protected override void StateEntered(TableState state)
    {
        const double ComesTooLate = 0.4;
        if (state.name is not ("take" or "eat" or "remove" or "drop"))
        {
            HideOwnTurn();
        }

        if (state.name is "remove" or "drop" && hasToTake)
        {
            Host.Input.HoldOff(remove.Node.Parent!, ComesTooLate); // the clock has drawn: his press may still be meant for that
        }

        hasToTake = state.name is "take" or "eat";
        Queue.Add(() => Propose(state));
    }

    // The cards that the state is about have landed by then.
    private void Propose(TableState state)
    {
        hint.Hide();
        if (state != CurrentState)
        {
            return;
        }

        ShowActs();
        if (state.name == "eat" && PileBefore(0) is { } discards)
        {
            int edible = discards.Codes[^1];
            int[] cards = [.. hand.Cards.Select(card => card.Code)];
            int[] meld = Melds.Best([.. cards, .. eaten, edible], [.. eaten, edible]).FirstOrDefault(meld => meld.Contains(edible)) ?? [];
            if (cards.Any(meld.Contains))
            {
                hint.Show(discards, [.. cards.Where(meld.Contains)]);
            }
        }
        else if (state.name == "drop" && HasLaidAll)
        {
            hand.Choose([.. hand.Cards.Select(card => card.Code).Where(card => players.Any(player => Melds.PlaceFor(card, player.melds.Codes) >= 0))]);
        }
    }

    /// <summary>The last discard before a seat's turn.</summary>
    private CardRow? PileBefore(int seat) => Enumerable.Range(1, players.Length - 1)
        .Select(back => (seat - back + players.Length) % players.Length)
        .Where(before => Seating.AtSeat(before) != null)
        .Select(before => players[before].discards)
        .FirstOrDefault(row => row.Count > 0);
}
