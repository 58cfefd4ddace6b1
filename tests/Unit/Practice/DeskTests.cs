/*
 * Sends requests about Gold, letters, rewards and account names as players would, and checks the
 * answers, the exact refusals and the balances. Start opens a server on the test's own folder with
 * a fixed seed. Calling it a second time, after the first server has been disposed, is the restart
 * with which two of the tests show what was kept.
 */
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

public sealed class DeskTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test case, so no case finds the accounts or used codes
    /// of another.
    /// </summary>
    private readonly string folder = Directory.CreateTempSubdirectory("korval-desk").FullName;

    /// <summary>
    /// Runs after the test method, whose using has by then disposed the server that works in this
    /// folder.
    /// </summary>
    public void Dispose() => Directory.Delete(folder, recursive: true);

    private PracticeServer Start() => new(new() { DataFolder = folder, RandomSeed = 1 });

    [Fact]
    public void Letters_transfers_rewards_and_used_codes_outlast_a_restart()
    {
        // The block disposes the first server before the second opens the same folder.
        using (PracticeServer server = Start())
        {
            WirePlayer one = new(server, "motnguoi"), two = new(server, "hainguoi");
            one.Ask("TRANSFER", request => request.WriteAsciiString("hainguoi").WriteLong(500_000));
            two.Ask("PM.CREATE", request => request.WriteAsciiString("motnguoi").WriteString("cảm ơn nhé"));
            one.Ask("RECHARGE_BY_GIFT_CODE", request => request.WriteAsciiString("KORVAL0001"));
            one.Ask("CASH_OUT.EXCHANGE_ITEM", request => request.WriteAsciiString("VTT").WriteInt(10_000));
        }

        using PracticeServer again = Start();
        WirePlayer player = new(again, "motnguoi", gold: null);
        // Sent 500,000, got 100,000 for the gift code and paid 12,500 for the reward of 10,000,
        // which leaves 1,587,500. A gold of null keeps the stored balance.
        Assert.Equal(2_000_000 - 500_000 + 100_000 - 12_500, player.Account.Gold);
        // Typed in small letters this time: the code still counts as used.
        Assert.Equal("Bạn đã dùng giftcode này rồi.", player.Refused("RECHARGE_BY_GIFT_CODE", request => request.WriteAsciiString("korval0001")));
        Assert.Equal(1, player.Ask("CASH_OUT.GET_HISTORY", request => request.WriteByte(1)).ReadByte());
        Assert.Equal(1, player.Ask("PM.LIST", request => request.WriteByte(0).WriteByte(0).WriteByte(10)).ReadByte());
        Assert.Equal(2, player.Ask("PM.LIST", request => request.WriteByte(4).WriteShort(1)).ReadByte()); // the welcome and the transfer
        IncomingMessage history = player.Ask("MATCH.HISTORY", request => request.WriteString("transfer").WriteByte(1).WriteString("").WriteString(""));
        Assert.Equal(1, history.ReadByte());
    }

    /// <summary>
    /// The third case asks for just one Gold more than the 2,000,000 he starts with.
    /// </summary>
    [Theory]
    [InlineData("hainguoi", 0, "Số Gold không hợp lệ.")]
    [InlineData("hainguoi", -5, "Số Gold không hợp lệ.")]
    [InlineData("hainguoi", 2_000_001, "Bạn không đủ Gold.")]
    [InlineData("motnguoi", 5, "Bạn không thể chuyển Gold cho chính mình.")]
    [InlineData("khong.ai", 5, "Không tìm thấy người chơi.")]
    public void No_Gold_moves_that_may_not(string to, long gold, string refusal)
    {
        using PracticeServer server = Start();
        WirePlayer one = new(server, "motnguoi"), two = new(server, "hainguoi");
        Assert.Equal(refusal, one.Refused("TRANSFER", request => request.WriteAsciiString(to).WriteLong(gold)));
        // Both balances are compared, so a refused transfer may neither take nor give.
        Assert.Equal((Accounts.InitialGold, Accounts.InitialGold), (one.Account.Gold, two.Account.Gold));
    }

    [Fact]
    public void A_card_pays_once_whoever_types_it()
    {
        using PracticeServer server = Start();
        WirePlayer one = new(server, "motnguoi"), two = new(server, "hainguoi");
        // The same card is typed by its first user, by another and by the first again, and pays
        // 102,000 once. Four seconds pass after each try, so a payment that comes a little later
        // is still seen.
        foreach (WirePlayer player in (WirePlayer[])[one, two, one])
        {
            player.Ask("RECHARGE_BY_SC_EX", request => request.WriteAsciiString("VTT").WriteAsciiString("9000000000001").WriteAsciiString("10000000001").WriteAsciiString("100000"));
            server.Advance(4);
        }

        Assert.Equal((Accounts.InitialGold + 102_000, Accounts.InitialGold), (one.Account.Gold, two.Account.Gold));
    }

    [Fact]
    public void All_see_how_far_a_reward_is_also_after_a_restart()
    {
        using (PracticeServer server = Start())
        {
            WirePlayer one = new(server, "motnguoi");
            one.Ask("CASH_OUT.EXCHANGE_ITEM", request => request.WriteAsciiString("VTT").WriteInt(10_000));
            one.Ask("CASH_OUT.EXCHANGE_ITEM", request => request.WriteAsciiString("VNP").WriteInt(20_000));
        }

        using PracticeServer again = Start();
        WirePlayer player = new(again, "motnguoi", gold: null);
        // Takes back the second reward: the balance at the end lacks just the 12,500 of the first,
        // so the price of the other has been returned.
        player.Ask("CASH_OUT.CANCEL", request => request.WriteInt(5_002));
        IncomingMessage all = player.Ask("CASH_OUT.GET_HISTORY_ALL", request => request.WriteByte(1));
        all.ReadByte();
        // The fields have to be read in the order in which they were sent; the name shows three
        // letters and hides the rest.
        Assert.Equal(("mot***", "VTT 10,000 Đ"), (all.ReadString(), all.ReadString()));
        all.ReadString();
        Assert.Equal("Đang chờ duyệt", all.ReadString());
        Assert.Equal(Accounts.InitialGold - 12_500, player.Account.Gold);
    }

    [Theory]
    [InlineData("Admin_hotro")]
    [InlineData("trangkhuyet3")] // one of the house could be called so
    public void Nobody_can_take_a_name_like_those_of_the_portal(string name)
    {
        using PracticeServer server = Start();
        // The refusal is the one for a name in use, though the test has made no account with
        // either name.
        Assert.Equal("Tên tài khoản đã tồn tại.", new WirePlayer(server, "motnguoi").Refused("REGISTER_ACCOUNT_EX", request => request
            .WriteAsciiString("").WriteAsciiString(name).WriteAsciiString("matkhau1").WriteAsciiString("0").WriteString("")));
    }

    [Fact]
    public void Who_has_had_a_name_before_the_house_took_it_gets_his_letters()
    {
        using PracticeServer server = Start();
        WirePlayer one = new(server, "motnguoi"), two = new(server, "trangkhuyet");
        // He subscribes before the letter is sent, so that it is pushed to him; Single also fails
        // if it comes twice.
        two.Ask("PM.SUBS");
        one.Ask("PM.CREATE", static request => request.WriteAsciiString("trangkhuyet").WriteString("chào"));
        Assert.Equal(one.Account.Id, two.Heard("PM.CREATE").Single().ReadLong());
    }
}
