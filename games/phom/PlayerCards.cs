using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>Where the cards of a seat lie.</summary>
/// <param name="Pile">Upper left corner of the hand, while it is hidden.</param>
internal sealed record PlayerPlaces((float X, float Y) Pile, CardPlaces Melds, CardPlaces Discards, CardPlaces Shown)
{
    /// <summary>The discards grow to the left.</summary>
    public bool FromRight { get; init; }
}

/// <summary>All that lies on the table for one seat: its hidden hand, its melds, its discards, and the hand when it is opened.</summary>
internal sealed class PlayerCards : Component
{
    public HandPile Pile { get; private set; } = null!;
    public CardRow Melds { get; private set; } = null!;
    public CardRow Discards { get; private set; } = null!;
    public CardRow Shown { get; private set; } = null!;

    public static Node Make(int seat, PlayerPlaces places) => new("player" + seat, All, new PlayerCards(),
        CardLight.Make("winner", CardLight.Gold),
        CardRow.Make("discards", new() { Places = places.Discards, Behind = places.FromRight }),
        CardRow.Make("melds", new() { Places = places.Melds }),
        HandPile.Make(seat, new() { Corner = places.Pile, ShowsCount = false, DealtFrom = PhomLook.DeckTop }),
        CardRow.Make("shown", new() { Places = places.Shown }),
        new Node("points", In(0, 0, 100, 34), new Tag { TextSize = 17 }, new Node("title", All, new Label("", Texts.Name))).Hidden());

    protected override void OnCreated()
    {
        (Pile, Melds) = (Node.All<HandPile>().First(), Node.Get<CardRow>("melds"));
        (Discards, Shown) = (Node.Get<CardRow>("discards"), Node.Get<CardRow>("shown"));
    }

    /// <summary>Cards that another player sends come to the meld that they fit.</summary>
    public void Join(int card, CardPlace from)
    {
        int place = Phom.Melds.PlaceFor(card, Melds.Codes);
        Melds.Insert(place < 0 ? Melds.Count : place, card, from);
    }

    /// <summary>The hand that is left at the end takes the place of its backs.</summary>
    public void Open(IReadOnlyList<int> cards)
    {
        CardPlace from = Pile.Place;
        Pile.Count = 0;
        Shown.Clear(atOnce: true);
        Shown.Add(cards, _ => from, turnOver: true);
    }

    /// <summary>What the open hand costs, below it.</summary>
    public void ShowPoints(string points, bool wins)
    {
        const float Below = 19;
        if (points.Length == 0 || Shown.Count == 0)
        {
            return;
        }

        CardPlace first = Shown.Places(0, Shown.Count), last = Shown.Places(Shown.Count - 1, Shown.Count);
        Tag tag = Node.Get<Tag>("points");
        tag.Show(points, wins ? TagColour.Gold : TagColour.Soft);
        tag.Node.CanvasPosition = new((first.Middle.X + last.Middle.X) / 2, last.Middle.Y - 70 * last.Scale - Below);
    }

    /// <summary>The match is over: what was thrown away steps back behind the hands.</summary>
    public void FadeDiscards() => Discards.Unlight(shaded: true);

    /// <summary>Light round his melds and the hand that he was left with.</summary>
    public void ShowWinner(IEnumerable<Node> hand) => Node.Get<CardLight>("winner").Show([.. Melds.Cards, .. Shown.Cards, .. hand]);

    public void Clear()
    {
        Pile.Count = 0;
        Melds.Clear();
        Discards.Clear();
        Shown.Clear();
        Node.Get<Tag>("points").Hide();
        Node.Get<CardLight>("winner").Show([]);
    }
}
