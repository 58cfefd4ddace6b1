namespace Korval.Practice;

/// <summary>The slot machine has not been delivered yet, but everybody knows already who is best at it.</summary>
internal sealed class SlotMachine(PracticeServer server) : WindowGame(server, new("slotmachine", "Slot Machine") { RankingKey = "slotmachine3" });
