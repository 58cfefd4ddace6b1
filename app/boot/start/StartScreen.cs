using Korval.Boot.Login;
using static Korval.Engine.Box;

namespace Korval.Boot.Start;

/// <summary>The start screen: connects to the server, checks for maintenance and new versions, then opens the login panel.</summary>
internal sealed class StartScreen : Component
{
    private const double MaxStartupCheckSeconds = 3, MaxPictureLoadingSeconds = 2;
    private const string ConnectingText = "Đang kết nối máy chủ";
    private LoadingBar loadingBar = null!;

    public static Node MakeNode()
    {
        StartScreen screen = new();
        return Ui.Group(BootScreens.StartSceneName, FillParent,
            new ColourFill(Palette.Night),
            Ui.Picture("gate", FillParent, "places/gate"),
            LoadingBar.MakeNode(out screen.loadingBar),
            screen);
    }

    /// <summary>Starts loading the screen's picture and the encryption key of the saved login data.</summary>
    public static void Prepare(Host host)
    {
        host.Pictures.Preload(("places/gate", Host.CanvasWidth, Host.CanvasHeight));
        host.Preferences.PreloadEncryptionKey();
    }

    protected override void OnStart() => UntilDestroyed.Run(ConnectAndShowLogin());

    private IEnumerator<Wait> ConnectAndShowLogin()
    {
        loadingBar.Node.Alpha = 0;
        loadingBar.Node.FadeTo(1, 0.2).With(delay: 0.3); // the loading bar stays hidden if everything is ready sooner
        loadingBar.Show(ConnectingText, 0.4f);
        GameSocket socket = Host.Get<RequestSender>().Socket;
        Routine connectRoutine = UntilDestroyed.Run(socket.Connect());
        string shownAction = "";
        yield return Wait.Until(() =>
        {
            if (Host.Get<AppUtil>().Settings.GetServerStartProblem() is var requiredAction && requiredAction != shownAction)
            {
                shownAction = requiredAction;
                loadingBar.Show(requiredAction.Length > 0 ? requiredAction : ConnectingText, 0.4f);
            }

            return connectRoutine.Done;
        });
        if (!socket.IsConnected)
        {
            yield break; // a message box has informed the player and offers to reconnect
        }

        loadingBar.Show("Đang kiểm tra phiên bản", 0.8f);
        PlayerLogin login = Host.Get<PlayerLogin>();
        login.RequestLoginData();
        StartupCheck check = Host.Get<StartupCheck>();
        bool hasPassed = false;
        check.Run(() => hasPassed = true);
        double endTime = Host.Now + MaxStartupCheckSeconds; // if the server does not reply, the player can log in anyway
        yield return Wait.Until(() => hasPassed || Host.Now > endTime && !check.IsNoticeOpen);

        endTime = Host.Now + MaxPictureLoadingSeconds;

        // The login panel opens after the screen's picture has been loaded.
        yield return Wait.Until(() => Host.Pictures.PendingCount == 0 || Host.Now > endTime);
        yield return Wait.Until(() => !Host.Panes.OpenPanes.Any()); // the player first reads and closes the server's messages
        loadingBar.Node.FadeTo(0, 0.12);
        login.OpenLogin();
        Host.Log.Debug("The login panel has been opened.");
        yield return Wait.NextFrame;
        yield return Wait.NextFrame; // by now the login panel has requested its own pictures

        // While the player types, the images of the next screen are prepared.
        Host.Scenes.PreloadPictures(SceneNames.Lobby);
        Host.Pictures.Preload(("places/loading", Host.CanvasWidth, Host.CanvasHeight));
    }
}
