using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.CaoThap;

/// <summary>Shows how much time is left for a guess.</summary>
/// <param name="game">The game in which the player guesses. Its time does not run out while the player cannot see it.</param>
internal sealed class GuessClock(Component game)
{
    private Label label = null!;

    public Node MakeNode() => Ui.SunkenArea("time", InParent(28, 47, 132, 40), 99, 0.62f,
        Ui.Icon("clock", AroundPointInParent(22, 20, 12), Palette.Jade1),
        Ui.Text("left", TextPosition.Left(44, 28).InParent, "0:00", new(23, FontWeight.ExtraBold, SKColors.White)).AssignTo(out label));

    /// <summary>Shows that no time is running.</summary>
    public void ShowZero() => Show("0:00", isUrgent: false);

    /// <summary>Empties the clock because it is unknown whether a time is running.</summary>
    public void Clear() => label.Text = "";

    /// <param name="seconds">If 0, no time is running, and <paramref name="onTimeout"/> is not called.</param>
    /// <param name="onUrgent">Called once, when the clock is red and the player can see the game.</param>
    /// <param name="onTimeout">Called when the time has run out and the player can see the game.</param>
    public IEnumerator<Wait> CountDown(int seconds, Action onUrgent, Action onTimeout)
    {
        const int MinSecondsAfterReturning = 10; // a player who returns to the game gets at least this much time
        const double GraceSeconds = 0.5; // a click made just before the time runs out still counts
        if (seconds <= 0)
        {
            ShowZero();
            yield break;
        }

        bool wasHidden = false, hasWarned = false;
        for (int remainingSeconds = seconds; remainingSeconds > 0;)
        {
            bool isUrgent = remainingSeconds <= seconds / 4;
            Show($"{remainingSeconds / 60:00}:{remainingSeconds % 60:00}", isUrgent);
            if (isUrgent && !hasWarned && GameWindow.IsVisible(game))
            {
                hasWarned = true;
                onUrgent();
            }

            yield return 1;
            remainingSeconds--;
            if (remainingSeconds == 0)
            {
                Show("00:00", isUrgent: true);
                yield return GraceSeconds;
            }

            wasHidden |= !GameWindow.IsVisible(game);
            if (remainingSeconds == 0)
            {
                yield return Wait.Until(() => GameWindow.IsVisible(game));
            }

            if (wasHidden && GameWindow.IsVisible(game))
            {
                wasHidden = false;
                remainingSeconds = Math.Max(remainingSeconds, MinSecondsAfterReturning);
            }
        }

        onTimeout();
    }

    private void Show(string text, bool isUrgent)
    {
        label.Text = text;
        label.Colour = isUrgent ? Palette.Red1 : SKColors.White;
    }
}
