/*
 * Refuses what a client asks for, presses the same control again and checks that the same command
 * reaches the server once more. The ShouldRefuse hook writes each command to asked and answers
 * with refuses, so the code steers the server by that flag and uses positions in asked as marks
 * for "since then". Open enters a place and sets home, on which Next and CanClose depend;
 * PressEverything then lets Next choose controls and Try test them. Commands that come without a
 * press are gathered in byItself, lest a control gets the credit for them. Whatever is never
 * repeated ends up in dead or is found missing from the opening requests, and fails the test.
 */
using Korval.CardTable;
using Korval.Common;

namespace Korval.Tests.Net;

/// <summary>
/// A refusal leaves nothing behind. In each game and on each screen a player presses whatever there is. What he asks for is
/// refused the first time; he presses again, and it is asked for again.
/// </summary>
public sealed class RefusedOnceTests : IDisposable
{
    private const double Answers = 1, Patience = 5;
    private readonly TestClient client = TestClient.Whole(options: new() { RandomSeed = 5 });
    /// <summary>
    /// Counts by KindOf, not by control. A kind that has asked for something gets int.MaxValue and
    /// is not chosen again.
    /// </summary>
    private readonly Dictionary<string, int> presses = [];
    private readonly List<Control> openers = []; // pressed, and the server heard nothing of it
    /// <summary>
    /// asked must only grow, as positions in it are kept as marks. dead lists the controls that
    /// failed.
    /// </summary>
    private readonly List<string> asked = [], dead = [];
    private readonly HashSet<string> byItself = []; // what the client asks for without any press
    private bool refuses;
    /// <summary>
    /// The pane or scene under test. Controls are sought in it and in the panels layer, and
    /// CanClose spares it.
    /// </summary>
    private Node home = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    /// <summary>All games, and what lies behind the doors.</summary>
    public static TheoryData<string> Places => [.. BlankGames.All.Select(static game => game.Id), .. Enum.GetNames<Door>().Except(["LuckyWheel", "FirstGuide"])];

    [Theory]
    [MemberData(nameof(Places))]
    public void What_is_refused_once_can_be_asked_for_again(string place)
    {
        client.Server.Pay(client.LogIn(), 50_000_000);
        Host.Advance(2);
        // Installed after the login, so the requests of the login are neither refused nor counted
        // here.
        client.Server.Options.ShouldRefuse = command =>
        {
            asked.Add(command);
            return refuses;
        };
        string[] opening = Open(place, refused: true);
        // Only what is asked after this mark counts as a repetition of the opening requests.
        int told = asked.Count;
        if (client.Games.Table is TableController table)
        {
            Host.Until(() => table.CurrentState != null, what: "the table");
            // If leaving were allowed the second time, the table would be gone before its other
            // controls are tried.
            Try(Host.Find("back").Get<Button>(), stays: true);
            if (CanClose())
            {
                Try(Next()!, stays: true); // "Rời bàn"
            }
        }

        // Gives the client time to repeat the opening requests without a press.
        Wait(Patience);
        PressEverything();
        if (client.Games.Find(place) is not { Scene: "" } && opening.Except(asked.Skip(told)).Any())
        {
            GoHome();
            Open(place, refused: false); // a page asks when he comes back, a game in its window by itself
        }

        // If A and B were refused on opening and only B was heard after the mark, A is lost, even
        // when each button has passed.
        string[] lost = [.. dead, .. opening.Except(asked.Skip(told))];
        Assert.True(lost.Length == 0, $"Refused once, and never asked for again:\n{string.Join('\n', lost)}");
    }

    [Theory]
    [InlineData("PM.SUBS")]
    [InlineData("MINIGAME.LUCKY_STATUS")]
    public void What_is_refused_after_the_login_is_asked_for_again_and_not_once_more(string command)
    {
        client.Server.Options.ShouldRefuse = sent =>
        {
            asked.Add(sent);
            // The command is added before it is counted, so a count of 1 means the first time. The
            // test then expects exactly 2: one refusal and one repetition.
            return sent == command && asked.Count(command.Equals) == 1;
        };
        client.LogIn();
        Host.Advance(30);
        Assert.Equal(2, asked.Count(command.Equals));
    }

    /// <returns>What it asks for by itself.</returns>
    private string[] Open(string place, bool refused)
    {
        // The way through the table list lies before the mark, so its requests do not count as
        // those of the table, and refusal starts only when a seat is found.
        if (client.Games.Find(place) is CardGameInfo table)
        {
            client.Session.table = new(table);
            Host.Engine.Scenes.Load("TableList");
            Host.Until(() => Host.Root.Find("TableList/quick")?.Get<Button>().AcceptsInput == true, what: "the bets");
            Host.Click("TableList/quick");
            Host.Until(() => client.Games.Table != null, what: "a table");
        }

        int before = asked.Count;
        refuses = refused;
        // A card game matches no case, since its table is open by now. A place that is no game is
        // the name of a door.
        switch (client.Games.Find(place))
        {
            case null:
                Host.Engine.Get<ScreenOpener>().Open(Enum.Parse<Door>(place));
                break;
            case { Scene: "" }:
                client.Games.OpenWindow(place);
                break;
            case { } game and not CardGameInfo:
                Host.Engine.Scenes.Load(game.Scene);
                break;
        }

        Host.Advance(Answers);
        refuses = false;
        // In the lobby the place is a pane, and First throws if none has opened. Elsewhere it is
        // the scene itself.
        home = Host.Engine.Scenes.CurrentName == "Lobby" ? Host.Engine.Panes.OpenPanes.First().Node : Host.Engine.Scenes.Current!;
        return [.. asked.Skip(before).Distinct()];
    }

    private void PressEverything()
    {
        const double Visit = 90, NothingLeft = 8;
        bool isTable = client.Games.Table != null;
        string scene = Host.Engine.Scenes.CurrentName;
        // Ends after 90 seconds, when the scene changes, or after 8 idle seconds, which are 16
        // rounds of 0.5. At a table idleness does not end it.
        for (double end = Host.Now + Visit, idle = 0; Host.Now < end && (isTable || idle < NothingLeft) && Host.Engine.Scenes.CurrentName == scene;)
        {
            if (Next() is { } control)
            {
                idle = 0;
                Try(control);
            }
            else
            {
                idle += 0.5;
                CloseLatest();
                Wait(0.5);
            }
        }
    }

    // What he has not pressed yet comes first. Of many that are alike a few are enough.
    private Control? Next()
    {
        // Three presses without a request are enough for one kind. MinBy prefers the least pressed
        // and gives null when no control is left.
        const int Enough = 3;
        return Host.Root.FindAll<Control>().Where(control => control is not TextField && control.Node.Name is not ("back" or "close" or "logout" or "automatic")
                && (control.Node.IsIn(home) || control.Node.IsIn(Host.Engine.Get<Layers>()[Layer.Panels])) && presses.GetValueOrDefault(KindOf(control)) < Enough && IsReady(control))
            .MinBy(control => presses.GetValueOrDefault(KindOf(control)));
    }

    /// <summary>
    /// Leaving out the digits makes rows alike: "row1/buy" and "row12/buy" both become "row/buy".
    /// </summary>
    private static string KindOf(Control control) => string.Concat(control.Node.Path.Where(static letter => !char.IsDigit(letter)));

    private bool IsReady(Control control) => control.IsLive && control.AcceptsInput && Host.Engine.Input.CanReach(control.Node);

    /// <param name="stays">The second time it is refused as well, for it leads away.</param>
    private void Try(Control control, bool stays = false)
    {
        string path = control.Node.Path, kind = KindOf(control);
        // Remembered before the press, so that waiting for the control closes only panes the press
        // has opened.
        Pane[] open = [.. Host.Engine.Panes.OpenPanes];
        refuses = true;
        string[] first = Press(control);
        refuses = stays;
        int refused = asked.Count;
        presses[kind] = first.Length > 0 ? int.MaxValue : presses.GetValueOrDefault(kind) + 1;
        // Nothing was asked, so there is nothing to repeat. The control may still have opened the
        // place where a later one lies.
        if (first.Length == 0)
        {
            openers.Add(control);
            return;
        }

        // Waits up to 5 seconds for the control to be usable again, and gives up sooner if it is
        // inactive and nothing new can be closed.
        for (double end = Host.Now + Patience; Host.Now < end && !IsReady(control) && (control.IsActive || CanClose(open)); Wait(0.5))
        {
            CloseLatest(open);
        }

        bool isAsked = asked.Skip(refused).Intersect(first).Any(); // by itself
        bool isThere = control.IsActive;

        // It may lie in something that has closed.
        foreach (Control before in openers.TakeLast(8).Reverse().ToArray())
        {
            // The latest opener comes first. Once the control is active again, or its request has
            // been repeated, the others are left alone.
            if (!isAsked && !control.IsActive && IsReady(before))
            {
                Press(before);
            }
        }

        // What has been opened closes first, and an open page asks when he comes back to it from beside. At last he tidies up.
        isAsked = isAsked || Again() || Again() || (PressBeside() && Again()) || (CloseAll() && Again());
        refuses = false;
        // These commands are known now, so a later control is not credited with them when they
        // arrive some time after its press.
        byItself.UnionWith(first);
        // A control that has gone and could not be brought back is not counted as dead.
        if (isThere && !isAsked)
        {
            dead.Add($"{path}: {string.Join(' ', first)}");
        }

        bool Again()
        {
            isThere |= IsReady(control);
            // One command in common with the first press is enough. Pressing may also just close
            // what is open, hence the several attempts.
            return IsReady(control) && Press(control).Intersect(first).Any();
        }

        bool PressBeside()
        {
            Control? beside = control.Node.Parent?.Children.Select(static brother => brother.TryGet<Control>()).FirstOrDefault(brother => brother != null && brother != control && IsReady(brother));
            // Press never returns null: this tells whether there was a neighbour, and presses it
            // on the way.
            return beside != null && Press(beside) != null;
        }

        bool CloseAll()
        {
            // Unlike the wait above it spares no pane but home, and returns true so that the last
            // attempt follows.
            for (; CanClose(); Wait(0.5))
            {
                CloseLatest();
            }

            return true;
        }
    }

    /// <returns>What it asks for: at once, or else a little later.</returns>
    private string[] Press(Control control)
    {
        // Forms may need input before they send anything. Fields that already hold text are kept.
        foreach (TextField field in Host.Root.FindAll<TextField>().Where(static field => field.AcceptsInput && field.Text.Length == 0))
        {
            field.Text = field.Node.Name switch { "recipient" => "havy", "amount" => "50000", "serial" => "10004783120", "code" => "9132098412345", _ => "matkhau1" };
        }

        int before = asked.Count;
        Host.ClickAt(TestHost.MiddleOf(control.Node));
        string[] atOnce = [.. asked.Skip(before)];
        Host.Advance(Answers);
        // Commands sent during the click are taken as they are. Failing that, only the first new
        // one of the next second counts: with X in byItself, a late X, B, C gives B.
        return atOnce.Length > 0 ? atOnce : [.. asked.Skip(before).Except(byItself).Take(1)];
    }

    private void Wait(double seconds)
    {
        int before = asked.Count;
        Host.Advance(seconds);
        // Nobody presses during a wait, so what is asked meanwhile comes from the client itself.
        byItself.UnionWith(asked.Skip(before));
    }

    private void GoHome()
    {
        // Closes home as well, which CloseLatest would spare, so that the place can be opened
        // afresh.
        for (; Host.Engine.Panes.LatestClosablePane != null; Host.Advance(1))
        {
            Host.PressKey(Key.Escape);
        }

        if (Host.Engine.Scenes.CurrentName != "Lobby")
        {
            Host.Engine.Scenes.Load("Lobby");
            Host.Advance(2);
        }
    }

    /// <summary>
    /// Looks at the latest closable pane only: if that one has to stay, nothing beneath it is
    /// closed either.
    /// </summary>
    private bool CanClose(params Pane[] stay) => Host.Engine.Panes.LatestClosablePane is { } pane && pane.Node != home && !stay.Contains(pane);

    private void CloseLatest(params Pane[] stay)
    {
        if (CanClose(stay))
        {
            Host.PressKey(Key.Escape);
        }
    }
}
