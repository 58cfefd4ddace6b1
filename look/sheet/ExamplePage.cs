using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Look.Sheet;

/// <summary>
/// An example of how to write a screen: one nested expression in <see cref="MakeNode"/> creates everything that is visible, and the
/// other methods contain the behaviour. On this page the player types gift codes and collects Gold. The page is tested in
/// ExamplePageTests.
/// </summary>
public sealed class ExamplePage : Component
{
    public const string Scene = "ExamplePage";

    private sealed record Gift(string Code, long Gold);

    // The parts that the methods below use. They are assigned in MakeNode.
    private CountUp balance = null!;
    private TextField codeField = null!;
    private FieldLook codeFieldLook = null!;
    private Button collectButton = null!;
    private Label errorLabel = null!;
    private RowList<Gift> giftRows = null!;

    private readonly List<Gift> gifts = [];
    private int requestCount;

    // ---- look

    public static Node MakeNode()
    {
        ExamplePage page = new();
        return new(Scene, FillParent, page,
            Ui.Picture("river", FillParent, "places/river-night"),
            Ui.Group("dusk", FillParent, new ColourFill(Palette.Dusk)),
            Ui.Window("gifts", OnCanvas(561, 150, 584, 640), "Giftcode", null,
                Ui.Balance("balance", InParent(34, 58, 516, 50), 1_234_567).AssignTo(out page.balance),
                Ui.Field("code", InParent(34, 130, 340, 58), "Nhập giftcode", "ticket", maxLength: 20)
                    .AssignTo(out page.codeField)
                    .AssignTo(out page.codeFieldLook),
                Ui.Button("collect", InParent(390, 130, 160, 58), "Nhận", clicked: page.CollectGift, shortcut: Key.Enter)
                    .AssignTo(out page.collectButton),
                Ui.Text("error", Left(38, 212, 508).InParent, "", TextStyles.Error).AssignTo(out page.errorLabel),
                Ui.Rows("rows", InParent(34, 230, 506, 376), 10, MakeGiftRow, out page.giftRows,
                    Ui.EmptyListMessage(516, 376, "Bạn chưa nhận quà nào.", "menu/gift-code"))));
    }

    /// <summary>Creates the row for one gift.</summary>
    private static Node MakeGiftRow() => Ui.Surface("row", InParent(0, 0, 506, 58), new Surface("#13FFFFFF", 12),
        Ui.Picture("picture", AroundPointInParent(36, 29, 22), "shop/reward-box"),
        Ui.Text("code", Left(74, 37, 216).InParent, "", TextStyles.Name),
        Ui.Text("gold", Right(460, 37, 150).InParent, "", TextStyles.Money),
        Ui.Coin(AroundPointInParent(482, 29, 13)));

    // ---- behaviour

    protected override void OnCreated() => codeField.Changed = _ => ShowError("");

    protected override void OnEnable() => ShowGifts();

    private void CollectGift()
    {
        if (codeField.Text.Length == 0)
        {
            ShowError("Bạn chưa nhập mã.");
            return;
        }

        collectButton.Waiting = codeField.Waiting = true; // prevents a second request
        RequestGift(codeField.Text, OnGiftCollected, OnGiftRefused);
    }

    private void OnGiftCollected(Gift gift)
    {
        collectButton.Waiting = codeField.Waiting = false;
        gifts.Insert(0, gift);
        codeField.Text = "";
        balance.Show(balance.Amount + gift.Gold);
        ShowGifts();
    }

    private void OnGiftRefused(string reason)
    {
        collectButton.Waiting = codeField.Waiting = false;
        ShowError(reason);
    }

    private void ShowError(string text)
    {
        errorLabel.Text = text;
        codeFieldLook.HasError = text.Length > 0;
    }

    private void ShowGifts() => giftRows.Show(gifts, gift => gift, (row, gift) =>
    {
        row.Get<Label>("code").Text = Markup.Escape(gift.Code); // typed by a player, so tags must be visible as text
        row.Get<Label>("gold").Text = $"+{gift.Gold:N0}";
    });

    /// <summary>Simulates the server: refuses the first code and accepts all others.</summary>
    private void RequestGift(string requestedCode, Action<Gift> onCollected, Action<string> onRefused) => UntilDestroyed.After(0.8, () =>
    {
        if (++requestCount == 1)
        {
            onRefused("Mã không hợp lệ.");
        }
        else
        {
            onCollected(new(requestedCode, 500_000));
        }
    });
}
