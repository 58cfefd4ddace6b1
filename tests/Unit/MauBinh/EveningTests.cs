/*
 * Plays several Mau Binh matches in a row while a visitor presses things at random, against a
 * server and a connection that are set to misbehave. Evening drives the matches and calls back
 * when the visitor sits down and when a match ends. The client's seed is fixed, and the theory's
 * seed goes to the server's behaviour, the connection and the play.
 */
using Korval.Games.MauBinh;
using Korval.Tests.SharedTable;

namespace Korval.Tests.MauBinh;

/// <summary>Match after match against the practice server.</summary>
public sealed class EveningTests : IDisposable
{
    private readonly TestClient client = new(options: new() { RandomSeed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 4, false)]
    [InlineData(2, 4, true)]
    public void Whatever_a_player_presses_the_evening_goes_on(int seed, int matches, bool faults)
    {
        client.MeetAnUnkindServer(seed);
        client.MoveAway(seed);
        TableVisitor visitor = new(client, "maytrang", MauBinhGame.Info, MauBinhGame.Add);
        new Evening(client, visitor)
        {
            SitDown = () =>
            {
                visitor.SitDown();
                // Sitting down counts as finished once the chips shown at the own seat equal the
                // account on the server.
                Host.Until(() => visitor.Table!.Seats[0].Player?.chips == client.Account!.Gold);
            },
            MatchEnded = () =>
            {
                if (!faults)
                {
                    Host.Advance(5); // what is his own comes last
                    Assert.Equal(client.Account!.Gold, client.Session.chipBalance);
                }
            },
        }.Play(seed, matches, faults);
    }
}
