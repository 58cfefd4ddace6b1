using System.Numerics;

namespace Korval.CardTable;

/// <summary>The seconds before a match, in the middle of the table: each stands for half a second and is gone for another.</summary>
public sealed class StartCountdown : Component
{
    private const double Half = 0.5, Fades = 0.12;
    private const float Near = 250;
    private Routine? counting;

    /// <summary>The gong belongs to the deal.</summary>
    public bool IsSilent { get; set; }

    /// <summary>A deck that lies in the middle steps aside until the match begins.</summary>
    public Node? Deck { get; set; }

    public bool Runs => counting is { Done: false };

    /// <summary>Starts anew, whatever ran before.</summary>
    public void Start(int seconds)
    {
        Hide();
        if (Deck is { } deck && Vector2.Distance(deck.CanvasPosition, Node.CanvasPosition) < Near)
        {
            deck.FadeTo(0, Fades);
        }

        counting = UntilDestroyed.Run(Count(seconds - 2));
    }

    public void Hide()
    {
        counting?.Stop();
        Node.Active = false;
        Deck?.FadeTo(1, Fades);
    }

    private IEnumerator<Wait> Count(int left)
    {
        Show("CHUẨN BỊ");
        yield return Half;
        Leave();
        yield return Half;
        for (; left > 0; left--)
        {
            Show(left.ToString(System.Globalization.CultureInfo.InvariantCulture));
            yield return Half;
            Leave();
            yield return Half;
        }

        Show("BẮT ĐẦU");
        if (!IsSilent)
        {
            PlaySound("start_match", SoundChannel.Interface);
        }

        yield return Half;
        Leave();
        Deck?.FadeTo(1, Fades);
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

    private void Leave() => Node.FadeAway(Fades);
}
