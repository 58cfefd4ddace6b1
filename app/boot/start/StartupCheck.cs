using Korval.Boot.Panels;

namespace Korval.Boot.Start;

/// <summary>
/// Asks the server whether it is under maintenance and whether there is a newer version of the client. Runs at start-up and
/// each time the player returns to the lobby.
/// </summary>
internal sealed class StartupCheck(NoticeBox box) : Component
{
    private const string PackageId = "korval.desktop";
    private string previousScene = "";
    private Routine? nextCheckRoutine;

    protected override void OnCreated() => Host.Scenes.Loaded.Listen(UntilDestroyed, OnSceneLoaded);

    private void OnSceneLoaded(string name)
    {
        nextCheckRoutine?.Stop(); // a player who has already left the lobby again is not interrupted
        if (name == SceneNames.Lobby && previousScene is not ("" or BootScreens.StartSceneName))
        {
            nextCheckRoutine = UntilDestroyed.After(1, () => Run());
        }

        previousScene = name;
    }

    /// <summary>Whether a message about maintenance or a new version is open.</summary>
    public bool IsNoticeOpen => box.IsOpen;

    /// <param name="onPassed">Called when the player can continue, even if the server has not replied. Not called while the server is
    /// closed for maintenance or requires an update.</param>
    public void Run(Action? onPassed = null)
    {
        if (!Host.Get<RequestSender>().Socket.IsConnected)
        {
            return;
        }

        this.SendInBackground(new OutgoingRequest("APP.MAINTAIN").WriteString(AppUtil.PlatformName).WriteString(AppUtil.PlatformTag), reply =>
        {
            string flag = reply.ReadString();
            string kind = reply.ReadString();
            string message = reply.ReadString();
            if (flag == "1")
            {
                ShowMaintenanceNotice(message, isServerClosed: kind != "0", onPassed);
            }
            else
            {
                CheckForNewVersion(onPassed);
            }
        }, onPassed);
    }

    private void CheckForNewVersion(Action? onPassed) => this.SendInBackground(
        new OutgoingRequest("APP.NEW_VERSION")
            .WriteString(AppUtil.PlatformName)
            .WriteString(AppUtil.PlatformTag)
            .WriteString(PackageId)
            .WriteString(AppUtil.AppVersion),
        reply =>
        {
            string flag = reply.ReadString();
            string kind = reply.ReadString();
            string message = reply.ReadString();
            string address = reply.ReadString();
            if (flag == "1")
            {
                ShowUpdateNotice(message, address, isRequired: kind != "0", onPassed);
            }
            else
            {
                onPassed?.Invoke();
            }
        },
        onPassed);

    private void ShowMaintenanceNotice(string message, bool isServerClosed, Action? onPassed) => box.Show(isServerClosed
        ? new("Bảo trì", message) { AcceptButtonText = "Thử lại", Accepted = Host.Get<IAppReset>().ResetApp, IsClosable = false }
        : new("Bảo trì", message) { AcceptButtonText = "Đã hiểu", Accepted = onPassed, Declined = onPassed });

    private void ShowUpdateNotice(string message, string address, bool isRequired, Action? onPassed) => box.Show(new("Cập nhật", message)
    {
        AcceptButtonText = "Cập nhật",
        Accepted = () => Host.OpenInBrowser(address),
        StaysOpenAfterAccept = true,
        BackButtonText = isRequired ? "" : "Để sau",
        Declined = onPassed,
        IsClosable = !isRequired,
    });
}
