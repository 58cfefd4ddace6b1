namespace Korval.Games.TaiXiu;

/// <summary>Betting: a side is chosen, an amount typed or taken from a chip, and confirmed.</summary>
internal sealed partial class TXControl
{
    private const long MostTyped = 999_999_999;

    public Keypad keypad = null!;
    public readonly Picture[] chips = new Picture[TaiXiuLook.Chips.Length];

    private long amount;
    private int? side;

    /// <summary>What the player had when the bets were closed, without what he has paid since: his last bet can be told late.</summary>
    private long atGate;

    /// <summary>The latest balance, by how much it differs from the one before, and when it was told.</summary>
    private (long Gold, long Change, double At) latest;

    /// <summary>What he has, without what has just come: it can be told before the word that explains it.</summary>
    private long GoldBefore => session.chipBalance - (Host.Now - latest.At < 1 ? Math.Max(0, latest.Change) : 0);

    /// <summary>A chip that was taken before a side was chosen.</summary>
    private int? chip;

    /// <param name="key">A digit, one of <see cref="PadKey"/>, or an amount.</param>
    public void OpenVirtualKeyBoard(int key)
    {
        if (round.Phase != Phase.Bet)
        {
            return;
        }

        switch (key)
        {
            case PadKey.Tai or PadKey.Xiu:
                Choose(key == PadKey.Tai ? Round.Tai : Round.Xiu);
                break;
            case PadKey.Close:
                CloseKeypad();
                break;
            case PadKey.Confirm when side is { } chosen:
                CloseKeypad();
                round.Bet(amount, chosen);
                break;
            case PadKey.Delete:
                Type(amount / 10);
                break;
            case PadKey.Clear:
                Type(0);
                break;
            case PadKey.Zeros:
                Type(amount * 1000);
                break;
            case >= 0 and <= 9:
                Type(amount * 10 + key);
                break;
            case >= 1000 when side == null:
                Take(chip == key ? null : key);
                break;
            case >= 1000:
                Type(key);
                break;
        }
    }

    private void Choose(int chosen)
    {
        side = halves.Chosen = chosen;
        Type(chip ?? 0);
        Take(null);
        ShowEntries();
        if (window.IsSmall || !keypad.IsOn) // else it stays where it has come
        {
            keypad.Put(chosen, window.IsSmall);
        }

        window.ShowBeside(keypad.Node);
        keypad.TakeKeys();
    }

    // What would be too long to type changes nothing.
    private void Type(long typed)
    {
        if (side is not { } chosen || typed > MostTyped)
        {
            return;
        }

        amount = typed;
        sides[chosen].Typed = typed;
        keypad.Show(chosen, typed);
    }

    private void Take(int? taken)
    {
        chip = taken;
        for (int i = 0; i < TaiXiuLook.Chips.Length; i++)
        {
            (int gold, string name) = TaiXiuLook.Chips[i];
            chips[i].Name = $"feast/chip-{name}{(gold == taken ? "-selected" : "")}";
        }
    }

    private void CloseKeypad()
    {
        if (side != null)
        {
            side = halves.Chosen = null;
            window.HideBeside();
            ShowEntries();
        }
    }

    private void ShowEntries()
    {
        for (int i = 0; i < sides.Length; i++)
        {
            sides[i].ShowEntry(round.Phase == Phase.Bet, isChosen: side == i, isSettled: round.Phase == Phase.ShowResult && !resultCovered);
        }
    }

    private void OnBalance()
    {
        if (session.chipBalance != latest.Gold)
        {
            latest = (session.chipBalance, session.chipBalance - latest.Gold, Host.Now);
            atGate = Math.Min(atGate, session.chipBalance);
        }
    }

    private void OnRefund()
    {
        ShowPots(atOnce: false);
        if (round.Refund is ( > 0 and var gold, var on))
        {
            // Else the server has told of it; a match can have cost or brought something since.
            if (2 * (session.chipBalance - (round.Phase == Phase.SellGate ? atGate : GoldBefore)) < gold)
            {
                session.UpdateBalance("chip", session.chipBalance + gold);
                Host.Get<GameRegistry>().Table?.balanceChanged(-1, session.chipBalance, session.manBalance);
            }

            HoldWins(after: 2 * MoneyManager.Behind); // not what comes back to him
            notice.Show($"Trả lại <color=gold>{AppUtil.FormatGrouped(gold)} Gold</color> cửa {(on == Round.Tai ? "TÀI" : "XỈU")}", seconds: 4);
        }
    }

    /// <param name="open">Else bets are closed, and who lifts the bowl is settled. Chips are of no use before either.</param>
    private void OpenStakes(bool open)
    {
        (stakes.Locked, lifting.Locked) = (round.Phase != Phase.Bet, !open);
        notice.ShowStakes();
    }
}
