using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>Another player's hand: three backs and how many cards they stand for.</summary>
public sealed class HandPile : Component
{
    private const float CardWidth = 62;
    private int count, landed;
    private Routine? dealing;

    /// <summary>Upper left corner of the first back.</summary>
    public required (float X, float Y) Corner { get; init; }

    /// <summary>Where dealt cards come from.</summary>
    public CardPlace Deck { get; init; } = CardPlace.InRow(0, 1, 853, 444, 80, 0);

    /// <summary>The front card: played ones leave from here.</summary>
    public CardPlace Place => BackPlace(Corner, 2);

    private static CardPlace BackPlace((float X, float Y) corner, int index) => CardPlace.At(corner.X + 9 * index, corner.Y - 1.5f * index, CardWidth);

    public static Node Make(int seat, float x, float y) => new("pile" + seat, All, new HandPile { Corner = (x, y) },
        CardView.Make(Cards.Hidden, BackPlace((x, y), 0)).Hidden(),
        CardView.Make(Cards.Hidden, BackPlace((x, y), 1)).Hidden(),
        CardView.Make(Cards.Hidden, BackPlace((x, y), 2)).Hidden(),
        Ui.Surface("count", OnDisc(x + 49, y + 43, 22), new Surface(SKColor.Parse("#0A0E2E"), 999) { Line = Palette.Gold2, LineWidth = 2.5f, Shadow = (2, 3, 0.45f) },
            Ui.Text("number", TextPlace.Mid(22, 30).Inside, "", new(23, Weight.ExtraBold, SKColors.White))).Hidden());

    public int Count
    {
        get => count;
        set
        {
            dealing?.Stop();
            dealing = null;
            (count, landed) = (Math.Max(0, value), Math.Max(0, value));
            Show();
        }
    }

    /// <summary>Their player is out of the round: they step back.</summary>
    public bool Resting
    {
        set
        {
            foreach (Node back in Node.Children.Take(3))
            {
                CardView view = back.Get<CardView>();
                back.Animate("shade", () => view.Shade, value ? 1 : 0, 0.2, to => view.Shade = to);
            }
        }
    }

    /// <summary>The match is over: how many are left no longer matters.</summary>
    public void HideCount() => Node.Children[3].Active = false;

    /// <summary>The cards fly here one by one.</summary>
    public void Deal(int cards)
    {
        Count = 0;
        count = cards;
        dealing = UntilDestroyed.Run(DealCards(cards));
    }

    private IEnumerator<Wait> DealCards(int cards)
    {
        for (int i = 0; i < cards; i++)
        {
            Node back = CardView.Make(Cards.Hidden, Deck);
            Node.Add(back);
            back.FlyTo(Place, Motion.DealCard).Then(() =>
            {
                back.Destroy();
                landed = Math.Min(landed + 1, count);
                Show();
            });
            yield return Motion.NextCard;
        }
    }

    private void Show()
    {
        for (int i = 0; i < 3; i++)
        {
            Node.Children[2 - i].Active = landed > i;
        }

        Node number = Node.Children[3];
        number.Active = landed > 0;
        number.Get<Label>("number").Text = landed.ToString(System.Globalization.CultureInfo.InvariantCulture);
    }
}
