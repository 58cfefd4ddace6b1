/*
 * Plays a random player on a test client with its own server, round after round, and throws once
 * two open things get in each other's way. Run starts a round with a fresh login, brings him to
 * some screen, lets him open something, has a second thing meet it in Meet, and ends with a few
 * keys. Presses, letters and keys go through the onlooker, which merely records its complaint;
 * Check, called after the steps and waits, turns that into an exception. One random source drives
 * the choices, and the notes in steps tell what led to a failure.
 */
using System.Numerics;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.Practice;
using SkiaSharp;

namespace Korval.Monkey;

/// <summary>
/// A player who always has two things open: one lies there, another arrives at its most delicate moment, and then he
/// presses Escape, Enter and Back. An <see cref="Onlooker"/> complains.
/// </summary>
internal sealed class Pairs : IDisposable
{
    private const string Half = "12", Rest = "34";
    /// <summary>
    /// Names of nodes that Choose passes over, since they would take him away from what he has
    /// open. The node's own name is compared, not its path.
    /// </summary>
    private static readonly string[] leads = ["back", "close", "leave", "logout", "again", "quick"];
    private readonly TestClient client;
    private readonly Onlooker onlooker;
    private readonly Random random;
    private readonly Queue<string> steps = new();
    private readonly double minutes;
    private int pairs;

    /// <summary>
    /// The seed settles the choices, the layouts (4 takes the other ones, 7 does not) and, if asked
    /// for, the server's unkindness and the slow link. The onlooker hooks itself into the client
    /// here, before the first login in Begin.
    /// </summary>
    public Pairs(int seed, double minutes, bool unkind, bool slow)
    {
        client = TestClient.Whole(otherLayouts: seed % 2 == 0);
        (random, this.minutes) = (new(seed), minutes);
        if (unkind)
        {
            client.MeetAnUnkindServer(seed);
        }

        if (slow)
        {
            client.MoveAway(seed);
        }

        onlooker = new(client);
    }

    /// <summary>
    /// This is the live queue, not a copy: going through it while Run still adds notes would throw.
    /// </summary>
    public IEnumerable<string> Steps => steps;
    public TestHost TestHost => client.Host;
    private Host Host => client.Host.Engine;
    private double Now => client.Host.Now;

    /// <summary>For at least so many minutes of play.</summary>
    /// <returns>How many pairs there were.</returns>
    public int Run()
    {
        // The host's clock is read between rounds alone, so a round that has begun is played to
        // its end.
        while (Now < minutes * 60)
        {
            pairs++;
            Begin();
            GoSomewhere();
            OpenSomething();
            Meet();
            // Two to six keys, less than 0.6 seconds apart, so that one can come while the last is
            // still taking effect.
            for (int i = random.Next(2, 7); i > 0; i--)
            {
                PressKey();
                Wait(random.NextDouble() * 0.6);
            }

            Host.Panes.IsWindowMinimised = false;
            // The onlooker complains of a page one second after the screen it should have closed
            // with. Two seconds let that fall due before the next round resets everything.
            Wait(2);
        }

        return pairs;
    }

    // ---- where he is

    private void Begin()
    {
        Note("---- anew");
        Host.Get<IAppReset>().ResetApp();
        client.Host.Advance(0.1);
        Account player = client.LogIn();
        // Brings him to the same sum each round: with 20,000,000 he is paid 30,000,000, and with
        // more than 50,000,000 the payment is negative.
        client.Server.Pay(player, 50_000_000 - player.Gold);
        // Comes last, so that nothing opened or touched during the login counts in this round. A
        // complaint already made is not forgotten and is thrown by the next Check.
        onlooker.Forget();
    }

    // In the lobby, in a list of tables, at one of them, or at a large slot.
    private void GoSomewhere()
    {
        if (random.Next(3) == 0)
        {
            return;
        }

        GameInfo[] games = [.. Host.Get<GameRegistry>().Games.Where(static game => game.Scene.Length > 0)];
        GameInfo game = games[random.Next(games.Length)];
        // Throws if a game with a scene has no Place named like its Id, so a new game of that kind
        // needs one.
        Place place = Place.All.First(place => place.Name == game.Id);
        bool staysInList = random.Next(2) == 0;
        Note($"go to {place.Name}{(staysInList ? " or its list" : "")}");
        // Up to twenty tries, three seconds each. If he has still not arrived after that minute,
        // the round goes on from wherever he is.
        for (int i = 0; i < 20 && !place.IsThere(Host) && !(staysInList && Host.Scenes.CurrentName == "TableList"); i++)
        {
            place.Enter(Host);
            Wait(3);
        }

        if (Host.Scenes.CurrentName == "TableList" && client.Host.Find("TableList/quick").Get<Button>() is { AcceptsInput: true } quick && random.Next(2) == 0)
        {
            Press(quick); // and his table opens while he is busy with something else
            return;
        }

        Wait(random.Next(8));
    }

    // ---- what he opens

    private void OpenSomething()
    {
        // Taken before anything is pressed, so that the loop below can tell a new pane from those
        // already open.
        Pane[] before = [.. Host.Panes.OpenPanes];
        string scene = Host.Scenes.CurrentName;
        Node wheel = client.Host.Find("Floating/mini games");
        if (random.Next(3) == 0 && wheel.Get<Button>("floating/button") is { AcceptsInput: true } opens && Host.Input.CanReach(opens.Node))
        {
            Press(opens);
            // Choose takes only what can be reached, so the panel needs time to come out. If
            // nothing in it can be pressed, the panel itself is what he has opened.
            Wait(0.5);
            if (Choose<Control>(wheel.Find("panel/places")!) is { } game)
            {
                Press(game);
            }

            return;
        }

        if (scene == "Lobby" && before.Length == 0 && random.Next(2) == 0)
        {
            Door door = Enum.GetValues<Door>()[random.Next(Enum.GetValues<Door>().Length)];
            Note($"open {door}");
            // No press opens the door, so the onlooker has to be told first. Otherwise it would
            // find the pane neither asked for nor arrived, and hold it doubtful instead of
            // touched.
            onlooker.Opens();
            Host.Get<ScreenOpener>().Open(door);
            return;
        }

        // A press may do nothing or just close something, so he tries up to eight times, until a
        // new pane is open or the screen has changed.
        for (int i = 0; i < 8 && Host.Scenes.CurrentName == scene && !Host.Panes.OpenPanes.Except(before).Any(); i++)
        {
            if (Choose() is { } control)
            {
                Press(control);
            }

            Wait(0.3);
        }
    }

    // Half of the time something in what lies in front, else anything.
    private Control? Choose() =>
        random.Next(2) == 0 && Host.Panes.OpenPanes.LastOrDefault() is { } latest && Choose<Control>(latest.Node) is { } inside ? inside : Choose<Control>(Host.Root);

    /// <summary>
    /// Gives null when nothing in the node accepts input and can be reached; callers then skip the
    /// press or do something else.
    /// </summary>
    private T? Choose<T>(Node from) where T : Control
    {
        T[] choices = [.. from.FindAll<T>().Where(control => control.AcceptsInput && !leads.Contains(control.Node.Name) && Host.Input.CanReach(control.Node))];
        return choices.Length == 0 ? null : choices[random.Next(choices.Length)];
    }

    /// <summary>
    /// The point is fixed before the press, so the release lands there even if the control has
    /// moved or gone. What runs in between may be Arrive, which can press and release other
    /// controls itself or let twenty seconds pass.
    /// </summary>
    private void Press(Control control, Action? between = null)
    {
        Note($"press {control.Node.Path}");
        Vector2 at = TestHost.MiddleOf(control.Node);
        onlooker.Press(at);
        between?.Invoke();
        onlooker.Release(at);
        Check();
    }

    // ---- what comes on top

    // While the first opens, closes, waits for an answer, is typed into, plays by itself, or is being pressed.
    private void Meet()
    {
        // Each case is equally likely, and they follow the order of the comment above. Case 0
        // strikes within 0.4 seconds of the opening; the others, except PlayOn, first wait half a
        // second.
        switch (random.Next(6))
        {
            case 0:
                Wait(random.NextDouble() * 0.4);
                Arrive();
                break;
            case 1:
                Wait(0.5);
                Note("Escape");
                onlooker.PressEscape();
                Check();
                Arrive();
                break;
            case 2:
                Wait(0.5);
                if (Choose() is { } control)
                {
                    Press(control);
                }

                Arrive();
                break;
            case 3:
                Wait(0.5);
                TypeOn();
                break;
            case 4:
                PlayOn();
                break;
            default:
                Wait(0.5);
                if (Choose() is { } pressed)
                {
                    Press(pressed, Arrive);
                }

                break;
        }
    }

    // Half of it before, half of it after; only what he opens himself may take it from him.
    private void TypeOn()
    {
        if (Choose<TextField>(Host.Root) is not { } field)
        {
            Arrive();
            return;
        }

        Press(field);
        Type(Half);
        // Read back from the field, which need not have taken the digits as typed.
        string half = field.Text;
        ArriveUnasked();
        Wait(random.NextDouble());
        Type(Rest);
        // Unchanged text proves a loss only if the field still accepts input, took something
        // before and has room left. With a MaxLength of 2, "12" fills it and "34" rightly changes
        // nothing; a MaxLength of 0 sets no limit.
        if (field.AcceptsInput && field.Text == half && half.Length > 0 && (field.MaxLength == 0 || half.Length < field.MaxLength))
        {
            throw new InvalidOperationException($"'{field.Node.Path}' has lost who was typing there.");
        }
    }

    // What comes covers a game that would go on staking Gold, and stays for a while.
    private void PlayOn()
    {
        const string Automatic = "automatic";
        GameInfo[] games = [.. Host.Get<GameRegistry>().WindowGames];
        random.Shuffle(games);
        foreach (GameInfo game in games)
        {
            Note($"open {game.Id}");
            onlooker.Opens();
            Host.Get<GameRegistry>().OpenWindow(game.Id);
            Wait(1);
            if (Host.Root.FindAll<Button>().FirstOrDefault(button => button.Node.Name == Automatic && button.AcceptsInput && Host.Input.CanReach(button.Node)) is { } automatic)
            {
                Press(automatic);
                break;
            }

            // Closes a window without a reachable automatic button before the next game is tried.
            // If none has one, something still arrives below.
            onlooker.PressEscape();
            Wait(1);
        }

        Wait(random.NextDouble() * 2);
        Arrive();
        // The onlooker excuses a stake within 1.5 seconds of the last press, arrival or opening,
        // so the wait has to go well beyond that to catch a covered game that plays on.
        Wait(15);
    }

    private void Type(string text)
    {
        Note($"type {text}");
        onlooker.Type(text);
        Check();
    }

    private void Arrive()
    {
        if (random.Next(2) == 0)
        {
            OpenSomething();
        }
        else
        {
            ArriveUnasked();
        }
    }

    private void ArriveUnasked()
    {
        // Without an open session and an account there is nobody to send to, and nothing comes.
        if (client.Link?.Session is not { IsOpen: true, Account: { } player } session)
        {
            return;
        }

        // Has to precede the push: a pane that opens within 0.1 seconds of this counts as unasked,
        // and keys that go to it can be complained of.
        onlooker.Arrives();
        Practice.CardTable? table = client.Server.TableManager.TableOf(session);
        // The sixth case is drawn only when he sits at a table, which is why table cannot be null
        // there.
        switch (random.Next(table != null ? 6 : 5))
        {
            case 0:
                Note("a word of the house comes");
                session.Push("ALERT", static note => note.WriteString("Máy chủ sẽ bảo trì lúc 23 giờ hôm nay.\nCảm ơn bạn!"));
                break;
            case 1:
                Note("an invitation comes");
                session.Push("INVITE", static note => note.WriteAsciiString("havy").WriteByte(0).WriteShort(1).WriteString("").WriteByte(0).WriteByte(3));
                break;
            case 2:
                Note("Gold comes");
                client.Server.Pay(player, 1_000);
                break;
            case 3:
                Note("the window is minimised");
                Host.Panes.IsWindowMinimised = true;
                // While the window is minimised the onlooker takes no game as seen, so one that
                // goes on staking here is reported.
                Wait(20);
                Host.Panes.IsWindowMinimised = false;
                break;
            case 4:
                Note("the link is cut");
                session.Disconnect();
                break;
            default:
                Note("he is sent away");
                // He is out of the table and his path is set before the client hears of it, so
                // whatever it asks next finds him already gone.
                table!.Leave(session);
                session.Path = table.Settings.GamePath;
                session.Push("KICK_PLAYER", static note => note.WriteByte(2).WriteString("Bạn đã bị chủ bàn mời ra khỏi bàn."));
                break;
        }
    }

    // ---- what he presses then

    private void PressKey()
    {
        // Escape comes half of the time, Enter and Back a quarter each.
        int key = random.Next(4);
        Note(key switch { 0 or 1 => "Escape", 2 => "Enter", _ => "Back, twice" });
        switch (key)
        {
            case 0 or 1:
                onlooker.PressEscape();
                break;
            case 2:
                onlooker.PressEnter();
                break;
            default:
                PressBack();
                break;
        }

        Check();
    }

    // The second press comes a third of a second after the first, and must not leave another screen.
    private void PressBack()
    {
        if (Host.Scenes.Current?.Find("back") is not { } back || !Host.Input.CanReach(back))
        {
            return;
        }

        List<string> scenes = [Host.Scenes.CurrentName];
        Vector2 at = TestHost.MiddleOf(back);
        for (int i = 0; i < 2; i++)
        {
            onlooker.Press(at);
            onlooker.Release(at);
            // With the frames of the press and the release these make twenty, a third of a second
            // at sixty frames a second.
            for (int frame = 0; frame < 18; frame++)
            {
                client.Host.Frame();
                if (Host.Scenes.CurrentName != scenes[^1])
                {
                    scenes.Add(Host.Scenes.CurrentName);
                }
            }
        }

        // The list begins with the screen he was on, so two entries mean one step back, and three,
        // as from a table to its list and on to the lobby, one too many.
        if (scenes.Count > 2)
        {
            throw new InvalidOperationException($"Two presses on Back have left two screens: {string.Join(", ", scenes)}.");
        }
    }

    // ----

    private void Wait(double seconds)
    {
        client.Host.Advance(seconds);
        Check();
    }

    private void Check()
    {
        if (onlooker.Complaint is { } complaint)
        {
            throw new InvalidOperationException(complaint);
        }
    }

    private void Note(string step)
    {
        // Keeps the latest forty steps, each with the time on the host's clock.
        steps.Enqueue($"{Now,9:0.00}  {step}");
        if (steps.Count > 40)
        {
            steps.Dequeue();
        }
    }

    /// <summary>What he sees.</summary>
    public void SavePicture(string file)
    {
        using SKBitmap picture = client.Host.Draw(0.5f);
        using FileStream to = File.Create(file);
        picture.Encode(to, SKEncodedImageFormat.Png, 100);
    }

    public void Dispose() => client.Dispose();
}
