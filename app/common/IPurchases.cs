namespace Korval.Common;

/// <summary>Sells Gold through the store of the player's platform.</summary>
public interface IPurchases
{
    /// <summary>Opens the store with the products that the server accepts at present.</summary>
    void LoadProducts(IReadOnlyList<string> products);

    /// <summary>Starts a purchase. If that is impossible, shows the reason.</summary>
    void BuyChipIAP(string product);
}
