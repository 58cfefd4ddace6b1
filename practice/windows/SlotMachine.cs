namespace Korval.Practice;

/// <summary>A game that is not available yet. It is registered here because clients already ask for its ranking.</summary>
internal sealed class SlotMachine(PracticeServer server) : WindowGame(server, new("slotmachine", "Slot Machine") { RankingKey = "slotmachine3" });
