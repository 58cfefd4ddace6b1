using System.Diagnostics;
using Korval.Bench;
using Korval.Engine.Sheet;
using Korval.Kit;

// dotnet run -c Release --project tests/Bench
if (args is [StartBench.Once])
{
    StartBench.Start();
    return 0;
}

if (args.Length == 0) StartBench.Run();
Stopwatch start = Stopwatch.StartNew();
using (TestHost host = new())
{
    host.Show(ComponentSheet.Make());
    host.Draw().Dispose();
    Console.WriteLine($"start to first picture      {start.ElapsedMilliseconds,8} ms");
}

FrameBench.Run("component sheet", host => host.Show(ComponentSheet.Make()));
using (TestClient client = TestClient.Whole(options: new() { Log = new() }))
{
    client.LogIn();
    client.Host.Advance(3);
    FrameBench.Run("lobby", client.Host);
}

TableBench.Run();
LinkBench.Run();
return 0;
