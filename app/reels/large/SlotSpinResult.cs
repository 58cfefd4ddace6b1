namespace Korval.Reels;

/// <summary>The result of a spin of a large slot, as sent by the server.</summary>
public sealed record SlotSpinResult
{
    /// <summary>The symbols in all cells. A cell whose symbol is missing or unknown keeps its previous symbol.</summary>
    public required IReadOnlyList<int> Symbols { get; init; }
    public required IReadOnlyList<LineResult> WinningLines { get; init; }
    public required int WinAmount { get; init; }

    /// <summary>The size of the bonus that the spin has won, or 0. See <see cref="BonusRound.BonusSize"/>.</summary>
    public required int BonusSize { get; init; }
    public required bool IsBigWin { get; init; }
    public required bool IsJackpot { get; init; }

    /// <summary>The number of free spins that the player has after this spin.</summary>
    public required int RemainingFreeSpins { get; init; }
    public required bool IsTrial { get; init; }

    public static SlotSpinResult Read(IncomingMessage reply)
    {
        List<int> symbols = reply.ReadList(static cell => cell.ReadByte() - 1);
        List<LineResult> lines = reply.ReadList(LineResult.Read);
        int winAmount = reply.ReadInt();
        reply.ReadByte(); // skips a number of free spins that servers count in different ways
        int bonusSize = reply.ReadByte();
        bool isBigWin = reply.ReadBool();
        bool isJackpot = reply.ReadBool();
        return new()
        {
            Symbols = symbols,
            WinningLines =
            [
                .. lines.Where(static line => line.Line is >= 0 and < PayLines.Count)
                    .GroupBy(static line => line.Line)
                    .Select(static results => results.Last()),
            ],
            WinAmount = winAmount,
            BonusSize = bonusSize,
            IsBigWin = isBigWin,
            IsJackpot = isJackpot,
            RemainingFreeSpins = reply.ReadInt(),
            IsTrial = reply.ReadBool(),
        };
    }
}
