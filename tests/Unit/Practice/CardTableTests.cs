using Korval.CardTable;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>Tests what all card tables have in common, at a table for Tiến Lên.</summary>
public sealed class CardTableTests() : ServerFixture(5)
{
    private void AdvanceUntil(Func<bool> condition, double maxSeconds = 300, Action? afterEachStep = null)
    {
        for (double waitedSeconds = 0; !condition(); waitedSeconds += 0.25)
        {
            Assert.True(waitedSeconds < maxSeconds, "It does not come.");
            server.Advance(0.25);
            afterEachStep?.Invoke();
        }
    }

    /// <summary>If it is the player's turn, passes. A player who opens a trick plays their lowest card instead.</summary>
    private static void PlayLowestCardOrPass(WirePlayer player)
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

    private const string ReservedGoldError = "Gold này đang được giữ cho ván bài của bạn.";

    [Fact]
    public void Gold_reserved_for_a_match_cannot_be_spent_in_another_window()
    {
        WirePlayer player = new(server, "maytrang");
        player.Join("1", 4);
        AdvanceUntil(() => player.Look().IsPlaying);
        WirePlayer secondWindow = new(server, "maytrang", gold: null);
        Assert.Equal(Accounts.InitialGold - 100_000, server.GetFreeGold(player.Account)); // the match reserves ten times its bet of 10,000
        secondWindow.Ask("TRANSFER", static request => request.WriteAsciiString("havy").WriteLong(1_900_000));
        Assert.Equal(ReservedGoldError, secondWindow.Refused("TRANSFER", static request => request.WriteAsciiString("havy").WriteLong(1)));
        Assert.Equal(ReservedGoldError, secondWindow.Refused("CASH_OUT.EXCHANGE_ITEM", static request => request.WriteAsciiString("VTT").WriteInt(10_000)));
        Assert.Equal(ReservedGoldError, secondWindow.Refused("GUMMY.START", static request => request.WriteInt(100)));
        secondWindow.Go("maubinh");
        Assert.Equal(ReservedGoldError, secondWindow.Refused("CREATE_RULE", static request => request.WriteByte(0)));
        AdvanceUntil(() => server.TableManager.Tables.All(table => table.SeatOf(secondWindow.Account) == null));
        secondWindow.Ask("TRANSFER", request => request.WriteAsciiString("havy").WriteLong(secondWindow.Account.Gold));
    }

    [Fact]
    public void Balances_change_by_the_announced_match_results()
    {
        WirePlayer one = new(server, "maytrang"), two = new(server, "haiau");
        string path = one.Join("1", 4);
        one.Look();
        Assert.Equal(path, two.Join("1", 4)); // players are led to the table at which other people are
        AdvanceUntil(() => one.Heard("GAMEOVER").Length == 10, 3600, () =>
        {
            PlayLowestCardOrPass(one);
            PlayLowestCardOrPass(two);
        });

        Dictionary<int, long> winsBySlot = [];
        foreach (IncomingMessage gameOver in one.Heard("GAMEOVER"))
        {
            List<MatchResult> results = MatchResult.ReadAll(gameOver);
            Assert.Equal("", gameOver.ReadString());
            Assert.InRange(results.Count, 2, 4);
            Assert.Equal(0, results.Sum(static result => result.Money));
            Assert.Equal(1, results[0].Grade);
            Assert.True(results[0].Money > 0);
            results.ForEach(result => winsBySlot[result.Slot] = winsBySlot.GetValueOrDefault(result.Slot) + result.Money);
        }

        Assert.Equal(one.Account.Gold, Accounts.InitialGold + winsBySlot[one.Look().MySlot]);
        Assert.Equal(two.Account.Gold, Accounts.InitialGold + winsBySlot[two.Look().MySlot]);
        Assert.Equal([.. one.Look().Players.Select(player => player.chips)], server.TableManager.Tables.Single(table => table.Settings.Path == path).Seats.Select(seat => seat.Player.Gold));
    }

    [Fact]
    public void Match_events_arrive_in_the_order_that_clients_need()
    {
        WirePlayer player = new(server, "maytrang");
        player.Join("1");
        TableData table = player.Look();
        Assert.Equal((false, 0, -1), (table.IsPlaying, table.State, table.TurnSlot));
        AdvanceUntil(() => player.Names.Contains("START_MATCH"));
        AdvanceUntil(() => player.Names.Contains("GAMEOVER"), afterEachStep: () => PlayLowestCardOrPass(player));

        string[] matchEvents = ["SET_TURN", "ENTER_STATE", "START_MATCH", "MOVE", "SHOW_PLAYER_CARD", "GAMEOVER", "BALANCE_CHANGED"];
        string[] receivedEvents = [.. player.Names.Where(matchEvents.Contains)];
        Assert.Equal(["SET_TURN", "START_MATCH", "SET_TURN", "ENTER_STATE"], receivedEvents[..4]);
        Assert.True(Array.IndexOf(receivedEvents, "SHOW_PLAYER_CARD") > Array.LastIndexOf(receivedEvents, "MOVE"));
        string[] resultEvents = ["BALANCE_CHANGED", "GAMEOVER"]; // in either order, but both reveal the result
        int lastShownHand = Array.LastIndexOf(receivedEvents, "SHOW_PLAYER_CARD");
        Assert.Equal(resultEvents, receivedEvents[(lastShownHand + 1)..].Distinct().Order());
        Assert.Empty(receivedEvents[..lastShownHand].Intersect(resultEvents));

        IncomingMessage start = player.Heard("START_MATCH")[0];
        TableSnapshot.SkipPoints(start);
        IReadOnlyList<CardGroup> board = CardGroup.ReadBoard(start);
        Assert.Single(board, static group => group.Cards != null);
        Assert.All(board, static group => Assert.Equal(13, group.Count));
    }

    [Fact]
    public void Invalid_moves_are_refused_and_leave_the_hand_unchanged()
    {
        OddRequests = true;
        WirePlayer player = new(server, "maytrang"), spectator = new(server, "haiau");
        player.Refused("FIRE_CARD", request => request.WriteByteList([5]));
        player.Join("1");
        player.Look();
        player.Refused("PASS_TURN");
        AdvanceUntil(() => player.Names.Contains("START_MATCH"));
        player.Refused("FIRE_CARD", request => request.WriteByteList([player.Look().MyCards[0]])); // the cards are still being dealt
        spectator.Join("1");
        spectator.Refused("PASS_TURN");

        bool IsOwnTurn(TableData table) => table.IsPlaying && table.TurnSlot == table.MySlot;
        AdvanceUntil(() => IsOwnTurn(player.Look()));
        TableData tableBefore = player.Look();
        int foreignCard = Enumerable.Range(0, 52).First(code => !tableBefore.MyCards.Contains(code));
        int[][] invalidPlays = [[foreignCard], [], [-1], [99], [tableBefore.MyCards[0], tableBefore.MyCards[0]], [.. tableBefore.MyCards], [.. Enumerable.Repeat(3, 3000)]];
        foreach (int[] cards in invalidPlays)
        {
            player.Refused("FIRE_CARD", request => request.WriteByteList(cards));
        }

        player.Refused("FIRE_CARD", request => request.WriteShort(9).WriteByte(1)); // announces more cards than it contains
        player.Refused("FIRE_CARD");
        Assert.Equal(tableBefore.MyCards, player.Look().MyCards);
        PlayLowestCardOrPass(player);
        player.Refused("FIRE_CARD", request => request.WriteByteList([tableBefore.MyCards[^1]])); // no longer the player's turn
    }

    [Fact]
    public void A_disconnected_player_can_return_to_the_running_match()
    {
        WirePlayer player = new(server, "maytrang");
        string path = player.Join("1");
        player.Look();
        AdvanceUntil(() => player.Look() is { IsPlaying: true, TurnSlot: >= 0 });
        int slot = player.Look().MySlot;
        player.Ask("CAOTHAP.START", static request => request.WriteInt(1_000).WriteByte(2));
        player.Session.Disconnect();
        server.Advance(4);

        player = new(server, "maytrang");
        server.Advance(5);
        Assert.Contains("Vào lại bàn 100 Gold", player.Heard("ALERT")[^1].ReadString()); // the client shows the latest message
        Assert.Equal(path, player.Join("1"));
        TableData table = player.Look();
        Assert.Equal((slot, true), (table.MySlot, table.IsPlaying));
        Assert.NotEmpty(table.MyCards);

        player.Session.Disconnect();
        server.Advance(300);
        Assert.NotEqual(Accounts.InitialGold, player.Account.Gold);
        Assert.DoesNotContain(server.TableManager.Tables, table => table.Settings.Path == path); // the table has closed
    }

    [Fact]
    public void A_player_is_reminded_of_all_their_unfinished_matches()
    {
        WirePlayer player = new(server, "maytrang");
        foreach (string game in (string[])["1", "maubinh"])
        {
            player.Join(game);
            player.Look();
            AdvanceUntil(() => server.TableManager.TableOf(player.Session)!.SeatOf(player.Account)!.IsPlaying);
            player.Session.Disconnect();
            player = new(server, "maytrang");
        }

        server.Advance(5);
        string reminder = player.Heard("ALERT")[^1].ReadString();
        Assert.All((string[])["Ván Tiến Lên Miền Nam", "Ván Mậu Binh"], match => Assert.Contains(match, reminder));
    }

    /// <summary>Returns how many seconds the player had for each turn, as announced to clients.</summary>
    private int[] GetTurnSeconds(WirePlayer player)
    {
        int slot = server.TableManager.TableOf(player.Session)!.SeatOf(player.Account)!.Slot;
        return [.. player.Heard("SET_TURN").Select(Turn.Read).Where(turn => turn.Slot == slot).Select(static turn => turn.Seconds - turn.ElapsedSeconds)];
    }

    [Fact]
    public void An_idle_player_gets_shorter_turns_until_they_act()
    {
        WirePlayer player = new(server, "maytrang");
        player.Join("1");
        player.Look();
        AdvanceUntil(() => GetTurnSeconds(player).Length == 4);
        Assert.Equal([20, 20, 5, 5], GetTurnSeconds(player));
        Assert.Equal(2, player.Heard("ALERT").Count(static alert => alert.RemainingBytes > 0 && alert.ReadString() == "Bạn để hết giờ liên tiếp nên lượt này chỉ có 5 giây."));
        int slot = player.Look().MySlot;
        Assert.All(player.Heard("SET_TURN").Select(Turn.Read).Where(turn => turn.Slot >= 0 && turn.Slot != slot), static turn => Assert.Equal(20, turn.Seconds));
        PlayLowestCardOrPass(player);
        player.Forget();
        AdvanceUntil(() => GetTurnSeconds(player).Length == 1, afterEachStep: () => player.Account.Gold = Accounts.InitialGold);
        Assert.Equal([20], GetTurnSeconds(player));
    }

    [Fact]
    public void Leaving_a_table_ends_the_turn_but_losing_the_connection_does_not()
    {
        WirePlayer player = new(server, "maytrang"), other = new(server, "haiau");
        player.Join("1");
        player.Look();
        other.Join("1");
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
                player.GoUp();
            }

            server.Advance(6);
            Assert.Equal(isDisconnected, table.SeatOf(player.Account) is { HasTurn: true });
            player = new(server, "maytrang");
            player.Go("1");
            // After a disconnection, only the bet of the unfinished match is open.
            Assert.Equal(isDisconnected ? 1 : 9, player.Bets().Count(static bet => bet.IsOpen));
            player.Join("1");
            player.Look();
        }
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)] // the player gets a free seat immediately, but still has to wait for the next match
    public void A_player_arriving_during_a_match_plays_in_the_next_match(bool isUnusual, int expectedState)
    {
        server.Options.UsesUnusualTableBehaviour = isUnusual;
        WirePlayer player = new(server, "maytrang"), newcomer = new(server, "haiau");
        int bet = Enumerable.Range(0, 8).First(bet =>
        {
            player.Join("1", bet);
            AdvanceUntil(() => player.Look().IsPlaying);
            return server.TableManager.TableOf(player.Session)!.Seats.Count() < 4;
        });
        newcomer.Join("1", bet);
        TableData table = newcomer.Look();
        Assert.Equal((isUnusual, expectedState, true), (table.MySlot >= 0, table.State, table.IsPlaying));
        Assert.DoesNotContain(table.Board, static group => group.Slot >= 0 && group.Cards != null);

        player.Forget();
        newcomer.Forget();
        AdvanceUntil(() => newcomer.Names.Contains("START_MATCH"), afterEachStep: () => PlayLowestCardOrPass(player));
        Assert.Equal(!isUnusual, player.Heard("SLOT_IN_TABLE_CHANGED").Select(static seatChange => seatChange.ReadAsciiString()).Contains("haiau"));
        Assert.Equal(13, newcomer.Look().MyCards.Count);
    }

    [Fact]
    public void Logging_in_with_another_account_makes_the_player_leave_the_table()
    {
        WirePlayer player = new(server, "maytrang");
        server.Accounts.Create("trangtron", "matkhau1");
        player.Join("1");
        AdvanceUntil(() => player.Look().IsPlaying);
        Korval.Practice.Seat seat = server.TableManager.TableOf(player.Session)!.SeatOf(player.Account)!;
        player.LogIn("trangtron");
        Assert.Equal(("Lobby", true), (player.Session.Path, seat.IsAbsent));
    }

    [Fact]
    public void The_table_owner_can_remove_other_players_between_matches()
    {
        WirePlayer owner = new(server, "maytrang"), guest = new(server, "haiau");
        owner.Go("1");
        owner.Go("0");
        string id = owner.Ask("CREATE_RULE", request => request.WriteByte(0).WriteByte(1).WriteAsciiString("maxNumberOfSlot").WriteString("2")).ReadAsciiString();
        Assert.Equal($"Lobby.1.0.{id}", guest.Join("1"));
        Assert.Equal(2, owner.Look().Players.Count);
        WirePlayer thirdPlayer = new(server, "giomua");
        Assert.Equal("Bàn đã đủ người.", thirdPlayer.Refused("ENTER_PLACE", request => request.WriteAsciiString($"Lobby.1.0.{id}").WriteString("")));
        thirdPlayer.Go("1");
        thirdPlayer.Go("0");
        Assert.Equal("Bàn đã đủ người.", owner.Refused("INVITE", static request => request.WriteAsciiString("giomua")));
        guest.Refused("KICK_PLAYER", request => request.WriteAsciiString("maytrang"));
        owner.Ask("KICK_PLAYER", request => request.WriteAsciiString("haiau"));
        Assert.Equal(2, guest.Heard("KICK_PLAYER")[^1].ReadByte());
        Assert.Equal("Lobby.1", guest.Session.Path);
        guest.Refused("GET_TABLE_DATA_EX", request => request.WriteAsciiString(""));
        Assert.NotEqual(owner.Session.Path, guest.Join("1"));
        Assert.Equal(["maytrang"], owner.Look().Players.Select(player => player.userName));

        AdvanceUntil(() => owner.Look().IsPlaying); // a bot takes the free seat
        Assert.Equal(2, owner.Look().Players.Count);
        Assert.Equal("Bàn đã đủ người.", owner.Refused("INVITE", static request => request.WriteAsciiString("havy")));
        owner.Ask("INVITE", static request => request.WriteAsciiString("giomua")); // a bot gives up its seat for a person
    }

    /// <summary>Players invite others by clicking an empty seat, so one seat must stay empty.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)] // after the player has invited a bot, bots can take the last seat, too
    public void A_new_table_keeps_its_last_seat_free_for_an_invited_player(bool invitesBot, int expectedPlayers)
    {
        WirePlayer owner = new(server, "maytrang");
        owner.Go("1");
        owner.Go("0");
        owner.Ask("CREATE_RULE", request => request.WriteByte(0).WriteByte(1).WriteAsciiString("maxNumberOfSlot").WriteString("2"));
        owner.Look();
        if (invitesBot)
        {
            owner.Ask("INVITE", static request => request.WriteAsciiString("havy"));
        }

        server.Advance(7);
        Assert.Equal(expectedPlayers, owner.Look().Players.Count);
        AdvanceUntil(() => owner.Look().IsPlaying);
    }

    [Fact]
    public void Leaving_during_the_countdown_does_not_delay_the_match()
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
    public void An_invitation_lets_a_removed_player_return_to_the_table()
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
    public void Players_without_enough_Gold_are_removed_from_the_table()
    {
        WirePlayer player = new(server, "maytrang", gold: 500);
        string path = player.Join("1");
        player.Refused("CREATE_RULE", request => request.WriteByte(1)); // a table with a bet of 500
        player.Look();
        AdvanceUntil(() => player.Names.Contains("GAMEOVER"), afterEachStep: () => PlayLowestCardOrPass(player));
        player.Account.Gold = 20; // the player has spent Gold elsewhere
        server.Advance(7);
        Assert.Equal(2, player.Heard("KICK_PLAYER").Single().ReadByte());
        Assert.DoesNotContain(server.TableManager.Tables, table => table.Settings.Path == path);
    }

    [Fact]
    public void Bots_without_Gold_are_replaced_by_different_bots()
    {
        WirePlayer player = new(server, "maytrang");
        player.Join("1");
        Korval.Practice.CardTable table = server.TableManager.TableOf(player.Session)!;
        HashSet<Account> previousBots = [];
        for (int match = 0; match < 4; match++)
        {
            player.Forget();
            player.Look();
            AdvanceUntil(() => player.Names.Contains("GAMEOVER"), afterEachStep: () => PlayLowestCardOrPass(player));
            Account[] bots = [.. table.Seats.Where(static seat => seat.IsBot).Select(static seat => seat.Player)];
            Assert.All(bots, bot => Assert.True(previousBots.Add(bot)));
            Array.ForEach(bots, static bot => bot.Gold = 0);
        }
    }

    [Fact]
    public void An_invitation_reaches_a_player_who_is_looking_for_a_table()
    {
        WirePlayer host = new(server, "maytrang"), guest = new(server, "haiau"), otherGamePlayer = new(server, "giomua");
        guest.Go("1");
        guest.Go("0");
        otherGamePlayer.Go("maubinh");
        otherGamePlayer.Go("0");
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
        IncomingMessage invitation = guest.Heard("INVITE").Single();
        Assert.Equal(("maytrang", 1, path.Split('.')[3]), (invitation.ReadAsciiString(), invitation.ReadByte(), $"{invitation.ReadShort()}"));
        server.Advance(50);
        Assert.Equal(2, guest.Heard("INVITE").Length); // after a while, a bot invites the player, too
        Assert.Empty(host.Heard("INVITE").Skip(1)); // the first message is the reply to the host's own request
    }

    /// <summary>Bots must not begin the match while the friend is still reading the invitation.</summary>
    [Theory]
    [InlineData(18, true)]
    [InlineData(null, false)]
    public void The_first_match_waits_briefly_for_an_invited_friend(int? replySeconds, bool joins)
    {
        WirePlayer host = new(server, "maytrang"), friend = new(server, "trangtron"), other = new(server, "sonca");
        foreach (WirePlayer player in (WirePlayer[])[host, friend, other])
        {
            player.Go("0");
            player.Go("0");
        }

        string id = host.Ask("CREATE_RULE", static request => request.WriteByte(0)).ReadAsciiString();
        host.Look();
        AdvanceUntil(() => host.Heard("SET_TURN").Length > 0);
        Assert.Equal((-2, 6), (host.Heard("SET_TURN")[^1].ReadByte(), SkipSlot(host.Heard("SET_TURN")[^1]).ReadShort()));
        host.Ask("INVITE", static request => request.WriteAsciiString("trangtron"));
        Assert.Equal(0, SkipSlot(host.Heard("SET_TURN")[^1]).ReadShort());
        int playerCount = host.Look().Players.Count;
        server.Advance(replySeconds ?? 12);
        Assert.Equal(playerCount, host.Look().Players.Count);
        if (joins)
        {
            friend.Ask("ENTER_PLACE", request => request.WriteAsciiString($"Lobby.0.0.{id}").WriteString(""));
            friend.Look();
        }
        else
        {
            host.Ask("INVITE", static request => request.WriteAsciiString("sonca")); // a further invitation does not extend the time
            server.Advance(7.9);
            Assert.Equal(playerCount, host.Look().Players.Count);
        }

        server.Advance(6.2);
        Assert.Single(host.Heard("START_MATCH"));
        Assert.Equal(joins, friend.Heard("START_MATCH").Length == 1);
        if (!joins)
        {
            AdvanceUntil(() => host.Heard("GAMEOVER").Length > 0);
            host.Ask("INVITE", static request => request.WriteAsciiString("trangtron")); // the table waits for each player only once
            server.Advance(13.2);
            Assert.Equal(2, host.Heard("START_MATCH").Length);
        }

        static IncomingMessage SkipSlot(IncomingMessage turn) => (turn.ReadByte(), turn).turn;
    }

    [Fact]
    public void A_bot_invites_a_waiting_player_to_a_table_with_the_same_bet_as_before()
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
        IncomingMessage invitation = player.Heard("INVITE").Single();
        Assert.Equal((0, 1), (SkipName(invitation).ReadByte(), ReadBetIndex(invitation)));

        static IncomingMessage SkipName(IncomingMessage invitation) => (invitation.ReadAsciiString(), invitation).invitation;
        static int ReadBetIndex(IncomingMessage invitation) => (invitation.ReadShort(), invitation.ReadString(), invitation.ReadByte(), invitation.ReadByte()).Item4;
    }

    [Fact]
    public void Only_the_owner_of_a_drawn_card_receives_its_position()
    {
        const int DeckSlot = -1;
        WirePlayer player = new(server, "maytrang");
        player.Join("0");
        player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        AdvanceUntil(() => player.Names.Contains("GAMEOVER"));
        var draws = player.Heard("MOVE").Select(static move => (Cards: move.ReadByteList(), From: move.ReadByte(), move.ReadByte(), move.ReadByte(), move.ReadByte(), Place: move.ReadByte()))
            .Where(static move => move.From == DeckSlot).ToLookup(static move => move.Cards.Count, static move => move.Place);
        Assert.All(draws[0], static position => Assert.Equal(0, position));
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
                    PlayLowestCardOrPass(player);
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
        Assert.InRange(server.TableManager.Tables.Count, 0, 12); // at most one for each bet
    }
}
