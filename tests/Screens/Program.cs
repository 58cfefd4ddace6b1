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
    Console.Error.WriteLine($"Usage: OUT [NAME…]. Names (a part is enough): {string.Join(", ", Gallery.All.Select(entry => entry.Name))}");
    return 2;
}

Directory.CreateDirectory(args[0]);
List<Entry> wanted = [.. Gallery.All.Where(entry => args.Length == 1 || args.Skip(1).Any(name => entry.Name.Contains(name, StringComparison.OrdinalIgnoreCase)))];
int failed = 0;
Parallel.ForEach(wanted, entry =>
{
    Stopwatch watch = Stopwatch.StartNew();
    try
    {
        using TestClient client = entry.Whole ? TestClient.Whole() : WithCoins();
        entry.Arrange(client);
        using SKBitmap picture = entry.Film?.Take(client.Host) ?? client.Host.Draw();
        using FileStream file = File.Create(Path.Combine(args[0], entry.Name + ".png"));
        picture.Encode(file, SKEncodedImageFormat.Png, 100);
        Console.WriteLine($"{entry.Name}.png  {watch.ElapsedMilliseconds} ms");
    }
    catch (Exception fault)
    {
        Interlocked.Increment(ref failed);
        Console.Error.WriteLine($"{entry.Name}: {fault}");
    }
});
return failed == 0 && wanted.Count > 0 ? 0 : 1;

// A result without the money that flies would be half of it.
static TestClient WithCoins()
{
    TestClient client = new();
    Node coins = new("coins", Box.FillParent, new FlyingCoins());
    client.Host.Engine.Get<Layers>()[Layer.Notices].Add(coins);
    client.Host.Engine.Add<ICoins>(coins.Get<FlyingCoins>());
    return client;
}
