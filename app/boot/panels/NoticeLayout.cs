using static Korval.Engine.Box;

namespace Korval.Boot.Panels;

/// <summary>The positions of a notice's parts. The window is as high as the text requires, up to a maximum.</summary>
internal sealed class NoticeLayout
{
    public const float MaxTextHeight = 480, TextWidth = Width - 2 * SideMargin;

    private const float Width = 470, SideMargin = 34, TopMargin = 46, ButtonHeight = 60, ButtonGap = 16, SingleButtonWidth = 220;

    /// <param name="textHeight">The height of the whole text.</param>
    /// <param name="lineHeight">If the text is too high, only complete lines are visible at a time.</param>
    /// <param name="isLongText">Whether the text begins below the close button instead of next to it.</param>
    /// <param name="buttonCount">The number of buttons below the text: 0, 1 or 2.</param>
    /// <param name="minButtonTop">The minimum distance of the buttons from the upper edge of the screen.</param>
    public NoticeLayout(float textHeight, float lineHeight, bool isLongText, int buttonCount, float minButtonTop)
    {
        const float CloseButtonGap = 12, TwoButtonsPadding = 8;
        float shortTextPadding = buttonCount == 2 ? TwoButtonsPadding : 0;
        float paddingAbove = isLongText ? CloseButtonGap : shortTextPadding;
        float paddingBelow = isLongText ? 0 : shortTextPadding;
        float visibleTextHeight = textHeight > MaxTextHeight
            ? MathF.Floor(MaxTextHeight / lineHeight) * lineHeight
            : Math.Max(32, textHeight);
        TextBox = InParent(SideMargin, TopMargin + paddingAbove, TextWidth, visibleTextHeight);

        float buttonTop = TopMargin + paddingAbove + visibleTextHeight + 26 + paddingBelow;
        if (buttonCount == 1)
        {
            BackButtonBox = AcceptButtonBox = InParent((Width - SingleButtonWidth) / 2, buttonTop, SingleButtonWidth, ButtonHeight);
        }
        else
        {
            const float ButtonWidth = (TextWidth - ButtonGap) / 2;
            BackButtonBox = InParent(SideMargin, buttonTop, ButtonWidth, ButtonHeight);
            AcceptButtonBox = InParent(Width - SideMargin - ButtonWidth, buttonTop, ButtonWidth, ButtonHeight);
        }

        float windowHeight = buttonCount == 0 ? buttonTop + 8 : buttonTop + ButtonHeight + 40;
        float windowTop = Math.Max(MathF.Round((Host.CanvasHeight - windowHeight) / 2), minButtonTop - buttonTop);
        WindowBox = InParent((Host.CanvasWidth - Width) / 2, windowTop, Width, windowHeight);
    }

    public Box TextBox { get; }
    public Box BackButtonBox { get; }
    public Box AcceptButtonBox { get; }
    public Box WindowBox { get; }
}
