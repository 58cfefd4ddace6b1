namespace Korval.Common;

/// <summary>Gold from the store of the player's platform.</summary>
public interface IPurchases
{
    /// <summary>The store's names of what the server credits now; the store is opened with them.</summary>
    void LoadProducts(IReadOnlyList<string> products);

    /// <summary>Starts a purchase, or tells the player why there is none.</summary>
    void BuyChipIAP(string product);
}
