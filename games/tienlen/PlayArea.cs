using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The middle of the table: the play that is to be beaten, and behind it those before.</summary>
internal class PlayArea : Component
{
    private const double NextCard = 0.02, Flash = 0.4;
    private const int Most = 60; // cards: more than a deck has
    private readonly List<Node> latest = [];
    private readonly List<Node[]> earlier = []; // from the oldest play on
    private double lands;

    /// <summary>The light round the middle when a card lands.</summary>
    internal Node flash = null!;

    /// <summary>Over everything else: cards fly here until they have landed.</summary>
    public Node Air { get; set; } = null!;

    public int Count => latest.Count + earlier.Sum(static play => play.Length);

    /// <summary>How many seconds until all cards lie there.</summary>
    public double LandsIn => lands - Host.Now;

    protected virtual CardPlace Latest(int index, int count) => CardPlace.InRow(index, count, 853, 444, 125, 77.5f);
    protected virtual CardPlace Earlier(int index, int count) => CardPlace.InRow(index, count, 853, 326, 80, 49.6f);

    /// <summary>Where rows would lie exactly above each other, the older ones are turned a little, so that they peep out.</summary>
    protected virtual float Turn => 6;

    /// <summary>A play that lands in the light of another one has no light and no sound of its own.</summary>
    protected virtual bool SharesFlash => false;

    /// <summary>The player's own cards go over this place.</summary>
    protected virtual CardPlace? Over(CardPlace hand) => null;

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
        const double Rises = 0.12;
        LiftLatest();
        lands = Host.Now + Motion.PlayCard + (cards.Count - 1) * NextCard;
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
            CardPlace end = Latest(i, cards.Count);
            double delay = i * NextCard;
            if (!turnOver && Over(start) is { } over)
            {
                card.FlyTo(over, Rises, delay).Then(() => card.FlyTo(end, Motion.PlayCard - Rises).Then(() => Land(card, first)));
                continue;
            }

            card.FlyTo(end, Motion.PlayCard, delay).Then(() => Land(card, first));
            if (turnOver)
            {
                card.TurnOver(delay);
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

        if (first && !(SharesFlash && flash.Active))
        {
            PlaySound("card_drop", SoundChannel.Interface);
            flash.Active = true;
            (flash.Alpha, flash.Scale) = (0.55f, new(0.7f));
            flash.ScaleTo(1, Flash).With(Ease.CubicOut);
            flash.FadeAway(Flash);
        }
    }

    private void LiftLatest()
    {
        Node[] lifted = [.. latest];
        latest.Clear();
        if (lifted.Length == 0)
        {
            return;
        }

        if (earlier.Count > 0 && Turn != 0)
        {
            Sink(earlier[^1], earlier.Count % 2 == 0 ? Turn : -Turn);
        }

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

        foreach (Node card in earlier.SelectMany(static play => play).Reverse())
        {
            card.ToBack();
        }

        earlier.Add(lifted);
        while (earlier.Count > 1 && Count > Most)
        {
            Array.ForEach(earlier[0], static card => card.Destroy());
            earlier.RemoveAt(0);
        }
    }

    private void Sink(Node[] play, float turn)
    {
        Vector2 middle = (Earlier(0, play.Length).Middle + Earlier(play.Length - 1, play.Length).Middle) / 2;
        Matrix3x2 turned = Matrix3x2.CreateRotation(turn * MathF.PI / 180, middle);
        for (int i = 0; i < play.Length; i++)
        {
            CardPlace place = Earlier(i, play.Length);
            play[i].FlyTo(place with { Middle = Vector2.Transform(place.Middle, turned), Tilt = turn }, Motion.PlayCard);
        }
    }

    /// <summary>A new round begins, or the match is over. A play that is still in the air is seen first.</summary>
    public void Clear()
    {
        const double IsSeen = 0.2;
        double stays = Math.Max(0, LandsIn + IsSeen);
        foreach (Node card in earlier.SelectMany(static play => play).Concat(latest))
        {
            card.FadeTo(0, Motion.TableCleared).With(Ease.QuadIn, delay: stays).Then(card.Destroy);
        }

        earlier.Clear();
        latest.Clear();
    }
}
