using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>A practice server in bare frames. It must not stumble: an error in its log fails the test.</summary>
public abstract class ServerFixture : IDisposable
{
    protected readonly PracticeServer server;
    private readonly List<string> errors = [];

    protected ServerFixture(int seed)
    {
        Log log = new();
        log.Written += line => errors.AddRange(TestHost.IsFault(line) && !(OddRequests && line.Fault is ShortFrameException) ? [line.Text] : []);
        server = new(new() { Seed = seed, Log = log });
    }

    /// <summary>Some of them end too early on purpose.</summary>
    protected bool OddRequests { get; set; }

    /// <summary>A fault that the test has provoked.</summary>
    protected void ForgetError() => errors.Remove(Assert.Single(errors));

    public void Dispose()
    {
        server.Dispose();
        Assert.Empty(errors);
        GC.SuppressFinalize(this);
    }
}
