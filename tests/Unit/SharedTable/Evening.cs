namespace Korval.Tests.SharedTable;

/// <summary>
/// Match after match at tables of the practice server, with a player who presses whatever there is. He leaves nothing
/// behind when he leaves a table.
/// </summary>
internal sealed class Evening(TestClient client, TableVisitor visitor)
{
    private TestHost Host => client.Host;

    /// <summary>Without faults: waits so long after each press, and then looks whether all agrees.</summary>
    public (double After, Action Compare) Looks { get; init; } = (0, static () => { });

    /// <summary>How he sits down, when there is more to it.</summary>
    public Action SitDown { get; init; } = () => visitor.SitDown();

    public Action MatchEnded { get; init; } = static () => { };

    public void Play(int seed, int matches, bool faults)
    {
        Host.Advance(0.1);
        int held = Host.StillHeld;
        if (faults)
        {
            Random dice = new(seed);
            client.Server.Options.Refuses = _ => dice.Next(12) == 0;
            client.Server.Options.Spoils = frame => dice.Next(60) == 0 ? frame[..dice.Next(2, frame.Length + 1)] : frame;
        }

        RandomPlayer player = new(Host, seed);
        bool playing = false;
        while (matches > 0)
        {
            if (Host.Engine.Scenes.Name == "TableList")
            {
                Assert.Equal(held, Host.StillHeld);
                SitDown();
            }

            player.Act();
            if (visitor.Table is { } table && table.isPlaying != playing)
            {
                playing = table.isPlaying;
                if (!playing)
                {
                    matches--;
                    MatchEnded();
                }
            }

            if (!faults)
            {
                Host.Advance(Looks.After);
                Looks.Compare();
            }
        }
    }
}
