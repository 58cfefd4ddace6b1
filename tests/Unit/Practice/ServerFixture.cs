using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>A practice server in bare frames. It must not stumble: an error in its log fails the test.</summary>
public abstract class ServerFixture : IDisposable
{
    protected PracticeServer server;
    private readonly List<string> errors = [];

    protected ServerFixture(int seed) : this(new PracticeOptions { RandomSeed = seed }) { }

    /// <param name="options">A data folder goes with the test.</param>
    protected ServerFixture(PracticeOptions options)
    {
        Log log = new();
        log.LineWritten += line => errors.AddRange(TestHost.IsFault(line) && !(OddRequests && line.Exception is InvalidFrameException) ? [line.Text] : []);
        server = new(options with { Log = log, HashRounds = 1 });
    }

    /// <summary>It has no time for anything; another one runs on with what it has saved.</summary>
    protected void Kill() => server = new(server.Options);

    /// <summary>Some of them end too early on purpose.</summary>
    protected bool OddRequests { get; set; }

    /// <summary>A fault that the test has provoked.</summary>
    protected void ForgetError() => errors.Remove(Assert.Single(errors));

    public void Dispose()
    {
        server.Dispose();
        if (server.Options.DataFolder is { } folder)
        {
            Directory.Delete(folder, recursive: true);
        }

        Assert.Empty(errors);
        GC.SuppressFinalize(this);
    }
}
