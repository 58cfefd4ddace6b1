using System.Numerics;

namespace Korval.CardTable;

/// <summary>The seconds before a match, in the middle of the table: each stands for half a second and is gone for another.</summary>
public sealed class StartCountdown : Component
{
    private const double HalfSecond = 0.5, FadeSeconds = 0.12;
    private const float MinDeckDistance = 250;
    private Routine? countRoutine;

    /// <summary>The gong belongs to the deal.</summary>
    public bool IsSilent { get; set; }

    /// <summary>A deck that lies in the middle steps aside until the match begins.</summary>
    public Node? Deck { get; set; }

    public bool IsRunning => countRoutine is { Done: false };

    /// <summary>Starts anew, whatever ran before.</summary>
    public void Start(int seconds)
    {
        Hide();
        if (Deck is { } deck && Vector2.Distance(deck.CanvasPosition, Node.CanvasPosition) < MinDeckDistance)
        {
            deck.FadeTo(0, FadeSeconds);
        }

        countRoutine = UntilDestroyed.Run(RunCountdown(seconds - 2));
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
