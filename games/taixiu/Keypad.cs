using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The key numbers with a special meaning. Other numbers stand for a digit or, from 1,000 on, for an amount of Gold.</summary>
internal static class KeypadKey
{
    public const int Clear = -4, Confirm = -3, Close = -2, Delete = -1, SelectTai = 30, SelectXiu = 31, ThreeZeros = 999;
}

/// <summary>The keypad on which the player enters a bet. The computer's keyboard can be used as well.</summary>
internal sealed class Keypad(Action<int> pressed) : Control
{
    private const float Width = 532, Height = 470, SmallWindowScale = 0.86f;
    private Label amount = null!, title = null!;
    private int uncommittedDigitCount; // the number of displayed digits that an input method can still change

    /// <param name="pressed">Called with the key number, for the keypad's own keys and for the computer's keyboard.</param>
    public static Node MakeNode(Action<int> pressed)
    {
        Keypad pad = new(pressed) { GetsFocusWhenWindowPressed = true };
        Node node = Ui.Picture("keypad", InParent(0, 0, Width, Height), "taixiu/keypad", null, false, new InputBlocker(), new Pane(), pad,
            new Node("plaque", InParent(131, -35, 270, 62), new DrawingView(new TitlePlaque()), new TitleAutoWidth(),
                new Node("title", FillParent, new Label("", TextStyles.WindowTitle.WithSize(32)).AssignTo(out pad.title))),
            Ui.Coin(AroundPointInParent(66, 77, 20)),
            Ui.Text("amount", TextPosition.Right(476, 90, 370).InParent, "0", new(37, FontWeight.ExtraBold, Palette.GoldText))
                .AssignTo(out pad.amount));
        for (int digit = 1; digit <= 9; digit++)
        {
            node.Add(pad.MakeKey(digit, 34 + (digit - 1) % 3 * 120, 128 + (digit - 1) / 3 * 76));
        }

        return node.With(
            pad.MakeKey(0, 34, 356),
            pad.MakeKey(KeypadKey.ThreeZeros, 154, 356, 224),
            pad.MakeKey(KeypadKey.Delete, 394, 128),
            pad.MakeKey(KeypadKey.Close, 394, 204, shortcut: Key.Escape),
            pad.MakeKey(KeypadKey.Confirm, 394, 280, 104, 136)).Hidden();
    }

    private Node MakeKey(int key, float x, float y, float width = 104, float height = 60, Key? shortcut = null)
    {
        PressableLook look = new() { Light = 0.12f, Radius = 16, PressedScale = 0.96f };
        Node node = Ui.Pressable("key" + key, InParent(x, y, width, height), () => pressed(key), look);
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
        float centreX = side == TaiXiuRound.TaiSide ? TaiXiuLook.Width - 240 : 240;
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
            pressed(KeypadKey.Delete);
        }

        // Text with letters is not a bet, even if it contains a number.
        foreach (int key in text.Any(char.IsLetter) ? [KeypadKey.Clear] : text.Where(char.IsAsciiDigit).Select(static digit => digit - '0'))
        {
            string previousText = amount.Text;
            pressed(key);
            if (amount.Text != previousText) // the text does not change if the amount already has the maximum number of digits
            {
                uncommittedDigitCount++;
            }
        }
    }

    protected override void CommitComposition() => uncommittedDigitCount = 0;

    protected override bool OnKey(Key key, KeyModifiers modifiers)
    {
        int? keypadKey = key switch { Key.Backspace => KeypadKey.Delete, Key.Enter => KeypadKey.Confirm, _ => null };
        if (keypadKey is { } pressedKey)
        {
            pressed(pressedKey);
        }

        return keypadKey != null;
    }
}
