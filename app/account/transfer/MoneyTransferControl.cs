/*
 * Lets a player send Gold to another account, with a form page and a search page of which one is
 * visible at a time. MakeNode builds the tree and fills the fields, and OnEnable then connects the
 * callbacks and opens the form. A player picked in the search is copied into the form by
 * SelectPlayer. Transfer checks the input and asks for confirmation, and only the confirmed dialog
 * reaches Send, which passes the request to OrderSender. RefreshForm runs after each edit to
 * update the avatar and clear the error.
 */
using System.Globalization;
using Korval.AccountUi.Frame;
using Korval.AccountUi.Players;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Transfer;

/// <summary>The screen on which players give Gold to other players. The server decides which transfers it allows.</summary>
internal sealed class MoneyTransferControl : Component
{
    public const string ScreenName = "transfer";
    /// <summary>
    /// These keys name the entries of the side menu and also the pages, because the menu passes the
    /// key of the clicked entry to OpenPage.
    /// </summary>
    private const string FormMenuEntry = "form", SearchMenuEntry = "search";

    /// <summary>
    /// The maximum length that the protocol allows. A shorter limit would cut off long names, and the rest could be the name of another
    /// player.
    /// </summary>
    private const int MaxNameLength = 255;

    private SideMenu menu = null!;
    private Node formPage = null!, searchPage = null!;
    private Picture avatar = null!;
    /// <summary>
    /// AmountField sits on the node of amountText: amountText gives the typed characters,
    /// amountField the number they stand for.
    /// </summary>
    private TextField recipientField = null!, amountText = null!;
    private AmountField amountField = null!;
    private Label message = null!;
    private Button sendButton = null!;

    /// <summary>The player who was last selected in the search. The form shows their avatar.</summary>
    private FoundPlayer? foundPlayer;

    public static Node MakeNode()
    {
        // The object comes first, so that the AssignTo calls can store the parts in its fields
        // while the tree is built. Until MakeNode has finished, some of these fields are still
        // null.
        MoneyTransferControl transfer = new();
        return AccountFrameLook.MakeNode(ScreenName, "Chuyển Gold",
            SideMenu.MakeNode((FormMenuEntry, "swap", "Chuyển Gold"), (SearchMenuEntry, "search", "Tìm người chơi")).AssignTo(out transfer.menu),
            AccountFrameLook.MakeContentArea(),
            transfer.MakeForm().AssignTo(out transfer.formPage),
            PlayerSearch.MakeNode("search page", new() { PlayerSelected = transfer.SelectPlayer }).Hidden().AssignTo(out transfer.searchPage))
            .With(transfer);
    }

    private Node MakeForm() => Ui.Group("form page", FillParent,
        SoftLight.CreateOnCanvas(993, 290, 170),
        Ui.Picture("gold", AroundPointOnCanvas(858, 292, 84), "shop/coins-3"),
        Ui.Surface("arrow", OnCanvas(950, 260, 96, 64), new ArrowDrawing()),
        Ui.Avatar("face", AroundPointOnCanvas(1128, 288, 63)).AssignTo(out avatar),
        Ui.Text("label", Left(717, 440), "Người nhận", TextStyles.Label),
        Ui.Field("recipient", OnCanvas(713, 450, 486, 58), "Tên tài khoản", "user", maxLength: MaxNameLength).AssignTo(out recipientField),
        // The Tab key leads from the name directly to the amount.
        Ui.RoundButton("find", AroundPointOnCanvas(1244, 478, 29), "search", clicked: OpenSearch).WithoutTabStop(),
        Ui.Text("label", Left(717, 542), "Số Gold", TextStyles.Label),
        Ui.Field("amount", OnCanvas(713, 552, 560, 58), "Số Gold muốn chuyển", maxLength: 25).AssignTo(out amountText).With(
            new AmountField().AssignTo(out amountField),
            Ui.Coin(AroundPointInParent(528, 29, 18))),
        Ui.Text("error", Left(717, 638, 552), "", TextStyles.Error).AssignTo(out message),
        Ui.Button("send", OnCanvas(713, 668, 560, 66), "Chuyển", clicked: Transfer, fontSize: 27).AssignTo(out sendButton));

    protected override void OnEnable()
    {
        menu.EntryClicked = OpenPage;
        recipientField.Changed = _ => RefreshForm();
        // Listens to the AmountField and not to amountText, because AmountField has put its own
        // handler in the Changed property of the text field. Assigning that property here would
        // replace the handler and end the grouping of digits.
        amountField.Changed = RefreshForm;
        // Submitting either field runs Transfer, which moves the focus to a field that is still
        // empty. Submitting the name therefore leads to the amount while no amount has been typed.
        recipientField.Submitted = amountText.Submitted = _ => Transfer();
        OpenPage(FormMenuEntry);
        RefreshForm();
    }

    private void OpenSearch() => OpenPage(SearchMenuEntry);

    /// <summary>
    /// Expects one of the two menu keys; with another value both pages would be hidden.
    /// </summary>
    private void OpenPage(string page)
    {
        menu.CurrentEntry = page;
        formPage.Active = page == FormMenuEntry;
        searchPage.Active = page == SearchMenuEntry;
        if (page == FormMenuEntry)
        {
            FocusFirstEmptyField();
        }
    }

    /// <summary>
    /// Falls back to the amount when both fields have a text. A name that consists only of spaces
    /// counts as empty, as it does in Transfer.
    /// </summary>
    private void FocusFirstEmptyField() => Host.Input.SetFocus(recipientField.Text.Trim().Length == 0 ? recipientField : amountText);

    /// <summary>Enters the player who was selected in the search as the recipient.</summary>
    private void SelectPlayer(FoundPlayer player)
    {
        // Stored before the text is set, so that a refresh caused by the new text already compares
        // it with this player.
        foundPlayer = player;
        recipientField.Text = player.Nick;
        OpenPage(FormMenuEntry);
        RefreshForm();
    }

    private void RefreshForm()
    {
        // The avatar shows only while the field holds exactly the nick that was picked. One more
        // letter brings back the placeholder, and deleting that letter brings back the avatar,
        // because foundPlayer is kept.
        avatar.Name = foundPlayer != null && recipientField.Text == foundPlayer.Nick
            ? Avatars.GetPictureName(foundPlayer.Avatar)
            : Avatars.Placeholder;
        ShowError("");
    }

    private void ShowError(string text)
    {
        message.Text = text;
        // The error mark of the amount field follows the text, so an empty text removes both the
        // message and the mark.
        amountText.Node.Get<FieldLook>().HasError = text.Length > 0;
    }

    private void Transfer()
    {
        string recipient = recipientField.Text.Trim();
        // Submitting a field does not pass through the button, so its waiting state has to be
        // checked here too.
        if (sendButton.Waiting)
        {
            return;
        }

        if (recipient.Length == 0 || amountText.Text.Length == 0)
        {
            FocusFirstEmptyField();
            return;
        }

        // Amount is null unless the text is a whole number from 1 on: "1,250" gives 1250, while
        // "0" and "1.5" lead to the error.
        if (amountField.Amount is not { } amount)
        {
            ShowError("Số Gold phải là số nguyên từ 1 trở lên.");
            return;
        }

        // The dialog and its callback use the values read above, so the player sends what the
        // question named even if the fields change meanwhile. The name is escaped because the
        // message is read as markup.
        Host.Get<IAppPanels>().showConfirmDialog(
            $"Chuyển {FormatAmount(amount)} Gold cho {Markup.Escape(recipient)}?\nGold đã chuyển không lấy lại được.", "Chuyển",
            () => Send(recipient, amount), "Chuyển Gold", declineText: "Hủy");
    }

    private static string FormatAmount(long amount) => amount.ToString("N0", CultureInfo.InvariantCulture);

    private void Send(string recipient, long amount)
    {
        // Checked again because time passes between the question and the answer: the screen may
        // have closed or another transfer may have begun.
        if (!IsActive || sendButton.Waiting)
        {
            return;
        }

        // The request carries the recipient first and the amount second. The success message
        // ignores the reply and is made from the confirmed values.
        Host.Get<OrderSender>().Send(
            new OutgoingRequest("TRANSFER").WriteAsciiString(recipient).WriteLong(amount),
            _ => $"Bạn đã chuyển thành công {FormatAmount(amount)} Gold cho tài khoản {Markup.Escape(recipient)}",
            sendButton,
            () =>
            {
                // If 5,000 was sent and the field now says 7,000, the 7,000 stays. The recipient
                // stays in either case.
                if (amountField.Amount == amount) // otherwise the player is already entering another transfer
                {
                    amountText.Text = "";
                }
            });
    }

    /// <summary>The arrow that points from the Gold to its recipient.</summary>
    private sealed record ArrowDrawing : Drawing
    {
        public override float Margin => 8;

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            // The wide line has to come first: the line of 11 is painted over the one of 22 and
            // leaves a rim of 5.5 on each side.
            foreach ((SKColor colour, float lineWidth) in (ReadOnlySpan<(SKColor, float)>)[(Palette.Jade4, 22), (Palette.Jade1, 11)])
            {
                using SKPaint paint = new()
                {
                    IsAntialias = true,
                    Style = SKPaintStyle.Stroke,
                    StrokeWidth = lineWidth,
                    StrokeCap = SKStrokeCap.Round,
                    StrokeJoin = SKStrokeJoin.Round,
                    Color = colour,
                };
                using SKPathBuilder path = new();
                // At 96 by 64 the shaft runs from (10, 32) to (86, 32), and the head from (60, 8)
                // through its tip at (86, 32) to (60, 56).
                path.MoveTo(10, height / 2);
                path.LineTo(width - 10, height / 2);
                path.MoveTo(width - 36, height / 2 - 24);
                path.LineTo(width - 10, height / 2);
                path.LineTo(width - 36, height / 2 + 24);
                using SKPath shape = path.Detach();
                canvas.DrawPath(shape, paint);
            }
        }
    }
}
