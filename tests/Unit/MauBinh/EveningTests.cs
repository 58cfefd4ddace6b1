using Korval.Games.MauBinh;
using Korval.Tests.SharedTable;

namespace Korval.Tests.MauBinh;

/// <summary>Match after match against the practice server.</summary>
public sealed class EveningTests : IDisposable
{
    private readonly TestClient client = new(options: new() { Seed = 5 });

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    [Theory]
    [InlineData(1, 4, false)]
    [InlineData(2, 4, true)]
    public void Whatever_a_player_presses_the_evening_goes_on(int seed, int matches, bool faults)
    {
        TableVisitor visitor = new(client, "maytrang", "maubinh", "maubinh", MauBinhGame.Add);
        Host.Advance(0.1);
        int held = Host.StillHeld;
        bool sits = false;
        if (faults)
        {
            Random dice = new(seed);
            client.Server.Options.Refuses = _ => sits && dice.Next(12) == 0;
            client.Server.Options.Spoils = frame => sits && dice.Next(60) == 0 ? frame[..dice.Next(2, frame.Length + 1)] : frame;
        }

        RandomPlayer player = new(Host, seed);
        bool playing = false;
        while (matches > 0)
        {
            if (Host.Host.Scenes.Name == "TableList")
            {
                Assert.Equal(held, Host.StillHeld);
                sits = false;
                visitor.SitDown();
                Assert.Equal(client.Account!.Gold, visitor.Table!.Seats[0].Player!.chips);
                sits = true;
            }

            player.Act();
            if (visitor.Table is { } table && table.isPlaying != playing)
            {
                playing = table.isPlaying;
                matches -= playing ? 0 : 1;
                if (!playing && !faults)
                {
                    Host.Advance(2);
                    Assert.Equal(client.Account!.Gold, client.Session.chipBalance);
                }
            }
        }
    }
}
