using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>The title of a game window, and the round buttons at both sides of the title.</summary>
internal sealed class WindowHeader
{
    // Measurements of the round buttons, whose rows begin at both edges of the window.
    private const float ButtonRadius = 27, FirstButtonX = 46, ButtonSpacing = 66, ButtonGap = 8;

    // The same for a small window, in units of the canvas: there, the buttons have the same size in every small window.
    private const float SmallButtonRadius = 22.5f, SmallFirstButtonX = 26, SmallButtonSpacing = 52;

    private const float MaxTitleScaleInSmallWindow = 0.7f;

    private readonly float windowWidth;
    private readonly Node title;
    private readonly Node[] leftButtons, rightButtons;

    public WindowHeader(WindowParts parts, Action close)
    {
        windowWidth = parts.Box.Width;
        title = new("plaque", InParent(windowWidth / 2 - 130, -35, 260, 62),
            new DrawingView(new TitlePlaque()),
            new TitleAutoWidth(),
            new Node("title", FillParent, new Label(parts.Title, TextStyles.WindowTitle.WithSize(32)) { MaxWidth = windowWidth - 460 }));
        Box buttonBox = AroundPointInParent(0, 0, ButtonRadius); // Arrange sets the positions
        leftButtons =
        [
            .. parts.Panels
                .Where(static panel => panel.Icon.Length > 0)
                .Select(panel => Ui.RoundButton(panel.Name + " button", buttonBox, panel.Icon, clicked: panel.Open)),
        ];
        Node closeButton = Ui.RoundButton("close", buttonBox, "x", ButtonColour.Red, close, Key.Escape);
        CloseButton = closeButton.Get<Button>();
        rightButtons =
        [
            closeButton,
            .. parts.CornerButtons.Select(button => Ui.RoundButton(button.Icon, buttonBox, button.Icon, clicked: button.Clicked)),
        ];
    }

    public Button CloseButton { get; }

    /// <summary>Whether a label is the title. In a small window, the title is enlarged together with its sign.</summary>
    public bool IsTitle(Label label) => label.Node.Parent == title;

    public Node[] Nodes => [title, .. leftButtons, .. rightButtons];

    public bool IsVisible
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                foreach (Node part in Nodes)
                {
                    part.AcceptsPointer = value;
                    part.AnimateTransparency(value ? 0 : 1, AnimationSeconds.CloseWindow);
                }
            }
        }
    } = true;

    /// <summary>Returns the scale of round buttons in a window with the given scale. In a small window, they shrink less than the window.</summary>
    public static float GetButtonScale(float windowScale) => GetButtonRadius(windowScale) / ButtonRadius;

    private static float GetButtonRadius(float windowScale) => windowScale < 1 ? SmallButtonRadius / windowScale : ButtonRadius;

    /// <summary>Places the buttons and the title for a window with the given scale.</summary>
    public void Arrange(float windowScale)
    {
        bool isSmall = windowScale < 1;
        float firstX = isSmall ? SmallFirstButtonX / windowScale : FirstButtonX;
        float spacing = isSmall ? SmallButtonSpacing / windowScale : ButtonSpacing;
        for (int i = 0; i < leftButtons.Length; i++)
        {
            PlaceButton(leftButtons[i], firstX + i * spacing);
        }

        for (int i = 0; i < rightButtons.Length; i++)
        {
            PlaceButton(rightButtons[i], windowWidth - firstX - i * spacing);
        }

        PlaceTitle(GetButtonsWidth(leftButtons), windowWidth - GetButtonsWidth(rightButtons), windowScale);

        void PlaceButton(Node button, float x)
        {
            button.Box = AroundPointInParent(x, 2, ButtonRadius);
            button.Scale = new(GetButtonScale(windowScale));
        }

        float GetButtonsWidth(Node[] buttons) => firstX + (buttons.Length - 1) * spacing + GetButtonRadius(windowScale) + ButtonGap;
    }

    // In a small window, the title may have to shrink or move to fit between the buttons.
    private void PlaceTitle(float minX, float maxX, float windowScale)
    {
        if (windowScale == 1)
        {
            title.Scale = new(1);
            title.DrawOffset = default;
            return;
        }

        float scale = Math.Min(MaxTitleScaleInSmallWindow / windowScale, (maxX - minX) / title.Width);
        title.Scale = new(scale);
        float centreX = windowWidth / 2;
        float halfWidth = title.Width * scale / 2;
        float minCentreX = minX + halfWidth;
        float maxCentreX = Math.Max(minCentreX, maxX - halfWidth);
        title.DrawOffset = new(Math.Clamp(centreX, minCentreX, maxCentreX) - centreX, 0);
    }
}
