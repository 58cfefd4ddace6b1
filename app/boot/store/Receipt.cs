using System.Text.Json;

namespace Korval.Boot.Store;

/// <summary>What a store's receipt says of a purchase.</summary>
internal sealed record Receipt(string PackageName, string ProductId, string PurchaseToken, string TransactionId)
{
    /// <summary>None for a receipt that cannot be read. Its inner parts are JSON texts of their own.</summary>
    public static Receipt? Read(string text)
    {
        try
        {
            using JsonDocument receipt = JsonDocument.Parse(text);
            using JsonDocument payload = JsonDocument.Parse(GetText(receipt, "Payload"));
            using JsonDocument purchase = JsonDocument.Parse(GetText(payload, "json"));
            return new(GetText(purchase, "packageName"), GetText(purchase, "productId"), GetText(purchase, "purchaseToken"), GetText(receipt, "TransactionID"));
        }
        catch (Exception fault) when (fault is JsonException or KeyNotFoundException or InvalidOperationException)
        {
            return null;
        }
    }

    private static string GetText(JsonDocument from, string name) =>
        from.RootElement.GetProperty(name).GetString() ?? throw new JsonException($"'{name}' is empty.");
}
