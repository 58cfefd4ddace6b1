using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>A round plate that shows the remaining seconds of the dice round, or the side that has won.</summary>
internal sealed class DiceRoundTimer : Component
{
    private const int WarningSeconds = 20, UrgentSeconds = 10;
    private static readonly TextFill normalFill = Palette.ClockBackground;
    private static readonly TextFill warningFill = "#F0A02A #9A4A10";
    private static readonly TextFill urgentFill = "#E23A2E #A3131F";

    private DiceRoundTimer() { }

    public static Node MakeNode(string name, float x, float y, float radius, float textSize, out DiceRoundTimer timer)
    {
        timer = new();
        TextPosition textPosition = TextPosition.Centre(radius, radius + 0.36f * textSize, 2 * radius - 8).InParent;
        TextStyle textStyle = new TextStyle(textSize, FontWeight.ExtraBold, SKColors.White).WithOutline(5, "#04261E");
        return Ui.Surface(name, AroundPointInParent(x, y, radius), MakeBackground(normalFill), timer,
            Ui.Text("number", textPosition, "", textStyle)).Hidden();
    }

    /// <param name="seconds">The remaining seconds. If null, the plate is hidden.</param>
    /// <param name="isBettingOpen">Whether players can bet during these seconds. If so, the plate changes its colour towards the end.</param>
    public void ShowSeconds(int? seconds, bool isBettingOpen)
    {
        if (seconds == null)
        {
            Node.Active = false;
            return;
        }

        TextFill fill = normalFill;
        if (isBettingOpen && seconds <= WarningSeconds)
        {
            fill = seconds > UrgentSeconds ? warningFill : urgentFill;
        }

        Show($"{seconds}", fill);
    }

    public void ShowWinner(DiceSide side) => Show($"<size=22>{side.GetName()}</size>", side.GetColour());

    private void Show(string text, TextFill fill)
    {
        Node.Active = true;
        Node.SetText(text);
        Node.Get<DrawingView>().Drawing = MakeBackground(fill);
    }

    private static Surface MakeBackground(TextFill fill) => new(fill, 99) { Line = Palette.GoldLeafFrame, LineWidth = 3 };
}
