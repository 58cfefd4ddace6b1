using Korval.Boot.Chat;
using Korval.Common;
using Korval.Engine;

namespace Korval.Games;

/// <summary>Puts the client together: its services, its screens and the games that are there.</summary>
public sealed class KorvalClient(Host host, ServerSettings settings) : IAppReset
{
    private Layers? layers;

    /// <summary>Everything anew, from the first screen on.</summary>
    public void Start()
    {
        host.Add<IAppReset>(this);
        host.Add(layers = new Layers(host));
        host.Add(new SessionData());
        host.Add(new AppUtil(host, settings));
        host.Add(new GameRegistry(host));
        host.Add(new Doors(host));

        // One line for each part of the portal and each game.
        ChatScreens.Add(host);
    }

    public void ResetApp()
    {
        host.Get<AppUtil>().requestSender?.Dispose();
        host.Scenes.Current?.Destroy();
        layers?.Destroy();
        Start();
    }
}
