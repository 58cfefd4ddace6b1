using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>Where the cards of a seat lie.</summary>
/// <param name="PileCorner">Upper left corner of the hand, while it is hidden.</param>
internal sealed record PlayerLayout((float X, float Y) PileCorner, CardLayout Melds, CardLayout Discards, CardLayout RevealedHand)
{
    /// <summary>The discards grow to the left.</summary>
    public bool DiscardsGrowLeft { get; init; }
}

/// <summary>All that lies on the table for one seat: its hidden hand, its melds, its discards, and the hand when it is opened.</summary>
internal sealed class PlayerCards : Component
{
    internal HandPile pile = null!;
    internal CardRow melds = null!, discards = null!, revealedHand = null!;
    private CardGlow winnerLight = null!;
    private TextTag points = null!;

    public static Node Make(int seat, PlayerLayout layout)
    {
        PlayerCards player = new();
        return new("player" + seat, FillParent, player,
            CardGlow.Make("winner", CardGlow.GoldPicture).AssignTo(out player.winnerLight),
            CardRow.Make("discards", new() { Layout = layout.Discards, IsFirstInFront = layout.DiscardsGrowLeft }).AssignTo(out player.discards),
            CardRow.Make("melds", new() { Layout = layout.Melds }).AssignTo(out player.melds),
            HandPile.Make(seat, new() { Corner = layout.PileCorner, ShowsCount = false, DeckPosition = PhomLook.DeckPosition }).AssignTo(out player.pile),
            CardRow.Make("shown", new() { Layout = layout.RevealedHand }).AssignTo(out player.revealedHand),
            new Node("points", InParent(0, 0, 100, 34), new TextTag { TextSize = 17 }, new Node("title", FillParent, new Label("", TextStyles.Name))).Hidden().AssignTo(out player.points));
    }

    /// <summary>Cards that another player sends come to the meld that they fit.</summary>
    public void AddToMeld(int card, CardPosition from)
    {
        int place = Melds.FindInsertIndex(card, melds.Codes);
        melds.Insert(place < 0 ? melds.Count : place, card, from);
    }

    /// <summary>The hand that is left at the end takes the place of its backs.</summary>
    public void RevealHand(IReadOnlyList<int> cards)
    {
        CardPosition from = pile.FrontCardPosition;
        pile.Count = 0;
        revealedHand.Clear(immediately: true);
        revealedHand.Add(cards, _ => from, turnOver: true);
    }

    /// <summary>What the open hand costs, below it; below the melds, if no card is left.</summary>
    public void ShowPoints(string text, bool isWinner)
    {
        const float Below = 19;
        if (text.Length == 0)
        {
            return;
        }

        CardRow row = revealedHand.Count > 0 ? revealedHand : melds;
        int count = Math.Max(1, row.Count);
        CardPosition first = row.Layout(0, count), last = row.Layout(count - 1, count);
        points.Show(text, isWinner ? TagColour.Gold : TagColour.Soft);
        points.Node.CanvasPosition = new((first.Centre.X + last.Centre.X) / 2, last.Centre.Y - 70 * last.Scale - Below);
    }

    /// <summary>The match is over: what was thrown away steps back behind the hands.</summary>
    public void FadeDiscards() => discards.RemoveHighlight(isShaded: true);

    /// <summary>Light round his melds and the hand that he was left with.</summary>
    public void ShowWinner(IEnumerable<Node> hand) => winnerLight.Show([.. melds.Cards, .. revealedHand.Cards, .. hand]);

    public void Clear()
    {
        pile.Count = 0;
        melds.Clear();
        discards.Clear();
        revealedHand.Clear();
        points.Hide();
        winnerLight.Show([]);
    }
}
