using Korval.Engine;
using Korval.Kit;
using Korval.Look.Sheet;
using Korval.Monkey;
using Microsoft.Extensions.Configuration;

// dotnet run --project tests/Monkey -- --seed N --minutes M [--faults true] [--unkind true] [--slow true] [--page ComponentSheet] [--scale 0.75] [--pictures FOLDER]
// dotnet run --project tests/Monkey -- --pairs true --seed N --minutes M [--unkind true] [--slow true] [--pictures FOLDER]
// dotnet run --project tests/Monkey -- --tour true --seed N --minutes M [--unkind true] [--slow true] [--windows 2] [--pictures FOLDER]
IConfiguration options = new ConfigurationBuilder().AddCommandLine(args).Build();
int seed = options.GetValue("seed", 1);
double minutes = options.GetValue("minutes", 10.0);
bool unkind = options.GetValue("unkind", false), slow = options.GetValue("slow", false);
if (options.GetValue("tour", false))
{
    return TakeTour();
}

if (options.GetValue("pairs", false))
{
    return MeetPairs();
}

bool sheet = options["page"] == ComponentSheet.Scene;

// Every other player has the layouts that a setting brings.
using TestClient client = sheet ? new() : TestClient.Whole(otherLayouts: seed % 2 == 0);
if (unkind)
{
    client.MeetAnUnkindServer(seed);
}

if (slow)
{
    client.MoveAway(seed);
}

TestHost host = client.Host;
using KeptPicture picture = new(host, options.GetValue("scale", 1f), options["pictures"]);
RandomPlayer player = new(host, seed);
SortedDictionary<string, int> visits = [];
host.Engine.Scenes.Loaded.Listen(scene => visits[scene] = visits.GetValueOrDefault(scene) + 1);
Faults? faults = null;
try
{
    Node? page = sheet ? host.Show(ComponentSheet.Make()) : null;
    host.Advance(2);
    int held = page == null ? host.StillHeld : 0;
    if (options.GetValue("faults", false))
    {
        faults = new(client, seed);
        faults.Begin();
    }

    while (host.Now < minutes * 60)
    {
        player.Act();
    }

    End(page);
    if (host.StillHeld > held)
    {
        throw new InvalidOperationException($"{host.StillHeld - held} things are still held after all has ended.");
    }

    Console.WriteLine($"Seed {seed}: {minutes} minutes without a complaint, {picture.Compared} pictures compared ({string.Join(", ", visits.Select(visit => $"{visit.Key} {visit.Value}"))}).");
    return 0;
}
catch (Exception fault)
{
    Console.Error.WriteLine($"Seed {seed}, after {host.Now:0} s: {fault}\n\nThe steps before:\n{string.Join('\n', player.Steps)}");
    return 1;
}

int TakeTour()
{
    using Tour tour = new(seed, minutes, options.GetValue("windows", 2), unkind, slow);
    try
    {
        string report = tour.Run();
        Console.WriteLine($"Seed {seed}: {minutes} minutes without a complaint.\n{report}");
        return 0;
    }
    catch (Exception fault)
    {
        Console.Error.WriteLine($"Seed {seed}, after {tour.Seconds:0} s: {fault}\n\nThe steps before:\n{tour.Steps}");
        if (options["pictures"] is { } folder)
        {
            tour.SavePictures(folder);
        }

        return 1;
    }
}

int MeetPairs()
{
    using Pairs pairs = new(seed, minutes, unkind, slow);
    try
    {
        Console.WriteLine($"Seed {seed}: {pairs.Run()} pairs without a complaint.");
        return 0;
    }
    catch (Exception fault)
    {
        Console.Error.WriteLine($"Seed {seed}, after {pairs.TestHost.Now:0} s: {fault}\n\nThe steps before:\n{string.Join('\n', pairs.Steps)}");
        if (options["pictures"] is { } folder)
        {
            pairs.SavePicture(Path.Combine(folder, $"pair-seed{seed}.png"));
        }

        return 1;
    }
}

// Back to where it began: the page is gone, or the client stands at its gate again.
void End(Node? page)
{
    if (page != null)
    {
        page.Destroy();
    }
    else
    {
        faults?.End();
        host.Engine.Get<Korval.Common.IAppReset>().ResetApp();
    }

    host.Advance(5);
}
