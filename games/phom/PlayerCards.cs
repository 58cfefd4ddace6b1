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
    internal HandPile pile = null!;
    internal CardRow melds = null!, discards = null!, shown = null!;
    private CardLight winner = null!;
    private Tag points = null!;

    public static Node Make(int seat, PlayerPlaces places)
    {
        PlayerCards player = new();
        return new("player" + seat, All, player,
            CardLight.Make("winner", CardLight.Gold).As(out player.winner),
            CardRow.Make("discards", new() { Places = places.Discards, Behind = places.FromRight }).As(out player.discards),
            CardRow.Make("melds", new() { Places = places.Melds }).As(out player.melds),
            HandPile.Make(seat, new() { Corner = places.Pile, ShowsCount = false, DealtFrom = PhomLook.DeckTop }).As(out player.pile),
            CardRow.Make("shown", new() { Places = places.Shown }).As(out player.shown),
            new Node("points", In(0, 0, 100, 34), new Tag { TextSize = 17 }, new Node("title", All, new Label("", Texts.Name))).Hidden().As(out player.points));
    }

    /// <summary>Cards that another player sends come to the meld that they fit.</summary>
    public void Join(int card, CardPlace from)
    {
        int place = Melds.PlaceFor(card, melds.Codes);
        melds.Insert(place < 0 ? melds.Count : place, card, from);
    }

    /// <summary>The hand that is left at the end takes the place of its backs.</summary>
    public void Open(IReadOnlyList<int> cards)
    {
        CardPlace from = pile.Place;
        pile.Count = 0;
        shown.Clear(atOnce: true);
        shown.Add(cards, _ => from, turnOver: true);
    }

    /// <summary>What the open hand costs, below it; below the melds, if no card is left.</summary>
    public void ShowPoints(string text, bool wins)
    {
        const float Below = 19;
        if (text.Length == 0)
        {
            return;
        }

        CardRow row = shown.Count > 0 ? shown : melds;
        int count = Math.Max(1, row.Count);
        CardPlace first = row.Places(0, count), last = row.Places(count - 1, count);
        points.Show(text, wins ? TagColour.Gold : TagColour.Soft);
        points.Node.CanvasPosition = new((first.Middle.X + last.Middle.X) / 2, last.Middle.Y - 70 * last.Scale - Below);
    }

    /// <summary>The match is over: what was thrown away steps back behind the hands.</summary>
    public void FadeDiscards() => discards.Unlight(shaded: true);

    /// <summary>Light round his melds and the hand that he was left with.</summary>
    public void ShowWinner(IEnumerable<Node> hand) => winner.Show([.. melds.Cards, .. shown.Cards, .. hand]);

    public void Clear()
    {
        pile.Count = 0;
        melds.Clear();
        discards.Clear();
        shown.Clear();
        points.Hide();
        winner.Show([]);
    }
}
