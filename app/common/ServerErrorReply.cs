namespace Korval.Common;

/// <summary>Shows the player why the server refused a request.</summary>
internal sealed class ServerErrorReply(Host host, AppUtil util)
{
    private const string VerificationOffer = """
        - Xác thực số điện thoại để bảo mật tài khoản và kích hoạt VIP
        - Tặng ngay 2000 Chip sau khi xác thực thành công
        - Nhận miễn phí VQMM hàng ngày
        (*)Phí: 1000 vnđ
        """;

    /// <summary>
    /// A command does not change the player's balance if its name, or a part of its name after a dot, begins with one of these prefixes.
    /// For example, "GET_" also matches "MINIGAME.GET_POT_ALL".
    /// </summary>
    private static readonly string[] balanceNeutralCommandPrefixes =
    [
        "GET_", "LIST", "ENTER", "HISTORY", "GLORY_BOARD", "REPORT", "MATCH_INFO", "LUCKY_STATUS", "TOP_", "HONOUR", "PM", "CHAT",
        "EVENT", "FRIEND", "UTIL", "PAYMENT", "BONUS_BUTTON", "PLAYER", "PHONE", "CHANGE_PASSWORD", "FEEDBACK", "INVITE",
        "CREATE_RULE", "KICK_PLAYER", "LOST_PWD", "IP_LOOKUP",
    ];

    private static bool CanChangeBalance(string command) => !command.Split('.').Any(static part =>
        Array.Exists(balanceNeutralCommandPrefixes, prefix => part.StartsWith(prefix, StringComparison.Ordinal)));

    public void ShowServerError(string command, string error)
    {
        error = error switch
        {
            "NotEnoughAmount" => "Bạn không đủ Gold.",
            "NoSpinAvailable" => "Số lượt quay của bạn đã hết.",
            GameSocket.NoReplyError when host.Get<SessionData>().loggedIn && CanChangeBalance(command) =>
                "Máy chủ chưa trả lời. Hãy xem số Gold và lịch sử trước khi thử lại.",
            GameSocket.NoReplyError => "Máy chủ chưa trả lời. Vui lòng thử lại.",
            _ when string.IsNullOrWhiteSpace(AppUtil.StripRichText(error)) => "Máy chủ không thực hiện được yêu cầu này.",
            _ => error,
        };

        // The server sends whole sentences, and the client recognises each sentence by a part of its text. The order of the conditions matters,
        // because several can apply to the same sentence.
        if (error == "NotInRoom")
        {
            if (command != "GET_CURRENT_PATH") // a refused GET_CURRENT_PATH must not send another one
            {
                util.requestSender?.Send(new("GET_CURRENT_PATH"), OnCurrentPathReply);
            }
        }
        else if (error.Contains("cần xác thực tài khoản"))
        {
            host.TryGet<IAppPanels>()?.showConfirmDialog(VerificationOffer, "Xác thực", OpenVerificationSms);
        }
        else if (error.Contains("chưa đăng nhập vào game") || error.Contains("đủ chip để vào bàn"))
        {
            // In the table list no confirmation appears, because the player has already left the table to which they invited somebody.
            if (command != "INVITE" || host.Scenes.CurrentName != SceneNames.TableList)
            {
                util.ShowSuccess("Gửi lời mời thành công");
            }
        }
        else if (error.Contains("đã bị đóng bởi chủ bàn"))
        {
            if (host.Scenes.CurrentName == SceneNames.TableList)
            {
                util.ShowMessage("Bàn chơi đã bị đóng bởi chủ bàn");
            }
        }
        else if (error.Contains("không được vào chơi do không đủ Gold"))
        {
            host.TryGet<IAppPanels>()?.notEnoughChip(AppUtil.StripRichText(error));
        }
        else if (error.Contains("không đủ") || !error.Contains("không ở bàn chơi"))
        {
            util.ShowMessage(AppUtil.StripRichText(error));
        }
    }

    private void OpenVerificationSms() =>
        host.TryGet<IAppPanels>()?.ShowSmsDialog(util.Settings.AccountSmsNumber, "CGV XT " + host.Get<SessionData>().userId);

    // The types and ids of places mean nothing to players, so they are only logged.
    private void OnCurrentPathReply(IncomingMessage message)
    {
        List<ServerPlace> places = ServerPlace.ReadAll(message);
        places.ForEach(place => host.Log.Info($"[NotInRoom] type = {place.Type}|id= {place.Id}|name = {place.Name}"));
        if (places.Count > 0)
        {
            string placeNames = string.Join(", ", places.Select(static place => place.Name));
            util.ShowMessage("Bạn không còn ở phòng chơi này.\nBạn đang ở: " + Markup.Escape(placeNames));
        }
    }
}
