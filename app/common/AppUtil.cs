namespace Korval.Common;

/// <summary>What every screen may ask for: the one request sender, messages and questions, pictures of players.</summary>
public sealed partial class AppUtil(Host host, ServerSettings settings)
{
    /// <summary>A link has been set up and neither closed nor lost since.</summary>
    public bool connectionActive;
    public RequestSender? requestSender;

    public ServerSettings Settings => settings;
    public string versionBaseUrl => settings.GameDataUrl;
    public string bundleBaseUrl => settings.GameDataUrl;

    private IAppPanels? Panels => host.TryGet<IAppPanels>();

    /// <summary>Takes the place of the sender before, with all its handlers.</summary>
    public RequestSender InitRequestSender()
    {
        requestSender?.Dispose();
        RequestSender sender = new(host, settings.CreateConnection, settings.Commands)
        {
            UnknownCommandRejected = _ => ShowMessage("Lỗi không xác định"),
        };
        ServerErrorReply refusals = new(host, this);
        sender.Socket.RequestRefused = refusals.ShowServerError;
        sender.Socket.ConnectionLost = () =>
        {
            connectionActive = false;
            if (host.TryGet<GameRegistry>()?.Table != null && host.Get<SessionData>() is { table: { } table } session)
            {
                session.LastDisconnectedTable = new(session.nickname, table.Game.ServerKey, table.BetIndex, table.Number, host.LocalTime);
            }

            ShowMessage("", disconnected: true);
        };
        connectionActive = true;
        host.Add(sender);
        return requestSender = sender;
    }

    /// <summary>An order for Gold has come to nothing. If the link went with it he is told of that when he is back.</summary>
    public void RecordLostOrder()
    {
        if (requestSender is not { Socket.IsConnected: true })
        {
            host.Preferences.Set(GetLostOrderKey(host.Get<SessionData>().userId), 1);
        }
    }

    /// <summary>The preference that remembers whose order was lost with the link: it may have been carried out, and he may order again.</summary>
    public static string GetLostOrderKey(long player) => $"lostOrder{player}";

    /// <summary>The one way to tell a failure or a short confirmation. A lost link has its own panel and no text.</summary>
    public void ShowMessage(string text, bool disconnected = false)
    {
        Panels?.showProcessing(false);
        if (disconnected)
        {
            Panels?.showDisconnectPanel(true);
        }
        else
        {
            Panels?.showError(text);
        }
    }

    /// <summary>Tells that something has worked.</summary>
    public void ShowSuccess(string text) => Panels?.showError(text, isSuccess: true);

    public void ShowConfirm(string text, Action onConfirm, float minButtonTop = 0) => Panels?.ShowConfirm(text, onConfirm, minButtonTop);

    /// <summary>Shows a player's built-in picture, after the placeholder has stood for a moment.</summary>
    public Routine LoadAvatar(Component owner, Picture image, string name, bool isLocalPlayer = false) =>
        owner.UntilDestroyed.Run(AvatarPictureLoad(image, name, isLocalPlayer));

    private IEnumerator<Wait> AvatarPictureLoad(Picture image, string name, bool isLocalPlayer)
    {
        image.OverrideName = Avatars.Placeholder;
        yield return 0.1;
        if (image.IsLive)
        {
            image.OverrideName = isLocalPlayer ? host.Get<SessionData>().avatarSprite : Avatars.GetPictureName(name);
        }
    }
}
