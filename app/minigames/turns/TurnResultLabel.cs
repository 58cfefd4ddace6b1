using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>Shows the result of a turn: a text and the win amount, which counts up with a sound. Empty until a turn wins.</summary>
public sealed class TurnResultLabel : Component
{
    private Label label = null!;
    private CountUp amount = null!;

    /// <summary>Creates the label in a sunken area.</summary>
    /// <param name="result">The new component.</param>
    /// <param name="textSize">The font size of the text. The amount is larger.</param>
    public static Node MakeNode(Box box, out TurnResultLabel result, float textSize)
    {
        TextStyle textStyle = new(textSize, FontWeight.Bold, SKColors.White);
        TextStyle amountStyle = new(textSize * 1.27f, FontWeight.ExtraBold, Palette.GoldText);
        result = new()
        {
            label = new("", textStyle) { AutoSize = true, MaxWidth = box.Width - 40, UsesMarkup = false },
            amount = new() { FormatAmount = static gold => $"+{gold:N0}" },
        };
        return Ui.SunkenArea("result", box, 99, 0.62f, result,
            new Node("content", FillParent, new StackLayout { Gap = 12, Align = 0.5f },
                new Node("text", InParent(0, 0, 0, 0), result.label),
                new Node("gold", InParent(0, 0, 0, 0), new Label("", amountStyle) { AutoSize = true }, result.amount).Hidden()));
    }

    /// <summary>Shows a text without an amount. An empty text clears the label.</summary>
    public void ShowText(string text = "")
    {
        label.Text = text;
        amount.Node.Active = false;
    }

    /// <param name="winAmount">The total win, including the stake.</param>
    /// <param name="bet">The bet of the turn. The higher the win is compared to the bet, the grander the sound.</param>
    /// <param name="text">The text before the amount, such as the winning hand.</param>
    /// <param name="from">The amount from which the label counts up.</param>
    /// <param name="seconds">The duration of the count. 0 shows the amount immediately.</param>
    public void Show(long winAmount, long bet, string text = "Thắng", long from = 0, double seconds = AnimationSeconds.CountUp)
    {
        label.Text = text;
        amount.Node.Active = true;
        amount.Seconds = seconds;
        amount.Show(Math.Min(from, winAmount), immediately: true);
        amount.Show(winAmount);
        string sound = "win_1";
        if (winAmount >= 10 * bet)
        {
            sound = "win_3";
        }
        else if (winAmount >= 4 * bet)
        {
            sound = "win_2";
        }

        PlaySound(sound);
    }
}
