using Xunit.Sdk;
using Xunit.v3;

// Each test makes its own client and server, so that none has to wait for another.
[assembly: Parallelization(Mode = ParallelMode.All)]
