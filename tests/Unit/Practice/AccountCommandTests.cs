/*
 * Checks the account commands of the practice server: Gold transfers, recharges, reward orders,
 * registration and private messages. A TestPlayer sends a command by name with its fields in
 * order, and the test reads the reply, the refusal or the balance. Each test has its own data
 * folder, and the tests for restarts dispose one server and start a second on the same folder to
 * see what was saved.
 */
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

public sealed class AccountCommandTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for every test, so no test sees the accounts of
    /// another.
    /// </summary>
    private readonly string folder = Directory.CreateTempSubdirectory("korval-desk").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>
    /// Each call opens the same folder, so a second server continues with the data of the first.
    /// The servers must be disposed before Dispose deletes it.
    /// </summary>
    private PracticeServer StartServer() => new(new() { DataFolder = folder, RandomSeed = 1 });

    [Fact]
    public void Account_data_is_kept_after_a_server_restart()
    {
        // The block ends the first server before the next one opens its folder.
        using (PracticeServer server = StartServer())
        {
            TestPlayer firstPlayer = new(server, "motnguoi"), secondPlayer = new(server, "hainguoi");
            firstPlayer.Request("TRANSFER", request => request.WriteAsciiString("hainguoi").WriteLong(500_000));
            secondPlayer.Request("PM.CREATE", request => request.WriteAsciiString("motnguoi").WriteString("cảm ơn nhé"));
            firstPlayer.Request("RECHARGE_BY_GIFT_CODE", request => request.WriteAsciiString("KORVAL0001"));
            firstPlayer.Request("CASH_OUT.EXCHANGE_ITEM", request => request.WriteAsciiString("VTT").WriteInt(10_000));
        }

        using PracticeServer restarted = StartServer();
        // Without a given amount of Gold the saved balance stays, which the next check needs.
        TestPlayer player = new(restarted, "motnguoi", gold: null);
        // Of the initial 2,000,000, 500,000 were sent away, the gift code brought 100,000 and the
        // reward worth 10,000 cost 12,500, which leaves 1,587,500.
        Assert.Equal(2_000_000 - 500_000 + 100_000 - 12_500, player.Account.Gold);
        // The code was used in capitals before, so the case of its letters must not make it a new
        // one.
        Assert.Equal("Bạn đã dùng giftcode này rồi.", player.GetRefusal("RECHARGE_BY_GIFT_CODE", request => request.WriteAsciiString("korval0001")));
        Assert.Equal(1, player.Request("CASH_OUT.GET_HISTORY", request => request.WriteByte(1)).ReadByte());
        Assert.Equal(1, player.Request("PM.LIST", request => request.WriteByte(0).WriteByte(0).WriteByte(10)).ReadByte());
        Assert.Equal(2, player.Request("PM.LIST", request => request.WriteByte(4).WriteShort(1)).ReadByte()); // the welcome message and the one about the transfer
        IncomingMessage history = player.Request("MATCH.HISTORY", request => request.WriteString("transfer").WriteByte(1).WriteString("").WriteString(""));
        Assert.Equal(1, history.ReadByte());
    }

    /// <summary>
    /// Each row breaks one rule. The third asks for just one more than the initial 2,000,000.
    /// </summary>
    [Theory]
    [InlineData("hainguoi", 0, "Số Gold không hợp lệ.")]
    [InlineData("hainguoi", -5, "Số Gold không hợp lệ.")]
    [InlineData("hainguoi", 2_000_001, "Bạn không đủ Gold.")]
    [InlineData("motnguoi", 5, "Bạn không thể chuyển Gold cho chính mình.")]
    [InlineData("khong.ai", 5, "Không tìm thấy người chơi.")]
    public void Invalid_Gold_transfers_are_refused(string receiverName, long gold, string refusal)
    {
        using PracticeServer server = StartServer();
        TestPlayer sender = new(server, "motnguoi"), otherPlayer = new(server, "hainguoi");
        Assert.Equal(refusal, sender.GetRefusal("TRANSFER", request => request.WriteAsciiString(receiverName).WriteLong(gold)));
        // A refusal must leave both balances alone, not only that of the sender.
        Assert.Equal((Accounts.InitialGold, Accounts.InitialGold), (sender.Account.Gold, otherPlayer.Account.Gold));
    }

    [Fact]
    public void A_phone_card_can_be_redeemed_only_once()
    {
        using PracticeServer server = StartServer();
        TestPlayer firstPlayer = new(server, "motnguoi"), secondPlayer = new(server, "hainguoi");
        // The same card is tried by its first user, by another player and by the first again. Only
        // the first attempt may bring its 102,000 Gold.
        foreach (TestPlayer player in (TestPlayer[])[firstPlayer, secondPlayer, firstPlayer])
        {
            player.Request("RECHARGE_BY_SC_EX", request => request.WriteAsciiString("VTT").WriteAsciiString("9000000000001").WriteAsciiString("10000000001").WriteAsciiString("100000"));
            server.Advance(4);
        }

        Assert.Equal((Accounts.InitialGold + 102_000, Accounts.InitialGold), (firstPlayer.Account.Gold, secondPlayer.Account.Gold));
    }

    [Fact]
    public void Reward_orders_keep_their_state_after_a_server_restart()
    {
        using (PracticeServer server = StartServer())
        {
            TestPlayer buyer = new(server, "motnguoi");
            buyer.Request("CASH_OUT.EXCHANGE_ITEM", request => request.WriteAsciiString("VTT").WriteInt(10_000));
            buyer.Request("CASH_OUT.EXCHANGE_ITEM", request => request.WriteAsciiString("VNP").WriteInt(20_000));
        }

        using PracticeServer restarted = StartServer();
        TestPlayer player = new(restarted, "motnguoi", gold: null);
        // This is the second order, for 20,000. Its price comes back, so only the 12,500 of the
        // first order are missing from the balance below.
        player.Request("CASH_OUT.CANCEL", request => request.WriteInt(5_002));
        IncomingMessage orders = player.Request("CASH_OUT.GET_HISTORY_ALL", request => request.WriteByte(1));
        // The fields of a reply can only be read in order, so those that are not checked are read
        // and dropped.
        orders.ReadByte();
        Assert.Equal(("mot***", "VTT 10,000 Đ"), (orders.ReadString(), orders.ReadString()));
        orders.ReadString();
        Assert.Equal("Đang chờ duyệt", orders.ReadString());
        Assert.Equal(Accounts.InitialGold - 12_500, player.Account.Gold);
    }

    [Theory]
    [InlineData("Admin_hotro")]
    [InlineData("trangkhuyet3")] // the server may give this name to an additional bot
    public void Names_reserved_for_the_portal_or_bots_cannot_be_registered(string name)
    {
        using PracticeServer server = StartServer();
        // A reserved name gets the same answer as one that is already taken.
        Assert.Equal("Tên tài khoản đã tồn tại.", new TestPlayer(server, "motnguoi").GetRefusal("REGISTER_ACCOUNT_EX", request => request
            .WriteAsciiString("").WriteAsciiString(name).WriteAsciiString("matkhau1").WriteAsciiString("0").WriteString("")));
    }

    [Fact]
    public void A_player_with_the_same_name_as_a_bot_receives_private_messages()
    {
        using PracticeServer server = StartServer();
        TestPlayer sender = new(server, "motnguoi"), receiver = new(server, "trangkhuyet");
        // The receiver subscribes first, so that the message is delivered to him as soon as it is
        // sent.
        receiver.Request("PM.SUBS");
        sender.Request("PM.CREATE", static request => request.WriteAsciiString("trangkhuyet").WriteString("chào"));
        Assert.Equal(sender.Account.Id, receiver.GetReceived("PM.CREATE").Single().ReadLong());
    }

    [Fact]
    public void Bots_that_chat_or_play_are_online()
    {
        using PracticeServer server = StartServer();
        Assert.All(BotAccounts.LobbyBots, bot => Assert.True(server.PrivateMessages.IsOnline(bot)));
        Account[] offlineBots = [.. BotAccounts.TableOnlyBots.Where(bot => !server.PrivateMessages.IsOnline(bot))];
        // Assert.All passes on an empty list, so the last check would prove nothing if all these
        // bots were online from the start.
        Assert.NotEmpty(offlineBots);
        // There are as many requests as bots, enough to bring each of them into play.
        for (int i = 0; i < BotAccounts.LobbyBots.Count + BotAccounts.TableOnlyBots.Count; i++)
        {
            server.Bots.Acquire(100, excludedBots: []);
        }

        Assert.All(offlineBots, bot => Assert.True(server.PrivateMessages.IsOnline(bot)));
    }
}
