using Korval.MiniGames;

namespace Korval.Reels;

/// <summary>The parts of a large slot's screen that its game controls.</summary>
internal sealed record SlotParts(
    ReelSet Reels, WinDisplay WinDisplay, SlotControlBar ControlBar, JackpotLabel JackpotLabel, BetChoice BetChoice, LineChoice LineChoice);
