/*
 * Checks that one player cannot spoil the game, the messages or the records of others. The longest
 * test lets two RestlessPlayer minds play half an hour of simulated time, once alone and once with
 * a Spoiler, and compares the number of finished matches. The others repeat one cheap action many
 * times and count what gets through to another player, or what remains in the history and the
 * inbox.
 */
using Korval.Practice;

namespace Korval.Tests.Practice;

public sealed class SpoilerTests() : ServerFixture(6)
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
    public void Friends_play_nearly_as_many_matches_when_somebody_wants_to_spoil_their_evening(string game)
    {
        // Each call of Play starts a new server and a new Random with the same seed, so the two
        // runs differ only through the spoiler. If the friends finish 50 matches alone, they must
        // still finish about 35 with him.
        int alone = Play(game, isSpoilt: false), spoilt = Play(game, isSpoilt: true);
        Assert.True(spoilt >= 0.7 * alone, $"Only {spoilt} matches in place of {alone}.");
    }

    /// <summary>A new link does not make him a new player.</summary>
    [Fact]
    public void Nobody_floods_the_others_with_lines_or_invitations_however_often_he_logs_in()
    {
        WirePlayer guest = new(server, "trangtron");
        guest.Go("1");
        guest.Go("0");
        int lines = 0, invitations = 0;
        for (int i = 0; i < 10; i++)
        {
            // The same name leads to the same account, so a limit that is counted for each
            // connection would start again here. The clock stands still during all 100 tries, so
            // no waiting time can run out either, and five of each kind must get through in total.
            WirePlayer spoiler = new(server, Spoiler.Name);
            spoiler.Join("1");
            for (int press = 0; press < 10; press++)
            {
                lines += spoiler.Try("CHAT.SEND", static request => request.WriteString("!").WriteByte(1)) ? 1 : 0;
                invitations += spoiler.Try("INVITE", static request => request.WriteAsciiString("trangtron")) ? 1 : 0;
            }
        }

        Assert.Equal((5, 5, 5), (lines, invitations, guest.Heard("INVITE").Length));
    }

    /// <summary>Each bet changes what all see.</summary>
    [Fact]
    public void However_often_somebody_bets_the_others_hear_of_it_once_a_second()
    {
        WirePlayer spoiler = new(server, Spoiler.Name), player = new(server, "trangtron");
        player.Ask("TAIXIU.ENTER");
        player.Ask("BAUCUA.ENTER");
        server.Advance(10);
        // Drops what was heard on entering and in the first ten seconds, so that only the updates
        // caused by the bets below are counted.
        player.Forget();
        for (int i = 0; i < 100; i++)
        {
            // 100 steps of 0.015 seconds make 1.5 seconds, in which one update a second gives one
            // or two messages for 200 bets.
            server.Advance(0.015);
            spoiler.Ask("TAIXIU.BET", static request => request.WriteLong(1).WriteByte(0));
            spoiler.Ask("BAUCUA.BET", static request => request.WriteInt(1).WriteString("1-0-0-0-0-0"));
        }

        Assert.InRange(player.Heard("TAIXIU.UPDATE_POT").Length, 1, 2);
        Assert.InRange(player.Heard("BAUCUA.UPDATE_POT").Length, 1, 2);
    }

    [Fact]
    public void Single_coins_push_nothing_out_of_a_history_or_an_inbox_but_each_other()
    {
        WirePlayer spoiler = new(server, Spoiler.Name), player = new(server, "trangtron");
        server.History.AddPlay(player.Account, "1", "Tiến Lên", 100, 500);
        for (int i = 0; i < 600; i++)
        {
            spoiler.Ask("TRANSFER", static request => request.WriteAsciiString("trangtron").WriteLong(1));
        }

        // The history lists the oldest play first, so the match added before the 600 transfers
        // must still be at index 0.
        Assert.Equal("1", server.History.GetPlays(player.Account)[0].Code);
        // The fields of a row must be read in the order they were sent, even though only Text is
        // kept. This list has the newest letter first, so the welcome letter is expected at its
        // end.
        string[] oldest = [.. player.Ask("PM.LIST", static request => request.WriteByte(4).WriteShort(99))
            .ReadList(static row => (row.ReadLong(), row.ReadLong(), row.ReadAsciiString(), Text: row.ReadString(), row.ReadLong(), row.ReadByte(), row.ReadByte()).Text)];
        Assert.StartsWith("Chào mừng", oldest[^1]);
        Assert.Equal(player.Account.Gold, server.History.GetPlays(player.Account)[^1].Balance);
    }

    [Fact]
    public void A_night_with_one_slot_leaves_what_he_has_played_besides()
    {
        WirePlayer player = new(server, "trangtron");
        Play("1", 3);
        Play("hoaqua", 600);
        Play("1", 1);
        // Of 604 plays 500 remain, and the 104 that went are all from the game with the most
        // entries. Dropping simply the oldest would have removed the first three plays of "1".
        Assert.Equal([("1", 4), ("hoaqua", 496)], server.History.GetPlays(player.Account).CountBy(static play => play.Code).Select(static game => (game.Key, game.Value)));
        Assert.Equal(600, server.History.GetPlays(player.Account)[^2].Bet); // the oldest have gone

        void Play(string game, int times)
        {
            for (int i = 1; i <= times; i++)
            {
                server.History.AddPlay(player.Account, game, game, i, -i);
            }
        }
    }

    /// <summary>
    /// How many matches two friends come to in half an hour, at a table that one of them has founded. Who has kept them waiting for a
    /// minute they send away.
    /// </summary>
    private int Play(string game, bool isSpoilt)
    {
        const double LongMatch = 60;
        // Replaces the server of the fixture, so that the clock, the tables and the accounts start
        // afresh for each run.
        server = new(server.Options);
        Random random = new(1);
        WirePlayer founder = new(server, "maytrang"), friend = new(server, "trangtron");
        RestlessPlayer[] minds = [new(founder, random), new(friend, random)];
        founder.Go(game);
        founder.Go("0");
        founder.Ask("CREATE_RULE", static request => request.WriteByte(0));
        founder.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        friend.Join(game);
        // Taken before the spoiler exists, while the founder sits at his own table; the loop
        // watches this table to the end.
        Korval.Practice.CardTable table = server.TableManager.TableOf(founder.Session)!;
        Spoiler? spoiler = isSpoilt ? new(server, game, random) : null;
        int matches = 0;
        double? begun = null;
        while (server.Clock.Now < 1800)
        {
            spoiler?.Act();
            server.Advance(0.4);
            // Both balances are reset in every step, so nobody drops out for lack of gold and the
            // count depends on the pace alone.
            Array.ForEach(minds, static mind => mind.Act());
            (founder.Account.Gold, friend.Account.Gold) = (Accounts.InitialGold, Accounts.InitialGold);
            if (table.Seats.Any(static seat => seat.IsPlaying))
            {
                // Keeps the time of the first step in which somebody plays. The match counts once,
                // when nobody plays any more, and setting begun back to null prepares for the next
                // one.
                begun ??= server.Clock.Now;
            }
            else if (begun != null)
            {
                matches++;
                if (server.Clock.Now - begun > LongMatch)
                {
                    founder.Try("KICK_PLAYER", static request => request.WriteAsciiString(Spoiler.Name));
                }

                begun = null;
            }
        }

        return matches;
    }
}
