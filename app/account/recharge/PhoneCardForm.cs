using System.Globalization;
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Recharge;

/// <summary>
/// The form in which players enter a prepaid phone card to get Gold.
/// The server checks the card and sends the result to their inbox.
/// </summary>
internal sealed class PhoneCardForm : Component
{
    private const string FaceValuePrompt = "Chọn mệnh giá thẻ nạp", FaceValueMissingError = "Vui lòng chọn mệnh giá thẻ nạp";
    private const string ProcessingMessage = "Hệ thống đang xử lý. Thông tin sẽ được gửi vào hòm thư của bạn.";
    private const float FirstRowY = 264, RowSpacing = 106, Width = 584;

    private Dropdown? networkDropdown;
    private Dropdown dropListCardType = null!;
    private TextField serial = null!, code = null!;
    private Label message = null!;
    private Button sendButton = null!;
    private AcceptedPhoneCards data = new([], [], "");

    private PhoneCardNetwork? network;

    // Null until a network has been selected on the open page: the first selection keeps the numbers that the player has already typed.
    private string? lastNetworkCode;

    /// <summary>Called when another card, or no card, has been selected in the list of face values.</summary>
    public Action<PhoneCard?> CardSelected { get; init; } = static _ => { };

    // The first option of the list is the prompt.
    private PhoneCard? SelectedCard => dropListCardType.SelectedIndex > 0 ? data.Cards[dropListCardType.SelectedIndex - 1] : null;

    /// <param name="x">The left edge of the form on the canvas.</param>
    /// <param name="hasNetworkList">Whether the form has its own list of networks.</param>
    public static Node MakeNode(float x, PhoneCardForm form, ButtonColour colour = ButtonColour.Gold, bool hasNetworkList = false)
    {
        Node group = Ui.Group("card form", FillParent, form);
        float y = FirstRowY;
        if (hasNetworkList)
        {
            Node dropdown = Ui.Dropdown("network", GetFieldBox(), 0, index => form.SelectNetwork(form.data.Networks[index]), "");
            AddRow("Nhà mạng", dropdown.Hidden().AssignTo(out Dropdown networks));
            form.networkDropdown = networks;
        }

        AddRow("Mệnh giá thẻ", Ui.Dropdown("value", GetFieldBox(), 0, _ => form.OnCardSelected(), FaceValuePrompt)
            .AssignTo(out form.dropListCardType));
        AddRow("Số seri", Ui.Field("serial", GetFieldBox(), "Số in trên thẻ", "card", TextFieldKind.Code, maxLength: 40)
            .AssignTo(out form.serial));
        AddRow("Mã thẻ", Ui.Field("code", GetFieldBox(), "Số dưới lớp cào", "lock", TextFieldKind.Code, maxLength: 40)
            .AssignTo(out form.code));
        return group.With(
            Ui.Text("error", Left(x + 4, 738, Width - 8), "", TextStyles.Error).AssignTo(out form.message),
            Ui.Button("send", OnCanvas(x, 762, Width, 66), "Nạp thẻ", colour, form.Send, fontSize: 27).AssignTo(out form.sendButton));

        Box GetFieldBox() => OnCanvas(x, y + 14, Width, 58);

        void AddRow(string label, Node field)
        {
            group.Add(Ui.Text("label", Left(x + 4, y), label, TextStyles.Label), field);
            y += RowSpacing;
        }
    }

    protected override void OnCreated()
    {
        serial.Changed = code.Changed = _ => ShowError("", null);
        serial.Submitted = _ => Host.Input.SetFocus(code);
        code.Submitted = _ => Send();
        sendButton.Usable = false;
    }

    /// <summary>Called when the player opens the page.</summary>
    public void Reset()
    {
        lastNetworkCode = null;
        Clear();
        ShowError("", null);
    }

    /// <summary>Selects the network of the player's card. When the player changes the network, this clears the numbers.</summary>
    /// <param name="newNetwork">Null if no network is selected. The player cannot send a card then.</param>
    public void SelectNetwork(PhoneCardNetwork? newNetwork)
    {
        network = newNetwork;
        sendButton.Usable = newNetwork != null;
        if (newNetwork != null)
        {
            if (lastNetworkCode != null && lastNetworkCode != newNetwork.Code)
            {
                Clear();
            }

            lastNetworkCode = newNetwork.Code;
        }
    }

    private void Clear() => serial.Text = code.Text = "";

    /// <summary>Sets the face values and networks that can be selected.</summary>
    public void SetPhoneCards(AcceptedPhoneCards newCards)
    {
        data = newCards;
        dropListCardType.SetOptions([FaceValuePrompt, .. data.Cards.Select(static card => card.FaceValueText)], 0);
        OnCardSelected();
        networkDropdown?.SetOptions([.. data.Networks.Select(static network => network.Name)], 0);
        networkDropdown?.Node.Active = true;

        // A form without a network list gets the network from its page.
        SelectNetwork(networkDropdown == null ? null : data.Networks.FirstOrDefault());
    }

    /// <param name="index">The index in the list of accepted cards.</param>
    public void SelectCard(int index) => dropListCardType.Select(index + 1);

    private void OnCardSelected()
    {
        ShowError("", null);
        CardSelected(SelectedCard);
    }

    private void ShowError(string text, TextField? invalidField)
    {
        message.Text = text;
        serial.Node.Get<FieldLook>().HasError = invalidField == serial;
        code.Node.Get<FieldLook>().HasError = invalidField == code;
        if (invalidField != null)
        {
            Host.Input.SetFocus(invalidField);
        }
    }

    private void Send()
    {
        if (network == null)
        {
            return;
        }

        if (!network.AcceptsSerial(serial.Text))
        {
            ShowError($"Seri có độ dài trong khoảng {network.MinSerialLength} - {network.MaxSerialLength}", serial);
        }
        else if (!network.AcceptsCode(code.Text))
        {
            ShowError($"Mã thẻ có độ dài trong khoảng {network.MinCodeLength} - {network.MaxCodeLength}", code);
        }
        else if (SelectedCard is { } card)
        {
            SendCard(network, card, code.Text, serial.Text);
        }
        else
        {
            ShowError(FaceValueMissingError, null);
        }
    }

    private void SendCard(PhoneCardNetwork cardNetwork, PhoneCard card, string cardCode, string cardSerial)
    {
        OutgoingRequest order = new OutgoingRequest("RECHARGE_BY_SC_EX")
            .WriteAsciiString(cardNetwork.Code)
            .WriteAsciiString(cardCode)
            .WriteAsciiString(cardSerial)
            .WriteAsciiString(card.FaceValue.ToString(CultureInfo.InvariantCulture));
        Clear();
        Host.Get<OrderSender>().SendWithoutWaiting(order, ProcessingMessage, onRefused: () =>
        {
            bool hasNewNumbers = serial.Text.Length + code.Text.Length > 0;
            if (IsActive && network == cardNetwork && !hasNewNumbers)
            {
                // The player can correct the numbers.
                serial.Text = cardSerial;
                code.Text = cardCode;
            }
        });
    }
}
