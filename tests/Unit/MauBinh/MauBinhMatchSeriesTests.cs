/*
 * Runs series of Mau Binh matches with random clicks against the practice server, made unusual and
 * slow. MatchSeries controls the course and calls SitDown and MatchEnded, while TablePlayer
 * operates the table. The client's seed is fixed, and each case passes its own seed to the server,
 * the connection and the series.
 */
using Korval.Games.MauBinh;
using Korval.Tests.SharedTable;

namespace Korval.Tests.MauBinh;

/// <summary>Many matches against the practice server.</summary>
public sealed class MauBinhMatchSeriesTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 4, false)]
    [InlineData(2, 4, true)]
    public void Random_clicks_do_not_interrupt_the_matches(int seed, int matchCount, bool hasFaults)
    {
        client.UseUnusualServer(seed);
        client.UseSlowConnection(seed);
        TablePlayer player = new(client, "maytrang", MauBinhGame.Info, MauBinhGame.Add);
        new MatchSeries(client, player)
        {
            SitDown = () =>
            {
                player.SitDown();
                Host.AdvanceUntil(() => player.Table!.Seats[0].Player?.chips == client.Account!.Gold);
            },
            MatchEnded = () =>
            {
                if (!hasFaults)
                {
                    // The balances are compared just in the case without faults, after a pause in
                    // which the last update can arrive.
                    Host.Advance(5); // the player's own balance is updated last
                    Assert.Equal(client.Account!.Gold, client.Session.chipBalance);
                }
            },
        }.Play(seed, matchCount, hasFaults);
    }
}
