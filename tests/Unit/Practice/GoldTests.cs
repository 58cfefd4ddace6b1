/*
 * Tests where gold goes when bets are placed, rounds are settled, payments are made and the server
 * stops or crashes. The tests let a TestPlayer act, move time, often with AdvanceUntil, and
 * compare the balance in memory with the one on disk from GetSavedGold or with the sum of the
 * history. After RestartAfterCrash a player has to be created again, with gold null to keep the
 * saved balance. The data lie in a temporary folder, where a restarted server finds them.
 */
using System.Text.RegularExpressions;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>Bets, results and balances stay correct, whatever else a player does and whenever the server ends.</summary>
public sealed class GoldTests() : ServerFixture(new PracticeOptions { RandomSeed = 4, DataFolder = Directory.CreateTempSubdirectory("korval-purse").FullName })
{
    // Opens the data folder with a separate Accounts object, so it sees what has been written to
    // disk and not what the running server holds in memory.
    private long GetSavedGold(string name) => new Accounts(server.Options.DataFolder, new()).Find(name)!.Gold;

    // Moves the server in steps of 0.25 seconds and fails after 600. The condition is checked
    // before each step, so no time passes if it holds already, and callers also use it to act,
    // such as placing a bet when one is needed.
    private void AdvanceUntil(Func<bool> condition)
    {
        for (double waitedSeconds = 0; !condition(); waitedSeconds += 0.25)
        {
            Assert.True(waitedSeconds < 600, "The condition does not become true.");
            server.Advance(0.25);
        }
    }

    // ---- bets

    /// <summary>A player who can lose only one bet wins at most one bet from each opponent who has to pay.</summary>
    [Theory]
    [InlineData("maubinh", 100)]
    [InlineData("0", 300)]
    [InlineData("1", 300)]
    public void Players_cannot_win_more_from_one_opponent_than_they_can_lose(string game, int maxWinnings)
    {
        TestPlayer player = new(server, "maytrang");
        List<long> changes = [];
        while (changes.Count < 25)
        {
            player.Account.Gold = 100; // as if the player had spent the rest elsewhere
            int previousMatches = player.GetReceived("GAMEOVER").Length;
            AdvanceUntil(() =>
            {
                JoinTableIfNeeded();
                return player.GetReceived("GAMEOVER").Length > previousMatches;
            });
            changes.Add(player.Account.Gold - 100);
        }

        // 300 is one bet of 100 from each of three opponents.
        Assert.All(changes, change => Assert.InRange(change, -100, maxWinnings));
        Assert.Contains(-100, changes);

        // The server sometimes removes the player from the table, because they make no moves.
        void JoinTableIfNeeded()
        {
            if (server.TableManager.TableOf(player.Session) == null)
            {
                // The initial gold serves for joining, and the 100 are set again once the player
                // is at the table, so that the next match is played with them.
                player.Account.Gold = Accounts.InitialGold;
                player.JoinTable(game);
                player.GetTable();
                player.Account.Gold = 100;
            }
        }
    }

    // The first three steps bring the balance to 0 while a round, an order or a spin is still
    // open, and wait 60 seconds in vain. Once nothing is open, the new gold comes within 20
    // seconds.
    [Fact]
    public void Players_get_new_play_money_only_after_their_bets_are_settled()
    {
        TestPlayer player = new(server, "maytrang"), friend = new(server, "haiau");
        new GoldRushBonus(server).AwardBonus(player.Session, 1_000, 5, isTrial: true); // a bonus game in trial mode, which pays nothing
        Ledger round = new(server, "");
        round.Take(player.Account, Accounts.InitialGold);
        server.Advance(60);
        Assert.Equal(0, player.Account.Gold);
        // Nothing has been paid out, so closing the round loses the whole bet.
        round.Close();
        server.Advance(10);
        Assert.Equal(0, player.Account.Gold); // the result of the round may still be covered on the player's screen
        server.Advance(10);
        Assert.Equal("Bạn đã hết Gold. Hệ thống tặng thêm để bạn có đủ 2,000,000 Gold chơi tiếp. Chúc bạn may mắn!", player.GetReceived("ALERT")[^1].ReadString());

        player.Account.Gold = 12_500;
        player.Request("CASH_OUT.EXCHANGE_ITEM", static request => request.WriteAsciiString("VTT").WriteInt(10_000));
        server.Advance(60);
        Assert.Equal(0, player.Account.Gold); // the player can still cancel the order
        player.Request("CASH_OUT.CANCEL", static request => request.WriteInt(5_001));

        player.Request("BUY_ITEM", static request => request.WriteAsciiString("WOODEN_WHEEL").WriteByte(1));
        player.Account.Gold = 0;
        server.Advance(60);
        Assert.Equal(0, player.Account.Gold); // the player has a paid spin left on the wheel
        // Uses up the spins, so that none holds back the new gold in the next step.
        for (int turn = 0; turn < 4; turn++)
        {
            player.Request("SPIN_LUCKY_WHEEL");
        }

        // Gold given away is deducted from the new gold: 2,000,000 - 12,500 = 1,987,500. Otherwise
        // a player could enrich a friend again and again by going broke.
        player.Account.Gold = 12_500;
        player.Request("TRANSFER", static request => request.WriteAsciiString("haiau").WriteLong(12_500));
        server.Advance(20);
        Assert.Equal((Accounts.InitialGold - 12_500, Accounts.InitialGold + 12_500), (player.Account.Gold, friend.Account.Gold));

        // Leaves 199 Gold, and 1,999,801 have now been given away in all. The deduction alone
        // would end at 199 again, yet the player gets 1,000.
        player.Request("TRANSFER", request => request.WriteAsciiString("haiau").WriteLong(player.Account.Gold - 199));
        server.Advance(20);
        Assert.Equal(1_000, player.Account.Gold);
        Assert.StartsWith("Bạn sắp hết Gold.", player.GetReceived("ALERT").Last(static message => message.RemainingBytes > 0).ReadString());
    }

    // ---- results

    [Theory]
    [InlineData("TAIXIU")]
    [InlineData("BAUCUA")]
    public void Round_results_are_saved_as_soon_as_they_are_shown(string game)
    {
        TestPlayer player = new(server, "maytrang");
        player.Request(game + ".ENTER");
        AdvanceUntil(() => player.ReceivedCommands.Contains(game + ".START"));
        player.Request(game + ".BET", request => _ = game == "TAIXIU"
            ? request.WriteLong(500_000).WriteByte(1)
            : request.WriteInt(500_000).WriteString("500000-0-0-0-0-0"));
        // The file keeps the balance from before the bet while the round is open, so a crash now
        // would cost the player nothing.
        Assert.Equal(Accounts.InitialGold, GetSavedGold("maytrang"));
        AdvanceUntil(() => player.ReceivedCommands.Contains(game + ".SHOW_RESULT"));
        Assert.NotEqual(Accounts.InitialGold, player.Account.Gold);
        Assert.Equal(player.Account.Gold, GetSavedGold("maytrang"));
        long goldAfterRound = player.Account.Gold;
        server.Dispose();
        Assert.Equal(goldAfterRound, GetSavedGold("maytrang"));
        RestartAfterCrash();
    }

    [Theory]
    [InlineData("maubinh", "SHOW_PLAYER_CARD")]
    [InlineData("xocdia", "DIVIDE_CHIP")]
    [InlineData("poker", "DIVIDE_CHIP")]
    public void Match_results_are_saved_as_soon_as_they_are_shown(string game, string resultCommand)
    {
        TestPlayer player = new(server, "maytrang");
        player.JoinTable(game);
        player.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        long previousGold = player.Account.Gold;
        while (player.Account.Gold == previousGold) // in some matches the balance does not change
        {
            // Forgets the result of the previous match, which would otherwise end the wait at once
            // and mislead the check of the order below.
            player.ClearReceived();
            AdvanceUntil(() => player.ReceivedCommands.Contains(resultCommand) || PlaceBetIfNeeded());
        }

        // Returns false in every case, so that only the result ends the wait; the bet is a side
        // effect.
        bool PlaceBetIfNeeded()
        {
            if (game == "xocdia" && server.TableManager.TableOf(player.Session)!.SeatOf(player.Account) is { State: "bet", Activity.HasActed: false })
            {
                // The bet itself lowers the balance, so the reference is taken again after it. A
                // lost bet then changes nothing more, and the loop plays on until a match pays.
                player.Request("BET", static request => request.WriteShort(5).WriteByte(0));
                previousGold = player.Account.Gold;
            }

            return false;
        }

        // Gives a balance message that is sent too early the time to arrive.
        server.Advance(0.5);
        Assert.DoesNotContain("BALANCE_CHANGED", player.ReceivedCommands.SkipWhile(name => name != resultCommand)); // the new balance must not arrive before the client has shown the result
        Assert.Equal(player.Account.Gold, GetSavedGold("maytrang"));
    }

    [Fact]
    public void The_log_explains_each_change_of_a_balance()
    {
        List<string> lines = [];
        server.Log.LineWritten += line => lines.Add(Regex.Replace(line.Text, " #[0-9]+", ""));
        TestPlayer player = new(server, "maytrang", gold: 1_000_000_000);
        player.Request("RECHARGE_BY_GIFT_CODE", static request => request.WriteAsciiString("KORVAL1234"));
        // Replaces the usual handler by one that pays and then refuses; no line about these 5,000
        // Gold may appear below.
        server.OnPlayerCommand("FEEDBACK", (session, _) =>
        {
            server.Cashier.Credit(session.Player, PaymentKind.Gift, 5_000);
            throw new RefusedException("Bạn đã gửi góp ý hôm nay."); // so the payment is undone
        });
        player.GetRefusal("FEEDBACK");

        // The bet is the whole balance, 1,000,000,000 plus the gift of 100,000, so whatever the
        // account holds after the refund is the refund.
        AdvanceUntil(() => player.ReceivedCommands.Contains("TAIXIU.REFUND") || TryBet("TAIXIU", static request => request.WriteLong(1_000_100_000).WriteByte(0)));
        long refund = player.Account.Gold;
        // A win changes the balance, a loss does not; then the fourth log line, after login, gift
        // and refund, ends the wait.
        AdvanceUntil(() => player.Account.Gold != refund || lines.Count == 4);
        long balance = player.Account.Gold;
        // Waits until a bet is accepted; Dispose then has to give it back.
        AdvanceUntil(() => player.Account.Gold < balance || TryBet("BAUCUA", static request => request.WriteInt(60_000).WriteString("10000-20000-0-0-0-30000")));
        server.Dispose();
        // If 400,000,000 came back and the bet was lost, the amount is 600,100,000, the balance
        // 400,000,000 and the result -600,100,000.
        Assert.Equal(
            [
                "maytrang has logged in with 2,000,000 Gold.",
                "maytrang, Quà tặng: amount 100,000, result +100,000, balance 1,000,100,000.",
                $"maytrang, Tài Xỉu: refund +{refund:N0}, balance {refund:N0}.",
                $"maytrang, Tài Xỉu: amount {1_000_100_000 - refund:N0}, result {balance - 1_000_100_000:+#,0;-#,0}, balance {balance:N0}.",
                $"maytrang, Bầu Cua: refund +60,000, balance {balance:N0}.",
                $"maytrang has left with {balance:N0} Gold.",
            ],
            lines);
        RestartAfterCrash();

        bool TryBet(string game, Action<OutgoingRequest> write)
        {
            player.TryRequest(game + ".BET", write);
            return false;
        }
    }

    [Fact]
    public void Results_are_saved_before_players_are_informed()
    {
        TestPlayer player = new(server, "maytrang");
        server.Accounts.Create("trangtron", "matkhau1");
        List<long> savedGold = [];
        // The callback runs for each message the server sends to this session, so it records what
        // was on disk at that very moment.
        Session sender = server.Connect(_ => savedGold.Add(GetSavedGold("trangtron")), static () => { });
        sender.Receive(new OutgoingRequest("LOGIN_NOW").WriteAsciiString("1.0.0").WriteAsciiString("vi-VN").WriteByte(0).WriteString("máy").ToBytes(server.Commands));
        // Drops the records made during the login, so that savedGold[0] belongs to the first
        // message after the transfer.
        savedGold.Clear();
        sender.Receive(new OutgoingRequest("TRANSFER").WriteAsciiString("trangtron").WriteLong(300).ToBytes(server.Commands));
        Assert.Equal(Accounts.InitialGold + 300, savedGold[0]);

        const int NewRound = 2, Higher = 0;
        void SendChoice(int choice) => player.Request("CAOTHAP.START", request => request.WriteInt(50_000).WriteByte(choice));
        // Adding the list count to the next number reads both before the flag that tells whether
        // the round is open.
        bool IsRoundOpen() => player.Request("CAOTHAP.GET_INFO", static request => request.WriteInt(50_000)) is var info && info.ReadList(static bet => bet.ReadInt()).Count + info.ReadInt() > 0 && info.ReadBool();
        // Guesses "higher" until the round is over. Unlike a bet in a timed round, this one is
        // gone from the saved balance at once, so a crash cannot undo a losing guess.
        for (SendChoice(NewRound); IsRoundOpen(); SendChoice(Higher))
        {
            Assert.Equal(Accounts.InitialGold - 50_000, GetSavedGold("maytrang"));
        }

        RestartAfterCrash();
        player = new(server, "maytrang", gold: null);
        Assert.Equal((false, Accounts.InitialGold - 50_000), (IsRoundOpen(), player.Account.Gold));
    }

    [Fact]
    public void A_finished_Cao_Thap_round_is_paid_after_a_server_crash()
    {
        TestPlayer player = new(server, "maytrang");
        // Starts rounds until one ends in the state that the payment after the crash needs. The
        // inner loop plays a single round and also stops when both prizes are 0, after which a new
        // round is started.
        for (bool isOver = false; !isOver;)
        {
            int choice = 2, higher, lower;
            do
            {
                IncomingMessage turn = player.Request("CAOTHAP.START", request => request.WriteInt(1_000).WriteByte(choice));
                (_, _, higher, lower) = (turn.ReadByte(), turn.ReadInt(), turn.ReadInt(), turn.ReadInt());
                turn.ReadList(static ace => ace.ReadInt());
                turn.ReadByteList();
                isOver = !turn.ReadBool() && turn.ReadInt() == 0;
                // Takes the guess with the smaller prize, unless that prize is 0: 1,200 for higher
                // and 3,000 for lower give 0 (higher), 2,000 and 1,100 give 1 (lower).
                choice = higher == 0 || (lower > 0 && lower < higher) ? 1 : 0;
            }
            while (!isOver && higher + lower > 0);
        }

        RestartAfterCrash();
        player = new(server, "maytrang", gold: null);
        long previousGold = player.Account.Gold, jackpot = server.Jackpots["caothap", 1_000];
        server.Advance(3);
        Assert.InRange(player.Account.Gold - previousGold, jackpot, long.MaxValue);
    }

    [Fact]
    public void Jackpots_and_unfinished_bonus_games_survive_a_server_crash()
    {
        TestPlayer player = new(server, "maytrang");
        new GoldRushBonus(server).AwardBonus(player.Session, 1_000, 5, isTrial: false);
        server.Jackpots.AddToJackpot("rozorez", 10_000, 5_000_000);
        // Opens the bonus game that was awarded above and leaves it there, so the server has to
        // settle it after the crash.
        player.Request("XBOX.START", static request => request.WriteInt(1_000).WriteString("").WriteInt(5).WriteBool(false));
        long jackpot = server.Jackpots["rozorez", 10_000];
        RestartAfterCrash();
        Assert.Equal(jackpot, server.Jackpots["rozorez", 10_000]);
        player = new(server, "maytrang", gold: null);
        Assert.InRange(player.Account.Gold, Accounts.InitialGold + 7_500, long.MaxValue); // the minimum of the first prize
        Assert.Equal(player.Account.Gold - Accounts.InitialGold, GetHistoryChanges(player).Sum());
    }

    // ---- history and events

    private static List<long> GetHistoryChanges(TestPlayer player)
    {
        // The fields are read in the order of the row, since tuple elements are evaluated from
        // left to right; the fifth holds the change as text.
        IncomingMessage reply = player.Request("MATCH.HISTORY", static request => request.WriteString("all").WriteByte(1).WriteString("").WriteString(""));
        return reply.ReadList(static row => (row.ReadLong(), row.ReadString(), row.ReadString(), row.ReadString(), Change: long.Parse(row.ReadString()), row.ReadString()).Change);
    }

    // The order of the payments matters, as the cancellation needs the order placed just before
    // it. Each request must add exactly one entry, so after the third there are three.
    [Fact]
    public void Every_payment_has_an_entry_in_the_history()
    {
        TestPlayer player = new(server, "maytrang"), other = new(server, "haiau");
        (string Command, Action<OutgoingRequest> Write)[] payments =
        [
            ("BUY_ITEM", static request => request.WriteAsciiString("WOODEN_WHEEL").WriteByte(5)),
            ("CASH_OUT.EXCHANGE_ITEM", static request => request.WriteAsciiString("VTT").WriteInt(10_000)),
            ("CASH_OUT.CANCEL", static request => request.WriteInt(5_001)),
            ("RECHARGE_BY_GIFT_CODE", static request => request.WriteAsciiString("KORVAL0001")),
            ("RECHARGE_BY_SC_EX", static request => request.WriteAsciiString("VTT").WriteAsciiString("9000000000001").WriteAsciiString("10000000001").WriteAsciiString("100000")),
            ("RECHARGE_BY_IAP_IOS", static request => request.WriteString("").WriteString("gold_20k").WriteString("token").WriteString("T-1")),
            ("PHONE.ACTIVE", static _ => { }),
            ("TRANSFER", static request => request.WriteAsciiString("haiau").WriteLong(500)),
        ];
        for (int i = 0; i < payments.Length; i++)
        {
            player.Request(payments[i].Command, payments[i].Write);
            Assert.Equal(i + 1, GetHistoryChanges(player).Count);
            Assert.Equal(player.Account.Gold - Accounts.InitialGold, GetHistoryChanges(player).Sum());
        }

        Assert.NotEmpty(other.GetRefusal("RECHARGE_BY_IAP_IOS", payments[5].Write)); // the purchase has been credited already
        Assert.Equal(Accounts.InitialGold + 500, other.Account.Gold);
    }

    [Fact]
    public void A_wheel_spin_reports_the_number_of_its_history_entry()
    {
        TestPlayer player = new(server, "maytrang");
        IncomingMessage spin = player.Request("SPIN_LUCKY_WHEEL");
        long number = (spin.ReadByte(), spin.ReadString(), spin.ReadInt(), spin.ReadByte(), spin.ReadLong()).Item5;
        IncomingMessage history = player.Request("MATCH.HISTORY", static request => request.WriteString("vongquay").WriteByte(1).WriteString("").WriteString(""));
        // The list begins with its count, and its row with the number of the entry.
        Assert.Equal((1, number), (history.ReadByte(), history.ReadLong()));
    }

    [Fact]
    public void Players_at_the_same_table_see_a_balance_change_after_a_transfer()
    {
        TestPlayer player = new(server, "maytrang"), friend = new(server, "haiau");
        player.JoinTable("1");
        player.GetTable();
        friend.JoinTable("1");
        player.Request("TRANSFER", static request => request.WriteAsciiString("havy").WriteLong(500_000));
        IncomingMessage message = friend.GetReceived("BALANCE_CHANGED")[^1];
        Assert.Equal((player.GetTable().MySlot, player.Account.Gold), (message.ReadByte(), message.ReadLong()));
    }
}
