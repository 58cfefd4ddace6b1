using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>A hand that wins at once lies before all players on the lit felt, and thirteen cards in one run are a dragon.</summary>
internal sealed class SpecialHand(FeltLight felt) : Component
{
    private const float CardWidth = 140, CardHeight = 196;
    private static readonly (float Y, float Tilt)[] body =
        [(705, -14), (681, -10), (670, -1), (677, 8), (700, 14), (728, 14), (752, 9), (762, 0), (754, -9), (731, -14), (702, -14), (679, -9), (670, 0)];
    private Node cards = null!, fins = null!, head = null!, tail = null!, words = null!, ribbon = null!;
    private Label title = null!;
    private Routine? showing;

    public static Node Make(FeltLight felt)
    {
        SpecialHand special = new(felt);
        return new Node("special hand", All, special,
            new Node("tail", OnDisc(228, 700, 98), new Picture("table/dragon-tail")).As(out special.tail),
            new Node("fins", All).As(out special.fins),
            new Node("dragon", All).As(out special.cards),
            new Node("head", On(1518 - 173, 662 - 158, 346, 316), new Picture("table/dragon-head")).As(out special.head),
            Ui.Text("words", TextPlace.Mid(853, 398), "THẮNG TRẮNG", TableLook.Countdown.Sized(110)).As(out special.words),
            new Node("ribbon", All, new Picture("effects/ribbon"), new Node("title", All, new Label("", Texts.WindowTitle.Sized(36)).Out(out special.title))).As(out special.ribbon)).Hidden();
    }

    public string Title => title.Text;

    /// <param name="hand">The winner's; his cards leave it for good.</param>
    /// <param name="codes">What they are.</param>
    /// <param name="code">What makes them special, as the server says it.</param>
    /// <param name="name">The same for players.</param>
    public void Show(SeatHand hand, IReadOnlyList<int> codes, string code, string name)
    {
        cards.DestroyChildren();
        fins.DestroyChildren();
        words.Alpha = ribbon.Alpha = 1;
        Node.Appear();
        showing?.Stop();
        showing = UntilDisabled.Run(Steps([.. Arrange(hand.GiveAway(codes), code)], IsRun(code), code != "FullStraight", name));
    }

    private IEnumerator<Wait> Steps((Node Card, CardPlace Place)[] line, bool isRun, bool isLit, string name)
    {
        const double Next = 0.025, Flies = 0.24, LightsUp = 0.525, NameComes = 0.9;
        foreach (Node part in (Node[])[head, tail, words, ribbon])
        {
            part.Active = false;
        }

        head.Rotation = -6;
        for (int i = 0; i < line.Length; i++)
        {
            (Node card, CardPlace place) = line[i];
            card.MoveInto(cards, keepOnScreen: false);
            card.FlyTo(place, Flies, i * Next);
            card.Get<CardView>().GlowTo(isLit ? 1 : 0);
            card.Get<CardView>().ShadeTo(0);
        }

        yield return LightsUp;
        felt.Show(0, 0.45, 1.3, 1.8, 2.7, 3.2);
        Grow(words, 0.5f, 0.5).With(Ease.BackOut);
        if (isRun)
        {
            Grow(head, 0.3f, 0.3).With(Ease.BackOut);
            Grow(tail, 0.3f, 0.3).With(Ease.BackOut);
            foreach ((Node card, CardPlace place) in line)
            {
                fins.Add(Fin(place));
            }
        }

        yield return NameComes - LightsUp;
        float width = name.Length > 12 ? 640 : 460, height = width * 140 / 600;
        ribbon.Box = On(853 - width / 2, 465 - 0.44f * height, width, height);
        title.Node.Box = In(0, 0, width, 0.88f * height);
        title.Text = name;
        Grow(ribbon, 0.3f, 0.35).With(Ease.BackOut);

        yield return 0.1;
        for (int i = 0; i < line.Length; i++)
        {
            Wave(line[i].Card, i);
            if (isRun)
            {
                Wave(fins.Children[i], i);
            }
        }

        head.RotateTo(-2, 1.2).With(Ease.QuadInOut, loops: -1, backAndForth: true);
    }

    private static Tween Grow(Node part, float from, double seconds)
    {
        part.Active = true;
        part.Scale = new(from);
        return part.ScaleTo(1, seconds);
    }

    // The body breathes from the tail to the head.
    private static void Wave(Node part, int place) =>
        part.Animate("wave", 0, MathF.Tau, 2.4, t => part.Lift = new(0, 10 * MathF.Sin(t))).With(Ease.Linear, delay: place * 0.12, loops: -1);

    private static Node Fin(CardPlace place)
    {
        const float Width = 134, Height = 86, AboveCard = 56;
        Vector2 up = Vector2.Transform(new(0, CardHeight / 2 + AboveCard - Height / 2), Matrix3x2.CreateRotation(place.Tilt * MathF.PI / 180));
        Node fin = new("fin", In(0, 0, Width, Height), new Picture("table/dragon-fin")) { Rotation = place.Tilt };
        (fin.AnchorMin, fin.AnchorMax, fin.Position) = (Vector2.Zero, Vector2.Zero, place.Middle + up);
        return fin;
    }

    /// <summary>The results are told: the words make way for the other hands, and the player's own cards stay.</summary>
    public void MakeRoom()
    {
        words.FadeTo(0, 0.2);
        ribbon.FadeTo(0, 0.2);
    }

    /// <summary>The winner has his cards back, if he still sits there. Of the moment only the light on the felt is left.</summary>
    public void Leave(SeatHand? winner, IReadOnlyList<int> codes)
    {
        showing?.Stop();
        if (winner != null)
        {
            ILookup<int, CardPlace> seen = cards.Children.ToLookup(Code, static card => card.Place());
            winner.Receive(codes, i => seen[codes[i]].Append(winner.Place[i]).First());
            winner.Crown();
            cards.DestroyChildren();
            tail.Active = false; // its bare end was under the first card
        }

        Node.FadeFromTable();
    }

    public void Clear()
    {
        showing?.Stop();
        Node.FadeFromTable();
        felt.Hide();
    }

    // ---- who lies where

    private static IEnumerable<(Node, CardPlace)> Arrange(IReadOnlyList<Node> hand, string code)
    {
        const float Scale = CardWidth / 100, Step = 76, BetweenGroups = 28, Tail = 314, RunStep = 88;
        if (IsRun(code))
        {
            return hand.OrderBy(card => (Code(card) + 12) % 13) // from the two to the ace
                .Select((card, i) => (card, new CardPlace(new(Tail + i * RunStep, Host.CanvasHeight - body[i].Y), Scale, -body[i].Tilt)));
        }

        (IEnumerable<Node> cards, int[] groups) = code switch
        {
            "SixPair" => (Pairs(hand), [2, 2, 2, 2, 2, 2, 1]),
            "FivePairAndATriple" => (Pairs(hand), [2, 2, 2, 2, 2, 3]),
            _ => (hand.Take(Bands.RangeOf(0)).Concat(hand.Take(Bands.RangeOf(1))).Concat(hand.Take(Bands.RangeOf(2))), new[] { 5, 5, 3 }),
        };
        float[] gaps = [.. groups.SelectMany((size, group) => Enumerable.Repeat(group * BetweenGroups, size))];
        float first = 853 - ((hand.Count - 1) * Step + gaps[^1]) / 2;
        return cards.Select((card, i) => (card, new CardPlace(new(first + i * Step + gaps[i], Host.CanvasHeight - 716), Scale)));
    }

    private static bool IsRun(string code) => code.StartsWith("FullStraight", StringComparison.Ordinal);
    private static int Code(Node card) => card.Get<CardView>().Code;

    // The odd one comes last.
    private static IEnumerable<Node> Pairs(IReadOnlyList<Node> hand) =>
        hand.GroupBy(card => Code(card) % 13).OrderBy(rank => rank.Count() % 2).ThenBy(rank => rank.Key).SelectMany(rank => rank);
}
