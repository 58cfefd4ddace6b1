using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The middle of the table: the play that is to be beaten, and behind it those before.</summary>
internal class PlayArea : Component
{
    private const double CardDelaySeconds = 0.02, FlashSeconds = 0.4;
    private const int MaxCards = 60; // cards: more than a deck has
    private readonly List<Node> latestPlay = [];
    private readonly List<Node[]> earlierPlays = []; // from the oldest play on
    private double landTime;

    /// <summary>The light round the middle when a card lands.</summary>
    internal Node flash = null!;

    /// <summary>Over everything else: cards fly here until they have landed.</summary>
    public Node TopLayer { get; set; } = null!;

    public int CardCount => latestPlay.Count + earlierPlays.Sum(static play => play.Length);

    /// <summary>How many seconds until all cards lie there.</summary>
    public double SecondsUntilLanded => landTime - Host.Now;

    protected virtual CardPosition GetLatestPlayPosition(int index, int count) => CardPosition.InRow(index, count, 853, 444, 125, 77.5f);
    protected virtual CardPosition GetEarlierPlayPosition(int index, int count) => CardPosition.InRow(index, count, 853, 326, 80, 49.6f);

    /// <summary>Where rows would lie exactly above each other, the older ones are turned a little, so that they peep out.</summary>
    protected virtual float EarlierPlayTilt => 6;

    /// <summary>A play that lands in the light of another one has no light and no sound of its own.</summary>
    protected virtual bool SharesFlash => false;

    /// <summary>The player's own cards go over this place.</summary>
    protected virtual CardPosition? GetLiftedPosition(CardPosition handPosition) => null;

    /// <summary>Cards that lay there before the player came.</summary>
    public void PlaceCards(IReadOnlyList<int> cards)
    {
        for (int i = 0; i < cards.Count; i++)
        {
            Node card = CardView.Make(cards[i], GetLatestPlayPosition(i, cards.Count));
            Node.Add(card);
            latestPlay.Add(card);
        }
    }

    /// <summary>Cards fly in from where they were. Those that nobody could see before turn over on the way.</summary>
    public void Play(IReadOnlyList<int> cards, IReadOnlyList<CardPosition?> from, bool turnOver)
    {
        const double Rises = 0.12;
        PushLatestPlayBack();
        landTime = Host.Now + AnimationSeconds.PlayCard + (cards.Count - 1) * CardDelaySeconds;
        for (int i = 0; i < cards.Count; i++)
        {
            if (from[i] is not { } start)
            {
                continue;
            }

            Node card = CardView.Make(cards[i], start);
            TopLayer.Add(card);
            latestPlay.Add(card);
            bool first = latestPlay.Count == 1;
            CardPosition end = GetLatestPlayPosition(i, cards.Count);
            double delay = i * CardDelaySeconds;
            if (!turnOver && GetLiftedPosition(start) is { } over)
            {
                card.FlyTo(over, Rises, delay).Then(() => card.FlyTo(end, AnimationSeconds.PlayCard - Rises).Then(() => LandCard(card, first)));
                continue;
            }

            card.FlyTo(end, AnimationSeconds.PlayCard, delay).Then(() => LandCard(card, first));
            if (turnOver)
            {
                card.TurnFaceUp(delay);
            }
        }
    }

    private void LandCard(Node card, bool first)
    {
        card.MoveInto(Node, keepOnScreen: false);
        foreach (Node other in latestPlay.Where(other => other.Parent == Node))
        {
            other.BringToFront(); // however they came, the later ones lie on top
        }

        if (first && !(SharesFlash && flash.Active))
        {
            PlaySound("card_drop", SoundChannel.Interface);
            flash.Active = true;
            (flash.Alpha, flash.Scale) = (0.55f, new(0.7f));
            flash.ScaleTo(1, FlashSeconds).With(Ease.CubicOut);
            flash.FadeOut(FlashSeconds);
        }
    }

    private void PushLatestPlayBack()
    {
        Node[] lifted = [.. latestPlay];
        latestPlay.Clear();
        if (lifted.Length == 0)
        {
            return;
        }

        if (earlierPlays.Count > 0 && EarlierPlayTilt != 0)
        {
            TiltPlay(earlierPlays[^1], earlierPlays.Count % 2 == 0 ? EarlierPlayTilt : -EarlierPlayTilt);
        }

        for (int i = lifted.Length - 1; i >= 0; i--)
        {
            Node card = lifted[i];
            card.MoveInto(Node, keepOnScreen: false);
            card.SendToBack();
            card.FlipAngle = 0;
            card.FlyTo(GetEarlierPlayPosition(i, lifted.Length), AnimationSeconds.PlayCard);
            CardView view = card.Get<CardView>();
            card.Animate("shade", view.ShadeStrength, 1, AnimationSeconds.PlayCard, to => view.ShadeStrength = to);
        }

        foreach (Node card in earlierPlays.SelectMany(static play => play).Reverse())
        {
            card.SendToBack();
        }

        earlierPlays.Add(lifted);
        while (earlierPlays.Count > 1 && CardCount > MaxCards)
        {
            Array.ForEach(earlierPlays[0], static card => card.Destroy());
            earlierPlays.RemoveAt(0);
        }
    }

    private void TiltPlay(Node[] play, float tilt)
    {
        Vector2 middle = (GetEarlierPlayPosition(0, play.Length).Centre + GetEarlierPlayPosition(play.Length - 1, play.Length).Centre) / 2;
        Matrix3x2 turned = Matrix3x2.CreateRotation(tilt * MathF.PI / 180, middle);
        for (int i = 0; i < play.Length; i++)
        {
            CardPosition place = GetEarlierPlayPosition(i, play.Length);
            play[i].FlyTo(place with { Centre = Vector2.Transform(place.Centre, turned), Tilt = tilt }, AnimationSeconds.PlayCard);
        }
    }

    /// <summary>A new round begins, or the match is over. A play that is still in the air is seen first.</summary>
    public void Clear()
    {
        const double IsSeen = 0.2;
        double stays = Math.Max(0, SecondsUntilLanded + IsSeen);
        foreach (Node card in earlierPlays.SelectMany(static play => play).Concat(latestPlay))
        {
            card.FadeTo(0, AnimationSeconds.TableCleared).With(Ease.QuadIn, delay: stays).Then(card.Destroy);
        }

        earlierPlays.Clear();
        latestPlay.Clear();
    }
}
