namespace Korval.Games.Eggs;

/// <summary>The answer to a stroke.</summary>
/// <param name="Own">What the broken egg holds.</param>
/// <param name="All">What eggs can hold; the last one is the most tempting.</param>
internal sealed record Broken(Prize Own, IReadOnlyList<Prize> All)
{
    public const int Eggs = 5;

    public static Broken Read(IncomingMessage answer)
    {
        Broken broken = new(Prize.Read(answer), answer.ReadList(Prize.Read));
        answer.ReadLong();
        answer.ReadByte();
        return broken;
    }

    /// <summary>Fills all eggs: the player's with his prize, the others with some of what can be in them.</summary>
    public Prize[] Fill(int tapped, Random random)
    {
        Prize[] possible = [.. All.Where(prize => !(prize.IsJackpot && Own.IsJackpot))]; // there is only one
        Prize[] common = possible.Length > 0 ? possible[..^1] : [];
        random.Shuffle(common);
        List<Prize> eggs = [.. common.Take(Eggs - 1), .. possible.TakeLast(1)];
        while (eggs.Count < Eggs)
        {
            eggs.Add(possible.Length > 0 ? possible[random.Next(possible.Length)] : default);
        }

        Prize[] filled = [.. eggs];
        random.Shuffle(filled);
        filled[tapped] = Own;
        return filled;
    }
}
