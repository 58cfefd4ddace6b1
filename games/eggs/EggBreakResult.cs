namespace Korval.Games.Eggs;

/// <summary>The answer to a stroke.</summary>
/// <param name="OwnPrize">What the broken egg holds.</param>
/// <param name="PossiblePrizes">What eggs can hold; the last one is the most tempting.</param>
internal sealed record EggBreakResult(Prize OwnPrize, IReadOnlyList<Prize> PossiblePrizes)
{
    public const int Eggs = 5;

    public static EggBreakResult Read(IncomingMessage answer)
    {
        EggBreakResult broken = new(Prize.Read(answer), answer.ReadList(Prize.Read));
        answer.ReadLong();
        answer.ReadByte();
        return broken;
    }

    /// <summary>Fills all eggs: the player's with his prize, the others with some of what can be in them.</summary>
    public Prize[] FillEggs(int tappedEgg, Random random)
    {
        Prize[] possible = [.. PossiblePrizes.Where(prize => !(prize.IsJackpot && OwnPrize.IsJackpot))]; // there is only one
        Prize[] common = possible.Length > 0 ? possible[..^1] : [];
        random.Shuffle(common);
        List<Prize> eggs = [.. common.Take(Eggs - 1), .. possible.TakeLast(1)];
        while (eggs.Count < Eggs)
        {
            eggs.Add(possible.Length > 0 ? possible[random.Next(possible.Length)] : default);
        }

        Prize[] filled = [.. eggs];
        random.Shuffle(filled);
        filled[tappedEgg] = OwnPrize;
        return filled;
    }
}
