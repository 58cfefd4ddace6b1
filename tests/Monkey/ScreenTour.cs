/*
 * Puts several test clients and one practice server through rounds of visits in simulated time,
 * and ends with an exception at the first failed check. For each destination, Run assigns the
 * players and their accounts, lets them play with faults on, waits for recovery, resets the
 * clients and compares what they still hold with the level at the start. The first client's clock
 * is the reference: its frames advance the server, and the other clients catch up with it. A
 * restart replaces the server field, so callbacks must read the field instead of keeping a copy.
 * After a failure, take the report and pictures before calling Dispose.
 */
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.MiniGames;
using Korval.Practice;
using SkiaSharp;

namespace Korval.Monkey;

/// <summary>
/// Several clients of one server visit all games and screens while faults are simulated. The faults stop at the end of each visit. Then
/// every control must stop waiting for replies, each client must show the same balance as the server, and a reset must end everything
/// that still runs. A <see cref="GoldAudit"/> object checks the Gold on the server all the time. In some visits, all clients use the
/// same account.
/// </summary>
internal sealed class ScreenTour : IDisposable
{
    /// <summary>
    /// Simulated seconds. A visit lasts 100 s, or up to about 300 s as long as no player has
    /// arrived.
    /// </summary>
    private const double VisitSeconds = 100, MaxTravelSeconds = 200, MaxRecoverySeconds = 90, ServerDowntimeSeconds = 15;
    private const long MinGold = 50_000_000;
    private readonly string dataFolder = Directory.CreateTempSubdirectory("korval-tour").FullName;
    private readonly List<string> serverErrors = [];
    private PracticeServer server;
    private readonly int seed;
    private readonly double durationMinutes;
    private readonly TestClient[] clients;
    private readonly TourPlayer[] players;
    private readonly FaultInjector[] faultInjectors;
    private readonly GoldAudit audit = new();
    private readonly SortedDictionary<string, int> stepsByDestination = [];
    private readonly Random random;
    /// <summary>
    /// The highest count among all clients after the first two seconds. After a visit, no client
    /// may hold more than this.
    /// </summary>
    private int initialOwnedObjectAndTweenCount;

    public ScreenTour(int seed, double minutes, int clientCount, bool usesUnusualServer, bool isSlow)
    {
        (this.seed, this.durationMinutes, random) = (seed, minutes, new(seed));
        Log log = new();
        // The handler only collects errors; ThrowOnError raises them later, outside the server's
        // own code. A restarted server is built from the same options, so its errors arrive here
        // too.
        log.LineWritten += line => serverErrors.AddRange(TestHost.IsError(line) ? [line.Text] : []);
        server = new(new() { RandomSeed = seed, DataFolder = dataFolder, Log = log });
        // Neighbouring clients get different layouts: with seed 4, client 0 uses the alternative
        // ones and client 1 does not.
        clients = [.. Enumerable.Range(0, clientCount).Select(i => TestClient.CreateFullClient(server, usesAlternativeLayouts: (seed + i) % 2 == 0))];
        foreach ((int index, TestClient client) in usesUnusualServer ? clients.Index() : [])
        {
            // The offset gives each client its own random sequence: seed 7 becomes 7, 1007 and so
            // on.
            client.UseUnusualServer(seed + 1000 * index);
        }

        foreach ((int index, TestClient client) in isSlow ? clients.Index() : [])
        {
            client.UseSlowConnection(seed + 1000 * index);
        }

        // Only the first client moves the server's time; if each client did, the server would run
        // several times too fast. The lambda reads the field, so it advances the new server after
        // a restart.
        clients[0].Host.FrameStarting += seconds => server.Advance(seconds);
        players = [.. clients.Select((client, index) => new TourPlayer(client, seed + 1000 * index))];
        faultInjectors = [.. clients.Select((client, index) => new FaultInjector(client, seed + 1000 * index) { FrameSent = frame => audit.CheckMatchResult(server, frame) })];
    }

    private double Now => clients[0].Host.Now;

    /// <summary>Visits all destinations repeatedly until the given number of minutes has been simulated. Returns a report.</summary>
    public string Run()
    {
        Advance(2);
        initialOwnedObjectAndTweenCount = clients.Max(static client => client.Host.OwnedObjectAndTweenCount);
        List<string> memoryUsage = [];
        // The time is only checked between rounds, so a round that has begun visits all its
        // destinations even if the run then takes longer than requested.
        while (Now < durationMinutes * 60)
        {
            foreach (Destination destination in Destination.All.OrderBy(_ => random.Next()).ToArray())
            {
                Console.Error.WriteLine($"{Now,6:0} s  {destination.Name}");
                // The number of finished visits selects the mode. Even counts keep frames intact;
                // counts 7, 15, 23 and so on share one account. Those are odd, so a shared account
                // never coincides with intact frames, and FindProblem compares no balances then.
                AssignDestination(destination, usesSameAccount: memoryUsage.Count % 8 == 7, keepsFramesIntact: memoryUsage.Count % 2 == 0);
                PlayAtDestination();
                memoryUsage.Add(DescribeMemoryUsage());
            }
        }

        return $"{audit.CheckedHistoryEntryCount} entries of the play history checked\nmemory after each visit in MB (managed/total): {string.Join(' ', memoryUsage)}\nsteps at each destination: {string.Join(", ", stepsByDestination.Select(static entry => $"{entry.Key} {entry.Value}"))}";
    }

    private void AssignDestination(Destination destination, bool usesSameAccount, bool keepsFramesIntact)
    {
        for (int i = 0; i < clients.Length; i++)
        {
            players[i].AccountName = usesSameAccount ? "maytrang" : "maytrang" + i;
            players[i].Destination = destination;
            faultInjectors[i].KeepsFramesIntact = keepsFramesIntact;
            Account account = server.Accounts.Find(players[i].AccountName) ?? server.Accounts.Create(players[i].AccountName, "matkhau1");
            // Tops up to the minimum and never takes Gold away: 20 million gets 30 million more.
            // With a shared account, later passes find it already filled.
            if (account.Gold < MinGold)
            {
                server.Cashier.Credit(account, PaymentKind.Gift, MinGold - account.Gold);
            }
        }
    }

    /// <summary>
    /// Collects garbage first, so that the managed figure shows what is still referenced. Shifting
    /// by 20 bits divides by 1,048,576.
    /// </summary>
    private static string DescribeMemoryUsage() => $"{GC.GetTotalMemory(forceFullCollection: true) >> 20}/{Environment.WorkingSet >> 20}";

    private void PlayAtDestination()
    {
        // The restart falls anywhere within 200 s, twice the length of a normal visit. A draw of
        // 40 s restarts the server during play; a draw of 150 s has no effect unless the visit is
        // extended.
        double endTime = Now + VisitSeconds, restartTime = Now + VisitSeconds * random.NextDouble() * 2;
        // The players' counters keep rising over the whole run, so CountSteps needs the values
        // from the start of this visit.
        int[] stepsBefore = [.. players.Select(static player => player.StepsAtDestination)];
        Array.ForEach(faultInjectors, static injector => injector.Start());
        Array.ForEach(faultInjectors, static injector => injector.StartNetworkFaults());
        while (Now < endTime || (CountSteps() == 0 && Now < endTime + MaxTravelSeconds))
        {
            players[0].TakeStep();
            for (int i = 1; i < clients.Length; i++)
            {
                // The loop ends only because each step moves this client's own clock forward.
                while (clients[i].Host.Now < Now)
                {
                    players[i].TakeStep();
                }
            }

            ThrowOnError();
            if (Now >= restartTime)
            {
                // Infinity allows no second restart in this visit.
                restartTime = double.PositiveInfinity;
                RestartServer(isCrash: random.Next(2) == 0);
            }
        }

        string name = players[0].Destination.Name;
        stepsByDestination[name] = stepsByDestination.GetValueOrDefault(name) + CountSteps();
        if (CountSteps() == 0)
        {
            throw new InvalidOperationException($"No player has reached '{name}'.");
        }

        // Faults have to stop before the wait, because recovery is measured from the last fault.
        Array.ForEach(faultInjectors, static injector => injector.Stop());
        foreach (TestClient client in clients)
        {
            WaitUntilRecovered(client, faultInjectors[0].KeepsFramesIntact);
        }

        foreach (TestClient client in clients)
        {
            client.Host.Engine.Get<IAppReset>().ResetApp();
        }

        Advance(5);
        foreach (TestClient client in clients)
        {
            if (client.Host.OwnedObjectAndTweenCount > initialOwnedObjectAndTweenCount)
            {
                throw new InvalidOperationException($"{client.Host.OwnedObjectAndTweenCount - initialOwnedObjectAndTweenCount} objects and tweens still exist after all screens have closed.");
            }
        }

        int CountSteps() => players.Select((player, i) => player.StepsAtDestination - stepsBefore[i]).Sum();
    }

    /// <param name="isCrash">Whether the server ends without refunding pending bets and without saving.</param>
    private void RestartServer(bool isCrash)
    {
        if (isCrash)
        {
            Array.ForEach(clients, static client => client.Connection?.Abort());
        }
        else
        {
            server.Dispose();
        }

        // Keeps the old server for the jackpot comparison, which happens before another frame can
        // change either server.
        PracticeServer stoppedServer = server;
        server = new(server.Options) { AcceptsClients = false };
        // This delay runs on the new server's clock, which moves only with the first client's
        // frames.
        server.Clock.After(ServerDowntimeSeconds, () => server.AcceptsClients = true);
        GoldAudit.CompareJackpots(stoppedServer, server);
        Array.ForEach(clients, client => client.Server = server);
    }

    // Closes the game windows, which also ends autoplay. Then waits until no control waits for a reply and the balance is correct.
    private void WaitUntilRecovered(TestClient client, bool keepsFramesIntact)
    {
        // The array is complete before the first window closes, so closing cannot disturb the
        // search through the tree.
        foreach (GameWindow window in client.Host.Root.FindAll<GameWindow>().ToArray())
        {
            window.Close();
        }

        string problem = "";
        for (double waitedSeconds = 0; waitedSeconds < MaxRecoverySeconds; waitedSeconds++)
        {
            Advance(1);
            problem = FindProblem(client, keepsFramesIntact);
            // A clean result counts only from the sixth second on, since a late reply could still
            // cause a problem. Earlier clean results are checked again.
            if (problem.Length == 0 && waitedSeconds >= 5)
            {
                return;
            }
        }

        throw new InvalidOperationException($"{MaxRecoverySeconds} s after the last fault: {problem}");
    }

    private static string FindProblem(TestClient client, bool keepsFramesIntact)
    {
        if (client.Host.Root.FindAll<Control>().FirstOrDefault(static control => control.Waiting) is { } waitingControl)
        {
            return $"'{waitingControl.Node.Path}' is still waiting for a reply.";
        }

        // Balances are comparable only if frames were kept intact and the client is logged in over
        // an open session with an account. Otherwise an empty result means that only waiting
        // controls were checked.
        if (!keepsFramesIntact || !client.Session.loggedIn || client.Connection?.Session is not { IsOpen: true, Account: { } account })
        {
            return "";
        }

        long shownBalance = client.Host.Engine.Get<MoneyManager>().ShownBalance;
        return client.Session.chipBalance != account.Gold || shownBalance != account.Gold
            ? $"the player has {account.Gold} Gold on the server and {client.Session.chipBalance} in the client, which shows {shownBalance}."
            : "";
    }

    private void Advance(double seconds)
    {
        double end = Now + seconds;
        while (Now < end)
        {
            clients[0].Host.RunFrame();
            for (int i = 1; i < clients.Length; i++)
            {
                // Catches up frame by frame, so no client is behind the first one when the errors
                // are checked.
                while (clients[i].Host.Now < Now)
                {
                    clients[i].Host.RunFrame();
                }
            }
        }

        ThrowOnError();
    }

    private void ThrowOnError()
    {
        audit.CheckBalances(server);
        if (serverErrors.Count > 0)
        {
            // Reports the first error, as later ones may only be its consequences.
            throw new InvalidOperationException(serverErrors[0]);
        }

        foreach (TestClient client in clients)
        {
            client.Host.LogLines.Clear();
        }
    }

    public string StepReport => string.Join("\n\n", players.Select(static player => $"{player.AccountName} at {player.Destination.Name}:\n{string.Join('\n', player.Steps)}"));

    public double ElapsedSeconds => Now;

    /// <summary>Saves a picture of what each player sees, at half size.</summary>
    public void SavePictures(string folder)
    {
        Directory.CreateDirectory(folder);
        foreach ((int index, TestClient client) in clients.Index())
        {
            using SKBitmap picture = client.Host.Draw(0.5f);
            using FileStream file = File.Create(Path.Combine(folder, $"seed{seed}-window{index}.png"));
            picture.Encode(file, SKEncodedImageFormat.Png, 100);
        }
    }

    public void Dispose()
    {
        // Clients go before the server they use, and the first client, which drives the server's
        // time, goes last.
        foreach (TestClient client in clients.Reverse())
        {
            client.Dispose();
        }

        server.Dispose();
        // Must come last: an orderly shutdown of the server still saves its data.
        Directory.Delete(dataFolder, recursive: true);
    }
}
