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
        int alone = Play(game, isSpoilt: false), spoilt = Play(game, isSpoilt: true);
        Assert.True(spoilt >= 0.7 * alone, $"Only {spoilt} matches in place of {alone}.");
    }

    /// <summary>
    /// How many matches two friends come to in half an hour, at a table that one of them has founded. Who has kept them waiting for a
    /// minute they send away.
    /// </summary>
    private int Play(string game, bool isSpoilt)
    {
        const double LongMatch = 60;
        server = new(server.Options);
        Random random = new(1);
        WirePlayer founder = new(server, "maytrang"), friend = new(server, "trangtron");
        RestlessPlayer[] minds = [new(founder, random), new(friend, random)];
        founder.Go(game);
        founder.Go("0");
        founder.Ask("CREATE_RULE", static request => request.WriteByte(0));
        founder.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        friend.Join(game);
        Korval.Practice.CardTable table = server.Places.TableOf(founder.Session)!;
        Spoiler? spoiler = isSpoilt ? new(server, game, random) : null;
        int matches = 0;
        double? begun = null;
        while (server.Clock.Now < 1800)
        {
            spoiler?.Act();
            server.Advance(0.4);
            Array.ForEach(minds, static mind => mind.Act());
            (founder.Account.Gold, friend.Account.Gold) = (Accounts.FirstGold, Accounts.FirstGold);
            if (table.Seats.Any(static seat => seat.Plays))
            {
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
