/*
 * Plays whole matches against a simulated server to check seats, turns, Gold, invitations and the
 * order of events at card tables. TestPlayer objects send requests as clients do, and the tests
 * compare the received messages with the state of the server's own tables. Time passes only when a
 * test advances the server, usually through AdvanceUntil, which can let a player act after each
 * small step. Bots fill the remaining seats, so most expectations hold for any cards dealt.
 */
using Korval.CardTable;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>Tests what all card tables have in common, at a table for Tiến Lên.</summary>
public sealed class CardTableTests() : ServerFixture(5)
{
    /// <summary>
    /// The condition is checked before the first step, so nothing happens if it is already true.
    /// The callback runs after each quarter of a second and before the next check, which lets
    /// players react in time. With the default limit, the test fails after 300 simulated seconds
    /// instead of running forever.
    /// </summary>
    private void AdvanceUntil(Func<bool> condition, double maxSeconds = 300, Action? afterEachStep = null)
    {
        for (double waitedSeconds = 0; !condition(); waitedSeconds += 0.25)
        {
            Assert.True(waitedSeconds < maxSeconds, "The condition does not become true.");
            server.Advance(0.25);
            afterEachStep?.Invoke();
        }
    }

    /// <summary>If it is the player's turn, passes. A player who opens a trick plays their lowest card instead.</summary>
    private static void PlayLowestCardOrPass(TestPlayer player)
    {
        TableData table = player.GetTable();
        if (table.IsPlaying && table.TurnSlot == table.MySlot && table.StateId == 2)
        {
            // A group with slot -1 holds the cards to beat. Without one, the player opens the
            // trick and cannot pass, so a card must be played. Taking the first card relies on the
            // hand being sorted from low to high.
            if (table.Board.Any(static group => group.Slot == -1))
            {
                player.Request("PASS_TURN");
            }
            else
            {
                player.PlayCards(table.MyCards[0]);
            }
        }
    }

    private const string ReservedGoldError = "Gold này đang được giữ cho ván bài của bạn.";

    [Fact]
    public void Gold_reserved_for_a_match_cannot_be_spent_in_another_window()
    {
        TestPlayer player = new(server, "maytrang");
        player.JoinTable("1", 4);
        AdvanceUntil(() => player.GetTable().IsPlaying);
        TestPlayer secondWindow = new(server, "maytrang", gold: null);
        Assert.Equal(Accounts.InitialGold - 100_000, server.Cashier.GetFreeGold(player.Account)); // the match reserves ten times its bet of 10,000
        // This transfer uses up the free Gold, so afterwards even 1 Gold is refused. The requests
        // that follow try other ways to spend: exchanging for a card, starting another game and
        // creating a table.
        secondWindow.Request("TRANSFER", static request => request.WriteAsciiString("havy").WriteLong(1_900_000));
        Assert.Equal(ReservedGoldError, secondWindow.GetRefusal("TRANSFER", static request => request.WriteAsciiString("havy").WriteLong(1)));
        Assert.Equal(ReservedGoldError, secondWindow.GetRefusal("CASH_OUT.EXCHANGE_ITEM", static request => request.WriteAsciiString("VTT").WriteInt(10_000)));
        Assert.Equal(ReservedGoldError, secondWindow.GetRefusal("GUMMY.START", static request => request.WriteInt(100)));
        secondWindow.EnterGameOrRoom("maubinh");
        Assert.Equal(ReservedGoldError, secondWindow.GetRefusal("CREATE_RULE", static request => request.WriteByte(0)));
        // Both windows share one account, so this waits until the first window's seat is gone as
        // well. The reservation ends with it, and the whole balance can be transferred.
        AdvanceUntil(() => server.TableManager.Tables.All(table => table.SeatOf(secondWindow.Account) == null));
        secondWindow.Request("TRANSFER", request => request.WriteAsciiString("havy").WriteLong(secondWindow.Account.Gold));
    }

    [Fact]
    public void Balances_change_by_the_announced_match_results()
    {
        TestPlayer one = new(server, "maytrang"), two = new(server, "haiau");
        string path = one.JoinTable("1", 4);
        one.GetTable();
        Assert.Equal(path, two.JoinTable("1", 4)); // the server leads players to a table with other people
        // Ten matches take far longer than the default limit, so it is raised to an hour. Both
        // people act after each step; otherwise their turns would run out and slow the matches
        // down.
        AdvanceUntil(() => one.GetReceived("GAMEOVER").Length == 10, 3600, () =>
        {
            PlayLowestCardOrPass(one);
            PlayLowestCardOrPass(two);
        });

        // Sums up the announced results for each slot over the ten matches. For example, +300
        // followed by -100 gives 200, which must be the difference between the player's balance
        // and InitialGold.
        Dictionary<int, long> winsBySlot = [];
        foreach (IncomingMessage gameOver in one.GetReceived("GAMEOVER"))
        {
            List<MatchResult> results = MatchResult.ReadAll(gameOver);
            Assert.Equal("", gameOver.ReadString());
            Assert.InRange(results.Count, 2, 4);
            // What the losers pay is exactly what the winners get, so a match neither creates nor
            // destroys Gold. The winner is listed first.
            Assert.Equal(0, results.Sum(static result => result.Money));
            Assert.Equal(1, results[0].Grade);
            Assert.True(results[0].Money > 0);
            results.ForEach(result => winsBySlot[result.Slot] = winsBySlot.GetValueOrDefault(result.Slot) + result.Money);
        }

        // The slot is looked up only now, which works because both players keep their seats during
        // the ten matches.
        Assert.Equal(one.Account.Gold, Accounts.InitialGold + winsBySlot[one.GetTable().MySlot]);
        Assert.Equal(two.Account.Gold, Accounts.InitialGold + winsBySlot[two.GetTable().MySlot]);
        // The chips shown to the client must equal the real balances at all seats, including those
        // of the bots, and in the same order.
        Assert.Equal([.. one.GetTable().Players.Select(player => player.chips)], server.TableManager.Tables.Single(table => table.Settings.TablePath == path).Seats.Select(seat => seat.Player.Gold));
    }

    [Fact]
    public void Match_events_arrive_in_the_order_that_clients_need()
    {
        TestPlayer player = new(server, "maytrang");
        player.JoinTable("1");
        TableData table = player.GetTable();
        Assert.Equal((false, 0, -1), (table.IsPlaying, table.StateId, table.TurnSlot));
        AdvanceUntil(() => player.ReceivedCommands.Contains("START_MATCH"));
        AdvanceUntil(() => player.ReceivedCommands.Contains("GAMEOVER"), afterEachStep: () => PlayLowestCardOrPass(player));

        string[] matchEvents = ["SET_TURN", "ENTER_STATE", "START_MATCH", "MOVE", "SHOW_PLAYER_CARD", "GAMEOVER", "BALANCE_CHANGED"];
        // Keeps the order of arrival but drops unrelated messages, so the positions below compare
        // match events only.
        string[] receivedEvents = [.. player.ReceivedCommands.Where(matchEvents.Contains)];
        // The first SET_TURN announces the countdown and comes before the match starts. The second
        // one gives a player the turn.
        Assert.Equal(["SET_TURN", "START_MATCH", "SET_TURN", "ENTER_STATE"], receivedEvents[..4]);
        Assert.True(Array.IndexOf(receivedEvents, "SHOW_PLAYER_CARD") > Array.LastIndexOf(receivedEvents, "MOVE"));
        string[] resultEvents = ["BALANCE_CHANGED", "GAMEOVER"]; // these events can arrive in either order; both reveal the result
        int lastShownHand = Array.LastIndexOf(receivedEvents, "SHOW_PLAYER_CARD");
        // Order sorts the names alphabetically, as in the expected array, so either order of
        // arrival passes. After the last shown hand nothing but these two events may follow, and
        // both must occur.
        Assert.Equal(resultEvents, receivedEvents[(lastShownHand + 1)..].Distinct().Order());
        // A result that arrived before the hands were shown would give away the outcome too early.
        Assert.Empty(receivedEvents[..lastShownHand].Intersect(resultEvents));

        IncomingMessage start = player.GetReceived("START_MATCH")[0];
        // Messages are read from front to back, so the points must be skipped before the board can
        // be read.
        TableSnapshot.SkipPoints(start);
        IReadOnlyList<CardGroup> board = CardGroup.ReadBoard(start);
        // Only one group has visible cards, the player's own hand. For the others the client
        // learns the number of cards, 13, but not which ones.
        Assert.Single(board, static group => group.Cards != null);
        Assert.All(board, static group => Assert.Equal(13, group.Count));
    }

    [Fact]
    public void Invalid_moves_are_refused_and_leave_the_hand_unchanged()
    {
        AllowsInvalidRequests = true;
        TestPlayer player = new(server, "maytrang"), spectator = new(server, "haiau");
        player.GetRefusal("FIRE_CARD", request => request.WriteByteList([5]));
        player.JoinTable("1");
        player.GetTable();
        player.GetRefusal("PASS_TURN");
        AdvanceUntil(() => player.ReceivedCommands.Contains("START_MATCH"));
        player.GetRefusal("FIRE_CARD", request => request.WriteByteList([player.GetTable().MyCards[0]])); // the cards are still being dealt
        // The match is already running, so the second player only watches and has no turn to pass.
        spectator.JoinTable("1");
        spectator.GetRefusal("PASS_TURN");

        bool IsOwnTurn(TableData table) => table.IsPlaying && table.TurnSlot == table.MySlot;
        AdvanceUntil(() => IsOwnTurn(player.GetTable()));
        TableData tableBefore = player.GetTable();
        // A hand has 13 cards, so one of the first 14 codes is certainly missing from it.
        int foreignCard = Enumerable.Range(0, 52).First(code => !tableBefore.MyCards.Contains(code));
        // In order: a card of someone else, no card, a negative code, a code beyond the deck, the
        // same card twice, the whole hand, and a list far longer than any hand. These are sent
        // during the player's own turn, so the turn cannot be the reason for the refusal.
        int[][] invalidPlays = [[foreignCard], [], [-1], [99], [tableBefore.MyCards[0], tableBefore.MyCards[0]], [.. tableBefore.MyCards], [.. Enumerable.Repeat(3, 3000)]];
        foreach (int[] cards in invalidPlays)
        {
            player.GetRefusal("FIRE_CARD", request => request.WriteByteList(cards));
        }

        player.GetRefusal("FIRE_CARD", request => request.WriteShort(9).WriteByte(1)); // the request announces more cards than it contains
        player.GetRefusal("FIRE_CARD");
        Assert.Equal(tableBefore.MyCards, player.GetTable().MyCards);
        PlayLowestCardOrPass(player);
        // The player has just used the first card or passed, so the last card is still in the
        // hand. It is refused because of the turn alone.
        player.GetRefusal("FIRE_CARD", request => request.WriteByteList([tableBefore.MyCards[^1]])); // no longer the player's turn
    }

    [Fact]
    public void A_disconnected_player_can_return_to_the_running_match()
    {
        TestPlayer player = new(server, "maytrang");
        string path = player.JoinTable("1");
        player.GetTable();
        AdvanceUntil(() => player.GetTable() is { IsPlaying: true, TurnSlot: >= 0 });
        int slot = player.GetTable().MySlot;
        // A second game is running when the connection is lost. The last alert after the return
        // must mention the table nevertheless.
        player.Request("CAOTHAP.START", static request => request.WriteInt(1_000).WriteByte(2));
        player.Session.Disconnect();
        server.Advance(4);

        player = new(server, "maytrang");
        server.Advance(5);
        Assert.Contains("Vào lại bàn 100 Gold", player.GetReceived("ALERT")[^1].ReadString()); // the client shows the latest message
        Assert.Equal(path, player.JoinTable("1"));
        TableData table = player.GetTable();
        // The seat is kept during the absence: the player gets the same slot and still has cards.
        Assert.Equal((slot, true), (table.MySlot, table.IsPlaying));
        Assert.NotEmpty(table.MyCards);

        player.Session.Disconnect();
        // Without the player, the match must still come to an end and change the balance.
        // Afterwards no person is left, so the table must not stay open.
        server.Advance(300);
        Assert.NotEqual(Accounts.InitialGold, player.Account.Gold);
        Assert.DoesNotContain(server.TableManager.Tables, table => table.Settings.TablePath == path); // the table has closed
    }

    [Fact]
    public void A_returning_player_is_informed_who_has_passed_in_the_running_trick()
    {
        TestPlayer player = new(server, "maytrang"), friend = new(server, "haiau");
        player.JoinTable("1");
        player.GetTable();
        friend.JoinTable("1");
        // The friend passes only when there are cards to beat, and the last check makes sure that
        // the trick is still running afterwards. If the pass ended the trick, or it was not the
        // friend's turn, the loop goes on and tries again.
        AdvanceUntil(() => HasCardsToBeat() && friend.TryRequest("PASS_TURN") && HasCardsToBeat());
        Assert.Contains((friend.GetTable().MySlot, "pass_turn"), ReopenTable());
        AdvanceUntil(() => player.ReceivedCommands.Contains("GAMEOVER"));
        Assert.Empty(ReopenTable());

        bool HasCardsToBeat() => friend.GetTable().Board.Any(static group => group.Slot == -1);

        (int Slot, string Name)[] ReopenTable()
        {
            // Clearing first leaves only the attributes sent because the table was opened again,
            // not those received live during the match.
            player.ClearReceived();
            player.GetTable();
            return [.. player.GetReceived("SET_PLAYER_ATTR").Select(static attribute => ((int)attribute.ReadByte(), attribute.ReadAsciiString()))];
        }
    }

    [Fact]
    public void A_player_is_reminded_of_all_their_unfinished_matches()
    {
        TestPlayer player = new(server, "maytrang");
        foreach (string game in (string[])["1", "maubinh"])
        {
            player.JoinTable(game);
            player.GetTable();
            // Each match must have begun before the connection is lost, as there is nothing
            // unfinished to remind of otherwise. The variable then takes the new login, from which
            // the next game is joined.
            AdvanceUntil(() => server.TableManager.TableOf(player.Session)!.SeatOf(player.Account)!.IsPlaying);
            player.Session.Disconnect();
            player = new(server, "maytrang");
        }

        server.Advance(5);
        string reminder = player.GetReceived("ALERT")[^1].ReadString();
        Assert.All((string[])["Ván Tiến Lên Miền Nam", "Ván Mậu Binh"], match => Assert.Contains(match, reminder));
    }

    /// <summary>Returns how many seconds the player had for each turn, as announced to clients.</summary>
    private int[] GetTurnSeconds(TestPlayer player)
    {
        // The slot comes from the server's seat, so the player must be at a table when this is
        // called.
        int slot = server.TableManager.TableOf(player.Session)!.SeatOf(player.Account)!.Slot;
        // The time already elapsed when the turn is announced is subtracted. A turn of 20 seconds
        // of which 15 have elapsed would count as 5.
        return [.. player.GetReceived("SET_TURN").Select(Turn.Read).Where(turn => turn.Slot == slot).Select(static turn => turn.Seconds - turn.ElapsedSeconds)];
    }

    [Fact]
    public void An_idle_player_gets_shorter_turns_until_they_act()
    {
        TestPlayer player = new(server, "maytrang");
        player.JoinTable("1");
        player.GetTable();
        AdvanceUntil(() => GetTurnSeconds(player).Length == 4);
        // Two turns in a row must run out before the time is cut, so the third is the first short
        // one. The two short turns explain the two alerts below.
        Assert.Equal([20, 20, 5, 5], GetTurnSeconds(player));
        Assert.Equal(2, player.GetReceived("ALERT").Count(static alert => alert.RemainingBytes > 0 && alert.ReadString() == "Bạn để hết giờ liên tiếp nên lượt này chỉ có 5 giây."));
        int slot = player.GetTable().MySlot;
        // Negative slots are excluded because they do not stand for a player; the countdown uses
        // such a slot. Nobody else at the table may lose time because of the idle player.
        Assert.All(player.GetReceived("SET_TURN").Select(Turn.Read).Where(turn => turn.Slot >= 0 && turn.Slot != slot), static turn => Assert.Equal(20, turn.Seconds));
        PlayLowestCardOrPass(player);
        player.ClearReceived();
        // The next turn may come only in a later match. The balance is refilled after each step so
        // that the player is not removed for lack of Gold before that.
        AdvanceUntil(() => GetTurnSeconds(player).Length == 1, afterEachStep: () => player.Account.Gold = Accounts.InitialGold);
        Assert.Equal([20], GetTurnSeconds(player));
    }

    [Fact]
    public void Leaving_a_table_ends_the_turn_but_losing_the_connection_does_not()
    {
        TestPlayer player = new(server, "maytrang"), other = new(server, "haiau");
        player.JoinTable("1");
        player.GetTable();
        other.JoinTable("1");
        // The full name is needed because CardTable alone would mean the namespace
        // Korval.CardTable here.
        Korval.Practice.CardTable table = server.TableManager.TableOf(player.Session)!;
        foreach (bool isDisconnected in (bool[])[true, false])
        {
            AdvanceUntil(() => table.SeatOf(player.Account) is { HasTurn: true });
            if (isDisconnected)
            {
                player.Session.Disconnect();
            }
            else
            {
                player.LeaveTableOrRoom();
            }

            server.Advance(6);
            // After 6 seconds, a player who lost the connection still has the turn and could
            // return to it, whereas leaving on purpose has ended it.
            Assert.Equal(isDisconnected, table.SeatOf(player.Account) is { HasTurn: true });
            player = new(server, "maytrang");
            player.EnterGameOrRoom("1");
            // After a disconnection, the player can select only the bet of the unfinished match.
            Assert.Equal(isDisconnected ? 1 : 9, player.GetBets().Count(static bet => bet.IsOpen));
            player.JoinTable("1");
            player.GetTable();
        }
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)] // the player gets a free seat immediately, but still has to wait for the next match
    public void A_player_arriving_during_a_match_plays_in_the_next_match(bool isUnusual, int expectedState)
    {
        server.Options.UsesUnusualTableBehaviour = isUnusual;
        TestPlayer player = new(server, "maytrang"), newcomer = new(server, "haiau");
        // The predicate does the work: it joins a table at one bet after the other until a match
        // runs there with a free seat. Without a free seat, the newcomer could not be seated in
        // the unusual mode.
        int bet = Enumerable.Range(0, 8).First(bet =>
        {
            player.JoinTable("1", bet);
            AdvanceUntil(() => player.GetTable().IsPlaying);
            return server.TableManager.TableOf(player.Session)!.Seats.Count() < 4;
        });
        newcomer.JoinTable("1", bet);
        TableData table = newcomer.GetTable();
        // Normally the newcomer watches without a slot. In the unusual mode there is a slot at
        // once, but the different state shows that the newcomer is not playing yet.
        Assert.Equal((isUnusual, expectedState, true), (table.MySlot >= 0, table.StateId, table.IsPlaying));
        // Whether seated or not, the newcomer must not see the cards in anyone's hand.
        Assert.DoesNotContain(table.Board, static group => group.Slot >= 0 && group.Cards != null);

        player.ClearReceived();
        newcomer.ClearReceived();
        AdvanceUntil(() => newcomer.ReceivedCommands.Contains("START_MATCH"), afterEachStep: () => PlayLowestCardOrPass(player));
        // The messages were cleared after the newcomer arrived. A seat change naming haiau
        // therefore appears only if the seat is given when the next match begins, not in the
        // unusual mode, where it was given before.
        Assert.Equal(!isUnusual, player.GetReceived("SLOT_IN_TABLE_CHANGED").Select(static seatChange => seatChange.ReadAsciiString()).Contains("haiau"));
        Assert.Equal(13, newcomer.GetTable().MyCards.Count);
    }

    [Fact]
    public void Logging_in_with_another_account_makes_the_player_leave_the_table()
    {
        TestPlayer player = new(server, "maytrang");
        server.Accounts.Create("trangtron", "matkhau1");
        player.JoinTable("1");
        AdvanceUntil(() => player.GetTable().IsPlaying);
        // The seat is fetched before the login, because afterwards the session no longer leads to
        // this table.
        Korval.Practice.Seat seat = server.TableManager.TableOf(player.Session)!.SeatOf(player.Account)!;
        player.LogIn("trangtron");
        Assert.Equal(("Lobby", true), (player.Session.LocationPath, seat.IsAbsent));
    }

    [Fact]
    public void The_table_owner_can_remove_other_players_between_matches()
    {
        TestPlayer owner = new(server, "maytrang"), guest = new(server, "haiau");
        owner.EnterGameOrRoom("1");
        owner.EnterGameOrRoom("0");
        // The table is limited to two people, and the reply contains its id, from which the path
        // is built. With one guest it is already full, which the refusals below depend on.
        string id = owner.Request("CREATE_RULE", request => request.WriteByte(0).WriteByte(1).WriteAsciiString("maxNumberOfSlot").WriteString("2")).ReadAsciiString();
        Assert.Equal($"Lobby.1.0.{id}", guest.JoinTable("1"));
        Assert.Equal(2, owner.GetTable().Players.Count);
        TestPlayer thirdPlayer = new(server, "giomua");
        Assert.Equal("Bàn đã đủ người.", thirdPlayer.GetRefusal("ENTER_PLACE", request => request.WriteAsciiString($"Lobby.1.0.{id}").WriteString("")));
        thirdPlayer.EnterGameOrRoom("1");
        thirdPlayer.EnterGameOrRoom("0");
        Assert.Equal("Bàn đã đủ người.", owner.GetRefusal("INVITE", static request => request.WriteAsciiString("giomua")));
        guest.GetRefusal("KICK_PLAYER", request => request.WriteAsciiString("maytrang"));
        owner.Request("KICK_PLAYER", request => request.WriteAsciiString("haiau"));
        Assert.Equal(2, guest.GetReceived("KICK_PLAYER")[^1].ReadByte());
        Assert.Equal("Lobby.1", guest.Session.LocationPath);
        guest.GetRefusal("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""));
        // The removed guest must not be led straight back to the table, even though it has a free
        // seat again.
        Assert.NotEqual(owner.Session.LocationPath, guest.JoinTable("1"));
        Assert.Equal(["maytrang"], owner.GetTable().Players.Select(player => player.userName));

        AdvanceUntil(() => owner.GetTable().IsPlaying); // a bot takes the free seat
        Assert.Equal(2, owner.GetTable().Players.Count);
        // The bot at the table does not make room for another bot such as havy, only for a person.
        Assert.Equal("Bàn đã đủ người.", owner.GetRefusal("INVITE", static request => request.WriteAsciiString("havy")));
        owner.Request("INVITE", static request => request.WriteAsciiString("giomua")); // a bot gives up its seat for a person
    }

    /// <summary>Players invite others by clicking an empty seat, so one seat must stay empty.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)] // after the player has invited a bot, bots can take the last seat, too
    public void A_new_table_keeps_its_last_seat_free_for_an_invited_player(bool invitesBot, int expectedPlayers)
    {
        TestPlayer owner = new(server, "maytrang");
        owner.EnterGameOrRoom("1");
        owner.EnterGameOrRoom("0");
        owner.Request("CREATE_RULE", request => request.WriteByte(0).WriteByte(1).WriteAsciiString("maxNumberOfSlot").WriteString("2"));
        owner.GetTable();
        if (invitesBot)
        {
            owner.Request("INVITE", static request => request.WriteAsciiString("havy"));
        }

        // Seven seconds are enough for bots to sit down, yet without an invitation the owner is
        // still alone. The wait at the end shows that the seat is not kept free forever and a
        // match begins in both cases.
        server.Advance(7);
        Assert.Equal(expectedPlayers, owner.GetTable().Players.Count);
        AdvanceUntil(() => owner.GetTable().IsPlaying);
    }

    [Fact]
    public void Players_leaving_during_the_countdown_do_not_delay_the_match()
    {
        TestPlayer owner = new(server, "maytrang"), guest = new(server, "haiau");
        owner.EnterGameOrRoom("1");
        owner.EnterGameOrRoom("0");
        owner.Request("CREATE_RULE", request => request.WriteByte(0).WriteByte(1).WriteAsciiString("maxNumberOfSlot").WriteString("2"));
        guest.JoinTable("1");
        owner.GetTable();
        // The guest leaves and returns once a second. If each change restarted the countdown, only
        // the last 1.1 seconds would count; instead the match must have begun after 4.1 seconds in
        // total.
        for (int i = 0; i < 3; i++)
        {
            server.Advance(1);
            guest.LeaveTableOrRoom();
            guest.JoinTable("1");
        }

        guest.LeaveTableOrRoom();
        server.Advance(1.1);
        Assert.True(owner.GetTable().IsPlaying);
    }

    [Fact]
    public void An_invitation_lets_a_removed_player_return_to_the_table()
    {
        TestPlayer owner = new(server, "maytrang"), guest = new(server, "haiau");
        owner.EnterGameOrRoom("1");
        owner.EnterGameOrRoom("0");
        owner.Request("CREATE_RULE", static request => request.WriteByte(0));
        string path = guest.JoinTable("1");
        Assert.Equal(owner.Session.LocationPath, path);
        owner.Request("KICK_PLAYER", static request => request.WriteAsciiString("haiau"));
        // Without an invitation, the removed player is led to a different table. This first part
        // is needed to show that it is the invitation that lifts the ban below.
        Assert.NotEqual(path, guest.JoinTable("1"));
        guest.LeaveTableOrRoom();
        owner.Request("INVITE", static request => request.WriteAsciiString("haiau"));
        Assert.Equal(path, guest.JoinTable("1"));
    }

    [Fact]
    public void Players_without_enough_Gold_are_removed_from_the_table()
    {
        TestPlayer player = new(server, "maytrang", gold: 500);
        string path = player.JoinTable("1");
        player.GetRefusal("CREATE_RULE", request => request.WriteByte(1)); // a table with a bet of 500
        player.GetTable();
        AdvanceUntil(() => player.ReceivedCommands.Contains("GAMEOVER"), afterEachStep: () => PlayLowestCardOrPass(player));
        player.Account.Gold = 20; // the player has spent Gold elsewhere
        // The balance is checked between matches, so a few seconds after the result the player is
        // removed. As only bots would remain, the table closes.
        server.Advance(7);
        Assert.Equal(2, player.GetReceived("KICK_PLAYER").Single().ReadByte());
        Assert.DoesNotContain(server.TableManager.Tables, table => table.Settings.TablePath == path);
    }

    [Fact]
    public void Bots_without_Gold_are_replaced_by_different_bots()
    {
        TestPlayer player = new(server, "maytrang");
        player.JoinTable("1");
        Korval.Practice.CardTable table = server.TableManager.TableOf(player.Session)!;
        HashSet<Account> previousBots = [];
        for (int match = 0; match < 4; match++)
        {
            // Without this, the GAMEOVER of the previous match would end the wait at once and the
            // same bots would be counted twice.
            player.ClearReceived();
            player.GetTable();
            AdvanceUntil(() => player.ReceivedCommands.Contains("GAMEOVER"), afterEachStep: () => PlayLowestCardOrPass(player));
            Account[] bots = [.. table.Seats.Where(static seat => seat.IsBot).Select(static seat => seat.Player)];
            // Add returns false for an account seen before, so this fails as soon as a bot comes
            // back in any of the four matches.
            Assert.All(bots, bot => Assert.True(previousBots.Add(bot)));
            // Makes the bots unable to pay, which forces the table to find others before the next
            // match.
            Array.ForEach(bots, static bot => bot.Gold = 0);
        }
    }

    [Fact]
    public void An_invitation_reaches_a_player_who_is_looking_for_a_table()
    {
        TestPlayer host = new(server, "maytrang"), guest = new(server, "haiau"), otherGamePlayer = new(server, "giomua");
        guest.EnterGameOrRoom("1");
        guest.EnterGameOrRoom("0");
        otherGamePlayer.EnterGameOrRoom("maubinh");
        otherGamePlayer.EnterGameOrRoom("0");
        string path = host.JoinTable("1", 5);
        IncomingMessage reply = host.Request("LIST_ZONE_PLAYER");
        // The fields have no names in the message and must be read in exactly this order, even
        // those not needed, or the next row would start at the wrong position.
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
        // The player waiting in the same game is offered first, while the one in a different game
        // is not offered at all.
        Assert.Equal("haiau", names[0]);
        Assert.DoesNotContain("giomua", names);

        host.Request("INVITE", request => request.WriteAsciiString("haiau"));
        IncomingMessage invitation = guest.GetReceived("INVITE").Single();
        // The path has the form Lobby, game, room, table, so index 3 is the table number that the
        // invitation must carry.
        Assert.Equal(("maytrang", 1, path.Split('.')[3]), (invitation.ReadAsciiString(), invitation.ReadByte(), $"{invitation.ReadShort()}"));
        server.Advance(50);
        Assert.Equal(2, guest.GetReceived("INVITE").Length); // after a while, a bot invites the player, too
        Assert.Empty(host.GetReceived("INVITE").Skip(1)); // the first message is the reply to the host's own request
    }

    [Fact]
    public void A_bot_invites_a_player_to_the_table_to_which_a_friend_has_invited_them()
    {
        TestPlayer host = new(server, "maytrang"), friend = new(server, "trangtron");
        friend.EnterGameOrRoom("1");
        friend.EnterGameOrRoom("0");
        // The friend has already been waiting for 40 seconds when the invitation comes, so a bot
        // would soon send one of its own. It must wait anew: nothing more arrives within the next
        // 40 seconds, but a second invitation does within 50.
        server.Advance(40);
        string path = host.JoinTable("1", 5);
        host.GetTable();
        host.Request("INVITE", static request => request.WriteAsciiString("trangtron"));
        server.Advance(40);
        Assert.Single(friend.GetReceived("INVITE")); // a bot's invitation would replace the friend's, so the bots wait again
        server.Advance(10);
        // Tuple elements are evaluated from left to right, so the name is read and dropped before
        // the room and the table number.
        string[] invitations = [.. friend.GetReceived("INVITE").Select(static invitation =>
            (invitation.ReadAsciiString(), $"Lobby.1.{invitation.ReadByte()}.{invitation.ReadShort()}").Item2)];
        Assert.Equal([path, path], invitations);
    }

    /// <summary>Bots must not begin the match while the friend is still reading the invitation.</summary>
    [Theory]
    [InlineData(18, true)]
    [InlineData(null, false)]
    public void The_first_match_waits_briefly_for_an_invited_friend(int? replySeconds, bool joins)
    {
        TestPlayer host = new(server, "maytrang"), friend = new(server, "trangtron"), other = new(server, "sonca");
        foreach (TestPlayer player in (TestPlayer[])[host, friend, other])
        {
            player.EnterGameOrRoom("0");
            player.EnterGameOrRoom("0");
        }

        string id = host.Request("CREATE_RULE", static request => request.WriteByte(0)).ReadAsciiString();
        host.GetTable();
        AdvanceUntil(() => host.GetReceived("SET_TURN").Length > 0);
        // Slot -2 stands for the countdown, which is announced with 6 seconds. After the
        // invitation it is announced with 0, which means that it has been stopped.
        Assert.Equal((-2, 6), (host.GetReceived("SET_TURN")[^1].ReadByte(), SkipSlot(host.GetReceived("SET_TURN")[^1]).ReadShort()));
        host.Request("INVITE", static request => request.WriteAsciiString("trangtron"));
        Assert.Equal(0, SkipSlot(host.GetReceived("SET_TURN")[^1]).ReadShort());
        int playerCount = host.GetTable().Players.Count;
        // With a reply, the friend arrives after 18 seconds. Without one, the first 12 seconds
        // pass here and 7.9 more below, which makes 19.9 seconds without a new bot or a match.
        server.Advance(replySeconds ?? 12);
        Assert.Equal(playerCount, host.GetTable().Players.Count);
        if (joins)
        {
            friend.Request("ENTER_PLACE", request => request.WriteAsciiString($"Lobby.0.0.{id}").WriteString(""));
            friend.GetTable();
        }
        else
        {
            host.Request("INVITE", static request => request.WriteAsciiString("sonca")); // a further invitation does not extend the time
            server.Advance(7.9);
            Assert.Equal(playerCount, host.GetTable().Players.Count);
        }

        // If the friend has joined, this covers a new countdown of 6 seconds. Otherwise 26.1
        // seconds have passed since the first invitation, enough for a wait of 20 seconds and the
        // countdown. Had the invitation to sonca extended the wait, the match would not have begun
        // yet.
        server.Advance(6.2);
        Assert.Single(host.GetReceived("START_MATCH"));
        Assert.Equal(joins, friend.GetReceived("START_MATCH").Length == 1);
        if (!joins)
        {
            AdvanceUntil(() => host.GetReceived("GAMEOVER").Length > 0);
            host.Request("INVITE", static request => request.WriteAsciiString("trangtron")); // the table waits for each player only once
            // Too short for another wait of 20 seconds, so the second match can have started only
            // if the repeated invitation did not stop it.
            server.Advance(13.2);
            Assert.Equal(2, host.GetReceived("START_MATCH").Length);
        }

        // Reading the slot moves the position in the message forward. The tuple does this first
        // and then returns the same message, so the seconds can be read next.
        static IncomingMessage SkipSlot(IncomingMessage turn) => (turn.ReadByte(), turn).turn;
    }

    [Fact]
    public void A_bot_invites_a_waiting_player_to_a_table_with_their_last_bet()
    {
        TestPlayer player = new(server, "maytrang");
        // The newest entry belongs to another game and has a bet of 100. The invitation must go by
        // the last bet in the game where the player is waiting, which is 500.
        server.History.AddEntry(player.Account, "1", "Tiến Lên", 500, -200);
        server.History.AddEntry(player.Account, "maubinh", "Mậu Binh", 100, -200);
        player.EnterGameOrRoom("1");
        player.EnterGameOrRoom("0");
        player.SwitchRoom(2);
        server.Advance(30);
        player.JoinTable("1", 8);
        server.Advance(40);
        player.LeaveTableOrRoom();
        server.Advance(40);
        // The player had waited 30 seconds before sitting down and 40 seconds after leaving. No
        // invitation has come, so the earlier waiting time does not count after a stay at a table.
        Assert.Empty(player.GetReceived("INVITE"));
        server.Advance(60);
        IncomingMessage invitation = player.GetReceived("INVITE").Single();
        // Both functions read from the same message, so the order matters: the name, the room,
        // then the rest. Bet index 1 stands for 500, and the room is 0 although the player had
        // switched to another one.
        Assert.Equal((0, 1), (SkipName(invitation).ReadByte(), ReadBetIndex(invitation)));

        static IncomingMessage SkipName(IncomingMessage invitation) => (invitation.ReadAsciiString(), invitation).invitation;
        static int ReadBetIndex(IncomingMessage invitation) => (invitation.ReadShort(), invitation.ReadString(), invitation.ReadByte(), invitation.ReadByte()).Item4;
    }

    [Fact]
    public void Only_the_player_who_draws_a_card_learns_its_position_in_the_hand()
    {
        const int DeckSlot = -1;
        TestPlayer player = new(server, "maytrang");
        player.JoinTable("0");
        player.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        AdvanceUntil(() => player.ReceivedCommands.Contains("GAMEOVER"));
        var draws = player.GetReceived("MOVE").Select(static move => (Cards: move.ReadByteList(), From: move.ReadByte(), move.ReadByte(), move.ReadByte(), move.ReadByte(), Place: move.ReadByte()))
            .Where(static move => move.From == DeckSlot).ToLookup(static move => move.Cards.Count, static move => move.Place);
        // Moves without a visible card are draws by the others. Their position must be 0, since
        // the true one would hint at the value of the card in a sorted hand.
        Assert.All(draws[0], static position => Assert.Equal(0, position));
        // The player's own draws show the card and its position. A single position above 0 is
        // enough, as a drawn card may also belong at the start of the hand.
        Assert.Contains(draws[1], static position => position > 0);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4, true)]
    public void Tables_keep_running_while_players_join_leave_and_disconnect(int seed, bool isUnusual = false)
    {
        server.Options.UsesUnusualTableBehaviour = isUnusual;
        // A fixed seed repeats the same choices in each run, so a failure can be reproduced with
        // its number.
        Random random = new(seed);
        string[] names = ["maytrang", "haiau", "giomua", "trongchoai", "havy", "tuankiet"];
        TestPlayer[] players = [.. names.Select(name => new TestPlayer(server, name))];
        int matches = 0;
        for (int step = 0; step < 6000; step++)
        {
            server.Advance(0.5 * random.NextDouble());
            int i = random.Next(players.Length);
            TestPlayer player = players[i];
            bool isAtTable = server.TableManager.TableOf(player.Session) != null;
            // Most draws for a seated player lead to a move: 21 to 119, or 99 of 120.
            // Disconnecting and leaving have one chance in 120 each, and someone without a table
            // joins with 1 to 11. The remaining numbers do nothing, so turns also run out now and
            // then.
            switch (random.Next(120))
            {
                case 0:
                    player.Session.Disconnect();
                    // The balance is carried over to the new login but raised to at least 10,000,
                    // so that players do not drop out for lack of Gold during the long run.
                    players[i] = new(server, names[i], Math.Max(player.Account.Gold, 10_000));
                    break;
                case 1 when isAtTable:
                    player.LeaveTableOrRoom();
                    break;
                case < 12 when !isAtTable:
                    player.Account.Gold += 1_000;
                    player.JoinTable("1", random.Next(2));
                    break;
                case > 20 when isAtTable:
                    PlayLowestCardOrPass(player);
                    break;
            }

            // Checked after each step: nobody may sit at the same table twice, for instance after
            // returning from a lost connection.
            Assert.All(server.TableManager.Tables, table => Assert.Equal(table.Seats.Count(), table.Seats.Select(seat => seat.Player).Distinct().Count()));
            matches += player.GetReceived("GAMEOVER").Length;
            player.ClearReceived();
        }

        // Guards against a run in which the tables stand still without any error, which the other
        // checks would not notice.
        Assert.True(matches > 60, $"Only {matches} results were received.");
        Array.ForEach(players, player => player.Session.Disconnect());
        // Gives running matches time to finish without the people. After that, no seat may still
        // be held for a player who is gone.
        server.Advance(300);
        Assert.All(server.TableManager.Tables, table => Assert.All(table.Seats, seat => Assert.True(seat.IsBot)));
        Assert.InRange(server.TableManager.Tables.Count, 0, 12); // at most one for each bet
    }
}
