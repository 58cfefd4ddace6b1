/*
 * Checks how the practice server stores its accounts: saving, backup and repair of the files,
 * start-up with damaged or locked files, and names, passwords and guest logins. A typical test
 * starts a server on a temporary folder, changes accounts, and lets simulated time pass or
 * disposes the server so that the changes are written. It then reads or damages the files and
 * starts another server on the same folder. Warnings from the shared log are collected, since
 * several tests also check how often a problem is reported.
 */
using System.Text.RegularExpressions;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

public sealed class AccountsTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so the folder, the log and the
    /// warnings are never shared between cases. Within one case, servers started one after the
    /// other do share them, which is what makes a restart possible.
    /// </summary>
    private readonly string folder = Directory.CreateTempSubdirectory("korval-accounts").FullName;
    private readonly Log log = new();
    private readonly List<string> warnings = [];

    /// <summary>
    /// The conditional list lets a single expression add either one line or nothing. Levels above
    /// Warning are collected too, so a logged error also counts in the assertions on the number of
    /// warnings.
    /// </summary>
    public AccountsTests() => log.LineWritten += line => warnings.AddRange(line.Level >= LogLevel.Warning ? [line.Text] : []);

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private string AccountsPath => Path.Combine(folder, "practice-accounts.json");
    private PracticeServer StartServer() => new(new() { DataFolder = folder, Log = log });

    private sealed class Notebook
    {
        public List<string> Lines { get; init; } = [];
    }

    [Fact]
    public void Bets_of_unfinished_matches_are_refunded_after_a_server_crash()
    {
        // This server is not disposed before the file is checked, as a crash gives it no chance to
        // finish. A second Accounts object reads from the folder what a restarted server would
        // find.
        PracticeServer server = StartServer();
        Account player = server.Accounts.Create("maytrang", "matkhau1");
        Ledger match = new(server, "");
        match.Take(player, 500_000);
        server.Advance(6);
        // While the match is open, the balance in memory lacks the 500,000 but the stored one is
        // still the full InitialGold. A crash at this moment therefore costs the player nothing.
        // After Close, both balances must agree.
        Assert.Equal((Accounts.InitialGold - 500_000, Accounts.InitialGold), (player.Gold, new Accounts(folder, log).Find("maytrang")!.Gold));

        match.Close();
        server.Advance(6);
        Assert.Equal(player.Gold, new Accounts(folder, log).Find("maytrang")!.Gold);
    }

    [Fact]
    public void Players_are_warned_while_accounts_cannot_be_saved()
    {
        // Saving needs to create a file at this path. A directory of the same name makes that fail
        // until it is deleted, while the accounts file itself stays readable.
        string blockedPath = AccountsPath + ".new";
        using (PracticeServer server = StartServer())
        {
            TestPlayer player = new(server, "maytrang");
            server.Advance(6);
            Directory.CreateDirectory(blockedPath); // as if another program had locked the file for a moment
            server.Accounts.MarkChanged();
            // The first failure lasts 6 simulated seconds and must not alarm players. It may be
            // logged, so the warnings are cleared before the failure of 30 seconds, which must
            // give exactly one warning and one alert however often saving is tried.
            server.Advance(6);
            Directory.Delete(blockedPath);
            server.Advance(6);
            Assert.Empty(GetAlerts());
            warnings.Clear();
            Directory.CreateDirectory(blockedPath);
            server.Accounts.MarkChanged();
            server.Advance(30);
            Assert.Single(warnings);
            Assert.Equal(["Máy không lưu được Gold: ổ đĩa đầy hoặc không cho ghi. Hãy kiểm tra ổ đĩa."], GetAlerts());
            Directory.Delete(blockedPath);
            server.Advance(20);
            // The first alert is still in the list, so the range skips it, and Single proves that
            // the recovery is announced once.
            Assert.Equal("Gold của bạn đã lưu lại được bình thường.", GetAlerts()[1..].Single());

            // GetReceived has to return messages that can be read from the start again, because
            // this function runs several times and expects earlier alerts to reappear. Alerts
            // without content are skipped, as reading a string from them would fail.
            string[] GetAlerts() => [.. player.GetReceived("ALERT").Where(static message => message.RemainingBytes > 0).Select(static message => message.ReadString())];
            Assert.NotNull(new Accounts(folder, log).Find("maytrang"));
            Directory.CreateDirectory(blockedPath);
            // This change is still unsaved when the server is disposed, and the path is blocked
            // again. The failure adds the second warning, so the count is checked only after the
            // using block.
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
    public void Damaged_accounts_are_restored_from_the_backup(string damage)
    {
        // The two creations are separated by a save, so the files differ: the backup holds only
        // maytrang, the main file also trangtron. The check for trangtron at the end relies on
        // this to tell which file was used.
        using (PracticeServer server = StartServer())
        {
            server.Accounts.Create("maytrang", "matkhau1").Gold = 12_345;
            server.Accounts.GetData<Notebook>(server.Accounts.Find("maytrang")!).Lines.Add("một");
            server.Accounts.GetPortalData<Notebook>().Lines.Add("chung");
            server.Advance(5);
            server.Accounts.Create("trangtron", "matkhau1");
        }

        string text = File.ReadAllText(AccountsPath);
        // The cases "empty" and "gone" both reach the default branch, and "gone" deletes the file
        // afterwards. For "null field", the stored name Gold becomes Gole, so the main file is
        // valid JSON but has no balance for maytrang.
        File.WriteAllText(AccountsPath, damage switch
        {
            "cut" => text[..(text.Length / 2)],
            "null account" => text.Replace("[{\"Id\"", "[null,{\"Id\""),
            "null name" => text.Replace("\"maytrang\"", "null"),
            "null field" => text.Replace("\"Gold\":12345", "\"Gole\":12345"),
            _ => "",
        });
        if (damage == "gone")
        {
            File.Delete(AccountsPath);
        }

        // The second start reads what the first one left behind, so a repair that works only in
        // memory, or that overwrites the good backup with damaged data, would be noticed.
        for (int start = 0; start < 2; start++)
        {
            using PracticeServer server = StartServer();
            Account player = server.Accounts.Find("maytrang")!;
            Assert.Equal(12_345, player.Gold);
            Assert.True(server.Accounts.IsPasswordCorrect(player, "matkhau1"));
            Assert.Equal(["một"], server.Accounts.GetData<Notebook>(player).Lines);
            Assert.Equal(["chung"], server.Accounts.GetPortalData<Notebook>().Lines);
            // With a null value, the rest of the main file is still usable: maytrang is repaired
            // from the backup and trangtron survives. If the file is cut, empty or gone, only the
            // older backup is left, which does not know trangtron.
            Assert.Equal(damage.StartsWith("null", StringComparison.Ordinal), server.Accounts.Find("trangtron") != null);
        }
    }

    /// <summary>Each of these damaged values once made the server crash, or refuse requests after every start.</summary>
    [Theory]
    [InlineData("a die", "(BauCuaGame.*?\"Dice\":\\[)\\d", "${1}9")]
    [InlineData("no dice", "(TaiXiuGame.*?\"Di)ce", "${1}xe")]
    [InlineData("a title", "\"Title\":\"Mini Poker\"", "\"Titel\":\"Mini Poker\"")]
    [InlineData("a day", "\"\\d+ minipoker\"", "\"7x minipoker\"")]
    [InlineData("a letter", "(\"Letters\":\\[)", "${1}null,")]
    public void A_damaged_value_does_not_affect_other_stored_data(string damagedValue, string pattern, string replacement)
    {
        using (PracticeServer server = StartServer())
        {
            Account player = new TestPlayer(server, "maytrang").Account;
            server.History.AddEntry(player, "taixiu", "Tài Xỉu", 100, 100);
            server.History.AddEntry(player, "minipoker", "Mini Poker", 100, 100);
            server.History.AddEntry(player, "minipoker", "Mini Poker", 200, 200);
        }

        string text = File.ReadAllText(AccountsPath);
        // The count of 1 damages just the first match, so of the two Mini Poker entries one stays
        // intact. The next assertion makes sure that the pattern still matches the stored format;
        // otherwise the test would check undamaged data.
        File.WriteAllText(AccountsPath, new Regex(pattern).Replace(text, replacement, 1));
        Assert.NotEqual(text, File.ReadAllText(AccountsPath));
        for (int start = 0; start < 2; start++)
        {
            using PracticeServer server = StartServer();
            TestPlayer player = new(server, "maytrang");
            player.Request("BAUCUA.ENTER");
            player.Request("TAIXIU.REPORT");
            player.Request("PM.LIST", static request => request.WriteByte(4).WriteShort(1));
            IncomingMessage history = player.Request("MATCH.HISTORY", static request => request.WriteString("all").WriteByte(1).WriteString("").WriteString(""));
            // Three entries were stored, and a damaged title costs one of them. The entry added
            // below in the first round raises the number for the second: 3 then 4, or 2 then 3 for
            // "a title".
            Assert.Equal((damagedValue == "a title" ? 2 : 3) + start, history.ReadByte());
            server.History.AddEntry(player.Account, "minipoker", "Mini Poker", 300, 300);
            server.Advance(60);
        }

        // Both starts write to the same log, so the damage may be reported once at most and not
        // again after the restart.
        Assert.InRange(warnings.Count, 0, 1);
    }

    /// <summary>Stored data whose own code can throw an exception while it is saved.</summary>
    private sealed class FaultyData
    {
        public string Text { get; set; } = "";
        /// <summary>
        /// Saving reads this property although it has no setter. With the text "?" it throws an
        /// exception that has nothing to do with JSON, so handling only the serializer's own
        /// exceptions would not be enough.
        /// </summary>
        public int Length => Text == "?" ? throw new DivideByZeroException() : Text.Length;
    }

    [Fact]
    public void Data_keeps_its_last_saved_value_if_the_new_value_cannot_be_saved()
    {
        using (PracticeServer server = StartServer())
        {
            server.Accounts.GetPortalData<FaultyData>().Text = "một";
            server.Advance(6);
            server.Accounts.GetPortalData<FaultyData>().Text = "?";
            // The balance changes together with the faulty value and is saved when the server is
            // disposed. It must reach the file even though the other value cannot be written.
            new TestPlayer(server, "maytrang").Account.Gold = 12_345;
        }

        using PracticeServer restarted = StartServer();
        Assert.Equal(("một", 12_345), (restarted.Accounts.GetPortalData<FaultyData>().Text, restarted.Accounts.Find("maytrang")!.Gold));
    }

    [Fact]
    public void An_account_loads_even_if_its_game_data_has_an_old_format()
    {
        // The entry names are full type names, in which .NET separates a nested class by a plus
        // sign, here escaped for JSON. Lines is a text instead of a list, so it cannot be read as
        // a Notebook, and the other entry belongs to a type that does not exist here.
        File.WriteAllText(AccountsPath, """
            {"Kept":{"Entries":{}},"Accounts":[{"Id":7,"Name":"maytrang","Password":"","Gold":500,"Friends":[1001],
              "Kept":{"Entries":{"Korval.Tests.Practice.AccountsTests\u002BNotebook":{"Lines":"một dòng"},"Of.Another.Version":{"A":[1]}}}}]}
            """);
        using (PracticeServer server = StartServer())
        {
            Account player = server.Accounts.Find("maytrang")!;
            Assert.Equal((7, 500, 1), (player.Id, player.Gold, player.Friends.Count));
            Assert.Empty(server.Accounts.GetData<Notebook>(player).Lines);
            Assert.Single(warnings);
        }

        // Disposing the server has saved the file again. Data of an unknown type must pass through
        // loading and saving unchanged in name, so that it is not lost.
        Assert.Contains("Of.Another.Version", File.ReadAllText(AccountsPath));
    }

    [Fact]
    public void The_server_waits_for_a_briefly_locked_accounts_file()
    {
        // The different balances show which file was loaded: 900 means that the server waited for
        // the main file, 500 that it fell back to the backup. The timer releases the lock after
        // 600 milliseconds of real time, not simulated time.
        WriteGold(AccountsPath + ".spare", 500);
        WriteGold(AccountsPath, 900);
        FileStream lockedFile = new(AccountsPath, FileMode.Open, FileAccess.Read, FileShare.None);
        using Timer unlockTimer = new(_ => lockedFile.Dispose(), null, 600, Timeout.Infinite);
        using PracticeServer server = StartServer();
        Assert.Equal(900, server.Accounts.Find("maytrang")!.Gold);
    }

    /// <summary>
    /// With two dollar signs, only double braces enclose a value, so single braces are plain JSON.
    /// The spaces between closing braces are needed, as two in a row would not compile.
    /// </summary>
    private static void WriteGold(string path, int gold) =>
        File.WriteAllText(path, $$"""{"Kept":{"Entries":{} },"Accounts":[{"Id":7,"Name":"maytrang","Password":"","Gold":{{gold}},"Kept":{"Entries":{} } }]}""");

    [Fact]
    public void The_server_does_not_start_while_its_account_files_are_locked()
    {
        string backupPath = AccountsPath + ".spare"; // newer than the main file, which could not be written any more
        WriteGold(AccountsPath, 500);
        WriteGold(backupPath, 900);
        // The files are written in quick succession, so the time is set explicitly to make the
        // backup clearly newer.
        File.SetLastWriteTimeUtc(AccountsPath, File.GetLastWriteTimeUtc(backupPath).AddSeconds(-5));
        using (new FileStream(AccountsPath, FileMode.Open, FileAccess.Read, FileShare.None))
        using (new FileStream(backupPath, FileMode.Open, FileAccess.Read, FileShare.None))
        {
            // Starting with the files unread would mean starting without the accounts, so an
            // exception is expected. Once the locks are released, the newer backup wins with 900
            // Gold.
            Assert.Throws<IOException>(StartServer);
        }

        using PracticeServer server = StartServer();
        Assert.Equal(900, server.Accounts.Find("maytrang")!.Gold);
    }

    /// <summary>
    /// A device id gives access to the guest's account on every server, and a card code may be worth real money. Earlier versions stored
    /// both.
    /// </summary>
    [Fact]
    public void Device_ids_and_phone_card_codes_are_not_stored_in_plain_text()
    {
        const string OldAccount = """{"Id":7,"Name":"khach1001","Password":"","Device":"device-1","Gold":500,"Kept":{"Entries":{}}}""";
        const string OldPortalData = """{"Entries":{"Korval.Practice.Payments\u002BUsed":{"Codes":["VTT9000000000001"]}}}""";
        File.WriteAllText(AccountsPath + ".spare", $$"""{"Kept":{"Entries":{} },"Accounts":[{{OldAccount}}]}""");
        // The second account has no valid balance, so the main file needs repair as well as
        // conversion. Both files contain a device id in plain text, and both must be rid of it in
        // the end.
        File.WriteAllText(AccountsPath, $$"""{"Kept":{{OldPortalData}},"Accounts":[{{OldAccount}},{"Id":8,"Name":"khach1002","Password":"","Device":"device-2","Gold":null}]}""");
        for (int start = 0; start < 2; start++)
        {
            using PracticeServer server = StartServer();
            // The guest must still be found by the device id, with the old Id and Gold, although
            // the id itself is no longer stored. The second round proves this for the converted
            // file.
            Assert.Equal((7, 500), (server.Accounts.GetOrCreateGuest("device-1").Id, server.Accounts.GetOrCreateGuest("device-1").Gold));
            server.Accounts.GetOrCreateGuest("device-3");
            TestPlayer player = new(server, "maytrang");
            player.Request("RECHARGE_BY_SC_EX", static request => request.WriteAsciiString("VTT").WriteAsciiString("9000000000001").WriteAsciiString("10000000001").WriteAsciiString("100000"));
            Assert.Equal(Accounts.InitialGold, player.Account.Gold); // the card has been used before
            server.Advance(6);
        }

        string[] files = Directory.GetFiles(folder);
        Assert.Equal(3, files.Length);
        Assert.All(files, static file => Assert.DoesNotContain("device-", File.ReadAllText(file)));
        Assert.DoesNotContain("9000000000001", File.ReadAllText(AccountsPath));
    }

    [Fact]
    public void Private_messages_are_kept_after_a_server_restart()
    {
        using (PracticeServer server = StartServer())
        {
            TestPlayer player = new(server, "maytrang");
            player.Request("PM.CREATE", static request => request.WriteAsciiString("havy").WriteString("chào"));
            server.Advance(60);
        }

        using PracticeServer restarted = StartServer();
        TestPlayer reconnected = new(restarted, "maytrang");
        var list = reconnected.Request("PM.LIST", static request => request.WriteByte(3).WriteLong(1001).WriteByte(0).WriteByte(10));
        var messages = list.ReadList(static row => (row.ReadLong(), Name: row.ReadAsciiString(), Text: row.ReadString()));
        // The conversation has two messages, the first from havy and the second from the player,
        // so the player's own text is at index 1.
        Assert.Equal(["havy", "maytrang"], messages.Select(message => message.Name));
        Assert.Equal("chào", messages[1].Text);
    }

    [Fact]
    public void A_password_with_an_invalid_Unicode_character_works_after_a_server_restart()
    {
        // The text ends with half of a surrogate pair, which has no valid UTF-8 form. If the
        // password were treated differently before and after the restart, the player could not log
        // in any more. The same text goes into a private message, which must not stop the accounts
        // from being saved.
        const string InvalidText = "matkhau\uD83C";
        using (PracticeServer server = StartServer())
        {
            server.Accounts.Create("trangtron", InvalidText);
            new TestPlayer(server, "maytrang").Request("PM.CREATE", static request => request.WriteAsciiString("trangtron").WriteString(InvalidText));
            server.Advance(60);
        }

        using PracticeServer restarted = StartServer();
        Assert.True(restarted.Accounts.IsPasswordCorrect(restarted.Accounts.Find("trangtron")!, InvalidText));
    }

    /// <summary>
    /// An empty refusal marks the name that must be accepted. "MayTrang " shows that case and
    /// surrounding spaces do not make a name new, and "abcde" is one letter too short.
    /// </summary>
    [Theory]
    [InlineData("maytrang", "Tên tài khoản đã tồn tại.")]
    [InlineData("MayTrang ", "Tên tài khoản đã tồn tại.")]
    [InlineData("hoangyen", "Tên tài khoản đã tồn tại.")]
    [InlineData("hoangyen2", "Tên tài khoản đã tồn tại.")]
    [InlineData("admin1", "Tên tài khoản đã tồn tại.")]
    [InlineData("abcde", "Tên tài khoản gồm 6 đến 30 chữ cái không dấu hoặc chữ số.")]
    [InlineData("khach1003 ", "")]
    public void Only_valid_and_unused_names_can_be_registered(string name, string refusal)
    {
        using PracticeServer server = StartServer();
        TestPlayer player = new(server, "maytrang");
        void Register(OutgoingRequest request) => request.WriteAsciiString("pc").WriteAsciiString(name).WriteAsciiString("mat?khau").WriteAsciiString("0").WriteString("");
        if (refusal.Length > 0)
        {
            Assert.Equal(refusal, player.GetRefusal("REGISTER_ACCOUNT_EX", Register));
            return;
        }

        player.Request("REGISTER_ACCOUNT_EX", Register);
        player.Request("LOGIN_EX", request => request.WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0).WriteAsciiString(name).WriteString("mat?khau"));
        // The registered name looks like a guest name, so the automatic numbering must pass over
        // 1003 and continue with 1004 for the next two devices.
        Assert.Equal(["khach1004", "khach1005"], Enumerable.Range(1, 2).Select(window => server.Accounts.GetOrCreateGuest($"máy {window}").Name));
    }

    [Fact]
    public void A_guest_gets_the_same_account_again_on_the_same_device()
    {
        using PracticeServer server = StartServer();
        // The session is opened without a TestPlayer, so that the test can choose the device id
        // and keep the raw frames sent to this connection.
        long LogInAsGuest(string device, List<byte[]> frames)
        {
            Session session = server.Connect(frames.Add, static () => { });
            session.Receive(new OutgoingRequest("LOGIN_NOW").WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0).WriteString(device).ToBytes(server.Commands));
            return session.Player.Id;
        }

        List<byte[]> firstFrames = [];
        long firstId = LogInAsGuest("1", firstFrames), secondId = LogInAsGuest("2", []);
        Assert.NotEqual(firstId, secondId);
        // The earlier sessions are still connected, so the repeated login on device 1 replaces the
        // first one. That session's last frame must be the message explaining it.
        Assert.Equal([secondId, firstId], [LogInAsGuest("2", []), LogInAsGuest("1", [])]);
        Assert.Equal("Tài khoản của bạn vừa được đăng nhập ở nơi khác.", new IncomingMessage(firstFrames[^1]).ReadString());
    }
}
