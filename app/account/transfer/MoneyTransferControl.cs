using System.Globalization;
using Korval.AccountUi.Frame;
using Korval.AccountUi.Players;

namespace Korval.AccountUi.Transfer;

/// <summary>The screen on which players give Gold to other players. The server decides which transfers it allows.</summary>
internal sealed class MoneyTransferControl : Component
{
    private const string FormMenuEntry = "form", SearchMenuEntry = "search";

    /// <summary>The player who was last selected in the search. The form shows their avatar.</summary>
    private FoundPlayer? foundPlayer;

    public required SideMenu Menu { get; init; }
    public required Node FormPage { get; init; }
    public required Node SearchPage { get; init; }
    public required Picture Avatar { get; init; }
    public required TextField Recipient { get; init; }
    public required AmountField Amount { get; init; }
    public required Label Message { get; init; }
    public required Button SendButton { get; init; }

    protected override void OnEnable()
    {
        Menu.EntryClicked = OpenPage;
        Recipient.Changed = _ => RefreshForm();
        Amount.Changed = RefreshForm;
        Recipient.Submitted = Amount.Node.Get<TextField>().Submitted = _ => Transfer();
        SendButton.Clicked = Transfer;
        OpenPage(FormMenuEntry);
        RefreshForm();
    }

    public void OpenSearch() => OpenPage(SearchMenuEntry);

    private void OpenPage(string page)
    {
        Menu.CurrentEntry = page;
        FormPage.Active = page == FormMenuEntry;
        SearchPage.Active = page == SearchMenuEntry;
        if (page == FormMenuEntry)
        {
            FocusFirstEmptyField();
        }
    }

    private void FocusFirstEmptyField() => Host.Input.SetFocus(Recipient.Text.Trim().Length == 0 ? Recipient : Amount.Node.Get<TextField>());

    /// <summary>Enters the player who was selected in the search as the recipient.</summary>
    public void SelectPlayer(FoundPlayer player)
    {
        foundPlayer = player;
        Recipient.Text = player.Nick;
        OpenPage(FormMenuEntry);
        RefreshForm();
    }

    private void RefreshForm()
    {
        Avatar.Name = foundPlayer != null && Recipient.Text == foundPlayer.Nick
            ? Avatars.GetPictureName(foundPlayer.Avatar)
            : Avatars.Placeholder;
        ShowError("");
    }

    private void ShowError(string text)
    {
        Message.Text = text;
        Amount.Node.Get<FieldLook>().HasError = text.Length > 0;
    }

    private void Transfer()
    {
        string recipient = Recipient.Text.Trim();
        if (SendButton.Waiting)
        {
            return;
        }

        if (recipient.Length == 0 || Amount.Node.Get<TextField>().Text.Length == 0)
        {
            FocusFirstEmptyField();
            return;
        }

        if (Amount.Amount is not { } amount)
        {
            ShowError("Số Gold phải là số nguyên từ 1 trở lên.");
            return;
        }

        Host.Get<IAppPanels>().showConfirmDialog(
            $"Chuyển {FormatAmount(amount)} Gold cho {Markup.Escape(recipient)}?\nGold đã chuyển không lấy lại được.", "Chuyển",
            () => Send(recipient, amount), "Chuyển Gold", declineText: "Hủy");
    }

    private static string FormatAmount(long amount) => amount.ToString("N0", CultureInfo.InvariantCulture);

    private void Send(string recipient, long amount)
    {
        if (!IsActive || SendButton.Waiting)
        {
            return;
        }

        Host.Get<OrderSender>().Send(
            new OutgoingRequest("TRANSFER").WriteAsciiString(recipient).WriteLong(amount),
            _ => $"Bạn đã chuyển thành công {FormatAmount(amount)} Gold cho tài khoản {Markup.Escape(recipient)}",
            SendButton,
            () =>
            {
                if (Amount.Amount == amount) // otherwise the player is already entering another transfer
                {
                    Amount.Node.Get<TextField>().Text = "";
                }
            });
    }
}
