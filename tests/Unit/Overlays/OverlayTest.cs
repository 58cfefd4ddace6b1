using Korval.Boot.Overlays;
using Korval.Common;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Overlays;

/// <summary>A player who is logged in, on a bare screen with everything that may open over it.</summary>
public abstract class OverlayTest : IDisposable
{
    private readonly int heldBefore;

    protected OverlayTest()
    {
        Client.LogIn();
        heldBefore = Host.StillHeld;
        OverlayScreens.Add(Host.Engine);
        Host.Frame();
        Client.Host.Engine.Get<ILogin>().LoggedIn.Raise(Client.Session.userId);
    }

    protected TestClient Client { get; } = new();
    protected TestHost Host => Client.Host;
    protected List<string> Said => Client.Panels.Said;

    /// <summary>Names of the requests that the server gets from now on, with what a reader makes of them.</summary>
    protected List<string> Watch(string command, Func<IncomingMessage, string> read, string? refusal = null)
    {
        List<string> seen = [];
        Client.Server.OnPlayerCommand(command, (session, request) =>
        {
            seen.Add(read(request));
            if (refusal != null)
            {
                throw new RefusedException(refusal);
            }

            session.Reply(command);
        });
        return seen;
    }

    protected string Text(string path) => Host.Find(path).Get<Label>().PlainText;

    /// <summary>Nothing goes on after the app's end, whatever the test has left open.</summary>
    public void Dispose()
    {
        Host.Engine.Root.DestroyChildren();
        Assert.Equal(heldBefore, Host.StillHeld);
        Client.Dispose();
        GC.SuppressFinalize(this);
    }
}
