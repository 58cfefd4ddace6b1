using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Overlays;

/// <summary>The right part of the events panel. Shows the selected event, or a message if there are no events.</summary>
internal sealed class PortalEventPage : Component
{
    private const float Width = 1208, TextWidth = 1084;

    private Node titlePlaque = null!, details = null!, emptyMessage = null!, textBackground = null!;
    private Label title = null!, text = null!;
    private ScrollView scroll = null!;
    private Button linkButton = null!;
    private LoadingIndicator loadingIndicator = null!;

    /// <param name="close">Closes the events panel.</param>
    /// <param name="openLink">Opens the link of the selected event.</param>
    /// <param name="page">The component that shows events in the new node.</param>
    public static Node MakeNode(Action close, Action openLink, out PortalEventPage page)
    {
        page = new();
        return Ui.Window("detail", GetWindowBox(isCentred: false), "", close,
            Ui.Group("event", FillParent,
                MakeHeader().AssignTo(out page.title),
                Ui.SunkenArea("well", GetTextArea(hasLink: true), 20, 0.5f).AssignTo(out page.textBackground),
                Ui.ScrollArea("scroll", GetTextBox(hasLink: true), 0,
                    new Node("text", InParent(0, 0, TextWidth, 0),
                        new Label("", TextStyles.Body, Align.Left) { Wrap = true, AutoSize = true, MaxWidth = TextWidth }
                            .AssignTo(out page.text)))
                    .AssignTo(out page.scroll),
                Ui.Button("link", InParent(454, 778, 300, 62), "Xem thêm", clicked: openLink, icon: "open-outside", fontSize: 26)
                    .AssignTo(out page.linkButton))
                .AssignTo(out page.details),
            Ui.Group("empty", FillParent,
                SoftLight.CreateInParent(Width / 2, 400, 136),
                Ui.Picture("picture", AroundPointInParent(Width / 2, 400, 80), "menu/events"),
                Ui.Text("text", Centre(Width / 2, 526).InParent, "Hiện chưa có sự kiện nào", TextStyles.Secondary))
                .AssignTo(out page.emptyMessage),
            LoadingIndicator.MakeNode(AroundPointInParent(Width / 2, 440, 30)).AssignTo(out page.loadingIndicator),
            Ui.TitlePlaque("Sự kiện", Width).AssignTo(out page.titlePlaque))
            .With(page);
    }

    // All events have the same picture. Its lower part is darkened, so that the title is readable.
    private static Node MakeHeader() => Ui.Group("head", InParent(34, 34, 1140, 260),
        Ui.Group("window", FillParent, new ClipMask(18),
            Ui.Picture("picture", InParent(0, -244, 1640, 923), "places/loading"),
            Ui.Surface("dusk", FillParent, new Surface("#000A0F38 #000A0F38@50 #D90A0F38", 0))),
        Ui.Surface("edge", FillParent, new Surface(SKColors.Transparent, 18) { Line = Palette.GoldLeaf.Fade(0.8f) }),
        Ui.Text("title", Left(32, 228, 1070).InParent, "", new TextStyle(36, FontWeight.ExtraBold, SKColors.White).WithOutline(7, "#0A0F38")));

    private static Box GetWindowBox(bool isCentred) => InParent(isCentred ? (Host.CanvasWidth - Width) / 2 : 458, 40, Width, 880);

    // The text area is shorter if there is a link button below it.
    private static Box GetTextArea(bool hasLink) => InParent(34, 318, 1140, hasLink ? 426 : 528);

    private static Box GetTextBox(bool hasLink)
    {
        const float Margin = 20;
        Box area = GetTextArea(hasLink);
        return InParent(area.Centre.X - TextWidth / 2, area.Y + Margin, TextWidth, area.Height - 2 * Margin);
    }

    /// <summary>Appears if loading the list of events or the text of an event takes long.</summary>
    public LoadingIndicator LoadingIndicator => loadingIndicator;

    /// <summary>Shows an empty page while the list of events is loading.</summary>
    public void Clear() => Arrange(isEventSelected: false, isListEmpty: false);

    public void ShowEmptyList() => Arrange(isEventSelected: false, isListEmpty: true);

    /// <summary>Shows the title and the link of an event, and loads its text.</summary>
    public void Show(PortalEvent portalEvent)
    {
        Arrange(isEventSelected: true, isListEmpty: false);
        title.Text = AppUtil.StripRichText(portalEvent.Title);
        text.Text = "";

        bool hasLink = WebAddress.IsValid(LinkedText.AddMissingScheme(portalEvent.Link));
        linkButton.Node.Active = hasLink;
        textBackground.Box = GetTextArea(hasLink);
        scroll.Node.Box = GetTextBox(hasLink);
        this.LoadList(loadingIndicator, new OutgoingRequest("EVENT.DETAIL").WriteInt(portalEvent.Id), reply =>
        {
            int id = reply.ReadInt();
            reply.ReadString(); // the title
            reply.ReadString(); // the summary
            string description = reply.ReadString();
            text.ShowTextWithLinks(id == portalEvent.Id ? description : "");
            scroll.Offset = 0;
        });
    }

    // If there are no events, the list next to the page is hidden. The page is then centred and has a title of its own.
    private void Arrange(bool isEventSelected, bool isListEmpty)
    {
        Node.Box = GetWindowBox(isCentred: isListEmpty);
        titlePlaque.Active = isListEmpty;
        details.Active = isEventSelected;
        emptyMessage.Active = isListEmpty;
    }
}
