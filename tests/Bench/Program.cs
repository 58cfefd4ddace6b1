using Korval.Bench;
using Korval.Kit;
using Korval.Look.Sheet;

// dotnet run -c Release --project tests/Bench [-- start|panel|frames|moments [NAME…]|link]
string? only = args.FirstOrDefault();
if (only == StartBench.Once)
{
    StartBench.Start();
    return 0;
}

if (only is null or "start")
{
    StartBench.Run();
}

if (only is null or "panel")
{
    PanelBench.Run();
}

if (only is null or "frames")
{
    using (TestHost host = new())
    {
        host.Show(ComponentSheet.Make());
        host.Advance(3);
        FrameBench.Run("component sheet", host);
        FrameBench.ByHand("component sheet", host);
    }

    using (TestClient client = TestClient.Whole(options: new() { Log = new() }))
    {
        client.LogIn();
        client.Host.Advance(3);
        FrameBench.Run("lobby at rest", client.Host);
        FrameBench.ByHand("lobby at rest", client.Host);
    }

    TableBench.Run();
}

if (only is null or "moments")
{
    MomentBench.Run([.. args.Skip(1)]);
}

if (only is null or "link")
{
    LinkBench.Run();
}

return 0;
