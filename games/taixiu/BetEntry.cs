namespace Korval.Games.TaiXiu;

/// <summary>The bet that the player is preparing. The player selects a side and then an amount, or a chip and then a side.</summary>
internal sealed class BetEntry
{
    private const long MaxAmount = 999_999_999;

    /// <summary>The side on which the player wants to bet; null while no bet is being entered.</summary>
    public int? Side { get; private set; }
    public long Amount { get; private set; }

    /// <summary>The chip that the player selected before a side. Its value becomes the first amount.</summary>
    public int? Chip { get; private set; }

    public Action Changed { get; set; } = static () => { };

    public void SelectSide(int side)
    {
        Side = side;
        Amount = Chip ?? 0;
        Chip = null;
        Changed();
    }

    /// <summary>Sets the amount if a side is selected. Otherwise selects the chip, or deselects it if it was selected.</summary>
    public void ClickChip(int gold)
    {
        if (Side == null)
        {
            Chip = Chip == gold ? null : gold;
            Changed();
        }
        else
        {
            SetAmount(gold);
        }
    }

    public void AppendDigit(int digit) => SetAmount(Amount * 10 + digit);

    public void AppendThreeZeros() => SetAmount(Amount * 1000);

    public void DeleteDigit() => SetAmount(Amount / 10);

    public void ClearAmount() => SetAmount(0);

    // An amount with too many digits is ignored.
    private void SetAmount(long amount)
    {
        if (Side != null && amount <= MaxAmount)
        {
            Amount = amount;
            Changed();
        }
    }

    /// <summary>Called when the bet has been sent or is no longer wanted.</summary>
    public void End()
    {
        Side = null;
        Changed();
    }
}
