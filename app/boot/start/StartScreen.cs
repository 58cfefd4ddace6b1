using Korval.Boot.Login;
using static Korval.Engine.Box;

namespace Korval.Boot.Start;

/// <summary>The gate: links up, asks for news of maintenance and versions, then lets the player in.</summary>
internal sealed class StartScreen : Component
{
    private const double LongestCheck = 3, LongestPicture = 2;
    private const string Connecting = "Đang kết nối máy chủ";
    private LoadingBar loading = null!;

    public static Node Make()
    {
        StartScreen screen = new();
        return Ui.Group(BootScreens.Main, All,
            new Shade(Palette.Night),
            Ui.Picture("gate", All, "places/gate"),
            LoadingBar.Make(out screen.loading),
            screen);
    }

    /// <summary>Begins what the first moments need: the picture of the gate, and the secrets for the login.</summary>
    public static void Prepare(Host host)
    {
        host.Pictures.Prepare(("places/gate", Host.CanvasWidth, Host.CanvasHeight));
        host.Preferences.UnlockSecrets();
    }

    protected override void OnStart() => UntilDestroyed.Run(Begin());

    private IEnumerator<Wait> Begin()
    {
        loading.Node.Alpha = 0;
        loading.Node.FadeTo(1, 0.2).With(delay: 0.3); // a quick start needs no word of what it does
        loading.Show(Connecting, 0.4f);
        GameSocket socket = Host.Get<RequestSender>().Socket;
        Routine connecting = UntilDestroyed.Run(socket.Connect());
        string obstacle = "";
        yield return Wait.Until(() =>
        {
            if (Host.Get<AppUtil>().Settings.Obstacle() is var now && now != obstacle)
            {
                obstacle = now;
                loading.Show(now.Length > 0 ? now : Connecting, 0.4f);
            }

            return connecting.Done;
        });
        if (!socket.IsConnected)
        {
            yield break; // the player has been told, and starts anew from there
        }

        loading.Show("Đang kiểm tra phiên bản", 0.8f);
        PlayerLogin login = Host.Get<PlayerLogin>();
        login.AskAddresses();
        StartupCheck check = Host.Get<StartupCheck>();
        bool passed = false;
        check.Run(() => passed = true);
        double end = Host.Now + LongestCheck; // a server that does not answer keeps nobody out
        yield return Wait.Until(() => passed || Host.Now > end && !check.HasNews);

        end = Host.Now + LongestPicture;
        yield return Wait.Until(() => Host.Pictures.Pending == 0 || Host.Now > end); // first the gate, then its panel
        yield return Wait.Until(() => !Host.Panes.All.Any()); // what the server has said is read first
        loading.Node.FadeTo(0, 0.12);
        login.showLogPanel("log");
        Host.Log.Debug("The gate is open.");

        // The player types: time to make what comes next.
        Host.Scenes.Prepare(SceneNames.Lobby);
        Host.Pictures.Prepare(("places/loading", Host.CanvasWidth, Host.CanvasHeight));
    }
}
