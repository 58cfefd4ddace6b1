using Korval.Boot.Login;
using Korval.Boot.Panels;
using Korval.Boot.Start;
using Korval.Boot.Store;

namespace Korval.Boot;

/// <summary>The way in: the gate, the login, the boxes that every screen shows, and purchases.</summary>
public static class BootScreens
{
    /// <summary>The first screen. It leads into the lobby.</summary>
    public const string StartSceneName = "Main";

    /// <summary>Can be called before the window is open, so that the first picture comes with it.</summary>
    public static void Prepare(Host host) => StartScreen.Prepare(host);

    public static void Add(Host host)
    {
        Layers layers = host.Get<Layers>();
        AppPanels panels = host.Add(new AppPanels(layers));
        host.Add<IAppPanels>(panels);
        PlayerLogin login = host.Add(new PlayerLogin());
        host.Add<ILogin>(login);
        LoginPanel loginPanel = host.Add(new LoginPanel());
        layers[Layer.Panels].Add(LoginLook.Make(loginPanel, hasSocialLogin: host.TryGet<ISocialLogin>() != null));
        ScreenTransition change = new();
        StorePurchases purchases = host.Add(new StorePurchases());
        host.Add<IPurchases>(purchases);
        layers[Layer.Top].Add(change.MakeOverlay());

        // What runs as long as the client does.
        host.Root.Add(new Node("boot", Box.InParent(0, 0, 0, 0),
            panels,
            new CountryLookup(),
            login,
            host.Add(new StartupCheck(panels.VersionBox)),
            purchases,
            change));
        host.Scenes.Add(StartSceneName, StartScreen.Make);
    }
}
