namespace Korval.Common;

/// <summary>Services for all screens: the request sender, message boxes and avatars.</summary>
public sealed partial class AppUtil(Host host, ServerSettings settings)
{
    /// <summary>Whether the client is connected to the server.</summary>
    public bool connectionActive;
    public RequestSender? requestSender;

    public ServerSettings Settings => settings;
    public string versionBaseUrl => settings.GameDataUrl;
    public string bundleBaseUrl => settings.GameDataUrl;

    private IAppPanels? Panels => host.TryGet<IAppPanels>();

    /// <summary>Creates a new request sender and connection. The previous sender is disposed with all its handlers.</summary>
    public RequestSender InitRequestSender()
    {
        requestSender?.Dispose();
        RequestSender sender = new(host, settings.CreateConnection, settings.Commands)
        {
            UnknownCommandRejected = _ => ShowMessage("Lỗi không xác định"),
        };
        ServerErrorReply errorReply = new(host, this);
        sender.Socket.RequestRefused = errorReply.ShowServerError;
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
        requestSender = sender;
        return sender;
    }

    /// <summary>
    /// Called when an order that costs Gold has failed. If the connection was lost, the failure is recorded, so that the
    /// player sees a message about the order after the next login.
    /// </summary>
    public void RecordUnconfirmedOrder()
    {
        if (requestSender is not { Socket.IsConnected: true })
        {
            host.Preferences.Set(GetUnconfirmedOrderKey(host.Get<SessionData>().userId), 1);
        }
    }

    /// <summary>
    /// Returns the key of the preference that records a lost order. The server may have carried out the order, so the
    /// player must check before ordering again.
    /// </summary>
    public static string GetUnconfirmedOrderKey(long playerId) => $"lostOrder{playerId}";

    /// <summary>Shows a short message, usually an error. All screens use this method.</summary>
    /// <param name="disconnected">If true, shows the panel for a lost connection and ignores the text.</param>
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

    public void ShowSuccess(string text) => Panels?.showError(text, isSuccess: true);

    public void ShowConfirm(string text, Action onConfirm, float minButtonTop = 0) => Panels?.ShowConfirm(text, onConfirm, minButtonTop);

    /// <summary>Loads a player's avatar. The image shows the placeholder for the first 0.1 seconds.</summary>
    public Routine LoadAvatar(Component owner, Picture image, string name, bool isLocalPlayer = false) =>
        owner.UntilDestroyed.Run(AvatarPictureLoad(image, name, isLocalPlayer));

    private IEnumerator<Wait> AvatarPictureLoad(Picture image, string name, bool isLocalPlayer)
    {
        image.NameOverride = Avatars.Placeholder;
        yield return 0.1;
        if (image.IsInScene)
        {
            image.NameOverride = isLocalPlayer ? host.Get<SessionData>().avatarSprite : Avatars.GetPictureName(name);
        }
    }
}
