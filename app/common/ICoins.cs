using System.Numerics;

namespace Korval.Common;

public interface ICoins
{
    /// <summary>Coins from one point of the canvas to another (y upward): "line", "volcano" or "fireWorks".</summary>
    void flyCoins(string kind, int count, Vector2 from, Vector2 to, double delay = 0, Node? holder = null);

    /// <summary>Takes away all coins that are still in the air.</summary>
    void delCoins();
}
