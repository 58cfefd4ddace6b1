namespace Korval.Reels;

/// <summary>A turn of a large slot as the server has played it.</summary>
public sealed record SlotSpin
{
    /// <summary>For all cells; what is missing or unknown costs its cell alone.</summary>
    public required IReadOnlyList<int> Symbols { get; init; }
    public required IReadOnlyList<LineResult> Lines { get; init; }
    public required int WinAmount { get; init; }

    /// <summary>Plays of the bonus game that it has brought.</summary>
    public required int BonusMultiplier { get; init; }
    public required bool IsBigWin { get; init; }
    public required bool IsJackpot { get; init; }

    /// <summary>How many spins the player has free from now on.</summary>
    public required int RemainingFreeSpins { get; init; }
    public required bool IsTrial { get; init; }

    public static SlotSpin Read(IncomingMessage answer)
    {
        List<int> symbols = answer.ReadList(static cell => cell.ReadByte() - 1);
        List<LineResult> lines = answer.ReadList(LineResult.Read);
        int won = answer.ReadInt();
        answer.ReadByte(); // free spins too, but servers count them differently here
        (int bonus, bool big, bool jackpot) = (answer.ReadByte(), answer.ReadBool(), answer.ReadBool());
        return new()
        {
            Symbols = symbols,
            Lines = [.. lines.Where(static line => line.Line is >= 0 and < PayLines.Count).GroupBy(static line => line.Line).Select(static same => same.Last())],
            WinAmount = won,
            BonusMultiplier = bonus,
            IsBigWin = big,
            IsJackpot = jackpot,
            RemainingFreeSpins = answer.ReadInt(),
            IsTrial = answer.ReadBool(),
        };
    }
}
