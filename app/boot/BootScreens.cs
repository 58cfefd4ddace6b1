using Korval.Boot.Login;
using Korval.Boot.Panels;
using Korval.Boot.Start;
using Korval.Boot.Store;

namespace Korval.Boot;

/// <summary>Adds the start screen, the login, the message boxes of the whole client, and purchases.</summary>
public static class BootScreens
{
    /// <summary>The first screen. After the login it leads to the lobby.</summary>
    public const string StartSceneName = "Main";

    /// <summary>
    /// Starts loading the first picture. Called before the window opens, so that the window shows the picture from the beginning.
    /// </summary>
    public static void PrepareStartScreen(Host host) => StartScreen.Prepare(host);

    public static void Add(Host host)
    {
        Layers layers = host.Get<Layers>();
        AppPanels panels = host.Add(new AppPanels(layers));
        host.Add<IAppPanels>(panels);
        PlayerLogin login = host.Add(new PlayerLogin());
        host.Add<ILogin>(login);
        LoginPanel loginPanel = host.Add(new LoginPanel
        {
            LoginRequested = login.DoLogin,
            RegistrationRequested = login.DoReg,
            GuestLoginRequested = login.PlayNow,
            SocialLoginRequested = login.loginFacebook,
            PasswordRecoveryRequested = login.DoPassLost,
        });
        layers[Layer.Panels].Add(LoginLook.MakeNode(loginPanel, hasSocialLogin: host.TryGet<ISocialLogin>() != null));
        ScreenTransition screenTransition = new();
        StorePurchases purchases = host.Add(new StorePurchases());
        host.Add<IPurchases>(purchases);
        layers[Layer.Top].Add(screenTransition.MakeOverlay());

        // These components run until the client restarts.
        host.Root.Add(new Node("boot", Box.InParent(0, 0, 0, 0),
            panels,
            new CountryLookup(),
            new PasswordRecovery(),
            login,
            host.Add(new StartupCheck(panels.UpdateNoticeBox)),
            purchases,
            screenTransition));
        host.Scenes.Add(StartSceneName, StartScreen.MakeNode);
    }
}
