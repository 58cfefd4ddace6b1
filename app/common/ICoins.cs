using System.Numerics;

namespace Korval.Common;

public interface ICoins
{
    /// <summary>Animates coins that fly from one point of the canvas to another. The y coordinates count upwards.</summary>
    /// <param name="kind">"line", or "volcano" or "fireWorks", which use only the count and the first point.</param>
    void flyCoins(string kind, int count, Vector2 from, Vector2 to, double delay = 0, Node? holder = null);

    /// <summary>Removes all coins that are still flying.</summary>
    void delCoins();
}
