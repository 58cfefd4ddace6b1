/*
 * Buys Gold through a fake store and compares the player's account on the server with what the
 * store was told. A purchase stays in the store's pending list until the client confirms it, and
 * the client works through that list again at a login. The steps list is shared by the store and a
 * server hook, so it shows the order of reporting and confirming.
 */
using Korval.Boot.Store;
using Korval.Common;
using Korval.Practice;

namespace Korval.Tests.Boot;

/// <summary>Tests that players receive the Gold of each paid purchase exactly once.</summary>
public sealed class PurchaseTests : IDisposable
{
    private readonly List<string> steps = [];
    private readonly FakeStore store;
    private readonly TestClient client;

    public PurchaseTests()
    {
        // Created before the client, because the host registers it while the client is being
        // built.
        store = new() { Steps = steps };
        client = TestClient.CreateFullClient(configureHost: host =>
        {
            host.Add<IPlatformStore>(store);
            host.Scenes.Add("Lobby", static () => new("Lobby", Box.FillParent));
        });
        client.LogIn();
    }

    public void Dispose() => client.Dispose();

    private StorePurchases Purchases => client.Host.Engine.Get<StorePurchases>();
    private string Message => client.Host.Root.Find("message") is { ActiveInTree: true } box ? box.Find("text")!.Get<Label>().PlainText : "";

    /// <summary>
    /// JSON inside JSON: the payload is a string that holds an object, whose "json" is again a
    /// string holding an object. Each level therefore passes through ToJsonString, which adds
    /// quotes and escapes the inner ones. The token is inserted as raw JSON, so "null" gives a real
    /// null and a text needs its own quotes.
    /// </summary>
    private static string CreateReceipt(string transaction, string token = "\"token\"") => $$"""
        { "Store": "s", "TransactionID": "{{transaction}}", "Payload": {{ToJsonString($$"""{ "json": {{ToJsonString($$"""{ "packageName": "korval", "productId": "gold_20k", "purchaseToken": {{token}} }""")}} }""")}} }
        """;

    private static string ToJsonString(string text) => System.Text.Json.JsonSerializer.Serialize(text);

    /// <summary>
    /// The order matters: the store is ready only after it has been given products, and it reads
    /// NextReceipt during the purchase.
    /// </summary>
    private void Buy(string receipt)
    {
        Purchases.productIdBundle = ["gold_20k"];
        Purchases.InitializePurchasing();
        store.NextReceipt = receipt;
        Purchases.BuyChipIAP("gold_20k");
        client.Host.Advance(0.4);
    }

    [Fact]
    public void A_purchase_is_confirmed_to_the_store_after_the_Gold_is_credited()
    {
        client.Server.Options.ShouldRefuseCommand = command =>
        {
            steps.AddRange(command == "RECHARGE_BY_IAP_ANDROID" ? ["reported"] : []);
            return false;
        };
        Buy(CreateReceipt("T-1"));
        // If the store were told first, a connection lost in between would cost the player the
        // Gold.
        Assert.Equal(["reported", "confirmed"], steps);
        Assert.Equal(Accounts.InitialGold + 200_000, client.Account!.Gold);
        Assert.Equal("Giao dịch thành công. Tài khoản của bạn được cộng 200,000 Gold. Mã giao dịch T-1", Message);
    }

    [Fact]
    public void A_purchase_refused_by_the_server_is_not_sent_again()
    {
        client.Server.Options.ShouldRefuseCommand = static command => command == "RECHARGE_BY_IAP_ANDROID";
        Buy(CreateReceipt("T-1"));
        // A refusal is final: the purchase is confirmed without Gold, so it no longer waits in the
        // store.
        Assert.Equal(["confirmed"], steps);
        Assert.Equal(Accounts.InitialGold, client.Account!.Gold);
    }

    [Fact]
    public void A_purchase_interrupted_by_a_disconnection_is_credited_once()
    {
        client.Server.Options.ShouldRefuseCommand = command =>
        {
            if (command == "RECHARGE_BY_IAP_ANDROID")
            {
                // Breaks the connection just as the report arrives. The client gets no reply and
                // must not confirm, so T-1 stays pending.
                client.BreakConnection();
            }

            return false;
        };
        Buy(CreateReceipt("T-1"));
        Assert.Empty(steps);
        client.Server.Options.ShouldRefuseCommand = null;
        // A second purchase waits beside T-1, so the login credits two times 200,000 Gold.
        store.Pending.Add(new("gold_20k", CreateReceipt("T-2")));
        client.Host.Click("disconnected/act");
        client.Host.Advance(1);
        client.LogIn();
        client.Host.Advance(0.4);
        Assert.Equal(["confirmed", "confirmed"], steps);
        Assert.Equal(Accounts.InitialGold + 400_000, client.Account!.Gold);
        // The store offers T-2 once more, and the raised event makes the client look at it again.
        // The Gold must not change, as this transaction has been credited.
        store.Pending.Add(new("gold_20k", CreateReceipt("T-2")));
        client.Host.Engine.Get<ILogin>().LoggedIn.Raise(1);
        client.Host.Advance(0.4);
        Assert.Equal(Accounts.InitialGold + 400_000, client.Account!.Gold);
    }

    [Fact]
    public void A_purchase_paid_before_the_login_is_credited_after_the_login()
    {
        // Takes the client back to the state before the login. The payment arrives then, and has
        // to wait.
        client.Host.Engine.Get<IAppReset>().ResetApp();
        client.Host.RunFrame();
        store.Pending.Add(new("gold_20k", CreateReceipt("T-1")));
        store.PurchasePaid!(store.Pending[0]);
        client.Host.Advance(1);
        Assert.Empty(steps);
        client.LogIn();
        client.Host.Advance(0.4);
        Assert.Equal(["confirmed"], steps);
        Assert.Equal(Accounts.InitialGold + 200_000, client.Account!.Gold);
    }

    [Theory]
    [InlineData("no receipt")]
    [InlineData("{ \"TransactionID\": \"T-1\", \"Payload\": null }")]
    [InlineData("[]")]
    [InlineData(null)]
    public void A_purchase_with_an_unreadable_receipt_stays_pending(string? receipt)
    {
        // The null row stands for a well-formed receipt whose token is null; it is built here
        // because an attribute accepts only constants.
        Buy(receipt ?? CreateReceipt("T-1", token: "null"));
        Assert.Equal("Giao dịch không thành công", Message);
        Assert.Single(store.Pending);
    }

    [Fact]
    public void Buying_without_a_store_shows_a_message()
    {
        // InitializePurchasing has not been called, so the store is not ready.
        Purchases.BuyChipIAP("gold_20k");
        Assert.Equal("Tính năng đang phát triển", Message);
    }

    private sealed class FakeStore : IPlatformStore
    {
        public required List<string> Steps { get; init; }
        public string NextReceipt { get; set; } = "";
        public List<Purchase> Pending { get; } = [];
        public bool IsReady { get; private set; }
        public Action<Purchase>? PurchasePaid { get; set; }
        IReadOnlyList<Purchase> IPlatformStore.PendingPurchases => Pending;

        public void LoadProducts(IReadOnlyList<string> products) => IsReady = products.Count > 0;

        public bool Buy(string product)
        {
            Purchase purchase = new(product, NextReceipt);
            // Added before the event is raised, because the client may confirm within the handler.
            // In the other order, a confirmed purchase would stay in the list.
            Pending.Add(purchase);
            PurchasePaid?.Invoke(purchase);
            return true;
        }

        public void Confirm(Purchase purchase)
        {
            Steps.Add("confirmed");
            Pending.Remove(purchase);
        }
    }
}
