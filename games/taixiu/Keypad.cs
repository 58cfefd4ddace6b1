using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The keypad on which the player enters the amount of a bet. The computer's keyboard can be used as well.</summary>
internal sealed class Keypad(BetEntry bet, Action confirm) : Control
{
    private const float Width = 532, Height = 470, SmallWindowScale = 0.86f;
    private Label amount = null!, title = null!;
    private int uncommittedDigitCount; // the number of entered digits that an input method can still change

    public static Node MakeNode(BetEntry bet, Action confirm, Action close)
    {
        Keypad pad = new(bet, confirm) { GetsFocusWhenWindowPressed = true };
        Node node = Ui.Picture("keypad", InParent(0, 0, Width, Height), "taixiu/keypad", null, new InputBlocker(), new Pane(), pad,
            new Node("plaque", InParent(131, -35, 270, 62), new DrawingView(new TitlePlaque()), new TitleAutoWidth(),
                new Node("title", FillParent, new Label("", TextStyles.WindowTitle.WithSize(32)).AssignTo(out pad.title))),
            new Node("focus", InParent(39, 54, 454, 46), new FocusRingOverlay(18)),
            Ui.Coin(AroundPointInParent(66, 77, 20)),
            Ui.Text("amount", TextPosition.Right(476, 90, 370).InParent, "0", new(37, FontWeight.ExtraBold, Palette.GoldText))
                .AssignTo(out pad.amount));
        for (int i = 1; i <= 9; i++)
        {
            int digit = i;
            node.Add(MakeKey($"key{digit}", 34 + (digit - 1) % 3 * 120, 128 + (digit - 1) / 3 * 76, () => bet.AppendDigit(digit)));
        }

        return node.With(
            MakeKey("key0", 34, 356, () => bet.AppendDigit(0)),
            MakeKey("key999", 154, 356, bet.AppendThreeZeros, width: 224),
            MakeKey("key-1", 394, 128, bet.DeleteDigit),
            MakeKey("key-2", 394, 204, close, shortcut: Key.Escape),
            MakeKey("key-3", 394, 280, confirm, height: 136)).Hidden();
    }

    private static Node MakeKey(string name, float x, float y, Action pressed, float width = 104, float height = 60, Key? shortcut = null)
    {
        PressableLook look = new() { Light = 0.12f, Radius = 16, PressedScale = 0.96f };
        Node node = Ui.Pressable(name, InParent(x, y, width, height), pressed, look);
        node.Get<Button>().Shortcut = shortcut;
        return node;
    }

    public void Show(int side, long gold)
    {
        title.Text = side == TaiXiuRound.TaiSide ? "Cược TÀI" : "Cược XỈU";
        amount.Text = AppUtil.FormatGrouped(gold);
    }

    /// <summary>
    /// Places the keypad next to the window. If a card table lies behind the window, the keypad would hide the player's cards
    /// there. In that case it covers the half of the window on which the player is not betting.
    /// </summary>
    public void SetPositionForSide(int side, bool isOverCardTable)
    {
        float centreX = side == TaiXiuRound.TaiSide ? TXControl.Width - 240 : 240;
        Node.Box = isOverCardTable ? InParent(centreX - Width / 2, 282 - Height / 2, Width, Height) : InParent(1116, 150, Width, Height);
        Node.Scale = new(isOverCardTable ? SmallWindowScale : 1);
    }

    /// <summary>Makes the keypad receive what the player types.</summary>
    public void TakeFocus() => Host.Input.SetFocus(this);

    public override bool AcceptsText => true;

    protected override void OnTextTyped(string text)
    {
        OnCompositionChanged(text);
        CommitComposition();
    }

    protected override void OnCompositionChanged(string text)
    {
        for (; uncommittedDigitCount > 0; uncommittedDigitCount--)
        {
            bet.DeleteDigit();
        }

        if (text.Any(char.IsLetter))
        {
            bet.ClearAmount(); // text with letters is not a bet, even if it contains a number
            return;
        }

        foreach (char digit in text.Where(char.IsAsciiDigit))
        {
            long previousAmount = bet.Amount;
            bet.AppendDigit(digit - '0');
            if (bet.Amount != previousAmount) // the amount does not change if it already has the maximum number of digits
            {
                uncommittedDigitCount++;
            }
        }
    }

    protected override void CommitComposition() => uncommittedDigitCount = 0;

    protected override bool OnKey(Key key, KeyModifiers modifiers)
    {
        switch (key)
        {
            case Key.Backspace:
                bet.DeleteDigit();
                return true;
            case Key.Enter:
                confirm();
                return true;
            default:
                return false;
        }
    }
}
