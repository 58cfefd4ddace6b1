using Korval.CardTable;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>What all card tables share, seen by clients at a Tien Len table.</summary>
public sealed class CardTableTests() : ServerFixture(5)
{
    private void Until(Func<bool> condition, double limit = 300, Action? each = null)
    {
        for (double waited = 0; !condition(); waited += 0.25)
        {
            Assert.True(waited < limit, "It does not come.");
            server.Advance(0.25);
            each?.Invoke();
        }
    }

    /// <summary>Throws his lowest card when he may and passes when he must answer.</summary>
    private static void Act(WirePlayer player)
    {
        TableData table = player.Look();
        if (table.IsPlaying && table.TurnSlot == table.MySlot && table.State == 2)
        {
            if (table.Board.Any(static group => group.Slot == -1))
            {
                player.Ask("PASS_TURN");
            }
            else
            {
                player.Fire(table.MyCards[0]);
            }
        }
    }

    private const string Held = "Gold này đang được giữ cho ván bài của bạn.";

    [Fact]
    public void Nobody_gives_away_from_another_window_what_is_still_played_for()
    {
        WirePlayer player = new(server, "maytrang");
        player.Join("1", 4);
        Until(() => player.Look().IsPlaying);
        WirePlayer again = new(server, "maytrang", gold: null);
        Assert.Equal(Accounts.InitialGold - 100_000, server.GetFreeGold(player.Account)); // a match for 10,000 can cost ten times as much
        again.Ask("TRANSFER", static request => request.WriteAsciiString("havy").WriteLong(1_900_000));
        Assert.Equal(Held, again.Refused("TRANSFER", static request => request.WriteAsciiString("havy").WriteLong(1)));
        Assert.Equal(Held, again.Refused("CASH_OUT.EXCHANGE_ITEM", static request => request.WriteAsciiString("VTT").WriteInt(10_000)));
        Assert.Equal(Held, again.Refused("GUMMY.START", static request => request.WriteInt(100)));
        again.Go("maubinh");
        Assert.Equal(Held, again.Refused("CREATE_RULE", static request => request.WriteByte(0)));
        Until(() => server.TableManager.Tables.All(table => table.SeatOf(again.Account) == null));
        again.Ask("TRANSFER", request => request.WriteAsciiString("havy").WriteLong(again.Account.Gold));
    }

    [Fact]
    public void Two_people_and_their_bots_play_ten_matches_and_every_coin_is_accounted_for()
    {
        WirePlayer one = new(server, "maytrang"), two = new(server, "haiau");
        string path = one.Join("1", 4);
        one.Look();
        Assert.Equal(path, two.Join("1", 4)); // friends meet
        Until(() => one.Heard("GAMEOVER").Length == 10, 3600, () =>
        {
            Act(one);
            Act(two);
        });

        Dictionary<int, long> won = [];
        foreach (IncomingMessage over in one.Heard("GAMEOVER"))
        {
            List<MatchResult> results = MatchResult.ReadAll(over);
            Assert.Equal("", over.ReadString());
            Assert.InRange(results.Count, 2, 4);
            Assert.Equal(0, results.Sum(static result => result.Money));
            Assert.Equal(1, results[0].Grade);
            Assert.True(results[0].Money > 0);
            results.ForEach(result => won[result.Slot] = won.GetValueOrDefault(result.Slot) + result.Money);
        }

        Assert.Equal(one.Account.Gold, Accounts.InitialGold + won[one.Look().MySlot]);
        Assert.Equal(two.Account.Gold, Accounts.InitialGold + won[two.Look().MySlot]);
        Assert.Equal([.. one.Look().Players.Select(player => player.chips)], server.TableManager.Tables.Single(table => table.Settings.Path == path).Seats.Select(seat => seat.Player.Gold));
    }

    [Fact]
    public void A_match_is_told_in_the_order_in_which_clients_need_it()
    {
        WirePlayer player = new(server, "maytrang");
        player.Join("1");
        TableData table = player.Look();
        Assert.Equal((false, 0, -1), (table.IsPlaying, table.State, table.TurnSlot));
        Until(() => player.Names.Contains("START_MATCH"));
        Until(() => player.Names.Contains("GAMEOVER"), each: () => Act(player));

        string[] told = ["SET_TURN", "ENTER_STATE", "START_MATCH", "MOVE", "SHOW_PLAYER_CARD", "GAMEOVER", "BALANCE_CHANGED"];
        string[] names = [.. player.Names.Where(told.Contains)];
        Assert.Equal(["SET_TURN", "START_MATCH", "SET_TURN", "ENTER_STATE"], names[..4]);
        Assert.True(Array.IndexOf(names, "SHOW_PLAYER_CARD") > Array.LastIndexOf(names, "MOVE"));
        string[] results = ["BALANCE_CHANGED", "GAMEOVER"]; // in either order, but each gives the end away
        int shown = Array.LastIndexOf(names, "SHOW_PLAYER_CARD");
        Assert.Equal(results, names[(shown + 1)..].Distinct().Order());
        Assert.Empty(names[..shown].Intersect(results));

        IncomingMessage start = player.Heard("START_MATCH")[0];
        TableSnapshot.SkipPoints(start);
        IReadOnlyList<CardGroup> board = CardGroup.ReadBoard(start);
        Assert.Single(board, static group => group.Cards != null);
        Assert.All(board, static group => Assert.Equal(13, group.Count));
    }

    [Fact]
    public void Nonsense_and_cheating_are_refused_and_change_nothing()
    {
        OddRequests = true;
        WirePlayer player = new(server, "maytrang"), watcher = new(server, "haiau");
        player.Refused("FIRE_CARD", request => request.WriteByteList([5]));
        player.Join("1");
        player.Look();
        player.Refused("PASS_TURN");
        Until(() => player.Names.Contains("START_MATCH"));
        player.Refused("FIRE_CARD", request => request.WriteByteList([player.Look().MyCards[0]])); // the cards still fly
        watcher.Join("1");
        watcher.Refused("PASS_TURN");

        bool Mine(TableData table) => table.IsPlaying && table.TurnSlot == table.MySlot;
        Until(() => Mine(player.Look()));
        TableData before = player.Look();
        int strange = Enumerable.Range(0, 52).First(code => !before.MyCards.Contains(code));
        int[][] nonsense = [[strange], [], [-1], [99], [before.MyCards[0], before.MyCards[0]], [.. before.MyCards], [.. Enumerable.Repeat(3, 3000)]];
        foreach (int[] cards in nonsense)
        {
            player.Refused("FIRE_CARD", request => request.WriteByteList(cards));
        }

        player.Refused("FIRE_CARD", request => request.WriteShort(9).WriteByte(1)); // promises more than it holds
        player.Refused("FIRE_CARD");
        Assert.Equal(before.MyCards, player.Look().MyCards);
        Act(player);
        player.Refused("FIRE_CARD", request => request.WriteByteList([before.MyCards[^1]])); // not his turn any more
    }

    [Fact]
    public void Who_loses_his_link_in_mid_match_finds_his_cards_or_his_result_again()
    {
        WirePlayer player = new(server, "maytrang");
        string path = player.Join("1");
        player.Look();
        Until(() => player.Look() is { IsPlaying: true, TurnSlot: >= 0 });
        int slot = player.Look().MySlot;
        player.Ask("CAOTHAP.START", static request => request.WriteInt(1_000).WriteByte(2));
        player.Session.Disconnect();
        server.Advance(4);

        player = new(server, "maytrang");
        server.Advance(5);
        Assert.Contains("Vào lại bàn 100 Gold", player.Heard("ALERT")[^1].ReadString()); // the later word is seen
        Assert.Equal(path, player.Join("1"));
        TableData table = player.Look();
        Assert.Equal((slot, true), (table.MySlot, table.IsPlaying));
        Assert.NotEmpty(table.MyCards);

        player.Session.Disconnect();
        server.Advance(300);
        Assert.NotEqual(Accounts.InitialGold, player.Account.Gold);
        Assert.DoesNotContain(server.TableManager.Tables, left => left.Settings.Path == path); // and the table has closed
    }

    [Fact]
    public void Who_loses_his_link_at_one_table_after_the_other_is_called_back_to_both()
    {
        WirePlayer player = new(server, "maytrang");
        foreach (string game in (string[])["1", "maubinh"])
        {
            player.Join(game);
            player.Look();
            Until(() => server.TableManager.TableOf(player.Session)!.SeatOf(player.Account)!.IsPlaying);
            player.Session.Disconnect();
            player = new(server, "maytrang");
        }

        server.Advance(5);
        string told = player.Heard("ALERT")[^1].ReadString();
        Assert.All((string[])["Ván Tiến Lên Miền Nam", "Ván Mậu Binh"], match => Assert.Contains(match, told));
    }

    /// <summary>Seconds of his own turns as the table is told, in the order in which they came.</summary>
    private int[] TurnsOf(WirePlayer player)
    {
        int slot = server.TableManager.TableOf(player.Session)!.SeatOf(player.Account)!.Slot;
        return [.. player.Heard("SET_TURN").Select(Turn.Read).Where(turn => turn.Slot == slot).Select(static turn => turn.Seconds - turn.ElapsedSeconds)];
    }

    [Fact]
    public void Who_sleeps_holds_up_nobody_until_he_acts()
    {
        WirePlayer player = new(server, "maytrang");
        player.Join("1");
        player.Look();
        Until(() => TurnsOf(player).Length == 4);
        Assert.Equal([20, 20, 5, 5], TurnsOf(player));
        Assert.Equal(2, player.Heard("ALERT").Count(static note => note.RemainingBytes > 0 && note.ReadString() == "Bạn để hết giờ liên tiếp nên lượt này chỉ có 5 giây."));
        int slot = player.Look().MySlot;
        Assert.All(player.Heard("SET_TURN").Select(Turn.Read).Where(turn => turn.Slot >= 0 && turn.Slot != slot), static turn => Assert.Equal(20, turn.Seconds));
        Act(player);
        player.Forget();
        Until(() => TurnsOf(player).Length == 1, each: () => player.Account.Gold = Accounts.InitialGold);
        Assert.Equal([20], TurnsOf(player));
    }

    [Fact]
    public void Who_is_cut_off_has_the_rest_of_his_turn_to_come_back_and_who_leaves_has_not()
    {
        WirePlayer player = new(server, "maytrang"), other = new(server, "haiau");
        player.Join("1");
        player.Look();
        other.Join("1");
        Korval.Practice.CardTable table = server.TableManager.TableOf(player.Session)!;
        foreach (bool isCut in (bool[])[true, false])
        {
            Until(() => table.SeatOf(player.Account) is { HasTurn: true });
            if (isCut)
            {
                player.Session.Disconnect();
            }
            else
            {
                player.GoUp();
            }

            server.Advance(6);
            Assert.Equal(isCut, table.SeatOf(player.Account) is { HasTurn: true });
            player = new(server, "maytrang");
            player.Go("1");
            Assert.Equal(isCut ? 1 : 9, player.Bets().Count(static bet => bet.IsOpen)); // whose link was cut shall find back
            player.Join("1");
            player.Look();
        }
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)] // at once where there is a free seat; but the match is not his
    public void Who_comes_in_mid_match_plays_the_next(bool isCurt, int state)
    {
        server.Options.UsesUnusualTableBehaviour = isCurt;
        WirePlayer player = new(server, "maytrang"), late = new(server, "haiau");
        int bet = Enumerable.Range(0, 8).First(bet =>
        {
            player.Join("1", bet);
            Until(() => player.Look().IsPlaying);
            return server.TableManager.TableOf(player.Session)!.Seats.Count() < 4;
        });
        late.Join("1", bet);
        TableData table = late.Look();
        Assert.Equal((isCurt, state, true), (table.MySlot >= 0, table.State, table.IsPlaying));
        Assert.DoesNotContain(table.Board, static group => group.Slot >= 0 && group.Cards != null);

        player.Forget();
        late.Forget();
        Until(() => late.Names.Contains("START_MATCH"), each: () => Act(player));
        Assert.Equal(!isCurt, player.Heard("SLOT_IN_TABLE_CHANGED").Select(static note => note.ReadAsciiString()).Contains("haiau"));
        Assert.Equal(13, late.Look().MyCards.Count);
    }

    [Fact]
    public void Who_logs_in_as_another_player_has_left_the_table()
    {
        WirePlayer player = new(server, "maytrang");
        server.Accounts.Create("trangtron", "matkhau1");
        player.Join("1");
        Until(() => player.Look().IsPlaying);
        Korval.Practice.Seat seat = server.TableManager.TableOf(player.Session)!.SeatOf(player.Account)!;
        player.LogIn("trangtron");
        Assert.Equal(("Lobby", true), (player.Session.Path, seat.IsAbsent));
    }

    [Fact]
    public void The_founder_may_put_others_out_between_matches()
    {
        WirePlayer owner = new(server, "maytrang"), guest = new(server, "haiau");
        owner.Go("1");
        owner.Go("0");
        string id = owner.Ask("CREATE_RULE", request => request.WriteByte(0).WriteByte(1).WriteAsciiString("maxNumberOfSlot").WriteString("2")).ReadAsciiString();
        Assert.Equal($"Lobby.1.0.{id}", guest.Join("1"));
        Assert.Equal(2, owner.Look().Players.Count);
        WirePlayer third = new(server, "giomua");
        Assert.Equal("Bàn đã đủ người.", third.Refused("ENTER_PLACE", request => request.WriteAsciiString($"Lobby.1.0.{id}").WriteString("")));
        third.Go("1");
        third.Go("0");
        Assert.Equal("Bàn đã đủ người.", owner.Refused("INVITE", static request => request.WriteAsciiString("giomua")));
        guest.Refused("KICK_PLAYER", request => request.WriteAsciiString("maytrang"));
        owner.Ask("KICK_PLAYER", request => request.WriteAsciiString("haiau"));
        Assert.Equal(2, guest.Heard("KICK_PLAYER")[^1].ReadByte());
        Assert.Equal("Lobby.1", guest.Session.Path);
        guest.Refused("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""));
        Assert.NotEqual(owner.Session.Path, guest.Join("1"));
        Assert.Equal(["maytrang"], owner.Look().Players.Select(player => player.userName));

        Until(() => owner.Look().IsPlaying); // a bot takes the free seat
        Assert.Equal(2, owner.Look().Players.Count);
        Assert.Equal("Bàn đã đủ người.", owner.Refused("INVITE", static request => request.WriteAsciiString("havy")));
        owner.Ask("INVITE", static request => request.WriteAsciiString("giomua")); // for whom it stands up
    }

    /// <summary>Else there would be no empty seat to press on.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)] // he wants anybody
    public void Who_founds_a_table_for_two_has_time_to_ask_a_friend(bool asksBot, int sitting)
    {
        WirePlayer owner = new(server, "maytrang");
        owner.Go("1");
        owner.Go("0");
        owner.Ask("CREATE_RULE", request => request.WriteByte(0).WriteByte(1).WriteAsciiString("maxNumberOfSlot").WriteString("2"));
        owner.Look();
        if (asksBot)
        {
            owner.Ask("INVITE", static request => request.WriteAsciiString("havy"));
        }

        server.Advance(7);
        Assert.Equal(sitting, owner.Look().Players.Count);
        Until(() => owner.Look().IsPlaying);
    }

    [Fact]
    public void Who_gets_up_during_the_countdown_does_not_keep_the_match_from_beginning()
    {
        WirePlayer owner = new(server, "maytrang"), guest = new(server, "haiau");
        owner.Go("1");
        owner.Go("0");
        owner.Ask("CREATE_RULE", request => request.WriteByte(0).WriteByte(1).WriteAsciiString("maxNumberOfSlot").WriteString("2"));
        guest.Join("1");
        owner.Look();
        for (int i = 0; i < 3; i++)
        {
            server.Advance(1);
            guest.GoUp();
            guest.Join("1");
        }

        guest.GoUp();
        server.Advance(1.1);
        Assert.True(owner.Look().IsPlaying);
    }

    [Fact]
    public void Whom_the_owner_asks_back_finds_the_table_again()
    {
        WirePlayer owner = new(server, "maytrang"), guest = new(server, "haiau");
        owner.Go("1");
        owner.Go("0");
        owner.Ask("CREATE_RULE", static request => request.WriteByte(0));
        string path = guest.Join("1");
        Assert.Equal(owner.Session.Path, path);
        owner.Ask("KICK_PLAYER", static request => request.WriteAsciiString("haiau"));
        Assert.NotEqual(path, guest.Join("1"));
        guest.GoUp();
        owner.Ask("INVITE", static request => request.WriteAsciiString("haiau"));
        Assert.Equal(path, guest.Join("1"));
    }

    [Fact]
    public void Gold_decides_who_may_sit_and_who_must_go()
    {
        WirePlayer player = new(server, "maytrang", gold: 500);
        string path = player.Join("1");
        player.Refused("CREATE_RULE", request => request.WriteByte(1)); // 500 a match
        player.Look();
        Until(() => player.Names.Contains("GAMEOVER"), each: () => Act(player));
        player.Account.Gold = 20; // spent elsewhere
        server.Advance(7);
        Assert.Equal(2, player.Heard("KICK_PLAYER").Single().ReadByte());
        Assert.DoesNotContain(server.TableManager.Tables, table => table.Settings.Path == path);
    }

    [Fact]
    public void A_bot_who_has_lost_all_is_not_back_at_once_with_millions()
    {
        WirePlayer player = new(server, "maytrang");
        player.Join("1");
        Korval.Practice.CardTable table = server.TableManager.TableOf(player.Session)!;
        HashSet<Account> ruined = [];
        for (int match = 0; match < 4; match++)
        {
            player.Forget();
            player.Look();
            Until(() => player.Names.Contains("GAMEOVER"), each: () => Act(player));
            Account[] bots = [.. table.Seats.Where(static seat => seat.IsBot).Select(static seat => seat.Player)];
            Assert.All(bots, bot => Assert.True(ruined.Add(bot)));
            Array.ForEach(bots, static bot => bot.Gold = 0);
        }
    }

    [Fact]
    public void An_invitation_reaches_people_in_the_rooms_and_brings_bots_to_the_table()
    {
        WirePlayer host = new(server, "maytrang"), guest = new(server, "haiau"), elsewhere = new(server, "giomua");
        guest.Go("1");
        guest.Go("0");
        elsewhere.Go("maubinh");
        elsewhere.Go("0");
        string path = host.Join("1", 5);
        IncomingMessage reply = host.Ask("LIST_ZONE_PLAYER");
        List<string> names = reply.ReadList(reply.ReadShort(), row =>
        {
            row.ReadLong();
            string name = row.ReadAsciiString();
            row.ReadByte();
            row.ReadLong();
            row.ReadLong();
            row.ReadLong();
            row.ReadShort();
            row.ReadAsciiString();
            row.ReadShort();
            return name;
        });
        Assert.Equal("haiau", names[0]);
        Assert.DoesNotContain("giomua", names);

        host.Ask("INVITE", request => request.WriteAsciiString("haiau"));
        IncomingMessage question = guest.Heard("INVITE").Single();
        Assert.Equal(("maytrang", 1, path.Split('.')[3]), (question.ReadAsciiString(), question.ReadByte(), $"{question.ReadShort()}"));
        server.Advance(50);
        Assert.Equal(2, guest.Heard("INVITE").Length); // and after a while the house asks too
        Assert.Empty(host.Heard("INVITE").Skip(1)); // the answer to his own
    }

    /// <summary>He reads it while the bots of the table are already on their way.</summary>
    [Theory]
    [InlineData(18, true)]
    [InlineData(null, false)]
    public void The_first_match_waits_a_little_for_friends_who_have_been_invited(int? answersAfter, bool plays)
    {
        WirePlayer host = new(server, "maytrang"), friend = new(server, "trangtron"), other = new(server, "sonca");
        foreach (WirePlayer player in (WirePlayer[])[host, friend, other])
        {
            player.Go("0");
            player.Go("0");
        }

        string id = host.Ask("CREATE_RULE", static request => request.WriteByte(0)).ReadAsciiString();
        host.Look();
        Until(() => host.Heard("SET_TURN").Length > 0);
        Assert.Equal((-2, 6), (host.Heard("SET_TURN")[^1].ReadByte(), Skip(host.Heard("SET_TURN")[^1]).ReadShort()));
        host.Ask("INVITE", static request => request.WriteAsciiString("trangtron"));
        Assert.Equal(0, Skip(host.Heard("SET_TURN")[^1]).ReadShort());
        int seated = host.Look().Players.Count;
        server.Advance(answersAfter ?? 12);
        Assert.Equal(seated, host.Look().Players.Count);
        if (plays)
        {
            friend.Ask("ENTER_PLACE", request => request.WriteAsciiString($"Lobby.0.0.{id}").WriteString(""));
            friend.Look();
        }
        else
        {
            host.Ask("INVITE", static request => request.WriteAsciiString("sonca")); // prolongs nothing
            server.Advance(7.9);
            Assert.Equal(seated, host.Look().Players.Count);
        }

        server.Advance(6.2);
        Assert.Single(host.Heard("START_MATCH"));
        Assert.Equal(plays, friend.Heard("START_MATCH").Length == 1);
        if (!plays)
        {
            Until(() => host.Heard("GAMEOVER").Length > 0);
            host.Ask("INVITE", static request => request.WriteAsciiString("trangtron")); // once was enough
            server.Advance(13.2);
            Assert.Equal(2, host.Heard("START_MATCH").Length);
        }

        static IncomingMessage Skip(IncomingMessage turn) => (turn.ReadByte(), turn).turn;
    }

    [Fact]
    public void The_house_asks_who_has_looked_around_for_a_while_to_play_what_he_plays()
    {
        WirePlayer player = new(server, "maytrang");
        server.History.AddPlay(player.Account, "1", "Tiến Lên", 500, -200);
        server.History.AddPlay(player.Account, "maubinh", "Mậu Binh", 100, -200);
        player.Go("1");
        player.Go("0");
        player.GoAcross(2);
        server.Advance(30);
        player.Join("1", 8);
        server.Advance(40);
        player.GoUp();
        server.Advance(40);
        Assert.Empty(player.Heard("INVITE"));
        server.Advance(60);
        IncomingMessage question = player.Heard("INVITE").Single();
        Assert.Equal((0, 1), (Skip(question).ReadByte(), BetOf(question)));

        static IncomingMessage Skip(IncomingMessage question) => (question.ReadAsciiString(), question).question;
        static int BetOf(IncomingMessage question) => (question.ReadShort(), question.ReadString(), question.ReadByte(), question.ReadByte()).Item4;
    }

    [Fact]
    public void Where_a_drawn_card_lies_in_a_hand_is_told_to_its_owner_alone()
    {
        const int Deck = -1;
        WirePlayer player = new(server, "maytrang");
        player.Join("0");
        player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        Until(() => player.Names.Contains("GAMEOVER"));
        var draws = player.Heard("MOVE").Select(static move => (Cards: move.ReadByteList(), From: move.ReadByte(), move.ReadByte(), move.ReadByte(), move.ReadByte(), Place: move.ReadByte()))
            .Where(static move => move.From == Deck).ToLookup(static move => move.Cards.Count, static move => move.Place);
        Assert.All(draws[0], static place => Assert.Equal(0, place));
        Assert.Contains(draws[1], static place => place > 0);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4, true)]
    public void Whoever_comes_and_goes_the_tables_go_on(int seed, bool isCurt = false)
    {
        server.Options.UsesUnusualTableBehaviour = isCurt;
        Random random = new(seed);
        string[] names = ["maytrang", "haiau", "giomua", "trongchoai", "havy", "tuankiet"];
        WirePlayer[] players = [.. names.Select(name => new WirePlayer(server, name))];
        int matches = 0;
        for (int step = 0; step < 6000; step++)
        {
            server.Advance(0.5 * random.NextDouble());
            int i = random.Next(players.Length);
            WirePlayer player = players[i];
            bool isAtTable = server.TableManager.TableOf(player.Session) != null;
            switch (random.Next(120))
            {
                case 0:
                    player.Session.Disconnect();
                    players[i] = new(server, names[i], Math.Max(player.Account.Gold, 10_000));
                    break;
                case 1 when isAtTable:
                    player.GoUp();
                    break;
                case < 12 when !isAtTable:
                    player.Account.Gold += 1_000;
                    player.Join("1", random.Next(2));
                    break;
                case > 20 when isAtTable:
                    Act(player);
                    break;
            }

            Assert.All(server.TableManager.Tables, table => Assert.Equal(table.Seats.Count(), table.Seats.Select(seat => seat.Player).Distinct().Count()));
            matches += player.Heard("GAMEOVER").Length;
            player.Forget();
        }

        Assert.True(matches > 60, $"Only {matches} results were seen.");
        Array.ForEach(players, player => player.Session.Disconnect());
        server.Advance(300);
        Assert.All(server.TableManager.Tables, table => Assert.All(table.Seats, seat => Assert.True(seat.IsBot)));
        Assert.InRange(server.TableManager.Tables.Count, 0, 12); // one for each bet
    }
}
