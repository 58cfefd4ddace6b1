using Xunit.Sdk;
using Xunit.v3;

// Each test creates its own client and server, so all tests can run in parallel.
[assembly: Parallelization(Mode = ParallelMode.All)]

// The output of a failed test contains the warnings from the log.
[assembly: CaptureConsole]
