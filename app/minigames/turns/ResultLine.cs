using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>What a turn has brought: a word and the sum, which runs up with its sound. Empty until a turn wins.</summary>
public sealed class ResultLine : Component
{
    private Label word = null!;
    private CountUp sum = null!;

    /// <summary>A well under the play field.</summary>
    /// <param name="box">Where it stands.</param>
    /// <param name="line">Shows what has been won.</param>
    /// <param name="size">Of the word; the sum is larger.</param>
    public static Node Make(Box box, out ResultLine line, float size = 22)
    {
        ResultLine made = line = new();
        return Ui.Well("result", box, 99, 0.62f, made,
            new Node("content", All, new Row { Gap = 12, Align = 0.5f },
                new Node("text", In(0, 0, 0, 0), new Label("", new(size, Weight.Bold, SKColors.White)) { Fit = true, Maximum = box.Width - 40, Tags = false }).As(out made.word),
                new Node("gold", In(0, 0, 0, 0), new Label("", new(size * 1.27f, Weight.ExtraBold, Palette.GoldText)) { Fit = true }, new CountUp { Format = static gold => $"+{gold:N0}" }).As(out made.sum).Hidden()));
    }

    /// <summary>A word without a sum; without a word it is empty.</summary>
    public void Say(string text = "")
    {
        word.Text = text;
        sum.Node.Active = false;
    }

    /// <param name="won">In all, the stake included.</param>
    /// <param name="bet">A win sounds greater the more often it holds the bet.</param>
    /// <param name="text">What it was won with.</param>
    /// <param name="from">Where the sum sets out.</param>
    /// <param name="seconds">How long it runs up; 0 shows it at once.</param>
    public void Show(long won, long bet, string text = "Thắng", long from = 0, double seconds = Motion.CountUp)
    {
        word.Text = text;
        sum.Node.Active = true;
        sum.Seconds = seconds;
        sum.Show(Math.Min(from, won), atOnce: true);
        sum.Show(won);
        PlaySound(won >= 10 * bet ? "win_3" : won >= 4 * bet ? "win_2" : "win_1");
    }
}
