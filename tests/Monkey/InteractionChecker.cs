using System.Numerics;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.MiniGames;
using Korval.Net;

namespace Korval.Monkey;

/// <summary>
/// Watches a player who has several panes open, and records which panes the player has touched. Reports an error if input reaches the
/// wrong pane, if a game bets Gold while it is hidden, if a win is shown too early, or if a pane stays open after its screen has closed.
/// </summary>
internal sealed class InteractionChecker
{
    /// <summary>A pane that opens within this time after an input counts as opened by that input.</summary>
    private const double MaxOpenDelaySeconds = 0.1;

    /// <summary>Before a page opens, the screen slides out. A page can therefore appear up to this time after the input that opened it.</summary>
    private const double ScreenChangeSeconds = 0.5;

    /// <summary>A hidden game can still bet within this time after an input or after a pane has covered it: the turn began while the game was visible.</summary>
    private const double MaxBetDelaySeconds = 1.5;

    /// <summary>After a change of the screen, the panes of the previous screen must close within this time.</summary>
    private const double MaxCloseDelaySeconds = 1;

    /// <summary>For each command that bets Gold in a game window, the key of the game.</summary>
    private static readonly Dictionary<string, string> windowGameByCommand = new()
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

    private static readonly string[] screenBetCommands = ["69C.START", "EGYPT.START", "RIDERIR.START", "SLOT_MACHINE.START", "BET", "RAISE", "CALL", "SIDE_BET"];

    private static readonly string[] messagePanes = ["message", "version", "disconnected", "phone message"], questionPanes = ["confirm dialog", "small confirm", "player card"];

    private readonly TestClient client;
    private readonly List<Pane> openPanes = [];
    private readonly List<Pane?> touchedPanes = [];
    private readonly HashSet<Pane?> panesWithUnclearOrigin = [];
    private readonly List<Component> inputReceivers = [];
    private double lastEventTime = double.NegativeInfinity, lastInputTime, lastOpenTime;
    private bool isTyping;
    private long knownGold;
    private HashSet<Component> coincidentalLabels = [];
    private (string Scene, double EndTime, Pane[] Panes) leftScreen = ("", 0, []);

    public InteractionChecker(TestClient client)
    {
        this.client = client;
        client.Road = connection => new ObservedConnection(connection, OnRequestSent, OnFrameReceived);
        client.Host.FrameBegins += _ => TrackOpenPanes();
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

    /// <summary>Forgets all panes. Called when the client has been reset.</summary>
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
        CheckPanesOfLeftScreen();
        CheckHiddenWinnings();
        openPanes.RemoveAll(static pane => !pane.IsLive || !pane.IsOpen);
        foreach (Pane pane in Host.Panes.OpenPanes.Except(openPanes).ToArray())
        {
            openPanes.Add(pane);
            lastOpenTime = Host.Now;
            bool isOpenedByInput = Host.Now - lastInputTime < MaxOpenDelaySeconds, isUnrequested = isTyping || Host.Now - lastEventTime < MaxOpenDelaySeconds;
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

    /// <summary>Called before the test opens a pane for the player without a click.</summary>
    public void RecordPlayerOpening()
    {
        StartInput();
        lastInputTime = Host.Now;
    }

    /// <summary>Called before an event that the player has not requested.</summary>
    public void RecordUnrequestedEvent() => lastEventTime = Host.Now;

    // ---- clicks

    public void Press(Vector2 point)
    {
        TrackOpenPanes(); // records the panes that the previous click has opened, so that this click counts as the later one
        StartInput();
        Node? target = Host.Input.NodeAt(point);
        if (target != null && (PaneManager.GetPane(target) != null || target.IsIn(Host.Scenes.Current!)))
        {
            int index = touchedPanes.Count;
            Pane? pane = PaneManager.GetPane(target);
            do
            {
                touchedPanes.Insert(index, pane);
                pane = PaneManager.GetPane(pane?.Node.Parent); // the pane that contains this one counts as touched, too
            }
            while (pane != null);
        }

        Host.Input.Move(point);
        Host.Input.Press(point);
        client.Host.Frame();
    }

    public void Release(Vector2 point)
    {
        Host.Input.Release(point);
        client.Host.Frame();
        Pane[] receivingPanes = [.. inputReceivers.Select(static part => PaneManager.GetPane(part.Node)).OfType<Pane>().Distinct()];
        if (receivingPanes.Length > 1)
        {
            ReportError($"One press is taken by {string.Join(" and ", receivingPanes.Select(static pane => pane.Node.Path))}.");
        }
    }

    private void StartInput()
    {
        inputReceivers.Clear();
        isTyping = false;
    }

    // ---- keys

    public void Type(string text)
    {
        Pane? expectedPane = GetLastTouchedPane();
        StartInput();
        Host.Input.Type(text);
        client.Host.Frame();
        isTyping = inputReceivers.Count > 0;
        CheckKeyReceivers("A letter", expectedPane);
    }

    public void PressEnter()
    {
        Pane? expectedPane = GetLastTouchedPane();
        StartInput();
        TextField[] startedFields = [.. Host.Root.FindAll<TextField>().Where(static field => field is { CapturesTyping: true, Text.Length: > 0 })];
        client.Host.PressKey(Key.Enter);
        if (Array.Find(startedFields, inputReceivers.Contains) is { } field)
        {
            touchedPanes.Add(expectedPane = PaneManager.GetPane(field.Node)); // Enter first sends the text that the player has begun to type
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
        if (inputReceivers.Find(part => !BelongsTo(part.Node, expectedPane) && PaneManager.GetPane(part.Node) is not { HasEnterPriority: true } && !panesWithUnclearOrigin.Contains(PaneManager.GetPane(part.Node))) is { } wrongReceiver)
        {
            ReportError($"{key} reaches '{wrongReceiver.Node.Path}', but '{expectedPane?.Node.Path ?? "the screen"}' was touched last.");
        }
    }

    // Whether the node is part of the window, for example in its keypad. A null window stands for the screen itself.
    private static bool BelongsTo(Node node, Pane? window) => !node.IsLive || (window == null ? PaneManager.GetPane(node) == null : node.IsIn(window.Node));

    public void PressEscape()
    {
        StartInput();
        (Pane Pane, string NodePath)[] panesBefore = [.. Host.Panes.OpenPanes.Where(CanReach).Select(static pane => (pane, pane.Node.Path))];
        client.Host.PressKey(Key.Escape);
        if (panesBefore is not [.., var latest])
        {
            return;
        }

        if (inputReceivers.Exists(static part => PaneManager.GetPane(part.Node) == null))
        {
            ReportError($"Escape reaches the screen while '{latest.NodePath}' is open.");
        }
        else if (Array.Find(panesBefore, other => !IsOpen(other.Pane) && !other.NodePath.StartsWith(latest.NodePath, StringComparison.Ordinal)) is { Pane: not null } closed)
        {
            ReportError($"Escape has closed '{closed.NodePath}', but '{latest.NodePath}' opened last.");
        }
        else if (inputReceivers.Count == 0 && IsOpen(latest.Pane) && !IsMessagePane(latest.Pane.Node))
        {
            ReportError($"Escape does nothing in '{latest.NodePath}'.");
        }
    }

    private bool CanReach(Pane pane) => pane.Node.FindAll<IHitTarget>().Any(target => Host.Input.CanReach(((Component)target).Node));

    private static bool IsOpen(Pane? pane) => pane is { IsLive: true, IsOpen: true };

    // ---- panes of the previous screen

    private void OnSceneLeaving(string scene)
    {
        bool isLeavingTable = Host.Get<GameRegistry>().Table != null;
        leftScreen = (scene, Host.Now + MaxCloseDelaySeconds, [.. Host.Panes.OpenPanes.Where(pane => !OutlivesScreen(pane.Node, isLeavingTable))]);
    }

    // Mini games, the chat and messages stay open when the screen changes. When the player leaves a table, all panes except questions can stay.
    private static bool OutlivesScreen(Node node, bool isLeavingTable) =>
        node.FindUpwards<GameWindow>() != null || IsBelowNodeNamed(node, "chat") || IsMessagePane(node) || isLeavingTable && !IsBelowNodeNamed(node, questionPanes);

    private static bool IsMessagePane(Node node) => IsBelowNodeNamed(node, messagePanes);
    private static bool IsBelowNodeNamed(Node node, params string[] names) => node.Path.Split('/').Intersect(names).Any();

    // A pane that has closed once is no longer checked, because it can be opened again.
    private void CheckPanesOfLeftScreen()
    {
        leftScreen.Panes = [.. leftScreen.Panes.Where(IsOpen)];
        if (leftScreen.Panes is [var pane, ..] && Host.Now >= leftScreen.EndTime)
        {
            ReportError($"'{pane.Node.Path}' has outlived '{leftScreen.Scene}'.");
        }
    }

    // ---- Gold

    // While a game delays a win, no label may show the new balance. A balance that is no higher than before the bet reveals nothing.
    // Gold that no game delays appears by itself after a short time. Labels that happened to show the same amount before do not count.
    private void CheckHiddenWinnings()
    {
        long gold = client.Session.chipBalance;
        coincidentalLabels.IntersectWith(Gossip.FindAll(gold, Host.Root));
        if (Host.TryGet<MoneyManager>() is not { } money || money.GetPendingGold(Host.Now) == 0)
        {
            knownGold = gold;
        }
        else if (gold > knownGold && money.GetPendingGold(Host.Now - MoneyManager.ResultDelaySeconds) != 0 && Gossip.FindAll(gold, Host.Root).FirstOrDefault(label => !coincidentalLabels.Contains(label)) is { } visibleLabel)
        {
            ReportError($"'{visibleLabel.Node.Path}' tells of {gold} Gold, but a game has yet to show what it has brought.");
        }
    }

    // Just before the client reads a new balance, records the labels that happen to show the same amount already.
    private void OnFrameReceived(byte[] frame)
    {
        IncomingMessage message = new(frame);
        if (CommandTable.Standard.GetName(message.CommandNumber) == "BALANCE_CHANGED" && message.ReadByte() < 0)
        {
            long gold = message.ReadLong();
            Host.Post(() => coincidentalLabels = gold == client.Session.chipBalance ? coincidentalLabels : [.. Gossip.FindAll(gold, Host.Root)]);
        }
    }

    private void OnRequestSent(byte[] frame)
    {
        string command = CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber);
        if (FindGameForCommand(command) is { } game && Host.Now - Math.Max(lastInputTime, Math.Max(lastEventTime, lastOpenTime)) > MaxBetDelaySeconds && !IsVisibleEnough(game))
        {
            ReportError($"'{command}' stakes Gold, but '{game.Path}' is not seen.");
        }
    }

    private Node? FindGameForCommand(string command) =>
        screenBetCommands.Contains(command) ? Host.Scenes.Current
        : windowGameByCommand.TryGetValue(command, out string? key) ? Host.Root.FindAll<GameWindow>().First(window => window.Game.Key == key).Window
        : null;

    // At least a fifth of the game must be visible.
    private bool IsVisibleEnough(Node game)
    {
        const int PointsPerSide = 5;
        int visiblePoints = 0;
        for (int i = 0; i < PointsPerSide * PointsPerSide && !Host.Panes.IsWindowMinimised; i++)
        {
            Vector2 point = game.ToCanvasPoint(game.Size * new Vector2(i % PointsPerSide + 0.5f, i / PointsPerSide + 0.5f) / PointsPerSide);
            visiblePoints += Host.Input.NodeAt(point) is { } hit && hit.IsIn(game) && PaneManager.GetPane(hit) == PaneManager.GetPane(game) ? 1 : 0;
        }

        return visiblePoints >= PointsPerSide;
    }

    private sealed class ObservedConnection(IConnection inner, Action<byte[]> onSent, Action<byte[]> onReceived) : TappedLink(inner)
    {
        protected override void Arrive(byte[] frame)
        {
            onReceived(frame);
            Deliver(frame);
        }

        public override void Send(byte[] frame)
        {
            onSent(frame);
            base.Send(frame);
        }
    }
}
