using System.Numerics;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.MiniGames;
using Korval.Net;

namespace Korval.Monkey;

/// <summary>
/// Finds errors while a player has several panes open, such as windows and panels. Records which panes the player has touched. Reports
/// input that reaches the wrong pane, hidden games that bet Gold, wins that are shown too early, and panes that outlive their screen.
/// </summary>
internal sealed class InteractionChecker
{
    /// <summary>If a pane opens within this time after an input, the player has opened it.</summary>
    private const double MaxOpenDelaySeconds = 0.1;

    /// <summary>A page opens after the current screen has slid out, so it can appear up to this long after the click.</summary>
    private const double ScreenChangeSeconds = 0.5;

    /// <summary>A hidden game can still send a bet for this long after an input or after another pane has covered it.</summary>
    private const double MaxBetDelaySeconds = 1.5;

    /// <summary>When the screen changes, the panes of the previous screen must close within this time.</summary>
    private const double MaxCloseDelaySeconds = 1;

    /// <summary>For each command that bets Gold in a game window: the key of the game.</summary>
    private static readonly Dictionary<string, string> gameKeyByBetCommand = new()
    {
        ["BAUCUA.BET"] = "baucua",
        ["KEOHOLO.START"] = "hoaqua",
        ["CAOTHAP.START"] = "caothap",
        ["EGGY.START"] = "daptrung",
        ["PIGS.START"] = "autochess",
        ["TAIXIU.BET"] = "taixiu",
        ["MINIPOKER.START"] = "minipoker",
        ["GUMMY.START"] = "war",
        ["MINIGAME.LUCKY_START"] = "vongquay",
    };

    private static readonly string[] betCommandsOfFullScreenGames = ["69C.START", "EGYPT.START", "RIDERIR.START", "SLOT_MACHINE.START", "BET", "RAISE", "CALL", "SIDE_BET"];

    private static readonly string[] messagePaneNames = ["message", "version", "disconnected", "phone message"], questionPaneNames = ["confirm dialog", "small confirm", "player card"];

    /// <summary>The bonus games of the large slots. The player has to finish them, so Escape does not close them.</summary>
    private static readonly string[] bonusGameNames = ["xbox", "redblack"];

    private readonly TestClient client;
    private readonly List<Pane> openPanes = [];
    private readonly List<Pane?> touchedPanes = [];
    private readonly HashSet<Pane?> panesWithUnclearOrigin = [];
    private readonly List<Component> inputReceivers = [];
    private double lastUnrequestedEventTime = double.NegativeInfinity, lastInputTime, lastOpenTime;
    private bool isTyping;
    private long revealedBalance;
    private HashSet<Component> labelsAlreadyShowingBalance = [];
    private (string Scene, double PaneCloseDeadline, Pane[] Panes) previousScreen = ("", 0, []);

    public InteractionChecker(TestClient client)
    {
        this.client = client;
        client.WrapConnection = connection => new ObservedConnection(connection, OnRequestSent, OnFrameReceived);
        client.Host.FrameStarting += _ => TrackOpenPanes();
        Host.Input.InputReceived = component =>
        {
            inputReceivers.Add(component);
            lastInputTime = Host.Now;
        };
        Host.Scenes.Leaving.Listen(OnSceneLeaving);
    }

    private Host Host => client.Host.Engine;

    /// <summary>The first error, or null.</summary>
    public string? Error { get; private set; }

    private void ReportError(string text) => Error ??= text;

    /// <summary>Forgets all panes. Called after the client has been reset.</summary>
    public void Reset()
    {
        openPanes.Clear();
        touchedPanes.Clear();
        panesWithUnclearOrigin.Clear();
        inputReceivers.Clear();
    }

    // ---- open panes

    private void TrackOpenPanes()
    {
        CheckPanesOfPreviousScreen();
        CheckForEarlyWins();
        openPanes.RemoveAll(static pane => !pane.IsInScene || !pane.IsOpen);
        foreach (Pane pane in Host.Panes.OpenPanes.Except(openPanes).ToArray())
        {
            openPanes.Add(pane);
            lastOpenTime = Host.Now;
            bool isOpenedByInput = Host.Now - lastInputTime < MaxOpenDelaySeconds, isUnrequested = isTyping || Host.Now - lastUnrequestedEventTime < MaxOpenDelaySeconds;
            if (isOpenedByInput == isUnrequested || (isUnrequested && Host.Now - lastInputTime < ScreenChangeSeconds))
            {
                panesWithUnclearOrigin.Add(pane);
            }
            else if (isOpenedByInput)
            {
                touchedPanes.Add(pane);
            }
        }
    }

    /// <summary>Must be called before the test opens a pane for the player without a click.</summary>
    public void RecordPaneOpeningByPlayer()
    {
        ResetInputRecord();
        lastInputTime = Host.Now;
    }

    /// <summary>Must be called before the test triggers an event that the player has not requested.</summary>
    public void RecordUnrequestedEvent() => lastUnrequestedEventTime = Host.Now;

    // ---- clicks

    public void Press(Vector2 point)
    {
        TrackOpenPanes(); // the panes opened by the previous click must be recorded before the pane of this click
        ResetInputRecord();
        Node? target = Host.Input.FindNodeAt(point);
        if (target != null && (PaneManager.GetPane(target) != null || target.IsInSubtreeOf(Host.Scenes.Current!)))
        {
            int index = touchedPanes.Count;
            Pane? pane = PaneManager.GetPane(target);
            do
            {
                touchedPanes.Insert(index, pane);
                pane = PaneManager.GetPane(pane?.Node.Parent); // a pane that contains the clicked pane counts as touched, too
            }
            while (pane != null);
        }

        Host.Input.Move(point);
        Host.Input.Press(point);
        client.Host.RunFrame();
    }

    public void Release(Vector2 point)
    {
        Host.Input.Release(point);
        client.Host.RunFrame();
        Pane[] receivingPanes = [.. inputReceivers.Select(static part => PaneManager.GetPane(part.Node)).OfType<Pane>().Distinct()];
        if (receivingPanes.Length > 1)
        {
            ReportError($"Several panes received the same click: {string.Join(", ", receivingPanes.Select(static pane => pane.Node.Path))}.");
        }
    }

    private void ResetInputRecord()
    {
        inputReceivers.Clear();
        isTyping = false;
    }

    // ---- keys

    public void TypeText(string text)
    {
        Pane? expectedPane = GetLastTouchedPane();
        ResetInputRecord();
        Host.Input.TypeText(text);
        client.Host.RunFrame();
        isTyping = inputReceivers.Count > 0;
        CheckKeyReceivers("a character", expectedPane);
    }

    public void PressEnter()
    {
        Pane? expectedPane = GetLastTouchedPane();
        ResetInputRecord();
        TextField[] startedFields = [.. Host.Root.FindAll<TextField>().Where(static field => field is { GetsFocusWhenWindowPressed: true, Text.Length: > 0 })];
        client.Host.PressKey(Key.Enter);
        if (Array.Find(startedFields, inputReceivers.Contains) is { } field)
        {
            touchedPanes.Add(expectedPane = PaneManager.GetPane(field.Node)); // if the player has begun to type a text, Enter sends this text first
        }

        CheckKeyReceivers("Enter", expectedPane);
    }

    private Pane? GetLastTouchedPane()
    {
        TrackOpenPanes();
        return touchedPanes.FindLast(static pane => pane == null || IsOpen(pane));
    }

    private void CheckKeyReceivers(string key, Pane? expectedPane)
    {
        if (inputReceivers.Find(part => !BelongsTo(part.Node, expectedPane) && PaneManager.GetPane(part.Node) is not { HasEnterKeyPriority: true } && !panesWithUnclearOrigin.Contains(PaneManager.GetPane(part.Node))) is { } wrongReceiver)
        {
            ReportError($"'{wrongReceiver.Node.Path}' received {key}, but the player last touched {(expectedPane == null ? "the screen" : $"'{expectedPane.Node.Path}'")}.");
        }
    }

    // Whether the node is inside the pane. If the pane is null, the node must be outside all panes.
    private static bool BelongsTo(Node node, Pane? pane) => !node.IsInScene || (pane == null ? PaneManager.GetPane(node) == null : node.IsInSubtreeOf(pane.Node));

    public void PressEscape()
    {
        ResetInputRecord();
        (Pane Pane, string NodePath)[] panesBefore = [.. Host.Panes.OpenPanes.Where(CanClickIn).Select(static pane => (pane, pane.Node.Path))];
        client.Host.PressKey(Key.Escape);
        if (panesBefore is not [.., var latestPane])
        {
            return;
        }

        if (inputReceivers.Exists(static part => PaneManager.GetPane(part.Node) == null))
        {
            ReportError($"The screen received Escape while '{latestPane.NodePath}' was open.");
        }
        else if (Array.Find(panesBefore, pane => !IsOpen(pane.Pane) && !pane.NodePath.StartsWith(latestPane.NodePath, StringComparison.Ordinal)) is { Pane: not null } closedPane)
        {
            ReportError($"Escape closed '{closedPane.NodePath}', but '{latestPane.NodePath}' had opened last.");
        }
        else if (inputReceivers.Count == 0 && IsOpen(latestPane.Pane) && !IsMessagePane(latestPane.Pane.Node) && !IsBelowNodeNamed(latestPane.Pane.Node, bonusGameNames))
        {
            ReportError($"Escape had no effect in '{latestPane.NodePath}'.");
        }
    }

    private bool CanClickIn(Pane pane) => pane.Node.FindAll<IHitTarget>().Any(target => Host.Input.IsReachable(((Component)target).Node));

    private static bool IsOpen(Pane? pane) => pane is { IsInScene: true, IsOpen: true };

    // ---- panes of the previous screen

    private void OnSceneLeaving(string scene)
    {
        bool isLeavingTable = Host.Get<GameRegistry>().Table != null;
        previousScreen = (scene, Host.Now + MaxCloseDelaySeconds, [.. Host.Panes.OpenPanes.Where(pane => !StaysOpenOnScreenChange(pane.Node, isLeavingTable))]);
    }

    // Mini games, the chat and messages stay open on every change of the screen. When the player leaves a table, only questions must close.
    private static bool StaysOpenOnScreenChange(Node node, bool isLeavingTable) =>
        node.FindUpwards<GameWindow>() != null || IsBelowNodeNamed(node, "chat") || IsMessagePane(node) || isLeavingTable && !IsBelowNodeNamed(node, questionPaneNames);

    private static bool IsMessagePane(Node node) => IsBelowNodeNamed(node, messagePaneNames);
    private static bool IsBelowNodeNamed(Node node, params string[] names) => node.Path.Split('/').Intersect(names).Any();

    // Stops checking a pane as soon as it has closed, because the player can open it again on the next screen.
    private void CheckPanesOfPreviousScreen()
    {
        previousScreen.Panes = [.. previousScreen.Panes.Where(IsOpen)];
        if (previousScreen.Panes is [var pane, ..] && Host.Now >= previousScreen.PaneCloseDeadline)
        {
            ReportError($"'{pane.Node.Path}' is still open after the player has left the screen '{previousScreen.Scene}'.");
        }
    }

    // ---- Gold

    // While a game has not shown a win yet, no label must show the new balance. Three cases are not errors: the new balance is no higher
    // than the last balance that the player could see, the Gold has arrived just now, or the label has shown the same amount before.
    private void CheckForEarlyWins()
    {
        long gold = client.Session.chipBalance;
        labelsAlreadyShowingBalance.IntersectWith(GoldLabelFinder.FindAll(gold, Host.Root));
        if (Host.TryGet<MoneyManager>() is not { } money || money.GetGoldNotShownYet(Host.Now) == 0)
        {
            revealedBalance = gold;
        }
        else if (gold > revealedBalance && money.GetGoldNotShownYet(Host.Now - MoneyManager.MaxResultDelaySeconds) != 0 && GoldLabelFinder.FindAll(gold, Host.Root).FirstOrDefault(label => !labelsAlreadyShowingBalance.Contains(label)) is { } visibleLabel)
        {
            ReportError($"'{visibleLabel.Node.Path}' already shows {gold} Gold, but a game has not shown this win yet.");
        }
    }

    // Called just before the client reads a new balance. Records the labels that already show the same amount by coincidence.
    private void OnFrameReceived(byte[] frame)
    {
        IncomingMessage message = new(frame);
        if (CommandTable.Standard.GetName(message.CommandNumber) == "BALANCE_CHANGED" && message.ReadByte() < 0)
        {
            long gold = message.ReadLong();
            Host.Post(() => labelsAlreadyShowingBalance = gold == client.Session.chipBalance ? labelsAlreadyShowingBalance : [.. GoldLabelFinder.FindAll(gold, Host.Root)]);
        }
    }

    private void OnRequestSent(byte[] frame)
    {
        string command = CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber);
        if (FindGameForCommand(command) is { } game && Host.Now - Math.Max(lastInputTime, Math.Max(lastUnrequestedEventTime, lastOpenTime)) > MaxBetDelaySeconds && !IsVisibleEnough(game))
        {
            ReportError($"The client sent the bet '{command}' while '{game.Path}' was hidden.");
        }
    }

    private Node? FindGameForCommand(string command) =>
        betCommandsOfFullScreenGames.Contains(command) ? Host.Scenes.Current
        : gameKeyByBetCommand.TryGetValue(command, out string? key) ? Host.Root.FindAll<GameWindow>().First(window => window.Game.Key == key).Window
        : null;

    // Whether at least a fifth of the game is visible.
    private bool IsVisibleEnough(Node game)
    {
        const int PointsPerSide = 5;
        int visiblePoints = 0;
        for (int i = 0; i < PointsPerSide * PointsPerSide && !Host.IsWindowMinimised; i++)
        {
            Vector2 point = game.ToCanvasPoint(game.Size * new Vector2(i % PointsPerSide + 0.5f, i / PointsPerSide + 0.5f) / PointsPerSide);
            visiblePoints += Host.Input.FindNodeAt(point) is { } hit && hit.IsInSubtreeOf(game) && PaneManager.GetPane(hit) == PaneManager.GetPane(game) ? 1 : 0;
        }

        return visiblePoints >= PointsPerSide;
    }

    private sealed class ObservedConnection(IConnection inner, Action<byte[]> onSent, Action<byte[]> onReceived) : ConnectionWrapper(inner)
    {
        protected override void OnFrameReceived(byte[] frame)
        {
            onReceived(frame);
            DeliverToClient(frame);
        }

        public override void Send(byte[] frame)
        {
            onSent(frame);
            base.Send(frame);
        }
    }
}
