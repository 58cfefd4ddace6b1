namespace Korval.Boot.Store;

/// <summary>A purchase that the player has paid. The store keeps it until it is confirmed.</summary>
/// <param name="ProductId">The id of the product in the store.</param>
/// <param name="ReceiptJson">JSON with the data that the game server needs to credit the Gold.</param>
public sealed record Purchase(string ProductId, string ReceiptJson);

/// <summary>A store that sells Gold. On the desktop there is none yet, so nothing can be bought.</summary>
public interface IPlatformStore
{
    bool IsReady { get; }

    /// <summary>Makes products available. Each of them can be bought any number of times.</summary>
    void LoadProducts(IReadOnlyList<string> productIds);

    /// <summary>Starts a purchase. Returns false if the store does not have the product or does not sell it now.</summary>
    bool Buy(string productId);

    /// <summary>Called on the main thread when the player has paid.</summary>
    Action<Purchase>? PurchasePaid { get; set; }

    /// <summary>Purchases that are paid but not confirmed yet, including those of earlier sessions.</summary>
    IReadOnlyList<Purchase> PendingPurchases { get; }

    /// <summary>Tells the store that the game server has processed the purchase. The store no longer needs to keep it.</summary>
    void Confirm(Purchase purchase);
}
