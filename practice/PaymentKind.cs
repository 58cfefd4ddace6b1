namespace Korval.Practice;

/// <summary>A kind of payment outside of games. The history lists each kind like a game.</summary>
/// <param name="Code">Identifies the kind in stored entries and requests, like the code of a game.</param>
/// <param name="Title">The name that players see.</param>
public sealed record PaymentKind(string Code, string Title)
{
    public static readonly PaymentKind
        Transfer = new("transfer", "Chuyển Gold"), Recharge = new("recharge", "Nạp Gold"),
        Gift = new("gift", "Quà tặng"), Reward = new("reward", "Đổi thưởng");
}
