using System.Reflection;
using System.Text.RegularExpressions;
using Korval.CardTable;
using Korval.Common;
using Korval.Games;
using Korval.Tests.Practice;

namespace Korval.Tests.SharedTable;

/// <summary>What holds at every card table, also at those that are still to come.</summary>
public sealed class EveryTableTests : IDisposable
{
    // Chance throws them, coins lie under the bowl until it is lifted, and bets and chips are there for the next match, too.
    private static readonly Regex rightly = new("/(chips/chip|plays/card)[0-9]*:|/coins/coin|/rebet |/chips to bet/");

    private readonly TestClient client = new(options: new() { RandomSeed = 5 });
    private CardGameInfo game = null!;
    private TableVisitor visitor = null!;
    private Tape tape = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private TableController Table => visitor.Table!;
    private double SinceStart => tape.Since("START_MATCH");
    private double SinceEnd => tape.Since("GAMEOVER");
    private bool IsOver => SinceEnd < SinceStart;

    /// <summary>All card games, at each of their boards.</summary>
    public static TheoryData<string, bool> Tables => new(
        from game in BlankGames.All.OfType<CardGameInfo>()
        from secondBoard in AddOf(game).GetParameters().Length > 1 ? [false, true] : (bool[])[false]
        select (game.Id, secondBoard));

    private static MethodInfo AddOf(CardGameInfo game) =>
        typeof(KorvalClient).Assembly.GetTypes().Single(type => type.GetField("Info")?.GetValue(null) == (object)game).GetMethod("Add")!;

    private void SitDown(string id, bool secondBoard)
    {
        game = BlankGames.All.OfType<CardGameInfo>().Single(game => game.Id == id);
        client.Road = link => tape = new(link, Host);
        visitor = new(client, "maytrang", game, host => AddOf(game).Invoke(null, AddOf(game).GetParameters().Length > 1 ? [host, secondBoard] : [host]));
        visitor.SitDown();
    }

    // ---- a match leaves nothing in the next

    [Theory]
    [MemberData(nameof(Tables))]
    public void After_some_matches_the_next_one_looks_as_at_a_table_that_has_just_been_opened(string id, bool secondBoard)
    {
        const double Evening = 90, TableIsClear = 5.8, MatchIsDealt = 1.2, Pause = 4, PauseInResults = 0.2;
        SitDown(id, secondBoard);
        client.Server.Options.ArrangeDeck = RareDecks.From(new(1)); // what only a rare hand leaves behind is found, too
        Play(Evening);
        Host.Until(() => SinceEnd > TableIsClear && IsOver, limit: 300, "the end of a match");

        client.Server.Options.ArrangeDeck = null;
        long gold = client.Session.chipBalance;
        tape.Begin();
        client.Server.TableManager.TableOf(client.Link!.Session!)!.SeatOf(client.Account!)!.MissedTurns = 2; // nobody waits long for who sleeps
        Host.Until(() => SinceStart < SinceEnd, limit: 60);
        Host.Advance(MatchIsDealt);
        List<(long Frame, Sight Sight)> seen = [];
        for (double end = double.PositiveInfinity; Host.Now < end;)
        {
            seen.Add((tape.Frame, new(Host)));
            if (IsOver)
            {
                end = Math.Min(end, Host.Now + TableIsClear);
                Host.Advance(PauseInResults);
            }
            else
            {
                double next = Host.Now + Pause;
                Host.Until(() => IsOver || Host.Now >= next);
            }
        }

        tape.Rewind();
        client.Session.chipBalance = gold;
        Host.Engine.Scenes.Load(game.Scene);
        Host.Until(() => tape.IsHeard);
        string[] left = [.. seen.SelectMany(moment =>
        {
            Host.Until(() => tape.Frame >= moment.Frame, limit: 1000);
            return moment.Sight.DifferencesFrom(new(Host)).Where(static difference => !rightly.IsMatch(difference));
        }).Distinct()];
        Assert.True(left.Length == 0, $"The matches before have left something:\n{string.Join('\n', left.Take(20))}");
    }

    // He presses whatever there is, and puts away in the end what he has opened.
    private void Play(double seconds)
    {
        tape.Begin();
        PlayUntil(() => Host.Now >= seconds && IsOver);
        Host.Engine.Input.Move(default);
        Host.Engine.Input.SetFocus(null);
        while (Host.Engine.Panes.LatestClosablePane != null)
        {
            Host.PressKey(Key.Escape);
        }
    }

    private void PlayUntil(Func<bool> enough)
    {
        for (RandomPlayer player = new(Host, 1) { Avoids = static control => control.Node.Name == "back" }; !enough();)
        {
            player.Act();
            Assert.True(Host.Now < 2_000, "He waits for ever.");
        }
    }

    // ---- leaving

    [Theory]
    [MemberData(nameof(Tables))]
    public void Who_plays_against_others_leaves_after_the_match_and_who_is_left_alone_at_once(string id, bool secondBoard)
    {
        bool onlyWatches = id == "chan";
        SitDown(id, secondBoard);
        tape.Begin();
        PlayUntil(() => SinceStart > 2 && SinceStart < SinceEnd && (Table.HasHand || onlyWatches) && Others.Length >= 2);
        client.Server.OnPlayerCommand("GET_TABLE_DATA_EX", static (_, _) => { }); // it would bring them back
        for (int others = onlyWatches ? 0 : 2; others > 0; others--)
        {
            LeaveAlone(with: others);
            Table.showNoti();
            Host.Advance(0.5);
            Assert.Equal((game.Scene, true), (Host.Engine.Scenes.CurrentName, Table.regQuit));
            Table.showNoti();
            Assert.False(Table.regQuit);
        }

        LeaveAlone(with: 0);
        Table.showNoti();
        Host.Advance(0.5);
        Assert.Equal("TableList", Host.Engine.Scenes.CurrentName);
    }

    private SeatPlayer[] Others => [.. Table.Seats.Select(static seat => seat.Player).OfType<SeatPlayer>().Where(player => player.slotId != Table.MySlot)];

    private void LeaveAlone(int with)
    {
        foreach (SeatPlayer player in Others[with..])
        {
            client.Link!.Session!.Push("SLOT_IN_TABLE_CHANGED", note => TableScript.WriteSeat(note, new(player.slotId, "", 0)));
            Host.Frame();
        }
    }
}
