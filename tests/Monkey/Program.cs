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
bool usesUnusualServer = options.GetValue("unkind", false), isSlow = options.GetValue("slow", false);
if (options.GetValue("tour", false))
{
    return RunTour();
}

if (options.GetValue("pairs", false))
{
    return RunPairTest();
}

bool showsComponentSheet = options["page"] == ComponentSheet.Scene;

// Even seeds use the alternative layouts.
using TestClient client = showsComponentSheet ? new() : TestClient.CreateFullClient(usesAlternativeLayouts: seed % 2 == 0);
if (usesUnusualServer)
{
    client.UseUnusualServer(seed);
}

if (isSlow)
{
    client.UseSlowConnection(seed);
}

TestHost host = client.Host;
using DrawingCheck drawingCheck = new(host, options.GetValue("scale", 1f), options["pictures"]);
Random random = new(seed);
RandomPlayer player = new(host, seed)
{
    // Rarely opens mini games. Otherwise their windows would block the lobby nearly all the time.
    ShouldAvoid = control => control.Node is { Name: "button", Parent.Name: "floating" } && random.Next(5) > 0,
};
SortedDictionary<string, int> stepsByScene = [];
FaultInjector? faultInjector = null;
try
{
    Node? page = showsComponentSheet ? host.Show(ComponentSheet.MakeNode()) : null;
    host.Advance(2);
    int initialActiveItemCount = page == null ? host.OwnedObjectAndTweenCount : 0;
    if (options.GetValue("faults", false))
    {
        faultInjector = new(client, seed);
        faultInjector.Start();
    }

    while (host.Now < minutes * 60)
    {
        player.TakeStep();
        stepsByScene[host.Engine.Scenes.CurrentName] = stepsByScene.GetValueOrDefault(host.Engine.Scenes.CurrentName) + 1;
    }

    CloseScreens(page);
    if (host.OwnedObjectAndTweenCount > initialActiveItemCount)
    {
        throw new InvalidOperationException($"{host.OwnedObjectAndTweenCount - initialActiveItemCount} objects and tweens still exist after all screens have closed.");
    }

    Console.WriteLine($"Seed {seed}: no errors in {minutes} minutes, {drawingCheck.ComparisonCount} pictures compared. Steps on each screen: {string.Join(", ", stepsByScene.Select(static entry => $"{entry.Key} {entry.Value}"))}.");
    return 0;
}
catch (Exception exception)
{
    Console.Error.WriteLine($"Seed {seed}, after {host.Now:0} s: {exception}\n\nThe latest steps:\n{string.Join('\n', player.Steps)}");
    return 1;
}

int RunTour()
{
    using ScreenTour tour = new(seed, minutes, options.GetValue("windows", 2), usesUnusualServer, isSlow);
    try
    {
        string report = tour.Run();
        Console.WriteLine($"Seed {seed}: no errors in {minutes} minutes.\n{report}");
        return 0;
    }
    catch (Exception exception)
    {
        Console.Error.WriteLine($"Seed {seed}, after {tour.ElapsedSeconds:0} s: {exception}\n\nThe latest steps:\n{tour.StepReport}");
        if (options["pictures"] is { } folder)
        {
            tour.SavePictures(folder);
        }

        return 1;
    }
}

int RunPairTest()
{
    using FeaturePairTest pairTest = new(seed, minutes, usesUnusualServer, isSlow);
    try
    {
        Console.WriteLine($"Seed {seed}: no errors in {pairTest.Run()} pairs.");
        return 0;
    }
    catch (Exception exception)
    {
        Console.Error.WriteLine($"Seed {seed}, after {pairTest.TestHost.Now:0} s: {exception}\n\nThe latest steps:\n{string.Join('\n', pairTest.Steps)}");
        if (options["pictures"] is { } folder)
        {
            pairTest.SavePicture(Path.Combine(folder, $"pair-seed{seed}.png"));
        }

        return 1;
    }
}

// Ends everything that the test has opened: removes the page, or resets the complete client to its start screen.
void CloseScreens(Node? page)
{
    if (page != null)
    {
        page.Destroy();
    }
    else
    {
        faultInjector?.Stop();
        host.Engine.Get<Korval.Common.IAppReset>().ResetApp();
    }

    host.Advance(5);
}
