/*
 * Shows the accepted card values as rows beside a CardForm, with a network list and an optional
 * note. RequestTabData loads the data and passes it to the form, which reports value 0 and so
 * makes ShowValues draw the rows. The form's drop-down holds the choice; rows only pass clicks to
 * it and are redrawn when it reports a value.
 */
using Korval.AccountUi.Frame;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Recharge;

/// <summary>Prepaid cards, with the Gold that each brings.</summary>
internal sealed class CardPage : TabPage
{
    /// <summary>
    /// Kept because each new choice redraws the rows without another request.
    /// </summary>
    private IReadOnlyList<PhoneCard> cards = [];
    private NetworkList networks = null!;
    private RowList<PhoneCard> values = null!;
    private CardForm form = null!;
    private Node noteBox = null!;
    private Label note = null!;

    public static Node Make(string name)
    {
        CardPage page = new();
        return Ui.Group(name, All,
            NetworkList.Make(page.networks = new() { Changed = network => page.form.Network = (CardNetwork)network }),
            FrameLook.Content(tabs: true),
            Ui.Text("label", Left(485, 264), "Mệnh giá và số Gold nhận được", Texts.Label),
            Ui.Rows("values", On(481, 278, 404, 556), 10, ValueRow, out page.values),
            CardForm.Make(921, page.form = new() { ValueChosen = page.ShowValues }),
            Ui.Surface("note", On(921, 578, 584, 116), new Surface(new SKColor(0x06, 0x0A, 0x24, 115), 14),
                Ui.Icon("speaker", InDisc(34, 58, 14), Palette.Gold2),
                Ui.Scroll("scroll", In(68, 14, 500, 88), 0, new Node("text", In(0, 0, 486, 84), new Label("", Texts.Secondary, Align.Left) { Wrap = true, Upright = 0 }).As(out page.note))).Hidden().As(out page.noteBox),
            page).Hidden();
    }

    private static Node ValueRow() => Ui.Pressable("value", In(0, 0, 404, 60), null, new PressLook { Light = 0.06f, PressedScale = 0.99f },
        new Skin(),
        Ui.Text("face value", Left(26, 38, 96).Inside, "", new(23, Weight.ExtraBold, SKColors.White)),
        Ui.Coin(InDisc(139, 30, 15.5f)),
        Ui.Text("gold", Left(165, 38, 225).Inside, "", Texts.Name.In(Palette.Gold2)));

    protected override string Awaited => "values"; // beside it there is a form

    public override void Enter() => form.Enter();

    public override void RequestTabData() => Load(PhoneCards.Question, reply =>
    {
        PhoneCards read = PhoneCards.Read(reply);
        // Must be set before form.Offer, which calls ShowValues during its work.
        cards = read.Cards;
        values.Node.Above<ScrollView>()!.Offset = 0;
        form.Offer(read);
        // Comes after form.Offer, which sets the form's network to null; a network reported
        // through Changed before that would be lost.
        networks.Show(read.Networks);
        noteBox.Active = read.Note.Length > 0;
        note.Text = read.Note;
        // Measured after the text is set, so that the scrolled area fits a note of any length.
        note.Node.Box = In(0, 0, 486, note.PreferredHeight);
    });

    private void ShowValues(int chosen)
    {
        int place = 0;
        values.Show(cards, static card => card.FaceValue, (row, card) =>
        {
            int option = ++place;
            // Options count from 1 as in the drop-down, so a chosen value of 0 highlights no row.
            row.Get<Skin>().Drawing = option == chosen ? RowSurface.Own : RowSurface.Of(option - 1);
            row.Get<Label>("face value").Text = card.Label;
            row.Get<Label>("gold").Text = $"= {AppUtil.FormatThousands(card.Gold)} Gold";
            row.Get<Button>().Clicked = () => form.ChooseValue(option);
        });
    }
}
