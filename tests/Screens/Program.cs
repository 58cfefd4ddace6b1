/*
 * Draws the selected gallery entries into PNG files in the folder given as the first argument.
 * Entries run in parallel, each with its own client: Prepare brings it to the wanted state, then a
 * film or a single picture is drawn and saved under the entry's name.
 */
using System.Diagnostics;
using Korval.Boot.Overlays;
using Korval.Common;
using Korval.Engine;
using Korval.Kit;
using Korval.Screens;
using SkiaSharp;

// dotnet run --project tests/Screens -- OUT [NAME…]
if (args.Length == 0)
{
    Console.Error.WriteLine($"Usage: OUT [NAME…]. Each NAME can be a part of one of these names: {string.Join(", ", Gallery.All.Select(entry => entry.Name))}");
    return 2;
}

Directory.CreateDirectory(args[0]);
// With only the folder given, each entry is selected. Otherwise one matching name part is enough,
// in any letter case.
List<GalleryEntry> selectedEntries = [.. Gallery.All.Where(entry => args.Length == 1 || args.Skip(1).Any(name => entry.Name.Contains(name, StringComparison.OrdinalIgnoreCase)))];
int failureCount = 0;
Parallel.ForEach(selectedEntries, entry =>
{
    Stopwatch stopwatch = Stopwatch.StartNew();
    try
    {
        using TestClient client = entry.UsesFullClient ? TestClient.CreateFullClient() : CreateClientWithFlyingCoins();
        entry.Prepare(client);
        using SKBitmap picture = entry.Film?.DrawFrames(client.Host) ?? client.Host.Draw();
        using FileStream file = File.Create(Path.Combine(args[0], entry.Name + ".png"));
        picture.Encode(file, SKEncodedImageFormat.Png, 100);
        Console.WriteLine($"{entry.Name}.png  {stopwatch.ElapsedMilliseconds} ms");
    }
    catch (Exception exception)
    {
        // Entries fail on several threads at once, hence the atomic count. The others carry on.
        Interlocked.Increment(ref failureCount);
        Console.Error.WriteLine($"{entry.Name}: {exception}");
    }
});
// A selection that matches nothing also counts as failure.
return failureCount == 0 && selectedEntries.Count > 0 ? 0 : 1;

// Adds the flying coins to the shared services, because many games use them to show a result.
static TestClient CreateClientWithFlyingCoins()
{
    TestClient client = new();
    Node coins = new("coins", Box.FillParent, new FlyingCoins());
    client.Host.Engine.Get<Layers>()[Layer.Notices].Add(coins);
    client.Host.Engine.Add<ICoins>(coins.Get<FlyingCoins>());
    return client;
}
