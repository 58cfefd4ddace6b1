/*
 * Takes the data of a prepaid card, checks it against the chosen network and hands an order to
 * Orders. Make builds the fields, Enter starts each visit with empty ones, and Offer supplies the
 * cards and networks that the checks and the order rely on. The network comes from the form's own
 * list or, if it has none, from the page through Network; sending is possible only while one is
 * set. Each chosen value is reported through ValueChosen, so that a page can show it too.
 */
using System.Globalization;
using Korval.AccountUi.Frame;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Recharge;

/// <summary>A prepaid card of a mobile network that brings Gold: the server checks it and writes to the player's inbox.</summary>
internal sealed class CardForm : Component
{
    private const string Prompt = "Chọn mệnh giá thẻ nạp", FaceValueMissing = "Vui lòng chọn mệnh giá thẻ nạp";
    private const string Processing = "Hệ thống đang xử lý. Thông tin sẽ được gửi vào hòm thư của bạn.";
    /// <summary>
    /// Labels stand at 264, 370 and 476, and with a network list also at 582. The last field then
    /// ends at 654, above the error text at 738, so that text and the button need not move.
    /// </summary>
    private const float First = 264, Step = 106, Width = 584;

    /// <summary>
    /// Null if the page chooses the network.
    /// </summary>
    private Dropdown? networks;
    private Dropdown dropListCardType = null!;
    private TextField serial = null!, code = null!;
    private Label message = null!;
    private Button send = null!;
    private PhoneCards data = new([], [], "");
    private string? typedFor; // a network; what is typed before one has been chosen on this visit is meant for the first

    /// <summary>Another value has been chosen: its place among the cards, from 1; 0 is none yet.</summary>
    public Action<int> ValueChosen { get; init; } = static _ => { };

    public CardNetwork? Network
    {
        get;
        set
        {
            field = value;
            send.Usable = value != null;
            // Text typed for one network is dropped when another is set. Going from A to null and
            // back to A keeps it, because null leaves typedFor alone; going on to B clears it.
            if (value != null && typedFor is { } before && before != value.Code)
            {
                Clear();
            }

            typedFor = value?.Code ?? typedFor;
        }
    }

    /// <param name="x">Its left edge on the canvas.</param>
    /// <param name="picksNetwork">It has a list of its own for the networks.</param>
    public static Node Make(float x, CardForm form, ButtonColour colour = ButtonColour.Gold, bool picksNetwork = false)
    {
        Node group = Ui.Group("card form", All, form);
        float y = First;
        if (picksNetwork)
        {
            // The callback reads form.data on each choice, so it follows the latest Offer. An
            // index outside the list gives null, which disables the button.
            Add("Nhà mạng", Ui.Dropdown("network", Field(), 0, chosen => form.Network = form.data.Networks.ElementAtOrDefault(chosen), "").Hidden().As(out Dropdown networks));
            form.networks = networks;
        }

        Add("Mệnh giá thẻ", Ui.Dropdown("value", Field(), 0, form.Choose, Prompt).As(out form.dropListCardType));
        Add("Số seri", Ui.Field("serial", Field(), "Số in trên thẻ", "card", limit: 40).As(out form.serial));
        Add("Mã thẻ", Ui.Field("code", Field(), "Số dưới lớp cào", "lock", limit: 40).As(out form.code));
        return group.With(
            Ui.Text("error", Left(x + 4, 738, Width - 8), "", Texts.Error).As(out form.message),
            Ui.Button("send", On(x, 762, Width, 66), "Nạp thẻ", colour, form.Send, size: 27).As(out form.send));

        // Uses the current y. The field is made as an argument of Add, so it gets its box before
        // Add moves y on to the next row.
        Box Field() => On(x, y + 14, Width, 58);

        void Add(string label, Node field)
        {
            group.Add(Ui.Text("label", Left(x + 4, y), label, Texts.Label), field);
            y += Step;
        }
    }

    protected override void OnCreated()
    {
        serial.Changed = code.Changed = _ => ShowError("", null);
        serial.Submitted = _ => Host.Input.SetFocus(code);
        code.Submitted = _ => Send();
        send.Usable = false;
    }

    /// <summary>The player comes to the page.</summary>
    public void Enter()
    {
        // Forgetting the network lets the first choice of this visit keep what has been typed
        // before it.
        typedFor = null;
        Clear();
    }

    private void Clear() => serial.Text = code.Text = "";

    /// <summary>What can be chosen from now on.</summary>
    public void Offer(PhoneCards read)
    {
        data = read;
        // The prompt takes place 0, so card n stands at place n and is found at index n - 1.
        dropListCardType.Offer([Prompt, .. data.Cards.Select(static card => card.Label)], 0);
        // Clears the error and reports 0, which makes the page draw its rows from the new cards.
        Choose(0);
        networks?.Offer([.. data.Networks.Select(static network => network.Name)], 0);
        networks?.Node.Active = true;
        Network = networks == null ? null : data.Networks.FirstOrDefault(); // else the page says which
    }

    /// <summary>A value by its place among the cards, from 1.</summary>
    public void ChooseValue(int place) => dropListCardType.Choose(place);

    private void Choose(int value)
    {
        ShowError("", null);
        ValueChosen(value);
    }

    private void ShowError(string text, TextField? where)
    {
        message.Text = text;
        // With no field given, both marks are removed.
        serial.Node.Get<FieldLook>().Error = where == serial;
        code.Node.Get<FieldLook>().Error = where == code;
        if (where != null)
        {
            Host.Input.SetFocus(where);
        }
    }

    private void Send()
    {
        // Submitting the code field also leads here, even while the button is unusable.
        if (Network is not { } network)
        {
            return;
        }

        // Both limits are allowed lengths. The checks stop at the first failure, so the player
        // sees one message at a time.
        if (serial.Text.Length < network.LeastSerial || serial.Text.Length > network.MostSerial)
        {
            ShowError($"Seri có độ dài trong khoảng {network.LeastSerial} - {network.MostSerial}", serial);
        }
        else if (code.Text.Length < network.LeastCode || code.Text.Length > network.MostCode)
        {
            ShowError($"Mã thẻ có độ dài trong khoảng {network.LeastCode} - {network.MostCode}", code);
        }
        else if (dropListCardType.Chosen == 0)
        {
            ShowError(FaceValueMissing, null);
        }
        else
        {
            (string sentCode, string sentSerial) = (code.Text, serial.Text);
            OutgoingRequest order = new OutgoingRequest("RECHARGE_BY_SC_EX")
                .WriteAsciiString(network.Code)
                .WriteAsciiString(sentCode)
                .WriteAsciiString(sentSerial)
                .WriteAsciiString(data.Cards[dropListCardType.Chosen - 1].FaceValue.ToString(CultureInfo.InvariantCulture));
            // The texts were copied above, because the order and the refusal still need them after
            // this.
            Clear();
            Host.Get<Orders>().Begin(order, Processing, refused: () =>
            {
                // Puts the refused data back only if the form is still on, the network is the same
                // and nothing new has been typed.
                if (IsOn && Network == network && serial.Text.Length + code.Text.Length == 0)
                {
                    (serial.Text, code.Text) = (sentSerial, sentCode); // to be corrected
                }
            });
        }
    }
}
