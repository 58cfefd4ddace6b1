using Korval.CardTable;
using Korval.Common;

namespace Korval.Tests.Net;

/// <summary>
/// Presses all controls of each screen and each game. The server refuses each request the first time. The client must then send the
/// request again, either automatically or when the control is pressed again.
/// </summary>
public sealed class RefusedRequestTests : IDisposable
{
    private const double ReplySeconds = 1, MaxRetrySeconds = 5;
    private readonly TestClient client = TestClient.CreateFullClient(options: new() { RandomSeed = 5 });
    private readonly Dictionary<string, int> pressCounts = [];
    private readonly List<Control> controlsWithoutRequest = []; // pressing them sent no request, so they may have opened a panel
    private readonly List<string> sentCommands = [], failures = [];
    private readonly HashSet<string> automaticCommands = []; // sent without a press
    private bool refusesRequests;
    private Node testedNode = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    /// <summary>The ids of all games, and the screens that buttons in the lobby lead to.</summary>
    public static TheoryData<string> Places => [.. PlaceholderGames.AllGames.Select(static game => game.Id), .. Enum.GetNames<Door>().Except(["LuckyWheel", "FirstGuide"])];

    [Theory]
    [MemberData(nameof(Places))]
    public void Every_refused_request_can_be_sent_again(string screenName)
    {
        client.Server.Cashier.Pay(client.LogIn(), 50_000_000);
        Host.Advance(2);
        client.Server.Options.ShouldRefuseCommand = command =>
        {
            sentCommands.Add(command);
            return refusesRequests;
        };
        string[] openingCommands = OpenScreen(screenName, refusesOpening: true);
        int countAfterOpening = sentCommands.Count;
        if (client.Games.Table is TableController table)
        {
            Host.AdvanceUntil(() => table.CurrentState != null, conditionDescription: "the table");
            TestControl(Host.Find("back").Get<Button>(), staysRefused: true);
            if (CanCloseLatestPane())
            {
                TestControl(FindNextControl()!, staysRefused: true); // "Rời bàn" (leave the table)
            }
        }

        AdvanceWithoutPress(MaxRetrySeconds);
        PressAllControls();
        if (client.Games.Find(screenName) is not { Scene: "" } && openingCommands.Except(sentCommands.Skip(countAfterOpening)).Any())
        {
            ReturnToLobby();
            // A page may send its requests again only when it is opened again. A game window has to repeat them automatically.
            OpenScreen(screenName, refusesOpening: false);
        }

        string[] missingCommands = [.. failures, .. openingCommands.Except(sentCommands.Skip(countAfterOpening))];
        Assert.True(missingCommands.Length == 0, $"These requests were refused once and never repeated:\n{string.Join('\n', missingCommands)}");
    }

    [Theory]
    [InlineData("PM.SUBS")]
    [InlineData("MINIGAME.LUCKY_STATUS")]
    public void A_request_refused_after_login_is_repeated_exactly_once(string command)
    {
        client.Server.Options.ShouldRefuseCommand = sentCommand =>
        {
            sentCommands.Add(sentCommand);
            return sentCommand == command && sentCommands.Count(command.Equals) == 1;
        };
        client.LogIn();
        Host.Advance(30);
        Assert.Equal(2, sentCommands.Count(command.Equals));
    }

    /// <returns>The commands that the client sends when the screen opens.</returns>
    private string[] OpenScreen(string screenName, bool refusesOpening)
    {
        if (client.Games.Find(screenName) is CardGameInfo table)
        {
            client.Session.table = new(table);
            Host.Engine.Scenes.Load("TableList");
            Host.AdvanceUntil(() => Host.Root.Find("TableList/quick")?.Get<Button>().AcceptsInput == true, conditionDescription: "the bets");
            Host.Click("TableList/quick");
            Host.AdvanceUntil(() => client.Games.Table != null, conditionDescription: "a table");
        }

        int countBefore = sentCommands.Count;
        refusesRequests = refusesOpening;
        switch (client.Games.Find(screenName))
        {
            case null:
                Host.Engine.Get<ScreenOpener>().Open(Enum.Parse<Door>(screenName));
                break;
            case { Scene: "" }:
                client.Games.OpenWindow(screenName);
                break;
            case { } game and not CardGameInfo:
                Host.Engine.Scenes.Load(game.Scene);
                break;
        }

        Host.Advance(ReplySeconds);
        refusesRequests = false;
        testedNode = Host.Engine.Scenes.CurrentName == "Lobby" ? Host.Engine.Panes.OpenPanes.First().Node : Host.Engine.Scenes.Current!;
        return [.. sentCommands.Skip(countBefore).Distinct()];
    }

    private void PressAllControls()
    {
        const double MaxVisitSeconds = 90, MaxIdleSeconds = 8;
        bool isTable = client.Games.Table != null;
        string scene = Host.Engine.Scenes.CurrentName;
        for (double end = Host.Now + MaxVisitSeconds, idleSeconds = 0; Host.Now < end && (isTable || idleSeconds < MaxIdleSeconds) && Host.Engine.Scenes.CurrentName == scene;)
        {
            if (FindNextControl() is { } control)
            {
                idleSeconds = 0;
                TestControl(control);
            }
            else
            {
                idleSeconds += 0.5;
                CloseLatestPane();
                AdvanceWithoutPress(0.5);
            }
        }
    }

    // Returns the control whose kind has been pressed least often. Controls are of the same kind if their paths differ only in digits.
    private Control? FindNextControl()
    {
        const int MaxPressesOfKind = 3;
        return Host.Root.FindAll<Control>().Where(control => control is not TextField && control.Node.Name is not ("back" or "close" or "logout" or "automatic")
                && (control.Node.IsInSubtreeOf(testedNode) || control.Node.IsInSubtreeOf(Host.Engine.Get<Layers>()[Layer.Panels])) && pressCounts.GetValueOrDefault(GetKind(control)) < MaxPressesOfKind && IsReady(control))
            .MinBy(control => pressCounts.GetValueOrDefault(GetKind(control)));
    }

    private static string GetKind(Control control) => string.Concat(control.Node.Path.Where(static character => !char.IsDigit(character)));

    private bool IsReady(Control control) => control.IsInScene && control.AcceptsInput && Host.Engine.Input.IsReachable(control.Node);

    /// <param name="staysRefused">Whether the repeated request is refused as well. Used if the client would leave the screen when the request
    /// is granted.</param>
    private void TestControl(Control control, bool staysRefused = false)
    {
        string path = control.Node.Path, kind = GetKind(control);
        Pane[] open = [.. Host.Engine.Panes.OpenPanes];
        refusesRequests = true;
        string[] refusedCommands = Press(control);
        refusesRequests = staysRefused;
        int countAfterRefusal = sentCommands.Count;
        pressCounts[kind] = refusedCommands.Length > 0 ? int.MaxValue : pressCounts.GetValueOrDefault(kind) + 1;
        if (refusedCommands.Length == 0)
        {
            controlsWithoutRequest.Add(control);
            return;
        }

        for (double end = Host.Now + MaxRetrySeconds; Host.Now < end && !IsReady(control) && (control.IsActive || CanCloseLatestPane(open)); AdvanceWithoutPress(0.5))
        {
            CloseLatestPane(open);
        }

        bool isRepeated = sentCommands.Skip(countAfterRefusal).Intersect(refusedCommands).Any(); // automatically, without a press
        bool isReachable = control.IsActive;

        // The control may be in a panel that has closed. The test then presses the controls that could open this panel again.
        foreach (Control opener in controlsWithoutRequest.TakeLast(8).Reverse().ToArray())
        {
            if (!isRepeated && !control.IsActive && IsReady(opener))
            {
                Press(opener);
            }
        }

        // The first press might only close an open panel, so the test presses the control twice. Some pages repeat their requests only after
        // the player has visited another page, which a sibling of the control might open. Finally, the test closes all panels.
        isRepeated = isRepeated || PressAgain() || PressAgain() || (PressSibling() && PressAgain()) || (CloseAllPanes() && PressAgain());
        refusesRequests = false;
        automaticCommands.UnionWith(refusedCommands);
        if (isReachable && !isRepeated)
        {
            failures.Add($"{path}: {string.Join(' ', refusedCommands)}");
        }

        bool PressAgain()
        {
            isReachable |= IsReady(control);
            return IsReady(control) && Press(control).Intersect(refusedCommands).Any();
        }

        bool PressSibling()
        {
            Control? sibling = control.Node.Parent?.Children.Select(static other => other.TryGet<Control>()).FirstOrDefault(other => other != null && other != control && IsReady(other));
            return sibling != null && Press(sibling) != null;
        }

        bool CloseAllPanes()
        {
            for (; CanCloseLatestPane(); AdvanceWithoutPress(0.5))
            {
                CloseLatestPane();
            }

            return true;
        }
    }

    /// <returns>The commands that are sent immediately. If there are none, the first command that is sent a little later.</returns>
    private string[] Press(Control control)
    {
        foreach (TextField field in Host.Root.FindAll<TextField>().Where(static field => field.AcceptsInput && field.Text.Length == 0))
        {
            field.Text = field.Node.Name switch { "recipient" => "havy", "amount" => "50000", "serial" => "10004783120", "code" => "9132098412345", _ => "matkhau1" };
        }

        int countBefore = sentCommands.Count;
        Host.ClickAt(TestHost.GetCentre(control.Node));
        string[] immediateCommands = [.. sentCommands.Skip(countBefore)];
        Host.Advance(ReplySeconds);
        return immediateCommands.Length > 0 ? immediateCommands : [.. sentCommands.Skip(countBefore).Except(automaticCommands).Take(1)];
    }

    private void AdvanceWithoutPress(double seconds)
    {
        int countBefore = sentCommands.Count;
        Host.Advance(seconds);
        automaticCommands.UnionWith(sentCommands.Skip(countBefore));
    }

    private void ReturnToLobby()
    {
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

    private bool CanCloseLatestPane(params Pane[] panesToKeep) => Host.Engine.Panes.LatestClosablePane is { } pane && pane.Node != testedNode && !panesToKeep.Contains(pane);

    private void CloseLatestPane(params Pane[] panesToKeep)
    {
        if (CanCloseLatestPane(panesToKeep))
        {
            Host.PressKey(Key.Escape);
        }
    }
}
