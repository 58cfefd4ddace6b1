using System.Numerics;
using SkiaSharp;

namespace Korval.Look;

/// <summary>The parts of the game's look, to be nested into one expression.</summary>
public static partial class Ui
{
    // ---- plain parts

    public static Node Group(string name, Box box, params ReadOnlySpan<Part> parts) => new(name, box, parts);

    public static Node Picture(string name, Box box, string picture, SKColor? colour = null, bool round = false, params ReadOnlySpan<Part> parts)
    {
        Node node = new(name, box, new Picture(picture, round) { Colour = colour });
        node.Add(parts);
        return node;
    }

    /// <summary>An icon in one colour.</summary>
    public static Node Icon(string icon, Box box, SKColor? colour = null) => Picture("icon", box, "icons/" + icon, colour ?? Palette.Soft);

    public static Node Surface(string name, Box box, Drawing surface, params ReadOnlySpan<Part> parts)
    {
        Node node = new(name, box, new Skin(surface));
        node.Add(parts);
        return node;
    }

    /// <summary>A sunken area: lists, balances.</summary>
    public static Node Well(string name, Box box, float radius = 20, float strength = 0.62f, params ReadOnlySpan<Part> parts) =>
        Surface(name, box, new Surface(new SKColor(0x06, 0x0A, 0x24, (byte)(255 * strength)), radius) { Sunken = true }, parts);

    /// <summary>One line of text at a baseline.</summary>
    public static Node Text(string name, TextPlace at, string text, TextStyle style)
    {
        float middle = at.Baseline - 0.36f * style.Size;
        Node node = new(name)
        {
            Pivot = new(at.Align switch { Align.Left => 0, Align.Right => 1, _ => 0.5f }, 0.5f),
            Box = new(at.X, middle, 0, 0, at.OnCanvas),
        };
        return node.With(new Label(text, style, at.Align) { Fit = true, Maximum = at.Max });
    }

    /// <summary>Several lines in a box, broken where they must.</summary>
    public static Node Paragraph(string name, Box box, string text, TextStyle style, Align align = Align.Left, float upright = 0) =>
        new(name, box, new Label(text, style, align) { Wrap = true, Upright = upright });

    // ---- controls

    public static Node Button(string name, Box box, string text, ButtonColour colour = ButtonColour.Gold, Action? clicked = null, string? icon = null, float size = 0, Key? shortcut = null)
    {
        size = size > 0 ? size : 0.4f * box.Height;
        float iconSize = icon == null ? 0 : Math.Min(30, size * 1.25f), edge = Math.Min(24, box.Width * 0.12f);
        Node content = new("content", Box.All, new Row { Gap = 8, Align = 0.5f });
        if (icon != null)
        {
            content.Add(ButtonIcon(icon, Box.In(0, 0, iconSize, iconSize), colour));
        }

        if (text.Length > 0)
        {
            content.Add(new Node("label", Box.In(0, 0, 0, 0), new Label(text, ButtonText(size, colour)) { Fit = true, Maximum = box.Width - 2 * edge - (icon == null ? 0 : iconSize + 8) }));
        }

        return new(name, box, new Button { Clicked = clicked, Shortcut = shortcut }, new ButtonLook(colour), content);
    }

    private static TextStyle ButtonText(float size, ButtonColour colour) => colour == ButtonColour.Gold
        ? new(size, Weight.ExtraBold, Palette.Brown)
        : new TextStyle(size, Weight.ExtraBold, colour == ButtonColour.Blue ? Palette.Cream : SKColors.White) { Outline = 4, OutlineColour = colour.Lip() };

    public static Node RoundButton(string name, Box box, string icon, ButtonColour colour = ButtonColour.Blue, Action? clicked = null, Key? shortcut = null)
    {
        float size = 0.55f * box.Width;
        return new(name, box,
            new Button { Clicked = clicked, Shortcut = shortcut },
            new ButtonLook(colour, round: true),
            new Node("content", Box.All, ButtonIcon(icon, Box.In((box.Width - size) / 2, (box.Height - size) / 2, size, size), colour)));
    }

    private static Node ButtonIcon(string icon, Box box, ButtonColour colour)
    {
        Node node = Icon(icon, box, SKColors.White);
        Colour(node.Get<Picture>(), colour);
        return node;
    }

    private static void Colour(Picture icon, ButtonColour colour)
    {
        icon.Colour = colour switch { ButtonColour.Gold => Palette.Brown, ButtonColour.Blue => Palette.Cream, _ => SKColors.White };
        icon.Outline = colour == ButtonColour.Gold ? null : colour.Lip();
    }

    /// <summary>Gives a button another colour, its icon and its text with it.</summary>
    public static void Recolour(Node button, ButtonColour colour)
    {
        button.Get<ButtonLook>().Colour = colour;
        if (button.Find("icon")?.Get<Picture>() is { } icon)
        {
            Colour(icon, colour);
        }

        if (button.Find("label")?.Get<Label>() is { } label)
        {
            label.Style = ButtonText(label.Style.Size, colour);
        }
    }

    /// <summary>A blue button that switches something is jade while that is on.</summary>
    public static void ShowOn(this Button button, bool on)
    {
        Recolour(button.Node, on ? ButtonColour.Jade : ButtonColour.Blue);
        button.Host.Input.HoldOff(button.Node, pale: false); // a double press switches once
    }

    /// <summary>A text that is pressed like a button; a line appears below it under the mouse.</summary>
    public static Node TextButton(string name, TextPlace at, string text, TextStyle style, Action? clicked = null) =>
        Text(name, at, text, style).With(new Button { Clicked = clicked }, new TextButtonLook());

    /// <summary>Whatever is in it can be pressed as one: rows, tiles, names.</summary>
    public static Node Pressable(string name, Box box, Action? clicked, PressLook look, params ReadOnlySpan<Part> parts)
    {
        Node node = new(name, box, new Button { Clicked = clicked }, look);
        node.Add(parts);
        return node;
    }

    public static Node Field(string name, Box box, string placeholder = "", string? icon = null, TextFieldKind kind = TextFieldKind.Text, int limit = 0, bool manyLines = false)
    {
        FieldLook look = new();
        TextField field = new()
        {
            Placeholder = placeholder,
            Kind = kind,
            Limit = limit,
            ManyLines = manyLines,
            Style = Texts.Body,
            Left = icon == null ? 18 : 60,
            Right = kind == TextFieldKind.Password ? 62 : 18,
        };
        Node node = new(name, box, look, field);
        if (icon != null)
        {
            Node picture = Icon(icon, Box.In(18, (box.Height - 27) / 2, 27, 27), Palette.Quiet);
            look.Icon = picture.Get<Skin>();
            node.Add(picture);
        }

        if (kind == TextFieldKind.Password)
        {
            Node eye = new("eye", Box.InDisc(box.Width - 32, box.Height / 2, 15), new Picture("icons/eye") { Colour = Palette.Quiet });
            eye.Add(new Button { LayoutClicked = Reveal, Sound = "", SkipsTab = true }, new PressLook());
            node.Add(eye);

            void Reveal()
            {
                field.Reveal = !field.Reveal;
                eye.Get<Picture>().Colour = field.Reveal ? Palette.Gold2 : Palette.Quiet;
                field.Host.Input.SetFocus(field);
            }
        }

        return node;
    }

    public static Node Switch(string name, Box box, bool on = false, Action<bool>? changed = null) =>
        new(name, box, new Toggle { Checked = on, Changed = changed }, new SwitchLook());

    public static Node Slider(string name, Box box, float minimum, float maximum, float value, bool wholeSteps = false, Action<float>? changed = null) =>
        new(name, box, new Slider { Minimum = minimum, Maximum = maximum, WholeSteps = wholeSteps, Value = value, Changed = changed }, new SliderLook());

    public static Node Tabs(string name, Box box, Action<int>? changed, params ReadOnlySpan<string> titles)
    {
        Tabs tabs = new() { Changed = changed };
        Node node = Well(name, box, 16);
        node.Add(tabs);
        for (int i = 0; i < titles.Length; i++)
        {
            Button button = new();
            node.Add(new Node("tab" + i, Box.In(4, 4, 0, box.Height - 8), button, new PressLook { Light = 0.08f, PressedScale = 1, OffAlpha = 0.45f }, new Label(titles[i], new(box.Height > 48 ? 21 : 19, Weight.Bold, Palette.Soft))));
            tabs.Add(button);
        }

        return node;
    }

    public static Node Dropdown(string name, Box box, int chosen, Action<int>? changed, params string[] options)
    {
        Node node = new(name, box,
            new FieldLook(),
            new Button(),
            new Node("label", Box.In(18, 0, box.Width - 72, box.Height), new Label("", Texts.Body, Align.Left)),
            Icon("down", Box.In(box.Width - 44, (box.Height - 26) / 2, 26, 26), Palette.Quiet));
        node.Add(new Dropdown { Options = options, Chosen = chosen, Changed = changed });
        return node;
    }

    public static readonly ScrollBar ScrollBar = new(new Surface(Palette.Well, 4), new Surface(Palette.GoldFace, 4));

    /// <summary>A list that scrolls inside its box; its content grows downwards with its rows.</summary>
    public static Node Scroll(string name, Box box, float gap, params ReadOnlySpan<Part> rows) => ScrollList(name, box, gap, null, rows);

    /// <summary>Rows of records; the function makes one row. What stands there when there are none comes from <see cref="Empty"/>.</summary>
    public static Node Rows<T>(string name, Box box, float gap, Func<Node> row, out RowList<T> list, Node? empty = null)
    {
        Node node = ScrollList(name, box, gap, list = new(row) { Empty = empty?.Hidden() });
        return empty == null ? node : node.With(empty);
    }

    /// <summary>What an empty list of this size says: one line of text, below a picture where there is room for it.</summary>
    public static Node Empty(float width, float height, string text, string? picture = null)
    {
        const float Size = 160;
        float top = (height - Size - 48) / 2;
        Node node = Group("empty", Box.In(0, 0, width, height),
            Text("text", TextPlace.Mid(width / 2, picture == null ? height / 2 + 7 : top + Size + 44, width - 24).Inside, text, Texts.Secondary));
        return picture == null ? node : node.With(
            SoftLight.In(width / 2, top + Size / 2, Math.Min(0.85f * Size, height / 2)),
            Picture("picture", Box.In((width - Size) / 2, top, Size, Size), picture));
    }

    private static Node ScrollList(string name, Box box, float gap, Component? list, params ReadOnlySpan<Part> rows)
    {
        Node content = new("content") { Pivot = new(0, 1), Box = Box.In(0, 0, box.Width, 0) }; // grows downwards
        content.Add(new Row { Downwards = true, Gap = gap, Across = 0, Fit = true });
        if (list != null)
        {
            content.Add(list);
        }

        content.Add(rows);
        return new(name, box, new Clip(), new ScrollView { Bar = ScrollBar, BarInset = 14 }, content);
    }

    // ---- pieces

    public static Node Badge(string name, Vector2 middle, string text)
    {
        Node node = new(name, Box.In(middle.X - 14, middle.Y - 14, 28, 28), new Skin(new BadgeShape()), new Badge());
        node.Add(new Node("label", Box.All, new Label(text, Texts.Badge)));
        return node;
    }

    /// <summary>The name below a floating button, as wide as it is long; middle and top count in the parent.</summary>
    public static Node NamePlate(string name, float middle, float top, string text) => new(name, Box.In(middle, top, 0, 26),
        new Skin(new Surface(SKColor.Parse("#10174A"), 13) { Line = Palette.Leaf }),
        new Row { Fit = true, Padding = 9 },
        Text("text", TextPlace.Left(0, 0).Inside, text, new(16, Weight.Bold, Palette.Cream)));

    public static Node Coin(Box box) => Picture("coin", box, "effects/coin-1");

    /// <summary>A player's face in its gold ring.</summary>
    public static Node Face(string name, Box disc, string avatar = "avatars/unknown", string frame = "avatars/frame-seat")
    {
        float r = disc.Width / 2, over = 0.05f * r;
        return new(name, disc,
            new Skin(new Surface(Palette.Outline, 999) { Shadow = (4, 4, 0.45f) }),
            new Node("face", Box.In(-over, -over, 2.1f * r, 2.1f * r), new Picture(avatar, round: true)),
            new Node("frame", Box.In(-over, -over, 2.1f * r, 2.1f * r), new Picture(frame)));
    }

    /// <summary>A well with a coin over its left end and the sum at its right.</summary>
    public static Node Balance(string name, Box box, long amount = 0, string? caption = null, float coinRadius = 27, TextStyle? style = null)
    {
        style ??= Texts.Balance;
        Node node = Well(name, box, 99);
        node.Add(new Node("coin", Box.InDisc(24, box.Height / 2, coinRadius * 1.125f), new Picture("effects/coin-1")));
        if (caption != null)
        {
            node.Add(Text("caption", TextPlace.Left(62, box.Height / 2 + 6.5f).Inside, caption, new(18, Weight.Bold, Palette.Soft)));
        }

        CountUp count = new();
        node.Add(Text("amount", TextPlace.Right(box.Width - 22, box.Height / 2 + 0.36f * style.Size, box.Width - (caption == null ? 84 : 136)).Inside, "", style).With(count));
        count.Show(amount, atOnce: true);
        return node;
    }

    // ---- windows

    /// <summary>A panel with its plaque and, if wanted, its red close button. Presses on it end here.</summary>
    public static Node Window(string name, Box box, string title, Action? close, params ReadOnlySpan<Part> parts)
    {
        Node node = new(name, box, new Skin(new Panel()), new Cover());
        node.Add(parts);
        if (title.Length > 0)
        {
            node.Add(Plaque(title, box.Width));
        }

        if (close != null)
        {
            node.Add(CloseButton(box.Width, close));
        }

        return node;
    }

    private static Node CloseButton(float width, Action close) =>
        RoundButton("close", Box.InDisc(width - 18, 18, 27), "x", ButtonColour.Red, close, Key.Escape);

    /// <summary>The sign with a window's title, over the middle of its upper edge.</summary>
    public static Node Plaque(string title, float width, float size = 30, float top = -30)
    {
        const float Corners = 106; // with a round button in each of them, and a gap
        PlaqueWidth fits = new();
        fits.Least = Math.Min(fits.Least, width - Corners);
        Node plaque = new("plaque", Box.In(width / 2 - 130, top, 260, 64), new Skin(new Plaque()), fits);
        plaque.Add(new Node("title", Box.All, new Label(title, Texts.WindowTitle.Sized(size)) { Maximum = width - 212 }));
        return plaque;
    }

    /// <summary>A window over the dimmed screen, closed at first.</summary>
    /// <param name="close">Gives the window the red button that closes it, as Escape does.</param>
    /// <param name="pressBeside">Closes what needs no answer by a press beside it.</param>
    public static Node Dialog(string name, Node window, bool close = false, bool pressBeside = false, Vector2? from = null, float scrim = 0.72f)
    {
        Cover cover = new();
        Node dim = new("scrim", Box.All, new Shade(Palette.Ink.Fade(scrim)), cover);
        Popup popup = new() { Scrim = dim, Window = window, From = from, CoversAll = true, Stays = Stays.WithPlayer };
        if (close || pressBeside)
        {
            popup.Closes = popup.Close;
        }

        if (pressBeside)
        {
            cover.Clicked = popup.Close;
        }

        if (close)
        {
            window.Add(CloseButton(window.Width, popup.Close));
        }

        return new(name, Box.All, popup, dim, window) { Active = false };
    }

    /// <summary>The board with a screen's title at the upper edge.</summary>
    public static Node TitleBoard(string name, string title) =>
        new(name, Box.On(663, 0, 380, 82), new Skin(new TitleBoard()), new PlaqueWidth { More = 130, Least = 200 },
            new Node("title", Box.All, new Label(title, Texts.ScreenTitle.Sized(28)) { Maximum = 500 }) { Position = new(0, 3) });

    // ---- for nested expressions

    public static Node With(this Node node, params ReadOnlySpan<Part> parts)
    {
        node.Add(parts);
        return node;
    }

    public static Node As(this Node node, out Node field) => field = node;

    /// <summary>Keeps a component of the node for the behaviour.</summary>
    public static Node As<T>(this Node node, out T field) where T : Component
    {
        field = node.TryGet<T>() ?? node.All<T>(hiddenToo: true).First();
        return node;
    }

    /// <summary>The same for a component that is just being made.</summary>
    public static T Out<T>(this T component, out T field) where T : Component => field = component;

    /// <summary>Keeps the text on a window's plaque, for who changes it.</summary>
    public static Node TitleAs(this Node window, out Label title)
    {
        title = window.Get<Label>("plaque/title");
        return window;
    }

    /// <summary>Keeps a window's red button.</summary>
    public static Node CloseAs(this Node window, out Button close)
    {
        close = window.Get<Button>("close");
        return window;
    }

    public static Node Hidden(this Node node)
    {
        node.Active = false;
        return node;
    }

    public static Node Faded(this Node node, float alpha)
    {
        node.Alpha = alpha;
        return node;
    }

    /// <summary>The button leads a screen back, and where it leads another such one can lie in its place.</summary>
    public static Node LeadingBack(this Node button)
    {
        button.Get<Button>().LeadsBack = true;
        return button;
    }

    /// <summary>What is pressed in there sounds so.</summary>
    public static Node Sounding(this Node node, string sound)
    {
        foreach (ClickControl control in node.All<ClickControl>(hiddenToo: true))
        {
            control.Sound = sound;
        }

        return node;
    }

    /// <summary>The Tab key goes past the buttons in there: what they do can be done beside them too.</summary>
    public static Node PastTab(this Node node)
    {
        foreach (Button button in node.All<Button>(hiddenToo: true))
        {
            button.SkipsTab = true;
        }

        return node;
    }

    public static void SetText(this Node node, string text) => (node.TryGet<Label>() ?? node.All<Label>(hiddenToo: true).First()).Text = text;
}
