using Korval.MiniGames;

namespace Korval.Reels;

/// <summary>The parts of a large slot's screen that its game controls.</summary>
internal sealed record SlotParts
{
    public required ReelSet Reels { get; init; }
    public required WinDisplay WinDisplay { get; init; }
    public required SlotControlBar ControlBar { get; init; }
    public required JackpotLabel JackpotLabel { get; init; }
    public required Action OpenBetPicker { get; init; }
    public required LineChoice LineChoice { get; init; }
}
