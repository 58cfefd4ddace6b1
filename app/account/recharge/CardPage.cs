using System.Globalization;
using Korval.AccountUi.Frame;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Recharge;

/// <summary>Prepaid cards of mobile networks: the server checks them and writes to the player's inbox.</summary>
internal sealed class CardPage : TabPage
{
    private const string Prompt = "Chọn mệnh giá thẻ nạp", FaceValueMissing = "Vui lòng chọn mệnh giá thẻ nạp";
    private const string Processing = "Hệ thống đang xử lý. Thông tin sẽ được gửi vào hòm thư của bạn.";

    private sealed record Card(int FaceValue, int Gold)
    {
        public string Label => FaceValue % 1_000 == 0 ? $"{FaceValue / 1_000}K" : AppUtil.FormatThousands(FaceValue);
    }

    /// <summary>How long the numbers on its cards are.</summary>
    private sealed record CardNetwork(string Code, string Name, int LeastCode, int MostCode, int LeastSerial, int MostSerial) : Network(Code, Name)
    {
        public static CardNetwork Read(IncomingMessage row)
        {
            CardNetwork network = new(row.ReadAsciiString(), row.ReadString(), row.ReadByte(), row.ReadByte(), row.ReadByte(), row.ReadByte());
            row.ReadByte();
            return network;
        }
    }

    private IReadOnlyList<Card> cards = [];
    private NetworkList networks = null!;
    private RowList<Card> values = null!;
    private Dropdown dropListCardType = null!;
    private TextField serial = null!, code = null!;
    private Label note = null!, message = null!;
    private Button send = null!;

    public static Node Make(string name)
    {
        CardPage page = new();
        return Ui.Group(name, All,
            NetworkList.Make(page.networks = new() { Changed = _ => page.SelectTopUpTelco() }),
            FrameLook.Content(tabs: true),
            Ui.Text("label", Left(485, 264), "Mệnh giá và số Gold nhận được", Texts.Label),
            Ui.Rows("values", On(481, 278, 404, 556), 10, ValueRow, out page.values),
            Ui.Text("label", Left(925, 264), "Mệnh giá thẻ", Texts.Label),
            Ui.Dropdown("value", On(921, 278, 584, 58), 0, _ => page.ShowChosen(), Prompt).As(out page.dropListCardType),
            Ui.Text("label", Left(925, 370), "Số seri", Texts.Label),
            Ui.Field("serial", On(921, 384, 584, 58), "Số in trên thẻ", "card", limit: 40).As(out page.serial),
            Ui.Text("label", Left(925, 476), "Mã thẻ", Texts.Label),
            Ui.Field("code", On(921, 490, 584, 58), "Số dưới lớp cào", "lock", limit: 40).As(out page.code),
            Ui.Surface("note", On(921, 578, 584, 116), new Surface(new SKColor(0x06, 0x0A, 0x24, 115), 14),
                Ui.Icon("speaker", InDisc(34, 58, 14), Palette.Gold2),
                Ui.Scroll("scroll", In(68, 14, 500, 88), 0, new Node("text", In(0, 0, 486, 84), new Label("", Texts.Secondary, Align.Left) { Wrap = true, Upright = 0 }).As(out page.note))),
            Ui.Text("error", Left(925, 738, 576), "", Texts.Error).As(out page.message),
            Ui.Button("send", On(921, 762, 584, 66), "Nạp thẻ", clicked: page.Send, size: 27).As(out page.send),
            page).Hidden();
    }

    private static Node ValueRow() => Ui.Pressable("value", In(0, 0, 404, 60), null, new PressLook { Light = 0.06f, PressedScale = 0.99f },
        new Skin(),
        Ui.Text("face value", Left(26, 38, 96).Inside, "", new(23, Weight.ExtraBold, SKColors.White)),
        Ui.Coin(InDisc(139, 30, 15.5f)),
        Ui.Text("gold", Left(165, 38, 225).Inside, "", Texts.Name.In(Palette.Gold2)));

    protected override void OnCreated()
    {
        serial.Changed = code.Changed = _ => ShowError("", null);
        serial.Submitted = _ => Host.Input.SetFocus(code);
        code.Submitted = _ => Send();
        send.Usable = false;
    }

    public override void Enter() => serial.Text = code.Text = "";

    public override void RequestTabData() => Load(new OutgoingRequest("GET_SC_RECHARGE_DATA").WriteAsciiString(AppUtil.PlatformTag), OnCardData);

    private void OnCardData(IncomingMessage reply)
    {
        List<Card> read = reply.ReadList(reply.ReadByte(), static row => new Card(row.ReadInt(), row.ReadInt()));
        List<CardNetwork> accepted = reply.ReadList(reply.ReadByte(), CardNetwork.Read);
        string text = reply.ReadString();

        cards = [.. read.DistinctBy(static card => card.FaceValue)];
        dropListCardType.Offer([Prompt, .. cards.Select(static card => card.Label)], 0);
        ShowChosen();
        values.Node.Above<ScrollView>()!.Offset = 0;
        networks.Show(accepted);
        send.Usable = networks.Chosen != null;
        note.Text = text;
        note.Node.Box = In(0, 0, 486, note.PreferredHeight);
    }

    private void SelectTopUpTelco() => serial.Text = code.Text = "";

    private void ShowChosen()
    {
        ShowError("", null);
        int options = 0;
        values.Show(cards, static card => card.FaceValue, (row, card) =>
        {
            int option = ++options;
            row.Get<Skin>().Drawing = option == dropListCardType.Chosen ? RowSurface.Own : RowSurface.Of(option - 1);
            row.Get<Label>("face value").Text = card.Label;
            row.Get<Label>("gold").Text = $"= {AppUtil.FormatThousands(card.Gold)} Gold";
            row.Get<Button>().Clicked = () => dropListCardType.Choose(option);
        });
    }

    private void ShowError(string text, TextField? where)
    {
        message.Text = text;
        serial.Node.Get<FieldLook>().Error = where == serial;
        code.Node.Get<FieldLook>().Error = where == code;
        if (where != null)
        {
            Host.Input.SetFocus(where);
        }
    }

    private void Send()
    {
        if (networks.Chosen is not CardNetwork network || send.Waiting)
        {
            return;
        }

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
            Host.Get<Orders>().Send(
                new OutgoingRequest("RECHARGE_BY_SC_EX")
                    .WriteAsciiString(network.Code)
                    .WriteAsciiString(sentCode)
                    .WriteAsciiString(sentSerial)
                    .WriteAsciiString(cards[dropListCardType.Chosen - 1].FaceValue.ToString(CultureInfo.InvariantCulture)),
                static _ => Processing,
                send,
                () =>
                {
                    if ((code.Text, serial.Text) == (sentCode, sentSerial)) // else the player types the next one
                    {
                        serial.Text = code.Text = ""; // of a refused card they stay, to be corrected
                    }
                });
        }
    }
}
