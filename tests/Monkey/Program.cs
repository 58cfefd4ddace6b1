using Korval.Engine;
using Korval.Engine.Sheet;
using Korval.Kit;
using Microsoft.Extensions.Configuration;

// dotnet run --project tests/Monkey -- --seed N --minutes M
IConfiguration options = new ConfigurationBuilder().AddCommandLine(args).Build();
int seed = options.GetValue("seed", 1);
double minutes = options.GetValue("minutes", 10.0);

using TestHost host = new();
RandomPlayer player = new(host, seed);
try
{
    Node page = host.Show(ComponentSheet.Make());
    while (host.Now < minutes * 60)
    {
        player.Act();
        if (host.Lines.FirstOrDefault(line => line.Level == LogLevel.Error) is { Text: { } error })
        {
            throw new InvalidOperationException(error);
        }
    }

    page.Destroy();
    host.Advance(5);
    if (host.StillHeld > 0)
    {
        throw new InvalidOperationException($"{host.StillHeld} things are still held after the page has ended.");
    }

    Console.WriteLine($"Seed {seed}: {minutes} minutes without a complaint.");
    return 0;
}
catch (Exception fault)
{
    Console.Error.WriteLine($"Seed {seed}, after {host.Now:0} s: {fault}\n\nThe steps before:\n{string.Join('\n', player.Steps)}");
    return 1;
}
