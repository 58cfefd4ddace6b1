/*
 * Runs a card table through many matches in half-second steps of the server clock and checks after
 * each one that Gold has only moved between the players. Each step seats whoever is missing,
 * advances the server, compares the playing state with the step before to find the start or end of
 * a match, and then lets the people act. The purses hold the reference amounts: they are taken
 * between matches, corrected for Gold moved elsewhere, and emptied when they can no longer be
 * relied on.
 */
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>
/// Match after match at one table, with three restless people, some bots and many rare hands. Now and then somebody loses Gold in
/// another game, or leaves and comes back.
/// </summary>
internal sealed class Marathon
{
    private readonly PracticeServer server;
    private readonly Random random;
    private readonly string game;
    private readonly WirePlayer[] people;
    private readonly RestlessPlayer[] minds;

    /// <summary>What all at the table had before the match, and have won or lost elsewhere since then.</summary>
    private Dictionary<Account, long> purses = [];

    public Marathon(PracticeServer server, string game, Random random)
    {
        (this.server, this.game, this.random) = (server, game, random);
        server.Options.ArrangeDeck = RareDecks.From(random);
        people = [new(server, "maytrang"), new(server, "trangtron"), new(server, "motnguoi")];
        minds = [.. people.Select(player => new RestlessPlayer(player, random))];
    }

    public int Matches { get; private set; }

    /// <summary>
    /// The argument is a total, because Matches is not reset: after Play(10), a call of Play(15)
    /// adds five.
    /// </summary>
    public void Play(int matches)
    {
        const double LongestMatch = 600;
        Korval.Practice.CardTable? table = null;
        double since = server.Clock.Now;
        for (bool wasPlaying = false; Matches < matches;)
        {
            Array.ForEach(people, SitDown);
            // The first person decides which table is watched. At a new table the old amounts mean
            // nothing, and a match already running there is treated as if it had just begun.
            if (table != server.TableManager.TableOf(people[0].Session))
            {
                (table, wasPlaying) = (server.TableManager.TableOf(people[0].Session), false);
                purses.Clear();
            }

            server.Advance(0.5);
            bool isPlaying = table!.Seats.Any(static seat => seat.IsPlaying);
            if (wasPlaying && !isPlaying)
            {
                Matches++;
                since = server.Clock.Now;
                // Winnings and losses must cancel out. Someone who began with 200,000, lost 50,000
                // elsewhere and ends with 160,000 counts as +10,000. Emptied purses add up to 0,
                // so such a match is counted but not checked.
                Assert.Equal(0, purses.Sum(static purse => purse.Key.Gold - purse.Value));
            }

            // The time runs from the end of the last match, so the wait for the next one is
            // included.
            Assert.True(server.Clock.Now - since < LongestMatch, "The match does not end.");
            if (!isPlaying)
            {
                // About one person in three gets a small purse, so that running out of Gold
                // happens often. This must come before the purses are noted, or the gift would
                // look like a win.
                Array.ForEach(people, player => player.Account.Gold = random.Next(3) == 0 ? random.Next(3_000, 20_000) : 200_000);
                purses = table.Seats.ToDictionary(static seat => seat.Player, static seat => seat.Player.Gold);
            }
            else if (!wasPlaying && table.Seats.Any(seat => !purses.ContainsKey(seat.Player)))
            {
                purses.Clear(); // somebody sat down just before the match: what he had is not known
            }

            wasPlaying = isPlaying;
            Array.ForEach(minds, static player => player.Act());
            WirePlayer one = people[random.Next(people.Length)];
            // Of 400 equally likely numbers, one sends the person up, three take all his free Gold
            // and four take half of it. The rest do nothing.
            switch (random.Next(400))
            {
                case 0:
                    one.GoUp();
                    break;
                case < 4:
                    ChangeElsewhere(one.Account, -server.GetFreeGold(one.Account));
                    break;
                case < 8:
                    ChangeElsewhere(one.Account, -server.GetFreeGold(one.Account) / 2);
                    break;
            }
        }
    }

    private void SitDown(WirePlayer player)
    {
        if (server.TableManager.TableOf(player.Session) == null)
        {
            // Someone who left during a match can still be in the purses, so even this gift has to
            // go through the correction.
            ChangeElsewhere(player.Account, 20_000);
            player.Join(game);
            player.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        }
    }

    /// <summary>
    /// Moves Gold and the reference amount by the same sum, so the difference checked at the end of
    /// the match stays the same. A negative sum takes Gold away.
    /// </summary>
    private void ChangeElsewhere(Account player, long gold)
    {
        server.Pay(player, gold);
        if (purses.ContainsKey(player))
        {
            purses[player] += gold;
        }
    }
}
