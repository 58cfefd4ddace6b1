using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The middle of the table: the play that is to be beaten, and behind it the one before.</summary>
public class PlayArea : Component
{
    private const double NextCard = 0.02, Flash = 0.4, Sweep = 0.2;
    private readonly List<Node> latest = [], earlier = [];

    /// <summary>Over everything else: cards fly here until they have landed.</summary>
    public Node Air { get; set; } = null!;

    public int Count => latest.Count + earlier.Count;

    protected virtual CardPlace Latest(int index, int count) => CardPlace.InRow(index, count, 853, 444, 125, 77.5f);
    protected virtual CardPlace Earlier(int index, int count) => CardPlace.InRow(index, count, 853, 326, 80, 49.6f);

    /// <summary>Where rows lie exactly above each other, the third would only peep out from behind: it goes.</summary>
    protected virtual bool KeepsAll => false;

    /// <summary>Cards that lay there before the player came.</summary>
    public void Lay(IReadOnlyList<int> cards)
    {
        for (int i = 0; i < cards.Count; i++)
        {
            Node card = CardView.Make(cards[i], Latest(i, cards.Count));
            Node.Add(card);
            latest.Add(card);
        }
    }

    /// <summary>Cards fly in from where they were. Those that nobody could see before turn over on the way.</summary>
    public void Play(IReadOnlyList<int> cards, IReadOnlyList<CardPlace?> from, bool turnOver)
    {
        LiftLatest();
        for (int i = 0; i < cards.Count; i++)
        {
            if (from[i] is not { } start)
            {
                continue;
            }

            Node card = CardView.Make(cards[i], start);
            Air.Add(card);
            latest.Add(card);
            bool first = latest.Count == 1;
            card.FlyTo(Latest(i, cards.Count), Motion.PlayCard, i * NextCard).Then(() => Land(card, first));
            if (turnOver)
            {
                card.TurnOver(i * NextCard);
            }
        }
    }

    private void Land(Node card, bool first)
    {
        card.MoveInto(Node, keepOnScreen: false);
        foreach (Node other in latest.Where(other => other.Parent == Node))
        {
            other.ToFront(); // however they came, the later ones lie on top
        }

        if (first)
        {
            Host.Sounds.Play("card_drop", SoundChannel.Interface);
            Node flash = Node.Parent!.Find("flash")!;
            flash.Active = true;
            (flash.Alpha, flash.Scale) = (0.55f, new(0.7f));
            flash.ScaleTo(1, Flash).With(Ease.CubicOut);
            flash.FadeAway(Flash);
        }
    }

    private void LiftLatest()
    {
        Node[] past = [.. earlier], lifted = [.. latest];
        if (!KeepsAll)
        {
            Remove(earlier, Motion.PlayCard);
        }

        earlier.AddRange(lifted);
        latest.Clear();
        for (int i = lifted.Length - 1; i >= 0; i--)
        {
            Node card = lifted[i];
            card.MoveInto(Node, keepOnScreen: false);
            card.ToBack();
            card.Turn = 0;
            card.FlyTo(Earlier(i, lifted.Length), Motion.PlayCard);
            CardView view = card.Get<CardView>();
            card.Animate("shade", view.Shade, 1, Motion.PlayCard, to => view.Shade = to);
        }

        foreach (Node card in past.Reverse())
        {
            card.ToBack();
        }
    }

    /// <summary>A new round begins, or the match is over.</summary>
    public void Clear()
    {
        Remove(earlier, Sweep);
        Remove(latest, Sweep);
    }

    private static void Remove(List<Node> cards, double seconds)
    {
        foreach (Node card in cards)
        {
            card.FadeTo(0, seconds).With(Ease.QuadIn).Then(card.Destroy);
        }

        cards.Clear();
    }
}
