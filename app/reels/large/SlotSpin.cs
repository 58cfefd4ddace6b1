namespace Korval.Reels;

/// <summary>A turn of a large slot as the server has played it.</summary>
public sealed record SlotSpin
{
    /// <summary>For all cells; what is missing or unknown costs its cell alone.</summary>
    public required IReadOnlyList<int> Symbols { get; init; }
    public required IReadOnlyList<WonLine> Lines { get; init; }
    public required int Won { get; init; }

    /// <summary>Plays of the bonus game that it has brought.</summary>
    public required int Bonus { get; init; }
    public required bool BigWin { get; init; }
    public required bool Jackpot { get; init; }

    /// <summary>How many spins the player has free from now on.</summary>
    public required int Free { get; init; }
    public required bool Trial { get; init; }

    public static SlotSpin Read(IncomingMessage answer)
    {
        List<int> symbols = answer.ReadList(static cell => cell.ReadByte() - 1);
        List<WonLine> lines = answer.ReadList(WonLine.Read);
        int won = answer.ReadInt();
        answer.ReadByte(); // free spins too, but servers count them differently here
        (int bonus, bool big, bool jackpot) = (answer.ReadByte(), answer.ReadBool(), answer.ReadBool());
        return new()
        {
            Symbols = symbols,
            Lines = [.. lines.Where(static line => line.Line is >= 0 and < PayLines.Count).GroupBy(static line => line.Line).Select(static same => same.Last())],
            Won = won,
            Bonus = bonus,
            BigWin = big,
            Jackpot = jackpot,
            Free = answer.ReadInt(),
            Trial = answer.ReadBool(),
        };
    }
}
