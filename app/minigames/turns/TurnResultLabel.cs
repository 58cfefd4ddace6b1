using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>What a turn has brought: a word and the sum, which runs up with its sound. Empty until a turn wins.</summary>
public sealed class TurnResultLabel : Component
{
    private Label label = null!;
    private CountUp amount = null!;

    /// <summary>A well under the play field.</summary>
    /// <param name="box">Where it stands.</param>
    /// <param name="line">Shows what has been won.</param>
    /// <param name="textSize">Of the word; the sum is larger.</param>
    public static Node Make(Box box, out TurnResultLabel line, float textSize = 22)
    {
        TurnResultLabel made = line = new();
        return Ui.SunkenArea("result", box, 99, 0.62f, made,
            new Node("content", FillParent, new StackLayout { Gap = 12, Align = 0.5f },
                new Node("text", InParent(0, 0, 0, 0), new Label("", new(textSize, FontWeight.Bold, SKColors.White)) { AutoSize = true, MaxWidth = box.Width - 40, UsesMarkup = false }).AssignTo(out made.label),
                new Node("gold", InParent(0, 0, 0, 0), new Label("", new(textSize * 1.27f, FontWeight.ExtraBold, Palette.GoldText)) { AutoSize = true }, new CountUp { Format = static gold => $"+{gold:N0}" }).AssignTo(out made.amount).Hidden()));
    }

    /// <summary>A word without a sum; without a word it is empty.</summary>
    public void ShowText(string text = "")
    {
        label.Text = text;
        amount.Node.Active = false;
    }

    /// <param name="winAmount">In all, the stake included.</param>
    /// <param name="bet">A win sounds greater the more often it holds the bet.</param>
    /// <param name="text">What it was won with.</param>
    /// <param name="from">Where the sum sets out.</param>
    /// <param name="seconds">How long it runs up; 0 shows it at once.</param>
    public void Show(long winAmount, long bet, string text = "Thắng", long from = 0, double seconds = AnimationSeconds.CountUp)
    {
        label.Text = text;
        amount.Node.Active = true;
        amount.Seconds = seconds;
        amount.Show(Math.Min(from, winAmount), immediately: true);
        amount.Show(winAmount);
        PlaySound(winAmount >= 10 * bet ? "win_3" : winAmount >= 4 * bet ? "win_2" : "win_1");
    }
}
