using Korval.CardTable;
using Korval.Net;
using Korval.Tests.Practice;

namespace Korval.Tests.SharedTable;

/// <summary>
/// Plays many matches at tables of the practice server, with a player who clicks at random, and compares the table with the
/// server's data. Also checks that nothing keeps running after the player has left a table. In tests without faults, another player
/// at the table tries to disturb the matches.
/// </summary>
internal sealed class MatchSeries(TestClient client, TablePlayer tablePlayer)
{
    private int comparisonCount;

    private TestHost Host => client.Host;

    /// <summary>
    /// After each click, the table must agree with the server's data within this number of seconds. Not checked in tests with
    /// faults.
    /// </summary>
    public double SettleSeconds { get; init; } = 0.8;

    /// <summary>Returns whether no card is moving or being dragged, so that the table can be compared.</summary>
    public Func<TableController, bool> IsTableIdle { get; init; } = static _ => true;

    /// <summary>Compares the game's own part of the table's data.</summary>
    public Action<TableSnapshot, IncomingMessage> CompareBoard { get; init; } = static (_, _) => { };

    /// <summary>Seats the player at a table.</summary>
    public Action SitDown { get; init; } = () => tablePlayer.SitDown();

    public Action MatchEnded { get; init; } = static () => { };

    public void Play(int seed, int matchCount, bool hasFaults)
    {
        const double MaxSeconds = 20_000;
        Host.Advance(0.1);
        int initialItemCount = Host.OwnedObjectAndTweenCount;
        if (hasFaults)
        {
            Random random = new(seed);
            Host.AllowsInvalidFrames = true;
            client.Server.Options.ShouldRefuseCommand = _ => random.Next(12) == 0;
            client.Server.Options.AlterFrame = frame => random.Next(60) == 0 ? frame[..random.Next(2, frame.Length + 1)] : frame;
        }

        RandomPlayer player = new(Host, seed);
        DisruptivePlayer? disruptivePlayer = null;
        bool wasPlaying = false;
        while (matchCount > 0)
        {
            if (Host.Engine.Scenes.CurrentName == "TableList")
            {
                AssertNothingIsLeft();
                SitDown();
            }

            player.TakeStep();
            if (!hasFaults && Host.Engine.Scenes.CurrentName != "TableList")
            {
                disruptivePlayer ??= new(client.Server, client.Connection!.Session!.LocationPath.Split('.')[1], new(seed));
                disruptivePlayer.DisruptTable();
            }

            Assert.True(Host.Now < MaxSeconds, "The matches do not end.");
            if (tablePlayer.Table is { } table && table.isPlaying != wasPlaying)
            {
                wasPlaying = table.isPlaying;
                if (!wasPlaying)
                {
                    matchCount--;
                    MatchEnded();
                }
            }

            if (!hasFaults)
            {
                Host.Advance(SettleSeconds);
                CompareWithServer();
            }
        }

        Assert.True(hasFaults || comparisonCount > 5, $"Only {comparisonCount} comparisons of the table were possible.");
        Host.Engine.Scenes.Load("TableList"); // the player may never have left a table before
        Host.Advance(0.5);
        AssertNothingIsLeft();

        void AssertNothingIsLeft() => Assert.Equal(initialItemCount, Host.OwnedObjectAndTweenCount);
    }

    private bool HasWaitingButtons => Host.Find("buttons") is var buttons && (buttons.InputLocked || buttons.FindAll<Button>().Any(static button => button.Waiting));

    private void CompareWithServer()
    {
        if (tablePlayer.Table is not { isPlaying: true } table || !IsTableIdle(table))
        {
            return;
        }

        bool hadWaitingButtons = HasWaitingButtons; // the server sends its reply to these buttons before the reply to the following request
        tablePlayer.SendUntilGranted("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""), reply =>
        {
            TableSnapshot snapshot = TableSnapshot.Read(reply);

            // The data can be compared only if no message has just arrived and the client knows that the match is still running.
            if (snapshot.IsPlaying && IsTableIdle(table) && client.SecondsBetweenServerFrames >= SettleSeconds && client.Account!.Gold == client.Session.chipBalance)
            {
                comparisonCount++;
                CompareBoard(snapshot, reply);
                Assert.False(hadWaitingButtons && HasWaitingButtons && snapshot.Turn.Seconds > 0 && table.MySlot >= 0 && snapshot.Turn.Slot == table.MySlot, "It is the player's turn, but the player cannot act.");
                Assert.Equal(
                    snapshot.Players.Select(static player => (player.userName, player.chips)).Order(),
                    table.Seats.Where(static seat => seat.Player != null).Select(static seat => (seat.Player!.userName, seat.Gold)).Order());
            }
        });
    }
}
