/*
 * Plays seeded series of matches through a test client, with an unusual server and a slow
 * connection, and compares the board on screen with what the server reports. The theory builds a
 * TablePlayer and hands it to MatchSeries together with callbacks for sitting down, for waiting
 * until the table is idle and for comparing. CompareHoldings is the last of these: it reads the
 * reply and checks cards, bets and pot in the current scene.
 */
using Korval.CardTable;
using Korval.Games.Poker;
using Korval.Games.XiTo;
using Korval.Net;
using Korval.Tests.SharedTable;

namespace Korval.Tests.Bets;

/// <summary>Plays many matches of Xì Tố and Poker against the practice server.</summary>
public sealed class BettingMatchSeriesTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData("xito", 1, 5, false)]
    [InlineData("xito", 2, 5, true)]
    [InlineData("poker", 3, 4, false)]
    [InlineData("poker", 4, 4, true)]
    public void Random_clicks_never_stop_the_series_of_matches(string game, int seed, int matches, bool faults)
    {
        client.UseUnusualServer(seed);
        client.UseSlowConnection(seed);
        TablePlayer tablePlayer = new(client, "maytrang", PlaceholderGames.GetCardGame(game), game == "xito" ? XiToGame.Add : PokerGame.Add);
        new MatchSeries(client, tablePlayer)
        {
            SettleSeconds = 0.6,
            IsTableIdle = static table => !table.Node.Get<CardActionQueue>().IsBusy,
            CompareBoard = CompareHoldings,
            SitDown = () =>
            {
                // Topping up before sitting down keeps losses from earlier matches from leaving
                // the player short of Gold.
                client.Account!.Gold = Math.Max(client.Account.Gold, 10_000);
                tablePlayer.SitDown();
            },
        }.Play(seed, matches, faults);
    }

    private void CompareHoldings(TableSnapshot snapshot, IncomingMessage reply)
    {
        int seats = Host.Engine.Scenes.Current!.Get<BettingTable>().Seats.Count;
        reply.ReadInt();
        List<PlayerMatchData> holdings = reply.ReadList(row => PlayerMatchData.Read(row, hasBoard: Host.Engine.Scenes.CurrentName == "Poker"));
        foreach (PlayerMatchData holding in holdings)
        {
            // Rows are counted from the player's own seat: with 5 seats and MySlot 3, slot 1
            // becomes (1 - 3 + 5) % 5 = 3, so "cards3". Adding the seat count keeps the remainder
            // from being negative.
            string row = holding.Slot < 0 ? "board" : "cards" + (holding.Slot - snapshot.MySlot + seats) % seats;
            Assert.Equal(holding.CardGroups.SelectMany(group => group.Cards!), Host.Find(row).Get<CardRow>().Codes);
            if (holding.Slot >= 0 && snapshot.Turn.Slot >= 0)
            {
                // The share that has already moved into the pot no longer lies in front of the
                // seat, so it is subtracted.
                Assert.Equal(holding.Bet - holding.AmountInPot, Host.Find(row.Replace("cards", "bet")).Get<Bet>().Amount);
            }
        }

        if (snapshot.Turn.Slot >= 0)
        {
            Assert.Equal(holdings.Sum(holding => holding.AmountInPot), Host.Find("pot").Get<Pot>().Amount);
        }
    }
}
