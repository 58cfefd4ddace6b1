using System.Globalization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// The ways to buy Gold, without real money. A phone card is valid if its code begins with 9 and contains only digits; it works once. A
/// gift code consists of KORVAL and four digits; it works once for each player.
/// </summary>
internal sealed class Payments(PracticeServer server)
{
    public const string WelcomeCode = "KORVAL2026";
    private const long GiftCodeGold = 100_000;

    /// <summary>
    /// The text message with which a player would pay. It says that no message is needed, and has no accents because phones may lose them.
    /// </summary>
    private const string FakeSmsText = "SANH CHOI THU: KHONG CAN NHAN TIN";

    private static readonly (string Key, string Title)[] paymentMethods =
        [("CARD", "Thẻ cào"), ("SMS", "SMS"), ("SMS+", "SMS+"), ("GIFT", "Giftcode"), ("IAP", "Cửa hàng")];

    private static readonly (int Value, int Gold)[] cards =
    [
        (10_000, 10_000), (20_000, 20_000), (30_000, 30_000), (50_000, 50_000),
        (100_000, 102_000), (200_000, 206_000), (300_000, 312_000), (500_000, 525_000),
    ];

    private static readonly (string Code, int MinCodeLength, int MaxCodeLength)[] phoneNetworks =
        [("VTT", 13, 15), ("VNP", 12, 14), ("VMS", 12, 12)];

    private static readonly (int Price, int Gold)[] smsOffers =
        [(5_000, 4_000), (10_000, 8_500), (15_000, 13_000), (20_000, 18_000), (50_000, 46_000), (100_000, 95_000)];

    /// <summary>What is stored for a player, or for the whole portal.</summary>
    private sealed class Used
    {
        /// <summary>For a player: the gift codes that they have used. For the portal: the hashes of all phone cards that have been used.</summary>
        public HashSet<string> Codes { get; init; } = [];

        /// <summary>How much money the player has paid in total.</summary>
        public long Paid { get; set; }
    }

    public void Start()
    {
        HashOldCardCodes();
        server.OnPlayerCommand("PAYMENT.LIST_EX", static (session, _) => session.Reply("PAYMENT.LIST_EX", static reply => reply
            .WriteList(paymentMethods, static (row, method) => row.WriteAsciiString(method.Key).WriteString(method.Title))));
        server.OnPlayerCommand("GET_SC_RECHARGE_DATA", SendCardOffers);
        server.OnPlayerCommand("RECHARGE_BY_SC_EX", RedeemCard);
        server.OnPlayerCommand("GET_SMS_RECHARGE_DATA", SendSmsOffers);
        server.OnPlayerCommand("PAYMENT.SMS_PLUS_EX", SendSmsPlusOffers);
        server.OnPlayerCommand("RECHARGE_BY_GIFT_CODE", RedeemGiftCode);
        server.OnPlayerCommand("CASH_OUT.GET_PLAYER_VIP_POINT", (session, _) =>
        {
            int points = (int)Math.Min(int.MaxValue, GetPaymentData(session.Player).Paid / 1_000);
            session.Reply("CASH_OUT.GET_PLAYER_VIP_POINT", reply => reply.WriteString("").WriteInt(points).WriteInt(0));
        });
    }

    private Used GetPaymentData(Account player) => server.Accounts.GetData<Used>(player);

    /// <summary>
    /// The hashes of all phone cards that have been used. The codes are not stored, because somebody may have typed that of a real card.
    /// </summary>
    private HashSet<string> UsedCardHashes => server.Accounts.GetPortalData<Used>().Codes;

    // Earlier versions stored the codes themselves. They are shorter than a hash.
    private void HashOldCardCodes()
    {
        foreach (string code in UsedCardHashes.Where(static code => code.Length < 64).ToArray())
        {
            UsedCardHashes.Remove(code);
            UsedCardHashes.Add(Accounts.GetHash(code));
        }
    }

    private static void SendCardOffers(Session session, IncomingMessage request) =>
        session.Reply("GET_SC_RECHARGE_DATA", static reply => reply
            .WriteList(cards, static (row, card) => row.WriteInt(card.Value).WriteInt(card.Gold))
            .WriteList(phoneNetworks, static (row, network) => row.WriteAsciiString(network.Code).WriteString(network.Code)
                .WriteByte(network.MinCodeLength).WriteByte(network.MaxCodeLength).WriteByte(11).WriteByte(15).WriteByte(1))
            .WriteString("Sảnh chơi thử không cần thẻ thật: seri 11 số bất kỳ, mã 13 số (VMS: 12) bắt đầu bằng số 9. "
                + "Kết quả được gửi vào hòm thư của bạn."));

    // As with a real phone network, the reply does not contain the result. The player gets it as a system message.
    private void RedeemCard(Session session, IncomingMessage request)
    {
        string network = request.ReadAsciiString();
        string code = request.ReadAsciiString();
        string serial = request.ReadAsciiString();
        string value = request.ReadAsciiString();
        (int Value, int Gold) card = Array.Find(cards, card => card.Value.ToString(CultureInfo.InvariantCulture) == value);
        (_, int minLength, int maxLength) = Array.Find(phoneNetworks, entry => entry.Code == network);
        if (card.Value == 0 || code.Length < minLength || code.Length > maxLength || serial.Length == 0)
        {
            throw new RefusedException("Thông tin thẻ không hợp lệ.");
        }

        session.Reply("RECHARGE_BY_SC_EX");
        string result = CreditCard(session.Player, card, network, code, serial);
        server.SystemMessages.Send(session.Player, $"Thẻ {network} {card.Value:N0} Đ, seri {serial}: {result}");
    }

    /// <returns>The result that the player is shown.</returns>
    private string CreditCard(Account player, (int Value, int Gold) card, string network, string code, string serial)
    {
        if (!code.StartsWith('9') || !(code + serial).All(char.IsAsciiDigit))
        {
            return "mã thẻ không đúng.";
        }

        if (!UsedCardHashes.Add(Accounts.GetHash(network + code)))
        {
            return "thẻ đã được sử dụng.";
        }

        GetPaymentData(player).Paid += card.Value;
        server.Cashier.Credit(player, PaymentKind.Recharge, card.Gold);
        return $"nạp thành công, tài khoản được cộng {card.Gold:N0} Gold.";
    }

    private static void SendSmsOffers(Session session, IncomingMessage request) =>
        session.Reply("GET_SMS_RECHARGE_DATA", static reply => reply
            .WriteList(smsOffers, static (row, offer) => row
                .WriteAsciiString(FakeSmsText).WriteAsciiString(PracticeServer.FakePhoneNumber)
                .WriteString($"{offer.Gold}").WriteString($"{offer.Price}")));

    private static void SendSmsPlusOffers(Session session, IncomingMessage request) =>
        session.Reply("PAYMENT.SMS_PLUS_EX", static reply => reply
            .WriteString("")
            .WriteList(phoneNetworks, static (row, network) => row.WriteAsciiString(network.Code).WriteString(network.Code)
                .WriteList([.. smsOffers.Skip(1).Take(4)], static (offerRow, offer) => offerRow
                    .WriteAsciiString(FakeSmsText).WriteAsciiString(PracticeServer.FakePhoneNumber)
                    .WriteInt(offer.Price).WriteInt(offer.Gold))));

    private void RedeemGiftCode(Session session, IncomingMessage request)
    {
        string code = request.ReadAsciiString().Trim().ToUpperInvariant();
        if (code.Length != WelcomeCode.Length || !code.StartsWith("KORVAL", StringComparison.Ordinal) || !code[6..].All(char.IsAsciiDigit))
        {
            throw new RefusedException("Giftcode không hợp lệ.");
        }

        if (!GetPaymentData(session.Player).Codes.Add(code))
        {
            throw new RefusedException("Bạn đã dùng giftcode này rồi.");
        }

        session.Reply("RECHARGE_BY_GIFT_CODE", static reply => reply.WriteLong(GiftCodeGold));
        server.Cashier.Credit(session.Player, PaymentKind.Gift, GiftCodeGold);
    }
}
