using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>Chắn: four hands of long cards that players watch. The server plays them.</summary>
public static class ChanGame
{
    /// <summary>Three suits from 1 to 10; codes go on from the beginning after 30.</summary>
    public static readonly CardDeck LongCards = new(60, 200, 8, "longcards/back",
        [.. ((string[])["coin", "string", "wen"]).SelectMany(static suit => Enumerable.Range(1, 10).Select(number => $"longcards/{suit}-{number}"))]);

    public static void Add(Host host) => host.Get<GameRegistry>().AddTable("chan", "Chan", ChanLook.Make);
}
