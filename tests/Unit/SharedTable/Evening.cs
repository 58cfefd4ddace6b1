using Korval.CardTable;
using Korval.Net;
using Korval.Tests.Practice;

namespace Korval.Tests.SharedTable;

/// <summary>
/// Match after match at tables of the practice server, with a player who presses whatever there is. He leaves nothing
/// behind when he leaves a table. Without faults somebody sits with him who only wants to spoil his evening.
/// </summary>
internal sealed class Evening(TestClient client, TableVisitor visitor)
{
    private int compared;

    private TestHost Host => client.Host;

    /// <summary>How long after each press all that is seen is, without faults, what the server would tell somebody who comes in now.</summary>
    public double Settles { get; init; } = 0.8;

    /// <summary>Nothing is on its way and nothing is held.</summary>
    public Func<TableController, bool> IsQuiet { get; init; } = static _ => true;

    /// <summary>Compares what the game adds to the table's data.</summary>
    public Action<TableSnapshot, IncomingMessage> CompareBoard { get; init; } = static (_, _) => { };

    /// <summary>How he sits down, when there is more to it.</summary>
    public Action SitDown { get; init; } = () => visitor.SitDown();

    public Action MatchEnded { get; init; } = static () => { };

    public void Play(int seed, int matches, bool faults)
    {
        const double LongestEvening = 20_000;
        Host.Advance(0.1);
        int held = Host.StillHeld;
        if (faults)
        {
            Random dice = new(seed);
            Host.OddFrames = true;
            client.Server.Options.ShouldRefuse = _ => dice.Next(12) == 0;
            client.Server.Options.AlterFrame = frame => dice.Next(60) == 0 ? frame[..dice.Next(2, frame.Length + 1)] : frame;
        }

        RandomPlayer player = new(Host, seed);
        Spoiler? spoiler = null;
        bool playing = false;
        while (matches > 0)
        {
            if (Host.Engine.Scenes.CurrentName == "TableList")
            {
                Assert.Equal(held, Host.StillHeld);
                SitDown();
            }

            player.Act();
            if (!faults && Host.Engine.Scenes.CurrentName != "TableList")
            {
                spoiler ??= new(client.Server, client.Link!.Session!.Path.Split('.')[1], new(seed));
                spoiler.Act();
            }

            Assert.True(Host.Now < LongestEvening, "The matches do not end.");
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
                Host.Advance(Settles);
                CompareWithServer();
            }
        }

        Assert.True(faults || compared > 5, $"Only {compared} times could the table be compared.");
    }

    private bool HasButtonsThatWait => Host.Find("buttons") is var acts && (acts.InputLocked || acts.FindAll<Button>().Any(static button => button.Waiting));

    private void CompareWithServer()
    {
        if (visitor.Table is not { isPlaying: true } table || !IsQuiet(table))
        {
            return;
        }

        bool waits = HasButtonsThatWait; // for an answer that comes before this one
        visitor.Ask("GET_TABLE_DATA_EX", static request => request.WriteAsciiString(""), reply =>
        {
            TableSnapshot told = TableSnapshot.Read(reply);

            // Else something has only just arrived, or the result of a match that the house has played for him is still to come.
            if (told.IsPlaying && IsQuiet(table) && client.Silence >= Settles && client.Account!.Gold == client.Session.chipBalance)
            {
                compared++;
                CompareBoard(told, reply);
                Assert.False(waits && HasButtonsThatWait && told.Turn.Seconds > 0 && table.MySlot >= 0 && told.Turn.Slot == table.MySlot, "It is his turn, and he cannot act.");
                Assert.Equal(
                    told.Players.Select(static player => (player.userName, player.chips)).Order(),
                    table.Seats.Where(static seat => seat.Player != null).Select(static seat => (seat.Player!.userName, seat.Gold)).Order());
            }
        });
    }
}
