using System.Reflection;
using System.Text.RegularExpressions;
using Korval.CardTable;
using Korval.Common;
using Korval.Games;
using Korval.Tests.Practice;

namespace Korval.Tests.SharedTable;

/// <summary>Tests that every card table must pass. New card games are included automatically.</summary>
public sealed class EveryTableTests : IDisposable
{
    // Parts of the screen that can differ even after the same events. Chips and thrown cards lie at random positions, coins are
    // visible only after the player has lifted the bowl, and some bets are already placed for the next match. Three values are stored
    // without being visible: the Gold of a player who has left, the player's last raise, and the place where confetti last flew.
    private static readonly Regex expectedDifferences = new(
        "/(chips/chip|plays/card)[0-9]*:|/coins/coin|/rebet |/chips to bet/|/confetti:| (Seat\\.Gold|BettingButtons\\.LastRaise):");

    private readonly TestClient client = new(options: new() { RandomSeed = 5 });
    private CardGameInfo game = null!;
    private TablePlayer tablePlayer = null!;
    private RecordingConnection recorder = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private TableController Table => tablePlayer.Table!;
    private double SecondsSinceStart => recorder.SecondsSince("START_MATCH");
    private double SecondsSinceEnd => recorder.SecondsSince("GAMEOVER");
    private bool IsMatchRunning => SecondsSinceStart < SecondsSinceEnd;
    private bool IsMatchOver => SecondsSinceEnd < SecondsSinceStart;

    /// <summary>All card games. A game with two kinds of board appears twice.</summary>
    public static TheoryData<string, bool> Tables => new(
        from game in PlaceholderGames.AllGames.OfType<CardGameInfo>()
        from secondBoard in GetAddMethod(game).GetParameters().Length > 1 ? [false, true] : (bool[])[false]
        select (game.Id, secondBoard));

    private static MethodInfo GetAddMethod(CardGameInfo game) =>
        typeof(KorvalClient).Assembly.GetTypes().Single(type => type.GetField("Info")?.GetValue(null) == (object)game).GetMethod("Add")!;

    private void SitDown(string id, bool usesSecondBoard)
    {
        game = PlaceholderGames.AllGames.OfType<CardGameInfo>().Single(game => game.Id == id);
        client.WrapConnection = connection => recorder = new(connection, Host);
        tablePlayer = new(client, "maytrang", game, host => GetAddMethod(game).Invoke(null, GetAddMethod(game).GetParameters().Length > 1 ? [host, usesSecondBoard] : [host]));
        tablePlayer.SitDown();
    }

    // ---- after a match

    /// <param name="Gold">The player's balance before the match.</param>
    /// <param name="Snapshots">What the table has shown, with the frame numbers of the recording.</param>
    private sealed record RecordedMatch(Recording Recording, long Gold, List<(long Frame, ScreenSnapshot Screen)> Snapshots);

    [Theory]
    [MemberData(nameof(Tables))]
    public void Earlier_matches_leave_nothing_on_the_table(string id, bool usesSecondBoard)
    {
        SitDown(id, usesSecondBoard);
        recorder.StartRecording();
        Action<Array> arrangeDeck = RareHandDecks.CreateArranger(new(1)); // rare hands can leave something behind, too

        // The client misses the end of a match, or is still revealing hands or showing the results when the next match begins.
        RecordedMatch[] matches =
        [
            PlayAndRecordNextMatch(() => SecondsSinceStart > 30, watchSeconds: 0),
            PlayAndRecordNextMatch(() => SecondsSinceStart > 15, watchSeconds: 0),
            PlayAndRecordNextMatch(() => IsMatchOver, watchSeconds: 0.3),
            PlayAndRecordNextMatch(() => IsMatchOver, watchSeconds: 4),
        ];
        string[] differences = [.. matches.SelectMany(CompareWithNewTable).Distinct()];
        Assert.True(differences.Length == 0, $"Earlier matches have left something on the table:\n{string.Join('\n', differences.Take(20))}");

        RecordedMatch PlayAndRecordNextMatch(Func<bool> isDone, double watchSeconds)
        {
            client.Server.Options.ArrangeDeck = arrangeDeck;
            PlayUntil(() => IsMatchRunning);
            PlayUntil(isDone);
            client.Server.Options.ArrangeDeck = null;
            CloseWindows();
            Host.Advance(watchSeconds);
            return RecordNextMatch();
        }
    }

    private void CloseWindows()
    {
        Host.Engine.Input.Move(default);
        Host.Engine.Input.SetFocus(null);
        while (Host.Engine.Panes.LatestClosablePane != null)
        {
            Host.PressKey(Key.Escape);
        }
    }

    // The connection pauses until the next match has begun. Then the player does nothing, and everything that the table shows is recorded.
    private RecordedMatch RecordNextMatch()
    {
        const double MissedResultSeconds = 3, ClearTableSeconds = 5.8, IntervalSeconds = 4, ResultIntervalSeconds = 0.2;
        AdvanceServerUntil(() => IsMatchOver);
        RecordedMatch match = new(recorder.StartRecording(), client.Session.chipBalance, []);
        AdvanceServerUntil(() => IsMatchRunning);

        Korval.Practice.PlayerActivity activity = client.Server.TableManager.TableOf(client.Connection!.Session!)!.SeatOf(client.Account!)!.Activity;
        bool hasTimedOut = activity.HasTimedOut;
        while (!activity.IsIdle) // an idle player's turns are short
        {
            activity.RecordTimeout(isConnected: true, isGoldAtRisk: false);
            activity.BeginTurn();
        }

        activity.RecordTimeout(isConnected: hasTimedOut, isGoldAtRisk: false); // does not change the turn that is running

        Host.Advance(MissedResultSeconds); // the results of the previous match stay readable for a moment
        for (double endTime = double.PositiveInfinity; Host.Now < endTime;)
        {
            match.Snapshots.Add((recorder.FrameNumber, new(Host)));
            if (IsMatchOver)
            {
                endTime = Math.Min(endTime, Host.Now + ClearTableSeconds);
                Host.Advance(ResultIntervalSeconds);
            }
            else
            {
                double nextTime = Host.Now + IntervalSeconds;
                Host.AdvanceUntil(() => IsMatchOver || Host.Now >= nextTime);
            }
        }

        activity.RecordPresence(); // after several idle matches, the player would lose the seat
        return match;
    }

    private void AdvanceServerUntil(Func<bool> condition)
    {
        for (double seconds = 0; !condition(); seconds += TestHost.FrameSeconds)
        {
            Assert.True(seconds < 1_000, "The server waits forever.");
            client.Server.Advance(TestHost.FrameSeconds);
        }
    }

    // Replays the match to a table on which no match has been played yet.
    private string[] CompareWithNewTable(RecordedMatch match)
    {
        recorder.PrepareReplay(match.Recording);
        client.Session.chipBalance = match.Gold;
        Host.Engine.Scenes.Load(game.Scene);
        Host.AdvanceUntil(() => recorder.HasReplayStarted);
        return [.. match.Snapshots.SelectMany(snapshot =>
        {
            Host.AdvanceUntil(() => recorder.FrameNumber >= snapshot.Frame, maxSeconds: 1000);
            return snapshot.Screen.DifferencesFrom(new(Host)).Where(static difference => !expectedDifferences.IsMatch(difference));
        })];
    }

    private void PlayUntil(Func<bool> isDone)
    {
        for (RandomPlayer player = new(Host, 1) { ShouldAvoid = static control => control.Node.Name == "back" }; !isDone();)
        {
            player.TakeStep();
            if (Table is { regQuit: true })
            {
                Table.showNoti(); // a key or a drag can press the "back" button, too
            }

            Assert.True(Host.Now < 2_000, "The player waits forever.");
        }
    }

    // ---- leaving

    [Theory]
    [MemberData(nameof(Tables))]
    public void Only_a_player_without_opponents_can_leave_a_match_immediately(string id, bool usesSecondBoard)
    {
        bool canAlwaysLeave = id == "chan";
        SitDown(id, usesSecondBoard);
        recorder.StartRecording();
        PlayUntil(() => SecondsSinceStart > 2 && IsMatchRunning && (Table.HasOwnCards || canAlwaysLeave) && Opponents.Length >= 2);
        client.Server.OnPlayerCommand("GET_TABLE_DATA_EX", static (_, _) => { }); // fresh table data would bring the removed opponents back
        for (int opponentCount = canAlwaysLeave ? 0 : 2; opponentCount > 0; opponentCount--)
        {
            RemoveOpponents(remainingCount: opponentCount);
            Table.showNoti();
            Host.Advance(0.5);
            Assert.Equal((game.Scene, true), (Host.Engine.Scenes.CurrentName, Table.regQuit));
            Table.showNoti();
            Assert.False(Table.regQuit);
        }

        RemoveOpponents(remainingCount: 0);
        Table.showNoti();
        Host.Advance(0.5);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    private SeatPlayer[] Opponents => [.. Table.Seats.Select(static seat => seat.Player).OfType<SeatPlayer>().Where(player => player.slotId != Table.MySlot)];

    private void RemoveOpponents(int remainingCount)
    {
        foreach (SeatPlayer player in Opponents[remainingCount..])
        {
            client.Connection!.Session!.SendEvent("SLOT_IN_TABLE_CHANGED", message => TableScript.WriteSeat(message, new(player.slotId, "", 0)));
            Host.RunFrame();
        }
    }
}
