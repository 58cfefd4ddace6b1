/*
 * Joins a list of networks, a table of face values and a card form. A reply to RequestTabData
 * fills all three. The networks pass their selection to the form, and the form reports the
 * selected card back to ShowFaceValues, which repaints the table. The form therefore holds the
 * selection, and the table only mirrors it.
 */
using Korval.AccountUi.Frame;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Recharge;

/// <summary>The page for prepaid phone cards. It shows how much Gold each face value brings.</summary>
internal sealed class PhoneCardPage : TabPage
{
    private IReadOnlyList<PhoneCard> cards = [];
    private MobileNetworkList networks = null!;
    private RowList<PhoneCard> faceValueRows = null!;
    private PhoneCardForm form = null!;
    private Node noteBox = null!;
    private Label note = null!;

    public static Node MakeNode(string name)
    {
        PhoneCardPage page = new();
        // The lambda reads page.form when it runs, so the form may be created on the next line.
        // The cast holds because RequestTabData fills the list with phone card networks.
        page.networks = new() { SelectionChanged = network => page.form.SelectNetwork((PhoneCardNetwork)network) };
        page.form = new() { CardSelected = page.ShowFaceValues };
        return Ui.Group(name, FillParent,
            MobileNetworkList.MakeNode(page.networks),
            AccountFrameLook.MakeContentArea(hasTabs: true),
            Ui.Text("label", Left(485, 264), "Mệnh giá và số Gold nhận được", TextStyles.Label),
            Ui.Rows("values", OnCanvas(481, 278, 404, 556), 10, MakeFaceValueRow, out page.faceValueRows),
            PhoneCardForm.MakeNode(921, page.form),
            Ui.Surface("note", OnCanvas(921, 578, 584, 116), new Surface(new SKColor(0x06, 0x0A, 0x24, 115), 14),
                Ui.Icon("speaker", AroundPointInParent(34, 58, 14), Palette.Gold2),
                Ui.ScrollArea("scroll", InParent(68, 14, 500, 88), 0,
                    new Node("text", InParent(0, 0, 486, 84),
                        new Label("", TextStyles.Secondary, Align.Left) { Wrap = true, VerticalAlign = 0 }).AssignTo(out page.note)))
                .Hidden().AssignTo(out page.noteBox),
            page).Hidden();
    }

    /// <summary>
    /// Makes an empty row. ShowFaceValues finds the labels by these names, so both places must
    /// change together.
    /// </summary>
    private static Node MakeFaceValueRow() => Ui.Pressable(
        "value", InParent(0, 0, 404, 60), null, new PressableLook { Light = 0.06f, PressedScale = 0.99f },
        new DrawingView(),
        Ui.Text("face value", Left(26, 38, 96).InParent, "", new(23, FontWeight.ExtraBold, SKColors.White)),
        Ui.Coin(AroundPointInParent(139, 30, 15.5f)),
        Ui.Text("gold", Left(165, 38, 225).InParent, "", TextStyles.Name.WithFill(Palette.Gold2)));

    protected override string LoadingAreaName => "values"; // the form next to the values stays visible while they are loading

    public override void OnSelected() => form.Reset();

    public override void RequestTabData() => Load(AcceptedPhoneCards.ListRequest, reply =>
    {
        AcceptedPhoneCards newCards = AcceptedPhoneCards.Read(reply);
        // Must be set before SetPhoneCards, which calls ShowFaceValues through CardSelected, and
        // that reads this field.
        cards = newCards.Cards;
        form.SetPhoneCards(newCards);
        // Comes after SetPhoneCards, which ends by selecting no network here and would undo an
        // earlier selection.
        networks.Show(newCards.Networks);
        noteBox.Active = newCards.Note.Length > 0;
        note.Text = newCards.Note;
        // Measured after the text is set, so that a note taller than the scroll area can be
        // scrolled.
        note.Node.Box = InParent(0, 0, 486, note.PreferredHeight);
    });

    private void ShowFaceValues(PhoneCard? selectedCard) => faceValueRows.Show(cards, static (card, _) => card.FaceValue, (row, card, index) =>
    {
        row.Get<DrawingView>().Drawing = card == selectedCard ? RowSurface.Highlighted : RowSurface.ForRow(index);
        row.Get<Label>("face value").Text = card.FaceValueText;
        row.Get<Label>("gold").Text = $"= {AppUtil.FormatThousands(card.GoldAmount)} Gold";
        // The index counts cards from 0; SelectCard adds 1 to skip the prompt in the form's list.
        row.Get<Button>().Clicked = () => form.SelectCard(index);
    });
}
