using Korval.CardTable;

namespace Korval.Games.Chan;

/// <summary>Chắn: a card game for four with long, narrow cards. The server plays all four hands, and players only watch.</summary>
public static class ChanGame
{
    public static readonly CardGameInfo Info = new("chan", "Chắn", "tiles/chan", "#9ADB7A #3F9048 #154430")
    {
        Scene = "Chan",
        Seats = 4,
        WriteTableOptions = WriteTableOptions,
        QuickChatTexts = ["Bình tĩnh", "Ôi thôi chết rồi", "Chờ ù, hehe", "Ăn đê", "Xin chào", "Nhất đi nhì ù", "Mình xin", "Đánh nhanh đê"],
    };

    /// <summary>The 30 different cards: three suits with the numbers 1 to 10.</summary>
    public static readonly CardDeck Deck = new(60, 200, 8, "longcards/back",
        [
            .. ((string[])["coin", "string", "wen"])
                .SelectMany(static suit => Enumerable.Range(1, 10).Select(number => $"longcards/{suit}-{number}")),
        ]);

    /// <summary>Gives identical cards the same code. In messages, their codes differ by a multiple of 30.</summary>
    public static int[] NormalizeCardCodes(IEnumerable<int> codes) => [.. codes.Select(static code => code < 0 ? code : code % 30)];

    public static void Add(Host host) => host.Get<GameRegistry>().AddScreenGame(Info, ChanLook.MakeNode);

    private static void WriteTableOptions(OutgoingRequest request, TableOptions options)
    {
        if (!options.IsRequestedByPlayer) // the server expects no options for a table that the player has created
        {
            CardGameInfo.WriteOptionList(request, ("formattedName", ""), ("password", ""), ("pigType", "1"), ("restriction", "0"));
        }
    }
}
