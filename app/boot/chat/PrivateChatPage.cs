/*
 * Shows the private conversations, or a single wide list when there are no partners. MakeNode
 * builds both pages and gives them to the component, which switches between them in Show. Clicking
 * a row calls chat.Select, whose Changed signal brings control back to Show, and FillRow then
 * updates the rows. The partners and the selection live in PrivateChat; this component keeps no
 * copy.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Chat;

/// <summary>The private tab of the chat: all chat partners at the left, and the messages of the selected conversation at the right.</summary>
internal sealed class PrivateChatPage(PrivateChat chat, RowList<ChatPartner> rows, Node conversationPage, Node emptyPage) : Component
{
    private static readonly Surface normalSurface = new("#0FFFFFFF", 14);
    private static readonly Surface selectedSurface = new(Palette.Selection, 14) { Line = Palette.Gold2 };

    public static Node MakeNode(ChatRooms rooms) => Ui.Group("private", FillParent,
        Ui.Group("talk", FillParent,
            Ui.Rows("partners", OnCanvas(54, 212, 232, 382), 8, MakePartnerRow, out RowList<ChatPartner> partnerRows),
            ChatMessageList.MakeNode("messages", OnCanvas(298, 212, 356, 382), "", rooms, ChatChannel.Private, alignBottom: true))
            .AssignTo(out Node conversationPage),
        ChatMessageList.MakeNode("nobody", OnCanvas(54, 212, 600, 462), "Chưa có tin nhắn riêng nào.", rooms, ChatChannel.Private)
            .AssignTo(out Node emptyPage))
        .With(new PrivateChatPage(rooms.PrivateChat, partnerRows, conversationPage, emptyPage));

    private static Node MakePartnerRow() => Ui.Pressable(
        "partner", InParent(0, 0, 232, 70), null, new PressableLook { Light = 0.06f, Radius = 14 },
        new DrawingView(normalSurface),
        Ui.Avatar("face", AroundPointInParent(36, 35, 25)),
        Ui.Picture("mark", AroundPointInParent(55, 53, 10), "badges/offline"),
        Ui.Text("name", Left(72, 32, 148).InParent, "", TextStyles.Name.WithSize(20)),
        Ui.Text("state", Left(72, 55).InParent, "", TextStyles.Caption),
        Ui.Surface("news", AroundPointInParent(212, 50, 8), new BadgeShape()));

    protected override void OnEnable()
    {
        chat.Changed.Listen(UntilDisabled, _ => Show());
        // Listening ends when the page is disabled. Receive marks a message of the open
        // conversation as read on the server, which must not happen while the player can't see it.
        Host.Get<IChat>().PrivateMessageReceived.Listen(UntilDisabled, chat.Receive);
        Show();
    }

    private void Show()
    {
        // Partners starts empty, so the empty page also shows until the first list has arrived.
        bool hasPartners = chat.Partners.Count > 0;
        conversationPage.Active = hasPartners;
        emptyPage.Active = !hasPartners;
        rows.Show(chat.Partners, static partner => partner.Id, FillRow);
    }

    private void FillRow(Node row, ChatPartner partner)
    {
        // Assigned anew at each fill because reloading the list creates new ChatPartner objects,
        // and the handler must pass on the current one.
        row.Get<Button>().Clicked = () =>
        {
            chat.Select(partner);
            Node.FindUpwards<ChatBox>()!.FocusInput();
        };
        // This comparison still works after a reload, as PrivateChat then takes CurrentPartner
        // from the new Partners.
        row.Get<DrawingView>().Drawing = partner == chat.CurrentPartner ? selectedSurface : normalSurface;
        row.Get<Picture>("face/face").Name = Avatars.GetPictureName(partner.Avatar);
        row.Get<Picture>("mark").Name = partner.IsOnline ? "badges/online" : "badges/offline";
        row.Get<Label>("name").Text = Markup.Escape(partner.Name);
        row.Get<Label>("state").Text = partner.IsOnline ? "Online" : "Offline";
        row.Get<Label>("state").Colour = partner.IsOnline ? Palette.LightGreen : Palette.SoftBlue;
        // PrivateChat clears the mark before it raises Changed, so a newly selected row is filled
        // without it.
        row.Find("news")!.Active = partner.HasUnreadMessages;
    }
}
