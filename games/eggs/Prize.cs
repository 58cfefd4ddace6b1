namespace Korval.Games.Eggs;

/// <summary>What lies in an egg.</summary>
internal readonly record struct Prize(int Gold, bool IsJackpot)
{
    public static Prize Read(IncomingMessage message) => new(message.ReadInt(), message.ReadBool());
}
