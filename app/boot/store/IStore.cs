namespace Korval.Boot.Store;

/// <summary>A purchase that the store has taken money for; it is kept there until it is confirmed.</summary>
/// <param name="Product">The product's name in the store.</param>
/// <param name="Receipt">JSON: what the game server needs to credit it.</param>
public sealed record Purchase(string Product, string Receipt);

/// <summary>A store that sells Gold. The desktop has none as yet: then nothing is sold.</summary>
public interface IStore
{
    bool IsReady { get; }

    /// <summary>Makes products ready to be bought, again and again.</summary>
    void LoadProducts(IReadOnlyList<string> products);

    /// <summary>False when the store does not have the product, or does not sell it now.</summary>
    bool Buy(string product);

    /// <summary>Told on the main thread when a purchase has been paid.</summary>
    Action<Purchase>? Bought { get; set; }

    /// <summary>Paid, but not confirmed yet: from earlier runs too.</summary>
    IReadOnlyList<Purchase> PendingPurchases { get; }

    /// <summary>The Gold is on the player's account; the store may forget the purchase.</summary>
    void Confirm(Purchase purchase);
}
