using System.Numerics;
using SkiaSharp;

namespace Korval.Look;

/// <summary>Creates the standard parts of the user interface. The calls can be nested into one expression.</summary>
public static class Ui
{
    // ---- basic parts

    public static Node Group(string name, Box box, params ReadOnlySpan<NodeOrComponent> parts) => new(name, box, parts);

    public static Node Picture(string name, Box box, string picture, SKColor? colour = null, params ReadOnlySpan<NodeOrComponent> parts)
    {
        Node node = new(name, box, new Picture(picture) { Colour = colour });
        node.Add(parts);
        return node;
    }

    /// <summary>Creates a single-coloured icon.</summary>
    public static Node Icon(string icon, Box box, SKColor? colour = null) =>
        Picture("icon", box, "icons/" + icon, colour ?? Palette.SoftBlue);

    public static Node Surface(string name, Box box, Drawing surface, params ReadOnlySpan<NodeOrComponent> parts)
    {
        Node node = new(name, box, new DrawingView(surface));
        node.Add(parts);
        return node;
    }

    /// <summary>Creates a sunken area, for example for a list or a balance.</summary>
    public static Node SunkenArea(string name, Box box, float radius = 20, float opacity = 0.62f, params ReadOnlySpan<NodeOrComponent> parts) =>
        Surface(name, box, new Surface(new SKColor(0x06, 0x0A, 0x24, (byte)(255 * opacity)), radius) { IsSunken = true }, parts);

    /// <summary>Creates one line of text.</summary>
    public static Node Text(string name, TextPosition position, string text, TextStyle style)
    {
        float centreY = position.Baseline - 0.36f * style.Size;
        Node node = new(name)
        {
            Pivot = new(position.Align switch { Align.Left => 0, Align.Right => 1, _ => 0.5f }, 0.5f),
            Box = position.IsOnCanvas ? Box.OnCanvas(position.X, centreY, 0, 0) : Box.InParent(position.X, centreY, 0, 0),
        };
        return node.With(new Label(text, style, position.Align) { AutoSize = true, MaxWidth = position.MaxWidth });
    }

    /// <summary>Creates a text with word wrap.</summary>
    public static Node Paragraph(string name, Box box, string text, TextStyle style, Align align = Align.Left, float verticalAlign = 0) =>
        new(name, box, new Label(text, style, align) { Wrap = true, VerticalAlign = verticalAlign });

    // ---- controls

    public static Node Button(
        string name, Box box, string text, ButtonColour colour = ButtonColour.Gold, Action? clicked = null,
        string? icon = null, float fontSize = 0, Key? shortcut = null)
    {
        fontSize = fontSize > 0 ? fontSize : 0.4f * box.Height;
        float iconSize = icon == null ? 0 : Math.Min(30, fontSize * 1.25f);
        float margin = Math.Min(24, box.Width * 0.12f);
        Node content = new("content", Box.FillParent, new StackLayout { Gap = 8, Align = 0.5f });
        if (icon != null)
        {
            content.Add(ButtonIcon(icon, Box.InParent(0, 0, iconSize, iconSize), colour));
        }

        if (text.Length > 0)
        {
            float maxTextWidth = box.Width - 2 * margin - (icon == null ? 0 : iconSize + 8);
            Label label = new(text, GetButtonTextStyle(fontSize, colour)) { AutoSize = true, MaxWidth = maxTextWidth };
            content.Add(new Node("label", Box.InParent(0, 0, 0, 0), label));
        }

        return new(name, box, new Button { Clicked = clicked, Shortcut = shortcut }, new ButtonLook(colour), content);
    }

    private static TextStyle GetButtonTextStyle(float fontSize, ButtonColour colour)
    {
        if (colour == ButtonColour.Gold)
        {
            return new(fontSize, FontWeight.ExtraBold, Palette.Brown);
        }

        SKColor textColour = colour == ButtonColour.Blue ? Palette.Cream : SKColors.White;
        return new(fontSize, FontWeight.ExtraBold, textColour) { OutlineWidth = 4, OutlineColour = colour.GetEdgeColour() };
    }

    public static Node RoundButton(
        string name, Box box, string icon, ButtonColour colour = ButtonColour.Blue, Action? clicked = null, Key? shortcut = null)
    {
        float size = 0.55f * box.Width;
        Box iconBox = Box.InParent((box.Width - size) / 2, (box.Height - size) / 2, size, size);
        return new(name, box,
            new Button { Clicked = clicked, Shortcut = shortcut },
            new ButtonLook(colour, isRound: true),
            new Node("content", Box.FillParent, ButtonIcon(icon, iconBox, colour)));
    }

    private static Node ButtonIcon(string icon, Box box, ButtonColour colour)
    {
        Node node = Icon(icon, box, SKColors.White);
        SetIconColours(node.Get<Picture>(), colour);
        return node;
    }

    private static void SetIconColours(Picture icon, ButtonColour colour)
    {
        icon.Colour = colour switch { ButtonColour.Gold => Palette.Brown, ButtonColour.Blue => Palette.Cream, _ => SKColors.White };
        icon.OutlineColour = colour == ButtonColour.Gold ? null : colour.GetEdgeColour();
    }

    /// <summary>Changes the colour of a button and adapts its icon and text.</summary>
    public static void SetButtonColour(Node button, ButtonColour colour)
    {
        button.Get<ButtonLook>().Colour = colour;
        if (button.Find("icon")?.Get<Picture>() is { } icon)
        {
            SetIconColours(icon, colour);
        }

        if (button.Find("label")?.Get<Label>() is { } label)
        {
            label.Style = GetButtonTextStyle(label.Style.Size, colour);
        }
    }

    /// <summary>Shows the state of a toggle button by its colour: jade if it is on, blue if it is off.</summary>
    public static void ShowToggleState(this Button button, bool isOn)
    {
        SetButtonColour(button.Node, isOn ? ButtonColour.Jade : ButtonColour.Blue);
        button.Host.Input.BlockPresses(button.Node, looksDisabled: false); // a double click must not switch twice
    }

    /// <summary>Creates a text that can be clicked. It is underlined while the mouse is over it.</summary>
    public static Node TextButton(string name, TextPosition position, string text, TextStyle style, Action? clicked = null) =>
        Text(name, position, text, style).With(new Button { Clicked = clicked }, new TextButtonLook());

    /// <summary>Creates a clickable area with any content, such as a row or a tile.</summary>
    public static Node Pressable(string name, Box box, Action? clicked, PressableLook look, params ReadOnlySpan<NodeOrComponent> parts)
    {
        Node node = new(name, box, new Button { Clicked = clicked });
        node.Add(parts);
        node.Add(look); // after the background, so that the background does not cover the focus ring
        return node;
    }

    public static Node Field(
        string name, Box box, string placeholder = "", string? icon = null, TextFieldKind kind = TextFieldKind.Text,
        int maxLength = 0, bool isMultiline = false)
    {
        FieldLook look = new();
        TextField field = new()
        {
            Placeholder = placeholder,
            Kind = kind,
            MaxLength = maxLength,
            IsMultiline = isMultiline,
            Style = TextStyles.Body,
            LeftPadding = icon == null ? 18 : 60,
            RightPadding = kind == TextFieldKind.Password ? 62 : 18,
        };
        Node node = new(name, box, look, field);
        if (icon != null)
        {
            Node picture = Icon(icon, Box.InParent(18, (box.Height - 27) / 2, 27, 27), Palette.MutedBlue);
            look.Icon = picture.Get<DrawingView>();
            node.Add(picture);
        }

        if (kind == TextFieldKind.Password)
        {
            Picture eyeIcon = new("icons/eye") { Colour = Palette.MutedBlue };
            Node eye = new("eye", Box.AroundPointInParent(box.Width - 32, box.Height / 2, 15), eyeIcon);
            eye.Add(new Button { BeforeClicked = TogglePasswordVisibility, ClickSound = "", IsSkippedByTab = true });
            eye.Add(new PressableLook { HoverScale = 1.15f });
            node.Add(eye);

            void TogglePasswordVisibility()
            {
                SetPasswordVisible(!field.IsPasswordVisible);
                if (field.IsPasswordVisible)
                {
                    // The next time the form opens, somebody else may be looking at the screen.
                    field.UntilDisabled.AtEnd(() => SetPasswordVisible(false));
                }

                (int caret, _) = field.Selection;
                field.Host.Input.SetFocus(field);
                field.Select(caret, 0); // the player can continue to type
            }

            void SetPasswordVisible(bool isVisible)
            {
                field.IsPasswordVisible = isVisible;
                eyeIcon.Colour = isVisible ? Palette.Gold2 : Palette.MutedBlue;
            }
        }

        return node;
    }

    /// <summary>Creates a box that looks like a text field, but shows a text that the player cannot edit.</summary>
    public static Node ReadOnlyField(string name, Box box, string? icon = null)
    {
        float left = icon == null ? 18 : 60;
        Label label = new("", TextStyles.Body, Align.Left) { UsesMarkup = false };
        Node node = Surface(name, box, new FieldBackground(FieldState.Normal),
            new Node("value", Box.InParent(left, 0, box.Width - left - 16, box.Height), label));
        return icon == null ? node : node.With(Icon(icon, Box.InParent(18, (box.Height - 27) / 2, 27, 27), Palette.MutedBlue));
    }

    public static Node Switch(string name, Box box, bool isOn = false, Action<bool>? changed = null) =>
        new(name, box, new Toggle { Checked = isOn, Changed = changed }, new SwitchLook());

    public static Node Slider(
        string name, Box box, float minimum, float maximum, float value, bool wholeNumbersOnly = false, Action<float>? changed = null)
    {
        Slider slider = new()
        {
            Minimum = minimum,
            Maximum = maximum,
            WholeNumbersOnly = wholeNumbersOnly,
            Value = value,
            Changed = changed,
        };
        return new(name, box, slider, new SliderLook());
    }

    public static Node Tabs(string name, Box box, Action<int>? changed, params ReadOnlySpan<string> titles)
    {
        Tabs tabs = new() { Changed = changed };
        Node node = SunkenArea(name, box, 16);
        node.Add(tabs);
        TextStyle titleStyle = new(box.Height > 48 ? 21 : 19, FontWeight.Bold, Palette.SoftBlue);
        for (int i = 0; i < titles.Length; i++)
        {
            Button button = new();
            PressableLook look = new() { Light = 0.08f, PressedScale = 1, DisabledAlpha = 0.45f };
            node.Add(new Node("tab" + i, Box.InParent(4, 4, 0, box.Height - 8), button, look, new Label(titles[i], titleStyle)));
            tabs.Add(button);
        }

        return node;
    }

    public static Node Dropdown(string name, Box box, int selectedIndex, Action<int>? changed, params string[] options)
    {
        Node node = new(name, box,
            new FieldLook(),
            new Button(),
            new Node("label", Box.InParent(18, 0, box.Width - 72, box.Height), new Label("", TextStyles.Body, Align.Left)),
            Icon("down", Box.InParent(box.Width - 44, (box.Height - 26) / 2, 26, 26), Palette.MutedBlue));
        node.Add(new Dropdown { Options = options, SelectedIndex = selectedIndex, Changed = changed });
        return node;
    }

    public static readonly ScrollBar ScrollBar = new(new Surface(Palette.SunkenArea, 4), new Surface(Palette.GoldFace, 4));

    /// <summary>Creates a scrolling list of the given rows.</summary>
    public static Node ScrollArea(string name, Box box, float gap, params ReadOnlySpan<NodeOrComponent> rows) =>
        ScrollList(name, box, gap, null, rows);

    /// <summary>
    /// Creates a scrolling list with one row for each record. <paramref name="createRow"/> creates a row without data; the data is filled
    /// in by <see cref="RowList{T}"/>. <paramref name="emptyMessage"/> is visible while the list has no records.
    /// </summary>
    public static Node Rows<T>(string name, Box box, float gap, Func<Node> createRow, out RowList<T> list, Node? emptyMessage = null)
    {
        list = new(createRow) { EmptyMessage = emptyMessage?.Hidden() };
        Node node = ScrollList(name, box, gap, list);
        return emptyMessage == null ? node : node.With(emptyMessage);
    }

    /// <summary>Creates the message for an empty list: one line of text, with an optional picture above it.</summary>
    public static Node EmptyListMessage(float width, float height, string text, string? picture = null)
    {
        const float PictureSize = 160;
        float top = (height - PictureSize - 48) / 2;
        float baseline = picture == null ? height / 2 + 7 : top + PictureSize + 44;
        Node node = Group("empty", Box.InParent(0, 0, width, height),
            Text("text", TextPosition.Centre(width / 2, baseline, width - 24).InParent, text, TextStyles.Secondary));
        return picture == null ? node : node.With(
            SoftLight.CreateInParent(width / 2, top + PictureSize / 2, Math.Min(0.85f * PictureSize, height / 2)),
            Picture("picture", Box.InParent((width - PictureSize) / 2, top, PictureSize, PictureSize), picture));
    }

    private static Node ScrollList(string name, Box box, float gap, Component? list, params ReadOnlySpan<NodeOrComponent> rows)
    {
        // With this pivot, the upper edge stays in place when rows are added.
        Node content = new("content") { Pivot = new(0, 1), Box = Box.InParent(0, 0, box.Width, 0) };
        content.Add(new StackLayout { IsVertical = true, Gap = gap, CrossAlign = 0, AutoSize = true });
        if (list != null)
        {
            content.Add(list);
        }

        content.Add(rows);
        return new(name, box, new ClipMask(), new ScrollView { Bar = ScrollBar, BarOverhang = 14 }, content);
    }

    // ---- small parts

    public static Node Badge(string name, Vector2 centre, string text)
    {
        Node node = new(name, Box.InParent(centre.X - 14, centre.Y - 14, 28, 28), new DrawingView(new BadgeShape()), new Badge());
        node.Add(new Node("label", Box.FillParent, new Label(text, TextStyles.Badge)));
        return node;
    }

    /// <summary>
    /// Creates the sign with the name of a floating button, to which it must be added. The sign is as wide as the name. The position is
    /// relative to the button.
    /// </summary>
    public static Node NamePlate(string name, float centreX, float top, string text) => new(name, Box.InParent(centreX, top, 0, 26),
        new DrawingView(new Surface(SKColor.Parse("#10174A"), 13) { Line = Palette.GoldLeaf }),
        new PointerListener(),
        new StackLayout { AutoSize = true, Padding = 9 },
        Text("text", TextPosition.Left(0, 0).InParent, text, new(16, FontWeight.Bold, Palette.Cream)));

    public static Node Coin(Box box) => Picture("coin", box, "effects/coin-1");

    /// <summary>Creates a player's picture in a gold ring.</summary>
    public static Node Avatar(string name, Box box, string avatar = "avatars/unknown", string frame = "avatars/frame-seat")
    {
        float radius = box.Width / 2;
        float frameOverlap = 0.05f * radius;
        return new(name, box,
            new DrawingView(new Surface(Palette.Outline, 999) { Shadow = (4, 4, 0.45f) }),
            new Node("face", Box.InParent(-frameOverlap, -frameOverlap, 2.1f * radius, 2.1f * radius), new Picture(avatar, isRound: true)),
            new Node("frame", Box.InParent(-frameOverlap, -frameOverlap, 2.1f * radius, 2.1f * radius), new Picture(frame)));
    }

    /// <summary>Creates a sunken area with a coin at the left end and an amount at the right end.</summary>
    public static Node Balance(string name, Box box, long amount = 0, string? caption = null, float coinRadius = 27, TextStyle? style = null)
    {
        style ??= TextStyles.Balance;
        Node node = SunkenArea(name, box, 99);
        node.Add(new Node("coin", Box.AroundPointInParent(24, box.Height / 2, coinRadius * 1.125f), new Picture("effects/coin-1")));
        if (caption != null)
        {
            TextStyle captionStyle = new(18, FontWeight.Bold, Palette.SoftBlue);
            node.Add(Text("caption", TextPosition.Left(62, box.Height / 2 + 6.5f).InParent, caption, captionStyle));
        }

        CountUp countUp = new();
        float maxAmountWidth = box.Width - (caption == null ? 84 : 136);
        TextPosition amountPosition = TextPosition.Right(box.Width - 22, box.Height / 2 + 0.36f * style.Size, maxAmountWidth).InParent;
        node.Add(Text("amount", amountPosition, "", style).With(countUp));
        countUp.Show(amount, immediately: true);
        return node;
    }

    // ---- windows

    /// <summary>
    /// Creates a window. The title and the red close button are optional. Clicks on the window do not reach anything behind it.
    /// </summary>
    public static Node Window(string name, Box box, string title, Action? onClose, params ReadOnlySpan<NodeOrComponent> parts)
    {
        Node node = new(name, box, new DrawingView(new Panel()), new InputBlocker());
        node.Add(parts);
        if (title.Length > 0)
        {
            node.Add(TitlePlaque(title, box.Width));
        }

        if (onClose != null)
        {
            node.Add(CloseButton(box.Width, onClose));
        }

        return node;
    }

    private static Node CloseButton(float width, Action onClose) =>
        RoundButton("close", Box.AroundPointInParent(width - 18, 18, 27), "x", ButtonColour.Red, onClose, Key.Escape);

    /// <summary>Creates the title sign at the centre of a window's upper edge.</summary>
    public static Node TitlePlaque(string title, float windowWidth, float fontSize = 30, float top = -30)
    {
        const float CornerButtonWidth = 106; // leaves room for a round button in each upper corner
        TitleAutoWidth autoWidth = new();
        autoWidth.MinWidth = Math.Min(autoWidth.MinWidth, windowWidth - CornerButtonWidth);
        Node plaque = new("plaque", Box.InParent(windowWidth / 2 - 130, top, 260, 64), new DrawingView(new TitlePlaque()), autoWidth);
        Label titleLabel = new(title, TextStyles.WindowTitle.WithSize(fontSize)) { MaxWidth = windowWidth - 212 };
        plaque.Add(new Node("title", Box.FillParent, titleLabel));
        return plaque;
    }

    /// <summary>Creates a popup: a window with a dark layer, the scrim, behind it. Both are hidden until the popup is opened.</summary>
    /// <param name="hasCloseButton">Whether the window has a red close button. If so, Escape also closes the window.</param>
    /// <param name="closesOnOutsidePress">Whether a click outside the window closes it. Used for windows that need no decision.</param>
    public static Node Dialog(
        string name, Node window, bool hasCloseButton = false, bool closesOnOutsidePress = false,
        Vector2? slideOffset = null, float scrimOpacity = 0.72f)
    {
        InputBlocker blocker = new();
        Node scrim = new("scrim", Box.FillParent, new ColourFill(Palette.Ink.Fade(scrimOpacity)), blocker);
        Popup popup = new()
        {
            Scrim = scrim,
            Window = window,
            SlideOffset = slideOffset,
            IsInFrontOfMiniGames = true,
            AutoClose = AutoClose.WhenPlayerChangesScreen,
        };
        if (hasCloseButton || closesOnOutsidePress)
        {
            popup.CloseRequested = popup.Close;
        }

        if (closesOnOutsidePress)
        {
            blocker.Clicked = popup.Close;
        }

        if (hasCloseButton)
        {
            window.Add(CloseButton(window.Width, popup.Close));
        }

        return new(name, Box.FillParent, popup, scrim, window) { Active = false };
    }

    /// <summary>Creates the board with the screen's title. It hangs from the upper edge of the screen.</summary>
    public static Node TitleBoard(string name, string title)
    {
        Label titleLabel = new(title, TextStyles.ScreenTitle.WithSize(28)) { MaxWidth = 500 };
        return new(name, Box.OnCanvas(663, 0, 380, 82),
            new DrawingView(new TitleBoard()),
            new TitleAutoWidth { ExtraWidth = 130, MinWidth = 200 },
            new Node("title", Box.FillParent, titleLabel) { Position = new(0, 3) });
    }

    // ---- nested expressions

    /// <summary>Adds parts to the node and returns the node.</summary>
    public static Node With(this Node node, params ReadOnlySpan<NodeOrComponent> parts)
    {
        node.Add(parts);
        return node;
    }

    /// <summary>Stores the node in a field and returns the node.</summary>
    public static Node AssignTo(this Node node, out Node field) => field = node;

    /// <summary>Finds a component in the node or its descendants and stores it in a field.</summary>
    public static Node AssignTo<T>(this Node node, out T field) where T : Component
    {
        field = node.TryGet<T>() ?? node.FindAll<T>(includeHidden: true).First();
        return node;
    }

    /// <summary>Stores the component in a field.</summary>
    public static T AssignTo<T>(this T component, out T field) where T : Component => field = component;

    /// <summary>Stores the label of a window's title in a field.</summary>
    public static Node AssignTitleTo(this Node window, out Label title)
    {
        title = window.Get<Label>("plaque/title");
        return window;
    }

    /// <summary>Stores a window's close button in a field.</summary>
    public static Node AssignCloseButtonTo(this Node window, out Button closeButton)
    {
        closeButton = window.Get<Button>("close");
        return window;
    }

    public static Node Hidden(this Node node)
    {
        node.Active = false;
        return node;
    }

    public static Node WithAlpha(this Node node, float alpha)
    {
        node.Alpha = alpha;
        return node;
    }

    /// <summary>
    /// Marks a button that leads back to the previous screen. Normally, a button that has just appeared under the pointer ignores
    /// clicks for a moment. This moment is shorter if the player has just clicked another back button, so that they can leave several
    /// screens quickly.
    /// </summary>
    public static Node AsBackButton(this Node button)
    {
        button.Get<Button>().IsBackButton = true;
        return button;
    }

    /// <summary>Sets the click sound of all controls in the node.</summary>
    public static Node WithClickSound(this Node node, string sound)
    {
        foreach (ClickableControl control in node.FindAll<ClickableControl>(includeHidden: true))
        {
            control.ClickSound = sound;
        }

        return node;
    }

    /// <summary>Lets the Tab key skip all buttons in the node. For buttons whose functions are also available elsewhere.</summary>
    public static Node WithoutTabStop(this Node node)
    {
        foreach (Button button in node.FindAll<Button>(includeHidden: true))
        {
            button.IsSkippedByTab = true;
        }

        return node;
    }

    public static void SetText(this Node node, string text)
    {
        Label label = node.TryGet<Label>() ?? node.FindAll<Label>(includeHidden: true).First();
        label.Text = text;
    }
}
