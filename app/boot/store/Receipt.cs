using System.Text.Json;

namespace Korval.Boot.Store;

/// <summary>The data from a store's receipt that the game server needs.</summary>
internal sealed record Receipt(string PackageName, string ProductId, string PurchaseToken, string TransactionId)
{
    /// <summary>Returns null if the receipt cannot be read. Some of its JSON values are strings that contain JSON themselves.</summary>
    public static Receipt? Read(string text)
    {
        try
        {
            using JsonDocument receipt = JsonDocument.Parse(text);
            using JsonDocument payload = JsonDocument.Parse(GetText(receipt, "Payload"));
            using JsonDocument purchase = JsonDocument.Parse(GetText(payload, "json"));
            return new(
                GetText(purchase, "packageName"),
                GetText(purchase, "productId"),
                GetText(purchase, "purchaseToken"),
                GetText(receipt, "TransactionID"));
        }
        catch (Exception fault) when (fault is JsonException or KeyNotFoundException or InvalidOperationException)
        {
            return null;
        }
    }

    private static string GetText(JsonDocument document, string name) =>
        document.RootElement.GetProperty(name).GetString() ?? throw new JsonException($"The receipt contains no text for '{name}'.");
}
