namespace Korval.Practice;

/// <summary>A game that is not available yet. It is registered here because clients already request its ranking.</summary>
internal sealed class SlotMachine(PracticeServer server)
    : WindowGame(server, new("slotmachine", "Slot Machine") { RankingKey = "slotmachine3" });
