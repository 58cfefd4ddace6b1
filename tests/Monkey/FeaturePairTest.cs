/*
 * Repeats one round until the simulated time is used up: reset the client, go to a screen, open
 * something, interrupt it, then press a few keys. One seeded random generator makes the choices of
 * this class. Clicks and keys go through the checker, which compares the receiver of each input
 * with the pane touched last. When the test opens a pane without a click or triggers an event, it
 * must tell the checker first, because the checker judges panes by what happened just before they
 * opened. The checker only stores its first error, so the helpers end with ThrowOnError, which
 * turns it into an exception that ends the run.
 */
using System.Numerics;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.Practice;
using SkiaSharp;

namespace Korval.Monkey;

/// <summary>
/// Tests random pairs of features. While a random player uses one feature, a second one starts at a difficult moment. Then the player
/// presses Escape, Enter or the Back button several times. An <see cref="InteractionChecker"/> finds the errors.
/// </summary>
internal sealed class FeaturePairTest : IDisposable
{
    private const string FirstDigits = "12", LastDigits = "34";
    /// <summary>
    /// Random clicks skip controls whose node has exactly one of these names. "back" and "quick"
    /// are clicked on purpose elsewhere, by ClickBackButtonTwice and GoToRandomScreen.
    /// </summary>
    private static readonly string[] ignoredButtonNames = ["back", "close", "leave", "logout", "again", "quick"];
    private readonly TestClient client;
    private readonly InteractionChecker checker;
    private readonly Random random;
    private readonly Queue<string> steps = new();
    private readonly double durationMinutes;
    private int pairCount;

    /// <summary>
    /// The parity of the seed selects the layouts: seed 6 uses the alternative ones, seed 7 does
    /// not.
    /// </summary>
    public FeaturePairTest(int seed, double minutes, bool usesUnusualServer, bool isSlow)
    {
        client = TestClient.CreateFullClient(usesAlternativeLayouts: seed % 2 == 0);
        (random, this.durationMinutes) = (new(seed), minutes);
        if (usesUnusualServer)
        {
            client.UseUnusualServer(seed);
        }

        if (isSlow)
        {
            client.UseSlowConnection(seed);
        }

        checker = new(client);
    }

    public IEnumerable<string> Steps => steps;
    public TestHost TestHost => client.Host;
    private Host Host => client.Host.Engine;
    private double Now => client.Host.Now;

    /// <summary>Tests random pairs until the given number of minutes has been simulated.</summary>
    /// <returns>The number of tested pairs.</returns>
    public int Run()
    {
        // The time is checked only between pairs. With 2 minutes, a pair that starts at second 119
        // still runs to its end.
        while (Now < durationMinutes * 60)
        {
            pairCount++;
            ResetClient();
            GoToRandomScreen();
            OpenRandomPane();
            InterruptFirstFeature();
            // The upper bound is exclusive, so this makes 2 to 6 key presses. The pauses stay
            // below 0.6 seconds, so a key can arrive while the previous one is still taking
            // effect.
            for (int i = random.Next(2, 7); i > 0; i--)
            {
                PressRandomKey();
                Advance(random.NextDouble() * 0.6);
            }

            Host.IsWindowMinimised = false;
            // Two quiet seconds exceed the one second that the checker allows panes of a previous
            // screen to close, so such an error is still thrown in this pair with its steps.
            Advance(2);
        }

        return pairCount;
    }

    // ---- screen

    private void ResetClient()
    {
        RecordStep("---- next pair");
        Host.Get<IAppReset>().ResetApp();
        client.Host.Advance(0.1);
        Account player = client.LogIn();
        // Pays the difference, so that each pair starts with the same balance. A player with
        // 49,000,000 Gold gets 1,000,000; for a richer player the amount is negative.
        client.Server.Cashier.Pay(player, 50_000_000 - player.Gold);
        // Comes last, so that panes recorded during the reset and the login do not count as
        // touched in the new pair. It does not clear an error that has already been found.
        checker.Reset();
    }

    // Stays in the lobby or opens a table list, a card table or a large slot.
    private void GoToRandomScreen()
    {
        if (random.Next(3) == 0)
        {
            return;
        }

        GameInfo[] games = [.. Host.Get<GameRegistry>().Games.Where(static game => game.Scene.Length > 0)];
        GameInfo game = games[random.Next(games.Length)];
        // Throws if no destination has the name of the game, so each game with a scene needs an
        // entry in Destination.All.
        Destination destination = Destination.All.First(screen => screen.Name == game.Id);
        bool canStopAtList = random.Next(2) == 0;
        RecordStep($"go to {destination.Name}{(canStopAtList ? " or its table list" : "")}");
        // Tries at most 20 steps of 3 seconds each. If the destination is still not reached, the
        // pair simply continues on the current screen.
        for (int i = 0; i < 20 && !destination.IsReached(Host) && !(canStopAtList && Host.Scenes.CurrentName == "TableList"); i++)
        {
            destination.OpenNextScreen(Host);
            Advance(3);
        }

        if (Host.Scenes.CurrentName == "TableList" && client.Host.Find("TableList/quick").Get<Button>() is { AcceptsInput: true } quickPlayButton && random.Next(2) == 0)
        {
            Press(quickPlayButton); // the table opens later, while the player is already doing something else
            return;
        }

        Advance(random.Next(8));
    }

    // ---- first feature

    private void OpenRandomPane()
    {
        Pane[] panesBefore = [.. Host.Panes.OpenPanes];
        string scene = Host.Scenes.CurrentName;
        Node miniGameLauncher = client.Host.Find("Floating/mini games");
        // The launcher is used in about a third of the cases, and only if no other node covers its
        // button.
        if (random.Next(3) == 0 && miniGameLauncher.Get<Button>("floating/button") is { AcceptsInput: true } launcherButton && Host.Input.IsReachable(launcherButton.Node))
        {
            Press(launcherButton);
            Advance(0.5);
            if (ChooseControlIn<Control>(miniGameLauncher.Find("panel/places")!) is { } game)
            {
                Press(game);
            }

            return;
        }

        if (scene == "Lobby" && panesBefore.Length == 0 && random.Next(2) == 0)
        {
            Door door = Enum.GetValues<Door>()[random.Next(Enum.GetValues<Door>().Length)];
            RecordStep($"open {door}");
            // No click precedes this opening. Without the record, the checker could not tell who
            // opened the pane and would excuse keys that it receives wrongly.
            checker.RecordPaneOpeningByPlayer();
            Host.Get<ScreenOpener>().Open(door);
            return;
        }

        // Clicks up to 8 times, until a pane opens that was not open before or the screen changes.
        for (int i = 0; i < 8 && Host.Scenes.CurrentName == scene && !Host.Panes.OpenPanes.Except(panesBefore).Any(); i++)
        {
            if (ChooseRandomControl() is { } control)
            {
                Press(control);
            }

            Advance(0.3);
        }
    }

    // Returns a control of the front pane in half of the cases, otherwise any control. Returns null if there is none to click.
    private Control? ChooseRandomControl() =>
        random.Next(2) == 0 && Host.Panes.OpenPanes.LastOrDefault() is { } frontPane && ChooseControlIn<Control>(frontPane.Node) is { } controlInPane ? controlInPane : ChooseControlIn<Control>(Host.Root);

    /// <summary>
    /// Chooses evenly among the controls that a player could really click now, and returns null if
    /// there are none.
    /// </summary>
    private T? ChooseControlIn<T>(Node parent) where T : Control
    {
        T[] choices = [.. parent.FindAll<T>().Where(control => control.AcceptsInput && !ignoredButtonNames.Contains(control.Node.Name) && Host.Input.IsReachable(control.Node))];
        return choices.Length == 0 ? null : choices[random.Next(choices.Length)];
    }

    /// <summary>
    /// Runs whilePressed between pressing and releasing. That action can itself click something, so
    /// a complete second click can happen before this one is released. The release uses the point
    /// calculated before the press, even if the control has moved or been covered since.
    /// </summary>
    private void Press(Control control, Action? whilePressed = null)
    {
        RecordStep($"click {control.Node.Path}");
        Vector2 point = TestHost.GetCentre(control.Node);
        checker.Press(point);
        whilePressed?.Invoke();
        checker.Release(point);
        ThrowOnError();
    }

    // ---- second feature

    // Starts the second feature while the first one is opening, closing, waiting for a reply or on autoplay,
    // or while the player is typing or clicking in it.
    private void InterruptFirstFeature()
    {
        // Six equally likely moments. Case 0 waits less than 0.4 seconds to hit a pane that is
        // still opening, and the last case strikes while the button is held down.
        switch (random.Next(6))
        {
            case 0:
                Advance(random.NextDouble() * 0.4);
                StartSecondFeature();
                break;
            case 1:
                Advance(0.5);
                RecordStep("press Escape");
                checker.PressEscape();
                ThrowOnError();
                StartSecondFeature();
                break;
            case 2:
                Advance(0.5);
                if (ChooseRandomControl() is { } control)
                {
                    Press(control);
                }

                StartSecondFeature();
                break;
            case 3:
                Advance(0.5);
                InterruptTyping();
                break;
            case 4:
                CoverGameDuringAutoplay();
                break;
            default:
                Advance(0.5);
                if (ChooseRandomControl() is { } pressedControl)
                {
                    Press(pressedControl, StartSecondFeature);
                }

                break;
        }
    }

    // Types half of a text before an unrequested event and half after it. The event must not take the focus away from the text field.
    private void InterruptTyping()
    {
        if (ChooseControlIn<TextField>(Host.Root) is not { } field)
        {
            StartSecondFeature();
            return;
        }

        Press(field);
        TypeText(FirstDigits);
        string firstText = field.Text;
        TriggerUnrequestedEvent();
        Advance(random.NextDouble());
        TypeText(LastDigits);
        // Text that has not changed proves a lost focus only if the field could have taken more.
        // "12" that becomes "1234" is fine, and "12" that stays "12" is an error, unless the field
        // no longer accepts input or its maximum length is 2. An empty text means that the first
        // digits were not accepted either.
        if (field.AcceptsInput && field.Text == firstText && firstText.Length > 0 && (field.MaxLength == 0 || firstText.Length < field.MaxLength))
        {
            throw new InvalidOperationException($"'{field.Node.Path}' lost the focus while the player was typing.");
        }
    }

    // Starts autoplay in a game and then covers the game for a while. A covered game must not bet Gold.
    private void CoverGameDuringAutoplay()
    {
        const string AutoplayButtonName = "automatic";
        GameInfo[] games = [.. Host.Get<GameRegistry>().WindowGames];
        // Tries the games in random order until one offers a reachable autoplay button. Games
        // without one are closed again with Escape.
        random.Shuffle(games);
        foreach (GameInfo game in games)
        {
            RecordStep($"open {game.Id}");
            checker.RecordPaneOpeningByPlayer();
            Host.Get<GameRegistry>().OpenWindow(game.Id);
            Advance(1);
            if (Host.Root.FindAll<Button>().FirstOrDefault(button => button.Node.Name == AutoplayButtonName && button.AcceptsInput && Host.Input.IsReachable(button.Node)) is { } autoplayButton)
            {
                Press(autoplayButton);
                break;
            }

            checker.PressEscape();
            Advance(1);
        }

        Advance(random.NextDouble() * 2);
        StartSecondFeature();
        // The checker tolerates bets for 1.5 seconds after the last input, event or opened pane,
        // so the wait must be much longer to catch a hidden game that keeps betting.
        Advance(15);
    }

    private void TypeText(string text)
    {
        RecordStep($"type {text}");
        checker.TypeText(text);
        ThrowOnError();
    }

    private void StartSecondFeature()
    {
        if (random.Next(2) == 0)
        {
            OpenRandomPane();
        }
        else
        {
            TriggerUnrequestedEvent();
        }
    }

    private void TriggerUnrequestedEvent()
    {
        // Without an open session and a logged-in player there is nobody to notify, so nothing is
        // recorded either.
        if (client.Connection?.Session is not { IsOpen: true, Account: { } player } session)
        {
            return;
        }

        checker.RecordUnrequestedEvent();
        Practice.TableHost? table = client.Server.TableManager.HostOf(session);
        // The upper bound is exclusive: 5, the removal from the table, can be drawn only if there
        // is a table, so the default case can rely on it.
        switch (random.Next(table != null ? 6 : 5))
        {
            case 0:
                RecordStep("the server sends a message");
                session.SendEvent("ALERT", static message => message.WriteString("Máy chủ sẽ bảo trì lúc 23 giờ hôm nay.\nCảm ơn bạn!"));
                break;
            case 1:
                RecordStep("an invitation arrives");
                session.SendEvent("INVITE", static message => message.WriteAsciiString("havy").WriteByte(0).WriteShort(1).WriteString("").WriteByte(0).WriteByte(3));
                break;
            case 2:
                RecordStep("the player receives Gold");
                client.Server.Cashier.Pay(player, 1_000);
                break;
            case 3:
                RecordStep("the window is minimised");
                Host.IsWindowMinimised = true;
                // While the window is minimised, the checker regards each game as hidden, so a
                // late bet is an error.
                Advance(20);
                Host.IsWindowMinimised = false;
                break;
            case 4:
                RecordStep("the connection is lost");
                session.Disconnect();
                break;
            default:
                RecordStep("the player is removed from the table");
                // The server's own state changes before the client hears of the removal.
                table!.Leave(session);
                session.LocationPath = table.Settings.GamePath;
                session.SendEvent("KICK_PLAYER", static message => message.WriteByte(2).WriteString("Bạn đã bị chủ bàn mời ra khỏi bàn."));
                break;
        }
    }

    // ---- keys and Back button

    private void PressRandomKey()
    {
        int key = random.Next(4);
        // Escape has two of the four numbers, so it is pressed in half of the cases, Enter and
        // Back in a quarter each.
        RecordStep(key switch { 0 or 1 => "press Escape", 2 => "press Enter", _ => "click the Back button twice" });
        switch (key)
        {
            case 0 or 1:
                checker.PressEscape();
                break;
            case 2:
                checker.PressEnter();
                break;
            default:
                ClickBackButtonTwice();
                break;
        }

        ThrowOnError();
    }

    // Clicks the Back button twice, a third of a second apart. The second click must not close a second screen.
    private void ClickBackButtonTwice()
    {
        // Does nothing if the screen has no Back button or a pane covers it.
        if (Host.Scenes.Current?.Find("back") is not { } back || !Host.Input.IsReachable(back))
        {
            return;
        }

        List<string> scenes = [Host.Scenes.CurrentName];
        // Calculated once, so the second click hits the same place even if another screen is there
        // by then.
        Vector2 point = TestHost.GetCentre(back);
        for (int i = 0; i < 2; i++)
        {
            checker.Press(point);
            checker.Release(point);
            // Runs single frames to notice each change of the screen. Press and Release add one
            // frame each, which makes 20 frames per click.
            for (int frame = 0; frame < 18; frame++)
            {
                client.Host.RunFrame();
                if (Host.Scenes.CurrentName != scenes[^1])
                {
                    scenes.Add(Host.Scenes.CurrentName);
                }
            }
        }

        // The list begins with the starting screen, so one closed screen gives 2 entries and a
        // third entry means that the second click closed another one.
        if (scenes.Count > 2)
        {
            throw new InvalidOperationException($"Two clicks on the Back button closed two screens: {string.Join(", ", scenes)}.");
        }
    }

    // ---- steps and errors

    private void Advance(double seconds)
    {
        client.Host.Advance(seconds);
        ThrowOnError();
    }

    private void ThrowOnError()
    {
        if (checker.Error is { } error)
        {
            throw new InvalidOperationException(error);
        }
    }

    private void RecordStep(string step)
    {
        steps.Enqueue($"{Now,9:0.00}  {step}");
        // Keeps only the latest 40 steps, which are the ones that lead to an error.
        if (steps.Count > 40)
        {
            steps.Dequeue();
        }
    }

    /// <summary>Saves a picture of what the player sees, at half size.</summary>
    public void SavePicture(string file)
    {
        using SKBitmap picture = client.Host.Draw(0.5f);
        using FileStream stream = File.Create(file);
        picture.Encode(stream, SKEncodedImageFormat.Png, 100);
    }

    /// <summary>
    /// SavePicture draws from the client, so it must be called before this.
    /// </summary>
    public void Dispose() => client.Dispose();
}
