/*
 * Sends a group of visitors through shuffled rounds of places and reports step counts and memory
 * use, or throws at the first thing that is out of order. Run calls SendTo to prepare names, Gold
 * and fault mode, then Play, which ends the faults, settles each client, resets them all and
 * counts what is still held. Time is simulated and follows clients[0], so at least one window is
 * needed. Both Play and Advance bring the other clients level with it and then call Complain,
 * which checks the books and the collected server errors.
 */
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.MiniGames;
using Korval.Practice;
using SkiaSharp;

namespace Korval.Monkey;

/// <summary>
/// Two windows at one server, with faults on, through every game and every screen. After each place the storm ends: no
/// control may wait for ever, the balance shown must be the server's, and once the client has begun anew nothing of it may
/// be left. All the time, and whenever the server has been killed, its <see cref="Books"/> have to be in order. At times both
/// windows are the same player.
/// </summary>
internal sealed class Tour : IDisposable
{
    private const double Stay = 100, LongestWay = 200, Calm = 90, Away = 15;
    private const long Purse = 50_000_000;
    private readonly string folder = Directory.CreateTempSubdirectory("korval-tour").FullName;
    private readonly List<string> serverErrors = [];
    /// <summary>
    /// Changes with each restart. The callbacks set up in the constructor use this field, so they
    /// follow the change by themselves.
    /// </summary>
    private PracticeServer server;
    private readonly int seed;
    private readonly double minutes;
    private readonly TestClient[] clients;
    private readonly Visitor[] visitors;
    private readonly Faults[] faults;
    private readonly Books books = new();
    private readonly SortedDictionary<string, int> steps = [];
    private readonly Random random;
    private int held;

    public Tour(int seed, double minutes, int windows, bool unkind, bool slow)
    {
        (this.seed, this.minutes, random) = (seed, minutes, new(seed));
        Log log = new();
        // Lines that are no faults add an empty list, which leaves the collection as it was.
        log.LineWritten += line => serverErrors.AddRange(TestHost.IsFault(line) ? [line.Text] : []);
        server = new(new() { RandomSeed = seed, DataFolder = folder, Log = log });
        clients = [.. Enumerable.Range(0, windows).Select(i => TestClient.Whole(server, otherLayouts: (seed + i) % 2 == 0))];
        // Without the option, the loop goes over an empty list and the clients stay as they are.
        foreach ((int number, TestClient client) in unkind ? clients.Index() : [])
        {
            client.MeetAnUnkindServer(seed + 1000 * number);
        }

        foreach ((int number, TestClient client) in slow ? clients.Index() : [])
        {
            client.MoveAway(seed + 1000 * number);
        }

        // One client alone drives the server. A second subscription would advance it twice for the
        // same stretch of time.
        clients[0].Host.FrameBegins += seconds => server.Advance(seconds);
        visitors = [.. clients.Select((client, number) => new Visitor(client, seed + 1000 * number))];
        faults = [.. clients.Select((client, number) => new Faults(client, seed + 1000 * number) { Sent = frame => books.Read(server, frame) })];
    }

    private double Now => clients[0].Host.Now;

    /// <summary>Whole rounds through all places, for at least so many minutes of play.</summary>
    public string Run()
    {
        Advance(2);
        // Taken before the first visit, when no place has been opened yet. The largest value of
        // all clients serves as the limit for each of them.
        held = clients.Max(static client => client.Host.StillHeld);
        List<string> memory = [];
        while (Now < minutes * 60)
        {
            // A new order in each round lets places follow different predecessors. The seeded
            // generator makes the order repeatable for the same seed.
            foreach (Place place in Place.All.OrderBy(_ => random.Next()).ToArray())
            {
                Console.Error.WriteLine($"{Now,6:0} s  {place.Name}");
                // Each visit adds one memory entry, so the count is the index of this visit. Visit
                // 0 is honest, visit 1 is not, and visit 7 uses one name for all and is not
                // honest.
                SendTo(place, same: memory.Count % 8 == 7, honest: memory.Count % 2 == 0);
                Play();
                memory.Add(Memory());
            }
        }

        return $"{books.Plays} plays are in the books\nmemory after each place in MB, own/all: {string.Join(' ', memory)}\nsteps there: {string.Join(", ", steps.Select(static pair => $"{pair.Key} {pair.Value}"))}";
    }

    private void SendTo(Place place, bool same, bool honest)
    {
        for (int i = 0; i < clients.Length; i++)
        {
            visitors[i].Name = same ? "maytrang" : "maytrang" + i;
            visitors[i].Place = place;
            faults[i].Honest = honest;
            // The account must exist before a visitor tries to log in with it, so it is created
            // here on first use.
            Account account = server.Accounts.Find(visitors[i].Name) ?? server.Accounts.Create(visitors[i].Name, "matkhau1");
            // Play may have used up Gold since the last visit. An account with 49 million gets 1
            // million; one with 60 million is left alone.
            if (account.Gold < Purse)
            {
                server.Credit(account, History.Gift, Purse - account.Gold);
            }
        }
    }

    private static string Memory() => $"{GC.GetTotalMemory(forceFullCollection: true) >> 20}/{Environment.WorkingSet >> 20}";

    private void Play()
    {
        double end = Now + Stay, restart = Now + Stay * random.NextDouble() * 2;
        int[] before = [.. visitors.Select(static visitor => visitor.StepsThere)];
        // Inside these lambdas, the parameter hides the field of the same name and stands for a
        // single element.
        Array.ForEach(faults, static faults => faults.Begin());
        Array.ForEach(faults, static faults => faults.BeginDelays());
        // Once the normal stay is over, a single step by any visitor at the place is enough to end
        // the loop. Without one, it goes on for up to 200 s more.
        while (Now < end || (Taken() == 0 && Now < end + LongestWay))
        {
            visitors[0].Act();
            for (int i = 1; i < clients.Length; i++)
            {
                while (clients[i].Host.Now < Now)
                {
                    visitors[i].Act();
                }
            }

            Complain();
            // Checked after the clients are level, so the server is exchanged between steps and
            // not in the middle of one.
            if (Now >= restart)
            {
                restart = double.PositiveInfinity;
                Restart(kill: random.Next(2) == 0);
            }
        }

        string name = visitors[0].Place.Name;
        steps[name] = steps.GetValueOrDefault(name) + Taken();
        // A visit without steps there would have tested nothing, so it counts as a failure.
        if (Taken() == 0)
        {
            throw new InvalidOperationException($"Nobody has come to '{name}'.");
        }

        Array.ForEach(faults, static faults => faults.End());
        foreach (TestClient client in clients)
        {
            // SendTo gives all faults the same mode, so the first one can speak for every client.
            Settle(client, faults[0].Honest);
        }

        foreach (TestClient client in clients)
        {
            client.Host.Engine.Get<IAppReset>().ResetApp();
        }

        // Gives the reset time to finish before anything is counted.
        Advance(5);
        foreach (TestClient client in clients)
        {
            if (client.Host.StillHeld > held)
            {
                throw new InvalidOperationException($"{client.Host.StillHeld - held} things are still held after all has ended.");
            }
        }

        int Taken() => visitors.Select((visitor, i) => visitor.StepsThere - before[i]).Sum();
    }

    /// <param name="kill">It has no time to give back what is at stake, or to save.</param>
    private void Restart(bool kill)
    {
        if (kill)
        {
            // Cuts the links without disposing the server, so the orderly ending in the other
            // branch does not take place. A client without a link is skipped.
            Array.ForEach(clients, static client => client.Link?.Abort());
        }
        else
        {
            server.Dispose();
        }

        PracticeServer before = server;
        // The options carry over the data folder and the log. Clients are turned away until 15 s
        // have passed on the new server's clock.
        server = new(server.Options) { AcceptsClients = false };
        server.Clock.After(Away, () => server.AcceptsClients = true);
        Books.Compare(before, server);
        Array.ForEach(clients, client => client.Server = server);
    }

    // What is on its way arrives; reels and coins come to rest. Automatic play ends with its window.
    private void Settle(TestClient client, bool honest)
    {
        foreach (GameWindow window in client.Host.Root.FindAll<GameWindow>().ToArray())
        {
            window.Close();
        }

        string trouble = "";
        // Looks once per simulated second. The earliest return is after 6 s, the last look after
        // 90 s; only the latest trouble is reported.
        for (double waited = 0; waited < Calm; waited++)
        {
            Advance(1);
            trouble = Trouble(client, honest);
            if (trouble.Length == 0 && waited >= 5)
            {
                return;
            }
        }

        throw new InvalidOperationException($"{Calm} s after the last fault: {trouble}");
    }

    private static string Trouble(TestClient client, bool honest)
    {
        // Comes before the balance check because it applies in every mode, even when nobody is
        // logged in.
        if (client.Host.Root.FindAll<Control>().FirstOrDefault(static control => control.Waiting) is { } waiting)
        {
            return $"'{waiting.Node.Path}' still waits.";
        }

        if (!honest || !client.Session.loggedIn || client.Link?.Session is not { IsOpen: true, Account: { } account })
        {
            return "";
        }

        long shown = client.Host.Engine.Get<MoneyManager>().ShownBalance;
        // Three values must agree: the server's account, the client's session and the number on
        // display. A match between only two of them is still trouble.
        return client.Session.chipBalance != account.Gold || shown != account.Gold
            ? $"the server knows of {account.Gold} Gold, the client of {client.Session.chipBalance}, and it shows {shown}."
            : "";
    }

    private void Advance(double seconds)
    {
        // The last frame may end slightly after this time, as frames are run whole.
        double end = Now + seconds;
        while (Now < end)
        {
            clients[0].Host.Frame();
            for (int i = 1; i < clients.Length; i++)
            {
                while (clients[i].Host.Now < Now)
                {
                    clients[i].Host.Frame();
                }
            }
        }

        Complain();
    }

    private void Complain()
    {
        // The books are checked first, so their exception takes precedence over a logged server
        // error.
        books.Check(server);
        if (serverErrors.Count > 0)
        {
            throw new InvalidOperationException(serverErrors[0]);
        }

        foreach (TestClient client in clients)
        {
            // Emptied at each check, so that the lines do not pile up over a long run.
            client.Host.Lines.Clear();
        }
    }

    public string Steps => string.Join("\n\n", visitors.Select(static visitor => $"{visitor.Name} at {visitor.Place.Name}:\n{string.Join('\n', visitor.Steps)}"));

    public double Seconds => Now;

    /// <summary>What both players see.</summary>
    public void SavePictures(string folder)
    {
        // The parameter hides the field here: pictures go to the caller's folder and not to the
        // temporary one, which Dispose deletes.
        Directory.CreateDirectory(folder);
        foreach ((int number, TestClient client) in clients.Index())
        {
            using SKBitmap picture = client.Host.Draw(0.5f);
            using FileStream file = File.Create(Path.Combine(folder, $"seed{seed}-window{number}.png"));
            picture.Encode(file, SKEncodedImageFormat.Png, 100);
        }
    }

    public void Dispose()
    {
        foreach (TestClient client in clients.Reverse())
        {
            client.Dispose();
        }

        // The server still needs its folder while it shuts down, so the folder is deleted only
        // afterwards.
        server.Dispose();
        Directory.Delete(folder, recursive: true);
    }
}
