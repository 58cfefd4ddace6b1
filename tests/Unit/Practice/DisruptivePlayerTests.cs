/*
 * Checks that one player who floods the server with requests cannot spoil it for the others. Each
 * test acts through TestPlayer objects connected to the server of the fixture, then counts what
 * another player has received or what the server has stored. Time is simulated and moves by
 * server.Advance, so half an hour of play needs no real waiting. CountMatches replaces the shared
 * server by a new one, so players connected before such a call do not belong to the new server.
 */
using Korval.Practice;

namespace Korval.Tests.Practice;

public sealed class DisruptivePlayerTests() : ServerFixture(6)
{
    [Theory]
    [InlineData("0")]
    [InlineData("1")]
    [InlineData("xocdia")]
    [InlineData("maubinh")]
    [InlineData("xito")]
    [InlineData("blackjack")]
    [InlineData("chan")]
    [InlineData("poker")]
    public void A_disruptive_player_hardly_reduces_the_number_of_matches(string game)
    {
        // Both runs use the same options and the same random seed, so the disruptive player is the
        // difference between them.
        int normalMatches = CountMatches(game, isDisrupted: false), disruptedMatches = CountMatches(game, isDisrupted: true);
        // With 41 normal matches the limit is 28.7, so 29 disrupted ones pass and 28 fail.
        Assert.True(disruptedMatches >= 0.7 * normalMatches, $"Only {disruptedMatches} matches instead of {normalMatches}.");
    }

    /// <summary>The limit applies to the player, not to the connection.</summary>
    [Fact]
    public void Logging_in_again_does_not_reset_the_message_limit()
    {
        TestPlayer otherPlayer = new(server, "trangtron");
        otherPlayer.EnterGameOrRoom("1");
        otherPlayer.EnterGameOrRoom("0");
        int chatMessages = 0, invitations = 0;
        // Each of the ten rounds logs in to the same account over a new connection, so 100 chat
        // messages and 100 invitations are tried, of which five each may pass.
        for (int i = 0; i < 10; i++)
        {
            TestPlayer disruptivePlayer = new(server, DisruptivePlayer.Name);
            disruptivePlayer.JoinTable("1");
            for (int attempt = 0; attempt < 10; attempt++)
            {
                chatMessages += disruptivePlayer.TryRequest("CHAT.SEND", static request => request.WriteString("!").WriteByte(1)) ? 1 : 0;
                invitations += disruptivePlayer.TryRequest("INVITE", static request => request.WriteAsciiString("trangtron")) ? 1 : 0;
            }
        }

        // The third number shows that the refused invitations have not reached the other player
        // either.
        Assert.Equal((5, 5, 5), (chatMessages, invitations, otherPlayer.GetReceived("INVITE").Length));
    }

    /// <summary>Each bet changes the totals that all players see, but the server sends the new totals only once a second.</summary>
    [Fact]
    public void Clients_receive_new_bet_totals_at_most_once_a_second()
    {
        TestPlayer disruptivePlayer = new(server, DisruptivePlayer.Name), player = new(server, "trangtron");
        player.Request("TAIXIU.ENTER");
        player.Request("BAUCUA.ENTER");
        // Lets the messages caused by entering pass, so that after ClearReceived the count starts
        // with the bets below.
        server.Advance(10);
        player.ClearReceived();
        // 100 steps of 0.015 seconds make 1.5 seconds, in which a sender that waits a second
        // between updates fires once or twice; an update for each bet would give 100.
        for (int i = 0; i < 100; i++)
        {
            server.Advance(0.015);
            disruptivePlayer.Request("TAIXIU.BET", static request => request.WriteLong(1).WriteByte(0));
            disruptivePlayer.Request("BAUCUA.BET", static request => request.WriteInt(1).WriteString("1-0-0-0-0-0"));
        }

        Assert.InRange(player.GetReceived("TAIXIU.UPDATE_POT").Length, 1, 2);
        Assert.InRange(player.GetReceived("BAUCUA.UPDATE_POT").Length, 1, 2);
    }

    [Fact]
    public void Many_small_gifts_do_not_displace_other_messages_or_history_entries()
    {
        TestPlayer disruptivePlayer = new(server, DisruptivePlayer.Name), player = new(server, "trangtron");
        server.History.AddEntry(player.Account, "1", "Tiến Lên", 100, 500);
        // More gifts than the 2,000 entries a history holds, so with one entry for each gift the
        // first entry would be lost.
        for (int i = 0; i < 2_100; i++)
        {
            disruptivePlayer.Request("TRANSFER", static request => request.WriteAsciiString("trangtron").WriteLong(1));
        }

        Assert.Equal("1", server.History.GetEntries(player.Account)[0].Code);
        string[] oldestMessages = [.. player.Request("PM.LIST", static request => request.WriteByte(4).WriteShort(99))
            .ReadList(static row => (row.ReadLong(), row.ReadLong(), row.ReadAsciiString(), Text: row.ReadString(), row.ReadLong(), row.ReadByte(), row.ReadByte()).Text)];
        Assert.StartsWith("Chào mừng", oldestMessages[^1]);
        Assert.Equal(player.Account.Gold, server.History.GetEntries(player.Account)[^1].Balance);
    }

    /// <summary>
    /// The history gets 3 + 29 * 80 + 300 = 2,623 plays and holds 2,000. The 623 surplus ones have
    /// to come from the 29 games with 80 plays, which leaves these 1,697, about 58 each.
    /// </summary>
    [Fact]
    public void A_full_history_keeps_the_latest_plays_of_every_game()
    {
        TestPlayer player = new(server, "trangtron");
        AddPlays("1", 3);
        for (int game = 2; game <= 30; game++)
        {
            AddPlays($"{game}", 80);
        }

        AddPlays("hoaqua", 300);
        IReadOnlyList<History.Play> plays = server.History.GetEntries(player.Account);
        Assert.Equal(2_000, plays.Count);
        Assert.Equal(300, plays.Count(static play => play.Code == "hoaqua"));
        Assert.Equal(3, plays.Count(static play => play.Code == "1"));
        // The plays are in order of age, so Skip(3) leaves out the three of game 1, which could
        // not reach 50.
        Assert.All(plays.Skip(3).GroupBy(static play => play.Code), static game => Assert.True(game.Count() >= 50));
        Assert.Equal(80, plays.Last(static play => play.Code == "2").Bet); // the oldest plays have been removed

        void AddPlays(string game, int count)
        {
            for (int i = 1; i <= count; i++)
            {
                server.History.AddEntry(player.Account, game, game, i, -i);
            }
        }
    }

    /// <summary>
    /// Returns how many matches two friends can play in half an hour at a table that one of them has created. If a match has taken more than a
    /// minute, they remove the disruptive player from the table.
    /// </summary>
    private int CountMatches(string game, bool isDisrupted)
    {
        const double LongMatchSeconds = 60;
        server = new(server.Options);
        Random random = new(1);
        TestPlayer tableOwner = new(server, "maytrang"), friend = new(server, "trangtron");
        RandomCardPlayer[] players = [new(tableOwner, random), new(friend, random)];
        tableOwner.EnterGameOrRoom(game);
        tableOwner.EnterGameOrRoom("0");
        tableOwner.Request("CREATE_RULE", static request => request.WriteByte(0));
        tableOwner.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        friend.JoinTable(game);
        Korval.Practice.CardTable table = server.TableManager.TableOf(tableOwner.Session)!;
        DisruptivePlayer? disruptivePlayer = isDisrupted ? new(server, game, random) : null;
        int matches = 0;
        double? matchStartTime = null;
        while (server.Clock.Now < 1800)
        {
            disruptivePlayer?.DisruptTable();
            server.Advance(0.4);
            // After these commands both get their gold back, because a player who runs out could
            // not go on playing.
            Array.ForEach(players, static player => player.SendRandomCommand());
            (tableOwner.Account.Gold, friend.Account.Gold) = (Accounts.InitialGold, Accounts.InitialGold);
            if (table.Seats.Any(static seat => seat.IsPlaying))
            {
                matchStartTime ??= server.Clock.Now;
            }
            else if (matchStartTime != null)
            {
                matches++;
                // A match first seen at 12 s and over at 75.2 s took 63.2 s, so the owner kicks.
                // In the undisturbed run there is nobody to kick, hence TryRequest, which
                // tolerates a refusal.
                if (server.Clock.Now - matchStartTime > LongMatchSeconds)
                {
                    tableOwner.TryRequest("KICK_PLAYER", static request => request.WriteAsciiString(DisruptivePlayer.Name));
                }

                matchStartTime = null;
            }
        }

        return matches;
    }
}
