using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Practice;

/// <summary>Starts a practice server for tests that send frames to it directly. An error in the server's log fails the test.</summary>
public abstract class ServerFixture : IDisposable
{
    protected PracticeServer server;
    private readonly List<string> errors = [];

    protected ServerFixture(int seed) : this(new PracticeOptions { RandomSeed = seed }) { }

    /// <param name="options">If they contain a data folder, it is deleted after the test.</param>
    protected ServerFixture(PracticeOptions options)
    {
        Log log = new();
        log.LineWritten += line => errors.AddRange(TestHost.IsError(line) && !(AllowsInvalidRequests && line.Exception is InvalidFrameException) ? [line.Text] : []);
        server = new(options with { Log = log, PasswordHashRounds = 1 });
    }

    /// <summary>Replaces the server by a new one, which continues with the saved data. The old server is not shut down, as in a crash.</summary>
    protected void RestartAfterCrash() => server = new(server.Options);

    /// <summary>Whether the test sends requests that end too early. The errors that these requests cause are then ignored.</summary>
    protected bool AllowsInvalidRequests { get; set; }

    /// <summary>Checks that the test has caused exactly one error, and removes it.</summary>
    protected void RemoveExpectedError() => errors.Remove(Assert.Single(errors));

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
