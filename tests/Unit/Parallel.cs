using Xunit.Sdk;
using Xunit.v3;

// Each test makes its own client and server, so that none has to wait for another.
[assembly: Parallelization(Mode = ParallelMode.All)]

// A failing test shows what the log has warned of.
[assembly: CaptureConsole]
