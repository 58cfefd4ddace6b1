/*
 * Registers a list command and a buy command for each of two platforms, all served from one
 * product table. A buy request goes through CreditPurchase, which throws a refusal before it has
 * changed anything, or else replies and credits the Gold through the cashier. The transactions
 * kept in each account's Purchases decide whether a report still leads to a credit.
 */
using Korval.Net;

namespace Korval.Practice;

/// <summary>The store, which sells play money. Each purchase is credited only once, even if several accounts report it.</summary>
internal static class Shop
{
    /// <summary>
    /// A buy request must match Product exactly, including case. Price only goes into the list; the
    /// credit uses Gold.
    /// </summary>
    private static readonly (string Product, long Price, long Gold)[] products =
    [
        ("gold_20k", 22_000, 200_000), ("gold_50k", 55_000, 520_000), ("gold_100k", 109_000, 1_080_000),
        ("gold_200k", 219_000, 2_200_000), ("gold_500k", 549_000, 5_600_000),
    ];

    public static void RegisterCommands(PracticeServer server)
    {
        foreach (string platform in (ReadOnlySpan<string>)["ANDROID", "IOS"])
        {
            string listCommand = $"RECHARGE_BY_IAP_{platform}_LIST";
            string buyCommand = "RECHARGE_BY_IAP_" + platform;
            server.OnPlayerCommand(listCommand, (session, _) => session.Reply(listCommand, reply => reply
                .WriteList(products, static (row, product) => row
                    .WriteString(product.Product).WriteLong(product.Price).WriteLong(product.Gold))));
            server.OnPlayerCommand(buyCommand, (session, request) => CreditPurchase(session, request, buyCommand));
        }
    }

    private static void CreditPurchase(Session session, IncomingMessage request, string command)
    {
        // Fields are read in sequence, so this one is skipped to reach the product name.
        request.ReadString();
        string name = request.ReadString();
        string token = request.ReadString();
        string transaction = request.ReadString();
        (string? product, _, long gold) = products.FirstOrDefault(product => product.Product == name);
        // For an unknown name, FirstOrDefault yields a default tuple, whose Product is null.
        if (product == null || token.Length == 0 || transaction.Length == 0)
        {
            throw new RefusedException("Giao dịch không hợp lệ.");
        }

        Account account = session.Player;
        // The player's own account is left out, so that a repeated report from it still gets a
        // normal reply.
        if (session.Server.Accounts.All.Any(other => other != account && other.Purchases.Contains(transaction)))
        {
            throw new RefusedException("Giao dịch này đã được cộng vào một tài khoản khác.");
        }

        session.Reply(command, reply => reply.WriteLong(gold));
        // Add returns false for a transaction this account already holds: reporting one gold_20k
        // purchase twice brings two replies with 200,000 but one credit.
        if (account.Purchases.Add(transaction))
        {
            session.Server.Cashier.Credit(account, PaymentKind.Recharge, gold);
        }
    }
}
