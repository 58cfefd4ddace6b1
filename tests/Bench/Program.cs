using System.Diagnostics;
using Korval.Bench;
using Korval.Engine.Sheet;
using Korval.Kit;

// dotnet run -c Release --project tests/Bench
Stopwatch start = Stopwatch.StartNew();
using (TestClient client = TestClient.Whole(options: new() { Log = new() }))
{
    client.LogIn();
    client.Host.Draw().Dispose();
    Console.WriteLine($"{"start to lobby",-26}  {start.ElapsedMilliseconds,8} ms");
    client.Host.Advance(3);
    FrameBench.Run("lobby", client.Host);
}

FrameBench.Run("component sheet", host => host.Show(ComponentSheet.Make()));
TableBench.Run();
LinkBench.Run();
return 0;
