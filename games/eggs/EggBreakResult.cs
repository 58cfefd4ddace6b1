namespace Korval.Games.Eggs;

/// <summary>The server's reply when the player breaks an egg.</summary>
/// <param name="WonPrize">The prize in the broken egg.</param>
/// <param name="PossiblePrizes">Prizes to show in the other eggs, with the most valuable one last.</param>
internal sealed record EggBreakResult(Prize WonPrize, IReadOnlyList<Prize> PossiblePrizes)
{
    public const int EggCount = 5;

    public static EggBreakResult Read(IncomingMessage reply)
    {
        EggBreakResult result = new(Prize.Read(reply), reply.ReadList(Prize.Read));
        reply.ReadLong();
        reply.ReadByte();
        return result;
    }

    /// <summary>Returns the prizes of all eggs: the player's own, and a random choice of possible prizes for the others.</summary>
    public Prize[] ChooseEggPrizes(int selectedEgg, Random random)
    {
        Prize[] possiblePrizes = [.. PossiblePrizes.Where(prize => !(prize.IsJackpot && WonPrize.IsJackpot))]; // there is only one jackpot
        Prize[] ordinaryPrizes = possiblePrizes.Length > 0 ? possiblePrizes[..^1] : [];
        random.Shuffle(ordinaryPrizes);
        List<Prize> eggs = [.. ordinaryPrizes.Take(EggCount - 1), .. possiblePrizes.TakeLast(1)];
        while (eggs.Count < EggCount)
        {
            eggs.Add(possiblePrizes.Length > 0 ? possiblePrizes[random.Next(possiblePrizes.Length)] : default);
        }

        Prize[] prizes = [.. eggs];
        random.Shuffle(prizes);
        prizes[selectedEgg] = WonPrize;
        return prizes;
    }
}
