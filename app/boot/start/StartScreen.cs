using Korval.Boot.Login;
using static Korval.Engine.Box;

namespace Korval.Boot.Start;

/// <summary>The gate: links up, asks for news of maintenance and versions, then lets the player in.</summary>
internal sealed class StartScreen : Component
{
    private const double MaxStartupCheckSeconds = 3, MaxPictureLoadingSeconds = 2;
    private const string ConnectingText = "Đang kết nối máy chủ";
    private LoadingBar loadingBar = null!;

    public static Node Make()
    {
        StartScreen screen = new();
        return Ui.Group(BootScreens.StartSceneName, FillParent,
            new ColourFill(Palette.Night),
            Ui.Picture("gate", FillParent, "places/gate"),
            LoadingBar.Make(out screen.loadingBar),
            screen);
    }

    /// <summary>Begins what the first moments need: the picture of the gate, and the secrets for the login.</summary>
    public static void Prepare(Host host)
    {
        host.Pictures.Preload(("places/gate", Host.CanvasWidth, Host.CanvasHeight));
        host.Preferences.UnlockSecrets();
    }

    protected override void OnStart() => UntilDestroyed.Run(ConnectAndShowLogin());

    private IEnumerator<Wait> ConnectAndShowLogin()
    {
        loadingBar.Node.Alpha = 0;
        loadingBar.Node.FadeTo(1, 0.2).With(delay: 0.3); // a quick start needs no word of what it does
        loadingBar.Show(ConnectingText, 0.4f);
        GameSocket socket = Host.Get<RequestSender>().Socket;
        Routine connecting = UntilDestroyed.Run(socket.Connect());
        string obstacle = "";
        yield return Wait.Until(() =>
        {
            if (Host.Get<AppUtil>().Settings.GetRequiredAction() is var now && now != obstacle)
            {
                obstacle = now;
                loadingBar.Show(now.Length > 0 ? now : ConnectingText, 0.4f);
            }

            return connecting.Done;
        });
        if (!socket.IsConnected)
        {
            yield break; // the player has been told, and starts anew from there
        }

        loadingBar.Show("Đang kiểm tra phiên bản", 0.8f);
        PlayerLogin login = Host.Get<PlayerLogin>();
        login.RequestLoginData();
        StartupCheck check = Host.Get<StartupCheck>();
        bool passed = false;
        check.Run(() => passed = true);
        double end = Host.Now + MaxStartupCheckSeconds; // a server that does not answer keeps nobody out
        yield return Wait.Until(() => passed || Host.Now > end && !check.IsNoticeOpen);

        end = Host.Now + MaxPictureLoadingSeconds;
        yield return Wait.Until(() => Host.Pictures.PendingCount == 0 || Host.Now > end); // first the gate, then its panel
        yield return Wait.Until(() => !Host.Panes.OpenPanes.Any()); // what the server has said is read first
        loadingBar.Node.FadeTo(0, 0.12);
        login.showLogPanel("log");
        Host.Log.Debug("The gate is open.");

        // The player types: time to make what comes next.
        Host.Scenes.PreparePictures(SceneNames.Lobby);
        Host.Pictures.Preload(("places/loading", Host.CanvasWidth, Host.CanvasHeight));
    }
}
