using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>What a key of the pad means beside its digit; every other number is an amount by itself.</summary>
internal static class PadKey
{
    public const int Clear = -4, Confirm = -3, Close = -2, Delete = -1, Tai = 30, Xiu = 31, Zeros = 999;
}

/// <summary>The pad on which a bet is typed. The computer's own keys do the same.</summary>
internal sealed class Keypad(Action<int> pressed) : Control
{
    private const float Width = 532, Height = 470, Small = 0.86f;
    private Label amount = null!, title = null!;
    private int held; // how many digits are shown of a number that an input method holds back

    /// <param name="pressed">A key of the pad, or the same one of the computer.</param>
    public static Node Make(Action<int> pressed)
    {
        Keypad pad = new(pressed) { KeepsKeys = true };
        Node node = Ui.Picture("keypad", In(0, 0, Width, Height), "taixiu/keypad", null, false, new Cover(), new Pane(), pad,
            new Node("plaque", In(131, -35, 270, 62), new Skin(new Plaque()), new PlaqueWidth(),
                new Node("title", All, new Label("", Texts.WindowTitle.Sized(32)).Out(out pad.title))),
            Ui.Coin(InDisc(66, 77, 20)),
            Ui.Text("amount", TextPlace.Right(476, 90, 370).Inside, "0", new(37, Weight.ExtraBold, Palette.GoldText)).As(out pad.amount));
        for (int digit = 1; digit <= 9; digit++)
        {
            node.Add(pad.Place(digit, 34 + (digit - 1) % 3 * 120, 128 + (digit - 1) / 3 * 76));
        }

        return node.With(
            pad.Place(0, 34, 356),
            pad.Place(PadKey.Zeros, 154, 356, 224),
            pad.Place(PadKey.Delete, 394, 128),
            pad.Place(PadKey.Close, 394, 204, shortcut: Key.Escape),
            pad.Place(PadKey.Confirm, 394, 280, 104, 136)).Hidden();
    }

    private Node Place(int key, float x, float y, float width = 104, float height = 60, Key? shortcut = null)
    {
        Node node = Ui.Pressable("key" + key, In(x, y, width, height), () => pressed(key), new PressLook { Light = 0.12f, Radius = 16, PressedScale = 0.96f });
        node.Get<Button>().Shortcut = shortcut;
        return node;
    }

    public void Show(int side, long gold)
    {
        title.Text = side == Round.Tai ? "Cược TÀI" : "Cược XỈU";
        amount.Text = AppUtil.FormatGrouped(gold);
    }

    /// <summary>Beside the window. Over a card table it would hide the cards: there it lies on the half that is not bet on.</summary>
    public void Put(int side, bool overTable)
    {
        float middle = side == Round.Tai ? TaiXiuLook.Width - 240 : 240;
        Node.Box = overTable ? In(middle - Width / 2, 282 - Height / 2, Width, Height) : In(1116, 150, Width, Height);
        Node.Scale = new(overTable ? Small : 1);
    }

    /// <summary>What is typed now goes here.</summary>
    public void TakeKeys() => Host.Input.SetFocus(this);

    public override bool TakesText => true;

    protected override void OnText(string text)
    {
        OnCompose(text);
        EndWord();
    }

    protected override void OnCompose(string text)
    {
        for (; held > 0; held--)
        {
            pressed(PadKey.Delete);
        }

        // A number in a sentence is no bet.
        foreach (int key in text.Any(char.IsLetter) ? [PadKey.Clear] : text.Where(char.IsAsciiDigit).Select(static digit => digit - '0'))
        {
            string before = amount.Text;
            pressed(key);
            held += amount.Text != before ? 1 : 0; // one too many is not taken
        }
    }

    protected override void EndWord() => held = 0;

    protected override bool OnKey(Key key, KeyModifiers with)
    {
        int? meant = key switch { Key.Backspace => PadKey.Delete, Key.Enter => PadKey.Confirm, _ => null };
        if (meant is { } own)
        {
            pressed(own);
        }

        return meant != null;
    }
}
