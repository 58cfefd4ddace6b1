namespace Korval.Common;

/// <summary>The jackpots of a game, by bet.</summary>
public sealed record GamePots(string Game, IReadOnlyList<(int Bet, int Pot)> Pots)
{
    public static GamePots Read(IncomingMessage message)
    {
        string game = message.ReadString();
        return new(game, message.ReadList(message.ReadByte(), static pair => (pair.ReadInt(), pair.ReadInt())));
    }

    /// <summary>The whole list of all games.</summary>
    public static List<GamePots> ReadAll(IncomingMessage message) => message.ReadList(message.ReadByte(), Read);

    /// <summary>The jackpots of one game; none when the list does not name it.</summary>
    public static GamePots? Of(IncomingMessage message, string game) => ReadAll(message).Find(pots => pots.Game == game);
}
