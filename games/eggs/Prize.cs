namespace Korval.Games.Eggs;

/// <summary>The content of an egg.</summary>
internal readonly record struct Prize(int Gold, bool IsJackpot)
{
    public static Prize Read(IncomingMessage message) => new(message.ReadInt(), message.ReadBool());
}
