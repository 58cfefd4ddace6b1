using System.Numerics;

namespace Korval.CardTable;

/// <summary>The countdown to a match, in the centre of the table. Each number appears for half a second.</summary>
public sealed class StartCountdown : Component
{
    private const double HalfSecond = 0.5, FadeSeconds = 0.12;
    private const float MinDeckDistance = 250;
    private Routine? countRoutine;

    /// <summary>True if the countdown ends without a gong, because the gong sounds when the match begins.</summary>
    public bool IsSilent { get; set; }

    /// <summary>The pile of cards. It is hidden during the countdown if it lies in the centre of the table.</summary>
    public Node? Deck { get; set; }

    public bool IsRunning => countRoutine is { Done: false };

    /// <summary>Starts the countdown, and replaces one that is still running.</summary>
    public void Start(int seconds)
    {
        Hide();
        if (Deck is { } deck && Vector2.Distance(deck.CanvasPosition, Node.CanvasPosition) < MinDeckDistance)
        {
            deck.FadeTo(0, FadeSeconds);
        }

        countRoutine = UntilDestroyed.Run(RunCountdown(seconds - 2));
    }

    /// <summary>Hides the countdown because there will be no match.</summary>
    public void Cancel()
    {
        if (IsRunning)
        {
            Hide();
        }
    }

    public void Hide()
    {
        countRoutine?.Stop();
        Node.Active = false;
        Deck?.FadeTo(1, FadeSeconds);
    }

    private IEnumerator<Wait> RunCountdown(int remainingSeconds)
    {
        Show("CHUẨN BỊ");
        yield return HalfSecond;
        FadeOut();
        yield return HalfSecond;
        for (; remainingSeconds > 0; remainingSeconds--)
        {
            Show(remainingSeconds.ToString(System.Globalization.CultureInfo.InvariantCulture));
            yield return HalfSecond;
            FadeOut();
            yield return HalfSecond;
        }

        Show("BẮT ĐẦU");
        if (!IsSilent)
        {
            PlaySound("start_match", SoundChannel.Interface);
        }

        yield return HalfSecond;
        FadeOut();
        Deck?.FadeTo(1, FadeSeconds);
    }

    private void Show(string text)
    {
        Node.Get<Label>().Text = text;
        Node.Active = true;
        Node.Alpha = 1;
        Node.StopTweens("alpha");
        Node.Scale = new(1.4f);
        Node.ScaleTo(1, 0.22).With(Ease.BackOut);
    }

    private void FadeOut() => Node.FadeOut(FadeSeconds);
}
