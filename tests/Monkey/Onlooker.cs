using System.Numerics;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.MiniGames;
using Korval.Net;

namespace Korval.Monkey;

/// <summary>
/// Looks over the shoulder of a player who has several things open, with a record of its own of what he has touched. It
/// complains when a key, a press or Gold goes anywhere else, and when something stays that should have gone.
/// </summary>
internal sealed class Onlooker
{
    /// <summary>What opens so soon after a press has been opened by it.</summary>
    private const double AtOnce = 0.1;

    /// <summary>Before a page the screen makes way: until then it may be his, whatever has come meanwhile.</summary>
    private const double MakesWay = 0.5;

    /// <summary>A turn that asks so soon after a press, or after something has come over it, has begun before his eyes.</summary>
    private const double Prompt = 1.5;

    /// <summary>Whatever closes with its screen has gone by then.</summary>
    private const double Goes = 1;

    /// <summary>The games in windows by the commands that stake Gold there.</summary>
    private static readonly Dictionary<string, string> windows = new()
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

    private static readonly string[] screens = ["69C.START", "EGYPT.START", "RIDERIR.START", "SLOT_MACHINE.START", "BET", "RAISE", "CALL", "SIDE_BET"];

    private static readonly string[] words = ["message", "version", "disconnected", "phone message"], questions = ["confirm dialog", "small confirm", "player card"];

    private readonly TestClient client;
    private readonly List<Pane> open = [];
    private readonly List<Pane?> touched = [];
    private readonly HashSet<Pane?> doubtful = [];
    private readonly List<Component> taken = [];
    private double arrived = double.NegativeInfinity, lastTaken, opened;
    private bool typing;
    private long known;
    private HashSet<Component> byChance = [];
    private (string Scene, double When, Pane[] Pages) left = ("", 0, []);

    public Onlooker(TestClient client)
    {
        this.client = client;
        client.Road = link => new Ear(link, Hear, Learn);
        client.Host.FrameBegins += _ => Look();
        Host.Input.InputReceived = component =>
        {
            taken.Add(component);
            lastTaken = Host.Now;
        };
        Host.Scenes.Leaving.Listen(Leave);
    }

    private Host Host => client.Host.Engine;

    /// <summary>What is wrong, if anything.</summary>
    public string? Complaint { get; private set; }

    private void Complain(string what) => Complaint ??= what;

    /// <summary>A new player, or a fresh client.</summary>
    public void Forget()
    {
        open.Clear();
        touched.Clear();
        doubtful.Clear();
        taken.Clear();
    }

    // ---- what opens

    private void Look()
    {
        CheckLeft();
        CheckGossip();
        open.RemoveAll(static pane => !pane.IsLive || !pane.IsOpen);
        foreach (Pane pane in Host.Panes.OpenPanes.Except(open).ToArray())
        {
            open.Add(pane);
            opened = Host.Now;
            bool isAsked = Host.Now - lastTaken < AtOnce, comes = typing || Host.Now - arrived < AtOnce;
            if (isAsked == comes || (comes && Host.Now - lastTaken < MakesWay))
            {
                doubtful.Add(pane);
            }
            else if (isAsked)
            {
                touched.Add(pane);
            }
        }
    }

    /// <summary>He opens something by a way of its own.</summary>
    public void Opens()
    {
        Begin();
        lastTaken = Host.Now;
    }

    /// <summary>Something comes that the player has not asked for.</summary>
    public void Arrives() => arrived = Host.Now;

    // ---- presses

    public void Press(Vector2 at)
    {
        Look(); // what the last press has opened was touched before this one
        Begin();
        Node? under = Host.Input.NodeAt(at);
        if (under != null && (PaneManager.GetPane(under) != null || under.IsIn(Host.Scenes.Current!)))
        {
            int place = touched.Count;
            Pane? pane = PaneManager.GetPane(under);
            do
            {
                touched.Insert(place, pane);
                pane = PaneManager.GetPane(pane?.Node.Parent); // what it lies in, too
            }
            while (pane != null);
        }

        Host.Input.Move(at);
        Host.Input.Press(at);
        client.Host.Frame();
    }

    public void Release(Vector2 at)
    {
        Host.Input.Release(at);
        client.Host.Frame();
        Pane[] takers = [.. taken.Select(static part => PaneManager.GetPane(part.Node)).OfType<Pane>().Distinct()];
        if (takers.Length > 1)
        {
            Complain($"One press is taken by {string.Join(" and ", takers.Select(static pane => pane.Node.Path))}.");
        }
    }

    private void Begin()
    {
        taken.Clear();
        typing = false;
    }

    // ---- keys

    public void Type(string text)
    {
        Pane? last = TouchedLast();
        Begin();
        Host.Input.Type(text);
        client.Host.Frame();
        typing = taken.Count > 0;
        CheckKeys("A letter", last);
    }

    public void PressEnter()
    {
        Pane? last = TouchedLast();
        Begin();
        TextField[] begun = [.. Host.Root.FindAll<TextField>().Where(static field => field is { CapturesTyping: true, Text.Length: > 0 })];
        client.Host.PressKey(Key.Enter);
        if (Array.Find(begun, taken.Contains) is { } line)
        {
            touched.Add(last = PaneManager.GetPane(line.Node)); // what he has begun to say goes out first
        }

        CheckKeys("Enter", last);
    }

    private Pane? TouchedLast()
    {
        Look();
        return touched.FindLast(static pane => pane == null || IsOpen(pane));
    }

    private void CheckKeys(string key, Pane? last)
    {
        if (taken.Find(part => !Belongs(part.Node, last) && PaneManager.GetPane(part.Node) is not { HasEnterPriority: true } && !doubtful.Contains(PaneManager.GetPane(part.Node))) is { } other)
        {
            Complain($"{key} reaches '{other.Node.Path}', but '{last?.Node.Path ?? "the screen"}' was touched last.");
        }
    }

    // An open keypad keeps the keys of its window.
    private static bool Belongs(Node node, Pane? window) => !node.IsLive || (window == null ? PaneManager.GetPane(node) == null : node.IsIn(window.Node));

    public void PressEscape()
    {
        Begin();
        (Pane Pane, string Path)[] before = [.. Host.Panes.OpenPanes.Where(IsInReach).Select(static pane => (pane, pane.Node.Path))];
        client.Host.PressKey(Key.Escape);
        if (before is not [.., var latest])
        {
            return;
        }

        if (taken.Exists(static part => PaneManager.GetPane(part.Node) == null))
        {
            Complain($"Escape reaches the screen while '{latest.Path}' is open.");
        }
        else if (Array.Find(before, other => !IsOpen(other.Pane) && !other.Path.StartsWith(latest.Path, StringComparison.Ordinal)) is { Pane: not null } closed)
        {
            Complain($"Escape has closed '{closed.Path}', but '{latest.Path}' opened last.");
        }
        else if (taken.Count == 0 && IsOpen(latest.Pane) && !IsWord(latest.Pane.Node))
        {
            Complain($"Escape does nothing in '{latest.Path}'.");
        }
    }

    private bool IsInReach(Pane pane) => pane.Node.FindAll<IHitTarget>().Any(target => Host.Input.CanReach(((Component)target).Node));

    private static bool IsOpen(Pane? pane) => pane is { IsLive: true, IsOpen: true };

    // ---- what ends with its screen

    private void Leave(string scene)
    {
        bool isSentBack = Host.Get<GameRegistry>().Table != null;
        left = (scene, Host.Now + Goes, [.. Host.Panes.OpenPanes.Where(pane => !Outlives(pane.Node, isSentBack))]);
    }

    // Small games, the chat, and what has to be read; who comes back from a table finds the page that he had open.
    private static bool Outlives(Node node, bool isSentBack) =>
        node.FindUpwards<GameWindow>() != null || IsIn(node, "chat") || IsWord(node) || isSentBack && !IsIn(node, questions);

    private static bool IsWord(Node node) => IsIn(node, words);
    private static bool IsIn(Node node, params string[] names) => node.Path.Split('/').Intersect(names).Any();

    // One that closes can be opened again.
    private void CheckLeft()
    {
        left.Pages = [.. left.Pages.Where(IsOpen)];
        if (left.Pages is [var page, ..] && Host.Now >= left.When)
        {
            Complain($"'{page.Node.Path}' has outlived '{left.Scene}'.");
        }
    }

    // ---- Gold

    // A sum with the win in it tells that there is one, unless it is no more than he had before he staked.
    // What no game holds back has shown by itself soon after it came. What named that sum before it came tells nothing, until it
    // has changed once.
    private void CheckGossip()
    {
        long gold = client.Session.chipBalance;
        byChance.IntersectWith(Gossip.All(gold, Host.Root));
        if (Host.TryGet<MoneyManager>() is not { } money || money.GetPendingGold(Host.Now) == 0)
        {
            known = gold;
        }
        else if (gold > known && money.GetPendingGold(Host.Now - MoneyManager.ResultDelaySeconds) != 0 && Gossip.All(gold, Host.Root).FirstOrDefault(place => !byChance.Contains(place)) is { } place)
        {
            Complain($"'{place.Node.Path}' tells of {gold} Gold, but a game has yet to show what it has brought.");
        }
    }

    // Looks around just before the client reads it.
    private void Learn(byte[] frame)
    {
        IncomingMessage message = new(frame);
        if (CommandTable.Standard.GetName(message.CommandNumber) == "BALANCE_CHANGED" && message.ReadByte() < 0)
        {
            long gold = message.ReadLong();
            Host.Post(() => byChance = gold == client.Session.chipBalance ? byChance : [.. Gossip.All(gold, Host.Root)]);
        }
    }

    private void Hear(byte[] frame)
    {
        string command = CommandTable.Standard.GetName(new IncomingMessage(frame).CommandNumber);
        if (GameOf(command) is { } game && Host.Now - Math.Max(lastTaken, Math.Max(arrived, opened)) > Prompt && !IsSeen(game))
        {
            Complain($"'{command}' stakes Gold, but '{game.Path}' is not seen.");
        }
    }

    private Node? GameOf(string command) =>
        screens.Contains(command) ? Host.Scenes.Current
        : windows.TryGetValue(command, out string? key) ? Host.Root.FindAll<GameWindow>().First(window => window.Game.Key == key).Window
        : null;

    // At least a fifth of it lies before him.
    private bool IsSeen(Node game)
    {
        const int Across = 5;
        int seen = 0;
        for (int i = 0; i < Across * Across && !Host.Panes.IsWindowMinimised; i++)
        {
            Vector2 at = game.ToCanvasPoint(game.Size * new Vector2(i % Across + 0.5f, i / Across + 0.5f) / Across);
            seen += Host.Input.NodeAt(at) is { } hit && hit.IsIn(game) && PaneManager.GetPane(hit) == PaneManager.GetPane(game) ? 1 : 0;
        }

        return seen >= Across;
    }

    private sealed class Ear(IConnection inner, Action<byte[]> hear, Action<byte[]> learn) : TappedLink(inner)
    {
        protected override void Arrive(byte[] frame)
        {
            learn(frame);
            Deliver(frame);
        }

        public override void Send(byte[] frame)
        {
            hear(frame);
            base.Send(frame);
        }
    }
}
