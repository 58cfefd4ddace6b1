/*
 * Lists the private chat partners beside the lines of the open conversation, and swaps both for
 * one wide list with a text when there is no partner. Make builds both layouts over the same
 * private channel, and Show activates one of them. A change in PrivateChat runs Show again, and
 * the rows get their content and click handler in Fill.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Boot.Chat;

/// <summary>Partners at the left, what has been said with one of them at the right.</summary>
internal sealed class PrivatePage(PrivateChat chat, RowList<Partner> rows, Node talk, Node nobody) : Component
{
    private static readonly Surface plain = new("#0FFFFFFF", 14);
    private static readonly Surface open = new(Palette.Chosen, 14) { Line = Palette.Gold2 };

    public static Node Make(ChatService chat) => Ui.Group("private", All,
        Ui.Group("talk", All,
            Ui.Rows("partners", On(54, 212, 232, 382), 8, PartnerRow, out RowList<Partner> rows),
            LineList.Make("messages", On(298, 212, 356, 382), "", chat, ChatChannel.Private, fromBelow: true)).As(out Node talk),
        LineList.Make("nobody", On(54, 212, 600, 462), "Chưa có tin nhắn riêng nào.", chat, ChatChannel.Private).As(out Node nobody))
        .With(new PrivatePage(chat.Private, rows, talk, nobody));

    /// <summary>
    /// The click action is null here because a row gets its partner, and with it the action, in
    /// Fill.
    /// </summary>
    private static Node PartnerRow() => Ui.Pressable("partner", In(0, 0, 232, 70), null, new PressLook { Light = 0.06f, Radius = 14 },
        new Skin(plain),
        Ui.Face("face", InDisc(36, 35, 25)),
        Ui.Picture("mark", InDisc(55, 53, 10), "badges/offline"),
        Ui.Text("name", Left(72, 32, 148).Inside, "", Texts.Name.Sized(20)),
        Ui.Text("state", Left(72, 55).Inside, "", Texts.Caption),
        Ui.Surface("news", InDisc(212, 50, 8), new BadgeShape()));

    protected override void OnEnable()
    {
        chat.Changed.Listen(UntilDisabled, _ => Show());
        Host.Get<IChat>().PrivateMessage.Listen(UntilDisabled, chat.Receive);
        Show();
    }

    private void Show()
    {
        (talk.Active, nobody.Active) = (chat.Partners.Count > 0, chat.Partners.Count == 0);
        // The id is the key of a row, so two partners with the same name keep separate rows.
        rows.Show(chat.Partners, static partner => partner.Id, Fill);
    }

    private void Fill(Node row, Partner partner)
    {
        row.Get<Button>().Clicked = () =>
        {
            chat.Select(partner);
            // Runs after Select even if this partner was already open, so clicking the open row
            // gets here too.
            Node.Above<ChatBox>()!.AwaitText();
        };
        row.Get<Skin>().Drawing = partner == chat.Open ? open : plain;
        row.Get<Picture>("face/face").Name = Avatars.Picture(partner.Avatar);
        row.Get<Picture>("mark").Name = partner.IsOnline ? "badges/online" : "badges/offline";
        // Literal keeps tags in a name from being read as markup, as LineList.Write does for
        // senders.
        row.Get<Label>("name").Text = Markup.Literal(partner.Name);
        row.Get<Label>("state").Text = partner.IsOnline ? "Online" : "Offline";
        row.Get<Label>("state").Colour = partner.IsOnline ? Palette.OwnLine : Palette.Soft;
        row.Find("news")!.Active = partner.HasNews;
    }
}
