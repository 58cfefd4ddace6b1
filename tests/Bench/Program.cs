/*
 * Runs the benchmark named by the first argument, or all of them in turn if there is none.
 */
using Korval.Bench;
using Korval.Kit;
using Korval.Look.Sheet;

// dotnet run -c Release --project tests/Bench [-- start|panel|frames|moments [NAME…]|link]
string? selectedBenchmark = args.FirstOrDefault();
// StartBench starts this program again with this argument and parses its output as two numbers, so
// nothing else may be printed here.
if (selectedBenchmark == StartBench.SingleStartArgument)
{
    StartBench.RunSingleStart();
    return 0;
}

if (selectedBenchmark is null or "start")
{
    StartBench.Run();
}

if (selectedBenchmark is null or "panel")
{
    PanelBench.Run();
}

if (selectedBenchmark is null or "frames")
{
    using (TestHost host = new())
    {
        host.Show(ComponentSheet.MakeNode());
        host.Advance(3);
        FrameBench.MeasureIncrementalDrawing("component sheet", host);
        FrameBench.CompareWithSkia("component sheet", host);
    }

    using (TestClient client = TestClient.CreateFullClient(options: new() { Log = new() }))
    {
        client.LogIn();
        client.Host.Advance(3);
        FrameBench.MeasureIncrementalDrawing("idle lobby", client.Host);
        FrameBench.CompareWithSkia("idle lobby", client.Host);
    }

    TableBench.Run();
}

if (selectedBenchmark is null or "moments")
{
    // Without further names the list is empty, which measures all entries. GalleryBench leaves its
    // own SliceRenderer.DrawInParallel set, so the frame benchmarks have to run before it.
    GalleryBench.Run([.. args.Skip(1)]);
}

if (selectedBenchmark is null or "link")
{
    MessageBench.Run();
}

return 0;
