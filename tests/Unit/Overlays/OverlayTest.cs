using Korval.Boot.Overlays;
using Korval.Common;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Overlays;

/// <summary>Tests with a logged-in player on an empty screen, over which panels and effects open.</summary>
public abstract class OverlayTest : IDisposable
{
    private readonly int initialActiveItemCount;

    protected OverlayTest()
    {
        Client.LogIn();
        initialActiveItemCount = Host.OwnedObjectAndTweenCount;
        OverlayScreens.Add(Host.Engine);
        Host.RunFrame();
        Client.Host.Engine.Get<ILogin>().LoggedIn.Raise(Client.Session.userId);
    }

    protected TestClient Client { get; } = new();
    protected TestHost Host => Client.Host;
    protected List<string> Messages => Client.Panels.ShownTexts;

    /// <summary>
    /// Replies to all requests with this command. The returned list receives
    /// the result of <paramref name="read"/> for each request.
    /// </summary>
    /// <param name="refusal">The error message with which the requests are refused; null grants them.</param>
    protected List<string> RecordRequests(string command, Func<IncomingMessage, string> read, string? refusal = null)
    {
        List<string> results = [];
        Client.Server.OnPlayerCommand(command, (session, request) =>
        {
            results.Add(read(request));
            if (refusal != null)
            {
                throw new RefusedException(refusal);
            }

            session.Reply(command);
        });
        return results;
    }

    protected string GetText(string path) => Host.Find(path).Get<Label>().PlainText;

    /// <summary>Fails if a routine, tween or subscription is still active after all nodes have been destroyed.</summary>
    public void Dispose()
    {
        Host.Engine.Root.DestroyChildren();
        Assert.Equal(initialActiveItemCount, Host.OwnedObjectAndTweenCount);
        Client.Dispose();
        GC.SuppressFinalize(this);
    }
}
