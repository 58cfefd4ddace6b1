using Korval.Common;
using Korval.Engine;

namespace Korval.Games;

/// <summary>Puts the client together: its services, its screens and the games that are there.</summary>
public static class KorvalClient
{
    public static void Add(Host host, ServerSettings settings)
    {
        host.Add(new SessionData());
        host.Add(new AppUtil(host, settings));
        host.Add(new GameRegistry(host));
    }
}
