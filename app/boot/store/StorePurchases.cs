namespace Korval.Boot.Store;

/// <summary>
/// Buys Gold in the store and has it credited by the game server. Only when that has answered is the purchase confirmed to
/// the store, so that a lost link costs nobody his money: what is pending is reported again with the next login.
/// </summary>
public sealed class StorePurchases : Component, IPurchases
{
    private readonly Queue<(Purchase Purchase, Receipt Receipt)> unreportedPurchases = [];
    private bool isReporting;

    /// <summary>The store's names of what the server credits, as it listed them last.</summary>
    public string[] productIdBundle = [];

    private IStore? Store => Host.TryGet<IStore>();

    protected override void OnCreated()
    {
        if (Store is { } store)
        {
            store.Bought = Report;
            UntilDestroyed.AtEnd(() => store.Bought = null);
        }

        Host.Get<ILogin>().LoggedIn.Listen(UntilDestroyed, _ => ReportPending());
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
            Host.Log.Info($"'{product}' is not for sale at present.");
            Host.Get<AppUtil>().ShowMessage("Hiện chưa thể mua gói này trong cửa hàng.");
        }
    }

    private void ReportPending()
    {
        foreach (Purchase purchase in Store?.PendingPurchases ?? [])
        {
            if (Receipt.Read(purchase.Receipt) != null) // the player has been told of the others when he bought
            {
                Report(purchase);
            }
        }

        ReportNext(); // the store can have handed one over before anybody was there to get it
    }

    private void Report(Purchase purchase)
    {
        if (Receipt.Read(purchase.Receipt) is not { } receipt)
        {
            Host.Log.Warning($"The receipt of '{purchase.Product}' cannot be read; the purchase stays pending.");
            Host.Get<AppUtil>().ShowMessage("Giao dịch không thành công");
        }
        else if (!unreportedPurchases.Contains((purchase, receipt)))
        {
            unreportedPurchases.Enqueue((purchase, receipt));
            ReportNext();
        }
    }

    // One at a time: each is settled with the store before the next.
    private void ReportNext()
    {
        if (isReporting || !Host.Get<SessionData>().loggedIn || !Host.Get<RequestSender>().Socket.IsConnected || !unreportedPurchases.TryDequeue(out (Purchase Purchase, Receipt Receipt) next))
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
                long gold = reply.ReadLong();
                Store?.Confirm(next.Purchase);
                Host.Get<AppUtil>().ShowMessage($"Giao dịch thành công. Tài khoản của bạn được cộng {AppUtil.FormatThousands(gold)} Gold. Mã giao dịch {next.Receipt.TransactionId}");
                ContinueReporting();
            },
            () =>
            {
                if (Host.Get<RequestSender>().Socket.LastRefusal.Length > 0)
                {
                    Store?.Confirm(next.Purchase); // the server has decided; to ask again changes nothing
                }

                ContinueReporting();
            });

        void ContinueReporting()
        {
            isReporting = false;
            ReportNext();
        }
    }
}
