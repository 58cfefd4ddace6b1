/*
 * Checks that matches neither create nor destroy Gold. Play moves the clock in steps of half a
 * second, records the balances while no match is running, and requires that their changes add up
 * to zero when the match ends. Gold that moves for other reasons during a match goes through
 * ChangeGoldElsewhere, which shifts the recorded balance by the same amount. JoinTable brings back
 * players who have no table before each step.
 */
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>
/// Plays many matches at one table, with three people who act at random, some bots and many rare hands. Now and then, a person
/// loses Gold in another game, or leaves and comes back.
/// </summary>
internal sealed class RandomMatches
{
    private readonly PracticeServer server;
    private readonly Random random;
    private readonly string game;
    private readonly TestPlayer[] players;
    private readonly RandomCardPlayer[] randomPlayers;

    /// <summary>The balances before the match, plus what the players have won or lost elsewhere since then.</summary>
    private Dictionary<Account, long> goldBeforeMatch = [];

    public RandomMatches(PracticeServer server, string game, Random random)
    {
        (this.server, this.game, this.random) = (server, game, random);
        // The decks, the players' commands and the events in Play draw from the same Random, so
        // one seed determines them all.
        server.Options.ArrangeDeck = RareHandDecks.CreateArranger(random);
        players = [new(server, "maytrang"), new(server, "trangtron"), new(server, "motnguoi")];
        randomPlayers = [.. players.Select(player => new RandomCardPlayer(player, random))];
    }

    public int MatchCount { get; private set; }

    public void Play(int matches)
    {
        const double MaxMatchSeconds = 600;
        Korval.Practice.CardTable? table = null;
        double lastMatchTime = server.Clock.Now;
        // MatchCount is not reset, so a second call would continue from the earlier total. The
        // variable wasPlaying holds the state of the previous step, which reveals the start and
        // end of a match.
        for (bool wasPlaying = false; MatchCount < matches;)
        {
            Array.ForEach(players, JoinTable);
            // The first player's table is the one observed. After a change of table, the recorded
            // balances belong to the old one and are dropped; an empty dictionary adds up to 0 and
            // passes the check below.
            if (table != server.TableManager.TableOf(players[0].Session))
            {
                (table, wasPlaying) = (server.TableManager.TableOf(players[0].Session), false);
                goldBeforeMatch.Clear();
            }

            server.Advance(0.5);
            bool isPlaying = table!.Seats.Any(static seat => seat.IsPlaying);
            if (wasPlaying && !isPlaying)
            {
                MatchCount++;
                lastMatchTime = server.Clock.Now;
                // For example, changes of -5,000, +8,000 and -3,000 add up to 0.
                Assert.Equal(0, goldBeforeMatch.Sum(static entry => entry.Key.Gold - entry.Value));
            }

            // This is the server's clock, not real time: 600 seconds are 1,200 steps without a
            // finished match.
            Assert.True(server.Clock.Now - lastMatchTime < MaxMatchSeconds, "The match does not end.");
            if (!isPlaying)
            {
                // Must come before the balances are recorded, because it sets Gold directly. About
                // one player in three gets between 3,000 and 19,999, so that some run short during
                // a match.
                Array.ForEach(players, player => player.Account.Gold = random.Next(3) == 0 ? random.Next(3_000, 20_000) : 200_000);
                goldBeforeMatch = table.Seats.ToDictionary(static seat => seat.Player, static seat => seat.Player.Gold);
            }
            else if (!wasPlaying && table.Seats.Any(seat => !goldBeforeMatch.ContainsKey(seat.Player)))
            {
                goldBeforeMatch.Clear(); // a player sat down just before the match, so their balance at its start is unknown
            }

            wasPlaying = isPlaying;
            Array.ForEach(randomPlayers, static player => player.SendRandomCommand());
            TestPlayer selectedPlayer = players[random.Next(players.Length)];
            // Per step, the chance is 1 in 400 to leave, 3 in 400 to lose all free Gold and 4 in
            // 400 to lose half of it.
            switch (random.Next(400))
            {
                case 0:
                    selectedPlayer.LeaveTableOrRoom();
                    break;
                case < 4:
                    ChangeGoldElsewhere(selectedPlayer.Account, -server.Cashier.GetFreeGold(selectedPlayer.Account));
                    break;
                case < 8:
                    ChangeGoldElsewhere(selectedPlayer.Account, -server.Cashier.GetFreeGold(selectedPlayer.Account) / 2);
                    break;
            }
        }
    }

    private void JoinTable(TestPlayer player)
    {
        if (server.TableManager.TableOf(player.Session) == null)
        {
            ChangeGoldElsewhere(player.Account, 20_000);
            player.JoinTable(game);
            player.Request("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""));
        }
    }

    private void ChangeGoldElsewhere(Account player, long gold)
    {
        // A negative amount takes Gold away. If 200,000 was recorded and 50,000 is lost here, the
        // record becomes 150,000, so the loss does not look like a result of the match.
        server.Cashier.Pay(player, gold);
        if (goldBeforeMatch.ContainsKey(player))
        {
            goldBeforeMatch[player] += gold;
        }
    }
}
