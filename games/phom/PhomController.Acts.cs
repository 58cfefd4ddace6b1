using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>What the player can do on his turn.</summary>
internal sealed partial class PhomController
{
    // Two buttons can stand for one act: it looks different where another one matters more.
    private static readonly (string Button, string Action)[] acts =
    [
        ("eat", "eat"), ("take", "take"), ("take instead", "take"), ("remove", "remove"),
        ("drop", "drop"), ("drop2", "drop2"), ("send", "send"), ("send now", "send"), ("send no more", "drop"),
    ];

    private Routine? drawing;
    private bool hasTaken;

    /// <summary>
    /// "take" draws, "eat" takes the last discard, "remove" throws a card away, "drop" lays down all melds and "drop2" the
    /// chosen cards, "send" gives the chosen cards to the melds of others.
    /// </summary>
    public void stateBtnActions(string action)
    {
        switch (action)
        {
            case "take":
                hasTaken = true;
                Ask(action, new("TAKE"));
                break;
            case "eat":
                hasTaken = true;
                Ask(action, new("EAT"));
                break;
            case "drop":
                Ask(action, new("DROP_AVAILABLE_BAND"));
                break;
            case "remove" or "drop2" or "send" when hand.Chosen.Count == 0:
                if (!hand.ChooseMarked())
                {
                    Host.Get<AppUtil>().ShowMessage("Bạn chưa chọn bài");
                }

                break;
            case "remove" when hand.Chosen.Count > 1:
                Host.Get<AppUtil>().ShowMessage("Bạn không được chọn quá 2 quân bài");
                break;
            case "remove":
                AskWithCards(action, new("REMOVE"));
                break;
            case "drop2":
                AskWithCards(action, new("DROP_BAND"));
                break;
            case "send":
                AskWithCards(action, new("SEND_CARD"));
                break;
        }
    }

    private void AskWithCards(string action, OutgoingRequest request) =>
        Ask(action, CurrentState?.flag == 1 ? request.WriteByte(hand.Chosen[0]) : request.WriteByteList(hand.Chosen), hand.Refuse);

    // Pressed twice, sent once.
    private void Ask(string action, OutgoingRequest request, Action? refused = null)
    {
        Button[] buttons = [.. acts.Where(act => act.Action == action).Select(act => Node.Get<Button>(act.Button))];
        if (buttons[0].Waiting)
        {
            return;
        }

        Act(request, refused, buttons);
    }

    private void ShowChoice()
    {
        foreach (string button in (string[])["remove", "drop2", "send", "send now"])
        {
            Node.Get<Button>(button).LooksOff = hand.Chosen.Count == 0;
        }

        Queue.Add(ShowMelds);
    }

    protected override bool TurnsNeedTime => true;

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
                    hasTaken = false; // not he himself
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

        if (state.name == "remove" && !hasTaken)
        {
            Button remove = Node.Get<Button>("remove"); // in the place of the one that draws: his press may still have meant that
            remove.Usable = false;
            UntilDestroyed.After(ComesTooLate, () => remove.Usable = true);
        }

        hasTaken = false;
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
            hand.Choose([.. hand.Cards.Select(card => card.Code).Where(card => players.Any(player => Melds.PlaceFor(card, player.Melds.Codes) >= 0))]);
        }
    }

    /// <summary>The last discard before a seat's turn.</summary>
    private CardRow? PileBefore(int seat) => Enumerable.Range(1, players.Length - 1)
        .Select(back => (seat - back + players.Length) % players.Length)
        .Where(before => Seating.AtSeat(before) != null)
        .Select(before => players[before].Discards)
        .FirstOrDefault(row => row.Count > 0);
}
