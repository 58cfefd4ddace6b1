using System.Text.RegularExpressions;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

public sealed class AccountsTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("korval-accounts").FullName;
    private readonly Log log = new();
    private readonly List<string> warnings = [];

    public AccountsTests() => log.LineWritten += line => warnings.Add(line.Text);

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private string FileName => Path.Combine(folder, "practice-accounts.json");
    private PracticeServer Start() => new(new() { DataFolder = folder, Log = log });

    private sealed class Notebook
    {
        public List<string> Lines { get; init; } = [];
    }

    [Fact]
    public void A_killed_server_costs_nobody_what_he_had_in_a_match()
    {
        PracticeServer killed = Start();
        Account player = killed.Accounts.Create("maytrang", "matkhau1");
        Ledger match = new(killed);
        match.Take(player, 500_000);
        killed.Advance(6);
        Assert.Equal((Accounts.InitialGold - 500_000, Accounts.InitialGold), (player.Gold, new Accounts(folder, log).Find("maytrang")!.Gold));

        match.Close();
        killed.Advance(6);
        Assert.Equal(player.Gold, new Accounts(folder, log).Find("maytrang")!.Gold);
    }

    [Fact]
    public void What_cannot_be_written_now_is_written_later_and_closing_works_all_the_same()
    {
        string blocked = FileName + ".new";
        using (PracticeServer server = Start())
        {
            WirePlayer player = new(server, "maytrang");
            server.Advance(6);
            Directory.CreateDirectory(blocked); // another program holds it for a moment
            server.Accounts.MarkChanged();
            server.Advance(6);
            Directory.Delete(blocked);
            server.Advance(6);
            Assert.Empty(Alerts());
            warnings.Clear();
            Directory.CreateDirectory(blocked);
            server.Accounts.MarkChanged();
            server.Advance(30);
            Assert.Single(warnings);
            Assert.Equal(["Máy không lưu được Gold: ổ đĩa đầy hoặc không cho ghi. Hãy kiểm tra ổ đĩa."], Alerts());
            Directory.Delete(blocked);
            server.Advance(20);
            Assert.Equal("Gold của bạn đã lưu lại được bình thường.", Alerts()[1..].Single());

            string[] Alerts() => [.. player.Heard("ALERT").Where(static note => note.RemainingBytes > 0).Select(static note => note.ReadString())];
            Assert.NotNull(new Accounts(folder, log).Find("maytrang"));
            Directory.CreateDirectory(blocked);
            server.Accounts.Create("trangtron", "matkhau1");
        }

        Assert.Equal(2, warnings.Count);
    }

    [Theory]
    [InlineData("cut")]
    [InlineData("empty")]
    [InlineData("gone")]
    [InlineData("null account")]
    [InlineData("null name")]
    [InlineData("null field")]
    public void A_damaged_file_costs_the_last_seconds_at_most(string damage)
    {
        using (PracticeServer server = Start())
        {
            server.Accounts.Create("maytrang", "matkhau1").Gold = 12_345;
            server.Accounts.GetData<Notebook>(server.Accounts.Find("maytrang")!).Lines.Add("một");
            server.Accounts.GetData<Notebook>().Lines.Add("chung");
            server.Advance(5);
            server.Accounts.Create("trangtron", "matkhau1");
        }

        string text = File.ReadAllText(FileName);
        File.WriteAllText(FileName, damage switch
        {
            "cut" => text[..(text.Length / 2)],
            "null account" => text.Replace("[{\"Id\"", "[null,{\"Id\""),
            "null name" => text.Replace("\"maytrang\"", "null"),
            "null field" => text.Replace("\"Gold\":12345", "\"Gole\":12345"),
            _ => "",
        });
        if (damage == "gone")
        {
            File.Delete(FileName);
        }

        for (int start = 0; start < 2; start++)
        {
            using PracticeServer server = Start();
            Account player = server.Accounts.Find("maytrang")!;
            Assert.Equal(12_345, player.Gold);
            Assert.True(server.Accounts.IsPasswordCorrect(player, "matkhau1"));
            Assert.Equal(["một"], server.Accounts.GetData<Notebook>(player).Lines);
            Assert.Equal(["chung"], server.Accounts.GetData<Notebook>().Lines);
            Assert.Equal(damage.StartsWith("null", StringComparison.Ordinal), server.Accounts.Find("trangtron") != null);
        }
    }

    /// <summary>Each of these once refused the player something at every start, or ended the server.</summary>
    [Theory]
    [InlineData("a die", "(BauCuaGame.*?\"Dice\":\\[)\\d", "${1}9")]
    [InlineData("no dice", "(TaiXiuGame.*?\"Di)ce", "${1}xe")]
    [InlineData("a title", "\"Title\":\"Mini Poker\"", "\"Titel\":\"Mini Poker\"")]
    [InlineData("a day", "\"\\d+ minipoker\"", "\"7x minipoker\"")]
    [InlineData("a letter", "(\"Letters\":\\[)", "${1}null,")]
    public void A_damaged_value_costs_no_more_than_itself(string value, string part, string damaged)
    {
        using (PracticeServer server = Start())
        {
            Account player = new WirePlayer(server, "maytrang").Account;
            server.History.AddPlay(player, "taixiu", "Tài Xỉu", 100, 100);
            server.History.AddPlay(player, "minipoker", "Mini Poker", 100, 100);
            server.History.AddPlay(player, "minipoker", "Mini Poker", 200, 200);
        }

        string text = File.ReadAllText(FileName);
        File.WriteAllText(FileName, new Regex(part).Replace(text, damaged, 1));
        Assert.NotEqual(text, File.ReadAllText(FileName));
        for (int start = 0; start < 2; start++)
        {
            using PracticeServer server = Start();
            WirePlayer player = new(server, "maytrang");
            player.Ask("BAUCUA.ENTER");
            player.Ask("TAIXIU.REPORT");
            player.Ask("PM.LIST", static request => request.WriteByte(4).WriteShort(1));
            IncomingMessage history = player.Ask("MATCH.HISTORY", static request => request.WriteString("all").WriteByte(1).WriteString("").WriteString(""));
            Assert.Equal((value == "a title" ? 2 : 3) + start, history.ReadByte());
            server.History.AddPlay(player.Account, "minipoker", "Mini Poker", 300, 300);
            server.Advance(60);
        }

        Assert.InRange(warnings.Count, 0, 1);
    }

    /// <summary>Its code may stumble over what it keeps.</summary>
    private sealed class Riddle
    {
        public string Text { get; set; } = "";
        public int Letters => Text == "?" ? throw new DivideByZeroException() : Text.Length;
    }

    [Fact]
    public void What_cannot_be_packed_stays_as_it_was_and_all_else_is_saved()
    {
        using (PracticeServer server = Start())
        {
            server.Accounts.GetData<Riddle>().Text = "một";
            server.Advance(6);
            server.Accounts.GetData<Riddle>().Text = "?";
            new WirePlayer(server, "maytrang").Account.Gold = 12_345;
        }

        using PracticeServer again = Start();
        Assert.Equal(("một", 12_345), (again.Accounts.GetData<Riddle>().Text, again.Accounts.Find("maytrang")!.Gold));
    }

    [Fact]
    public void A_class_that_has_changed_since_costs_nobody_else_anything()
    {
        File.WriteAllText(FileName, """
            {"Kept":{"Entries":{}},"Accounts":[{"Id":7,"Name":"maytrang","Password":"","Gold":500,"Friends":[1001],
              "Kept":{"Entries":{"Korval.Tests.Practice.AccountsTests\u002BNotebook":{"Lines":"một dòng"},"Of.Another.Version":{"A":[1]}}}}]}
            """);
        using (PracticeServer server = Start())
        {
            Account player = server.Accounts.Find("maytrang")!;
            Assert.Equal((7, 500, 1), (player.Id, player.Gold, player.Friends.Count));
            Assert.Empty(server.Accounts.GetData<Notebook>(player).Lines);
            Assert.Single(warnings);
        }

        Assert.Contains("Of.Another.Version", File.ReadAllText(FileName));
    }

    [Fact]
    public void Accounts_that_another_program_holds_for_a_moment_are_not_taken_from_the_older_copy()
    {
        WriteGold(FileName + ".spare", 500);
        WriteGold(FileName, 900);
        FileStream held = new(FileName, FileMode.Open, FileAccess.Read, FileShare.None);
        using Timer letGo = new(_ => held.Dispose(), null, 60, Timeout.Infinite);
        using PracticeServer server = Start();
        Assert.Equal(900, server.Accounts.Find("maytrang")!.Gold);
    }

    private static void WriteGold(string file, int gold) =>
        File.WriteAllText(file, $$"""{"Kept":{"Entries":{} },"Accounts":[{"Id":7,"Name":"maytrang","Password":"","Gold":{{gold}},"Kept":{"Entries":{} } }]}""");

    [Fact]
    public void Accounts_that_nobody_can_open_are_not_written_over_and_the_newer_copy_counts()
    {
        string spare = FileName + ".spare"; // the other one could not be written any more
        WriteGold(FileName, 500);
        WriteGold(spare, 900);
        File.SetLastWriteTimeUtc(FileName, File.GetLastWriteTimeUtc(spare).AddSeconds(-5));
        using (new FileStream(FileName, FileMode.Open, FileAccess.Read, FileShare.None))
        using (new FileStream(spare, FileMode.Open, FileAccess.Read, FileShare.None))
        {
            Assert.Throws<IOException>(Start);
        }

        using PracticeServer server = Start();
        Assert.Equal(900, server.Accounts.Find("maytrang")!.Gold);
    }

    /// <summary>One opens its guest's account on every server, the other may be worth money; earlier versions wrote both down.</summary>
    [Fact]
    public void No_file_tells_the_number_of_a_device_or_the_code_of_a_card()
    {
        const string Old = """{"Id":7,"Name":"khach1001","Password":"","Device":"device-1","Gold":500,"Kept":{"Entries":{}}}""";
        const string Kept = """{"Entries":{"Korval.Practice.Payments\u002BUsed":{"Codes":["VTT9000000000001"]}}}""";
        File.WriteAllText(FileName + ".spare", $$"""{"Kept":{"Entries":{} },"Accounts":[{{Old}}]}""");
        File.WriteAllText(FileName, $$"""{"Kept":{{Kept}},"Accounts":[{{Old}},{"Id":8,"Name":"khach1002","Password":"","Device":"device-2","Gold":null}]}""");
        for (int start = 0; start < 2; start++)
        {
            using PracticeServer server = Start();
            Assert.Equal((7, 500), (server.Accounts.GetOrCreateGuest("device-1").Id, server.Accounts.GetOrCreateGuest("device-1").Gold));
            server.Accounts.GetOrCreateGuest("device-3");
            WirePlayer player = new(server, "maytrang");
            player.Ask("RECHARGE_BY_SC_EX", static request => request.WriteAsciiString("VTT").WriteAsciiString("9000000000001").WriteAsciiString("10000000001").WriteAsciiString("100000"));
            Assert.Equal(Accounts.InitialGold, player.Account.Gold); // it has been used before
            server.Advance(6);
        }

        string[] files = Directory.GetFiles(folder);
        Assert.Equal(3, files.Length);
        Assert.All(files, static file => Assert.DoesNotContain("device-", File.ReadAllText(file)));
        Assert.DoesNotContain("9000000000001", File.ReadAllText(FileName));
    }

    [Fact]
    public void Letters_outlive_a_restart()
    {
        using (PracticeServer server = Start())
        {
            WirePlayer player = new(server, "maytrang");
            player.Ask("PM.CREATE", static request => request.WriteAsciiString("havy").WriteString("chào"));
            server.Advance(60);
        }

        using PracticeServer again = Start();
        WirePlayer back = new(again, "maytrang");
        var list = back.Ask("PM.LIST", static request => request.WriteByte(3).WriteLong(1001).WriteByte(0).WriteByte(10));
        var letters = list.ReadList(static row => (row.ReadLong(), Name: row.ReadAsciiString(), Text: row.ReadString()));
        Assert.Equal(["havy", "maytrang"], letters.Select(letter => letter.Name));
        Assert.Equal("chào", letters[1].Text);
    }

    [Fact]
    public void Half_a_letter_in_a_text_harms_neither_a_login_nor_what_is_kept()
    {
        const string Half = "matkhau\uD83C";
        using (PracticeServer server = Start())
        {
            server.Accounts.Create("trangtron", Half);
            new WirePlayer(server, "maytrang").Ask("PM.CREATE", static request => request.WriteAsciiString("trangtron").WriteString(Half));
            server.Advance(60);
        }

        using PracticeServer again = Start();
        Assert.True(again.Accounts.IsPasswordCorrect(again.Accounts.Find("trangtron")!, Half));
    }

    [Theory]
    [InlineData("maytrang", "Tên tài khoản đã tồn tại.")]
    [InlineData("MayTrang ", "Tên tài khoản đã tồn tại.")]
    [InlineData("hoangyen", "Tên tài khoản đã tồn tại.")]
    [InlineData("hoangyen2", "Tên tài khoản đã tồn tại.")]
    [InlineData("admin1", "Tên tài khoản đã tồn tại.")]
    [InlineData("abcde", "Tên tài khoản gồm 6 đến 30 chữ cái không dấu hoặc chữ số.")]
    [InlineData("khach1003 ", "")]
    public void A_name_belongs_to_one_player(string name, string refusal)
    {
        using PracticeServer server = Start();
        WirePlayer player = new(server, "maytrang");
        void Register(OutgoingRequest request) => request.WriteAsciiString("pc").WriteAsciiString(name).WriteAsciiString("mat?khau").WriteAsciiString("0").WriteString("");
        if (refusal.Length > 0)
        {
            Assert.Equal(refusal, player.Refused("REGISTER_ACCOUNT_EX", Register));
            return;
        }

        player.Ask("REGISTER_ACCOUNT_EX", Register);
        player.Ask("LOGIN_EX", request => request.WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0).WriteAsciiString(name).WriteString("mat?khau"));
        Assert.Equal(["khach1004", "khach1005"], Enumerable.Range(1, 2).Select(window => server.Accounts.GetOrCreateGuest($"máy {window}").Name));
    }

    [Fact]
    public void Each_window_finds_its_own_guest_again_and_who_is_thrown_out_reads_why()
    {
        using PracticeServer server = Start();
        long Enter(string device, List<byte[]> frames)
        {
            Session session = server.Connect(frames.Add, static () => { });
            session.Receive(new OutgoingRequest("LOGIN_NOW").WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0).WriteString(device).ToBytes(server.Commands));
            return session.Player.Id;
        }

        List<byte[]> first = [];
        long one = Enter("1", first), two = Enter("2", []);
        Assert.NotEqual(one, two);
        Assert.Equal([two, one], [Enter("2", []), Enter("1", [])]);
        Assert.Equal("Tài khoản của bạn vừa được đăng nhập ở nơi khác.", new IncomingMessage(first[^1]).ReadString());
    }
}
