namespace Korval.Boot.Store;

/// <summary>
/// Buys Gold in the store and reports each purchase to the game server, which credits the Gold. A purchase is confirmed to the
/// store only after the server has replied. If the connection is lost before the reply, the purchase is reported again after the
/// next login.
/// </summary>
internal sealed class StorePurchases : Component, IPurchases
{
    private readonly Queue<(Purchase Purchase, Receipt Receipt)> unreportedPurchases = [];
    private bool isReporting;

    /// <summary>The ids of the products in the latest list from the game server.</summary>
    public string[] productIdBundle = [];

    private IPlatformStore? Store => Host.TryGet<IPlatformStore>();

    protected override void OnCreated()
    {
        if (Store is { } store)
        {
            store.PurchasePaid = ReportPurchase;
            UntilDestroyed.AtEnd(() => store.PurchasePaid = null);
        }

        Host.Get<ILogin>().LoggedIn.Listen(UntilDestroyed, _ => ReportPendingPurchases());
    }

    public void InitializePurchasing()
    {
        if (Store is { IsReady: false } store)
        {
            store.LoadProducts(productIdBundle);
        }
    }

    public void LoadProducts(IReadOnlyList<string> products)
    {
        productIdBundle = [.. products];
        InitializePurchasing();
    }

    public void BuyChipIAP(string product)
    {
        if (Store is not { IsReady: true } store)
        {
            Host.Get<AppUtil>().ShowMessage("Tính năng đang phát triển");
        }
        else if (!store.Buy(product))
        {
            Host.Log.Info($"The store does not offer the product '{product}' now.");
            Host.Get<AppUtil>().ShowMessage("Hiện chưa thể mua gói này trong cửa hàng.");
        }
    }

    private void ReportPendingPurchases()
    {
        foreach (Purchase purchase in Store?.PendingPurchases ?? [])
        {
            if (Receipt.Read(purchase.ReceiptJson) != null) // the player has already been informed of a receipt that cannot be read
            {
                ReportPurchase(purchase);
            }
        }

        ReportNextPurchase(); // the store may have announced purchases before the login
    }

    private void ReportPurchase(Purchase purchase)
    {
        if (Receipt.Read(purchase.ReceiptJson) is not { } receipt)
        {
            Host.Log.Warning($"The receipt for the product '{purchase.ProductId}' cannot be read, so the purchase stays pending.");
            Host.Get<AppUtil>().ShowMessage("Giao dịch không thành công");
        }
        else if (!unreportedPurchases.Contains((purchase, receipt)))
        {
            unreportedPurchases.Enqueue((purchase, receipt));
            ReportNextPurchase();
        }
    }

    // Reports one purchase at a time: the next one follows after the server has replied.
    private void ReportNextPurchase()
    {
        if (isReporting
            || !Host.Get<SessionData>().loggedIn
            || !Host.Get<RequestSender>().Socket.IsConnected
            || !unreportedPurchases.TryDequeue(out (Purchase Purchase, Receipt Receipt) next))
        {
            return;
        }

        isReporting = true;
        this.Send(
            new OutgoingRequest("RECHARGE_BY_IAP_ANDROID")
                .WriteString(next.Receipt.PackageName)
                .WriteString(next.Receipt.ProductId)
                .WriteString(next.Receipt.PurchaseToken)
                .WriteString(next.Receipt.TransactionId),
            reply =>
            {
                string gold = AppUtil.FormatThousands(reply.ReadLong());
                Store?.Confirm(next.Purchase);
                Host.Get<AppUtil>().ShowMessage(
                    $"Giao dịch thành công. Tài khoản của bạn được cộng {gold} Gold. Mã giao dịch {next.Receipt.TransactionId}");
                ContinueReporting();
            },
            () =>
            {
                if (Host.Get<RequestSender>().Socket.LastRefusal.Length > 0)
                {
                    Store?.Confirm(next.Purchase); // the server has refused the purchase, and reporting it again would not change that
                }

                ContinueReporting();
            });

        void ContinueReporting()
        {
            isReporting = false;
            ReportNextPurchase();
        }
    }
}
