using Korval.Boot.Panels;

namespace Korval.Boot.Start;

/// <summary>
/// Asks the server whether it is under maintenance, and if not, whether there is a newer client: at the start, and each
/// time that the player comes back into the lobby.
/// </summary>
internal sealed class StartupCheck(NoticeBox box) : Component
{
    private const string PackageId = "korval.desktop";
    private string scene = "";
    private Routine? again;

    protected override void OnCreated() => Host.Scenes.Loaded.Listen(UntilDestroyed, OnScene);

    private void OnScene(string name)
    {
        again?.Stop(); // nobody is stopped on his way to a table
        if (name == SceneNames.Lobby && scene is not ("" or BootScreens.Main))
        {
            again = UntilDestroyed.After(1, () => Run());
        }

        scene = name;
    }

    /// <summary>The player has news to read before he goes on.</summary>
    public bool HasNews => box.IsOpen;

    /// <param name="passed">Told when the player may go on; never while the server demands something first.</param>
    public void Run(Action? passed = null)
    {
        if (!Host.Get<RequestSender>().Socket.IsConnected)
        {
            return;
        }

        this.SendAside(new OutgoingRequest("APP.MAINTAIN").WriteString(AppUtil.PlatformName).WriteString(AppUtil.PlatformTag), reply =>
        {
            (string flag, string kind, string message) = (reply.ReadString(), reply.ReadString(), reply.ReadString());
            if (flag == "1")
            {
                ShowMaintenance(message, required: kind != "0", passed);
            }
            else
            {
                AskForNewVersion(passed);
            }
        }, passed);
    }

    private void AskForNewVersion(Action? passed) => this.SendAside(
        new OutgoingRequest("APP.NEW_VERSION").WriteString(AppUtil.PlatformName).WriteString(AppUtil.PlatformTag).WriteString(PackageId).WriteString(AppUtil.AppVersion),
        reply =>
        {
            (string flag, string kind, string message, string address) = (reply.ReadString(), reply.ReadString(), reply.ReadString(), reply.ReadString());
            if (flag == "1")
            {
                ShowUpdate(message, address, required: kind != "0", passed);
            }
            else
            {
                passed?.Invoke();
            }
        },
        passed);

    private void ShowMaintenance(string message, bool required, Action? passed) => box.Show(required
        ? new("Bảo trì", message) { Act = "Thử lại", Acted = Host.Get<IAppReset>().ResetApp, Closable = false }
        : new("Bảo trì", message) { Act = "Đã hiểu", Acted = passed, Declined = passed });

    private void ShowUpdate(string message, string address, bool required, Action? passed) => box.Show(new("Cập nhật", message)
    {
        Act = "Cập nhật",
        Acted = () => Host.Browse(address),
        StaysOpen = true,
        Back = required ? "" : "Để sau",
        Declined = passed,
        Closable = !required,
    });
}
