namespace Korval.Common.Slots;

/// <summary>A turn of the one-line slot.</summary>
public sealed record OneLineResult(string Item, int TotalMoney, string PositionWin, bool BigWin, bool Jackpot)
{
    public static OneLineResult Read(IncomingMessage message) =>
        new(message.ReadString(), message.ReadInt(), message.ReadString(), message.ReadBool(), message.ReadBool());
}

/// <summary>A turn of the red-and-black game.</summary>
public sealed record RedBlackResult(int GoldBonus, string XBonus, bool IsTrial)
{
    /// <summary>The last one of a round.</summary>
    public bool IsBlack => XBonus == "BLACK";

    public static RedBlackResult Read(IncomingMessage message) => new(message.ReadInt(), message.ReadString(), message.ReadBool());
}
